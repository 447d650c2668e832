#include "shared/protocol/quests/QuestTypes.h"

#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/FunctionDescriptor.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/wire/records/ProxyEntity.h"

namespace zarn {

RECORD(QuestType, Quest, "com.holmvik.zarn.entities.quest", 300,
       {
           FIELD(1, ConditionAmount),
           FIELD(2, ConditionParam),
           FIELD(3, ConditionSubtype),
           FIELD(4, ConditionType),
           FIELD(5, Description),
           FIELD(6, Faction),
           FIELD(7, FinishAction),
           FIELD(8, Icon),
           FIELD(10, Name),
           FIELD(11, Prob),
           FIELD(12, ProductsReward),
           FIELD(13, QuestGroup),
           FIELD(14, Reward),
           FIELD(15, Type),
           FIELD(16, RewardOnChoice),
           FIELD(17, BattleType),
           UNSTORED(18, League, Ref<League>),
           FIELD(19, RequiredId),
           FIELD(20, RequiredType),
           FIELD(22, LeagueProxy),
           FIELD(23, QuestEventEnum),
           FIELD(24, Premium),
           FIELD(25, Location),
           FIELD(26, ConditionAmountForAds),
           TEXT("QuestType{type=<Type:enum>, questGroup=<QuestGroup>, isPremium=<Premium>, "
                "prob=<Prob>, location=<Location>, faction=<Faction:enum>, "
                "leagueProxy=<LeagueProxy>, requiredType=<RequiredType:enum>, "
                "requiredId=<RequiredId>, conditionType=<ConditionType:enum>, "
                "conditionSubtype=<ConditionSubtype>, conditionParam=<ConditionParam>, "
                "conditionAmount=<ConditionAmount>, conditionAmountForAds=<ConditionAmountForAds>, "
                "battleType=<BattleType>, questEventEnum=<QuestEventEnum:enum>, "
                "productsReward=<ProductsReward>, rewardOnChoice=<RewardOnChoice>, reward=<Reward>, "
                "finishAction=<FinishAction>, name='<Name>', description='<Description>', "
                "icon='<Icon>'} <Entity>"),
       })

RECORD(QuestGroupType, Quest, "com.holmvik.zarn.entities.quest", 301,
       {
           FIELD(1, DuplicateTypes),
           FIELD(3, RefreshCount),
           FIELD(4, RefreshInterval),
           FIELD(5, Slot),
           FIELD(6, StartDate),
           FIELD(7, Type),
           TEXT("QuestGroupType{type=<Type:enum>, slot=<Slot>, startDate=<StartDate>, "
                "refreshInterval=<RefreshInterval>, refreshCount=<RefreshCount>, "
                "duplicateTypes=<DuplicateTypes>} <Entity>"),
       })

RECORD(MainScreenQuestType, Quest, "com.holmvik.zarn.entities.quest", 304,
       {
           FIELD(1, BattleType),
           FIELD(2, ConditionAmount),
           FIELD(3, ConditionParam),
           FIELD(4, ConditionSubtype),
           FIELD(5, ConditionType),
           FIELD(6, Description),
           FIELD(7, DivisionMin),
           FIELD(8, Faction),
           FIELD(9, FinishAction),
           FIELD(10, Icon),
           FIELD(12, Location),
           FIELD(13, Name),
           FIELD(14, OpenQuests),
           FIELD(15, ProductsReward),
           FIELD(16, Reward),
           FIELD(17, RewardOnChoice),
           FIELD(18, AvatarIcon),
           FIELD(19, BackIcon),
           FIELD(20, ConditionDesc),
           FIELD(21, QuestContribEnum),
           FIELD(22, Order),
           FIELD(23, Version),
           FIELD(24, SkipIfBattleTypePlayedMoreThanAmount),
           FIELD(25, QuestEventEnum),
           FIELD(26, ConditionAmountForAds),
           TEXT("MainScreenQuestType{faction=<Faction:enum>, divisionMin=<DivisionMin>, "
                "questContribEnum=<QuestContribEnum:enum>, "
                "skipIfBattleTypePlayedMoreThanAmount=<SkipIfBattleTypePlayedMoreThanAmount>, "
                "openQuests=<OpenQuests:id>, order=<Order>, version=<Version>, "
                "conditionDesc='<ConditionDesc>', avatarIcon='<AvatarIcon>', backIcon='<BackIcon>', "
                "location=<Location>, conditionType=<ConditionType:enum>, "
                "conditionSubtype=<ConditionSubtype>, conditionParam=<ConditionParam>, "
                "conditionAmount=<ConditionAmount>, conditionAmountForAds=<ConditionAmountForAds>, "
                "battleType=<BattleType>, questEventEnum=<QuestEventEnum:enum>, "
                "productsReward=<ProductsReward>, rewardOnChoice=<RewardOnChoice>, reward=<Reward>, "
                "finishAction=<FinishAction>, name='<Name>', description='<Description>', "
                "icon='<Icon>'} <Entity>"),
       })

RECORD(UpgradeQuestType, Quest, "com.holmvik.zarn.entities.quest", 305,
       {
           FIELD(1, AvatarIcon),
           FIELD(2, BackIcon),
           FIELD(3, BattleType),
           FIELD(4, ConditionAmount),
           FIELD(5, ConditionDesc),
           FIELD(6, ConditionParam),
           FIELD(7, ConditionSubtype),
           FIELD(8, ConditionType),
           FIELD(9, Description),
           FIELD(10, FinishAction),
           FIELD(11, Icon),
           FIELD(13, Location),
           FIELD(14, Name),
           FIELD(15, ProductsReward),
           FIELD(16, Reward),
           FIELD(17, RewardOnChoice),
           FIELD(18, DivisionMin),
           FIELD(19, Faction),
           FIELD(20, OpenQuests),
           FIELD(21, Order),
           FIELD(22, QuestContribEnum),
           FIELD(23, SkipIfBattleTypePlayedMoreThanAmount),
           FIELD(24, Version),
           FIELD(25, QuestEventEnum),
           FIELD(26, ConditionAmountForAds),
           TEXT("UpgradeQuestType{conditionType=<ConditionType:enum>, "
                "conditionSubtype=<ConditionSubtype>, conditionParam=<ConditionParam>, "
                "conditionAmount=<ConditionAmount>, conditionAmountForAds=<ConditionAmountForAds>, "
                "battleType=<BattleType>, questEventEnum=<QuestEventEnum:enum>, "
                "productsReward=<ProductsReward>, rewardOnChoice=<RewardOnChoice>, reward=<Reward>, "
                "finishAction=<FinishAction>, name='<Name>', description='<Description>', "
                "icon='<Icon>', faction=<Faction:enum>, divisionMin=<DivisionMin>, "
                "questContribEnum=<QuestContribEnum:enum>, "
                "skipIfBattleTypePlayedMoreThanAmount=<SkipIfBattleTypePlayedMoreThanAmount>, "
                "openQuests=<OpenQuests:id>, order=<Order>, version=<Version>, "
                "conditionDesc='<ConditionDesc>', avatarIcon='<AvatarIcon>', backIcon='<BackIcon>', "
                "location=<Location>} <Entity>"),
       })

RECORD(UpgradeQuestTemplate, Quest, "com.holmvik.zarn.entities.quest", 306,
       {
           FIELD(1, AvatarIcon),
           FIELD(2, BackIcon),
           FIELD(3, Description),
           FIELD(4, EquipmentDesc),
           FIELD(6, Type),
           FIELD(7, TypeId),
           TEXT("UpgradeQuestTemplate{type=<Type:enum>, typeId=<TypeId>, "
                "description='<Description>', equipmentDesc='<EquipmentDesc>', "
                "avatarIcon='<AvatarIcon>', backIcon='<BackIcon>'} <Entity>"),
       })

RECORD(PrizeScaleType, Quest, "com.holmvik.zarn.entities.quest", 302,
       {
           FIELD(1, Description),
           FIELD(2, Icon),
           FIELD(4, Name),
           UNSTORED(5, PointsType, Ref<Currency>),
           FIELD(6, RefreshInterval),
           FIELD(7, StartDate),
           FIELD(8, Type),
           FIELD(9, LeagueId),
           FIELD(10, SubType),
           FIELD(11, PointsTypeProxy),
           FIELD(12, FeatureToggle),
           FIELD(13, Faction),
           FIELD(14, PremCurrencyId),
           TEXT("PrizeScaleType{type=<Type:enum>, subType=<SubType>, "
                "pointsTypeProxy=<PointsTypeProxy>, premCurrencyId=<PremCurrencyId>, "
                "faction=<Faction:enum>, leagueId=<LeagueId>, featureToggle=<FeatureToggle>, "
                "startDate=<StartDate>, refreshInterval=<RefreshInterval>, name='<Name>', "
                "description='<Description>', icon='<Icon>'} <Entity>"),
       })

RECORD(PrizeStepType, Quest, "com.holmvik.zarn.entities.quest", 303,
       {
           FIELD(1, ConditionAmount),
           FIELD(2, ConditionParam),
           FIELD(3, ConditionSubtype),
           FIELD(4, ConditionType),
           FIELD(5, Description),
           FIELD(6, FinishAction),
           FIELD(7, Icon),
           FIELD(9, Name),
           FIELD(10, ProductsReward),
           FIELD(11, Reward),
           FIELD(12, ScaleId),
           FIELD(13, Premium),
           FIELD(14, RewardOnChoice),
           FIELD(15, ReqStep),
           FIELD(16, BattleType),
           FIELD(17, QuestEventEnum),
           FIELD(18, ConditionAmountForAds),
           TEXT("PrizeStepType{scaleId=<ScaleId>, premium=<Premium>, reqStep=<ReqStep>, "
                "conditionType=<ConditionType:enum>, conditionSubtype=<ConditionSubtype>, "
                "conditionParam=<ConditionParam>, conditionAmount=<ConditionAmount>, "
                "conditionAmountForAds=<ConditionAmountForAds>, battleType=<BattleType>, "
                "questEventEnum=<QuestEventEnum:enum>, productsReward=<ProductsReward>, "
                "rewardOnChoice=<RewardOnChoice>, reward=<Reward>, finishAction=<FinishAction>, "
                "name='<Name>', description='<Description>', icon='<Icon>'} <Entity>"),
       })

}  // namespace zarn
