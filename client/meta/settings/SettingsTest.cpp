/*
 * Plays through the settings window, the sign-in and the question for stars with a client and a
 * test server. SettingsTest taps its way through the main scene, and some of its tests start the
 * client again to see what has lasted. SignInTest begins at the logon, on a server for testers.
 * RateUsTest builds a small scene with the reward queue and the rating windows, and its tests
 * begin with the question already sent. Objects are looked up by name, so renaming one in a
 * window's template breaks the tests that use it.
 */
#include "client/app/config/ClientContext.h"
#include "client/app/config/DeviceQuality.h"
#include "client/app/config/DeviceSound.h"
#include "client/app/shell/ApplicationEventDispatcher.h"
#include "client/app/testing/SentEvents.h"
#include "client/connector/Connector.h"
#include "client/gui/elements/UI.h"
#include "client/gui/elements/UIToggle.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/testing/TestScreen.h"
#include "client/logon/signin/DebugSocialProfile.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/queue/testing/TestQueue.h"
#include "client/meta/settings/Installer.h"
#include "client/meta/testing/MetaTest.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/text/TextLabel.h"
#include "server/game/Rewards.h"
#include "server/game/account/SocialProfiles.h"
#include "shared/protocol/inbox/InboxMessages.h"
#include "shared/protocol/rewards/RewardMessages.h"
#include "shared/protocol/session/SocialProfile.h"

namespace zarn::settings {
namespace {

using testing::Contains, testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::Not;

/// The settings window in the running game.
class SettingsTest : public TestMainScene {
 protected:
    // For taps that change the screen. Without Settle() the next lookup could come too early.
    void Open(std::string_view button) {
        Tap(button);
        Settle();
    }
    void OpenSettings() {
        StartAtMainScreen();
        Open("Settings");
    }
    static bool IsOn(std::string_view box) { return Find(box)->GetComponent<UIToggle>()->IsToggled(); }
    static bool IsFree(std::string_view box) { return Find(box)->GetComponent<UIToggle>()->Interactive(); }
    static void Slide(std::string_view bar, float value) {
        Find(bar)->GetComponentInChildren<Slider>()->SetValue(value);
    }
    static std::string TextOf(std::string_view button) {
        return Find(button)->GetComponentInChildren<TextLabel>()->GetText();
    }
};

TEST_F(SettingsTest, WhatIsChosenHoldsAtOnceAndIsThereTheNextTime) {
    OpenSettings();
    LookAtScreen(*Client, "settings");
    Slide("MusicBar", 0.25f);
    EXPECT_FLOAT_EQ(Get<PersistentDeviceSoundRepository>().MusicVolume.Value(), 0.25f);

    Slide("DetailBar", 2);
    // Weather must be on at level 2 first, otherwise finding it off at level 0 would prove
    // nothing.
    if (!IsOn("WeatherBox")) Tap("WeatherBox");
    Slide("DetailBar", 0);
    EXPECT_FALSE(IsOn("WeatherBox"));
    EXPECT_FALSE(IsFree("WeatherBox"));
    // Shadows, unlike weather, can be changed at level 0. The tap finds them on and turns them
    // off, and that choice has to survive the move to level 1.
    Tap("ShadowsBox");
    EXPECT_FALSE(Get<PersistentDeviceQualityRepository>().Shadows.Value());
    Slide("DetailBar", 1);
    EXPECT_FALSE(IsOn("WeatherBox")) << "the player switches it on again";
    EXPECT_TRUE(IsFree("WeatherBox"));
    EXPECT_FALSE(IsOn("ShadowsBox"));
    EXPECT_EQ(TextOf("DetailName"), "Medium");
    EXPECT_EQ(Get<PersistentDeviceQualityRepository>().BattleGraphicsLevel.Value(),
              ClientGraphicsQualityLevel::Medium);

    Open("FrameRate");
    LookAtScreen(*Client, "frame-rates");
    Tap("30 FPS");
    Open("Accept");
    EXPECT_EQ(TextOf("FrameRate"), "30 FPS");
    // The caption shows that the choice was taken over, this line that it is in force without a
    // restart.
    EXPECT_EQ(Client->Application.TargetFrameRate, 30);

    // A second client stands for the next run, so what is checked below must have been stored by
    // the first.
    StartClient([] { InstallMainScene(); });
    ExpectMainScreen();
    EXPECT_FLOAT_EQ(Get<PersistentDeviceSoundRepository>().MusicVolume.Value(), 0.25f);
    EXPECT_EQ(Get<PersistentDeviceQualityRepository>().TargetFrameRate().Value(), 30);
    EXPECT_FALSE(Get<PersistentDeviceQualityRepository>().Weather.Value());
}

TEST_F(SettingsTest, ADeviceIsMeasuredInABattle) {
    OpenSettings();
    Tap("TestFps");
    ExpectBattle();
    // The counter takes a while to appear. It has to be found before its text is read, because
    // TextOf() uses the result of Find() without a check.
    Expect("frame rate", [] { return Find("CounterFPS") && TextOf("CounterFPS").starts_with("FPS: "); });
    LookAt("measuring");
    Surrender();
}

TEST_F(SettingsTest, TheWholeGameSpeaksAnotherLanguageAtOnceAndTheNextTime) {
    OpenSettings();
    Open("Language");
    Tap("Deutsch");
    Tap("Accept");
    // Waits for both signs, the closed language window and the translated title, before the other
    // texts are compared.
    Expect("German settings", [] { return !Find("Accept") && TextOf("Title") == "Einstellungen"; });
    EXPECT_EQ(TextOf("Language"), "Deutsch");
    EXPECT_EQ(TextOf("DetailName"), "Viel");
    // The language of the chat does not follow that of the game.
    EXPECT_EQ(TextOf("ChatLanguage"), "English");
    Settle();
    LookAtScreen(*Client, "settings-german");
    Open("AboutTab");
    LookAtScreen(*Client, "about-german");

    StartClient([] { InstallMainScene(); });
    ExpectMainScreen();
    LookAtScreen(*Client, "main-german");
    EXPECT_EQ(Localized(LocalizationStringIds::SETTINGS), "Einstellungen");
}

TEST_F(SettingsTest, AResetAccountIsGoneAndTheNextRunBeginsAnew) {
    OpenSettings();
    Open("AboutTab");
    LookAtScreen(*Client, "about");
    std::vector<std::string> opened;
    // Takes the place of the browser and records the address. Returning true reports it as opened.
    Client->Application.UrlOpener = [&](const std::string& address) {
        opened.push_back(address);
        return true;
    };
    Tap("Site");
    EXPECT_THAT(opened, ElementsAre("https://zarn.invalid"));

    const int id = ClientContext::AccountId();
    Open("ResetAccount");
    const std::string disclaimer = Find("Disclaimer")->GetComponent<TextLabel>()->GetText();
    // The reset has to be confirmed with a number from the disclaimer. The search finds the first
    // digit from 1 to 9 and takes four characters from there, so "Enter 4821 to confirm" would
    // give 4821.
    Find("Number")->GetComponent<InputField>()->SetText(
        disclaimer.substr(disclaimer.find_first_of("123456789"), 4));
    Tap("Confirm");
    Expect("farewell", [] { return Find("button_cancel") != nullptr; });
    LookAtScreen(*Client, "farewell");
    // The account must be gone from the server while the farewell is still on the screen, before
    // the player leaves.
    Servers->Within([id](server::GameServer& server) { EXPECT_FALSE(server.Accounts.Exists(id)); });
    // What the client still asks for does not end the connection.
    net::ActiveConnector()->Value()->Network().SendMessageAsync(New<GetInboxRequest>());
    RunFor(std::chrono::milliseconds(500));
    Tap("button_cancel");
    // After a reset this button ends the application, as there is no account to go back to.
    EXPECT_TRUE(Client->Application.IsQuitting());

    StartClient();
    Expect("main scene", [] { return IsInMain(); });
    // A different id shows that the second run has a new account and has not revived the old one.
    EXPECT_NE(ClientContext::AccountId(), id);
}

TEST_F(SettingsTest, TheChatHasLanguagesOfItsOwn) {
    OpenSettings();
    Open("ChatLanguage");
    Tap("Français");
    Tap("Accept");
    Expect("French chat", [] { return !Find("Accept") && TextOf("ChatLanguage") == "Français"; });
    Settle();
    Open("TranslationLanguage");
    Tap("Italiano");
    Open("Accept");
    EXPECT_EQ(TextOf("TranslationLanguage"), "Italiano");
    EXPECT_EQ(TextOf("ChatLanguage"), "Français");
    // Changing the languages of the chat and of the translation leaves that of the game alone.
    EXPECT_EQ(TextOf("Language"), "English");

    Open("AboutTab");
    Open("SupportChat");
    EXPECT_TRUE(Get<ScreenDispatcher>().IsLocationActive(LocationType::Chat));
    LookAtScreen(*Client, "support");
}

using DesktopProfile = net::ClientDebugHVSocialProfileStandaloneModificationConfiguration;

TEST_F(SettingsTest, TheAccountIsBoundToAProfile) {
    ExpectedErrors = HasSubstr("Sign in failed");  // there is no platform, only the question for testers
    StartAtMainScreen();
    // Set before the sign-in is tapped, so that the client asks the question for testers where it
    // has no platform to sign in with.
    Client->Resources.Load<DesktopProfile>(DesktopProfile::NAME)->StandaloneSocialAuthEnabled = true;
    Open("Settings");
    Open("AboutTab");
    LookAtScreen(*Client, "sign-in");
    Tap("PlayGames");
    Expect("question", [] { return Find("button_action") != nullptr; });
    Tap("button_action");
    Expect("connection", [] { return Find("SignedIn") != nullptr; });
    // Once the account is bound, the button gives way to SignedIn.
    EXPECT_FALSE(Find("PlayGames"));
}

TEST_F(SettingsTest, WhoHasPlayedOnAnotherDeviceIsAskedBeforeThatAccountTakesThePlaceOfThisOne) {
    ExpectedErrors = HasSubstr("Sign in failed");
    StartAtMainScreen();
    Servers->Within([](server::GameServer& server) {
        server.HasTesters = true;  // nobody else may go over to another account
        const auto profile = New<SocialProfile>();
        profile->Type = SocialPlatformType::PlayGames;
        profile->UserId = "tester-1";
        // Another, newly registered account already owns the profile that the question for testers
        // will name. Signing in therefore meets a conflict instead of binding the profile to the
        // current account.
        server::BindProfile(server, server.Accounts.Register().Id, *profile);
    });
    Client->Resources.Load<DesktopProfile>(DesktopProfile::NAME)->StandaloneSocialAuthEnabled = true;
    Open("Settings");
    Open("AboutTab");
    const std::string token = ClientContext::LoginToken();
    // Cancelling has to come first, since the other answer leaves this account. The second round
    // also proves that the sign-in can be tried again after a refusal.
    for (const char* const answer : {"button_cancel", "button_action"}) {
        Tap("PlayGames");
        Expect("question for testers", [] { return Find("button_action") != nullptr; });
        Tap("button_action");
        Expect("question", [] {
            return std::ranges::count(ShownTexts(), Localized(LocalizationStringIds::Q_RESTORE_PROFILE)) > 0;
        });
        LookAtScreen(*Client, "other-account");
        // In the second round this shows that cancelling has kept the old login. In both rounds it
        // shows that nothing changes before the player has answered.
        EXPECT_EQ(ClientContext::LoginToken(), token);
        Open(answer);
    }
    // A new token is the sign that the client now belongs to the other account.
    Expect("logon with the other account", [&] { return ClientContext::LoginToken() != token; });
}

/// A server for testers, which takes their word for who they are.
struct SignInTest : net::TestLogon {
    SignInTest() : TestLogon({.HasTesters = true}) {}
};

TEST_F(SignInTest, AnotherDeviceFindsTheAccountOfAProfile) {
    StartClient();
    EXPECT_EQ(RunToOutcome(), "Main");
    const int id = ClientContext::AccountId();
    const auto profile = New<SocialProfile>();
    profile->Type = SocialPlatformType::PlayGames;
    profile->UserId = "tester-1";
    // The profile is bound directly at the server, so the first client never signs in with it. The
    // second client can then be led to the account by its profile.
    Servers->Within(
        [&](server::GameServer& server) { server.Step([&] { server::BindProfile(server, id, *profile); }); });

    ClientContext::SetLoginToken("");
    // The flag is set while the new client is being started, because the question comes during its
    // logon.
    StartClient([this] {
        Client->Resources.Load<DesktopProfile>(DesktopProfile::NAME)->StandaloneSocialAuthEnabled = true;
    });
    EXPECT_TRUE(RunUntil([] { return Find("button_action") != nullptr; }));
    Tap("button_action");
    EXPECT_TRUE(RunUntil([] { return IsInMain(); }));
    EXPECT_EQ(ClientContext::AccountId(), id);
}

/// The question for stars.
class RateUsTest : public MetaTest {
 protected:
    // Runs anew for each test, as GoogleTest makes a fresh fixture every time. The server promises
    // the question as a reward, so it comes by way of ReactiveRewardHandlerRateUs, and the final
    // wait gives the window time to open.
    RateUsTest() {
        Scene.Bind<view::IGoToBattleConnector>().FromInstance(
            std::make_shared<queue::TestQueue::BattleConnector>());
        Scene.Bind<view::MatchingStateModel>();
        Scene.Bind<ApplicationOpenURLHelper>();
        queue::UseReactiveRewards(Scene);
        UseRateUs(Scene);
        Start();
        const auto question = New<RateUsNotification>();
        question->Url = "https://zarn.invalid/store";
        AtServer([&] {
            Promise(Player.Server, Player.AccountId,
                    {.Type = ReactiveRewardTypes::RATE_US, .Content = question});
        });
        Wait(2);
    }
    /// What the event service has heard, once both windows are closed.
    std::vector<std::string> TakeRating() {
        Wait(1);
        EXPECT_FALSE(Find("Stars") || Find("Review"));
        // Both windows submit when they close. ElementsAre() in the tests accepts exactly one
        // line, so a rating reported twice would fail there.
        return std::exchange(Events->Lines, {});
    }
};

TEST_F(RateUsTest, FewStarsAskForAText) {
    EXPECT_FALSE(Find("Rate")->GetComponent<UIButton>()->Interactive());
    Tap("Star4");
    // The last tap counts, hence Stars=2 in the event.
    Tap("Star2");
    LookAt("rate-us");
    Tap("Rate");
    Wait(1);
    Find("Review")->GetComponent<InputField>()->SetText("More dragons!");
    LookAt("feedback");
    Tap("Send");
    EXPECT_THAT(TakeRating(), ElementsAre("RateGame Stars=2 FeedBack=More dragons!"));
}

TEST_F(RateUsTest, WhoeverGoesWithoutAWordIsCountedAsWell) {
    Tap("Star3");
    Tap("Rate");
    Wait(1);
    Find("Review")->GetComponent<InputField>()->SetText("  ");
    // The back key leads to OnClosing() of the feedback window, which reports the stars without
    // the text. It closes the star window as well, so one key press is enough.
    PressBack();
    EXPECT_THAT(TakeRating(), ElementsAre("RateGame Stars=3"));
}

TEST_F(RateUsTest, TheBackKeyIsAnAnswerToo) {
    // Closing the star window without a tap on Rate submits 0, which is reported like the other
    // numbers.
    PressBack();
    EXPECT_THAT(TakeRating(), ElementsAre("RateGame Stars=0"));
}

}  // namespace
}  // namespace zarn::settings
