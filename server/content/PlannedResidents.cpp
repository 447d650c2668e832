#include "server/content/PlannedResidents.h"

#include "server/content/reading/MemberReader.h"

namespace zarn::server {

void Person::Members(MemberReader& read) {
    read("Name", Name);
    read("Face", Face, "AvatarElement");
    read("LightRating", LightRating);
    read("DarkRating", DarkRating);
    read("Battles", Battles);
    read("Victories", Victories);
}

void PlannedResidents::Clan::Members(MemberReader& read) {
    read("Name", Name);
    read("Description", Description);
    read("Leader", Leader);
    read("Emblem", Emblem);
    read.Optional("Others", Others);
    read.Optional("Rating", Rating);
    read.Optional("Battles", Battles);
    read.Optional("MinJoinDivision", MinJoinDivision, "Division");
    read.Optional("Language", Language);
    read.Optional("IsClosed", IsClosed);
    read.Optional("TakesNobody", TakesNobody);
    read.Require(MinJoinDivision > 0, "'MinJoinDivision' is missing");
}

void PlannedResidents::FacesOfArmies::Members(MemberReader& read) {
    read("Light", Light, "AvatarElement");
    read("Dark", Dark, "AvatarElement");
    read.Require(!Light.empty() && !Dark.empty(), "each army needs a face");
}

void PlannedResidents::Members(MemberReader& read) {
    read("TimeToThink", TimeToThink);
    read("FirstGuest", FirstGuest);
    read("NextGuest", NextGuest);
    read("People", People);
    read("Faces", Faces);
    read("Names", Names);
    read("Bynames", Bynames);
    read("Clans", Clans);
    std::size_t others = 0;
    for (const Clan& clan : Clans) others += clan.Others;
    read.Require(others <= Names.size() * Bynames.size(),
                 "there are not enough Names and Bynames for all clans");
}

}  // namespace zarn::server
