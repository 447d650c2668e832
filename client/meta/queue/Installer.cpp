/*
 * Turns announcements of the server into staged queue items, and supplies the handlers for refunds
 * and offer lists. Rewards arrive as a list and are sorted by the number of their type;
 * invitations and offer updates arrive as messages of their own and are staged whole.
 * AllQueuedItemsHandler later takes the items from the shared storage and gives each to the
 * handler bound for its type. A refund is confirmed to the server after the player has read it,
 * while an offer update needs no confirmation.
 */
#include "client/meta/queue/Installer.h"

#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/shop/OffersData.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/ParamNames.h"
#include "client/meta/queue/AllQueuedItemsHandler.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/parameters/ParamNames.h"
#include "shared/protocol/lobby/LobbyInviteMessages.h"
#include "shared/protocol/rewards/RewardMessages.h"
#include "shared/protocol/shop/OfferMessages.h"
#include "shared/protocol/shop/Offers.h"

namespace zarn::queue {
namespace {

using enum ReactiveQueueItemType;

// A new kind of reward needs a row here as well as a handler. Without the row its items are logged
// and not staged; without the handler they are staged, then fail when their turn comes.
const std::map<int, ReactiveQueueItemType> kItemTypesOfRewards = {
    {ReactiveRewardTypes::BATTLE_PVE_RESULT, BattlePvEResult},
    {ReactiveRewardTypes::BATTLE_PVP_RESULT, BattlePvPResult},
    {ReactiveRewardTypes::CHEST, Chest},
    {ReactiveRewardTypes::OPEN_ENTITY, OpenEntity},
    {ReactiveRewardTypes::COMMAND_REWARD, Command},
    {ReactiveRewardTypes::LEAGUE_REWARD, League},
    {ReactiveRewardTypes::OFFERS_REWARD, OfferReward},
    {ReactiveRewardTypes::PURCHASE, Purchase},
    {ReactiveRewardTypes::REFUND, Refund},
    {ReactiveRewardTypes::RATE_US, RateUsWindow},
    {ReactiveRewardTypes::CLAN_CALL_NOTIFICATION, ClanCallConfirmation},
    {ReactiveRewardTypes::CLAN_CALL_REJECT, ClanCallRejection},
    {ReactiveRewardTypes::CLAN_EXCLUDED, ClanExcludeNotification},
    {ReactiveRewardTypes::VPR_STEP_REWARD, VprStep}};

/// Stages what the server announces.
class QueuedReactiveRewardsHandler final : public IInitializable, public DisposableWithCts {
 public:
    QueuedReactiveRewardsHandler(std::shared_ptr<net::IServerMessagesService> messages,
                                 std::shared_ptr<ReactiveRewardsStorage> storage)
        : m_messages(std::move(messages)), m_storage(std::move(storage)) {}

    void Initialize() override {
        // The callbacks hold a bare pointer to this object, so the token of Cts has to end the
        // subscriptions with it.
        m_messages->Subscribe<NewReactiveRewardItems>(
            [this](const NewReactiveRewardItems& news) { HandleReactiveRewards(news.Items); }, Cts.Token());
        StageEach<InviteToLobbyNotification>(InviteToLobby);
        StageEach<OffersUpdateNotification>(OffersUpdate);
    }

 private:
    template <class T>
    void StageEach(ReactiveQueueItemType type) {
        // The item keeps a Ref to the message itself until its turn comes, which is why the
        // parameter is not const. The handler casts it back to T, so the type given to StageEach
        // must belong to a handler for the same message.
        const auto stage = [=, this](T& news) {
            Log("QueuedNotificationsHandler.HandleNewNotification::Item added to common queue",
                *m_storage->Stage(type, Ref<Message>(&news)));
        };
        m_messages->Subscribe<T>(stage, Cts.Token());
    }
    static void Log(const std::string& message, const ReactiveQueueItem& item) {
        HVLogger::Debug(message, {{CEParamNameS::ReactiveQueueItem, item.ToString()}});
    }

    // An empty list is logged as an error and otherwise does nothing. Each item is judged by
    // itself, so one that is unknown or already in processing does not stop those behind it.
    void HandleReactiveRewards(const List<Ref<ReactiveRewardItem>>& items) const {
        if (items.IsEmpty())
            HVLogger::Error(
                "QueuedReactiveRewardsHandler.HandleReactiveRewards::Reactive rewards must contain at least "
                "1 item");
        HVLogger::Debug("QueuedReactiveRewardsHandler.HandleReactiveRewards",
                        {{CEParamNameI::Count, items.Count()}});
        for (const Ref<ReactiveRewardItem>& item : items) {
            // A missing item or type is looked up as 0, which ends in the error branch as long as
            // the table has no row for 0.
            const auto type = kItemTypesOfRewards.find(item && item->Type ? item->Type->Type : 0);
            if (type == kItemTypesOfRewards.end()) {
                HVLogger::Error(
                    "QueuedReactiveRewardsHandler.HandleReactiveRewards::Can not find reactive reward "
                    "handler!",
                    {{CEParamNameS::ReactiveRewardItem, item}});
            } else if (m_storage->IsRewardInProcessing(*item)) {
                // The server may announce a reward again while its first item still waits or is on
                // show, and a second item would show it twice. Once the first has ended, a new
                // announcement is staged as usual, which gives a failed reward another try.
                Log("QueuedReactiveRewardsHandler.HandleReactiveRewards::Item was skipped because the reward "
                    "already processing",
                    *m_storage->ItemOf(*item));
            } else {
                Log("QueuedReactiveRewardsHandler.HandleReactiveRewards::Item added to common queue",
                    *m_storage->Stage(type->second, item));
            }
        }
    }

    const std::shared_ptr<net::IServerMessagesService> m_messages;
    const std::shared_ptr<ReactiveRewardsStorage> m_storage;
};

/// The player's money has gone back: a text of the server says what for.
class ReactiveRewardHandlerRefund final : public ReactiveRewardBehavior<ShowTextNotification> {
 public:
    ReactiveRewardHandlerRefund(std::shared_ptr<net::IServerMessagesService> messages,
                                std::shared_ptr<IDialogWindowUIService> dialogs)
        : ReactiveRewardBehavior(Refund, std::move(messages)), m_dialogs(std::move(dialogs)) {}

 private:
    Task<> HandleRewardAsync(Ref<ShowTextNotification> reward, CancellationToken token) override {
        // Thrown before a dialog opens, so the base class does not go on to ask the server to give
        // the reward.
        if (reward->Message.IsEmpty())
            throw ReactiveRewardHandleException("ShowTextNotification message is null or empty");
        auto closed = std::make_shared<TaskCompletionSource<>>();
        // The task has to be taken first: the lambda below moves the pointer away and leaves
        // closed empty.
        const Task<> reading = closed->Task();
        // The dialog alone holds the source: where it goes unread, the reward comes again.
        m_dialogs->ShowMessage("", Localization::Instance().ParseLocalizationString(reward->Message.Str()),
                               [closed = std::move(closed)] { closed->TrySetResult(); });
        // Returns normally after the dialog's callback has run. A cancellation throws instead, and
        // the request to give the reward is then not sent.
        co_await WithCancellation(reading, token);
    }

    const std::shared_ptr<IDialogWindowUIService> m_dialogs;
};

/// A new list of offers waits its turn, so that none goes while the player looks at what they have bought.
class OffersUpdateNotificationHandler final
    : public NotificationHandlerCommonBehavior<OffersUpdateNotification> {
 public:
    OffersUpdateNotificationHandler(std::shared_ptr<PersistentOffersDataSource> offers,
                                    std::shared_ptr<IDialogWindowUIService> dialogs)
        : NotificationHandlerCommonBehavior(ReactiveQueueItemType::OffersUpdate),
          m_offers(std::move(offers)),
          m_dialogs(std::move(dialogs)) {}

 private:
    Task<> HandleNotificationAsync(Ref<OffersUpdateNotification> news, CancellationToken) override {
        try {
            // The list is built in full before it is handed over, so an exception on the way
            // leaves the former offers in place.
            PersistentOffersDataSource::ClientOffers offers;
            for (const Ref<Offer>& offer : news->Offers)
                offers.push_back(std::make_shared<ClientOffer>(*offer));
            m_offers->SetOffers(std::move(offers));
        } catch (...) {
            // The exception ends here, so the queue counts the item as handled without failure.
            // The player learns of it from the error dialog, for which the queue does not wait.
            HVLogger::Exception("OffersUpdateNotificationHandler::HandleNotificationAsync",
                                std::current_exception());
            m_dialogs->ShowError(LocalizationStringIds::FAILED_TO_UPDATE_SPECIAL_OFFERS_LIST,
                                 DomainEnum::OFFERS, kUpdateFailed);
        }
        // Nothing is awaited above; this statement makes the function a coroutine, so it can
        // return a Task.
        co_return;
    }

    static constexpr int kUpdateFailed = 3;

    const std::shared_ptr<PersistentOffersDataSource> m_offers;
    const std::shared_ptr<IDialogWindowUIService> m_dialogs;
};

}  // namespace

// Handlers of other features need no mention here: AllQueuedItemsHandler receives those bound by
// their interface and finds them by Type alone, so no two should share a type.
void UseReactiveRewards(Container& scene) {
    scene.Bind<ReactiveRewardsStorage>();
    scene.BindInterfacesAndSelfTo<AllQueuedItemsHandler>();
    scene.BindInterfacesTo<QueuedReactiveRewardsHandler>();
    scene.BindInterfacesTo<ReactiveRewardHandlerRefund>();
    scene.BindInterfacesTo<OffersUpdateNotificationHandler>();
}

}  // namespace zarn::queue
