#include "client/meta/main_screen/tiles/TileMarks.h"

#include "client/battle/entry/matching/MatchingService.h"
#include "platform/scene/SceneServices.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::main_screen {
namespace {

const TemplateClass<UIMainModeNotifiersView> kUIMainModeNotifiersView;
const TemplateClass<UIMainModeViewNameWithTimerPanel> kUIMainModeViewNameWithTimerPanel;
const TemplateClass<UIMainLockedModeView> kUIMainLockedModeView;

}  // namespace

void UIMainModeNotifiersView::SetNotification(bool isActive) const {
    for (SceneObject* mark : PartsNamed<SceneObject>(*this, "Reminder")) mark->SetActive(isActive);
}

void UIMainModeNotifiersView::SetNew(bool isNew) const {
    if (m_useNewVisual && m_newPanel) m_newPanel->SetActive(isNew);
}

void UIMainModeNotifiersView::DataParts(DataFields& data) { data("UseNewVisual", m_useNewVisual); }

void UIMainModeViewNameWithTimerPanel::SetModeNameText(std::string_view text) const {
    for (TextLabel* name : PartsNamed<TextLabel>(*this, "Name")) name->SetText(text);
}

void UIMainModeViewNameWithTimerPanel::DataParts(DataFields& data) { data("PlayersConfig", PlayersConfig); }

void UIMainLockedModeView::OnEnabled() {
    UIElement::OnEnabled();
    m_subscription = m_matchingStateModel->CurrentMatchingParams.Subscribe(
        [this](const auto& matching) { m_overlayObject->SetActive(matching.has_value()); });
}

void UIMainLockedModeView::OnDisabled() {
    UIElement::OnDisabled();
    m_subscription.Dispose();
}

}  // namespace zarn::main_screen
