#pragma once

#include <gmock/gmock.h>

#include "client/battle/testing/TestBattleClient.h"
#include "client/texts/LocalizationStringIds.h"

namespace zarn::view {

class ClientBuilding;

/// A running battle whose HUD the test presses as a player would. Nothing may log an error.
class HudTest : public testing::Test {
 protected:
    ~HudTest() override;

    void Start(std::string_view mission, const std::function<void(Battle&)>& change = nullptr);
    /// At the pace of real battles, so that nobody falls before the test has looked.
    void StartSlowly(std::string_view mission, const std::function<void(Battle&)>& change = nullptr);

    /// The object that can be seen, by its name or by one that it has for missions; null for none. "A/B" is B
    /// below A.
    static SceneObject* Find(std::string_view path);
    /// Those of the active labels on and below it, without tags.
    static std::vector<std::string> TextsOf(std::string_view path);
    static ClientBuilding& Headquarters();

    void Tap(Vector2 point);
    /// A list is scrolled to it first.
    void Tap(std::string_view path);
    void PressKey(Key key);
    void Select(ClientBuilding& building);
    /// Switches of a mission's script.
    void Switch(std::string_view name, bool isVisible, std::optional<LocalizationStringIds> lockHint = {});
    /// See GuiTest::LookAt.
    void LookAt(std::string_view name);

    TestBattleClient Client{4, FrameLoop::RealTime::Frames};
};

}  // namespace zarn::view
