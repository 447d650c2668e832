#pragma once
#include <fstream>
#include <functional>
#include <map>

#include "client/app/config/ZarnScene.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "core/testing/TestLog.h"
#include "platform/Platform.h"
#include "platform/testing/Patience.h"
#include "platform/testing/TestFolder.h"

namespace zarn {
struct PublicBattleCard;
}

namespace zarn::view {

/// Of a battle, by their ticks.
using Checksums = std::map<int, std::string>;
/// Adds those that the battle still has.
void NoteChecksums(const Battle& battle, Checksums& checksums);

/// Tests compare the short messages; whoever looks for the cause finds the long ones on the console.
class TalkativeLog : public TestLog {
 public:
    /// From now on all entries also go to the end of that file, each at once: whoever is killed leaves them.
    void KeepIn(const std::filesystem::path& file);

 private:
    void Log(const LogEntry& entry) override;

    std::mutex m_fileLock;
    std::ofstream m_file;
};

/// A whole client with the scenes of a battle. Its logon and main scene are empty, and its frames follow the
/// real time, as the logic thread does.
class TestBattleClient {
 public:
    /// With `Frames` each frame counts as a long one: fades pass at once, but short effects may go unseen.
    explicit TestBattleClient(int tickLength = 5, FrameLoop::RealTime realTime = FrameLoop::RealTime::Steady);
    ~TestBattleClient();

    Container& Services() { return Platform.Containers.Root(); }
    /// A battle of content/missions with the player on its first side, up to where it runs.
    void StartOffline(std::string_view name, const std::function<void(Battle&)>& change = nullptr);
    /// As StartOffline, for a battle that the caller has built from that mission.
    void StartOffline(std::string_view name, const Ref<Battle>& battle);
    /// As StartOffline, for one that was saved in its course.
    void Resume(std::string_view name, const Ref<Battle>& battle);
    /// As StartOffline, for WatchRecording.
    void StartRecording(std::string_view name, Ref<Battle> battle = nullptr);
    /// Leaves the battle and starts the replay of the recorded one: as the player, or with 0 as a spectator.
    void WatchRecording(int sideId = -1);
    /// Up to where the replay runs again.
    void Rewind(int tick);
    /// Gives up or stops watching, if there is a battle, and waits for the next scene.
    void Leave();
    void Load(ToBattleData data);

    void RunFrame();
    /// Throws when it does not come about.
    void RunUntil(const std::function<bool()>& isReached, std::chrono::seconds patience = kTestPatience);
    void RunToTick(int tick);
    void NoteChecksums(Checksums& checksums) const;
    /// Sends the units that the own side has somewhere near; which way follows from the tick.
    void GiveSomeOrder() const;
    /// The short messages of the errors so far.
    std::vector<std::string> Errors();

    /// What a mission holds the battle for is put away unread.
    bool SkipsDialogs = true;
    TalkativeLog Log;
    TestFolder Folder;
    zarn::Platform Platform;
    /// Where the last battle has led; None meanwhile.
    ZarnScene ReachedScene = ZarnScene::None;

 private:
    void Open(std::string_view name, const Ref<Battle>& battle);
    void RunUntilBattleRuns();
    /// Of the log, for whoever wonders why a wait came to nothing.
    std::vector<std::string> EntriesAround(std::size_t index);

    const FrameLoop::RealTime m_realTime;
    Ref<PublicBattleCard> m_recorded;
    std::chrono::steady_clock::time_point m_lastFrame = std::chrono::steady_clock::now();
};

}  // namespace zarn::view
