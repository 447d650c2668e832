#pragma once
#include "server/content/Content.h"
#include "shared/battle/sides/QuestEnums.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
struct AccountPrizeScale;
struct PrizeScaleType;
struct Products;
}  // namespace zarn

namespace zarn::server {

class GameServer;

/// Something that a player has done, and that quests may ask for.
struct Deed {
    QuestConditionEnum What{};
    int About = 0;  // such as the id of the talent, the mission or the card; 0 for nothing in particular
    int Amount = 1;
    FactionEnum Faction{};  // with which it was done; NONE counts for both

    /// Whether the quest asks for it, whichever kind of quest it is.
    bool CountsFor(const auto& quest) const {
        return quest.ConditionType == What && (quest.ConditionParam == 0 || quest.ConditionParam == About) &&
               (quest.Faction == FactionEnum::NONE || Faction == FactionEnum::NONE ||
                quest.Faction == Faction);
    }
};

/// Brings the player's quests further. To be called by whatever answers the request, in its step.
void AdvanceQuests(GameServer& server, int accountId, const Deed& deed);
/// Only those of the battle pass.
void AdvancePassQuests(GameServer& server, int accountId, const Deed& deed);

/// A scale that begins with that date, and with none of its steps reached. The steps of the free track come
/// first, the easiest before the others.
Ref<AccountPrizeScale> BeginScale(const Content& rules, const PrizeScaleType& rule, DateTime start);
/// Gives the player new prizes for the arena where there are none, or their time is over. Of the points only
/// the new ones remain.
void RenewArenaPrizes(GameServer& server, int accountId, const PrizeScaleType& rule, int newPoints = 0);
/// How much of a currency is among them.
int AmountIn(const Products& products, int currency);

}  // namespace zarn::server
