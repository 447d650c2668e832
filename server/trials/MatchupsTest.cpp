#include <gtest/gtest.h>

#include "platform/device/Files.h"
#include "platform/testing/SettingOr.h"
#include "server/content/Content.h"
#include "server/content/reading/ContentFiles.h"
#include "server/trials/testing/Figures.h"
#include "shared/battle/rules/Fraction.h"
#include "shared/battle/testing/TestBattle.h"

// Who beats whom, at the same price and in the open: what the units' pages say has to be so. In the release
// build, ZARN_SEEDS=3 looks at all pages, and ZARN_TABLE=3 prints the table of docs/balance.md.
namespace zarn::server {
namespace {

constexpr int kFunds = 1400;  // gold and lumber
constexpr int kTicksPerSecond = 10;
constexpr int kLongestFight = 120 * kTicksPerSecond;
constexpr int kFieldSize = 48, kFieldMiddle = kFieldSize / 2;
constexpr int kHalfDistance = 6;  // from the armies to the middle

struct Soldier {
    std::string Name;
    const UnitType* Type;

    int Price() const { return Type->Gold + Type->Lumber; }
    int Army() const { return std::max(1, (kFunds + Price() / 2) / Price()); }
    bool IsShip() const { return Type->Category == UnitCategoryEnum::SHIP; }
    bool Flies() const { return Type->Category == UnitCategoryEnum::AIRCRAFT; }
};

Soldier SoldierNamed(const std::string& name) {
    const Content& content = Content::Standard();
    return {name, content.Find<UnitType>(content.IdOf<UnitType>(name)).get()};
}

/// Ships fight each other at sea, and others from the shore.
std::vector<std::string> FieldFor(const Soldier& one, const Soldier& other) {
    const auto half = [](const Soldier& own, const Soldier& enemy) {
        return std::string(kFieldMiddle, own.IsShip() || (own.Flies() && enemy.IsShip()) ? '~' : '.');
    };
    return std::vector(kFieldSize, half(one, other) + half(other, one));
}

class Fight {
 public:
    Fight(const Soldier& one, const Soldier& other, int seed)
        : m_battle({.Rows = FieldFor(one, other),
                    .Sides = {{one.Type->Fraction->Type()}, {other.Type->Fraction->Type()}},
                    .Seed = seed}),
          m_armies{Place(1, one), Place(2, other)} {}

    /// What the first army has left, less what the second one has, in per cent of the price.
    int Run() {
        for (int tick = 0; tick < kLongestFight && Left(0) > 0 && Left(1) > 0; ++tick) {
            if (tick % (5 * kTicksPerSecond) == 0) SendOn();
            m_battle.Run();
        }
        return Left(0) - Left(1);
    }

 private:
    std::vector<const Unit*> Place(int side, const Soldier& soldier) {
        std::vector<const Unit*> army;
        const int x = side == 1 ? kFieldMiddle - kHalfDistance : kFieldMiddle + kHalfDistance;
        for (int i = 0; i < soldier.Army(); ++i)
            army.push_back(&m_battle.Place(side, soldier.Name, x, kFieldMiddle + (i % 2 ? i : -i)));
        return army;
    }

    int Left(int army) const {
        const auto lives =
            std::ranges::count_if(m_armies[army], [](const Unit* unit) { return unit->Life > 0; });
        return static_cast<int>(100 * lives / std::ssize(m_armies[army]));
    }

    /// Whoever stands about goes where the enemy is.
    void SendOn() {
        for (const int army : {0, 1}) {
            const auto enemy =
                std::ranges::find_if(m_armies[1 - army], [](const Unit* unit) { return unit->Life > 0; });
            for (const Unit* const unit : m_armies[army]) {
                if (unit->Life > 0 && !unit->Obj && !unit->HasPathLeft())
                    m_battle.Move({unit->Id}, (*enemy)->X, (*enemy)->Y, /*forced=*/false);
            }
        }
    }

    TestBattle m_battle;
    std::array<std::vector<const Unit*>, 2> m_armies;
};

/// From each side of the field.
int Compare(const std::string& one, const std::string& other, int seeds) {
    int sum = 0;
    for (int seed = 0; seed < seeds; ++seed) {
        sum += Fight(SoldierNamed(one), SoldierNamed(other), seed).Run();
        sum -= Fight(SoldierNamed(other), SoldierNamed(one), seed).Run();
    }
    return sum / (2 * seeds);
}

/// By name, whom each is called strong against. Planes are left out: without an airfield they do not fight.
std::map<std::string, std::set<std::string>> ReadPages() {
    const JSON file =
        ReadContentFile((InstallationFolder() / "client/resources/Army/FeatureCards.json").string());
    const auto fights = [](const std::string& name) { return name != "Buildings" && name != "Glider"; };
    std::map<std::string, std::set<std::string>> pages;
    for (const auto& [name, beaten] : file["Strong"].items()) {
        if (!fights(name)) continue;
        pages[name];
        for (const std::string other : beaten) {
            if (fights(other)) pages[name].insert(other);
        }
    }
    return pages;
}

TEST(Matchups, AreAsTheUnitsPagesSay) {
    const int seeds = SettingOr("ZARN_SEEDS", 0);
    for (const auto& [one, beaten] : ReadPages()) {
        if (seeds == 0 && one != "Archer" && one != "HiveShip") continue;  // two that are quick and telling
        for (const std::string& other : beaten)
            EXPECT_GT(Compare(one, other, std::max(seeds, 1)), 0)
                << one << " is called strong against " << other;
    }
}

TEST(Matchups, MakeATable) {
    const int seeds = SettingOr("ZARN_TABLE", 0);
    if (seeds == 0) GTEST_SKIP() << "Only with ZARN_TABLE";
    const auto pages = ReadPages();
    for (const std::string& one : pages | std::views::keys) {
        std::vector<std::string> cells;
        for (const std::string& other : pages | std::views::keys)
            cells.push_back(one == other ? "" : std::to_string(Compare(one, other, seeds)));
        NoteFigures(one, cells);
    }
}

}  // namespace
}  // namespace zarn::server
