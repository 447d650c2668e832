#pragma once
#include "shared/wire/records/Record.h"

// The older form of the clan records. Messages still have a place for it, which this client leaves empty and
// does not look at; Clan.h has the records that count.

namespace zarn {

enum class FactionEnum : int;
struct PlateStatistics;
struct PublicAccount;

struct ClanEmblem : IObject {
    RECORD_CLASS(ClanEmblem)
    int BackgroundId{};
    int BackgroundColorId{};
    int IconId{};
    int IconColorId{};
};

struct PublicClan : IObject {
    RECORD_CLASS(PublicClan)
    int Id{};
    Text Name;
    Ref<ClanEmblem> Emblem;
    Ref<PublicAccount> Leader;
    Text Language;
    int ParticipantsAmount{};
    int MaxParticipantsNumber{};
    bool AvailableToJoin{};
    int MinJoinDivision{};
};

struct ExtendedPublicClan : PublicClan {
    RECORD_CLASS(ExtendedPublicClan)
    Text Description;
    Map<FactionEnum, List<Ref<PlateStatistics>>> ModeStatisticsByFaction;
};

}  // namespace zarn
