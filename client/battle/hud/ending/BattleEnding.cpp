#include "client/battle/hud/ending/BattleEnding.h"

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entry/scene/BattleEvents.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/hud/UIBattle.h"
#include "client/battle/hud/arena/SideProgressBars.h"
#include "client/battle/hud/settings/UIBattleCoreSettingsView.h"
#include "client/battle/hud/world/AllianceColors.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/widgets/UIInfoFeed.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/gui/windows/ManagedWindow.h"
#include "client/phone/Vibro.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::view {
namespace {

using Id = LocalizationStringIds;

const TemplateClass<UIBattleResultAnimatedPanel> kResultPanel;

/// Notices would lie over it, so they end with the battle.
UIBattleResultAnimatedPanel& CreateResultPanel() {
    UI::InfoFeed().Object().SetActive(false);
    const Live original = BuiltInResources::Current().LoadTemplate("Hud/Result");
    return *SceneObject::Copy(*original, {.Parent = &Hud().GetTransform()})
                .GetComponent<UIBattleResultAnimatedPanel>();
}

void CreateFinalAnimation(int winnerAllianceId) {
    const ClientBattleSide& own = Entities().OwnSide();
    const bool isWin = own.Alliance.Id == winnerAllianceId;
    CreateResultPanel().Initiate(isWin, own.Faction);
    Vibro::Event(isWin ? VibroEventType::NotifySuccess : VibroEventType::NotifyError);
}

void CreateFinalAnimationForSpectator(int winnerAllianceId) {
    const auto winner = std::ranges::find(Entities().Alliances, winnerAllianceId, &ClientBattleAlliance::Id);
    std::optional<BattleSideColor> color;
    if (winner != Entities().Alliances.end() && !winner->Sides.empty())
        color = AllianceColorOf(*winner->Sides.front());

    const bool isRed = color == BattleSideColor::Red || color == BattleSideColor::TeamRed1;
    const bool isBlue = color == BattleSideColor::Blue || color == BattleSideColor::TeamBlue1;
    const std::string name = isRed || isBlue ? Localized(isRed ? Id::RED_TEAM : Id::BLUE_TEAM)
                                             : fmt::format("#Alliance {}", winnerAllianceId);
    CreateResultPanel().InitiateForSpectator(name, isRed ? FactionEnum::DARK : FactionEnum::LIGHT);
    Vibro::Event(VibroEventType::NotifySuccess);
}

}  // namespace

BattleEnding::BattleEnding(BattleEventsRepository& events)
    : m_end(events.AllianceWinBattle.Subscribe([this](int winnerAllianceId) { Show(winnerAllianceId); })) {}

void BattleEnding::Show(int winnerAllianceId) const {
    if (UIHintRich* const hint = UI::HintRich()) hint->Hide();
    ClientBattleContext::Screen->DialogWindowUIService().Close();
    ClientBattleContext::Screen->WindowManager().CloseAll();
    Hud().Widget<UIBattleCoreSettingsView>().Hide();
    Hud().Widget<UIBattleProgressBarSideReconstructor>().StopProgressBarsBlinkingIfPossible();
    Hud().SetMiddleRaycastBlockerActive(true);

    if (!ClientBattleContext::Session.IsSpectator) {
        PlayerSelection().ClearSelection();
        Dispatcher().ActivateLayoutBySelection();
        return CreateFinalAnimation(winnerAllianceId);
    }
    if (winnerAllianceId > 0) CreateFinalAnimationForSpectator(winnerAllianceId);
}

void UIBattleResultAnimatedPanel::Initiate(bool isWin, FactionEnum faction) {
    Start(isWin, faction, Localized(isWin ? Id::WIN_CAPS : Id::LOSE_CAPS));
}

void UIBattleResultAnimatedPanel::InitiateForSpectator(std::string_view text, FactionEnum faction) {
    Start(true, faction, text);
}

void UIBattleResultAnimatedPanel::Start(bool isWin, FactionEnum faction, std::string_view text) {
    const Look look = LookOf(isWin, faction);
    m_image->Sprite = look.Picture;
    m_textPanel->Color = look.TextPanel;
    m_text->SetText(text);
    m_panel->Alpha = 0;
    FadeTo(*m_panel, 1, m_fadeLength, {.Clock = FrameClock::Unscaled});
}

UIBattleResultAnimatedPanel::Look UIBattleResultAnimatedPanel::LookOf(bool isWin, FactionEnum faction) const {
    if (faction == FactionEnum::LIGHT) return isWin ? m_winLight : m_defeatLight;
    if (faction == FactionEnum::DARK) return isWin ? m_winDark : m_defeatDark;
    if (faction == FactionEnum::NONE) {
        HVLogger::Error(
            "UIBattleResultAnimatedPanel.GetBackgroundSprite: Cant get result sprite for NONE faction");
        HVLogger::Error(
            "UIBattleResultAnimatedPanel.GetTextPanelColor: Cant get text panel color for NONE faction");
    }
    return {};
}

void UIBattleResultAnimatedPanel::DataParts(DataFields& data) {
    data("WinLight", m_winLight);
    data("WinDark", m_winDark);
    data("DefeatLight", m_defeatLight);
    data("DefeatDark", m_defeatDark);
    data("FadeLength", m_fadeLength);
}

void UIBattleResultAnimatedPanel::Look::DataParts(DataFields& data) {
    data("Picture", Picture);
    data("TextPanel", TextPanel);
}

}  // namespace zarn::view
