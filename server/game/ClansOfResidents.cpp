#include "server/game/Clans.h"
#include "server/game/Ladder.h"
#include "server/game/Residents.h"

namespace zarn::server {
namespace {

Ref<PublicClanDetailedInfo> InfoOf(const PlannedResidents::Clan& plan) {
    const auto info = New<PublicClanDetailedInfo>();
    info->Description = plan.Description;
    info->PublicClanInfo = New<PublicClanSettingsInfo>();
    info->PublicClanInfo->Language = plan.Language;
    info->PublicClanInfo->AvailableToJoin = !plan.IsClosed;
    info->PublicClanInfo->MinJoinDivision = plan.MinJoinDivision;
    info->PublicClanInfo->PublicClanInfo = New<PublicClanInfo>();
    info->PublicClanInfo->PublicClanInfo->Name = plan.Name;
    info->PublicClanInfo->PublicClanInfo->Emblem = New<ClanIcon>(*plan.Emblem);
    return info;
}

/// Of a hundred battles of a clan: as the army that its leader prefers, and as the other.
struct Share {
    ClanStatisticTypeEnum Mode;
    int Own, Other;
};
constexpr Share kShares[] = {{ClanStatisticTypeEnum::PVP_1X1, 31, 22},
                             {ClanStatisticTypeEnum::PVP_2X2, 14, 11},
                             {ClanStatisticTypeEnum::PVP_3X3, 5, 3},
                             {ClanStatisticTypeEnum::ARENA, 8, 6}};

void AddResults(PublicClanDetailedInfo& info, int battles, const Account& leader) {
    using enum FactionEnum;
    if (battles == 0) return;
    const FactionEnum preferred =
        StandingOf(leader, LIGHT).Rating < StandingOf(leader, DARK).Rating ? DARK : LIGHT;
    for (const FactionEnum faction : {LIGHT, DARK}) {
        const bool isOwn = faction == preferred;
        List<Ref<PlateStatistics>> results{Present};
        for (const Share& share : kShares) {
            const Ref<PlateStatistics>& result = results.Add(New<PlateStatistics>());
            result->Type = share.Mode;
            result->AmountOfBattles = battles * (isOwn ? share.Own : share.Other) / 100;
            result->AmountOfVictories = result->AmountOfBattles * (isOwn ? 54 : 47) / 100;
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
    const PlannedResidents& residents = server.Rules.Residents();
    const DateTime now = server.Calendar.Now();
    const DateTime next = clan.Kept().NextGuest;
    // One that was planned while the date was ahead would keep all others away until then.
    const bool isPlausible = next - now <= std::max(residents.FirstGuest, residents.NextGuest);
    if ((now < next && isPlausible) || !clan.Settings().AvailableToJoin || clan.IsFull() ||
        !clan.TakesCalls())
        return;
    KeptClan& kept = server.Kept.Edit<KeptClan>(clan.Id());
    kept.NextGuest = now + (next == DateTime() ? residents.FirstGuest : residents.NextGuest);
    if (next == DateTime()) return;
    for (const int resident : Residents(server)) {
        if (!WantsIn(server, clan, resident)) continue;
        kept.PastGuests.push_back(resident);
        clan.Call(resident);
        return;
    }
}

void AnswerCalls(GameServer& server, Clan& clan) {
    const TimeSpan life = server.Rules.Balance().Clans.LifeOfCall;
    for (const auto& [caller, until] : std::map(clan.Kept().Calls)) {
        if (server.Calendar.Now() < until - life + server.Rules.Residents().TimeToThink) continue;
        clan.Kept().TakesNobody || clan.IsFull() ? clan.Decline(caller) : clan.Approve(caller);
    }
}

}  // namespace

void FoundResidentsClans(GameServer& server) {
    const PlannedResidents& residents = server.Rules.Residents();
    std::set<std::string> there;
    for (const Clan& clan : Clan::All(server)) there.insert(clan.Name().Str());
    std::size_t others = 0, newcomers = 0;
    for (const PlannedResidents::Clan& plan : residents.Clans) {
        const std::size_t first = std::exchange(others, others + plan.Others);
        int leader = ResidentNamed(server, plan.Leader);
        if (there.contains(plan.Name) || (leader && Clan::Of(server, leader))) continue;  // or was renamed
        const auto moveIn = [&](const std::string& name, std::size_t number) {
            Person member = Member(name, plan.Rating, static_cast<int>(number));
            const std::vector<int>& faces =
                member.LightRating >= member.DarkRating ? residents.Faces.Light : residents.Faces.Dark;
            member.Face = faces[newcomers++ % faces.size()];
            return MoveIn(server, member);
        };
        if (!leader) leader = moveIn(plan.Leader, 1);
        const Ref<PublicClanDetailedInfo> info = InfoOf(plan);
        AddResults(*info, plan.Battles, server.Accounts.Get(leader));
        Clan clan = Clan::Found(server, leader, info);
        server.Kept.Edit<KeptClan>(clan.Id()).TakesNobody = plan.TakesNobody;
        for (std::size_t i = first; i < others; ++i) {
            // Neighbours have different bynames, and each name has each byname once.
            const std::size_t count = residents.Names.size();
            const std::string& byname = residents.Bynames[(i + i / count) % residents.Bynames.size()];
            clan.Add(moveIn(residents.Names[i % count] + byname, i));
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
