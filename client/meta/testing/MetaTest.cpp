/*
 * Runs the client's meta game against a server in the same process, with no network between them.
 * Requests are copied and answered directly, while messages from the server wait in a queue that
 * is dispatched in the next frame's update. Client and server share one clock, the server's
 * calendar, which each frame moves on. Start logs the player on, brings up the scene and runs one
 * frame to deliver the first messages.
 */
#include "client/meta/testing/MetaTest.h"

#include "client/app/assetcatalog/RemoteCatalogs.h"
#include "client/data/SmallModels.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/meta/account/Installer.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/MessageDispatcher.h"
#include "core/tasks/TaskUtils.h"
#include "core/tasks/TimerFactory.h"
#include "core/tasks/Turns.h"
#include "platform/device/Files.h"
#include "shared/protocol/session/LoginMessages.h"

namespace zarn {
namespace {

// Holds only a reference, so the calendar has to outlive it.
struct CalendarTime final : ITimeSource {
    explicit CalendarTime(const server::Calendar& calendar) : Calendar(calendar) {}
    DateTime GetDateTimeNow() const override { return Calendar.Now(); }

    const server::Calendar& Calendar;
};

/// Hands requests to the server, and what comes back to whoever waits for it, a frame later.
class DirectMessages final : public net::IServerMessagesService, public DisposableWithCts {
 public:
    using Interfaces = Types<net::IServerMessagesService>;

    DirectMessages(std::shared_ptr<server::DirectPlayer> player, std::shared_ptr<IBlockUIService> blockUI)
        : m_player(std::move(player)), m_blockUI(std::move(blockUI)) {
        m_player->OnMessage = [this](const Ref<Message>& message) { m_onTheWay.push_back(message); };
        m_dispatcher.RegisterUnhandledMessageHandler({this, &DirectMessages::Ignore});
        Subscriptions += FrameLoop::Current().Add(FramePoint::Update, FrameOrder::Input, [this] {
            // Both lists are swapped for empty ones first. What a handler causes the server to
            // send now waits for the next frame, and does not disturb this loop. The turns in
            // `answered` end with this function, after all messages have been dispatched.
            const auto answered = std::exchange(m_turnsTaken, {});
            for (const Ref<Message>& message : std::exchange(m_onTheWay, {})) m_dispatcher.Dispatch(*message);
        });
    }

    Task<> SendAsync(Ref<Message> message, CancellationToken, Options) override {
        Send(*message);
        co_return;
    }
    Task<> SendNotMandatoryAsync(Ref<Message> message, CancellationToken) override {
        Send(*message);
        co_return;
    }

 private:
    // The callback holds `this`, and the player is shared and may live on.
    void DisposeInternal() override { m_player->OnMessage = nullptr; }
    /// News for features that the test does without.
    void Ignore(Message&) {}

    /// The server must not keep anything of the client's.
    void Send(const Message& message) {
        const auto isNoEntity = [](const auto& record) { return record.recordType().Form != Wire::Entity; };
        const auto copy = boost::static_pointer_cast<Message>(DeepCopy(message, isNoEntity));
        m_player->Server.Answer(*m_player, *copy);
    }

    Task<Ref<Message>> Receive(MessageFilter filter, CancellationToken token, Milliseconds,
                               Options options) override {
        // Held by the coroutine, so the block ends with the wait, also when that is cancelled or
        // fails.
        const Subscription blocking = m_blockUI->BlockUI({.Options = options});
        co_return co_await ReceiveNotMandatory(std::move(filter), std::move(token), {});
    }
    Task<Ref<Message>> ReceiveNotMandatory(MessageFilter filter, CancellationToken token,
                                           Milliseconds) override {
        // Ends the wait when the caller gives up or when this service is disposed of, whichever
        // comes first. The timeout is not used.
        const CancellationTokenSource linked = CancellationTokenSource::LinkedTo({Cts.Token(), token});
        // The two subscriptions below refer to it, so it must be declared before them to be
        // destroyed after them.
        TaskCompletionSource<Ref<Message>> next;
        const Subscription end = linked.Token().Register([&next] { next.TrySetCanceled(); });
        const Subscription listening = m_dispatcher.Subscribe({filter.Type.Id}, [&](Message& message) {
            // The first message that fits wins; later ones leave the result as it is.
            if (!filter.Accepts || filter.Accepts(message)) next.TrySetResult(&message);
        });
        co_return co_await next.Task();
    }
    Task<Ref<Message>> SendAndReceive(Ref<Message> message, MessageFilter filter, CancellationToken token,
                                      Milliseconds timeout, Options options) override {
        const Subscription blocking = m_blockUI->BlockUI({.Options = options});
        co_return co_await SendNotMandatoryAndReceive(std::move(message), std::move(filter), std::move(token),
                                                      timeout);
    }
    Task<Ref<Message>> SendNotMandatoryAndReceive(Ref<Message> message, MessageFilter filter,
                                                  CancellationToken token, Milliseconds timeout) override {
        // Without Accepts, answers of one class cannot be told apart, so such requests go one at a
        // time. If two are made together, the second is sent only after the frame that dispatched
        // the messages for the first.
        if (!filter.Accepts) {
            const CancellationTokenSource linked = CancellationTokenSource::LinkedTo({Cts.Token(), token});
            m_turnsTaken.push_back(co_await m_turns[&filter.Type].Take(linked.Token()));
        }
        // Sending before listening loses nothing, because even an immediate answer stays in the
        // queue until a later update.
        Send(*message);
        co_return co_await ReceiveNotMandatory(std::move(filter), std::move(token), timeout);
    }

    void Deliver(MessageFilter filter, std::function<Task<>(Message&)> handler,
                 CancellationToken token) override {
        // Shared by the listener and the running handler, which may outlast the call that started
        // it.
        const auto isHandling = std::make_shared<bool>(false);
        Subscription listening = m_dispatcher.Subscribe({filter.Type.Id}, [=](Message& message) {
            // A message that comes while the handler is still busy with an earlier one is dropped,
            // not queued.
            if (*isHandling || (filter.Accepts && !filter.Accepts(message))) return;
            TaskUtils::HVForgetWithCancelling(Handle(handler, &message, isHandling));
        });
        TaskUtils::KeepUntilCancelled(std::move(listening), std::move(token));
    }
    // Takes its arguments by value, so that they live in the coroutine while the handler is
    // suspended and the dispatch has long returned.
    static Task<> Handle(std::function<Task<>(Message&)> handler, Ref<Message> message,
                         std::shared_ptr<bool> isHandling) {
        *isHandling = true;
        // Clears the flag however the handler ends; otherwise one exception would stop all further
        // deliveries.
        const Subscription done([isHandling] { *isHandling = false; });
        co_await handler(*message);
    }

    const std::shared_ptr<server::DirectPlayer> m_player;
    const std::shared_ptr<IBlockUIService> m_blockUI;
    net::MessageDispatcher m_dispatcher;
    std::vector<Ref<Message>> m_onTheWay;
    std::map<const RecordType*, Turns> m_turns;  // by the class of the answers
    std::vector<Subscription> m_turnsTaken;      // until what is on the way has come
};

}  // namespace

MetaTest::MetaTest() {
    // The binding made before has to go first, so that the client reads the same time as the
    // server.
    App.Services.Unbind<ITimeSource>();
    App.Services.Bind<ITimeSource>().FromInstance(std::make_shared<CalendarTime>(Player.Server.Calendar));
    App.Services.Bind<IClientEventsService>().FromInstance(Events);
    App.Services.BindInterfacesAndSelfTo<ReactiveTimerFactory>();
    App.Services.BindInterfacesAndSelfTo<AssetCatalogCdnLinkOverrider>();
    App.Platform.Assets.AddCatalog(InstallationFolder() / "client/assets/shop.json");
    // Unscaled time, so that slowing or pausing the game does not hold up the server's calendar.
    m_clock = App.Platform.Loop.Add(FramePoint::Update, FrameOrder::Input, [this] {
        MoveOn(std::chrono::round<TimeSpan>(App.Platform.Loop.Delta(FrameClock::Unscaled)));
    });
    Scene.BindInterfacesTo<DirectMessages>().WithArguments(Session.Player);
    Scene.Bind<PersistentMainReadyToActModel>();
    account::UseAccountNews(Scene);
}

// The order matters: the profile is fetched before LogOn, and the scene is up before its model is
// told that the data is ready and the server that the main scene begins.
void MetaTest::Start() {
    Player.Inbox.clear();  // the profile tells all that
    Session.Profile = Player.Ask(New<OnlineProfileRequest>())->UserConfiguration;
    Player.Inbox.clear();
    LogOn();
    GuiTest::Start();
    Get<PersistentMainReadyToActModel>().SetDataReady();
    Player.Server.BeginMainScene(Player);
    // Delivers what the server has sent by now. With a length of 0 it leaves the calendar where it
    // is.
    App.Platform.Loop.RunFrame(Seconds(0));
}

// Rounds to whole milliseconds: a frame of a sixtieth of a second counts as 17.
void MetaTest::MoveOn(TimeSpan time) {
    Player.Server.Calendar.MoveOn(std::chrono::round<server::Milliseconds>(time));
}

}  // namespace zarn
