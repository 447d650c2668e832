#include "client/battle/markers/MarkerViews.h"

#include "client/battle/input/handlers/UIBattleGestureHandlers.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/stage/BattleStage.h"
#include "client/gui/elements/CanvasGroupOf.h"
#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIButton.h"
#include "core/tasks/TaskUtils.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiTweens.h"
#include "platform/ui/text/TextTags.h"

namespace zarn::view {

using namespace std::chrono_literals;

namespace {

const TemplateClass<UIBattleMarkerView> kMarkerView;
const TemplateClass<ScreenMarkerView> kScreenMarkerView;
const TemplateClass<UIBattleMarkersButton> kMarkersButton;

struct MarkerTypeVisuals {
    std::shared_ptr<const Sprite> Icon;
    zarn::Color Color;

    void DataParts(DataFields& data) {
        data("Icon", Icon);
        data("Color", Color);
    }
};

struct MarkerLooks {
    Map<MarkerTypes, MarkerTypeVisuals> ByType;

    void DataParts(DataFields& data) { data("MarkerTypeVisuals", ByType); }
};

}  // namespace

void UIBattleMarkerView::SetType(MarkerTypes type) {
    m_type = type;
    const MarkerTypeVisuals visuals =
        BuiltInResources::Current().Load<MarkerLooks>("Hud/Markers/Types")->ByType[type];
    m_iconImage->Sprite = visuals.Icon;
    m_iconImage->Color = visuals.Color;
    if (m_ring) m_ring->Color = visuals.Color;
}

void UIBattleMarkerView::DataParts(DataFields& data) {
    if (const auto type = data.Get<MarkerTypes>("Type")) SetType(*type);
}

void ScreenMarkerView::DataParts(DataFields& data) {
    data("ScaleMin", m_scaleMin);
    data("ScaleMax", m_scaleMax);
}

void ScreenMarkerView::Initiate(std::string_view nickname, bool needShowNickname, Color nameColor,
                                Vector3 position, MarkerTypes type) {
    m_nicknameText->SetText(EscapeTags(nickname));
    m_nicknameText->Color = nameColor;
    m_nicknameText->Object().SetActive(needShowNickname);
    m_position = position;
    SetType(type);
    m_body->SetLocalScale(Vector3(0));
    ScaleTo(*m_body, Vector3(1), 400ms, {.Ease = Ease::OutBack});
}

void ScreenMarkerView::StopAnim() const { FadeTo(CanvasGroupOf(*this), 0, TIME_TO_DIE); }

void ScreenMarkerView::OnLateUpdate() {
    const BattlefieldCamera& camera = Stage().Camera;
    RectOf(*this).SetAnchoredPosition(UI::WorldToUI(camera.CachedCamera(), m_position));
    GetTransform().SetLocalScale(
        Vector3(Mix(m_scaleMax, m_scaleMin, std::clamp(camera.Distance01(), 0.0f, 1.0f))));
}

void UIBattleMarkersButton::OnCreated() {
    m_button->GetComponent<UIButton>()->OnSinglePressEvent.Add(this, &UIBattleMarkersButton::OnClick);
    for (const UIBattleMarkerView* choice :
         m_markersPanel->GetComponentsInChildren<UIBattleMarkerView>(Inactive::Include)) {
        m_presses += choice->Object().GetComponent<UIButton>()->OnSinglePressEvent.Subscribe(
            [this, choice] { OnMarkerSelect(choice->Type()); });
    }
    if (!WasEverPressed()) TaskUtils::HVForgetWithCancelling(DrawAttention(DestroyToken()));
}

bool UIBattleMarkersButton::WasEverPressed() const {
    return m_activities->IsActivityUsed(SingleUseActivityType::QuickMarkersButtonPressed);
}

Task<> UIBattleMarkersButton::DrawAttention(CancellationToken token) {
    co_await Delay(m_activationHintDelay, token);
    m_tutorialHint->SetActive(!WasEverPressed());
    ScaleTo(m_tutorialHint->GetTransform(), Vector3(1.25f), 600ms,
            {.Loops = kEndless, .Loop = LoopKind::ThereAndBack});
}

void UIBattleMarkersButton::OnClick() {
    m_markersPanel->SetActive(!m_markersPanel->IsActiveSelf());
    m_activities->SetActivityUsed(SingleUseActivityType::QuickMarkersButtonPressed);
    m_tutorialHint->SetActive(false);
}

void UIBattleMarkersButton::OnMarkerSelect(MarkerTypes type) {
    m_markersPanel->SetActive(false);
    GestureHandlers().MarkerPointSet.Initiate(static_cast<int>(type));
    Dispatcher().ActivateLayout(BattleLayout::MarkerPointSet);
}

}  // namespace zarn::view
