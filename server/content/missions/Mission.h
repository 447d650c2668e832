#pragma once
#include "core/json/Json.h"
#include "server/content/BattleBuilder.h"

namespace zarn {
struct MapDictionary;
}

namespace zarn::server {

/// A battle as a file in content/missions describes it: its map, its sides and its script.
///
///     Mission duel("duel");
///     duel.Sides[0].PlayerType = PlayerTypeEnum::BOT_OPEN;  // the script lets a bot play that side, too
///     Ref<Battle> battle = duel.Build(seed);
class Mission {
 public:
    /// Both throw ContentException.
    explicit Mission(std::string_view name, const Content& content = Content::Standard());
    Ref<Battle> Build(int seed = 0) const;
    /// Without its battle.
    Ref<GAI> Script() const;

    // For those who edit scripts.

    /// The command that a step of the mission's file stands for. Throws for one that needs others beside it.
    Ref<GAICommand> ReadStep(const JSON& step) const;
    JSON WriteStep(const GAICommand& command) const;
    /// The mission's file with these commands for its script; its routines are lost.
    JSON WriteWith(const List<Ref<GAICommand>>& commands) const;
    /// The commands of such a file, also those that are off, which no battle gets from the mission's own.
    List<Ref<GAICommand>> ReadSaved(const std::string& file) const;
    Ref<Battle> BuildWith(List<Ref<GAICommand>> commands) const;

    /// As the file has them. Whoever hosts the battle changes who plays them, and with which faction.
    std::vector<SideSetup> Sides;

 private:
    struct Opened;
    Ref<Battle> BuildBattleOf(Opened& mission) const;

    const Content& m_content;
    std::string m_file;
};

/// The scripts of all missions, for testers, who may play any of them with any mission.
Ref<MapDictionary> MakeMapDictionary(const Content& content);

}  // namespace zarn::server
