#include "server/content/reading/ContentFiles.h"
#include "server/game/Clans.h"
#include "server/game/Residents.h"

namespace zarn::server {
namespace {

using std::chrono::minutes;
using std::chrono::seconds;

/// Residents take that long to answer a call.
constexpr TimeSpan kThink = seconds(4);
/// After that time the first of them wants to join a player's clan, and then one at a time.
constexpr TimeSpan kFirstGuest = seconds(20), kNextGuest = minutes(10);

/// Of a clan in the content.
Ref<PublicClanDetailedInfo> InfoOf(const nlohmann::json& written) {
    const auto info = New<PublicClanDetailedInfo>();
    info->Description = written.value("Description", "");
    info->PublicClanInfo = New<PublicClanSettingsInfo>();
    info->PublicClanInfo->Language =
        EnumFromName<LocaleEngineEnum>(written.value("Language", "English")).value();
    info->PublicClanInfo->AvailableToJoin = !written.value("IsClosed", false);
    info->PublicClanInfo->MinJoinDivision = written.value("MinJoinDivision", 1);
    info->PublicClanInfo->PublicClanInfo = New<PublicClanInfo>();
    info->PublicClanInfo->PublicClanInfo->Name = written.value("Name", "");
    const Ref<ClanIcon>& emblem = info->PublicClanInfo->PublicClanInfo->Emblem = New<ClanIcon>();
    std::tie(emblem->BackgroundId, emblem->BackgroundColorId, emblem->IconId, emblem->IconColorId) =
        written.at("Emblem").get<std::tuple<int, int, int, int>>();
    return info;
}

/// Shares the battles among the modes, more of them for those who are few.
void AddResults(PublicClanDetailedInfo& info, int battles) {
    using enum ClanStatisticTypeEnum;
    if (battles == 0) return;
    for (const auto& [faction, victories] : {std::pair(FactionEnum::LIGHT, 54), {FactionEnum::DARK, 47}}) {
        List<Ref<PlateStatistics>> results{Present};
        for (const auto& [mode, share] : {std::pair(PVP_1X1, 27), {PVP_2X2, 13}, {PVP_3X3, 4}, {ARENA, 6}}) {
            const Ref<PlateStatistics>& result = results.Add(New<PlateStatistics>());
            result->Type = mode;
            result->AmountOfBattles = battles * share / 100;
            result->AmountOfVictories = result->AmountOfBattles * victories / 100;
        }
        info.ModeStatisticsByFaction.Set(faction, std::move(results));
    }
}

/// The member with that number in a clan of so many points.
Person Member(std::string name, int rating, int number) {
    const int own = rating * (100 - 7 * (number % 9)) / 100;
    const bool isLight = number % 3 > 0;
    const int battles = 4 + own / 3 + number;
    return {.Name = std::move(name),
            .Face = isLight ? "Marshal" : "Warchief",
            .LightRating = isLight ? own : own / 2,
            .DarkRating = isLight ? own / 2 : own,
            .Battles = battles,
            .Victories = battles * 11 / 20};
}

bool WantsIn(GameServer& server, const Clan& clan, int resident) {
    return !Clan::Of(server, resident) && clan.IsOpenTo(resident) &&
           !std::ranges::count(clan.Kept().PastGuests, resident) && !clan.Kept().Calls.contains(resident);
}

void SendGuest(GameServer& server, Clan& clan) {
    const DateTime now = server.Calendar.Now();
    const DateTime next = clan.Kept().NextGuest;
    if (now < next || !clan.Settings().AvailableToJoin || clan.IsFull() || !clan.TakesCalls()) return;
    KeptClan& kept = server.Kept.Edit<KeptClan>(clan.Id());
    kept.NextGuest = now + (next == DateTime() ? kFirstGuest : kNextGuest);
    if (next == DateTime()) return;
    for (const int resident : Residents(server)) {
        if (!WantsIn(server, clan, resident)) continue;
        kept.PastGuests.push_back(resident);
        clan.Call(resident);
        return;
    }
}

void AnswerCalls(GameServer& server, Clan& clan) {
    for (const auto& [caller, until] : std::map(clan.Kept().Calls)) {
        if (server.Calendar.Now() < until - Clan::kLifeOfCall + kThink) continue;
        clan.Kept().TakesNobody || clan.IsFull() ? clan.Decline(caller) : clan.Approve(caller);
    }
}

}  // namespace

void FoundResidentsClans(GameServer& server) {
    const nlohmann::json content = ReadContentFile(server.Rules.Folder() + "/Clans.json");
    const auto names = content.at("Names").get<std::vector<std::string>>();
    const auto bynames = content.at("Bynames").get<std::vector<std::string>>();
    std::set<std::string> there;
    for (const Clan& clan : Clan::All(server)) there.insert(clan.Name().Str());
    std::size_t others = 0;
    for (const nlohmann::json& written : content.at("Clans")) {
        const std::size_t first = std::exchange(others, others + written.value("Others", 0));
        if (there.contains(written.at("Name"))) continue;
        const std::string leaderName = written.at("Leader");
        const int rating = written.value("Rating", 0);
        int leader = ResidentNamed(server, leaderName);
        if (!leader) leader = MoveIn(server, Member(leaderName, rating, 1));
        const Ref<PublicClanDetailedInfo> info = InfoOf(written);
        AddResults(*info, written.value("Battles", 0));
        Clan clan = Clan::Found(server, leader, info);
        server.Kept.Edit<KeptClan>(clan.Id()).TakesNobody = written.value("TakesNobody", false);
        for (std::size_t i = first; i < others; ++i) {
            const std::string name = names[i % names.size()] + bynames.at(i / names.size());
            clan.Add(MoveIn(server, Member(name, rating, static_cast<int>(i))));
        }
    }
}

void ActInClansForResidents(GameServer& server) {
    for (Clan& clan : Clan::All(server)) {
        clan.DropExpiredCalls();
        server.Accounts.IsResident(clan.Leader()) ? AnswerCalls(server, clan) : SendGuest(server, clan);
    }
}

}  // namespace zarn::server
