#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

// Settings that the server has for a player; they come with the user configuration.

namespace zarn {

enum class AdsType : int;
struct AdsInfo;
struct BattleType;
struct BillingButtonInfo;

struct ClanConfiguration : IObject {
    RECORD_CLASS(ClanConfiguration)
    int ClanCreateCost{};
    int ClanChangeNameCost{};
    int ClanCreateDivision{};  // the lowest that may
    int ClanJoinDivision{};
    int NameMinLen{};
    int NameMaxLen{};
    Text NameRegular;  // the regular expression of a name
    int DescriptionMaxLen{};
    int ClanCallCount{};
    int CurrentCallCount{};  // the calls that are left to the player
};

struct MetaConfiguration : IObject {
    RECORD_CLASS(MetaConfiguration)
    int NameMinLength{};
    int NameMaxLength{};
    Text NameRegular;  // the regular expression of a player's name
    List<Text> Sku;    // what the phone's store sells for the game
};

struct AdsConfiguration : IObject {
    RECORD_CLASS(AdsConfiguration)
    Map<AdsType, Ref<AdsInfo>> AdsInfoByType;
};

struct BillingConfiguration : IObject {
    RECORD_CLASS(BillingConfiguration)
    List<Ref<BillingButtonInfo>> BillingButtons;
};

/// What the player's device can cope with.
struct DeviceQualityConfiguration : IObject {
    RECORD_CLASS(DeviceQualityConfiguration)
    int QualityLevel{};
    int SoundLevel{};
    int GraphicsFormat{};
    int GraphicsSize{};
    int DeviceCpuLevel{};
    int DeviceMemoryLevel{};
    int PoolSize{};  // of a battle's objects
    int ZoomMin{};   // 0 for the game's own, like ZoomMax
    int ZoomMax{};
};

/// Times in which players can look for opponents, in minutes.
struct GroupMatchingIntervals : IObject {
    RECORD_CLASS(GroupMatchingIntervals)
    DateTime GroupMatchingStart;   // the first
    int GroupMatchingInterval{};   // from one to the next
    int GroupMatchingAvailable{};  // how long each is
    int GroupMatchingNotify{};     // how long before it players are told
};

struct GroupMatchingConfiguration : IObject {
    RECORD_CLASS(GroupMatchingConfiguration)
    Map<Ref<BattleType>, Ref<GroupMatchingIntervals>> GroupMatchingIntervalsMapByBattleType;
    Map<MissionPlayersConfigEnum, Ref<GroupMatchingIntervals>> GroupMatchingIntervalsMap;
    DateTime GroupMatchingStart;
    int GroupMatchingInterval{};
    int GroupMatchingAvailable{};

    GroupMatchingConfiguration() = default;
    explicit GroupMatchingConfiguration(Map<Ref<BattleType>, Ref<GroupMatchingIntervals>> byBattleType)
        : GroupMatchingIntervalsMapByBattleType(std::move(byBattleType)) {}
};

}  // namespace zarn
