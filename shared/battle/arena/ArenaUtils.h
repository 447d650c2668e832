#pragma once

namespace zarn::inline battle {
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

/// These two give none for a side that is no player's.
PortalEnergy* getPortalEnergyBySide(const ArenaWorld& arenaWorld, int sideId);
Food* getFoodBySide(const ArenaWorld& arenaWorld, int sideId);
bool assemblyPointSet(const SpawnZone& spawnZone);

bool alreadyHasThisHero(const HeroInfoComponent& heroInfo, UnitType& hero);
/// How many living heroes a player may have in a stage.
int getMaxHeroesCountTotalForStage(int stage);
int getMaxHeroesCountForTier(int tier, int stage);
/// -1 when there is none.
int findFreeHeroSlot(const BattleSide& side, const UnitType& unitType);

}  // namespace ArenaUtils
}  // namespace zarn::ecs
