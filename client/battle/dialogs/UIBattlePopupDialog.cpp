#include "client/battle/dialogs/UIBattlePopupDialog.h"

#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/layout/ManualLayout.h"
#include "client/texts/Localization.h"
#include "core/text/StringUtils.h"
#include "core/time/TimeUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::view {
namespace {

using StringUtils::IsBlank;

const TemplateClass<UIBattlePopupDialog> kPopupDialog;

/// Of the game's time: what comes up as the battle is held is still there when it goes on.
constexpr Seconds kStay{2.5};

std::int64_t MillisecondsToStart() {
    return ClientBattleContext::LogicExecutor->ServerStartTime() - TimeUtils::GetServerMilliTicks();
}

}  // namespace

void UIBattlePopupDialog::Style::DataParts(DataFields& data) {
    data("Background", Background);
    data("Title", Title);
    data("Content", Content);
}

void UIBattlePopupDialog::DataParts(DataFields& data) {
    data("Styles", m_styles);
    data("FadeDuration", m_fadeDuration);
}

void UIBattlePopupDialog::Show(int headerId, int stringId, bool withTimer) {
    Show(Localized(headerId), Localized(stringId), withTimer, PopupDialogType::Blue);
}

void UIBattlePopupDialog::Show(const std::string& headerText, const std::string& text, bool withTimer,
                               PopupDialogType dialogType) {
    m_saveData.reset();
    Hide();
    m_headerLabel->SetText(headerText);
    m_headerBackground->Object().SetActive(!IsBlank(headerText));
    m_contentLabel->SetText(text);
    m_contentLabel->Object().SetActive(!IsBlank(text));
    m_labelTimer->Object().SetActive(withTimer);
    if (m_styles.Contains(dialogType)) {
        const Style& style = m_styles[dialogType];
        m_headerBackground->Color = style.Background;
        m_headerLabel->Color = style.Title;
        m_contentLabel->Color = style.Content;
    }
    Show();
    RecalculateLayoutsAround(m_contentLabel->Object());
    StartRoutine(Present(withTimer));
}

bool UIBattlePopupDialog::TrySavedShow() {
    const std::optional<SaveData> saved = std::exchange(m_saveData, std::nullopt);
    if (saved) Show(saved->HeaderId, saved->StringId, true);
    return saved.has_value();
}

Routine UIBattlePopupDialog::Present(bool withTimer) {
    Tweens::Current().KillAll(TargetOf(*m_fader));
    m_fader->Alpha = 0;
    FadeTo(*m_fader, 1, m_fadeDuration, {.Clock = FrameClock::Unscaled});
    while (withTimer && MillisecondsToStart() > 0) {
        m_labelTimer->SetText(std::to_string((MillisecondsToStart() + 999) / 1000));
        co_yield RoutineWait::NextFrame();
    }
    m_labelTimer->Object().SetActive(false);
    RecalculateLayoutsAround(m_contentLabel->Object());
    co_yield RoutineWait::For(kStay);
    FadeTo(*m_fader, 0, m_fadeDuration);
    co_yield RoutineWait::For(m_fadeDuration);
    Hide();
}

}  // namespace zarn::view
