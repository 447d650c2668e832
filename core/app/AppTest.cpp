/*
 * Tests the helpers around the application: platform flags, quitting, mail addresses, pause
 * events, phone queries, connection types, the command line and store names. A simulated phone and
 * an application on a temporary folder stand in for the device, and a log that collects entries
 * shows which path the code took. Much of the tested state is static, so tests that change it put
 * it back before they end.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "core/app/ApplicationUtils.h"
#include "core/app/CommandLine.h"
#include "core/app/ConnectivityInfo.h"
#include "core/app/HVApplicationEvents.h"
#include "core/app/InstallerNameConverter.h"
#include "core/app/NativeUtils.h"
#include "core/app/PermissionUtils.h"
#include "core/logging/DebugUtils.h"
#include "core/logging/HVException.h"
#include "core/testing/TestLog.h"
#include "platform/device/NetworkInfo.h"
#include "platform/device/SimulatedPhone.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/testing/TestFolder.h"

namespace zarn {
namespace {

using testing::ElementsAre;

class AppTest : public testing::Test {
 protected:
    // The platform flags, the quit mark and the main thread outlive a test, so they are reset
    // here. ClassInitiate asks for the current application, which still exists because members are
    // destroyed after this body.
    ~AppTest() override {
        ApplicationUtils::ClassInitiate();
        DebugUtils::SetMainThread({});
    }

    // The order matters: the path is copied from the folder object, and the application below is
    // built from the path.
    const TestFolder m_testFolder;
    const std::filesystem::path m_folder = m_testFolder.Path;
    TestLog m_log;
    FrameLoop m_loop;
    SimulatedPhone m_phone;
    Application m_application{"test", m_folder / "Assets"};
};

TEST_F(AppTest, PlatformsTellWhatTheyAre) {
    ApplicationUtils::ClassInitiate(RuntimePlatform::Android);
    // 8226 is 8192 + 32 + 2, three bits for the three flags that Android gets: Player, Android and
    // Mobile.
    EXPECT_EQ(static_cast<int>(ApplicationUtils::RuntimePlatforms()), 8226);
    EXPECT_TRUE(ApplicationUtils::IsNativeAndroidOrIOS());
    EXPECT_FALSE(ApplicationUtils::IsEditorOrStandalone());
    ApplicationUtils::ClassInitiate(RuntimePlatform::WindowsEditor);
    EXPECT_TRUE(ApplicationUtils::IsEditorOrStandalone());
    EXPECT_FALSE(ApplicationUtils::IsNativePlayer());
    // The flags are worked out before anything is stored, so after this throw those of the Windows
    // editor still hold.
    EXPECT_THROW(ApplicationUtils::ClassInitiate(RuntimePlatform::tvOS), NotSupportedException);
    EXPECT_EQ(RuntimePlatformNameUtils::GetPlatformName(RuntimePlatform::WindowsEditor), "windows");
    // The data folder ends in "/Assets", which is cut off to give the project folder.
    EXPECT_EQ(ApplicationUtils::ProjectPath(), m_folder);
}

TEST_F(AppTest, APhoneEndsTheProcess) {
    ApplicationUtils::ClassInitiate(RuntimePlatform::Android);
    ApplicationUtils::Quit();
    // The first call leaves the quit mark set, so this one returns at once: one process ended and
    // one pair of log entries.
    ApplicationUtils::Quit();
    EXPECT_EQ(m_phone.System().ProcessesEnded, 1);
    // The forced way goes past the application, which is never asked to quit.
    EXPECT_FALSE(m_application.IsQuitting());
    EXPECT_THAT(m_log.Entries, ElementsAre("I ApplicationUtils.AndroidQuit::Start force quit",
                                           "I ApplicationUtils.AndroidQuitForceInternal::Call System.Exit"));
}

// Does without the fixture, because its simulated phone would let the process end. Here the
// attempt throws, and the application is asked to quit instead.
TEST(ApplicationUtilsTest, WhatCannotBeEndedAtOnceQuits) {
    TestLog log;
    const TestFolder folder;
    Application application{"test", folder.Path};  // and no phone
    ApplicationUtils::ClassInitiate(RuntimePlatform::Android);
    ApplicationUtils::Quit();
    // Resets the static state while the application is still there, as the fixture does for the
    // other tests.
    ApplicationUtils::ClassInitiate();
    EXPECT_TRUE(application.IsQuitting());
    EXPECT_THAT(log.Entries.back(), testing::HasSubstr("Something went wrong on AndroidQuitForceInternal"));
}

TEST_F(AppTest, MailsAreAddressed) {
    std::string opened;
    m_application.UrlOpener = [&](const std::string& address) {
        opened = address;
        return true;
    };
    ApplicationUtils::SendEmail("a@b.c", "a b+c", "é&");
    // The space becomes %20 and not a plus, a real plus becomes %2B, and é gives one escape for
    // each of its two UTF-8 bytes. An unescaped & would begin another field of the mail.
    EXPECT_EQ(opened, "mailto:a@b.c?subject=a%20b%2Bc&body=%C3%A9%26");
}

TEST_F(AppTest, IdentifiersAreRandom) {
    EXPECT_THAT(ApplicationUtils::NewGuid(), testing::MatchesRegex("[0-9a-f]{32}"));
    EXPECT_NE(ApplicationUtils::NewGuid(), ApplicationUtils::NewGuid());
}

TEST_F(AppTest, EventsReachACallbackOnce) {
    struct Listener : EventListener {
        // Adds 1 for a pause and 0 for a return, so the sum counts pauses only.
        void OnPause(bool paused) { Pauses += paused; }
        int Pauses = 0;
    } listener;
    const HVApplicationEvents::StateCallback callback(&listener, &Listener::OnPause);
    HVApplicationEvents::AddApplicationPauseCallback(callback);
    // Adding an equal callback again has no effect, so the pause below counts once.
    HVApplicationEvents::AddApplicationPauseCallback(callback);
    m_application.SetPaused(true);
    EXPECT_EQ(listener.Pauses, 1);
    HVApplicationEvents::RemoveApplicationPauseCallback(callback);
    // The application is still paused from above; it has to resume first so that the next call is
    // a change again.
    m_application.SetPaused(false);
    m_application.SetPaused(true);
    EXPECT_EQ(listener.Pauses, 1);
}

TEST_F(AppTest, ThePhoneAnswersOrTheDefaultHolds) {
    // No main thread has been named yet, and the query insists on running there.
    EXPECT_THROW(HVNativeUtils::GetRuntimeMaxMemory(), AssertException);
    DebugUtils::SetMainThread(std::this_thread::get_id());
    // The phone has no value set, so the default comes back.
    EXPECT_EQ(HVNativeUtils::GetRuntimeMaxMemory(), -1);
    m_phone.System().MaxMemory = 5;
    EXPECT_EQ(HVNativeUtils::GetRuntimeMaxMemory(), 5);

    // Before level 23 Android grants permissions at installation, so the check holds without a
    // request. From 23 on the user has to be asked.
    m_application.Device.SdkLevel = 22;
    EXPECT_TRUE(PermissionUtils::CheckSelfPermission(AndroidPermission::CAMERA));
    m_application.Device.SdkLevel = 23;
    EXPECT_FALSE(PermissionUtils::CheckSelfPermission(AndroidPermission::CAMERA));
    // The answer comes over the following frames, so the loop has to turn before the task is done.
    const Task<> request = PermissionUtils::RequestPermissions({AndroidPermission::CAMERA});
    m_loop.RunFrames(5);
    EXPECT_TRUE(request.IsDone());
    EXPECT_TRUE(PermissionUtils::CheckSelfPermission(AndroidPermission::CAMERA));
}

TEST_F(AppTest, ConnectionsHaveATypeAndAGeneration) {
    // The source is shared by the whole process; it is kept here and put back at the end. Failed
    // expectations do not leave the test, so they do not skip that step.
    const auto source = std::exchange(NetworkInfo::Source, nullptr);
    // The second number counts only where the first is 0, the mobile network: 13 gives LTE there
    // but nothing beside WiFi. A mobile number that is not known, such as 20, still yields Mobile,
    // without a generation.
    const struct {
        std::optional<ActiveNetwork> Network;
        ConnectivityType Type;
        ConnectivityMobileType MobileType;
    } cases[] = {
        {std::nullopt, ConnectivityType::Unknown, ConnectivityMobileType::NA},
        {ActiveNetwork{1, 13, ""}, ConnectivityType::WiFi, ConnectivityMobileType::NA},
        {ActiveNetwork{0, 13, ""}, ConnectivityType::Mobile4G, ConnectivityMobileType::LTE},
        {ActiveNetwork{0, 7, ""}, ConnectivityType::Mobile2G, ConnectivityMobileType::_1xRTT},
        {ActiveNetwork{0, 20, ""}, ConnectivityType::Mobile, ConnectivityMobileType::NA},
        {ActiveNetwork{17, 0, ""}, ConnectivityType::Unknown, ConnectivityMobileType::NA},
    };
    for (const auto& [network, type, mobileType] : cases) {
        // Refers to the loop's variables, so it is valid only within this pass.
        NetworkInfo::Source = [&] { return network; };
        const ConnectivityInfo info = HVConnectivityInfo::GetConnectivityInfo();
        EXPECT_EQ(info.ConnectivityType, type);
        EXPECT_EQ(info.ConnectivityMobileType, mobileType);
    }
    NetworkInfo::Source = source;
}

ENUM(Speed, SLOW = 1, FAST)

TEST(CommandLineTest, ValuesStandBehindTheirNames) {
    TestLog log;
    // Has a number with a letter, one with a sign, a name in another case than the enum's, and a
    // last argument without a value.
    const CommandLine line("a -logName x -count 12a -size +7 -speed fast -token secret -last");
    EXPECT_EQ(line.GetArgumentValue("-logName"), "x");
    EXPECT_EQ(line.GetArgumentValue("-last", "d"), "d");
    // Argument names are compared with their case, enum values are not: "fast" finds FAST below.
    EXPECT_FALSE(line.IsArgumentDefined("-LogName"));
    EXPECT_EQ(line.TryGetArgumentIntValue("-size", true), 7);
    EXPECT_EQ(line.TryGetArgumentEnumValue<Speed>("-speed", true), Speed::FAST);
    // The calls above have logged too; only the entries of the next four are compared.
    log.Entries.clear();

    // The whole text has to be a number: "12a" is refused, not read as 12.
    EXPECT_EQ(line.TryGetArgumentIntValue("-count", true), std::nullopt);
    EXPECT_EQ(line.TryGetArgumentIntValue("-none", true), std::nullopt);
    // With false a missing argument is not logged, which is why '-none' appears once below.
    EXPECT_EQ(line.TryGetArgumentIntValue("-none", false), std::nullopt);
    line.GetArgumentValue("-token");
    EXPECT_THAT(log.Entries,
                ElementsAre("I CommandLine: Command-line argument '-count' = '12a'",
                            "E CommandLine: Value of command-line argument '-count' is not valid ('12a')!",
                            "E CommandLine: Command-line argument '-none' is not found!",
                            "I CommandLine: Command-line argument '-token' = '***'"));
    EXPECT_FALSE(CommandLine::OfProcess().ToString().empty());
}

TEST(InstallerNameConverterTest, KnowsStoresByTheirExactNames) {
    using InstallerNameConverter::ConvertToInstallSource;
    EXPECT_EQ(ConvertToInstallSource("com.android.vending"), InstallSource::GoogleStore);
    EXPECT_EQ(ConvertToInstallSource("ru.vk.store"), InstallSource::RuStore);
    EXPECT_EQ(ConvertToInstallSource("COM.ANDROID.VENDING"), InstallSource::Unknown);
    EXPECT_EQ(ConvertToInstallSource(""), InstallSource::Unknown);
}

}  // namespace
}  // namespace zarn
