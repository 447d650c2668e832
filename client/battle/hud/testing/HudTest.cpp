#include "client/battle/hud/testing/HudTest.h"

#include <boost/algorithm/string.hpp>

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/hud/GUIBattleSwitcher.h"
#include "client/battle/hud/GUIBattleTutorialWidget.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/gui/elements/UI.h"
#include "client/gui/testing/TestScreen.h"
#include "client/gui/windows/UILoadingWindow.h"
#include "platform/scene/FindNearest.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/script/commands/view/ScreenCommands.h"

namespace zarn::view {

HudTest::~HudTest() { EXPECT_THAT(Client.Errors(), testing::IsEmpty()); }

void HudTest::Start(std::string_view mission, const std::function<void(Battle&)>& change) {
    Client.StartOffline(mission, change);
    Client.RunToTick(3);
    Client.RunUntil(
        [] { return !UILoadingWindow::Instance() || !UILoadingWindow::Instance()->Object().IsActive(); });
}

void HudTest::StartSlowly(std::string_view mission, const std::function<void(Battle&)>& change) {
    LogicExecutor::StartingProcessLogicTimeout = LogicExecutor::PROCESS_LOGIC_TIMEOUT_DEFAULT;
    Start(mission, change);
}

SceneObject* HudTest::Find(std::string_view path) {
    SceneObject* found = &UI::Canvas().Object();
    std::vector<std::string> names;
    for (const std::string& name : boost::split(names, path, boost::is_any_of("/"))) {
        found = FindNearest(found->GetTransform(), [&name](SceneObject& object) {
            const auto* const widget = object.GetComponent<GUIBattleTutorialWidget>();
            return object.IsActive() &&
                   (object.Name == name || (widget && std::ranges::count(widget->Names, name) > 0));
        });
        if (!found) break;
    }
    return found;
}

std::vector<std::string> HudTest::TextsOf(std::string_view path) {
    std::vector<std::string> texts;
    const SceneObject* const object = Find(path);
    if (!object) return texts;
    for (const TextLabel* label : object->GetComponentsInChildren<TextLabel>()) {
        if (!label->GetText().empty()) texts.push_back(label->ParsedText());
    }
    return texts;
}

ClientBuilding& HudTest::Headquarters() { return *Entities().OwnSide().Headquarters().at(0); }

void HudTest::Tap(Vector2 point) {
    Client.Platform.Input.PointerAway(0);
    Client.Platform.Input.PointerDown(0, point);
    Client.RunFrame();
    Client.Platform.Input.PointerUp(0, point);
    Client.RunFrame();
    Client.RunFrame();
}

void HudTest::Tap(std::string_view path) {
    const SceneObject* const object = Find(path);
    if (!object) throw ArgumentException(fmt::format("No '{}' is to be seen", path));
    if (const auto* const widget = object->GetComponent<GUIBattleTutorialWidget>())
        widget->TryScrollToCenter();
    Tap(Canvas::LocalToScreen(RectOf(*object), RectOf(*object).LocalRect().Center()));
}

void HudTest::PressKey(Key key) {
    Client.Platform.Input.KeyDown(key);
    Client.RunFrame();
    Client.Platform.Input.KeyUp(key);
    Client.RunFrame();
}

void HudTest::Select(ClientBuilding& building) {
    PlayerSelection().SetSelection(building);
    Client.RunFrame();
}

void HudTest::Switch(std::string_view name, bool isVisible, std::optional<LocalizationStringIds> lockHint) {
    const auto item = New<BattleUISwitcherItem>();
    item->Name = std::string(name);
    item->Value = isVisible;
    item->NotInteractable = lockHint.has_value();
    if (lockHint) item->HintStringId = std::to_underlying(*lockHint);
    BattleUISwitcher values;
    values.Items = {item};
    UISwitcher().SetValues(values);
    Client.RunFrame();
}

void HudTest::LookAt(std::string_view name) { LookAtScreen(Client.Platform, name); }

}  // namespace zarn::view
