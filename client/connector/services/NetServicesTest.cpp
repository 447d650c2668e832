/*
 * Tests the services around the connector: the server list, the internet check, the limits of a
 * wait, the bindings, the pings, the news of chat bans and the message log. Downloads run against
 * a local HTTP server, and tasks that wait need frames, so those tests run the loop until a
 * condition holds before they look at results. The fixtures built on TestSession have a client and
 * a server side, and what the server sends or echoes is observed through the client's dispatcher.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/app/sources/SessionDataSources.h"
#include "client/app/testing/SentEvents.h"
#include "client/app/testing/TestApp.h"
#include "client/connector/CheckerWaitMessage.h"
#include "client/connector/services/ChatBanMessageService.h"
#include "client/connector/services/GsXmlLoader.h"
#include "client/connector/services/InternetCheck.h"
#include "client/connector/services/NetworkInstaller.h"
#include "client/connector/services/PingHostsRepository.h"
#include "client/connector/testing/TestSession.h"
#include "client/net/transport/NetworkMessageListener.h"
#include "core/logging/DebugUtils.h"
#include "core/time/TimeUtils.h"
#include "platform/Platform.h"
#include "platform/device/Files.h"
#include "platform/testing/TestFolder.h"
#include "platform/testing/TestHttpServer.h"

namespace zarn::net {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

// The domains form the outer loop and the logins the inner one: prefixes a and b with the domains
// d1 and "" give a.d1, b.d1, a, b. An empty domain leaves the bare prefix, without a dot.
TEST(ServerConfigTest, EveryLoginStandsThereOnceForEachDomain) {
    const ServerConfig config = GsXmlLoader::ReadServerConfig(R"(
        <config>
          <domains><domain name="d1"/><domain name=""/></domains>
          <cluster name="main" secure="true"><regions>
            <region name="eu">
              <logins><login prefix="a" httpsPort="443" httpPort="80"/><login prefix="b"/></logins><events/>
            </region>
          </regions></cluster>
          <addressables><cdns><cdn link="http://cdn"/></cdns></addressables>
        </config>)");
    EXPECT_TRUE(config.IsSecure);
    EXPECT_THAT(config.AssetCatalogCdnLinks, ElementsAre("http://cdn"));
    std::vector<std::string> hosts;
    for (const ServerAddress& login : config.Regions.at(0).Logins) hosts.push_back(login.HostOrIp);
    EXPECT_THAT(hosts, ElementsAre("a.d1", "b.d1", "a", "b"));
    EXPECT_EQ(config.Regions[0].Logins[0].HttpsPort, 443);
    EXPECT_TRUE(config.Regions[0].Events.empty());
}

// A small document that the reader accepts, with one region and no logins. The tests below damage
// it or serve it, so each part that they erase must stand in it exactly as they spell it.
constexpr std::string_view kNoServers =
    "<config><domains/><cluster "
    "secure=\"true\"><regions><region><logins/><events/></region></regions></cluster>"
    "<addressables><cdns/></addressables></config>";

// Empty lists are fine, missing ones are not. The intact text is read first, so that each later
// failure comes from the part that was cut out.
TEST(ServerConfigTest, ADocumentThatLacksAPartIsNotBelieved) {
    EXPECT_EQ(GsXmlLoader::ReadServerConfig(std::string(kNoServers)).Regions.size(), 1);
    for (const std::string_view part :
         {"<domains/>", "<logins/>", "<events/>", "<cdns/>", "<addressables><cdns/></addressables>"}) {
        std::string damaged(kNoServers);
        // A part that is not in the text would make find() return npos and erase() throw
        // std::out_of_range, so a misspelt part cannot pass unnoticed.
        damaged.erase(damaged.find(part), part.size());
        EXPECT_THROW(GsXmlLoader::ReadServerConfig(damaged), FormatException) << part;
    }
    EXPECT_THROW(GsXmlLoader::ReadServerConfig("<config/>"), FormatException);
}

TEST(ServerConfigTest, LoadsFromTheWebOrFromTheApplication) {
    const Silence silence;
    TestApp app;
    Platform& platform = app.Platform;
    // The name "servers" is no web address, so the loader looks for it among the built-in texts,
    // where this puts it.
    const auto registration =
        BuiltInResources::Asset("servers", [] { return std::make_shared<const std::string>(kNoServers); });
    const auto events = std::make_shared<SentEvents>();
    TestHttpServer server;
    server.Answers["/servers"] = {.Body = std::string(kNoServers)};
    server.Answers["/empty"] = {.Body = ""};
    server.Answers["/hotel"] = {.Body = "<html><body>Please log in to this hotel's network</body></html>"};
    const auto load = [&](const std::string& url) {
        const auto task = GsXmlLoader::LoadServerConfigAsync(url, events);
        // The download goes on while frames run, so the result is asked for after the task is
        // done.
        RunFramesUntil(platform.Loop, [&] { return task.IsDone(); });
        return task.Result();
    };
    EXPECT_TRUE(load("servers").IsSecure);
    EXPECT_TRUE(load(server.Url("/servers")).IsSecure);
    EXPECT_THROW(load("none"), HVException);
    EXPECT_THROW(load(server.Url("/empty")), HVException);
    // The unknown built-in name and the empty answer throw, but neither sends an event. The next
    // two loads fail as downloads and send one each, which is why the events are compared at both
    // points.
    EXPECT_THAT(events->Lines, testing::IsEmpty());
    EXPECT_THROW(load(server.Url("/none")), ResourceLoaderResultException);
    EXPECT_THROW(load(server.Url("/hotel")), ResourceLoaderResultException);
    EXPECT_THAT(events->Lines, ElementsAre(testing::HasSubstr("ResourceNotFound"),
                                           testing::HasSubstr("InvalidResourceType")));
}

// Each way has one good answer and one that must be refused. An empty body is not enough for
// Generate204, which goes by the status, and the last case leaves the path that is asked for
// without an answer.
TEST(InternetCheckTest, KnowsTheExpectedAnswers) {
    struct Case {
        CheckerType Type;
        const char* Path;
        TestHttpServer::Answer Answer;
        bool IsConnected;
    };
    const Case cases[] = {
        {CheckerType::Blank, "/blank.html", {.Body = ""}, true},
        {CheckerType::Blank, "/blank.html", {.Body = "Please log in to this hotel's network"}, false},
        {CheckerType::Generate204, "/generate_204", {.Status = "204 No Content"}, true},
        {CheckerType::Generate204, "/generate_204", {.Body = ""}, false},
        {CheckerType::Blank, "/elsewhere", {}, false},
    };
    FrameLoop loop;
    Http http;
    for (const Case& one : cases) {
        TestHttpServer server;
        server.Answers[one.Path] = one.Answer;
        // Both hosts are the same server, so the path alone shows which page the checker has
        // chosen.
        InternetConnectionChecker checker({server.Url(""), server.Url("")}, one.Type);
        // Without this call IsDone() would stay false, and the loop below would wait in vain.
        checker.SendRequest();
        RunFramesUntil(loop, [&] { return checker.IsDone(); });
        EXPECT_EQ(checker.IsConnected(), one.IsConnected) << one.Path;
    }
}

class CheckerWaitMessageTest : public testing::Test, protected TestSession {};

TEST_F(CheckerWaitMessageTest, TellsWhyThereIsNoMoreTime) {
    struct Case {
        int Receive, Inactivity, Long;
        TimeoutExpiredReason Reason;
    };
    // In milliseconds, and far more than the one second that the wait has lasted.
    constexpr int kForever = 1'000'000;
    // With 1000 ms gone, a receive limit of 1,000,000 leaves time whatever the other limits say. A
    // limit of 500 is used up, and then the others decide: inactivity -1 gives SocketIsIdle, a
    // last limit of 0 gives MessageWasNotReceivedTooLong, and two large ones still give HaveTime.
    const Case cases[] = {
        {kForever, -1, 0, TimeoutExpiredReason::HaveTime},
        {500, -1, kForever, TimeoutExpiredReason::SocketIsIdle},
        {500, kForever, 0, TimeoutExpiredReason::MessageWasNotReceivedTooLong},
        {500, kForever, kForever, TimeoutExpiredReason::HaveTime},
    };
    const std::int64_t aSecondAgo = TimeUtils::GetMilliTicks() - 1000;
    for (const Case& one : cases) {
        const CheckerWaitMessage checker(*Connector, aSecondAgo, one.Receive, one.Inactivity, one.Long);
        EXPECT_EQ(checker.Check(), one.Reason);
    }
    // A lost connection outweighs the limits: even with plenty of time left the reason is
    // NetworkIsDisconnected.
    Client.Connection.Disconnect(NetworkDisconnectMode::Immediately);
    EXPECT_EQ(CheckerWaitMessage(*Connector, aSecondAgo, kForever, kForever, kForever).Check(),
              TimeoutExpiredReason::NetworkIsDisconnected);
}

class NetworkInstallerTest : public testing::Test, protected TestSession {};

// UseNetworkingServices() does not bind the active connector, the monitor, the waiting window or
// the model of the pings, so the test supplies them before it resolves anything.
TEST_F(NetworkInstallerTest, TheServicesFindEverythingTheyNeed) {
    Container container;
    const auto network = NetworkInstaller::UseNetworking(container, "Battle", 1000);
    NetworkInstaller::UseNetworkingServices(container);
    container.Bind<ActiveNetworkConnector>().FromInstance(Active);
    container.Bind<IConnectionMonitorService>().FromInstance(Internet);
    container.Bind<IBlockUIService>().FromInstance(Window);
    container.Bind<PersistentPingHostsModel>().FromInstance(std::make_shared<PersistentPingHostsModel>());
    EXPECT_EQ(container.Resolve<Network>(), network);
    // Compared by address: the container must hand out the dispatcher inside this network, not
    // another one, or subscribers would hear nothing.
    EXPECT_EQ(container.Resolve<MessageDispatcher>().get(), &network->Dispatcher());
    // The fresh model has neither battle hosts nor a login ping, so the task ends at once with
    // false and no frames are needed.
    EXPECT_FALSE(container.Resolve<IPingHostsRepository>()->CheckPingsAsync().Result());
}

/// Hosts by name, with the time that their answer takes; others are silent.
struct FakePings : IClientPingFactory {
    // Either done from the beginning or never done. TimeInMs() may be called only when IsDone() is
    // true, since it reads the optional without a check.
    struct FakePing : IClientPing {
        explicit FakePing(std::optional<int> time) : Time(time) {}
        bool IsDone() const override { return Time.has_value(); }
        int TimeInMs() const override { return *Time; }
        std::optional<int> Time;
    };
    std::unique_ptr<IClientPing> CreatePingImpl(const std::string& host) override {
        const auto time = Times.find(host);
        // The time is taken when the ping is made, so a later change to Times affects new pings
        // only.
        return std::make_unique<FakePing>(time == Times.end() ? std::nullopt : std::optional(time->second));
    }
    std::map<std::string, int> Times;
};

class PingHostsRepositoryTest : public testing::Test, protected TestSession {
 protected:
    PingHostsRepositoryTest() {
        // Given back to the client, whose thread may look at it.
        Server.Answer<PingHostResult>([](PingHostResult& result) {
            const auto copy = New<PingHostResult>();
            copy->Pings = result.Pings;
            copy->LoginPing = result.LoginPing;
            return copy;
        });
        Model->BattleHosts = {"near", "far"};
        Model->LoginPing = New<PingHost>("login", 7);
    }

    // The order of these members matters: Repository is built from Model and Pings, and Listening
    // writes to Reports, so what is used must be declared before its user.
    std::shared_ptr<PersistentPingHostsModel> Model = std::make_shared<PersistentPingHostsModel>();
    std::shared_ptr<FakePings> Pings = std::make_shared<FakePings>();
    PingHostsRepository Repository{Messages, Model, Pings};
    std::vector<std::string> Reports;  // what the server has been told
    // The server sends each result back, so this sees what was reported. The text begins with the
    // login ping, followed by the battle hosts in their order.
    const Subscription Listening =
        Client.Connection.Dispatcher().Subscribe<PingHostResult>([this](PingHostResult& result) {
            std::string report = fmt::format("{} {}", result.LoginPing->Host, result.LoginPing->Ping);
            for (const Ref<PingHost>& ping : result.Pings) {
                report += fmt::format(", {} {}", ping->Host, ping->Ping);
            }
            Reports.push_back(report);
        });
};

// The first check finds both hosts silent, reports -1 for each and says no. The second has 40 ms
// for "near" and says yes. The third finds that success remembered and sends nothing, so there are
// two reports and not three.
TEST_F(PingHostsRepositoryTest, ReportsAllHostsUntilOneHasAnswered) {
    EXPECT_FALSE(RunToEnd(Repository.CheckPingsAsync()));
    Pings->Times["near"] = 40;
    EXPECT_TRUE(RunToEnd(Repository.CheckPingsAsync()));
    EXPECT_TRUE(Repository.CheckPingsAsync().Result());
    // The check waits for the sending and not for the echo, so the reports may arrive after the
    // tasks have ended.
    RunUntil([this] { return Reports.size() >= 2; });
    EXPECT_THAT(Reports, ElementsAre("login 7, near -1, far -1", "login 7, near 40, far -1"));
}

// Two different ways to a no: disposal cancels a check that still waits for silent hosts, and
// after the reset there are no hosts to ask.
TEST_F(PingHostsRepositoryTest, SaysNoWithoutHostsAndWhenItIsDisposedOf) {
    const auto broken = Repository.CheckPingsAsync();
    EXPECT_FALSE(broken.IsDone());
    Repository.Dispose();
    EXPECT_FALSE(broken.Result());
    Model->Reset();
    EXPECT_FALSE(Repository.CheckPingsAsync().Result());
}

class ChatBanMessageServiceTest : public testing::Test, protected TestSession {
 protected:
    /// As exact as dates travel.
    static DateTime Date(int milliseconds) { return DateTime(milliseconds * DateTime::TicksPerMillisecond); }
    /// Sends the news and waits until the client has processed it.
    void Announce(DateTime date) {
        bool isProcessed = false;
        // Listening begins before the message is sent, so that it cannot be missed.
        const Subscription listening = Client.Connection.Dispatcher().Subscribe<ChatBanChangeNotification>(
            [&isProcessed](ChatBanChangeNotification&) { isProcessed = true; });
        Server.Send(New<ChatBanChangeNotification>(date));
        RunUntil([&isProcessed] { return isProcessed; });
    }

    std::shared_ptr<PersistentChatBanRepository> Bans =
        std::make_shared<PersistentChatBanRepository>(std::make_shared<ChatConfigurationDataSource>());
    ChatBanMessageService Service{Messages, Bans};
};

// The list begins with the empty date, which the subscription delivers at once. Date(1) comes
// before the repository is ready and is dropped, not kept for later. The second SetDataReady()
// does not make Date(3) appear twice, and Date(4) comes after Dispose().
TEST_F(ChatBanMessageServiceTest, BringsTheNewsWhileTheRepositoryIsReady) {
    std::vector<DateTime> dates;
    const Subscription following =
        Bans->BanEndDate().Subscribe([&dates](const DateTime& date) { dates.push_back(date); });
    Service.Initialize();
    Announce(Date(1));
    Bans->SetDataReady();
    Announce(Date(2));
    Bans->SetDataReady();
    Announce(Date(3));
    Service.Dispose();
    Announce(Date(4));
    EXPECT_THAT(dates, ElementsAre(DateTime(), Date(2), Date(3)));
}

// A line holds the direction, the type, a number and the content in Base64: the bytes 1, 2, 3
// become AQID, and an empty message leaves the last field empty. Type 100 is written with its
// name, type 1 as a bare number.
TEST(NetworkMessageListenerTest, WritesALineForEachMessage) {
    const TestFolder folder;
    NetworkMessageListener listener(folder.Path);
    // Stopping a listener that was never started is an error, unlike adding a message to it, which
    // does nothing.
    EXPECT_THROW(listener.StopListening(), InvalidOperationException);
    listener.AddMessage(100, {}, NetworkMessageListener::NetworkMessageType::Sended);  // nobody listens
    listener.StartListening("scenario.txt");
    listener.AddMessage(100, std::vector<std::uint8_t>{1, 2, 3},
                        NetworkMessageListener::NetworkMessageType::Sended);
    listener.AddMessage(1, {}, NetworkMessageListener::NetworkMessageType::Received);
    listener.StopListening();
    // The search covers subfolders, so the test does not depend on where below the folder the file
    // is put. The pattern must match the whole text, so a line from the message before the start
    // would fail it.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.Path)) {
        if (entry.is_regular_file()) {
            EXPECT_THAT(ReadFile(entry.path()).value(),
                        testing::MatchesRegex("SEND;PING \\(100\\);[0-9]+;AQID\nRECEIVE;1;[0-9]+;\n"));
        }
    }
}

}  // namespace
}  // namespace zarn::net
