#pragma once
// What tests of buildings and workers do again and again. Orders give one of AICommErrorCodes.

#include <string_view>
#include <utility>
#include <vector>

#include "shared/battle/testing/TestBattle.h"

namespace zarn::inline battle {

struct GoldMine;

void SetFunds(TestBattle& battle, int side, int gold, int lumber);
/// Gold and lumber.
std::pair<int, int> Funds(const TestBattle& battle, int side);
GoldMine& AddGoldMine(TestBattle& battle, int x, int y, int gold);

int BuyBuilding(TestBattle& battle, int side, std::string_view type, int x, int y);
int BuyUnit(TestBattle& battle, int side, std::string_view type, int building = -1, int heroSlot = -1);
/// To the object on the cell, as by a tap on it.
int SendTo(TestBattle& battle, const Unit& unit, int x, int y);

/// An order that only names a building.
template <class Command>
int OrderFor(TestBattle& battle, int side, int building) {
    return battle.Send<Command>(side, [&](Command& order) { order.Bu = building; });
}

Building* BuildingAt(const TestBattle& battle, int x, int y);
std::vector<Unit*> LivingUnits(const TestBattle& battle, int side);

}  // namespace zarn::inline battle
