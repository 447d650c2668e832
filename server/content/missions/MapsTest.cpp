#include <gtest/gtest.h>

#include <set>

#include "server/content/Content.h"
#include "server/content/missions/Places.h"
#include "server/content/reading/Catalog.h"
#include "server/content/reading/ContentFiles.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/state/map/BattleCell.h"
#include "shared/battle/state/map/BattleMap.h"

// What a map promises to the missions on it. An author who forgets a corner learns here which one.
namespace zarn::server {
namespace {

/// Calls `look` with each map, its name and its places.
template <class Look>
void ForEachMap(Look look) {
    for (const std::string& file : ContentFilesIn(Content::Standard().Folder() + "/maps")) {
        const JSON json = ReadContentFile(file);
        const Source written(json, file);
        if (!written.Has("Rows")) continue;  // the legend
        SCOPED_TRACE(file);
        const Ref<BattleMap> map = Content::Standard().Legend().MakeMap(written["Rows"]);
        look(written, *map, Places(written, map->MapW, map->MapH));
    }
}

/// "Barracks" of "Barracks2"; null for a place where no building is meant to stand.
const BuildingType* BuildingAt(std::string_view place) {
    place = place.substr(0, place.find_last_not_of("0123456789") + 1);
    const Catalog::Entry* entry = Content::Standard().Names().Find(BuildingType::Record.Name, place);
    return entry && entry->Id ? Content::Standard().Find<BuildingType>(*entry->Id).get() : nullptr;
}

/// The cells that somebody on foot can reach from there.
std::set<std::pair<int, int>> ReachedFrom(const BattleMap& map, const Place& start) {
    std::set<std::pair<int, int>> reached;
    std::vector<std::pair<int, int>> next{{start.X, start.Y}};
    while (!next.empty()) {
        const auto [x, y] = next.back();
        next.pop_back();
        if (x < 0 || y < 0 || x >= map.MapW || y >= map.MapH) continue;
        const BattleCell& cell = *map.Cells[y][x];
        const bool isClosed = cell.Pass == BattleCell::PASS_CLOSED || cell.Pass == BattleCell::PASS_WATER;
        if (isClosed || cell.Tree || !reached.emplace(x, y).second) continue;
        for (const auto& [dx, dy] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}})
            next.emplace_back(x + dx, y + dy);
    }
    return reached;
}

}  // namespace

TEST(Maps, AreTheSameForEverySeat) {
    ForEachMap([](const Source& written, const BattleMap&, const Places& places) {
        const std::vector<Source> rows = written["Rows"].Items();
        const int seats = written.Has("Seats") ? static_cast<int>(written["Seats"].Items().size()) : 0;
        for (int seat = 1; seat <= seats; ++seat) {
            for (int y = 0; y < std::ssize(rows); ++y) {
                for (int x = 0; x < std::ssize(rows[y].String()); ++x) {
                    const Place seen = places.SeenFrom(seat, {x, y});
                    ASSERT_EQ(rows[y].String()[x], rows[seen.Y].String()[seen.X])
                        << "column " << x << " of row " << y << ", and column " << seen.X << " of row "
                        << seen.Y << ", which is the same place for seat " << seat;
                }
            }
        }
    });
}

TEST(Maps, HaveRoomForTheBuildingsThatTheirPlacesAreNamedAfter) {
    ForEachMap([](const Source& written, const BattleMap& map, const Places& places) {
        for (const auto& [name, numbers] : written["Places"].Members()) {
            const BuildingType* building = BuildingAt(name);
            if (!building) continue;
            const JSON asked = std::string(name);
            const Place place = places.Find(numbers.With(asked), 1);
            EXPECT_TRUE(place.W == building->W && place.H == building->H)
                << fmt::format("{} takes {} by {} cells", name, building->W, building->H);
            for (int y = place.Y; y < place.Y + place.H; ++y) {
                for (int x = place.X; x < place.X + place.W; ++x) {
                    const BattleCell& cell = *map.Cells[y][x];
                    EXPECT_TRUE(cell.Build && !cell.Tree)
                        << name << ": nobody can build in column " << x << " of row " << y;
                }
            }
        }
    });
}

TEST(Maps, LeadFromEachStartToTheMinesAndToTheOtherStarts) {
    ForEachMap([](const Source& written, const BattleMap& map, const Places& places) {
        if (!written.Has("Seats") || !written["Places"].Has("Workers")) return;
        const auto find = [&](std::string_view name, int seat) {
            const JSON asked = std::string(name);
            return places.Find(written["Places"][name].With(asked), seat);
        };
        const auto cells = ReachedFrom(map, find("Workers", 1));
        const auto reached = [&cells](int x, int y) { return cells.contains({x, y}); };
        std::set<std::pair<int, int>> starts;
        for (int seat = 1; seat <= std::ssize(written["Seats"].Items()); ++seat) {
            const Place start = find("Workers", seat);
            EXPECT_TRUE(starts.emplace(start.X, start.Y).second)
                << "seat " << seat << " begins where another one does";
            EXPECT_TRUE(reached(start.X, start.Y)) << "no way leads from seat 1 to seat " << seat;
        }
        for (const auto& [name, numbers] : written["Places"].Members()) {
            if (!name.ends_with("Mine")) continue;
            const auto [left, top, width, height] = find(name, 1);
            bool hasWay = false;
            for (int x = left; x < left + width; ++x)
                hasWay |= reached(x, top - 1) || reached(x, top + height);
            for (int y = top; y < top + height; ++y)
                hasWay |= reached(left - 1, y) || reached(left + width, y);
            EXPECT_TRUE(hasWay) << "no worker gets to the " << name;
        }
    });
}

}  // namespace zarn::server
