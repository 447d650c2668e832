#pragma once
#include <gmock/gmock.h>

#include "client/battle/testing/PictureComparison.h"
#include "client/battle/testing/TestBattleClient.h"

namespace zarn::view {

/// A battle with all its views, which have to show what the simulation has.
class WatchedBattleTest : public testing::Test {
 protected:
    static constexpr int kTicksBetweenLooks = 100;

    /// Up to that tick, or to the end of the battle.
    void WatchTo(int lastTick);
    void LeaveAndExpectAllFreed();

    static int LogicTick();
    static bool IsOver() { return ClientBattleContext::Run.IsBattleFinished; }

    TestBattleClient Client{2, FrameLoop::RealTime::Frames};
    /// How those begin that say nothing of the views.
    std::vector<std::string_view> ExpectedErrors;

 private:
    std::vector<std::string> Errors();

    PictureWatch m_picture;
};

}  // namespace zarn::view
