#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

struct PublicAccount;

/// The modes in which a clan's battles are counted.
ENUM(ClanStatisticTypeEnum, PVP_1X1 = 0, PVP_2X2 = 1, PVP_3X3 = 2, ARENA = 3, TOURNAMENT = 4, CLAN_WARS = 5)

/// A clan's emblem: an icon on a flag, each in its colour.
struct ClanIcon : IObject {
    RECORD_CLASS(ClanIcon)
    int BackgroundId{};  // the flag's shape
    int BackgroundColorId{};
    int IconId{};
    int IconColorId{};
};

/// Names a clan wherever one is shown.
struct PublicClanInfo : IObject {
    RECORD_CLASS(PublicClanInfo)
    int Id{};
    Text Name;
    Ref<ClanIcon> Emblem;
};

/// A clan as the list of clans shows it.
struct PublicClanSettingsInfo : IObject {
    RECORD_CLASS(PublicClanSettingsInfo)
    Ref<zarn::PublicClanInfo> PublicClanInfo;
    Ref<PublicAccount> Leader;
    LocaleEngineEnum Language{};

    int ParticipantsAmount{};
    int MaxParticipantsNumber{};

    bool AvailableToJoin{};  // players may apply
    int MinJoinDivision{};   // the id of the lowest division from which they may
};

/// A clan's results in one mode.
struct PlateStatistics : IObject {
    RECORD_CLASS(PlateStatistics)
    ClanStatisticTypeEnum Type{};
    int AmountOfBattles{};
    int AmountOfVictories{};
};

/// A clan as its own screen shows it. Sent to the server, it holds changed settings and nothing else.
struct PublicClanDetailedInfo : IObject {
    RECORD_CLASS(PublicClanDetailedInfo)
    Ref<PublicClanSettingsInfo> PublicClanInfo;
    Text Description;
    Map<FactionEnum, List<Ref<PlateStatistics>>> ModeStatisticsByFaction;
    bool MaxCallsInClan{};  // takes no more applications for now
};

struct ClanParticipant : IObject {
    RECORD_CLASS(ClanParticipant)
    Ref<PublicAccount> Account;
    DateTime LastLogin;
};

}  // namespace zarn
