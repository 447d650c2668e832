#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/battle/testing/TestBattleClient.h"

namespace zarn::view {

/// Up to where the battle is seen. Its script is the two lists of steps, written as in content/missions.
void StartOnTutorialMap(TestBattleClient& client, std::string_view opening, std::string_view steps,
                        FactionEnum ownFaction = FactionEnum::LIGHT);

/// For tests of what a script shows. Nothing may log an error that the test does not take.
class MissionTest : public testing::Test {
 protected:
    MissionTest() { Client.SkipsDialogs = false; }
    ~MissionTest() override { EXPECT_THAT(TakeErrors(), testing::IsEmpty()); }

    /// Starts a battle on the tutorial's map, with a headquarters and two footmen, who are picked. The steps
    /// are written as in content/missions.
    void Play(std::string_view steps);

    /// The object of that name that can be seen, on the screen or on the field; null for none.
    static SceneObject* Shown(std::string_view name);
    void WaitFor(std::string_view name);
    /// Of the label of that name, as far as it is set.
    static std::string TextOf(std::string_view name);
    /// Waits until it is there.
    void Tap(std::string_view name);
    void RunTicks(int count) { Client.RunToTick(ClientBattleContext::CurrentTick() + count); }
    /// No tick passes in a good many frames.
    bool IsHeld();
    std::vector<std::string> TakeErrors();
    /// Where the variable GUI_PICTURES names a folder, draws the screen there.
    static void LookAt(std::string_view name);

    TestBattleClient Client{5, FrameLoop::RealTime::Frames};

 private:
    std::size_t m_takenErrors = 0;
};

}  // namespace zarn::view
