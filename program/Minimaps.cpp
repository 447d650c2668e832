#include "program/Minimaps.h"

#include "client/app/utils/MissionUtils.h"
#include "client/art/Landscape.h"
#include "client/art/Terrain.h"
#include "core/json/Json.h"
#include "platform/device/Files.h"
#include "platform/draw/Picture.h"
#include "server/content/Content.h"
#include "shared/battle/map/BattleMap.h"
#include "shared/protocol/missions/MapDescription.h"

namespace zarn {

void WriteMinimaps(const std::filesystem::path& folder) {
    const server::Content& content = server::Content::Standard();
    JSON assets = JSON::array();
    for (const Ref<MapDescription>& description : content.All<MapDescription>()) {
        const std::string name = description->File.Str(), file = fmt::format("minimaps/{}.png", name);
        const JSON source =
            JSON::parse(ReadFile(fmt::format("{}/maps/{}.json", content.Folder(), name)).value());
        const Ref<BattleMap> map = content.MakeMap(source.at("Rows"));
        WriteFile(folder / file,
                  art::DrawMinimap(art::Landscape(*map, fmt::format("{}", description->Biom)))->EncodePng());
        assets.push_back({{"key", MissionUtils::GetMinimapAssetKey(name)}, {"file", file}});
    }
    WriteFile(folder / "catalog.json", JSON{{"assets", assets}}.dump(4) + "\n");
}

}  // namespace zarn
