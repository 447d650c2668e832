#pragma once
#include "shared/battle/testing/TestBattle.h"
#include "shared/script/testing/ScriptLines.h"

namespace zarn::inline script {

/// Writes down some of what a script shows.
class ScriptView : public CommandAdd {
 public:
    /// The analytic steps so far, as "step@tick step@tick": the way that the script has gone.
    const std::string& Steps() const { return m_steps; }
    /// All else, since the last call.
    std::vector<std::string> TakeShown() { return std::exchange(m_shown, {}); }

    const Battle* Watched = nullptr;

 private:
    void addCommandSendAnalyticStep(int stepId) override;
    void addCommandBattlePause() override;
    void addCommandDialog(int type, int, int stringId, int, int, int, int, int, int, int) override;
    void addCommandObjectiveChange(int id, StateEnum state, bool) override;
    void addCommandTimerCreate(const BattleTimer&, int tick, int, std::int8_t) override;
    void addCommandTimerRemove(const BattleTimer&) override;
    void addCommandProgressBarUpdate(const BattleSide&, int position) override;
    void addCommandGroundMarkSet(int id, int, int x, int y, int, int, int, int) override;
    void addCommandUnitMarkSet(const Unit&, int type, int color) override;
    void addCommandTutorialFinishConditionUnitsSelected(const List<Ref<Unit>>& units, int, bool) override;
    void addCommandTutorialFinishConditionBuildingRepair(const Building* building) override;

    std::string m_steps;
    std::vector<std::string> m_shown;
};

/// A battle that runs a script and has had its first tick, on 48 x 40 cells of grass with water from row 36
/// on and trees in column 47. The player is side 1; sides 2 and 3 are bots, of the other faction and of the
/// same. All are enemies, and it is the first league.
///
/// Scripts name types by number. Units: 1 worker, 2 melee, 3 ranged, 8 ship, 14 fighter, 41 hero. Buildings:
/// 1 headquarters, 3 farm, 4 barracks.
class ScriptedBattle : public ScriptView, public TestBattle {
 public:
    struct Setup {
        int Version = Battle::VERSION_CURR;
        bool Pve = true;
        bool Arena = false;  // then sides 3 and 4 hold the dropped units of 1 and 2
        std::function<void(Battle&)> Prepare;
    };

    explicit ScriptedBattle(std::string_view script = "") : ScriptedBattle(script, Setup()) {}
    ScriptedBattle(std::string_view script, const Setup& setup);

    /// Those that live, in the order of their slots.
    std::vector<Unit*> Units(int sideId) const;
    std::vector<Building*> Buildings(int sideId) const;

    /// Checks and executes commands now, beside the script.
    void Do(std::string_view commands);
    /// Makes these the next random numbers.
    void WillDraw(std::initializer_list<int> numbers);
    std::vector<std::string> TakeErrors() { return Log.TakeErrors(); }
};

}  // namespace zarn::inline script
