/*
 * Turns a line of text into a running battle, and turns what the script shows back into text that
 * a test can compare. SetUp builds the map, the sides and the preparation that TestBattle takes.
 * Commands come out of ParseScript both for the script and for Do. The view half writes down the
 * calls that reach it: analytic steps in one string with their ticks, the rest in a list that
 * TakeShown empties.
 */
#include "shared/script/testing/ScriptedBattle.h"

namespace zarn::inline script {
namespace {

TestSetup SetUp(std::string_view script, const ScriptedBattle::Setup& wanted, ScriptView& view) {
    using enum FactionEnum;
    using enum PlayerTypeEnum;
    TestSetup setup{.Script = ParseScript(script),
                    .Version = wanted.Version,
                    .Pve = wanted.Pve,
                    .Arena = wanted.Arena,
                    .View = &view};
    // Both kinds of row are 48 characters wide. The resize keeps the first 36 rows and fills only
    // rows 36 to 39 with water.
    setup.Rows.assign(36, std::string(47, '.') + "T");
    setup.Rows.resize(40, std::string(48, '~'));
    setup.Sides = {{LIGHT, ALIVE}, {DARK, BOT_OPEN}, {LIGHT, BOT_OPEN}};
    // The third value pairs side 3 with side 1 and side 4 with side 2.
    if (wanted.Arena)
        setup.Sides = {{LIGHT, ALIVE, 1}, {DARK, BOT_HIDDEN, 2}, {LIGHT, BOT_OPEN, 1}, {DARK, BOT_OPEN, 2}};
    // Holds references to the caller's Setup and to the view, so it may run only while both live.
    // A default Setup is gone once the constructor is done.
    setup.Prepare = [&](Battle& battle) {
        // Set before the test's own preparation, because an analytic step reads the tick through
        // this pointer. The league too comes first, so that a test can choose another.
        view.Watched = &battle;
        battle.League = 1;
        if (wanted.Prepare) wanted.Prepare(battle);
    };
    return setup;
}

// Leaves out empty slots and objects without life, so an index into the result is not a slot
// number. The pointers do not own anything.
template <class T>
std::vector<T*> Living(const Array<Ref<T>>& slots) {
    std::vector<T*> living;
    for (const Ref<T>& object : slots) {
        if (object && object->Life > 0) living.push_back(object.get());
    }
    return living;
}

}  // namespace

// ScriptView is the first base and is thus complete before TestBattle is constructed, which lets
// the battle write to it from the start.
ScriptedBattle::ScriptedBattle(std::string_view script, const Setup& setup)
    : TestBattle(SetUp(script, setup, *this)) {}

std::vector<Unit*> ScriptedBattle::Units(int sideId) const { return Living(Side(sideId).Units); }

std::vector<Building*> ScriptedBattle::Buildings(int sideId) const { return Living(Side(sideId).Buildings); }

void ScriptedBattle::Do(std::string_view commands) {
    Battle& battle = *this;
    for (const Ref<GAICommand>& command : ParseScript(commands)) {
        // A command for a side that the battle does not have is executed unchecked. Each command
        // is checked only after those before it have taken effect.
        if (battle.FindSide(command->SideId)) command->verifyVariables(battle);
        command->execute(battle);
    }
}

// Overwrites the start of the table and leaves the numbers behind it as they were. The list must
// not be longer than the table.
void ScriptedBattle::WillDraw(std::initializer_list<int> numbers) {
    Battle& battle = *this;
    battle.RandomPos = 0;
    std::ranges::copy(numbers, battle.MintData[BattleConstants::random].begin());
}

// Steps 3 and 4 at ticks 10 and 25 give "3@10 4@25".
void ScriptView::addCommandSendAnalyticStep(int stepId) {
    m_steps += fmt::format("{}{}@{}", m_steps.empty() ? "" : " ", stepId, Watched->GlobalTick);
}

void ScriptView::addCommandBattlePause() { m_shown.push_back("pause"); }

void ScriptView::addCommandDialog(int type, int, int stringId, int, int, int, int, int, int, int) {
    m_shown.push_back(fmt::format("dialog {} of type {}", stringId, type));
}

void ScriptView::addCommandObjectiveChange(int id, StateEnum state, bool) {
    m_shown.push_back(fmt::format("objective {} {}", id, state));
}

void ScriptView::addCommandTimerCreate(const BattleTimer&, int tick, int, std::int8_t) {
    m_shown.push_back(fmt::format("timer until {}", tick));
}

void ScriptView::addCommandTimerRemove(const BattleTimer&) { m_shown.push_back("no timer"); }

void ScriptView::addCommandProgressBarUpdate(const BattleSide&, int position) {
    m_shown.push_back(fmt::format("bar at {}", position));
}

void ScriptView::addCommandGroundMarkSet(int id, int, int x, int y, int, int, int, int) {
    m_shown.push_back(fmt::format("mark {} at {},{}", id, x, y));
}

void ScriptView::addCommandUnitMarkSet(const Unit&, int type, int color) {
    m_shown.push_back(fmt::format("unit marked {}/{}", type, color));
}

void ScriptView::addCommandTutorialFinishConditionUnitsSelected(const List<Ref<Unit>>& units, int, bool) {
    m_shown.push_back(fmt::format("select {} units", units.Count()));
}

void ScriptView::addCommandTutorialFinishConditionBuildingRepair(const Building* building) {
    m_shown.push_back(building ? fmt::format("repair at {},{}", building->X, building->Y) : "repair nothing");
}

}  // namespace zarn::inline script
