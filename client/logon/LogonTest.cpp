/*
 * Plays whole logons of a client against a server whose web answers and messages can be tampered
 * with. A test installs its hooks with Interfere, starts the client and runs it to an outcome,
 * which is "Main" or the id of the dialog that came up; Interfere without arguments takes the
 * hooks away, and a tap on the dialog's button begins the next try. Faults are built from small
 * functions and, for the most part, listed in one table that a single parameterized test works
 * through. Hooks run beside the client on other threads, hence the atomics and shared pointers.
 */
#include <atomic>
#include <thread>

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/config/ClientContext.h"
#include "client/app/config/ClientPrefs.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/shop/OffersData.h"
#include "client/logon/testing/TestLogon.h"
#include "platform/ui/text/TextLabel.h"
#include "server/net/Gateway.h"
#include "server/net/Session.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/session/HandshakeMessages.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/protocol/session/PingMessages.h"

namespace zarn::net {
namespace {

using namespace std::chrono_literals;
using server::As;
using server::Connection;
using server::Interference;
using testing::HasSubstr;
using testing::Not;

class LogonTest : public TestLogon {};

TEST_F(LogonTest, RegistersFromAnEmptyFolderAndComesBackToTheSameAccount) {
    StartClient();
    ASSERT_EQ(RunToOutcome(), "Main");
    const int account = ClientContext::AccountId();
    const std::string token = ClientContext::LoginToken(), session = ClientContext::SessionId();
    EXPECT_GT(account, 0);

    std::atomic<int> downloads = 0, registrations = 0;
    // Both hooks only count: nullopt and false let the request and the message go on to the real
    // server. The bool adds 1 for a match and 0 otherwise.
    Interfere({[&](const std::string& path) { return downloads += path.ends_with(".bin"), std::nullopt; },
               [&](Connection&, Message& message) {
                   return registrations += !!As<RegistrationRequest>(message), false;
               }});
    // The folder of the first run is still there, so this client should log in with the stored
    // token and take its files from the cache, without a download or a registration.
    StartClient();
    EXPECT_EQ(RunToOutcome(), "Main");
    Interfere();
    EXPECT_EQ(ClientContext::AccountId(), account);
    EXPECT_EQ(downloads, 0);
    EXPECT_EQ(registrations, 0);
    EXPECT_EQ(Logged(DebugLevel::Error), "");
    // The secrets of the session must not show up even in the most detailed log.
    EXPECT_THAT(Logged(DebugLevel::Debug), testing::AllOf(Not(HasSubstr(token)), Not(HasSubstr(session))));
}

TEST_F(LogonTest, OffersANewAccountWhereTheServerDoesNotKnowTheToken) {
    StartClient();
    ASSERT_EQ(RunToOutcome(), "Main");
    const int account = ClientContext::AccountId();
    ClientContext::SetLoginToken("forged");

    StartClient();
    ASSERT_EQ(RunToOutcome(), "1-019");
    // The button of this dialog leads to ToResetTokenAndReconnection, so the next round registers
    // instead of offering the unknown token again.
    Tap("button_action");
    EXPECT_EQ(RunToOutcome(), "Main");
    EXPECT_NE(ClientContext::AccountId(), account);
}

class TestersLogonTest : public TestLogon {
 protected:
    TestersLogonTest() : TestLogon({.HasTesters = true}) {}
};

TEST_F(TestersLogonTest, TestersLoadTheScriptsOfAllMissions) {
    StartClient();
    ASSERT_EQ(RunToOutcome(), "Main");
    // The logon's scene has been replaced by now, so the source is taken from the root container.
    const auto& scripts = Client->Containers.Root().Resolve<MapDictionaryDataSource>()->GaiMapByName();
    EXPECT_TRUE(scripts.Contains("Millbrook-tutorial_pve"));
    EXPECT_EQ(Logged(DebugLevel::Error), "");
}

TEST_F(LogonTest, BeginsAgainAfterAPause) {
    std::atomic<bool> isAsked = false;
    Interfere({.OnMessage = [&](Connection&, Message& message) {
        // Returning true swallows the request. Without an answer the client is sure to be still in
        // the midst of its logon when the pause comes.
        return As<OnlineProfileRequest>(message) && (isAsked = true);
    }});
    StartClient();
    EXPECT_TRUE(RunUntil([&] { return isAsked.load(); }));
    // Has to precede the pause, or the request of the next round would be swallowed too.
    Interfere();
    Client->Application.SetPaused(true);
    RunFor(50ms);
    Client->Application.SetPaused(false);
    EXPECT_EQ(RunToOutcome(), "Main");
}

/// What a server does wrong. `IsHit` is asked at each occasion, and says whether the fault still lasts.
using IsHit = std::function<bool()>;
using Fault = std::function<Interference(IsHit)>;

// Tampers with paths that end in `ending`; an empty one fits each path, as for "NoInternet".
// Status 0 means that the request is only held up by `delay` and then answered by the real server.
Fault Web(std::string ending, int status, std::string body = "", std::chrono::milliseconds delay = 0ms) {
    return [=](IsHit isHit) -> Interference {
        return {[=](const std::string& path) -> std::optional<Interference::WebAnswer> {
            // The path is tested first because `isHit` counts its calls: asked for other paths as
            // well, it would use up a fault that is to strike once.
            if (!path.ends_with(ending) || !isHit()) return std::nullopt;
            std::this_thread::sleep_for(delay);
            if (status == 0) return std::nullopt;
            return Interference::WebAnswer{status, body};
        }};
    };
}
Fault WebSlow(std::string ending) { return Web(std::move(ending), 0, "", 700ms); }

// Puts `act` in the place of the server's own handling of one kind of request. Since `act` is a
// plain function pointer, it cannot capture anything, which is why Refuse takes its status as a
// template argument.
template <class Request>
Fault On(void (*act)(Connection&)) {
    return [act](IsHit isHit) -> Interference {
        return {.OnMessage = [=](Connection& connection, Message& message) {
            if (!As<Request>(message) || !isHit()) return false;
            act(connection);
            return true;
        }};
    };
}
/// When so many requests have come. In the midst of them, the client could notice first that it cannot send
/// the next.
template <class Request>
Fault OnLastOf(int count, void (*act)(Connection&)) {
    return [=](IsHit isHit) -> Interference {
        // Shared, because copies of the hook must go on counting together. With a count of 3, the
        // first and second request are swallowed, the third sets off `act`, and so does the sixth.
        const auto come = std::make_shared<std::atomic<int>>(0);
        return {.OnMessage = [=](Connection& connection, Message& message) {
            if (!As<Request>(message) || !isHit()) return false;
            if (++*come % count == 0) act(connection);
            return true;
        }};
    };
}
void HangUp(Connection& connection) { connection.Cut(); }
void KeepSilent(Connection&) {}
void TalkNonsense(Connection& connection) { connection.Write(Bytes(64, 0xAB)); }
template <class Answer, int status>
void Refuse(Connection& connection) {
    const auto answer = New<Answer>();
    answer->Status = status;
    connection.CarriesSession ? connection.Named->Send(*answer) : connection.Send(*answer);
}

/// The servers of the list that is built in do not exist here.
TEST_F(LogonTest, EachTryLooksForTheListOfServersAgain) {
    const auto always = [] { return true; };
    Interfere(Web("gs.stable.xml", 503)(always));
    StartClient();
    EXPECT_EQ(RunToOutcome(), "1-015") << Logged(DebugLevel::Info);
    // A list that breaks off within a tag must count as no list, just like the 503 before it. That
    // it is asked for again at all depends on HandleChooseRegionFail, which drops the
    // configuration.
    Interfere(Web("gs.stable.xml", 200, "<config><clu")(always));
    Tap("button_action");
    EXPECT_EQ(RunToOutcome(), "1-015") << Logged(DebugLevel::Info);
    Interfere();
    Tap("button_action");
    EXPECT_EQ(RunToOutcome(), "Main");
}

TEST_F(LogonTest, TheNextTryGetsThroughWhereTheInternetWentBeforeTheListOfServersCame) {
    Interfere({[](const std::string& path) -> std::optional<Interference::WebAnswer> {
        // With the list alone out of reach the outcome is 1-015, as in the test above. With the
        // blank page gone as well the client finds the internet missing, and a different dialog
        // comes.
        if (path.ends_with("gs.stable.xml") || path.ends_with("/blank.html")) return {{503, ""}};
        return {};
    }});
    StartClient();
    ASSERT_EQ(RunToOutcome(), "1-012");
    Interfere();
    Tap("button_action");
    EXPECT_EQ(RunToOutcome(), "Main");
}

TEST_F(LogonTest, AHostThatNeverAnswersHoldsNobodyUp) {
    struct Host {
        std::atomic<bool> IsAsked = false, Answers = false;
    };
    // Held by shared pointer and captured by value, because the hook may still be sleeping in its
    // loop when the test's body has ended.
    const auto host = std::make_shared<Host>();
    Interfere({[host](const std::string& path) {
        if (path.ends_with("/generate_204")) host->IsAsked = true;
        while (path.ends_with("/generate_204") && !host->Answers) std::this_thread::sleep_for(10ms);
        return std::nullopt;
    }});
    StartClient();
    EXPECT_TRUE(RunUntil([&] { return host->IsAsked.load(); }));
    // Moves the client's clock past its patience, while the host goes on being silent.
    Skip(10s);
    EXPECT_EQ(RunToOutcome(), "Main");
    // Lets the sleeping hook out of its loop, which would otherwise never end.
    host->Answers = true;
}

TEST_F(LogonTest, TheLooksOfOffersComeAlsoWhereTheFirstTryFails) {
    // True at the first call and false from then on: the first exchange returns false, later ones
    // true. So one login is cut off, and the quiet restart gets through. The flag is shared
    // because a std::function must be copyable and an atomic is not.
    Interfere(On<LoginRequest>(HangUp)(
        [isHit = std::make_shared<std::atomic<bool>>()] { return !isHit->exchange(true); }));
    StartClient();
    ASSERT_EQ(RunToOutcome(), "Main");
    const auto looks = Client->Containers.Root().Resolve<PersistentOffersCatalogDataSource>();
    EXPECT_TRUE(RunUntil([&] { return looks->IsReady(); }));
}

TEST_F(LogonTest, TheInstallationIsReportedOnceAlsoWhereThatIsAcceptedLate) {
    const auto isDown = std::make_shared<std::atomic<bool>>(true);
    Interfere({[isDown](const std::string& path) -> std::optional<Interference::WebAnswer> {
        if (*isDown && path.ends_with("/event/client")) return {{503, ""}};
        return {};
    }});
    StartClient();
    ASSERT_EQ(RunToOutcome(), "Main");
    *isDown = false;
    EXPECT_TRUE(RunUntil([this] {
        // The report is tried again after some time, so each round of waiting moves the clock on
        // by a second.
        Skip(1s);
        return ClientPrefs::Instance().GetKey(PrefKeysB::LaunchedBefore, false);
    }));
}

TEST_F(LogonTest, ARefusalIsNotCalledAMissingConnection) {  // such as that of servers with a full disk
    constexpr int kStatus = ConfirmationMessage::STATUS_EXCEPTION;
    // The order matters: the refused registration leaves no account behind, so the second client
    // registers properly and then meets the refusal of its profile. Each fault has its own dialog,
    // hence the two ids below.
    for (const Fault& fault : {On<RegistrationRequest>(Refuse<RegistrationAnswer, kStatus>),
                               On<OnlineProfileRequest>(Refuse<OnlineProfileAnswer, kStatus>)}) {
        Interfere(fault([] { return true; }));
        StartClient();
        EXPECT_THAT(RunToOutcome(), testing::AnyOf("1-017", "1-010"));
        EXPECT_THAT(Find("Header")->GetComponent<TextLabel>()->ParsedText(),
                    HasSubstr("Something went wrong"));
    }
}

constexpr int kAlways = std::numeric_limits<int>::max();

struct Trouble {
    const char* Name;
    // The member bears the name of its type, so the type has to be written with its namespace.
    net::Fault Fault;
    const char* Outcome;
    /// Passes at once when the fault has struck.
    Seconds Wait = 0s;
    // So many occasions are spoilt, and the later ones go through.
    int Times = kAlways;
    /// How often the client waits before it gives up.
    int Waits = 1;

    // Found by GoogleTest, which would otherwise print the bytes of the struct when a test fails.
    friend void PrintTo(const Trouble& trouble, std::ostream* text) { *text << trouble.Name; }
};

// Outcomes follow from the rules of recovery. "LoginDown" is cut off twice: the first time leads
// to a quiet restart, the second strikes at the state that TryFastReconnection has remembered and
// brings the dialog. "LoginDownOnce" gets through at the restart and ends in Main.
// "LoginPutOffOnce" skips 6 s because the client waits 5000 ms before it begins again.
// "HandshakeSilent" needs two waits, since the client tries a second time before it gives up.
const Trouble kTroubles[] = {
    {"NoInternet", Web("", 503), "1-004"},
    {"OnlyAHotspotsWelcome", Web("", 200, "<html>Hotel"), "1-015"},
    {"ServerListSlow", WebSlow("gs.stable.xml"), "Main"},

    {"PreloginDown", Web("/prelogin", 503), "1-010"},
    {"PreloginSlow", WebSlow("/prelogin"), "Main"},
    {"LoginServiceDown", Web("/login", 503), "1-010"},
    {"LoginServiceSlow", WebSlow("/login"), "Main"},
    {"LoginServiceNonsense", Web("/login", 200, "nonsense"), "1-010"},
    {"LoginServiceBehindAPortal", Web("/login", 200, "<html>Hotel"), "1-023"},

    {"HandshakeDown", On<PlayerHandshakeRequest>(HangUp), "1-015"},
    {"HandshakeSilent", On<PlayerHandshakeRequest>(KeepSilent), "1-015", 40s, kAlways, 2},
    {"HandshakeNonsense", On<PlayerHandshakeRequest>(TalkNonsense), "1-015"},

    {"RegistrationDown", On<RegistrationRequest>(HangUp), "1-022"},
    {"RegistrationSilent", On<RegistrationRequest>(KeepSilent), "1-021", 70s},
    {"RegistrationRefused",
     On<RegistrationRequest>(Refuse<RegistrationAnswer, RegistrationAnswer::STATUS_NOT_UNIQUE_ID>), "1-017"},
    {"RegistrationNonsense", On<RegistrationRequest>(TalkNonsense), "1-018"},

    {"LoginDown", On<LoginRequest>(HangUp), "1-022"},
    {"LoginDownOnce", On<LoginRequest>(HangUp), "Main", 0s, 1},
    {"LoginSilent", On<LoginRequest>(KeepSilent), "1-021", 70s},
    {"LoginRefused", On<LoginRequest>(Refuse<LoginAnswer, LoginAnswer::STATUS_EXCEPTION>), "1-020"},
    {"LoginOfWrongDataset", On<LoginRequest>(Refuse<LoginAnswer, LoginAnswer::STATUS_INCORRECT_DATASET>),
     "1-006"},
    {"LoginPutOffOnce", On<LoginRequest>(Refuse<LoginAnswer, LoginAnswer::STATUS_WAITING_SYNCHRONIZATION>),
     "Main", 6s, 1},
    {"LoginNonsense", On<LoginRequest>(TalkNonsense), "1-020"},

    {"DictionaryDown", Web("META_DICTIONARY.bin", 503), "1-016"},
    {"DictionarySlow", WebSlow("META_DICTIONARY.bin"), "Main"},
    {"DictionaryMissing", Web("META_DICTIONARY.bin", 404), "1-016"},
    {"DictionaryNonsense", Web("META_DICTIONARY.bin", 200, "nonsense"), "1-016"},

    {"ProfileDown", On<OnlineProfileRequest>(HangUp), "1-022"},
    {"ProfileSilent", On<OnlineProfileRequest>(KeepSilent), "1-021", 70s},
    {"ProfileRefused",
     On<OnlineProfileRequest>(Refuse<OnlineProfileAnswer, OnlineProfileAnswer::STATUS_INITIALIZE_ERROR>),
     "1-006"},
    {"ProfileNonsense", On<OnlineProfileRequest>(TalkNonsense), "1-010"},

    {"TextsDown", Web("English.bin", 503), "1-024"},
    {"TextsSlow", WebSlow("English.bin"), "Main"},
    {"TextsNonsense", Web("English.bin", 200, "nonsense"), "1-024"},

    {"TimeSilentOnce", On<TimeSyncRequest>(KeepSilent), "Main", 40s, 3},
    {"TimeNonsense",
     OnLastOf<TimeSyncRequest>(ClientConfigurationStatic::TIME_SYNC_REQUEST_COUNT, TalkNonsense), "1-010"},
    {"EventServiceDown", Web("/event/client", 503), "Main"},
};

class LogonTroubleTest : public TestLogon, public testing::WithParamInterface<Trouble> {};

TEST_P(LogonTroubleTest, IsToldOrOvercomeAndTheNextTryGetsThrough) {
    const Trouble& trouble = GetParam();
    const auto hits = std::make_shared<std::atomic<int>>(0);
    // With Times at 1, the first call compares 0 < 1 and strikes, the second compares 1 < 1 and
    // lets the request pass. The count goes on rising after that, and the loop below relies on it.
    Interfere(trouble.Fault([hits, times = trouble.Times] { return (*hits)++ < times; }));
    StartClient();
    for (int wait = 0; wait < trouble.Waits; ++wait) {
        // Makes sure that the fault has really struck; a misspelt path would otherwise pass for a
        // trouble overcome. In the second round it waits for the second hit, which is the client's
        // next try.
        ASSERT_TRUE(RunUntil([&] { return *hits > wait; }));
        if (trouble.Wait == 0s) break;
        // Gives the client real time to begin its waiting before the clock jumps over it.
        RunFor(200ms);
        Skip(trouble.Wait);
    }
    ASSERT_EQ(RunToOutcome(), trouble.Outcome) << Logged(DebugLevel::Warning);
    // An overcome trouble leaves no dialog, so there is no button to tap.
    if (IsInMain()) return;

    // The fault has to go before the tap, or the next try would run into it again.
    Interfere();
    Tap("button_action");
    EXPECT_EQ(RunToOutcome(), "Main") << Logged(DebugLevel::Warning);
    EXPECT_THAT(Logged(DebugLevel::Debug), Not(HasSubstr(ClientContext::LoginToken())));
}

// The name becomes part of the test's name, so each must be unique and consist of letters, digits
// and underscores.
INSTANTIATE_TEST_SUITE_P(, LogonTroubleTest, testing::ValuesIn(kTroubles),
                         [](const auto& info) { return info.param.Name; });

}  // namespace
}  // namespace zarn::net
