#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

/// Counts what a player has done.
struct AccountStatistics : Entity {
    RECORD_CLASS(AccountStatistics)

    // In battles
    int BatBombersHq{};
    int BatCheckpointSpecial{};
    int BatGiftboxBlue{};
    int BatGiftboxGold{};
    int BatGiftboxRed{};
    int BatMineSweeped{};
    int BatMinesKilledShips{};
    int BattleAircraftsKilled{};
    int BattleAirdefKilled{};
    int BattleAirplanesTrained{};
    int BattleAmphibiansDestructed{};
    int BattleArtilleryKilled{};
    int BattleBombersDrops{};
    int BattleBombersKilledInfantry{};
    int BattleBonusChestsPicked{};
    int BattleBoostsDifUsed{};
    int BattleBoostsUsed{};
    int BattleBuildingsConstructed{};
    int BattleBuildingsErased{};
    int BattleBunkersConstructed{};
    int BattleBunkersKilled{};
    int BattleFightersDestructedCc{};
    int BattleFightersKilled{};
    int BattleFirebatsJumped{};
    int BattleFirebatsSnipersKilled{};
    int BattleFlagsCaptured{};
    int BattleForestKilled{};
    int BattleFortressCoyoteKilled{};
    int BattleHammerArmadilloDestructed{};
    int BattleHelicoptersDestructedAirdef{};
    int BattleHelicoptersKilled{};
    int BattleIheavyKilledArtillery{};
    int BattleIheavyKilledVehicles{};
    int BattleIlightDestructed{};
    int BattleIlightKilledIheavy{};
    int BattleInfantryKilled{};
    int BattleInfantryTrained{};
    int BattleMineDestroyed{};
    int BattleMinesKilledInfantry{};
    int BattleMinesKilledVehicles{};
    int BattleNavyTrained{};
    int BattleNuclearDestructed{};
    int BattleNuclearKilled{};
    int BattleNuclearLaunches{};
    int BattleNuclearMultidestructed{};
    int BattleNuclearMultikilled{};
    int BattleRepairsMade{};
    int BattleShieldFogUsed{};
    int BattleShipsKilled{};
    int BattleSubmarinesKilled{};
    int BattleTorpedosKilled{};
    int BattleTowersKilled{};
    int BattleUnitsKilled{};
    int BattleUnitsTrained{};
    int BattleUpgradesMade{};
    int BattleVehiclesKilled{};
    int BattleVehiclesTrained{};
    int BattleWallsPlaced{};

    // In battles against the environment
    int PveAircraftsKilled{};
    int PveAirplanesTrained{};
    int PveBattles{};
    int PveBonusChestsPicked{};
    int PveBuildingsConstructed{};
    int PveBuildingsErased{};
    int PveBunkersConstructed{};
    int PveFlagsCaptured{};
    int PveInfantryKilled{};
    int PveInfantryTrained{};
    int PveNavyTrained{};
    int PveShipsKilled{};
    int PveStars{};
    int PveTransportsKilled{};
    int PveVehiclesKilled{};
    int PveVehiclesTrained{};
    int PveWins{};
    int PveXp{};

    // In battles between players
    int PvpBattles{};
    int PvpLostConnect{};
    int PvpLostSurrender{};
    int PvpStars{};
    int PvpWins{};
    int PvpWinsConsecutive{};
    int PvpXp{};

    // In championships
    int ChampBattles{};
    int ChampBestPlace{};
    int ChampLostConnect{};
    int ChampLostSurrender{};
    int ChampStars{};
    int ChampWins{};
    int ChampWinsConsecutive{};
    int ChampXp{};

    // In skirmishes
    int SkirmishBattles{};
    int SkirmishReceive{};
    int SkirmishSend{};
    int SkirmishStars{};
    int SkirmishWins{};

    // Progress
    int GameBattleTime{};
    int GameBlueAchieveCount{};
    int GameCampaign{};
    int GameCreditsCollect{};
    int GameDaysContinuous{};
    int GameDaysTotal{};
    int GameGoldAchieveCount{};
    int GameGoldCollect{};
    int GameLevel{};
    int GameMinAchieveCountInGroup{};
    int GameMissionSecObjectives{};
    int GameMissions3star{};
    int GameMissions3starHard{};
    int GameQuests{};
    int GameRank{};
    int GameRedAchieveCount{};
    int GameRefMaxLevel{};
    int GameRefs{};
    int GameRegions{};
    int GameRegions3star{};

    // Upgrades
    int UpgAviaPerc{};
    int UpgAviaSum{};
    int UpgBldAdmPerc{};
    int UpgBldAdmSum{};
    int UpgBldAirdef{};
    int UpgBldAirfield{};
    int UpgBldBarracks{};
    int UpgBldBunker{};
    int UpgBldConstruct{};
    int UpgBldDefPerc{};
    int UpgBldDefSum{};
    int UpgBldFactAvia{};
    int UpgBldFactHeavy{};
    int UpgBldFactLight{};
    int UpgBldHq{};
    int UpgBldLauncher{};
    int UpgBldMilPerc{};
    int UpgBldMilSum{};
    int UpgBldPowerplant{};
    int UpgBldShipyard{};
    int UpgBldSuper{};
    int UpgBldSupply{};
    int UpgBldTorpedo{};
    int UpgBldWall{};
    int UpgBuildingsOpen{};
    int UpgExperience{};
    int UpgInfPerc{};
    int UpgInfSum{};
    int UpgMade{};
    int UpgNavPerc{};
    int UpgNavSum{};
    int UpgTimeBoosted{};
    int UpgTimeBoostedMin{};
    int UpgUnAvia1{};
    int UpgUnAvia2{};
    int UpgUnAvia3{};
    int UpgUnInf1{};
    int UpgUnInf2{};
    int UpgUnInf3{};
    int UpgUnNav1{};
    int UpgUnNav2{};
    int UpgUnNav3{};
    int UpgUnVeh1{};
    int UpgUnVeh2{};
    int UpgUnVeh3{};
    int UpgUnVeh4{};
    int UpgUnVeh5{};
    int UpgUnVeh6{};
    int UpgVehAssPerc{};
    int UpgVehAssSum{};
    int UpgVehSpecPerc{};
    int UpgVehSpecSum{};

    // Boosts that were bought
    int ShopBoostAvia{};
    int ShopBoostInf{};
    int ShopBoostNav{};
    int ShopBoostTotal{};
    int ShopBoostTut{};
    int ShopBoostVeh{};

    // Others
    int AchieveXp{};
    int CheatCount{};
    int DailyRedBlack{};
    std::int16_t DailyStreak{};
    int IncorrectStats{};
    int LotteryBonus{};
    bool SaleFirstPack{};
    bool SaleSecondPack{};
    bool SaleThirdPack{};
    bool SecondUpgradeAvailability{};
    int TotalStars{};
    int TotalXp{};
};

}  // namespace zarn
