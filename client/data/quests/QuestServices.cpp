/*
 * Moves quest data from the server into the scene. Opening news becomes a fresh record in the
 * quests source, and the repository rebuilds itself from that source; later updates go straight to
 * the repository. Refreshes run the other way: a caller asks, the request waits for the ready
 * model and for its turn, and the confirmed answer is merged into the repository. A single flag
 * shared by the calls of one service keeps the requests from overlapping.
 */
#include "client/data/quests/QuestServices.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/data/ParamNames.h"
#include "client/data/SmallModels.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "platform/tasks/Waits.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"

namespace zarn {
namespace {

/// Brings the server's news of quests and daily offers to their keepers.
class QuestsNews final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<QuestsRepository> Repository;
        std::shared_ptr<QuestsDataSource> Quests;
        std::shared_ptr<SalesDataSource> Sales;
    };

    explicit QuestsNews(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        // Both handlers capture a bare this, so the subscriptions are tied to the token of this
        // object.
        m.Messages->Subscribe<SetAccountQuests>(
            [this](const SetAccountQuests& news) { OnQuestSetHandler(news); }, Cts.Token());
        m.Messages->Subscribe<OpenQuestsAndOffersNotification>(
            [this](const OpenQuestsAndOffersNotification& news) { NotificationHandler(news); }, Cts.Token());
    }

 private:
    void OnQuestSetHandler(const SetAccountQuests& news) const {
        const bool isEmpty = news.AccountQuests.IsEmpty() && news.AccountPrizeSteps.IsEmpty() &&
                             news.AccountQuestReplaces.IsEmpty() && news.PrizeScaleRewards.IsEmpty() &&
                             news.AccountMainScreenQuests.IsEmpty() && news.AccountUpgradeQuests.IsEmpty();
        // One filled list of the six is enough to go on. With none, the repository is left alone
        // and raises no events.
        if (isEmpty) {
            return HVLogger::Error(
                "SetAccountQuestsHandler.OnQuestSetHandler::message should contain at least 1 item");
        }
        m.Repository->UpdateQuests(news);
    }

    void NotificationHandler(const OpenQuestsAndOffersNotification& news) const {
        const auto quests = New<AccountQuests>();
        quests->PrizeScaleRewards = news.PrizeScaleRewards;
        quests->PrizeScaleById = news.PrizeScaleById;
        quests->QuestGroupsById = news.QuestGroupsById;
        quests->AccountMainScreenQuestsById = news.MainScreenQuestsById;
        quests->AccountUpgradeQuestsById = news.AccountUpgradeQuestsById;
        // The record goes over complete, because the repository reads it as soon as the source
        // reports its data.
        m.Quests->SetData(quests);
        m.Sales->SetData(news.Sales, true);
    }

    const Needs m;
};

}  // namespace

Task<> RefreshQuestService::SendRefreshQuestRequestAsync(List<int> prizeScaleIds, List<int> questGroupIds,
                                                         CancellationToken token) {
    co_await WaitUntil([this] { return m.ReadyToAct->IsReady(); }, token);
    // One list is enough, and the missing one is sent on as null.
    if (!prizeScaleIds && !questGroupIds) {
        co_return HVLogger::Error(
            "RefreshQuestService.SendRefreshRequestAsync::PrizeScaleIds and QuestsGroupIds can not be null "
            "together!");
    }
    const auto request = New<RefreshQuestRequest>();
    request->PrizeScaleId = prizeScaleIds;
    request->QuestGroupId = questGroupIds;
    // Either the end of this service or the caller's token stops both the wait for the turn and
    // the request.
    const CancellationTokenSource linked = CancellationTokenSource::LinkedTo({Cts.Token(), token});
    try {
        co_await WaitWhile([this] { return m_isWaiting; }, linked.Token());
        m_isWaiting = true;
        // Gives the turn back however the scope is left: after success, an exception or a
        // cancellation. It is created after the wait, so a call cancelled while queuing can't
        // release a turn that another call holds.
        const Subscription turn([this] { m_isWaiting = false; });
        const auto answer =
            co_await m.Messages->SendNotMandatoryAndReceiveAsync<RefreshQuestAnswer>(request, linked.Token());
        MessageHelper::ThrowIfNotConfirmed<HVRefreshQuestException>(*answer);
        // Thrown before the repository is touched, so such an answer removes no scales. The catch
        // below logs it.
        if (!answer->PrizeScaleById)
            throw HVException("RefreshQuestService.CheckRefreshQuestAnswer:: PrizeScaleById is null");
        m.Quests->RefreshQuests(*answer, prizeScaleIds);
    } catch (const OperationCanceledException&) {
    } catch (...) {
        HVLogger::Exception(
            "RefreshQuestService.SendRefreshRequestAsync:: Exception during refreshing quest using "
            "RefreshQuestRequest: ",
            {{CEParamNameS::Request, request}}, std::current_exception());
    }
}

void UseQuests(Container& scene) {
    scene.BindInterfacesAndSelfTo<QuestsRepository>();
    scene.BindInterfacesAndSelfTo<RefreshQuestService>();
    // Bound by its interfaces alone: nothing outside can name this type, and it is started through
    // IInitializable.
    scene.BindInterfacesTo<QuestsNews>();
}

}  // namespace zarn
