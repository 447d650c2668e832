#pragma once
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

struct AccountTalents;

/// A lasting bonus. Each cell of the tree that names it raises it by one level.
struct TalentType : Entity {
    RECORD_CLASS(TalentType)
    /// Talents that the game's rules ask for by their ids.
    CONSTANTS(CHALLENGES_BP_BONUSES = 28, QUEST_REWARD = 29, BP_BONUSES_LIMIT = 30,
              LOWER_COST_GOLD_FOR_BUILDINGS = 31, LOWER_COST_GOLD_FOR_UNITS = 32,
              LOWER_COST_GOLD_FOR_EQUIPMENT = 33, LOWER_COST_GOLD_FOR_HEROES = 34,
              LOWER_COST_GOLD_FOR_SCROLLS = 35, SLOT_WITH_CRYSTALS_FOR_CHEST = 36, MORE_GOLD_IN_CHEST = 37,
              MORE_GOLD_PER_BATTLE = 38)

    int Name{};  // id of a text, like Description
    int Description{};
    RarityEnum Rarity{};
    int RealEffectValue{};    // of each level
    int VisualEffectValue{};  // the same, as players see it
};

/// A part of the tree that opens with a division.
struct Milestone : Entity {
    RECORD_CLASS(Milestone)
    int DivisionNumber{};
};

/// A cell of the tree.
struct MilestoneElement : Entity {
    RECORD_CLASS(MilestoneElement)
    int MilestoneId{};
    int Row{};
    int Column{};
    int TalentTypeId{};
    Map<Ref<Entity>, int> CostMap;  // amounts of currencies
    Array<int> Contrib;             // one of these cells must be researched before; any time when empty
};

struct SetAccountTalents : OutgoingMessage {
    RECORD_CLASS(SetAccountTalents)
    Ref<zarn::AccountTalents> AccountTalents;
};

/// Researches a cell.
struct TalentUpgradeRequest : Message {
    RECORD_CLASS(TalentUpgradeRequest)
    using Answer = struct TalentUpgradeAnswer;
    int MilestoneElementId{};
};

struct TalentUpgradeAnswer : ConfirmationMessage {
    RECORD_CLASS(TalentUpgradeAnswer)
};

}  // namespace zarn
