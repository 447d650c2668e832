/*
 * Drives the matching panel of the top bar through two phases: the search, with the mode's name,
 * and the countdown once a start time has arrived. Which phase it is follows from m_countdown
 * alone: while it is on, texts are not localized and cancelling does nothing. A change of the
 * matching parameters ends the countdown and sets the panel back to the search.
 */
#include "client/meta/main_screen/bars/MatchingPanelController.h"

#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/SceneServices.h"

namespace zarn::main_screen {
namespace {

using Ids = LocalizationStringIds;
using view::MatchingMode;

// Modes not listed get an empty name.
std::string NameOf(MatchingMode mode) {
    switch (mode) {
        case MatchingMode::Pvp1X1:
            return Localized(Ids::SKIRMISH);
        case MatchingMode::PvpTeams:
            return Localized(Ids::TEAM_FIGHT);
        case MatchingMode::Pve:
            return Localized(Ids::ADVENTURE);
        case MatchingMode::Arena:
            return Localized(Ids::ARENA);
        default:
            return "";
    }
}

// Decides about the search only; the countdown shows the panel whatever the mode.
bool HasPanel(MatchingMode mode) { return mode == MatchingMode::Pvp1X1 || mode == MatchingMode::Arena; }

}  // namespace

MainTopBarMatchingPanelController::MainTopBarMatchingPanelController(Needs needs)
    : m(std::move(needs)), m_view(Shared(m.Frame->TopBar->Element<MatchingPanelView>())) {}

void MainTopBarMatchingPanelController::Initialize() {
    Subscriptions += m.Frame->Factions->SelectedFaction().Subscribe(
        [this](FactionEnum faction) { m_view->SetStyle(faction); });
    Subscriptions += m.State->CurrentMatchingParams.Subscribe(
        [this](const auto& matching) { OnCurrentMatchingModeChanged(matching); });
    Subscriptions += m.State->ReceivedBattleStartTime.Subscribe(
        [this](DateTime start) { OnReceivedBattleStartTime(start); });
    Subscriptions += m_view->CancelButton->OnSinglePressEvent.Subscribe([this] { OnCancelPressed(); });
    Subscriptions += m_view->PanelButton->OnSinglePressEvent.Subscribe([this] { OnPanelPressed(); });
}

void MainTopBarMatchingPanelController::Localize() {
    const std::optional<view::MatchingParams>& matching = m.State->CurrentMatchingParams.Value();
    // During the countdown the label holds the seconds left, which the mode's name would
    // overwrite.
    if (matching && !IsBattleFound()) LocalizeMatchingPanels(matching->MatchingMode);
}

bool MainTopBarMatchingPanelController::IsBackgroundMatching() const {
    return m.RemoteParams->GetValueBool(ClientRemoteParameters::Matching_UseBackgroundMatching, false);
}

void MainTopBarMatchingPanelController::OnCurrentMatchingModeChanged(
    const std::optional<view::MatchingParams>& matching) {
    // The countdown of a battle that has fallen through must not run on into the next matching.
    m_countdown.End();
    m_view->InfoPanelView->Hide();
    m_view->SetCountdown(false);
    // Has to come after the end of the countdown above, as Localize changes nothing while a battle
    // counts as found.
    Localize();
    m_view->SetActive(matching && HasPanel(matching->MatchingMode) && IsBackgroundMatching());
}

void MainTopBarMatchingPanelController::OnReceivedBattleStartTime(DateTime start) {
    if (!IsBackgroundMatching()) return;
    // The token is also tied to Cts, so the countdown stops when the controller is disposed of.
    const CancellationToken token = m_countdown.BeginAnew({Cts.Token()});
    TaskUtils::HVForgetWithCancelling(UpdateBattleStartCountdownAsync(start, token));
}

void MainTopBarMatchingPanelController::OnCancelPressed() const {
    // SetCountdown hides the button as well; this check guards the call itself.
    if (!IsBattleFound()) m.Matching->CancelPvPMatching();
}

void MainTopBarMatchingPanelController::OnPanelPressed() const {
    if (m.Screens->IsLocationActive(LocationType::MainScreen)) return;
    m.Screens->GoTo({LocationType::MainScreen});
}

void MainTopBarMatchingPanelController::LocalizeMatchingPanels(MatchingMode mode) const {
    m_view->SetText(NameOf(mode));
    m_view->InfoPanelView->SetText(Localized(Ids::PREPARE_THE_BATTLE_WILL_START_IN_10_SECONDS, NameOf(mode)));
}

// Runs once per frame but acts only when the whole second changes. Starting 2.4 seconds ahead, it
// plays a sound at 2 and at 1, then the other sound at 0, and ends.
Task<> MainTopBarMatchingPanelController::UpdateBattleStartCountdownAsync(DateTime start,
                                                                          CancellationToken token) {
    m_view->SetCountdown(true);
    m_view->SetText(std::to_string(SecondsUntil(start)));
    m_view->Show();
    TaskUtils::HVForget(m_view->InfoPanelView->ShowAsync(token));

    // The empty optional differs from 0 and from any number, so the first pass always goes
    // through. A start already past thus still gives one 0 with its sound.
    for (std::optional<int> shown; shown != 0;) {
        co_await NextFrame(token);
        const int left = SecondsUntil(start);
        // Stores the new second and compares the old one in the same step, so each value is
        // handled once.
        if (std::exchange(shown, left) == left) continue;
        // From 10 seconds on, the value 6 is reached when less than 7 are left, about 3 seconds
        // into the countdown.
        if (left == MATCHING_INFO_PANEL_HIDING_TIME)
            TaskUtils::HVForget(m_view->InfoPanelView->HideAsync(token));
        m_view->SetText(std::to_string(left));
        PlaySound(left == 0 ? SoundEventType::UIMetaFoundBattleTimerZero
                            : SoundEventType::UIMetaFoundBattleTimer);
    }
    // IsBattleFound is false from here on, but the panel keeps its countdown look until the
    // matching parameters change.
    m_countdown.End();
}

// Fractions are cut off, so 6.9 seconds give 6 and the last second already gives 0. A past start
// gives 0 as well, which the loop above needs to end. Clamping comes before the cast, so a far
// date cannot overflow the int.
int MainTopBarMatchingPanelController::SecondsUntil(DateTime start) const {
    const auto left = std::chrono::duration_cast<std::chrono::seconds>(start - m.Time->GetDateTimeNow());
    return static_cast<int>(std::clamp<std::int64_t>(left.count(), 0, std::numeric_limits<int>::max()));
}

}  // namespace zarn::main_screen
