/*
 * Checks preferences, files, device facts, the application and the simulated phone, against real
 * files in a folder of each test's own. Objects that live only for a block or a single statement
 * play the part of earlier runs of the application. Failures that are expected go to a hook, which
 * is put back afterwards. The phone's tests advance a frame loop by hand, since its answers come
 * in later frames and not inside the calls.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <fstream>

#include "platform/device/Application.h"
#include "platform/device/DeviceFacts.h"
#include "platform/device/Files.h"
#include "platform/device/KeyStore.h"
#include "platform/device/Preferences.h"
#include "platform/device/SimulatedPhone.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/testing/FullDisk.h"
#include "platform/testing/TestFolder.h"
#include "platform/testing/TestHttpServer.h"
#include "platform/values/Failures.h"

namespace zarn {
namespace {

using namespace std::literals;
using testing::ElementsAre;

TEST(PreferencesTest, KeepEveryKindOfValueBetweenRuns) {
    const TestFolder folder;
    const std::filesystem::path file = folder.Path / "below" / "preferences";
    // Holds a zero byte, which only the `s` literal keeps, and bytes that are no valid UTF-8. A
    // text must come back byte for byte all the same.
    const std::string anyBytes = "a\0\xED\xA0\x80\xFF\n\""s;
    {
        // Nothing calls Save and no frame runs, so everything has to be in the file when this
        // object ends. The folder "below" does not exist yet either.
        Preferences preferences(file);
        // Written as a difference because 2147483648 does not fit an int, so the smallest int
        // cannot be written directly.
        preferences.SetInt("Number", -2'147'483'647 - 1);
        preferences.SetFloat("Volume", 0.8f);
        // A whole number must still come back as a float.
        preferences.SetFloat("Whole", 2);
        preferences.SetText("Token", anyBytes);
        preferences.SetInt("Gone", 1);
        preferences.Delete("Gone");
    }
    const Preferences preferences(file);
    EXPECT_EQ(preferences.GetInt("Number"), -2'147'483'647 - 1);
    EXPECT_EQ(preferences.GetFloat("Volume"), 0.8f);
    EXPECT_EQ(preferences.GetFloat("Whole"), 2);
    EXPECT_EQ(preferences.GetText("Token"), anyBytes);
    EXPECT_FALSE(preferences.Has("Gone"));
    EXPECT_EQ(preferences.GetInt("Token", 7), 7) << "a text is no number";
}

TEST(PreferencesTest, SetOutForTheDiskAtTheEndOfTheFrame) {
    const TestFolder folder;
    FrameLoop loop;
    Preferences preferences(folder.Path / "preferences");
    preferences.SetInt("Number", 7);
    // The object stays alive meanwhile, so the file can only come from the running frames and not
    // from the destructor.
    ASSERT_TRUE(RunFramesUntil(loop, [&] { return exists(folder.Path / "preferences"); }));
    EXPECT_EQ(Preferences(folder.Path / "preferences").GetInt("Number"), 7);
}

TEST(PreferencesTest, AreWrittenAtTheEndWhereTheDiskHadNoRoomBefore) {
    const TestFolder folder;
    FrameLoop loop;
    // Atomic, so that the hook may count on another thread than the one that waits.
    std::atomic<int> failures = 0;
    const FailureHook before = SetFailureHook([&](const auto&, std::string_view) { ++failures; });
    {
        Preferences preferences(folder.Path / "preferences");
        preferences.SetInt("Number", 7);
        // Declared after the preferences and therefore destroyed before them: the disk has room
        // again when their destructor makes the last attempt. Swapping the two would take away
        // what is tested.
        const FullDisk disk(0);
        EXPECT_TRUE(RunFramesUntil(loop, [&] { return failures > 0; }));
    }
    SetFailureHook(before);
    EXPECT_EQ(Preferences(folder.Path / "preferences").GetInt("Number"), 7);
}

TEST(PreferencesTest, AreOnTheDiskWhenTheApplicationIsPaused) {
    const TestFolder folder;
    Application application("test", folder.Path);
    Preferences preferences(folder.Path / "preferences");
    preferences.SetInt("Number", 7);
    // No frame runs and the preferences are still alive, so only the pause can have brought the
    // value to the disk.
    application.SetPaused(true);
    EXPECT_EQ(Preferences(folder.Path / "preferences").GetInt("Number"), 7);
}

TEST(PreferencesTest, ADeeplyNestedFileCountsAsDamaged) {
    const TestFolder folder;
    // A reader that calls itself for each level would run out of stack at a million levels; this
    // one has to give up in time and put the file aside.
    WriteFile(folder.Path / "preferences", std::string(1'000'000, '\x81'));  // lists of one list each
    const Preferences preferences(folder.Path / "preferences");
    EXPECT_TRUE(std::filesystem::exists(folder.Path / "preferences.damaged"));
}

TEST(PreferencesTest, ADamagedFileIsPutAsideAndReported) {
    const TestFolder folder;
    const std::filesystem::path file = folder.Path / "preferences";
    WriteFile(file, "\xA1\x61");
    int reports = 0;
    // The hook refers to a local variable, so the former one must be back before the test ends.
    const FailureHook before = SetFailureHook([&](const auto&, std::string_view) { ++reports; });
    {
        Preferences preferences(file);
        preferences.SetInt("New", 1);
    }
    SetFailureHook(before);
    EXPECT_EQ(reports, 1);
    // The damaged bytes are kept unchanged, while the new value goes into a fresh file under the
    // old name.
    EXPECT_EQ(ReadFile(file.string() + ".damaged"), "\xA1\x61");
    EXPECT_EQ(Preferences(file).GetInt("New"), 1);
}

TEST(PreferencesTest, WhatWasThereWhenTheLastRunBeganTakesThePlaceOfADamagedFile) {
    const TestFolder folder;
    const std::filesystem::path file = folder.Path / "preferences";
    // Each of these temporaries ends with its statement and is thus a whole run. The second run
    // begins with Account alone and adds New, so Account alone is what must be found after the
    // damage.
    Preferences(file).SetInt("Account", 7);
    Preferences(file).SetInt("New", 1);
    WriteFile(file, "\xA1\x61");
    const FailureHook before = SetFailureHook([](const auto&, std::string_view) {});
    // The second pass shows that the recovered values last beyond the run that recovered them.
    for (int run = 0; run < 2; ++run) {
        const Preferences preferences(file);
        EXPECT_EQ(preferences.GetInt("Account"), 7);
        EXPECT_FALSE(preferences.Has("New"));
    }
    SetFailureHook(before);
}

// A file that exists but cannot be opened is something else than a missing one: starting empty and
// saving would destroy what it holds. Saving must throw instead, both for the preferences and for
// the key.
TEST(PreferencesTest, AFileThatCannotBeReadIsNotWrittenOver) {
    const TestFolder folder;
    const Application application("test", folder.Path);
    for (const char* name : {"preferences", "key"})
        std::filesystem::create_symlink(name, folder.Path / name);  // it leads to itself
    const FailureHook before = SetFailureHook([](const auto&, std::string_view) {});
    {
        Preferences preferences(folder.Path / "preferences");
        preferences.SetInt("New", 1);
        EXPECT_THROW(preferences.Save(), IOException);
        EXPECT_THROW(KeyStore::Protect("secret"), IOException);
    }
    SetFailureHook(before);
    // Looked at after the block, so that the end of the preferences is covered too. A file written
    // in place of the link would show here.
    for (const char* name : {"preferences", "key"})
        EXPECT_TRUE(std::filesystem::is_symlink(folder.Path / name)) << name;
}

TEST(FilesTest, ABrokenOffWriteLeavesTheOldFile) {
    const TestFolder folder;
    const std::filesystem::path file = folder.Path / "file";
    WriteFile(file, "old");
    // WriteFile writes to the name with ".new" first, so a folder of that name makes it fail
    // before the old file is touched.
    std::filesystem::create_directory(file.string() + ".new");  // nothing can be written there
    EXPECT_THROW(WriteFile(file, "new"), IOException);
    EXPECT_EQ(ReadFile(file), "old");
}

// Linux lets a folder be opened for reading and fails only at the read itself, so a successful
// opening proves nothing.
TEST(FilesTest, AFolderCannotBeReadAsAFile) { EXPECT_EQ(ReadFile(TestFolder().Path), std::nullopt); }

TEST(DeviceFactsTest, AsksTheMachine) {
    const DeviceFacts info = DeviceFacts::OfThisMachine("test");
    EXPECT_GT(info.SystemMemorySize, 100);
    EXPECT_GE(info.ProcessorCount, 1);
    EXPECT_FALSE(info.OperatingSystem.empty());
    EXPECT_EQ(info.Language.size(), 2u);
    EXPECT_EQ(info.Country.size(), 2u);
    EXPECT_EQ(info.UniqueIdentifier.size(), 32u);
    // The identifier must be the same at each call for one application and differ between two.
    EXPECT_EQ(info.UniqueIdentifier, DeviceFacts::OfThisMachine("test").UniqueIdentifier);
    EXPECT_NE(info.UniqueIdentifier, DeviceFacts::OfThisMachine("other").UniqueIdentifier);
}

TEST(ApplicationTest, OpensOnlyAddressesOfTheOutside) {
    const TestFolder folder;
    Application application("test", folder.Path);
    std::vector<std::string> opened;
    // Takes the place of the desktop's program, so that the test opens nothing and sees just what
    // passed the check.
    application.UrlOpener = [&](const std::string& address) {
        opened.push_back(address);
        return true;
    };
    // Refused are the file scheme in either case, the three texts without a colon, and "a b:c" for
    // the blank in its scheme.
    for (const char* address : {"https://a.b/c", "mailto:a@b", "market://details?id=x", "file:///etc/passwd",
                                "FILE:///etc/passwd", "--help", "", "no address", "a b:c"}) {
        application.OpenUrl(address);
    }
    EXPECT_THAT(opened, ElementsAre("https://a.b/c", "mailto:a@b", "market://details?id=x"));
}

// The order of the members matters: the application needs the folder's path, and the phone is made
// last and destroyed first among the loop, the folder and the application. By default RunFrames
// moves on by 5 frames of 16 ms, 80 ms in all.
class PhoneTest : public testing::Test {
 protected:
    void RunFrames(int count = 5) { m_loop.RunFrames(count, 16ms); }

    FrameLoop m_loop{FrameLoop::RealTime::Frames};
    const TestFolder m_folder;
    Application m_application{"test", m_folder.Path};
    SimulatedPhone m_phone;
    std::vector<std::string> m_log;
};

TEST_F(PhoneTest, ThePermissionDialogTakesTheFocusAndGivesItBack) {
    // 420 ms are more than 26 frames of 16 ms. After the 1 + 20 frames below only 336 ms have
    // passed, so the request must still be open.
    m_phone.Permissions().Decision = {.Value = false, .After = 420ms};
    const Task<bool> request = m_phone.Permissions().Request("android.permission.CAMERA");
    EXPECT_TRUE(m_application.HasFocus()) << "nothing happens inside the call";
    RunFrames(1);
    EXPECT_FALSE(m_application.HasFocus());
    RunFrames(20);
    EXPECT_FALSE(request.IsDone());
    while (!request.IsDone()) RunFrames(1);
    EXPECT_FALSE(request.Result());
    // The answer arrives while the dialog still has the focus; the application gets it back one
    // frame later. Code that waits for the answer may therefore run without the focus.
    EXPECT_FALSE(m_application.HasFocus());
    RunFrames(1);
    EXPECT_TRUE(m_application.HasFocus());
    // After a refusal the application should explain itself before it asks again.
    EXPECT_TRUE(m_phone.Permissions().ShouldExplain("android.permission.CAMERA"));
}

TEST_F(PhoneTest, AQuestionCanStayWithoutAnswer) {
    m_phone.Games().Interactive.Comes = false;
    const Task<GamesSignInStatus> signIn = m_phone.Games().SignIn();
    // 1000 frames are 16 seconds of the loop's time.
    RunFrames(1000);
    EXPECT_FALSE(signIn.IsDone());
}

TEST_F(PhoneTest, APurchaseComesAgainUntilItIsConfirmed) {
    struct Listener : IStoreListener {
        explicit Listener(std::vector<std::string>& log) : Log(log) {}
        void OnStoreStarted() override { Log.push_back("started"); }
        void OnStoreFailed(StoreStartFailure reason, const std::string&) override {
            Log.push_back(EnumText(reason));
        }
        bool OnPurchased(const StoreProduct& product) override {
            Log.push_back("bought " + product.Id);
            // False leaves the purchase unconfirmed, so the store brings it again at the next
            // start.
            return false;
        }
        void OnPurchaseFailed(const StoreProduct&, StorePurchaseFailure reason, const std::string&) override {
            Log.push_back(EnumText(reason));
        }
        std::vector<std::string>& Log;
    } listener{m_log};

    SimulatedStore& store = m_phone.Store();
    store.Catalog = {{.Id = "gold", .PriceText = "1 €", .Price = 1}};
    // "unknown" is not in the catalog. The start succeeds all the same, and only the attempt to
    // buy it fails, with ProductUnavailable.
    store.Start({"gold", "unknown"}, listener);
    EXPECT_THAT(m_log, ElementsAre());
    RunFrames();
    store.Buy("gold", "");
    RunFrames();
    store.Buy("unknown", "");
    RunFrames();
    // The second start repeats "bought gold", as nothing has confirmed it. After Confirm the third
    // start reports only "started".
    store.Start({"gold"}, listener);
    RunFrames();
    store.Confirm("gold");
    store.Start({"gold"}, listener);
    RunFrames();
    EXPECT_THAT(m_log, ElementsAre("started", "bought gold", "ProductUnavailable", "started", "bought gold",
                                   "started"));
}

TEST_F(PhoneTest, AnAdvertisementIsLoadedShownRewardedAndClosed) {
    SimulatedAds& ads = m_phone.Ads();
    const Subscription events =
        ads.Events().Subscribe([&](const AdEvent& event) { m_log.push_back(EnumText(event.Kind)); });
    // Runs one advertisement from loading to its end and returns a copy of the log. Loading and
    // showing each get frames of their own, because the events come later than the calls.
    const auto show = [&] {
        m_log.clear();
        ads.Load(AdFormat::Rewarded);
        RunFrames();
        ads.Show(AdFormat::Rewarded);
        RunFrames();
        return m_log;
    };
    EXPECT_THAT(show(), ElementsAre("Ready", "Opened", "Rewarded", "Closed"));
    // The switches stay as they are set from one call of `show` to the next, so each step adds to
    // those before it. An advertisement that is not watched to the end closes without a reward.
    ads.IsWatched = false;
    EXPECT_THAT(show(), ElementsAre("Ready", "Opened", "Closed"));
    ads.ShowFails = true;
    EXPECT_THAT(show(), ElementsAre("Ready", "ShowFailed"));
    ads.LoadFails = true;
    // Showing is tried even after the failed loading, and must answer with ShowFailed instead of
    // staying silent.
    EXPECT_THAT(show(), ElementsAre("LoadFailed", "ShowFailed"));
}

TEST_F(PhoneTest, NotificationsComeAtTheirTimeAndCanBeOpened) {
    SimulatedNotifications& notifications = m_phone.Notifications();
    DateTime now{1'000'000'000};
    // Time stands still until the test moves `now`; the frames only give the notifications a
    // chance to look at the clock.
    notifications.Clock = [&] { return now; };
    const Subscription received = notifications.Received().Subscribe(
        [&](const LocalNotification& notification) { m_log.push_back(notification.Title); });
    notifications.Schedule({.Id = 1, .Title = "replaced", .FireTime = now + 1h});
    // The same id takes the place of the earlier notification, so "replaced" must not appear in
    // the log.
    notifications.Schedule({.Id = 1, .Title = "first", .FireTime = now + 1h});
    notifications.Schedule({.Id = 2, .Title = "second", .FireTime = now + 2h});
    RunFrames();
    EXPECT_THAT(m_log, ElementsAre());
    now = now + 1h;
    RunFrames();
    EXPECT_THAT(m_log, ElementsAre("first"));
    // Opening a notification raises Received once more, which is why "first" stands in the log
    // twice.
    notifications.Open(1);
    RunFrames();
    EXPECT_THAT(m_log, ElementsAre("first", "first"));
    EXPECT_EQ(notifications.LastOpened()->Title, "first");
    // Only "second" is left, an hour ahead; the one that was delivered is off the list.
    EXPECT_EQ(notifications.Scheduled.size(), 1u);
}

}  // namespace
}  // namespace zarn
