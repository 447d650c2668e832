#pragma once
#include <functional>
#include <map>

#include "client/app/config/ZarnScene.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "core/testing/TestLog.h"
#include "platform/Platform.h"
#include "platform/testing/TestFolder.h"

namespace zarn::view {

/// Of a battle, by their ticks.
using Checksums = std::map<int, std::string>;
/// Adds those that the battle still has.
void NoteChecksums(const Battle& battle, Checksums& checksums);

/// A whole client with the scenes of a battle. Its logon and main scene are empty, and its frames follow the
/// real time, as the logic thread does.
class TestBattleClient {
 public:
    explicit TestBattleClient(int tickLength = 5);
    ~TestBattleClient();

    Container& Services() { return Platform.Containers.Root(); }
    /// A battle of content/missions with the player on its first side, up to where it runs.
    void StartOffline(std::string_view name, const std::function<void(Battle&)>& change = nullptr);
    /// The same for a battle that the caller has built from that mission.
    void StartOffline(std::string_view name, const Ref<Battle>& battle);
    /// The same, and the second gives up and starts its replay: as the player, or with 0 as a spectator.
    void StartRecording(std::string_view name);
    void WatchRecording(int sideId = -1);
    void Load(ToBattleData data);

    void RunFrame();
    /// Throws when it does not come about.
    void RunUntil(const std::function<bool()>& isReached);
    void RunToTick(int tick);
    void NoteChecksums(Checksums& checksums) const;
    /// Sends the units that the own side has somewhere near; which way follows from the tick.
    void GiveSomeOrder() const;
    /// The short messages of the errors so far.
    std::vector<std::string> Errors();

    /// What a mission holds the battle for is put away unread.
    bool SkipsDialogs = true;
    TestLog Log;
    TestFolder Folder;
    zarn::Platform Platform{"test", Folder.Path};
    /// Where the last battle has led; None meanwhile.
    ZarnScene ReachedScene = ZarnScene::None;

 private:
    std::chrono::steady_clock::time_point m_lastFrame = std::chrono::steady_clock::now();
};

}  // namespace zarn::view
