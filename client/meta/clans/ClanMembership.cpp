/*
 * Carries out at the client what joining, leaving or losing a clan means, and tells the player of
 * it. Three queue handlers react to news from the server: an accepted call, a rejected call and an
 * exclusion. ClanExitUIService does the leaving and disbanding that the player asks for, and the
 * exclusion handler passes its work to it as well. Membership itself is the content of
 * PublicClanDataSource, where null stands for no clan. Leaving and disbanding clear it only after
 * the server has agreed, an exclusion clears it in any case.
 */
#include "client/meta/clans/ClanMembership.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/ParamNames.h"
#include "client/meta/clans/ClansButton.h"
#include "client/meta/clans/PlayerClanCalls.h"
#include "client/meta/clans/PlayerClanSection.h"
#include "client/meta/queue/QueueHandlers.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/tasks/Waits.h"
#include "platform/ui/text/TextTags.h"
#include "shared/protocol/clans/Clan.h"
#include "shared/protocol/clans/ClanEditMessages.h"
#include "shared/protocol/clans/ClanMessages.h"

namespace zarn::clans {
namespace {

using Ids = LocalizationStringIds;
using queue::ReactiveQueueItemType;

// Numbers passed along with the error dialogs. Several failures to disband share one headline, so
// the number is what tells them apart.
enum : std::uint16_t { kNotDismissed = 11, kNoRight = 12, kDismissedAlready = 13, kNotLeft = 14 };

AnswerStatusErrorHandler::ContentByAnswerStatus DismissDialogs() {
    using Answer = ClanDismissAnswer;
    // A clan that still has members gets the same headline as the others, but no number.
    return {{Answer::NOT_ENOUGH_RIGHT, {Ids::FAILED_TO_DISBAND_CLAN, {}, kNoRight}},
            {Answer::STATUS_CLAN_NOT_EMPTY, {Ids::FAILED_TO_DISBAND_CLAN, {}, {}}},
            {Answer::STATUS_CLAN_DELETED, {Ids::FAILED_TO_DISBAND_CLAN, {}, kDismissedAlready}}};
}

// A clan's name may hold characters that the label would take for tags, hence the escaping.
void TellOf(IDialogWindowUIService& dialogs, Ids news, const PublicClanInfo& clan) {
    dialogs.ShowMessage({}, Localized(news, EscapeTags(clan.Name)));
}

/// What comes next would take the place of the dialog, unread.
Task<> WaitUntilRead(const IDialogWindowUIService& dialogs, CancellationToken token) {
    // Read once, so a dialog that opens later does not prolong the wait. Without any dialog the
    // condition is false at once and the wait ends. The lambda may refer to this local, because
    // the coroutine's frame keeps it until the wait is over.
    const ShownDialog shown = dialogs.LastShown();
    co_await WaitWhile([&] { return shown && *shown == DialogFate::Open; }, std::move(token));
}

/// A clan has accepted the player.
class ClanCallConfirmationHandler final
    : public queue::ReactiveRewardBehavior<ClanCallConfirmationNotification> {
 public:
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<PublicClanDataSource> Clan;
        std::shared_ptr<PlayerClanCallsRepository> Calls;
        std::shared_ptr<MainClanButtonNotificationModel> Button;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    // The base is initialized before m, so it can still copy Messages out of needs before the rest
    // is moved away.
    explicit ClanCallConfirmationHandler(Needs needs)
        : ReactiveRewardBehavior(ReactiveQueueItemType::ClanCallConfirmation, needs.Messages),
          m(std::move(needs)) {}

 private:
    Task<> HandleRewardAsync(Ref<ClanCallConfirmationNotification> news, CancellationToken token) override {
        try {
            m.Button->SetNotification(true, true);
            // Who was away knows his clan already, by the name that it has now.
            const Ref<PublicClanInfo>& known = m.Clan->PublicClan();
            // With clan 7 known and news of clan 7 the data stays as it is. With no clan known, or
            // clan 9, the clan from the news is set.
            if (!known || known->Id != news->PublicClan->Id) m.Clan->SetData(news->PublicClan);
            // Membership settles all open calls, while a rejection removes just the one to that
            // clan.
            m.Calls->ClearCalls();
            // Awaited, so that the message below is shown after the change of screen and not
            // before it.
            if (m.Screens->IsLocationActive(LocationType::ClanList))
                co_await m.Screens->GoToAsync({LocationType::MainScreen});
            TellOf(*m.Dialogs, Ids::CLAN_CALL_CONFIRMED_IN_0, *news->PublicClan);
        } catch (const std::exception&) {
            HVLogger::Exception("ClanJoinUIService::JoinClanWithNotifyAsync",
                                {{CEParamNameI::ClanId, news->PublicClan->Id}}, std::current_exception());
            // Whoever awaits the task learns of the failure too, and the wait for the dialog is
            // skipped.
            throw;
        }
        // Outside the try block, so that an exception from the wait, such as a cancellation, is
        // not logged as a failure to join.
        co_await WaitUntilRead(*m.Dialogs, std::move(token));
    }

    const Needs m;
};

class ClanCallRejectionHandler final : public queue::ReactiveRewardBehavior<ClanCallRejectionNotification> {
 public:
    ClanCallRejectionHandler(std::shared_ptr<net::IServerMessagesService> messages,
                             std::shared_ptr<PlayerClanCallsRepository> calls,
                             std::shared_ptr<IDialogWindowUIService> dialogs)
        : ReactiveRewardBehavior(ReactiveQueueItemType::ClanCallRejection, std::move(messages)),
          m_calls(std::move(calls)),
          m_dialogs(std::move(dialogs)) {}

 private:
    // Not a coroutine: the call is removed and the message shown before this returns, and only the
    // wait is left to the task. That task holds the dialogs by reference, so m_dialogs has to
    // outlive it.
    Task<> HandleRewardAsync(Ref<ClanCallRejectionNotification> news, CancellationToken token) override {
        m_calls->RemoveClanCall(news->Clan->Id);
        TellOf(*m_dialogs, Ids::CLAN_CALL_REJECTED_IN_0, *news->Clan);
        return WaitUntilRead(*m_dialogs, std::move(token));
    }

    const std::shared_ptr<PlayerClanCallsRepository> m_calls;
    const std::shared_ptr<IDialogWindowUIService> m_dialogs;
};

class ClanExcludeNotificationHandler final : public queue::ReactiveRewardBehavior<ClanExcludeNotification> {
 public:
    ClanExcludeNotificationHandler(std::shared_ptr<net::IServerMessagesService> messages,
                                   std::shared_ptr<ClanExitUIService> exit,
                                   std::shared_ptr<MainClanButtonNotificationModel> button,
                                   std::shared_ptr<IDialogWindowUIService> dialogs)
        : ReactiveRewardBehavior(ReactiveQueueItemType::ClanExcludeNotification, std::move(messages)),
          m_exit(std::move(exit)),
          m_button(std::move(button)),
          m_dialogs(std::move(dialogs)) {}

 private:
    Task<> HandleRewardAsync(Ref<ClanExcludeNotification>, CancellationToken token) override {
        m_button->SetNotification(false, false);
        // Returns once the message has been requested, which gives the wait below its dialog. If
        // it throws, there is no wait.
        co_await m_exit->ExcludeSelfFromClanWithNotifyAsync(token);
        co_await WaitUntilRead(*m_dialogs, token);
    }

    const std::shared_ptr<ClanExitUIService> m_exit;
    const std::shared_ptr<MainClanButtonNotificationModel> m_button;
    const std::shared_ptr<IDialogWindowUIService> m_dialogs;
};

}  // namespace

// The error handler is built from m.Dialogs, so m has to stay declared before m_dismissErrors in
// the class.
ClanExitUIService::ClanExitUIService(Needs needs)
    : m(std::move(needs)), m_dismissErrors(m.Dialogs, DismissDialogs()) {}

Task<> ClanExitUIService::ExitClanWithConfirmationAsync(CancellationToken token) {
    try {
        // Any result but Ok leaves the clan and the screen untouched.
        if (co_await m.Dialogs->ShowConfirmationAsync(Ids::ARE_YOU_SURE_LEAVE_CLAN, token) !=
            UIDialogWindowResult::Ok)
            co_return;
        co_await m.Requests->Ask(New<ClanLeaveRequest>(), token);
        // Reached only with the server's consent, since Ask throws on a refusal. Clearing the clan
        // earlier would leave the client without one that the player still belongs to.
        m.Clan->SetData(nullptr);
        co_await m.Screens->GoToAsync({LocationType::MainScreen});
    } catch (const ServerNotConfirmedException&) {
        // All refusals get the same dialog here. Disbanding, in contrast, chooses its dialog by
        // the status.
        m.Dialogs->ShowError(Ids::FAILED_TO_QUIT_CLAN, DomainEnum::CLANS, kNotLeft, nullptr,
                             Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN);
    } catch (const std::exception&) {
        HVLogger::Exception("ClanExitUIService::ExitClanWithConfirmationAsync", std::current_exception());
    }
}

Task<> ClanExitUIService::TryDismissClanAsync(CancellationToken token) {
    constexpr const char* kPlace = "PlayerClanLeaveButtonController::TryDismissClanAsync";
    try {
        co_await m.Requests->Ask(New<ClanDismissRequest>(), std::move(token));
        m.Clan->SetData(nullptr);
        // Not awaited, unlike the change of screen after leaving, so the task does not wait for
        // the main screen.
        m.Screens->GoTo({LocationType::MainScreen});
    } catch (const ServerNotConfirmedException& refusal) {
        HVLogger::Exception(kPlace, std::current_exception());
        // The status is looked up among the dialogs of DismissDialogs: NOT_ENOUGH_RIGHT, for
        // example, is listed there with number 12.
        m_dismissErrors.ShowDialogWindowByAnswerStatus(static_cast<std::uint16_t>(refusal.Status()),
                                                       DomainEnum::CLANS, Ids::FAILED_TO_DISBAND_CLAN,
                                                       kNotDismissed);
    } catch (const std::exception&) {
        HVLogger::Exception(kPlace, std::current_exception());
        // Failures that carry no status from the server, so there is nothing to look up and the
        // general number 11 is used.
        m.Dialogs->ShowError(Ids::FAILED_TO_DISBAND_CLAN, DomainEnum::CLANS, kNotDismissed);
    }
}

// The local subscription runs its lambda when it is destroyed, on return as well as on an
// exception. The clan is therefore cleared last, after the change of screen and the message, and
// the sections being left still find it. The lambda holds its own pointer to the data source.
Task<> ClanExitUIService::ExcludeSelfFromClanWithNotifyAsync(CancellationToken) {
    // The clan is gone, whatever happens on the way to the main screen.
    const Subscription leaving([clan = m.Clan] { clan->SetData(nullptr); });
    try {
        // Perhaps under a window.
        if (std::ranges::any_of(
                std::array{LocationType::PlayerClanInfo, LocationType::PlayerClanParticipants,
                           LocationType::PlayerClanCalls},
                [this](LocationType section) { return m.Screens->IsLocationActive(section); }))
            co_await m.Screens->GoToAsync({LocationType::MainScreen});
        m.Dialogs->ShowMessage({}, Ids::YOU_HAVE_BEEN_EXCLUDED_FROM_CLAN);
    } catch (const std::exception&) {
        HVLogger::Exception("ClanExitUIService::ExcludeSelfFromClanWithNotifyAsync",
                            std::current_exception());
        // Passed on to the exclusion handler, which then does not wait for a dialog. The clan is
        // cleared even so.
        throw;
    }
}

// The exclusion handler takes ClanExitUIService in its constructor, so the two have to be bound
// together.
void UseClanMembership(Container& scene) {
    scene.Bind<ClanExitUIService>();
    scene.BindInterfacesTo<ClanExcludeNotificationHandler>();
    scene.BindInterfacesTo<ClanCallConfirmationHandler>();
    scene.BindInterfacesTo<ClanCallRejectionHandler>();
}

}  // namespace zarn::clans
