#pragma once
#include <vector>

#include "platform/values/Ref.h"

namespace zarn::inline battle {
class CommandAdd;
struct BattleSide;
struct UnitType;
}  // namespace zarn::inline battle

namespace zarn::ecs {

struct ArenaWorld;
struct Food;
struct HeroInfoComponent;
struct PortalEnergy;
struct SpawnZone;

namespace ArenaUtils {

/// The place of the hero's card in a deck.
inline constexpr int kHeroSlot = 0;

/// The first sides of the alliances that play, in their order.
std::vector<BattleSide*> CommandingSides(const ArenaWorld& arenaWorld);
/// The side that holds its waiting units, if its alliance has one.
BattleSide* SpawnSideOf(const ArenaWorld& arenaWorld, const BattleSide& side);

/// These two give none for a side that is no player's.
Ref<PortalEnergy> getPortalEnergyBySide(const ArenaWorld& arenaWorld, int sideId);
Ref<Food> getFoodBySide(const ArenaWorld& arenaWorld, int sideId);
void ShowEnergy(CommandAdd& view, const PortalEnergy& energy);
bool assemblyPointSet(const SpawnZone& spawnZone);

bool alreadyHasThisHero(const HeroInfoComponent& heroInfo, UnitType& hero);
/// How many living heroes a player may have in a stage.
int getMaxHeroesCountTotalForStage(int stage);
int GetMaxHeroesCountForTier(int tier, int stage);
bool HasRoomInTier(const HeroInfoComponent& heroInfo, int tier, int stage);
/// -1 when there is none.
int findFreeHeroSlot(const BattleSide& side, const UnitType& unitType);

}  // namespace ArenaUtils
}  // namespace zarn::ecs
