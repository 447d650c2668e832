#pragma once
#include "core/parameters/ParamName.h"

// The names of parameters of what the client knows of players and the things of the game.

namespace zarn {

// clang-format off
PARAM_NAMES(CEParamNameB,
    ScreenFullScreen, IsInitialized)
PARAM_NAMES(CEParamNameF,
    ScreenDpi)
PARAM_NAMES(CEParamNameI,
    ScreenWidth, ScreenHeight, TargetFrameRate, EquipmentId, EntityWithFieldId, ProfileId, FractionId,
    AchieveId, AchieveLevelId, LeagueId, DivisionId, PrizeRewardId, QuestId, GoodsId, GroupId, CardId,
    PrototypeId, EntityType, MapId, BattleType, FactionId, CurrencyId, BuildingLevel, FeaturePackTypeId,
    MilestoneId, MilestoneElementId, TalentTypeId, CompetitionId, CompetitionStageIndex)
PARAM_NAMES(CEParamNameS,
    Request, StartMode, DeviceCanAffordShadows, ScreenOrientation, GraphicsDeviceName,
    AccountPrizeScale, DeltaFieldValue, EntityWithField, Mission, MinimapTextureFilename,
    EntityWithFieldTypeName, FunctionDescriptor, FunctionDescriptors, DeltaFieldTemplate,
    TemplateByFieldName, UpgradeLevelOld, UpgradeLevelNew, EquipmentLevelType, MissionPlayersConfig,
    IdsInRequest, IdsInAnswer, ProcessedEntityType, ProcessedEntityTypePrevious,
    ProcessedEntityTypeNext, PublicAccount, TutorialChainName, Formula, Range, LocationType,
    BattlePassTabType, QuestGroupType, ArmyFieldFormula, CommonFeature, FeaturePackType)
// clang-format on

}  // namespace zarn
