/*
 * Runs the repository, the news handlers and the refresher together in a scene container, with a
 * fake server and a fake analytics adapter at the edges. Tests push messages in through the
 * server, which calls the handlers subscribed at scene start, and then check the maps, the record
 * in the data source, the events and the log. Refresh answers are held back until a test releases
 * them, and frames of the platform loop have to be run for waiting coroutines to move on.
 */
#include <gmock/gmock.h>

#include "client/app/sources/SessionDataSources.h"
#include "client/data/SmallModels.h"
#include "client/data/quests/QuestServices.h"
#include "client/data/testing/TestAppWithData.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "core/testing/TestLog.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn {
namespace {

using enum QuestStateEnum;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// Answers a refresh when the test says so.
struct Server : net::IServerMessagesService {
    // Notes the request and then stays suspended until a test completes Refresh or the token is
    // cancelled. One slot is enough, as the service has a single request under way at a time.
    Task<Ref<Message>> SendNotMandatoryAndReceive(Ref<Message> message, MessageFilter,
                                                  CancellationToken token, Milliseconds) override {
        // The static cast relies on refreshes being the only requests sent this way.
        Requests.push_back(boost::static_pointer_cast<RefreshQuestRequest>(message));
        Refresh.emplace();
        co_return co_await WithCancellation(Refresh->Task(), token);
    }
    // Handlers are found by the address of the record type, so one message type has one handler
    // here, and a later subscription replaces the earlier.
    void Deliver(MessageFilter filter, std::function<Task<>(Message&)> handler, CancellationToken) override {
        m_listeners[&filter.Type] = handler;
    }
    // The at call throws std::out_of_range when nobody has subscribed to this type of message,
    // which fails the test instead of dropping the news.
    void Tell(Message& news) { Forget(m_listeners.at(&news.recordType())(news)); }
    // The interface demands this and the following overrides. They finish at once and record
    // nothing.
    Task<> SendAsync(Ref<Message>, CancellationToken, Options) override { co_return; }
    Task<> SendNotMandatoryAsync(Ref<Message>, CancellationToken) override { co_return; }
    Task<Ref<Message>> Receive(MessageFilter, CancellationToken, Milliseconds, Options) override {
        co_return nullptr;
    }
    Task<Ref<Message>> ReceiveNotMandatory(MessageFilter, CancellationToken, Milliseconds) override {
        co_return nullptr;
    }
    Task<Ref<Message>> SendAndReceive(Ref<Message>, MessageFilter, CancellationToken, Milliseconds,
                                      Options) override {
        co_return nullptr;
    }

    std::vector<Ref<RefreshQuestRequest>> Requests;
    std::optional<TaskCompletionSource<Ref<Message>>> Refresh;

 private:
    std::map<const RecordType*, std::function<Task<>(Message&)>> m_listeners;
};

struct Analytics : IAnalyticsAdapter {
    void SendCustomEvent(const std::string& name, const AnalyticsParams&) override { Events.push_back(name); }
    std::vector<std::string> Events;
};

// Upgrade quests must name UpgradeQuestType themselves, since the default type is the one for main
// screen quests.
template <class T, class Type = MainScreenQuestType>
Ref<T> MainQuest(int id, QuestStateEnum state) {
    const auto quest = New<T>();
    quest->QuestType = WithId<Type>(id);
    quest->State = state;
    return quest;
}

class QuestsTest : public testing::Test {
 protected:
    QuestsTest() {
        m_app.LogOn();
        // The source reports data but has no record, which is how an account without quests looks
        // to the repository.
        m_app.Get<QuestsDataSource>().SetData(nullptr);
        m_scene.Bind<net::IServerMessagesService>().FromInstance(m_server);
        m_scene.Bind<IAnalyticsAdapter>().FromInstance(m_analytics);
        m_scene.Bind<AnalyticsAdaptersMediator>();
        m_scene.Bind<PersistentMainReadyToActModel>();
        UseQuests(m_scene);
        m_scene.Start();
        // A refresh waits for this model before it does anything else; without this line no
        // request would reach the server.
        m_scene.Resolve<PersistentMainReadyToActModel>()->SetDataReady();
    }
    ~QuestsTest() override { m_scene.Dispose(); }

    /// Opens the quests with two quests for the main screen and prize scales 5 and 6.
    void Open() {
        OpenQuestsAndOffersNotification news;
        news.MainScreenQuestsById = {{1, MainQuest<AccountMainScreenQuest>(1, STATE_IN_PROGRESS)}};
        // Id 2 differs from the main screen quest's 1, because both end up in one map.
        news.AccountUpgradeQuestsById = {
            {2, MainQuest<AccountUpgradeQuest, UpgradeQuestType>(2, STATE_IN_PROGRESS)}};
        news.PrizeScaleById = {{5, Scale()}, {6, Scale()}};
        m_server->Tell(news);
    }
    // The type has to be there: the repository reads it for its log line when a refresh brings the
    // scale.
    static Ref<AccountPrizeScale> Scale() {
        const auto scale = New<AccountPrizeScale>();
        scale->ScaleType = New<PrizeScaleType>();
        return scale;
    }
    // The task is not awaited, since it can't end before the answer does. The frame lets it get as
    // far as sending or queuing.
    void Refresh(List<int> scales, CancellationToken token = {}) {
        Forget(m_scene.Resolve<RefreshQuestService>()->SendRefreshQuestRequestAsync(std::move(scales), {},
                                                                                    std::move(token)));
        m_app.Platform.Loop.RunFrame();
    }
    // Passing {} leaves the map null rather than empty, and the service rejects such an answer.
    void AnswerRefresh(Map<int, Ref<AccountPrizeScale>> scales) {
        const auto answer = New<RefreshQuestAnswer>();
        answer->PrizeScaleById = std::move(scales);
        // Moved out first, because the next refresh in line may fill the slot again while this
        // result is being delivered.
        auto refresh = std::move(*m_server->Refresh);
        refresh.TrySetResult(answer);
        m_app.Platform.Loop.RunFrame();
    }
    static std::vector<int> Ids(const auto& map) {
        std::vector<int> ids;
        for (const auto& [id, value] : map) ids.push_back(id);
        return ids;
    }
    QuestsRepository& Quests() { return *m_scene.Resolve<QuestsRepository>(); }

    TestLog m_log;
    TestAppWithData m_app;
    // Built on the services of m_app, so it must be declared after it and is destroyed before it.
    Container m_scene{&m_app.Services};
    const std::shared_ptr<Server> m_server = std::make_shared<Server>();
    const std::shared_ptr<Analytics> m_analytics = std::make_shared<Analytics>();
};

TEST_F(QuestsTest, AnAccountWithoutQuestsIsReadyOnceTheyAreOpened) {
    EXPECT_FALSE(Quests().IsReady());
    Open();
    EXPECT_TRUE(Quests().IsReady());
    EXPECT_THAT(Ids(Quests().AccountMainScreenQuestById()), ElementsAre(1, 2));
}

TEST_F(QuestsTest, NewsReachTheScreensAndTheNextScene) {
    Open();
    std::vector<int> removed;
    int changes = 0;
    // Subscribes after Open, which swaps in new maps; an earlier subscription would watch the old
    // ones.
    const Subscription removals = Quests().AccountMainScreenQuestById().ObserveRemove().Subscribe(
        [&](const auto& event) { removed.push_back(event.Key); });
    const Subscription news = Quests().OnMainScreenQuestChanged.Subscribe([&] { ++changes; });
    SetAccountQuests message;
    message.AccountMainScreenQuests = {MainQuest<AccountMainScreenQuest>(1, STATE_REWARD_TAKEN),
                                       MainQuest<AccountMainScreenQuest>(3, STATE_COMPLETE)};
    const auto daily = New<AccountQuest>(), next = New<AccountQuest>();
    message.AccountQuestReplaces = {{daily, next}};
    m_server->Tell(message);
    EXPECT_THAT(removed, ElementsAre(1));
    // Two quests in one list make one change event.
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Quests().AccountMainScreenQuestById()[3].State, STATE_COMPLETE);
    // Quest 2 is missing here because the record keeps upgrade quests in a map of their own.
    EXPECT_THAT(Ids(m_app.Get<QuestsDataSource>().Quests()->AccountMainScreenQuestsById), ElementsAre(3));

    SetAccountQuests empty;
    m_server->Tell(empty);
    // The empty message is logged and goes no further, so the replacement from the message before
    // is still there.
    EXPECT_EQ(Quests().AccountQuestReplaces().Value()[daily], next);
    EXPECT_THAT(m_log.Entries, testing::Contains(HasSubstr("at least 1 item")));
}

// The first refresh holds the turn while two more queue, and the second of them in order is
// cancelled before it can send. So one request is out at first, and the answer to it lets the
// third call send its own.
TEST_F(QuestsTest, RefreshesFollowEachOther) {
    Open();
    Refresh({5, 6});
    CancellationTokenSource cancelled;
    Refresh({6}, cancelled.Token());
    Refresh({6});
    cancelled.Cancel();
    m_app.Platform.Loop.RunFrame();
    EXPECT_EQ(m_server->Requests.size(), 1u);
    AnswerRefresh({{5, Scale()}});
    // Both scales were asked for and the answer has just 5, so 6 is gone from the map and, below,
    // from the record.
    EXPECT_THAT(Ids(Quests().PrizeScaleById()), ElementsAre(5));
    EXPECT_THAT(Ids(m_app.Get<QuestsDataSource>().Quests()->PrizeScaleById), ElementsAre(5));

    ASSERT_EQ(m_server->Requests.size(), 2u);
    EXPECT_FALSE(m_server->Requests[1]->QuestGroupId);
    AnswerRefresh({});
    EXPECT_THAT(m_log.Entries, testing::Contains(HasSubstr("PrizeScaleById is null")));
    // The rejected answer never reached the repository, so its scales are as before.
    EXPECT_THAT(Ids(Quests().PrizeScaleById()), ElementsAre(5));
}

TEST_F(QuestsTest, AnalyticsHearOfDailyQuestsAndOfTheLastOne) {
    const auto group = New<AccountQuestGroup>();
    group->QuestGroup = WithId<QuestGroupType>(7);
    group->QuestGroup->Type = QuestGroupEnum::DAILY;
    for (int i = 0; i < 2; ++i) {
        AccountQuest& quest = *group->Quests.Add(New<AccountQuest>());
        quest.Quest = New<QuestType>();
        // Ties the quest to the group's key in the map, 7, by which the repository looks the group
        // up.
        quest.Quest->QuestGroup = 7;
    }
    OpenQuestsAndOffersNotification opening;
    opening.QuestGroupsById = {{7, group}};
    m_server->Tell(opening);

    // Changes the record that the group itself holds and sends the same one, so the check for the
    // whole group sees the new state.
    const auto complete = [&](int index) {
        group->Quests[index]->State = STATE_COMPLETE;
        SetAccountQuests message;
        message.AccountQuests = {group->Quests[index]};
        m_server->Tell(message);
    };
    complete(0);
    EXPECT_THAT(m_analytics->Events, ElementsAre("Event_21_Quests_Daily_Quest_Complete_Success"));
    complete(1);
    // Each completion sends the event for one quest, and the second adds the event for all.
    EXPECT_THAT(m_analytics->Events, ElementsAre(m_analytics->Events[0], m_analytics->Events[0],
                                                 "Event_22_Quests_Daily_All_Complete_Success"));

    int updates = 0;
    const Subscription counting = Quests().OnQuestsUpdated.Subscribe([&] { ++updates; });
    // Without its Quest the group can't be looked up, which makes the analytics step throw. The
    // update event must still follow.
    group->Quests[0]->Quest = nullptr;
    complete(0);
    EXPECT_THAT(m_log.Entries,
                testing::Contains(HasSubstr("Exception during sending quest completed event")));
    EXPECT_EQ(updates, 1) << "the screens hear of it all the same";
}

}  // namespace
}  // namespace zarn
