/*
 * Runs the queue in a test scene against a test server, from the announcement to the confirmation
 * that a reward was given. Small handlers write the name of their item type into a shared Screen
 * instead of opening windows, and wait there if the test keeps windows open. Tests announce
 * rewards, let time pass with Wait so that ticks can run, and compare what was shown, what the
 * server has given and which errors were logged. The refund and sign-in tests use the real dialogs
 * instead.
 */
#include <gmock/gmock.h>

#include "client/app/testing/SentEvents.h"
#include "client/data/shop/OffersData.h"
#include "client/gui/testing/TestDialogs.h"
#include "client/gui/testing/TestScreen.h"
#include "client/logon/signin/DebugSocialProfile.h"
#include "client/logon/signin/SignInInstallers.h"
#include "client/meta/queue/Installer.h"
#include "client/meta/queue/QueueHandlers.h"
#include "client/meta/queue/testing/TestQueue.h"
#include "platform/scene/DataFields.h"
#include "shared/protocol/lobby/LobbyInviteMessages.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/rewards/RewardMessages.h"

namespace zarn::queue {
namespace {

using enum ReactiveQueueItemType;
using Types = ReactiveRewardTypes;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// What the player sees.
struct Screen {
    std::vector<std::string> Shown;
    /// The player closes each window at once while there is none.
    std::optional<TaskCompletionSource<>> Open;
    // The next reward handler takes this over as its ActionAfterItemHandling and leaves it empty,
    // so it serves for one item.
    std::function<void()> WhenNextCloses;

    Task<> Show(std::string what, CancellationToken token) {
        Shown.push_back(std::move(what));
        if (Open) co_await WithCancellation(Open->Task(), token);
    }
};

template <ReactiveQueueItemType TYPE>
struct RewardHandler final : ReactiveRewardBehavior<CommonRewardNotification> {
    RewardHandler(std::shared_ptr<net::IServerMessagesService> messages, std::shared_ptr<Screen> screen)
        : ReactiveRewardBehavior(TYPE, std::move(messages)), m_screen(std::move(screen)) {}
    Task<> HandleRewardAsync(Ref<CommonRewardNotification> reward, CancellationToken token) override {
        ActionAfterItemHandling = std::exchange(m_screen->WhenNextCloses, nullptr);
        // Comes before Show, so a broken reward appears in the errors but not in Shown.
        if (!reward->Products) throw ReactiveRewardHandleException("broken");
        return m_screen->Show(EnumText(TYPE), token);
    }
    const std::shared_ptr<Screen> m_screen;
};

struct InvitationHandler final : NotificationHandlerCommonBehavior<InviteToLobbyNotification> {
    explicit InvitationHandler(std::shared_ptr<Screen> screen)
        : NotificationHandlerCommonBehavior(InviteToLobby), m_screen(std::move(screen)) {}
    Task<> HandleNotificationAsync(Ref<InviteToLobbyNotification>, CancellationToken token) override {
        return m_screen->Show("InviteToLobby", token);
    }
    const std::shared_ptr<Screen> m_screen;
};

class QueueTest : public GuiTest {
 protected:
    // The handlers are bound before Start. Rewards of other kinds have none here, apart from those
    // the queue's own installer brings.
    explicit QueueTest(bool canSignIn = false) {
        Scene.Bind<Screen>().FromInstance(m_screen);
        Scene.Bind<PersistentOffersDataSource>();
        Scene.BindInterfacesTo<RewardHandler<BattlePvPResult>>();
        Scene.BindInterfacesTo<RewardHandler<Chest>>();
        Scene.BindInterfacesTo<RewardHandler<Purchase>>();
        Scene.BindInterfacesTo<InvitationHandler>();
        if (canSignIn) UseSignIn();
        Start();
    }

    void UseSignIn() {
        using Settings = net::ClientDebugHVSocialProfileStandaloneModificationConfiguration;
        BuiltInResources::Current().Load<Settings>(Settings::NAME)->StandaloneSocialAuthEnabled = true;
        Scene.Bind<IClientEventsService>().FromInstance(std::make_shared<SentEvents>());
        net::SocialProfileInstaller::UseSocialProfile(Scene);
        UseAuthOffer(Scene);
    }

    // The pair differs in the products alone: RewardHandler throws when they are missing, which is
    // how a test makes the showing fail.
    static Ref<Message> Something() { return New<CommonRewardNotification>(nullptr, New<Products>()); }
    static Ref<Message> Broken() { return New<CommonRewardNotification>(); }
    void OpenWindows() { m_screen->Open.emplace(); }
    void CloseWindow() {
        // The old source is moved out and replaced before it is completed. Completing it may
        // resume the queue at once, and the next window must then wait on the new source, not on
        // the one just closed.
        TaskCompletionSource<> closed = std::move(*m_screen->Open);
        OpenWindows();
        closed.TrySetResult();
    }
    const std::vector<std::string>& Shown() {
        // Items are staged first and handled at a later tick, so the list is read after some time
        // has passed.
        Wait(0.1);
        return m_screen->Shown;
    }

    // Has to precede m_server, which refers to the server inside it.
    const TestQueue m_queue{Scene};
    TestRewardServer& m_server = *m_queue.Server;
    const std::shared_ptr<Screen> m_screen = std::make_shared<Screen>();
};

// The server numbers announced rewards from 0: the purchase is 0, the chest 1, the battle result
// 2. The invitation is a plain message without a number. The first three items are staged
// together, so the chest overtakes the purchase, and the numbers are given in the order 1, 0, 2.
TEST_F(QueueTest, OneThingAtATimeAndTheMostImportantFirst) {
    OpenWindows();
    m_server.Announce(Types::PURCHASE, Something());
    m_server.Tell(*New<InviteToLobbyNotification>());
    m_server.Announce(Types::CHEST, Something());
    EXPECT_THAT(Shown(), ElementsAre("Chest"));
    m_server.Announce(Types::BATTLE_PVP_RESULT, Something());  // waits for the end of the round
    // A reward is not given while its window is open.
    EXPECT_THAT(m_server.Given, IsEmpty());
    CloseWindow();
    EXPECT_THAT(Shown(), ElementsAre("Chest", "Purchase"));
    EXPECT_THAT(m_server.Given, ElementsAre(1));
    CloseWindow();
    CloseWindow();
    EXPECT_THAT(Shown(), ElementsAre("Chest", "Purchase", "InviteToLobby", "BattlePvPResult"));
    EXPECT_TRUE(Get<ReactiveRewardsStorage>().IsDequeuingNow().Value());
    CloseWindow();
    Wait(0.1);
    EXPECT_FALSE(Get<ReactiveRewardsStorage>().IsDequeuingNow().Value());
    EXPECT_THAT(m_server.Given, ElementsAre(1, 0, 2));
}

TEST_F(QueueTest, EqualOnesKeepTheirOrderExceptForWhatIsEnqueuedLater) {
    auto& storage = Get<ReactiveRewardsStorage>();
    std::vector<std::string> order;
    // InboxMessage has no handler here, so each item fails and logs an error. The storage still
    // reports it as last handled, and that is where the order is read.
    const Subscription handled = storage.LastHandledReactiveItem().Changes().Subscribe(
        [&](const auto& last) { order.push_back(std::get<Text>(last.Item->Data).Str()); });
    // Holds the items back while ticks go on moving staged ones into the queue, so all four are
    // there before the first is taken.
    m_queue.Connector->IsGoing = true;
    for (const char* letter : {"1", "2", "3"}) storage.Stage(InboxMessage, Text(letter));
    Wait(0.1);
    // Staged items line up behind their equals, but Enqueue puts this one ahead of them: 4, 1, 2,
    // 3.
    storage.Enqueue(InboxMessage, Text("4"));
    EXPECT_EQ(storage.CountOf(InboxMessage), 4);
    m_queue.Connector->IsGoing = false;
    Wait(0.1);
    EXPECT_THAT(order, ElementsAre("4", "1", "2", "3"));
    EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("Can not find reactive reward handler")));
}

TEST_F(QueueTest, WhoIsAcceptedAndSentAwayByAClanMeanwhileHearsOfItInThisOrder) {
    auto& storage = Get<ReactiveRewardsStorage>();
    const auto order = [&storage] {
        std::vector<ReactiveQueueItemType> types;
        for (const auto& item : storage.Queue()) types.push_back(item->Type);
        return types;
    };
    m_queue.Connector->IsGoing = true;
    storage.Stage(ClanCallConfirmation);
    Wait(0.1);
    storage.Stage(Purchase);
    storage.Stage(ClanExcludeNotification);
    storage.Stage(ClanCallConfirmation);
    Wait(0.1);
    // The purchase overtakes the confirmation that was already queued. The clan items rank alike
    // and keep the order in which they came, so exclusion stays between the two confirmations and
    // the player last hears of the newer acceptance.
    EXPECT_THAT(order(),
                ElementsAre(Purchase, ClanCallConfirmation, ClanExcludeNotification, ClanCallConfirmation));
}

TEST_F(QueueTest, OfOffersOnlyTheLatestNewsCount) {
    auto& storage = Get<ReactiveRewardsStorage>();
    m_queue.Connector->IsGoing = true;
    storage.Stage(OffersUpdate, Text("old"));
    Wait(0.1);
    storage.Stage(OffersUpdate, Text("new"));
    Wait(0.1);
    // The later news replaces the data of the item already queued and does not remove it: there
    // are still two items, and both carry the new list.
    for (const auto& item : storage.Queue()) EXPECT_EQ(std::get<Text>(item->Data), "new");
    EXPECT_EQ(storage.CountOf(OffersUpdate), 2);
}

TEST_F(QueueTest, ARewardThatCannotBeShownStaysOnTheServerAndMayComeAgain) {
    // Built by hand with number 0, the number that the first Announce below gives to its chest, so
    // the queue takes both for the same reward.
    const auto item = New<ReactiveRewardItem>(0, New<Types>(Types::CHEST, "", ""), DateTime());
    const auto announceAgain = [&] { m_server.Tell(*New<NewReactiveRewardItems>(List{item})); };
    OpenWindows();
    m_server.Announce(Types::CHEST, Broken());
    m_server.Announce(Types::PURCHASE, Something());
    // The first chest is still being processed, so this repeat is skipped and just one error
    // follows.
    announceAgain();
    EXPECT_THAT(Shown(), ElementsAre("Purchase"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken")));
    // By now the chest has failed and is no longer in processing. It is staged again, waits until
    // the purchase closes the round, and fails a second time.
    announceAgain();
    CloseWindow();
    Wait(0.1);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken")));
    EXPECT_THAT(m_server.Given, ElementsAre(1));

    // The server now refuses the request for the content, so the handler throws before anything is
    // shown or given.
    m_server.InfoStatus = ConfirmationMessage::STATUS_EXCEPTION;
    m_server.Announce(Types::CHEST, Something());
    EXPECT_THAT(Shown(), ElementsAre("Purchase"));
    EXPECT_THAT(m_server.Given, ElementsAre(1));
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(QueueTest, AnUnknownKindOfRewardDoesNotKeepTheOthersBack) {
    // Has no row in kItemTypesOfRewards, so it is logged and not staged, and the chest behind it
    // goes on as usual.
    m_server.Announce(99, Something());
    m_server.Announce(Types::CHEST, Something());
    EXPECT_THAT(Shown(), ElementsAre("Chest"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Can not find reactive reward handler")));
}

TEST_F(QueueTest, NothingComesUpWhileThePlayerWaitsForABattle) {
    // Runs after the battle result is done with and sets the matching parameters. The round is
    // then under way with the purchase already queued, so it has to pause between two items.
    m_screen->WhenNextCloses = [this] {
        m_queue.Matching->CurrentMatchingParams =
            std::optional(view::MatchingParams::CreatePve(false, nullptr));
    };
    m_server.Announce(Types::BATTLE_PVP_RESULT, Something());
    m_server.Announce(Types::PURCHASE, Something());
    EXPECT_THAT(Shown(), ElementsAre("BattlePvPResult"));
    m_server.Announce(Types::CHEST, Something());

    // Set before the matching mode is cleared, so that one reason to wait takes over from the
    // other without a gap.
    m_queue.Connector->IsGoing = true;
    m_queue.Matching->ClearMatchingMode();
    EXPECT_THAT(Shown(), ElementsAre("BattlePvPResult"));
    m_queue.Connector->IsGoing = false;
    // A chest ranks before a purchase, yet comes last here, because it was announced during the
    // round and had to wait for the next.
    EXPECT_THAT(Shown(), ElementsAre("BattlePvPResult", "Purchase", "Chest"));
}

TEST_F(QueueTest, ARefundIsExplainedUntilThePlayerHasReadIt) {
    const auto refund = New<ShowTextNotification>();
    refund->Message = "Gems are back";
    m_server.Announce(Types::REFUND, refund);
    // The same text, but a reward of its own with number 1: it opens after the first has been
    // read.
    m_server.Announce(Types::REFUND, refund);
    Wait(1);
    EXPECT_THAT(ShownTexts(), testing::Contains("Gems are back"));
    EXPECT_THAT(m_server.Given, IsEmpty());
    Tap("button_action");
    Wait(1);
    EXPECT_THAT(m_server.Given, ElementsAre(0));

    // Takes the place of the second refund's dialog, which nobody has read. The wait for it ends
    // and so does the round, but reward 1 is not given and stays with the server.
    Get<IDialogWindowUIService>().ShowMessage("Something else");
    Wait(1);
    EXPECT_FALSE(Get<ReactiveRewardsStorage>().IsDequeuingNow().Value());
    EXPECT_THAT(m_server.Given, ElementsAre(0));
}

struct SignInOfferTest : QueueTest {
    SignInOfferTest() : QueueTest(/*canSignIn=*/true) {}

    // Reward windows close at once here, as Open is not set, so a cancel button found afterwards
    // belongs to the offer.
    bool IsAskedAfter(int reward) {
        m_server.Announce(reward, Something());
        Wait(1);
        return Find("button_cancel") != nullptr;
    }
};

TEST_F(SignInOfferTest, ComesOnceAfterABattleAmongPlayers) {
    EXPECT_FALSE(IsAskedAfter(Types::CHEST));
    EXPECT_TRUE(IsAskedAfter(Types::BATTLE_PVP_RESULT));
    LookAt("sign-in-offer");
    Tap("button_cancel");
    Wait(1);
    // Once declined, the offer does not return after the next battle. The list below proves that
    // this second result was shown, so the offer was not missing for want of a trigger.
    EXPECT_FALSE(IsAskedAfter(Types::BATTLE_PVP_RESULT));
    EXPECT_THAT(Shown(), ElementsAre("Chest", "BattlePvPResult", "BattlePvPResult"));
}

}  // namespace
}  // namespace zarn::queue
