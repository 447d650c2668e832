#pragma once
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

struct Account;
struct AdsConfiguration;
struct BillingConfiguration;
struct ChatConfiguration;
struct ClanConfiguration;
struct CompetitionConfiguration;
struct DeviceQualityConfiguration;
struct GroupMatchingConfiguration;
struct HolmvikLocale;
struct InboxConfiguration;
struct LobbyConfiguration;
struct MetaConfiguration;

/// Up to which level equipment of a rarity can be upgraded, growing with the unit's level.
struct RarityConfig : IObject {
    RECORD_CLASS(RarityConfig)
    int MinEquipmentLevel{};  // for a unit of level 1
    int MaxEquipmentLevel{};  // for one of MaxUnitLevel
    int MaxUnitLevel{};

    RarityConfig() = default;
    RarityConfig(int minEquipmentLevel, int maxEquipmentLevel, int maxUnitLevel)
        : MinEquipmentLevel(minEquipmentLevel),
          MaxEquipmentLevel(maxEquipmentLevel),
          MaxUnitLevel(maxUnitLevel) {}
    RarityConfig(int maxEquipmentLevel, int maxUnitLevel)
        : MaxEquipmentLevel(maxEquipmentLevel), MaxUnitLevel(maxUnitLevel) {}
};

struct EquipmentConfiguration : IObject {
    RECORD_CLASS(EquipmentConfiguration)
    int CommonMaxLvl{};
    int RareMaxLvl{};
    int EpicMaxLvl{};  // of the rarity UNIQUE
    Map<RarityEnum, Ref<RarityConfig>> RarityConfigs;
};

ENUM(FriendRelationEnum, NONE = 0, FRIENDS = 1, OUTGOING_REQUESTS = 2, INCOMING_REQUESTS = 3, IGNORE = 4)

struct FriendsConfiguration : IObject {
    RECORD_CLASS(FriendsConfiguration)
    Map<FriendRelationEnum, Set<int>> RelationFriendLists;  // ids of accounts
    int FriendsListLimit{};
    int IgnoreListLimit{};
};

/// The player's account and all settings that the server has for the player.
struct UserConfiguration : IObject {
    RECORD_CLASS(UserConfiguration)
    Ref<zarn::Account> Account;
    Ref<HolmvikLocale> Locale;
    Ref<zarn::DeviceQualityConfiguration> DeviceQualityConfiguration;
    List<Text> PingHosts;

    Ref<zarn::MetaConfiguration> MetaConfiguration;
    Ref<zarn::EquipmentConfiguration> EquipmentConfiguration;
    Ref<zarn::BillingConfiguration> BillingConfiguration;
    Ref<zarn::AdsConfiguration> AdsConfiguration;

    Ref<zarn::FriendsConfiguration> FriendsConfiguration;
    Ref<zarn::InboxConfiguration> InboxConfiguration;
    Ref<zarn::ChatConfiguration> ChatConfiguration;
    Ref<zarn::ClanConfiguration> ClanConfiguration;

    Ref<zarn::LobbyConfiguration> LobbyConfiguration;
    Ref<zarn::GroupMatchingConfiguration> GroupMatchingConfiguration;
    Ref<CompetitionConfiguration> AccountCompetitions;
};

/// Asks for the configuration, once the rule tables are loaded.
struct OnlineProfileRequest : Message {
    RECORD_CLASS(OnlineProfileRequest)
    using Answer = struct OnlineProfileAnswer;
};

struct OnlineProfileAnswer : ConfirmationMessage {
    RECORD_CLASS(OnlineProfileAnswer)
    STATUSES(STATUS_ALREADY_ONLINE = 1, STATUS_COULD_NOT_BE_ONLINE = 2, STATUS_INITIALIZE_ERROR = 3)

    Ref<zarn::UserConfiguration> UserConfiguration;

    OnlineProfileAnswer() = default;
    explicit OnlineProfileAnswer(Ref<zarn::UserConfiguration> configuration)
        : UserConfiguration(std::move(configuration)) {}
};

}  // namespace zarn
