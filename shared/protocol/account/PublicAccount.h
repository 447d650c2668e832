#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn::inline battle {
struct ModeStatistic;
}

namespace zarn {

struct AccountAvatar;
struct Division;
struct League;
struct PublicClanInfo;

ENUM(PlayerOnlineTriggerEnum, PLAYER_ONLINE = 0, PLAYER_OFFLINE = 1)

/// Where a player stands in one faction.
struct AccountFactionInfo : IObject {
    RECORD_CLASS(AccountFactionInfo)
    int Rating{};
    Ref<zarn::League> League;
    Ref<zarn::Division> Division;
    Map<int, int> CompletedCampaignMissionsIdsByChapterIds;  // the latest chapter comes last

    AccountFactionInfo() = default;
    AccountFactionInfo(int rating, Ref<zarn::League> league, Ref<zarn::Division> division)
        : Rating(rating), League(std::move(league)), Division(std::move(division)) {}
};

/// What every player may see of an account.
struct PublicAccount : IObject {
    RECORD_CLASS(PublicAccount)
    int Id{};
    Text Name;
    int Level{};
    PlayerOnlineTriggerEnum PlayerTrigger = PlayerOnlineTriggerEnum::PLAYER_OFFLINE;
    Ref<AccountFactionInfo> AccountDarkFactionInfo = New<AccountFactionInfo>();
    Ref<AccountFactionInfo> AccountLightFactionInfo = New<AccountFactionInfo>();
    Map<FactionEnum, List<Ref<ModeStatistic>>> ModeStatisticsByFaction;
    Ref<zarn::AccountAvatar> AccountAvatar;
    bool Premium{};
    Ref<PublicClanInfo> Clan;

    PublicAccount() = default;
    explicit PublicAccount(int id) : Id(id) {}
};

}  // namespace zarn
