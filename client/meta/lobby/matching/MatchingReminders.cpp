/*
 * Offers the player reminders of coming battles and shows them when they are due.
 * MatchingSubscribeUILayer adds a reminder to MatchingNotifyRepository or takes it out;
 * MatchingNotifyObserver sees each addition, waits for its time and opens MatchingNotifyUILayer,
 * from which the player goes on to a team or a competition. Both windows get their target through
 * SetDataToGo, which has to come before opening, and read the next battle from
 * MatchingIntervalsRepository. The list of reminders is the shared state: taking an entry out of
 * it also ends the wait for it.
 */
#include "client/data/leagues/CompetitionsRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/widgets/Countdown.h"
#include "client/gui/widgets/ValueViews.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/lobby/Installer.h"
#include "client/meta/lobby/common/LobbyBattleServices.h"
#include "client/meta/lobby/common/LobbyQuitUIService.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/lobby/common/LobbyRequestGuard.h"
#include "client/meta/lobby/matching/MatchingIntervalsRepository.h"
#include "client/meta/lobby/matching/MatchingNotifyRepository.h"
#include "client/net/messages/RequestRejects.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/ModeNameConstructor.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"

// Teams and competitions find opponents at certain moments. The player can ask to be told before the next
// one.

namespace zarn::lobby {
namespace {

using Ids = LocalizationStringIds;

enum ReminderErrorId : std::uint16_t { kTeamUnavailable = 29, kNoTeam = 30 };

struct ReminderWords {
    Ids UntilBattle, Question, UntilNextBattle;
};

// Covers modes only; a competition's words come from ShowTarget. A mission type without a case
// throws, so a new one needs its words here before a window can show it.
ReminderWords ReminderWordsFor(MultiplayerMissionTypeEnum missionType) {
    switch (missionType) {
        case MultiplayerMissionTypeEnum::PVP:
            return {Ids::TIME_BEFORE_BATTLE_START, Ids::RANKED_LOBBY_DO_YOU_WANT_TO_ASSEMBLE_TEAM,
                    Ids::RANKED_LOBBY_WILL_BE_AVAILABLE_IN};
        case MultiplayerMissionTypeEnum::ADVENTURE:
            return {Ids::BATTLE_START_IN, Ids::ITS_TIME_TO_FIND_ENEMY, Ids::NEXT_BATTLE_START_IN};
        default:
            throw ArgumentOutOfRangeException("Unhandled Mission Type");
    }
}

/// The name of the part that shows the mode's icon.
std::string_view IconOf(ModeInfo mode) {
    // Adventure comes first because its icon does not depend on the number of players; for other
    // types a size without a case below throws.
    if (mode.MultiplayerMissionType == MultiplayerMissionTypeEnum::ADVENTURE) return "Arena";
    switch (mode.MissionPlayersConfig) {
        case MissionPlayersConfigEnum::C2x2:
            return "Ranked2x2";
        case MissionPlayersConfigEnum::C3x3:
            return "Ranked3x3";
        default:
            throw ArgumentOutOfRangeException("Unhandled player config type");
    }
}

class MatchingNotificationWindowView : public OrderedWindowAbstract {
 public:
    Part<TextLabel> UpperText{this, "Upper"}, BottomText{this, "Bottom"};
    Part<UITimerView> Timer{this, "Timer"};
    Part<UIButton> AcceptButton{this, "Accept"}, CancelButton{this, "Cancel"};

    void SetHeader(std::string_view iconName, std::string_view name) const {
        // All four are set on each call, so no earlier icon stays visible. The name has to match
        // one of them letter for letter, or all four are hidden.
        for (const std::string_view icon : {"Ranked2x2", "Ranked3x3", "Arena", "Competition"})
            PartsNamed<SceneObject>(*this, icon).at(0)->SetActive(icon == iconName);
        m_windowHeaderText->SetText(name);
        RecalculateLayoutsAround(m_windowHeaderText->Object());
    }

 private:
    Part<TextLabel> m_windowHeaderText{this, "Title"};
};

// Each window has a view of its own, as the one may open above the other.

class MatchingNotifyView final : public MatchingNotificationWindowView {};
class MatchingSubscribeView final : public MatchingNotificationWindowView {};
const TemplateClass<MatchingNotifyView> kNotifyView;
const TemplateClass<MatchingSubscribeView> kSubscribeView;

struct MatchingWindowServices {
    std::shared_ptr<MatchingIntervalsRepository> Intervals;
    std::shared_ptr<MatchingNotifyRepository> Reminders;
    std::shared_ptr<PersistentCompetitionsRepository> Competitions;
    std::shared_ptr<TimerVisualizer> Timer;
};

/// A window about the next battles of a mode, or of a competition.
template <class TView>
class MatchingWindowLayer : public ViewWindowLayer<TView> {
 public:
    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override {
        const auto* about = dynamic_cast<const MatchingDataToGo*>(data.get());
        if (!about) throw ArgumentException("Data is not of type MatchingDataToGo");
        // A mode wins where both are given; where neither is, value() throws here and not later in
        // the open window.
        m_target =
            about->ModeInfo ? MatchingTarget(*about->ModeInfo) : MatchingTarget(about->CompetitionId.value());
    }

 protected:
    MatchingWindowLayer(const typename ViewWindowLayer<TView>::Needs& needs, MatchingWindowServices services,
                        LocationType location)
        : ViewWindowLayer<TView>(needs, {.Location = location,
                                         .Depth = GUIManagedWindowDepth::ImportantNotification,
                                         .CanBeDiscarded = true,
                                         .DeactivateOtherWindows = true,
                                         .BlurBackground = true,
                                         .OnClickOnBlur = [] {}}),
          m_services(std::move(services)) {}

    // Null for a competition. Callers ask this first, as CompetitionId() throws on a mode.
    const ModeInfo* Mode() const { return std::get_if<ModeInfo>(&m_target); }
    int CompetitionId() const { return std::get<int>(m_target); }
    const MatchingTarget& Target() const { return m_target; }
    MatchingNotifyRepository& Reminders() const { return *m_services.Reminders; }
    TimerVisualizer& Timer() const { return *m_services.Timer; }

    bool IsTargetAvailable() const {
        return std::visit([this](auto target) { return m_services.Intervals->IsModeAvailable(target); },
                          m_target);
    }
    /// Null where there will be no more battles.
    std::shared_ptr<MatchingInterval> Schedule() const {
        // An unknown key and an interval whose last date has passed both give null, so callers can
        // use the date of a returned schedule directly, as long as nothing suspends in between.
        const auto find = [](const auto& intervals, const auto& key) {
            const auto* found = intervals.Find(key);
            return found && (*found)->NextMatchingDateTime().Value() ? *found : nullptr;
        };
        const MatchingIntervalsRepository& intervals = *m_services.Intervals;
        return Mode() ? find(intervals.MatchingIntervals(), *Mode())
                      : find(intervals.CompetitionsMatchingIntervals(), CompetitionId());
    }

    /// Shows what it is about, and gives the words for it.
    ReminderWords ShowTarget(const TView& view) const {
        if (const ModeInfo* mode = Mode()) {
            const auto [missionType, players] = *mode;
            const ReminderWords words = ReminderWordsFor(missionType);
            view.SetHeader(IconOf(*mode), missionType == MultiplayerMissionTypeEnum::PVP
                                              ? ModeNameConstructor::GetModeNameFull(missionType, players,
                                                                                     /*isWrapped=*/false)
                                              : ModeNameConstructor::GetMissionTypeName(missionType));
            return words;
        }
        const auto competition = m_services.Competitions->GetCompetitionDataById(CompetitionId());
        view.SetHeader("Competition", Localized(competition->NameStringId));
        // The player may be there already, where the window leads nowhere else.
        return {Ids::BATTLE_START_IN, Ids::PRESS_TO_BATTLE_IN_THE_TOURNAMENT, Ids::NEXT_BATTLE_START_IN};
    }

    void CountDownTo(DateTime moment, const TView& view) {
        Timer().CountDownOn(*view.Timer, moment);
        // The stop captures the timer itself and not the layer, so it keeps the timer alive until
        // then. A repeated call sets a new moment on the same timer.
        this->WhileOpen += Subscription([timer = m_services.Timer] { timer->StopTimer(); });
    }
    void OnPress(UIButton& button, Ids caption, std::function<void()> action) {
        SetLocalizedText(*button.Caption(), caption);
        this->WhileOpen += button.OnSinglePressEvent.Subscribe(std::move(action));
    }

 private:
    const MatchingWindowServices m_services;
    MatchingTarget m_target;
};

/// It is time: the player may gather a team, or look at the competition.
class MatchingNotifyUILayer final : public MatchingWindowLayer<MatchingNotifyView> {
 public:
    struct TeamServices {
        std::shared_ptr<LobbyCreationService> Creation;
        std::shared_ptr<LobbyQuitUIService> Quit;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    MatchingNotifyUILayer(const Needs& needs, MatchingWindowServices services, TeamServices teams)
        : MatchingWindowLayer(needs, std::move(services), LocationType::MatchingNotifyWindow),
          m(std::move(teams)),
          m_errors(m.Dialogs, WhenUnavailable(Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM,
                                              kTeamUnavailable)) {}

 private:
    void OnOpening(MatchingNotifyView& view) override {
        const auto schedule = Schedule();
        if (!schedule) return CloseWindow();
        OnPress(*view.AcceptButton, Ids::GO_OVER, [this] { Accept(); });
        OnPress(*view.CancelButton, Ids::DECLINE, [this] { CloseWindow(); });
        // Set before the countdown starts, so that even one that ends at once closes the window.
        // The countdown runs to the battle itself: for one at 12:00 the window goes at 12:00, when
        // the mode no longer counts as available.
        Timer().OnTimerEndAction = [this] { CloseWindow(); };
        CountDownTo(*schedule->NextMatchingDateTime().Value(), view);
        PlaySound(SoundEventType::UIMetaRankedModeAvailable);
    }
    void WriteTexts(MatchingNotifyView& view) override {
        const ReminderWords words = ShowTarget(view);
        view.UpperText->SetText(Localized(words.UntilBattle));
        view.BottomText->SetText(Localized(words.Question));
    }

    void Accept() {
        // A competition has a screen of its own; a mode goes on to gather a team, in a task that
        // outlasts this call and handles its own errors.
        if (!Mode())
            return Dispatcher()->GoTo(
                {LocationType::Competition, std::make_shared<CompetitionDataToGo>(CompetitionId())});
        TaskUtils::HVForgetWithCancelling(CreateRankedLobbySafeAsync(Mode()->MissionPlayersConfig));
    }

    Task<> CreateRankedLobbySafeAsync(MissionPlayersConfigEnum playersConfig) {
        // Keeps the layer alive over the waits below, as the timer may close the window in the
        // meantime.
        const auto self = shared_from_this();
        try {
            // The old lobby has to be left first. False ends the task without a message, and no
            // team is created.
            if (!co_await m.Quit->QuitLobbyIfActiveAsync({})) co_return;
            co_await m.Creation->CreateLobbyAsync(LobbyTypeEnum::TEAM, MultiplayerMissionTypeEnum::PVP,
                                                  playersConfig, {});
        } catch (const ServerNotConfirmedException& refusal) {
            LogFailure();
            m_errors.ShowDialogWindowByAnswerStatus(
                static_cast<std::uint16_t>(refusal.Status()), DomainEnum::LOBBY,
                Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM, kNoTeam,
                Ids::PLEASE_CONTACT_SUPPORT_TO_RESOLVE_THE_PROBLEM);
        } catch (const std::exception&) {
            LogFailure();
            m.Dialogs->ShowError(Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM,
                                 DomainEnum::LOBBY, kNoTeam, nullptr,
                                 Ids::PLEASE_CONTACT_SUPPORT_TO_RESOLVE_THE_PROBLEM);
        }
    }
    // Has to be called inside a catch block: elsewhere current_exception() is null and the log
    // would have no cause.
    static void LogFailure() {
        HVLogger::Exception("MatchingNotifyUILayer.CreateRankedLobbySafeAsync: Can not create ranked lobby!",
                            std::current_exception());
    }

    // Has to stay declared before m_errors, which is built from m.Dialogs, since members are
    // initialised in order of declaration.
    const TeamServices m;
    const AnswerStatusErrorHandler m_errors;
};

/// Offers a reminder, or takes back the one that the player has asked for.
class MatchingSubscribeUILayer final : public MatchingWindowLayer<MatchingSubscribeView> {
 public:
    MatchingSubscribeUILayer(const Needs& needs, MatchingWindowServices services)
        : MatchingWindowLayer(needs, std::move(services), LocationType::MatchingSubscribeWindow) {}

 private:
    void OnOpening(MatchingSubscribeView& view) override {
        const auto schedule = Schedule();
        if (!schedule) return CloseWindow();
        // Decided once per opening. Both subscribing and unsubscribing close the window, so the
        // offer need not switch while it is open.
        Reminders().IsModeScheduled(Target()) ? OfferToUnsubscribe(view) : OfferToSubscribe(view, schedule);
        // One battle may begin while the player looks at the window.
        WhileOpen += schedule->NextMatchingDateTime().Subscribe([this, &view](std::optional<DateTime> next) {
            if (next) CountDownTo(*next, view);
        });
    }

    void WriteTexts(MatchingSubscribeView& view) override {
        const auto schedule = Schedule();
        if (!schedule) return;  // the last battle has begun meanwhile
        view.UpperText->SetText(Localized(ShowTarget(view).UntilNextBattle));
        view.BottomText->SetText(Reminders().IsModeScheduled(Target())
                                     ? Localized(Ids::YOU_ARE_ALREADY_SUBSCRIBED_TO_THE_NOTIFICATIONS)
                                     : Localized(Ids::YOU_WILL_RECEIVE_NOTIFICATION_X_MINUTES_BEFORE_BATTLE_0,
                                                 schedule->ModeAvailableNotifyMinutes));
    }

    void OfferToSubscribe(const MatchingSubscribeView& view, std::shared_ptr<MatchingInterval> schedule) {
        OnPress(*view.AcceptButton, Ids::SUBSCRIBE, [this, schedule] {
            // The time is worked out on the press and not on opening. With 10 minutes' notice and
            // a battle at 12:00 it is 11:50, but 12:50 if that battle has begun meanwhile and the
            // next is at 13:00. Without a next battle nothing is scheduled and the window just
            // closes.
            if (const auto time = schedule->GetModeNotify()) Reminders().Schedule(Target(), *time);
            CloseWindow();
        });
        OnPress(*view.CancelButton, Ids::DECLINE, [this] { CloseWindow(); });
        // For a target that is already available the wait below would end at once and close the
        // window before the player could answer.
        if (IsTargetAvailable()) return;
        TaskUtils::HVForgetWithCancelling(CloseWhenItIsTimeAsync(m_offer.BeginAnew()));
    }
    /// The question must not keep a player out of the battle for which he has come.
    Task<> CloseWhenItIsTimeAsync(CancellationToken token) {
        co_await WaitWhile([this] { return !IsTargetAvailable(); }, token);
        CloseWindow();
    }
    void OfferToUnsubscribe(const MatchingSubscribeView& view) {
        // The buttons change roles here: Accept only closes and keeps the reminder, while Cancel
        // takes it back, which also ends the observer's wait for it.
        OnPress(*view.AcceptButton, Ids::OK, [this] { CloseWindow(); });
        OnPress(*view.CancelButton, Ids::UNSUBSCRIBE, [this] {
            Reminders().CancelSchedule(Target());
            CloseWindow();
        });
    }

    Period m_offer{WhileOpen};
};

/// Shows each reminder when its time has come.
class MatchingNotifyObserver final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<MatchingNotifyRepository> Reminders;
        std::shared_ptr<MatchingIntervalsRepository> Intervals;
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<ITimeSource> Time;
    };

    explicit MatchingNotifyObserver(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        SubscribeToAllDataReady([this] { FollowReminders(); }, Cts.Token(), m.Reminders);
    }

 private:
    void FollowReminders() {
        auto& reminders = m.Reminders->ScheduledMatchingNotifyDatas;
        // Those already loaded are taken up here and later ones through ObserveAdd, so each gets a
        // task of its own. Nothing suspends in between, so none slips through.
        for (const ScheduledMatchingNotifyData& reminder : reminders) Schedule(reminder);
        Subscriptions +=
            reminders.ObserveAdd().Subscribe([this](const auto& added) { Schedule(added.Value); });
    }
    void Schedule(const ScheduledMatchingNotifyData& reminder) {
        TaskUtils::HVForgetWithCancelling(ScheduleAsync(reminder, Cts.Token()));
    }

    // Takes the reminder by value: the list's own element is removed below while the task still
    // needs it.
    Task<> ScheduleAsync(ScheduledMatchingNotifyData reminder, CancellationToken token) {
        // Lets the loop in FollowReminders, or the Add in the repository, finish first. An overdue
        // reminder could otherwise be removed from the list in the middle of them.
        co_await NextFrame(token);
        // Compares target and time together. If the player drops a reminder for 11:50 and then
        // takes one for 12:50, this task ends and the new entry has its own.
        const auto isWanted = [&] { return m.Reminders->ScheduledMatchingNotifyDatas.Contains(reminder); };
        co_await WaitWhile([&] { return isWanted() && m.Time->GetDateTimeNow() < reminder.Time; }, token);
        if (!isWanted()) co_return;
        // Taken out, and the list stored, before the window opens, so that the player can ask for
        // the next battle and a restart does not bring this one back.
        m.Reminders->CancelSchedule(reminder.Target);
        if (m_isShowing) {
            // Noted before the wait, to tell a team joined meanwhile from one he was in already:
            // lobby 5 before and after still allows the reminder, 5 before and 8 after drops it.
            const int lobbyBefore = m.Lobby->CurrentLobbyId;
            co_await WaitWhile([this] { return m_isShowing; }, token);
            // The one before may have led into a team, or have stood there until the battles began.
            const bool isInNewTeam =
                m.Lobby->IsInLobbyNow().Value() && m.Lobby->CurrentLobbyId != lobbyBefore;
            const auto isStillOpen = [this](auto target) { return m.Intervals->IsModeAvailable(target); };
            if (isInNewTeam || !std::visit(isStillOpen, reminder.Target)) co_return;
        }
        m_isShowing = true;
        // Clears the flag when the coroutine ends, whether by closing, cancellation or an
        // exception. It needs a name: a temporary would be destroyed at once and clear the flag
        // while the window is open.
        const Subscription showing([this] { m_isShowing = false; });
        const auto data = std::visit(
            [](auto target) { return std::make_shared<MatchingNotifyDataToGo>(target); }, reminder.Target);
        co_await m.Screens->GoToAndWaitForCloseAsync({LocationType::MatchingNotifyWindow, data}, token);
    }

    const Needs m;
    bool m_isShowing = false;
};

}  // namespace

// The repository is bound by its class as well, since the windows and the observer take it as
// such; the observer is bound by its interfaces alone, as it works from Initialize on and nothing
// here asks for it.
void UseMatchingReminders(Container& scene) {
    scene.BindInterfacesAndSelfTo<MatchingNotifyRepository>();
    BindWindow<MatchingNotifyUILayer>(scene, "Lobby/ReminderDue");
    BindWindow<MatchingSubscribeUILayer>(scene, "Lobby/ReminderOffer");
    scene.BindInterfacesTo<MatchingNotifyObserver>();
}

}  // namespace zarn::lobby
