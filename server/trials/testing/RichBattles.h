#pragma once
#include "server/trials/testing/Trial.h"

namespace zarn::server {

/// What a battle is played on and by. Each number stands for one, so that a fault can be repeated.
struct Variant {
    explicit Variant(int number);
    std::string ToString() const;

    int Number;
    std::string_view Mission;  // empty for a narrow coast with three sides
    int Version;
    bool HasAllFeatures;
};

/// A battle after its first tick in which every side has money and all scrolls and boosts; outside the arena
/// also zones for squads, and a unit and a building of every kind.
Snapshot RichBattle(const Variant& variant);

}  // namespace zarn::server
