#pragma once
#include "shared/protocol/account/PublicAccount.h"

namespace zarn {

struct AccountBalance;
struct AccountBuildings;
struct AccountEntrance;
struct AccountEquipment;
struct AccountHeroes;
struct AccountMissions;
struct AccountQuests;
struct AccountSales;
struct AccountScrolls;
struct AccountTalents;
struct AccountTutorial;
struct AccountUnits;
struct AvailableAvatars;
struct FeaturePackData;
enum class FeaturePackEffectEnum : int;

ENUM(AccountTesterEnum, PLAYER = 0, PLAYEROBT = 1, BOT = 2, QA = 3, GD = 4, STUB = 5, NOT_TESTER = 6,
     TESTER = 7, HACKER = 8)

ENUM(AccountRoleEnum, PLAYER = 0, PLAYER_OBT = 1, PLAYER_CBT = 2, STREAMER = 3, SUPPORT = 4, QA = 5, GD = 6,
     CORETESTER = 7, BOT = 8, BOT_UI = 9, GD_CBT = 10, BOT_CBT = 11, PLAYER_DATA = 12, QA_DATA = 13)

/// The player's own account: what others see of it, and what only the player does.
struct Account : PublicAccount {
    RECORD_CLASS(Account)

    // The army
    Ref<AccountUnits> Units;
    Ref<AccountBuildings> Buildings;
    Ref<AccountScrolls> Scrolls;
    Ref<AccountHeroes> Heroes;
    Ref<AccountEquipment> Equipment;
    Ref<zarn::AccountTalents> AccountTalents;

    // What is owned and offered
    Ref<AccountBalance> Balance;
    DateTime NextDate;  // when the daily limits of currencies start over
    int PriceNameChange{};
    Ref<AccountSales> Sales;
    Ref<zarn::AvailableAvatars> AvailableAvatars;
    Map<FeaturePackEffectEnum, Ref<FeaturePackData>> EnabledFeatures;

    // Progress
    Ref<AccountQuests> Quests;
    Ref<AccountMissions> Missions;
    Ref<zarn::AccountEntrance> AccountEntrance;
    Ref<zarn::AccountTutorial> AccountTutorial;
    Text TutorialData;

    AccountTesterEnum Tester{};
    AccountRoleEnum Role{};

    Account() = default;
    /// A new account, with empty parts.
    explicit Account(int id);

    std::string toShortString() const;
};

}  // namespace zarn
