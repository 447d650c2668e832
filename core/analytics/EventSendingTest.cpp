/*
 * Runs the event sending system against an HTTP server on this machine and checks what arrives at
 * its error and event paths. A test sets the answers of the server, starts a run of the client,
 * sends something and turns frames until the awaited requests or files show that the work is done.
 * Bodies picks the requests of one path, and Reports and Events parse them back with the
 * serializers, so the tests compare messages and parameters, not raw bytes. Where a test has
 * several runs, what one leaves behind on disk or in the preferences is what the next begins with.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/analytics/EventSendingSystem.h"
#include "core/analytics/EventSerializer.h"
#include "core/analytics/SendEventHelper.h"
#include "core/memory/LowMemory.h"
#include "core/parameters/ParamNames.h"
#include "core/reports/ErrorSerializer.h"
#include "core/testing/TestLog.h"
#include "platform/device/Preferences.h"
#include "platform/http/Http.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/testing/TestFolder.h"
#include "platform/testing/TestHttpServer.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

class EventSendingTest : public testing::Test {
 protected:
    /// A run of the client, which ends with the object.
    struct Run {
        // Takes the built-in address from the port, so a test chooses the server of a run. The
        // facts are read from the fixture anew at each request, which lets a test log the player
        // in while the run goes on.
        explicit Run(EventSendingTest& test, int port) {
            const auto client = [&test] { return test.m_client; };
            System = std::make_shared<EventSendingSystem>(
                test.m_folder.Path, client,
                ServerAddressWithSecure{ServerAddress("", "127.0.0.1", 0, port), false});
            System->Initialize();
        }
        // The body runs before the members are destroyed, so the system is disposed while the loop
        // and the HTTP client still exist.
        ~Run() { System->Dispose(); }

        // The loop and the client stand before the system so that they are built before it and
        // destroyed after it.
        FrameLoop Loop;
        Http Client;
        std::shared_ptr<EventSendingSystem> System;
    };

    EventSendingTest() {
        m_client.GameSessionId = "session";
        m_client.ClientBundleVersion = "5.6.18";
        m_client.Platform = "Android";
    }

    /// What the server got at the path.
    std::vector<std::string> Bodies(std::string_view path) const {
        // Keeps the order in which the server lists its requests; tests rely on it when they index
        // the result.
        std::vector<std::string> bodies;
        for (const auto& request : m_server.Requests()) {
            if (request.Path == path) bodies.push_back(request.Body);
        }
        return bodies;
    }
    std::vector<std::string> Reports() const {
        std::vector<std::string> messages;
        for (const std::string& body : Bodies("/public/error")) {
            messages.push_back(ErrorSerializer::Deserialize(body).Parameters.GetPairValue("EpLogMessage"));
        }
        return messages;
    }
    std::vector<EventData> Events() const {
        std::vector<EventData> events;
        // A body that is no event makes Deserialize throw, which fails the test instead of passing
        // unnoticed.
        for (const std::string& body : Bodies("/public/event/client")) {
            events.push_back(EventSerializer::Deserialize(body));
        }
        return events;
    }
    bool RunUntil(Run& run, const std::function<bool()>& condition) {
        return RunFramesUntil(run.Loop, condition);
    }

    // The folder has to stand before the preferences, whose path is built from it.
    TestFolder m_folder;
    ClientFacts m_client;
    BuiltInResources m_resources;
    // A configuration with its default values, so the lists of errors to ignore and to group are
    // empty.
    BuiltInResources::Registration m_config = BuiltInResources::Asset(
        SendingErrorsConfig::NAME, [] { return std::make_shared<SendingErrorsConfig>(); });
    Preferences m_preferences{m_folder.Path / "preferences"};
    TestHttpServer m_server;
};

TEST_F(EventSendingTest, AReportArrivesOnceHoweverManyRunsItTakes) {
    // Counts the reports that wait on disk. With the error code, a folder that does not exist yet
    // yields the end iterator and so 0, not an exception.
    const auto files = [&] {
        std::error_code none;
        return std::distance(std::filesystem::directory_iterator(m_folder.Path / "E", none), {});
    };
    {
        // A server that is stopped at once leaves a port where nobody answers, so the report
        // cannot be delivered and has to stay in its file.
        TestHttpServer gone;
        gone.Stop();
        Run run(*this, gone.Port());
        HVLogger::Error("It broke, loginToken=abc", {{CEParamNameS::LoginToken, "abc"}});
        run.Loop.RunFrame();
        run.Loop.RunFrame();
    }
    EXPECT_EQ(files(), 1);

    m_server.Answers["/public/error"] = {};
    // The first pass delivers the stored report and removes its file. The second finds no file,
    // and its five extra frames give a wrongly repeated report the time to arrive.
    for (int i = 0; i < 2; ++i) {
        Run run(*this, m_server.Port());
        ASSERT_TRUE(RunUntil(run, [&] { return files() == 0; }));
        run.Loop.RunFrames(5);
    }
    // The token is masked in the text and in the parameter that is appended in parentheses.
    EXPECT_THAT(Reports(), ElementsAre("It broke, loginToken=*** (loginToken=***)"));
    const ErrorData report = ErrorSerializer::Deserialize(Bodies("/public/error")[0]);
    EXPECT_EQ(report.Parameters.GetPairValue("ArgLoginToken"), "***");
    // The report was written by one run and sent by a later one, and it says so itself.
    EXPECT_EQ(report.Parameters.GetPairValue("EpIsFromCache"), "True");
}

TEST_F(EventSendingTest, EachCategoryAddsItsParameters) {
    const std::string common =
        "AccountIdLast,Platform,ClientBundleVersion,ClientBuildNumber,Time,Duid,Adid,DeviceModel,"
        "ClientBuildType,InstanceType,SystemLanguage,GameLanguage,CountryDevice,AnalyticsDuid,"
        "IsWasAuthorized";
    const std::string start =
        "AccountIdLast,Time,Adid,ClientBuildNumber,ClientBundleVersion,DeviceModel,Duid,InstallationDate,"
        "Platform,SystemLanguage,GameLanguage,CountryDevice,AnalyticsDuid,IsWasAuthorized";
    const std::string social = "AccountIdLast,Time,InstanceType,IsWasAuthorized";
    m_server.Answers["/public/event/client"] = m_server.Answers["/public/error"] = {};
    Run run(*this, m_server.Port());
    IClientEventsService& events = *run.System->Events;
    // Counts the events reported as sent; the test waits for all six it sends below.
    int accepted = 0;
    const Subscription count = events.OnEventSent().Subscribe([&](const EventData&) { ++accepted; });

    // A parameter of the caller gives way to the one that is added.
    events.SendCommonEvent(ClientEventName::Ping,
                           {{CEParamNameD::Time, DateTime()}, {CEParamNameI::Ping, 5}});
    events.SendStartEvent(ClientEventName::PushLaunch, {});
    events.SendSocialEvent(ClientEventName::ChatMessage, {});
    events.SendDisputableEvent(ClientEventName::Crash, {});
    // No frame has run since the first four events, yet Ping still arrives with account -1. So the
    // facts are taken when an event is handed over, not when it goes out. Only the two events
    // below carry the battle.
    m_client.AccountId = 7;
    m_client.IsBattleServer = true;
    m_client.BattleId = "b1";
    events.SendBillingEvent(ClientEventBillingName::PurchaseFailed, "message", "error", {});
    events.SendCommonEvent(ClientEventName::ClientInfo, {{CEParamNameS::LoginToken, "abc"}});
    ASSERT_TRUE(RunUntil(run, [&] { return accepted == 6; }));

    std::vector<std::string> lines;
    for (const EventData& event : Events()) {
        lines.push_back(fmt::format("{} {} ", event.Category, event.Type));
        for (const ParamsPair& pair : event.Parameters) lines.back() += pair.Key + ",";
        // Drops the comma after the last key.
        lines.back().pop_back();
    }
    // Ping stands before the common keys while Time keeps its place among them: the caller's Time
    // was dropped, not moved. The billing event arrives as a common BillingRequest with its own
    // name as the first parameter.
    EXPECT_THAT(
        lines,
        ElementsAre(
            "Common Ping Ping," + common + ",AccountId,SessionId", "Start PushLaunch " + start,
            "Social ChatMessage " + social + ",AccountId,SessionId", "Disputable Crash " + common,
            "Common BillingRequest EventName,Message,Error," + common + ",AccountId,SessionId,BattleId",
            "Common ClientInfo LoginToken," + common + ",AccountId,SessionId,BattleId"));
    const ParamsPairList ping = Events()[0].Parameters;
    // Without a login these parameters are still sent, with placeholders as their values.
    EXPECT_EQ(ping.GetPairValue(CEParamNameI::AccountId), "-1");
    EXPECT_EQ(ping.GetPairValue(CEParamNameS::SessionId), "Unknown:ClientIsNotAuthorized");
    EXPECT_EQ(ping.GetPairValue(CEParamNameS::AnalyticsDuid), "null");
    EXPECT_EQ(Events()[5].Parameters.GetPairValue(CEParamNameS::LoginToken), "***");

    // Events that need a login were reported.
    ASSERT_TRUE(RunUntil(run, [&] { return Reports().size() == 2; }));
    // Of the four events sent before the login, Ping and ChatMessage are the two that carry an
    // account and a session.
    EXPECT_THAT(Reports()[0], HasSubstr("generated before authorization"));
}

TEST_F(EventSendingTest, AnAddressThatFailsTwiceGivesWayToTheBuiltInOne) {
    using System = EventSendingSystem;
    m_server.Answers["/public/event/client"] = {};
    TestHttpServer region;  // has nothing at that path
    const ServerRegion europe{"Europe", {}, {{"", "127.0.0.1", 1, region.Port()}}};
    {
        Run run(*this, m_server.Port());
        // The region lists a single event service, which is not of this domain, so the call
        // throws; the next one finds it.
        EXPECT_THROW(run.System->InitializeAddress(europe, "com", false), InvalidOperationException);
        run.System->InitializeAddress(europe, "", false);
    }
    // Setting the address is enough to keep it; the test sent no event in that run.
    ASSERT_EQ(System::LoadLastSuccessEventServiceAddress()->Address, europe.Events[0]);

    // This run begins with the kept address of the region, although its built-in one is the server
    // that answers.
    Run run(*this, m_server.Port());
    run.System->Events->SendDisputableEvent(ClientEventName::Crash, {});
    ASSERT_TRUE(RunUntil(run, [&] {
        run.Loop.RunFrame(Seconds(10));  // the pause between two attempts
        return Events().size() == 1;
    }));
    // Both attempts went to the region, then the same event reached the built-in address, so the
    // change of address loses nothing. The failed address is forgotten as well and will not open
    // the next run.
    EXPECT_THAT(region.Requests(), SizeIs(2));
    EXPECT_EQ(System::LoadLastSuccessEventServiceAddress(), std::nullopt);

    // A stored text that cannot be parsed counts as no address instead of throwing.
    m_preferences.SetText("LastSuccessEventServiceAddress", "<no xml");
    EXPECT_EQ(System::LoadLastSuccessEventServiceAddress(), std::nullopt);
}

TEST_F(EventSendingTest, LowMemoryIsAnEvent) {
    m_server.Answers["/public/event/client"] = {};
    m_preferences.SetText("AppLastScene", "Main");
    Run run(*this, m_server.Port());
    // The handler is given no service, so its event has to find the running system by itself.
    PersistentLowMemoryHandler().RaiseLowMemory();
    ASSERT_TRUE(RunUntil(run, [&] { return Events().size() == 1; }));
    const ParamsPairList parameters = Events()[0].Parameters;
    // The amount depends on the machine, so only its sign is checked; stoi throws if the value is
    // no number.
    EXPECT_GT(std::stoi(parameters.GetPairValue(CEParamNameI::MemoryTotal)), 0);
    EXPECT_EQ(parameters.GetPairValue(CEParamNameS::Scene), "Main");
}

TEST_F(EventSendingTest, TheSessionIdGoesToTheServiceButNotIntoTheLog) {
    m_client.AccountId = 7;
    m_client.SessionId = "a1b2c3";
    m_server.Answers["/public/event/client"] = {};
    Run run(*this, m_server.Port());
    {
        // Lives only in this block, so its entries are those of the one call below.
        const TestLog log;
        SendEventHelper::SendCommonEvent(ClientEventName::RateGame);
        EXPECT_THAT(log.Entries, ElementsAre(testing::AllOf(HasSubstr("essionId=***"),
                                                            testing::Not(HasSubstr("a1b2c3")))));
    }
    ASSERT_TRUE(RunUntil(run, [&] { return !Events().empty(); }));
    // Unlike the login token, which is masked even in the body, the session id reaches the service
    // unchanged.
    EXPECT_EQ(Events()[0].Parameters.GetPairValue("SessionId"), "a1b2c3");
}

}  // namespace
}  // namespace zarn
