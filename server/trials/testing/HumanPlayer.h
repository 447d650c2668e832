#pragma once
#include <set>

#include "server/trials/testing/Trial.h"

namespace zarn::server {

/// How quick somebody is, and what he knows of the game.
struct Habits {
    int TicksPerOrder;  // at most
    int Workers;        // so many he trains,
    int Woodcutters;    // and so many of them he sends to the trees
    int Barracks;
    int Army;  // with so many soldiers he attacks
    bool PlaysScrolls = false;
};

/// Plays one side of a duel or a team battle as a person would: by commands alone, and one at a time.
class HumanPlayer {
 public:
    /// The battle has had its first tick.
    HumanPlayer(Trial& trial, int sideId, const Habits& habits);

    /// To be called before each tick.
    void Act();
    /// Somebody else leads these soldiers.
    void LeaveAlone(std::set<int> units) { m_others = std::move(units); }

 private:
    // Each gives an order, or says no where there is no reason for it, or no money.
    bool Defend();
    bool PlayScroll();
    bool CutWood();
    bool GrowBase();
    bool Attack();

    bool Train(std::string_view unit);
    bool Build(std::string_view building);
    bool Send(const std::vector<const Unit*>& units, int x, int y);
    bool Cast(std::string_view scroll, const Unit& at);
    /// Says whether the battle has taken it.
    bool Give(AIComm& command);

    const Building* Home() const;
    std::vector<const Unit*> Soldiers() const;
    std::vector<const Unit*> Workers(bool atTrees) const;
    int CountWorkersInTraining() const;
    int Count(std::string_view building, bool isFinished) const;

    Trial& m_trial;
    const BattleSide& m_side;
    std::vector<const BattleSide*> m_enemies;
    const Habits m_habits;
    std::set<int> m_others;
    int m_defendedAt = 0;
    int m_recruits = 0;
    bool m_isAttacking = false;
};

}  // namespace zarn::server
