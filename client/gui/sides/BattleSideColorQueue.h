#pragma once
#include <map>
#include <span>
#include <vector>

#include "client/gui/sides/ClientBattleAppearanceSettings.h"
#include "platform/values/Ref.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

inline namespace battle {
struct BattleAlliance;
struct ExtendedBattleResult;
}  // namespace battle
struct ClientBattleAllianceDescription;
struct LobbySlot;
struct PublicBattleCard;

/// Gives the sides of one battle their colours, so that allies look alike: where it can, the side of the
/// light is blue and that of the dark is red. It is asked once for each side.
class BattleSideColorQueue {
 public:
    /// The factions of the sides, by alliance. The order decides ties.
    using SidesByAlliance = Map<int, std::vector<FactionEnum>>;

    /// The reserved colours are given only to who asks for them.
    explicit BattleSideColorQueue(SidesByAlliance sidesByAlliance,
                                  std::span<const BattleSideColor> reservedColors = {});
    explicit BattleSideColorQueue(const ExtendedBattleResult& battleResult);
    explicit BattleSideColorQueue(const PublicBattleCard& battleCard);
    /// The seats of each team of a lobby.
    explicit BattleSideColorQueue(const std::vector<std::vector<Ref<LobbySlot>>>& lobbySlots);
    explicit BattleSideColorQueue(const std::vector<ClientBattleAllianceDescription>& battleAlliances);
    BattleSideColorQueue(std::span<const Ref<BattleAlliance>> battleAlliances,
                         std::span<const BattleSideColor> reservedIds, bool isArenaFfa);

    /// Default takes the next colour of the alliance. What cannot be had is logged, and looks neutral.
    const ClientBattleSideAppearance& GetByColor(BattleSideColor colorId, int allianceId);

 private:
    void InitializeByFactionsCount(SidesByAlliance& sidesByAlliance);
    void InitializeLeftoverAlliances(const SidesByAlliance& sidesByAlliance);
    void SetAllianceColor(int allianceId, BattleSideAllianceColor allianceColor, std::size_t sidesCount);
    BattleSideColor NextBattleSideColor(int allianceId);

    std::map<int, BattleSideAllianceColor> m_sortedAllianceColors;
    std::map<BattleSideAllianceColor, std::size_t> m_takenAllianceColorsByCount;
    std::map<BattleSideAllianceColor, std::vector<BattleSideColor>>
        m_colorsByAlliances;  // those that are free
};

}  // namespace zarn
