#pragma once
#include "server/content/BattleBuilder.h"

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

    /// As the file has them. Whoever hosts the battle changes who plays them, and with which faction.
    std::vector<SideSetup> Sides;

 private:
    const Content& m_content;
    std::string m_file;
};

}  // namespace zarn::server
