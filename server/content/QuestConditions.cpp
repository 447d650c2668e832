#include "server/content/QuestConditions.h"

#include "server/content/reading/Catalog.h"
#include "shared/protocol/quests/QuestTypes.h"

namespace zarn::server {
namespace {

using enum QuestConditionEnum;

constexpr QuestConditionEnum kDeeds[] = {
    WIN_BATTLE,  PLAY_BATTLE,  GET_CURRENCY,   SPEND_CURRENCY,      UPGRADE_LEVEL,
    OPEN_CHEST,  SHOP_BUY,     LEARN_TALENT,   COMPLETE_PVP_BATTLE, COMPLETE_PVE_BATTLE,
    WIN_MISSION, REACH_LEAGUE, CHANGE_NICKNAME};

/// What cannot be done again, so only quests may ask for it that come once, and count what was done before
/// them (server/game/answers/QuestAnswers.cpp).
constexpr QuestConditionEnum kDoneOnce[] = {LEARN_TALENT, REACH_LEAGUE};
/// What gets rarer until there is nothing left of it, so no quest may ask for it every day or week.
constexpr QuestConditionEnum kRunsOut = UPGRADE_LEVEL;

/// What battles themselves count (shared/battle/sides/MetaQuests.h), for the quests of the battle pass.
constexpr QuestConditionEnum kCountedInBattles[] = {TRAIN_UNIT,
                                                    SPEND_SCROLL,
                                                    DEAL_DAMAGE,
                                                    CAPTURE_FLAG,
                                                    SPECIFIC_DESTROY_SPECIFIC,
                                                    HERO_ABILITY,
                                                    GATHER_BATTLE_RESOURCE,
                                                    SPECIFIC_DESTROY_LAND_UNIT,
                                                    SPECIFIC_DESTROY_AIR_UNIT,
                                                    SPECIFIC_DESTROY_WORKER_UNIT,
                                                    DESTROY_LAND_UNIT,
                                                    DESTROY_AIR_UNIT,
                                                    DESTROY_WORKER_UNIT,
                                                    DESTROY_SPECIFIC_UNIT,
                                                    DESTROY_ECONOMY_BUILDING,
                                                    DESTROY_PRODUCTION_BUILDING,
                                                    DESTROY_ALTAR_BUILDING,
                                                    DESTROY_DEFENCE_BUILDING,
                                                    DESTROY_SPECIFIC_BUILDING,
                                                    TRAIN_LAND_UNIT,
                                                    TRAIN_AIR_UNIT,
                                                    TRAIN_SHIP_UNIT,
                                                    TRAIN_VEHICLE_SPEC_UNIT,
                                                    TRAIN_ECONOMY_BUILDING,
                                                    TRAIN_PRODUCTION_BUILDING,
                                                    TRAIN_ALTAR_BUILDING,
                                                    TRAIN_DEFENCE_BUILDING,
                                                    TRAIN_TURRET_BUILDING,
                                                    TRAIN_UNKNOWN_BUILDING,
                                                    TRAIN_BUILDING};

bool CanAdvance(const QuestBaseType& quest) {
    const RecordType& type = quest.recordType();
    return IsDeed(quest.ConditionType) ||
           (&type == &QuestType::Record && std::ranges::count(kCountedInBattles, quest.ConditionType) > 0) ||
           (&type == &MainScreenQuestType::Record && quest.ConditionType == EXECUTE_ON_REQUEST);
}

}  // namespace

bool IsDeed(QuestConditionEnum what) { return std::ranges::count(kDeeds, what) > 0; }

void CheckQuests(const Catalog& catalog) {
    for (const Ref<Entity>& entity : catalog.Entities()) {
        const auto* const quest = dynamic_cast<const QuestBaseType*>(entity.get());
        // The steps of a scale are reached with points.
        if (!quest || &quest->recordType() == &PrizeStepType::Record) continue;
        if (!CanAdvance(*quest))
            catalog.Fail(*quest, fmt::format("nothing can ever advance a {} by {}", quest->recordType().Name,
                                             quest->ConditionType));
        const bool comesAgain = &quest->recordType() == &QuestType::Record;
        if (comesAgain &&
            (quest->ConditionType == kRunsOut || std::ranges::count(kDoneOnce, quest->ConditionType) > 0))
            catalog.Fail(*quest,
                         fmt::format("nothing brings {} each time that it comes", quest->ConditionType));
    }
}

}  // namespace zarn::server
