#pragma once
#include "shared/wire/records/Record.h"

// The parts of an account that tell of its quests, missions, daily rewards and offers.

namespace zarn {

struct AccountMainScreenQuest;
struct AccountPrizeScale;
struct AccountQuestGroup;
struct AccountUpgradeQuest;
struct DailyOffer;
struct MissionDescription;
struct Products;
struct TutorialChain;
enum class EntranceEnum : int;

struct AccountQuests : IObject {
    RECORD_CLASS(AccountQuests)
    Map<int, Ref<AccountQuestGroup>> QuestGroupsById;
    Map<int, Ref<AccountPrizeScale>> PrizeScaleById;
    Map<int, Ref<Products>> PrizeScaleRewards;
    Map<int, Ref<AccountMainScreenQuest>> AccountMainScreenQuestsById;
    Map<int, Ref<AccountUpgradeQuest>> AccountUpgradeQuestsById;
};

struct AccountMissions : IObject {
    RECORD_CLASS(AccountMissions)
    Map<Ref<MissionDescription>, int> PveMissionsResult;
    Map<int, int> PveMissionsPointsResult;
};

struct AccountTutorial : IObject {
    RECORD_CLASS(AccountTutorial)
    List<Ref<TutorialChain>> Chains;
};

/// Daily rewards for a new player, over 7 or 14 days.
struct AccountEntrance14 : IObject {
    RECORD_CLASS(AccountEntrance14)
    zarn::EntranceEnum EntranceEnum{};
    int ScaleId{};
    int Day{};  // from 0
    bool RewardTaken{};
    int LeagueNumber{};  // of the light faction
    int DarkLeagueNumber{};
};

/// Daily rewards that start over every 30 days. Sets of days are bits: bit n for day n.
struct AccountEntrance30 : IObject {
    RECORD_CLASS(AccountEntrance30)
    zarn::EntranceEnum EntranceEnum{};
    int ScaleId{};
    int Day{};
    DateTime Date;
    int LeagueNumber{};  // of the light faction
    int DarkLeagueNumber{};

    int ItemTaken{};
    int ItemBought{};  // missed days that the player paid for
    int BoxesTaken{};
    int PurchaseItemPrice{};  // of a missed day
};

struct AccountEntrance : IObject {
    RECORD_CLASS(AccountEntrance)
    Ref<zarn::AccountEntrance14> AccountEntrance14;
    Ref<zarn::AccountEntrance30> AccountEntrance30;
    DateTime UpdateDate;  // of the next one

    AccountEntrance() = default;
    AccountEntrance(Ref<zarn::AccountEntrance14> entrance14, Ref<zarn::AccountEntrance30> entrance30,
                    DateTime updateDate)
        : AccountEntrance14(std::move(entrance14)),
          AccountEntrance30(std::move(entrance30)),
          UpdateDate(updateDate) {}
};

struct AccountSales : IObject {
    RECORD_CLASS(AccountSales)
    List<Ref<DailyOffer>> Dailies{Present};
    DateTime DailyDt;  // when the next ones come
};

}  // namespace zarn
