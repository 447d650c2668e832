#pragma once
#include "shared/wire/records/Message.h"

namespace zarn::inline battle {

struct AIComm;
struct AICommandsAtTick;
struct Battle;
struct Coordinate;

/// What the start of a battle came to. It is compared among those who play it.
struct BattleVerify : IObject {
    RECORD_CLASS(BattleVerify)
    int Timestart{};
    int Randompos{};   // place in the random numbers after the start
    int Randompos2{};  // and after the script's first run
    List<int> ChestsId{Present};
    List<Ref<Coordinate>> ChestsCoord{Present};
};

/// A recorded battle.
struct BattleReplay : Message {
    RECORD_CLASS(BattleReplay)
    Ref<zarn::Battle> Battle;  // at its start; absent when it is kept elsewhere
    List<Ref<AICommandsAtTick>> CommandsAtTicks;
    int LastTick{};
    int SideId{};  // that was played

    // The map
    Text MapPrefabFilename;
    int MapRotation{};
    Text MinimapTextureFilename;

    /// Ticks must not go back.
    void Add(int tick, Ref<AIComm> command);
};

/// Where a player who comes into a running battle finds its state.
struct ResumptionInfo : IObject {
    RECORD_CLASS(ResumptionInfo)
    List<Text> ResumptionUrls;  // tried one after the other
    int RestorationTick{};      // 0: there is nothing to load

    ResumptionInfo() = default;
    ResumptionInfo(List<Text> resumptionUrls, int restorationTick)
        : ResumptionUrls(std::move(resumptionUrls)), RestorationTick(restorationTick) {}
};

}  // namespace zarn::inline battle
