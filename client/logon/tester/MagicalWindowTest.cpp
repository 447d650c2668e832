#include "client/app/analytics/LoadingStateAnalyzer.h"
#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/ClientContext.h"
#include "client/logon/tester/MagicalWindowAccess.h"
#include "client/logon/tester/TypedAddress.h"
#include "client/logon/testing/TestLogon.h"
#include "platform/ui/controls/InputField.h"

namespace zarn::net {
namespace {

using namespace std::chrono_literals;

class MagicalWindowTest : public TestLogon {
 protected:
    /// The logon comes to its end meanwhile, and waits for the finger. That comes down late: during a slow
    /// logon it would open the window.
    void PressTheCorner(Seconds time) {
        StartClient();
        const auto isLoading = [this](std::string_view state) {
            return RunUntil([state] { return ClientContext::LoadingStatus().CurrentStateName() == state; });
        };
        ASSERT_TRUE(isLoading("PingBattleHosts")) << Logged(DebugLevel::Info);
        const Vector2 corner = Client->Screen.Size() - Vector2(5, 5);
        Client->Input.PointerDown(0, corner);
        ASSERT_TRUE(isLoading("WaitForMagicalWindow")) << Logged(DebugLevel::Info);
        Skip(time);
        RunFor(20ms);
        Client->Input.PointerUp(0, corner);
    }
    void Type(std::string_view field, const std::string& text) {
        ASSERT_TRUE(RunUntil([field] { return Find(field); }));
        Find(field)->GetComponent<InputField>()->SetText(text);
    }
    void Open(const std::optional<std::string>& code = std::nullopt) {
        PressTheCorner(7s);
        Type("Code", code.value_or(MagicalWindowSettings::Load()->PIN));
        Tap("Ok");
    }
};

TEST_F(MagicalWindowTest, AShortPressOnlyHoldsTheLogonBack) {
    PressTheCorner(0s);
    EXPECT_EQ(RunToOutcome(), "Main");
}

TEST_F(MagicalWindowTest, AWrongCodeEndsTheApplication) {
    Open("1234");
    EXPECT_TRUE(Client->Application.IsQuitting());
}

TEST_F(MagicalWindowTest, CancellingKeepsTheAccountAndTheSettings) {
    Open();
    const int account = ClientContext::AccountId();
    Type("ClientPrefix", "second");
    for (const char* tab : {"Tab2", "Tab3", "Tab1"}) {
        Tap(tab);
        LookAt(tab);
    }
    Tap("Close");
    EXPECT_EQ(RunToOutcome(), "Main");
    EXPECT_EQ(ClientContext::AccountId(), account);
    EXPECT_EQ(ClientConfiguration::Instance().ClientPrefix, "");
    EXPECT_EQ(Logged(DebugLevel::Error), "");
}

TEST_F(MagicalWindowTest, WhatIsSavedHoldsInTheNextRun) {
    Open();
    Type("CatalogVersion", "7");
    Tap("Save");
    ASSERT_EQ(RunToOutcome(), "Main") << Logged(DebugLevel::Warning);
    StartClient();
    EXPECT_EQ(ClientConfiguration::Instance().AssetCatalogVersion, "7");
    EXPECT_EQ(Logged(DebugLevel::Error), "");
}

TEST(TypedAddressTest, ReadsWhatTestersType) {
    const std::pair<const char*, const char*> cases[] = {
        {" localhost:4000 ", "|127.0.0.1|4000"},
        {"10.0.0.7:81", "|10.0.0.7|81"},
        {"http://eu.login.example.org/path", "example.org|eu.login|80"},
        {"login.example.org:8443", "example.org|login|8443"},
        {"example.org", "|example.org|443"},
        {"", "none"},
        {"10.0.0.7", "none"},
        {"10.0.0.7:70000", "none"},
        {"ftp://example.org", "none"},
        {"two words", "none"}};
    for (const auto& [typed, expected] : cases) {
        const std::optional<ServerAddress> address = TryParseAddress(typed);
        EXPECT_EQ(address ? fmt::format("{}|{}|{}", address->Domain, address->PrefixOrIp, address->HttpPort)
                          : "none",
                  expected)
            << typed;
    }
}

}  // namespace
}  // namespace zarn::net
