#pragma once
#include <string>
#include <vector>

#include "platform/values/DateTime.h"
#include "shared/protocol/clans/Clan.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn::server {

class MemberReader;

struct Person {
    std::string Name;
    int Face = 0;  // the id of an AvatarElement; 0 for that of a new player
    int LightRating = 0, DarkRating = 0, Battles = 0, Victories = 0;

    void Members(MemberReader& read);
};

/// What content/Residents.json says of the accounts that no client has.
struct PlannedResidents {
    struct Clan {
        std::string Name, Description, Leader;
        int Others = 0;  // besides the leader
        Ref<ClanIcon> Emblem;
        int Rating = 0, Battles = 0;
        int MinJoinDivision = 1;
        LocaleEngineEnum Language = LocaleEngineEnum::English;
        bool IsClosed = false, TakesNobody = false;

        void Members(MemberReader& read);
    };
    struct FacesOfArmies {
        std::vector<int> Light, Dark;  // ids of AvatarElements

        void Members(MemberReader& read);
    };

    TimeSpan TimeToThink{}, FirstGuest{}, NextGuest{};
    std::vector<Person> People;
    FacesOfArmies Faces;
    std::vector<std::string> Names, Bynames;
    std::vector<Clan> Clans;

    void Members(MemberReader& read);
};

}  // namespace zarn::server
