#include "server/content/missions/Mission.h"

#include <deque>

#include "server/content/missions/ScriptReader.h"
#include "server/content/reading/ContentFiles.h"
#include "shared/battle/tick/Battle.h"

namespace zarn::server {
namespace {

/// Keeps the files that one battle is read from.
class OpenFiles {
 public:
    Source Open(const std::string& file) { return {m_files.emplace_back(ReadContentFile(file)), file}; }

 private:
    std::deque<JSON> m_files;
};

Map<int, int> ReadStock(const Source& side, std::string_view name, std::string_view scope,
                        RecordReader& reader) {
    Map<int, int> stock;
    if (!side.Has(name)) return stock;
    for (const auto& [kind, count] : side[name].Members()) {
        const JSON kindName = kind;
        stock.Set(reader.Read<int>(count.With(kindName), scope), reader.Read<int>(count));
    }
    return stock;
}

SideSetup ReadSide(const Source& side, RecordReader& reader) {
    side.AllowOnly({"Faction", "PlayerType", "Alliance", "Color", "Scrolls", "Boosts"});
    return {.Faction = reader.Read<FactionEnum>(side["Faction"]),
            .PlayerType = reader.Read<PlayerTypeEnum>(side["PlayerType"]),
            .Alliance = side.Has("Alliance") ? reader.Read<int>(side["Alliance"]) : 0,
            .Color = side.Has("Color") ? reader.Read<int>(side["Color"]) : 0,
            .Scrolls = ReadStock(side, "Scrolls", "ScrollType", reader),
            .Boosts = ReadStock(side, "Boosts", "BoostType", reader)};
}

void AddRoutines(Routines& routines, const Source& table) {
    for (const auto& [name, steps] : table.Members()) {
        if (!routines.emplace(name, steps).second) steps.Fail("another routine has this name");
    }
}

bool IsSet(const Source& object, std::string_view name) { return object.Has(name) && object[name].Boolean(); }

}  // namespace

Mission::Mission(std::string_view name, const Content& content)
    : m_content(content), m_file(fmt::format("{}/missions/{}.json", content.Folder(), name)) {
    OpenFiles files;
    RecordReader reader(content.Names());
    for (const Source& side : files.Open(m_file)["Sides"].Items()) Sides.push_back(ReadSide(side, reader));
}

Ref<Battle> Mission::Build(int seed) const {
    OpenFiles files;
    const Source mission = files.Open(m_file);
    mission.AllowOnly({"Map", "Pve", "Arena", "Battle", "Sides", "Script", "Routines"});

    const Source mapFile =
        files.Open(fmt::format("{}/maps/{}.json", m_content.Folder(), mission["Map"].String()));
    mapFile.AllowOnly({"Rows", "Seats", "Places"});
    const Ref<BattleMap> map = m_content.Legend().MakeMap(mapFile["Rows"]);
    map->WalkableMapPath = mission["Map"].String();
    const Places places(mapFile, map->MapW, map->MapH);

    Routines routines;
    for (const std::string& file : ContentFilesIn(m_content.Folder() + "/routines"))
        AddRoutines(routines, files.Open(file));
    if (mission.Has("Routines")) AddRoutines(routines, mission["Routines"]);

    const Ref<Battle> battle =
        BuildBattle({.Map = map,
                     .Sides = Sides,
                     .Script = ScriptReader(m_content, routines, places, Sides).Read(mission["Script"]),
                     .Seed = seed,
                     .Pve = IsSet(mission, "Pve"),
                     .Arena = IsSet(mission, "Arena")},
                    m_content);
    if (mission.Has("Battle")) RecordReader(m_content.Names()).ReadInto(*battle, mission["Battle"]);
    return battle;
}

}  // namespace zarn::server
