// Ready, but the game does not use it yet.
#pragma once
#include "platform/values/Enum.h"

// The type ids of objects, a block of a thousand for each domain.

namespace zarn {

// Ids 1 to 15, without a gap. This block has no thousands digit: 15 / 1000 gives 0, while 3141 /
// 1000 gives 3 for the battle logic.
struct ObjectTypesBattleDictionary {
    CONSTANTS(BattleAchievements = 1, BattleSideStatistics = 2, ExtendedSideStatistics = 3,
              HeroPlayerStatistics = 4, HistorySideStatistics = 5, RewardSideStatistics = 6,
              BaseBattleResult = 7, ExtendedBattleResult = 8, ModeStatistic = 9, BattleDictionary = 10,
              QuestInBattle = 11, Contribution = 12, PveBattleResult = 13, PvpBattleResult = 14,
              FractionConfiguration = 15)
};

// The second block, which starts at 1001; the first number that no table uses here is 1003.
struct ObjectTypesMissionDictionary {
    CONSTANTS(BattleMissionDescription = 1001, MissionDictionary = 1002)
};

// 2002 is absent from this table but not free: ObjectTypesSalePresetDictionary holds it as
// DailyOffer. The next number in this block that no table uses is 2009.
struct ObjectTypesShopDictionary {
    CONSTANTS(ShopDictionary = 2001, OfferAmount = 2003, OfferDailySet = 2004, OfferDailySlot = 2005,
              OfferPrices = 2006, Prices = 2007, Tid = 2008)
};

// Ids 3001 to 3141, without a gap. The names run alphabetically from Ability = 3033 to Weapon =
// 3110, yet the table as a whole is ordered by number: BattleCell = 3138 stands far from
// BattleCellBasic = 3039. A new name belongs at the end, with 3142, because sorting it in and
// renumbering would change the ids of the types behind it.
struct ObjectTypesBattleLogic {
    // Many names come in pairs that differ by a suffix and have separate ids, such as Deck = 3004
    // and DeckComponent = 3017, or HeroInfo = 3007 and HeroInfoComponent = 3023. Check the suffix
    // before using one of them.
    CONSTANTS(World = 3001, ArenaWorld = 3002, Arena = 3003, Deck = 3004, DeckSlot = 3005, Food = 3006,
              HeroInfo = 3007, PortalEnergy = 3008, SpawnZone = 3009, Tick = 3010,
              ArenaConfigurationComponent = 3011, ArenaStageComponent = 3012, AssemblyPointComponent = 3013,
              ChangeFoodComponent = 3014, ChangePortalEnergyComponent = 3015,
              DeckAvailableUnitsComponent = 3016, DeckComponent = 3017, DeckHeroComponent = 3018,
              DeckSlotComponent = 3019, DeckSlotCooldownComponent = 3020, DeckUnitCountComponent = 3021,
              FoodComponent = 3022, HeroInfoComponent = 3023, PortalEnergyComponent = 3024,
              SpawnZoneComponent = 3025, GlobalTickComponent = 3026, InitializeSpawnZoneMarker = 3027,
              StageChangedMarker = 3028, UnitDiscardMarker = 3029, UnitDropMarker = 3030,
              SideComponent = 3031, SidesConfigurationComponent = 3032, Ability = 3033, AirportSlot = 3034,
              BallistaInfo = 3035, Battle = 3036, BattleActivity = 3037, BattleBattery = 3038,
              BattleCellBasic = 3039, BattleCrosscell = 3040, BattleDuration = 3041, BattleRushInfo = 3042,
              BattleSideActivity = 3043, BattleTimer = 3044, BattleVerify = 3045, BonusChestHistory = 3046,
              Boost = 3047, BoostActive = 3048, BoostBlinkInfo = 3049, BoostBonusInfo = 3050,
              BuildingDestroyed = 3051, BuildingHistory = 3052, BuildingRepair = 3053,
              ConstructionSchedule = 3054, Coordinate = 3055, Counter = 3056, DamageConsumer = 3057,
              DriadInfo = 3058, EnemyArmyConditional = 3059, Evacuation = 3060, Explosion = 3061,
              FlagJumpSide = 3062, FogInfo = 3063, FogOpener = 3064, GatherArea = 3065,
              GoldMineDepletedHistory = 3066, GoldMineSaturation = 3067, GoodsBattleBoost = 3068, Hash = 3069,
              Hero = 3070, ImplosionSet = 3071, InterestZoneCapturedHistory = 3072, Loss = 3073,
              MineLaying = 3074, MineLayingSet = 3075, MineSetItem = 3076, NuclearLaunchDetection = 3077,
              Path = 3078, PathCoordInfo = 3079, PathGoAroundCrossSwitchInfo = 3080, PathUnitInfo = 3081,
              PatrolRoute = 3082, PeasantInfo = 3083, ProfileStatHistory = 3084, ProgressBar = 3085,
              ProgressBarFlags = 3086, Quest = 3087, QuestDynamics = 3088, QueueElement = 3089,
              Rectangle = 3090, RedeployBoostAmount = 3091, RedeployHQ = 3092, RedeployInfo = 3093,
              RedeploySupply = 3094, ResumptionInfo = 3095, Resurrection = 3096, SameSpeed = 3097,
              Scroll = 3098, ScrollActive = 3099, ScrollsHistory = 3100, ShadeInfo = 3101, SlipInfo = 3102,
              SquadZone = 3103, Troop = 3104, TroopCute = 3105, UnderAura = 3106, UnitActionHistory = 3107,
              UnitNeutral = 3108, UnitReborn = 3109, Weapon = 3110, CRCInfo = 3111, CRCInfoBuilding = 3112,
              CRCInfoSide = 3113, CRCInfoUnit = 3114, FlightMap = 3115, MapDictionary = 3116,
              BattleUISwitcher = 3117, BattleUISwitcherItem = 3118, GAI = 3119, GAIAttackInfo = 3120,
              GAIBuildingsBase = 3121, GAIConfig = 3122, GAIInfo = 3123, GAIInfoBase = 3124,
              GAISideConfig = 3125, GAISideInfo = 3126, GAISideRelation = 3127, GAICoordinate = 3128,
              GAIMarkupInfo = 3129, GAIUnitSet = 3130, IncrementCounterComponent = 3131, Widget = 3132,
              CarrierInfo = 3133, SnapshotInfo = 3134, Shop = 3135, BatteryStorage = 3136,
              GoodsBatteriesComponent = 3137, BattleCell = 3138, BatteriesChangeHistory = 3139,
              GAIDialogueSet = 3140, GAIBuildingLevelSet = 3141)
};

// The battle's messages have a block apart from its logic, so these two start again at 4001
// instead of continuing after 3141.
struct ObjectTypesBattleMessages {
    CONSTANTS(BattlePlayerInfo = 4001, BattleScreenInfo = 4002)
};

// ClientLog, ProxyEntity and Stub occur in ObjectTypesUtils too, with other numbers: ClientLog is
// 5003 here and 10001 there. The bare name is therefore ambiguous, and the struct decides which id
// is meant.
struct ObjectTypesCore {
    CONSTANTS(ClientEvent = 5001, ClientEventPair = 5002, ClientLog = 5003, HostAddress = 5004,
              PingAccountInfo = 5005, ProxyEntity = 5006, Stub = 5007, PingHost = 5008,
              ResourceDescription = 5009, ServerInfo = 5010, ProductItem = 5011, Products = 5012,
              ReactiveRewardItem = 5013, ReactiveRewardTypes = 5014, ResourceDataDescription = 5015,
              ChatPost = 5016)
};

// 6006 and 6007 are missing between BaseConfiguration and LocalizationDictionary, and no other
// table holds them. The number of names is thus no guide to the next id: there are 21 names, but
// the last id is 6023.
struct ObjectTypesCommon {
    CONSTANTS(ChangeEntity = 6001, AccountAvatar = 6002, AccountFactionInfo = 6003, PublicAccount = 6004,
              BaseConfiguration = 6005, LocalizationDictionary = 6008, DeltaFieldGroup = 6009,
              DeltaFieldTemplate = 6010, DeltaFieldValue = 6011, FeatureHint = 6012, Upgrade = 6013,
              UpgradeBuilding = 6014, UpgradeScroll = 6015, UpgradeUnit = 6016,
              DeltaBuildingFieldValue = 6017, DeltaFeatureFieldValue = 6018, DeltaScrollFieldValue = 6019,
              DeltaUnitFieldValue = 6020, AvailableAvatars = 6021, PublicClanInfo = 6022, ClanIcon = 6023)
};

// Ids 7001 to 7003, without a gap. EquipmentConfiguration is not among them; it is 8050 in
// ObjectTypesPlayerMessages.
struct ObjectTypesEquipmentDictionary {
    CONSTANTS(EquipDictionary = 7001, EquipmentFieldValue = 7002, TemplateByFieldName = 7003)
};

// Ids 8001 to 8072, without a gap. Digits within a name have no bearing on its id:
// AccountEntrance14 is 8042, AccountEntrance30 is 8043, and the plain AccountEntrance follows with
// 8044.
struct ObjectTypesPlayerMessages {
    CONSTANTS(AccountBalance = 8001, AccountBuildings = 8002, AccountEquipment = 8003, AccountHeroes = 8004,
              AccountLimitCurrency = 8005, AccountMissions = 8006, AccountQuests = 8007, AccountSales = 8008,
              AccountScrolls = 8009, AccountUnits = 8010, ChatConfiguration = 8011, Participant = 8012,
              RoomItem = 8013, DeviceQualityConfiguration = 8014, GroupMatchingConfiguration = 8015,
              GroupMatchingIntervals = 8016, MetaConfiguration = 8017, ResourcesConfiguration = 8018,
              ClientInfo = 8019, DeviceInfo = 8020, PublicBattleCard = 8021, PublicBattleHistory = 8022,
              PublicBattleSideHistory = 8023, PublicExtendedBattleSideHistory = 8024, Letter = 8025,
              LetterButtonInfo = 8026, LetterInfo = 8027, InviteSlot = 8028, Lobby = 8029,
              LobbyConfiguration = 8030, LobbyInfo = 8031, LobbyPlayerInfo = 8032, LobbySlot = 8033,
              SpectatorSlot = 8034, SocialProfile = 8035, FriendsConfiguration = 8036,
              UserConfiguration = 8037, InboxConfiguration = 8038, Account = 8039, SocialProfileExt = 8040,
              FeaturePackData = 8041, AccountEntrance14 = 8042, AccountEntrance30 = 8043,
              AccountEntrance = 8044, UserDetails = 8045, AccountTutorial = 8046, TutorialChain = 8047,
              BillingConfiguration = 8048, BillingButtonInfo = 8049, EquipmentConfiguration = 8050,
              RequestedReward = 8051, AccountTalents = 8052, ClanEmblem = 8053, PublicClan = 8054,
              ExtendedPublicClan = 8055, ClanParticipant = 8056, PlateStatistics = 8057,
              PublicClanSettingsInfo = 8058, PublicClanDetailedInfo = 8059, ClanCall = 8060,
              ClanIncomingCall = 8061, ClanConfiguration = 8062, RarityConfig = 8063, AdsConfiguration = 8064,
              AdsInfo = 8065, CompetitionConfiguration = 8066, Competition = 8067,
              CompetitionStageInfo = 8068, CompetitionAccountRatingInfo = 8069, CompetitionStageData = 8070,
              CompetitionStageProgress = 8071, CompetitionData = 8072)
};

// AccountQuest = 9004 is one letter away from AccountQuests = 8007 in ObjectTypesPlayerMessages,
// and they are different types.
struct ObjectTypesQuestDictionary {
    CONSTANTS(QuestDictionary = 9001, AccountPrizeScale = 9002, AccountPrizeStep = 9003, AccountQuest = 9004,
              AccountQuestGroup = 9005, AccountMainScreenQuest = 9006, AccountUpgradeQuest = 9007)
};

// Three of these four names repeat those of ObjectTypesCore: 5003, 5006 and 5007 there are 10001,
// 10002 and 10003 here. Joining the two tables into one scope would make the names clash.
// FunctionDescriptor occurs here alone.
struct ObjectTypesUtils {
    CONSTANTS(ClientLog = 10001, ProxyEntity = 10002, Stub = 10003, FunctionDescriptor = 10004)
};

// Ids 11001 to 11003, without a gap. The dictionary itself is the second entry, so the first id of
// a block does not always belong to the dictionary that names the table.
struct ObjectTypesMetaDictionary {
    CONSTANTS(HolmvikLocale = 11001, MetaDictionary = 11002, Medal = 11003)
};

// SalePresetOfferData has its id here, in the block of 12000, although the sale presets have a
// table of their own.
struct ObjectTypesOffer {
    CONSTANTS(Offer = 12001, SaleData = 12002, SalePresetOfferData = 12003)
};

// This table spans two blocks. DailyOffer = 2002 lies among the shop's numbers and fills the gap
// there, while the other two start at 13001. Dividing by a thousand gives 2 for DailyOffer and 13
// for SaleDaily, so the table cannot be told from the id alone.
struct ObjectTypesSalePresetDictionary {
    CONSTANTS(DailyOffer = 2002, SalePresetDictionary = 13001, SaleDaily = 13002)
};

// The highest block, with a single id. No table uses a number above 14001, so another domain could
// start at 15001.
struct ObjectTypesTalentsDictionary {
    CONSTANTS(TalentsDictionary = 14001)
};

}  // namespace zarn
