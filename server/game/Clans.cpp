#include "server/game/Clans.h"

#include "server/battle/Outcome.h"
#include "server/game/Chat.h"
#include "server/game/GoesWithAccount.h"
#include "server/game/Letters.h"
#include "server/game/Rewards.h"
#include "server/game/account/Profile.h"
#include "shared/battle/state/results/BattleResults.h"
#include "shared/battle/state/results/SideStatistics.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/clans/ClanMessages.h"
#include "shared/protocol/missions/MissionDescription.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::server {
namespace {

/// The divisions of the dark faction have the numbers of the light ones plus this.
constexpr int kDarkDivisions = Division::START_DIVISION_DARK_ID - Division::START_DIVISION_LIGHT_ID;

struct KeptClanPause {
    static constexpr std::string_view kShelf = "clanPauses";
    DateTime Until;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptClanPause, Until)
const GoesWithAccount<KeptClanPause> kKeptClanPause;

void PromiseNews(GameServer& server, int accountId, int type, Ref<Message> content) {
    if (!server.Accounts.IsResident(accountId))
        Promise(server, accountId, {.Type = type, .Content = std::move(content)});
}

DateTime LastSeen(GameServer& server, int accountId) {
    if (server.IsOnline(accountId)) return server.Calendar.Now();
    // Who has lost his line may still come back to his session.
    const Player* const player = server.PlayerOf(accountId);
    return player ? server.Calendar.Now() - player->Silence()
                  : server.Kept.Find<KeptAccount>(accountId)->LastSeen;
}

/// In which of a clan's results a battle counts.
std::optional<ClanStatisticTypeEnum> ResultsFor(const MissionDescription& mission) {
    using enum MissionPlayersConfigEnum;
    using enum ClanStatisticTypeEnum;
    if (mission.MissionType == MissionTypeEnum::SINGLE_PLAYER) return {};
    if (mission.MultiplayerMissionType == MultiplayerMissionTypeEnum::ADVENTURE) return ARENA;
    if (mission.MultiplayerMissionType != MultiplayerMissionTypeEnum::PVP) return {};
    switch (mission.PlayersConfig) {
        case C1x1:
            return PVP_1X1;
        case C2x2:
            return PVP_2X2;
        case C3x3:
            return PVP_3X3;
        default:
            return {};
    }
}

/// Clients expect the same modes in both factions.
PlateStatistics& ResultsOf(PublicClanDetailedInfo& info, FactionEnum faction, ClanStatisticTypeEnum mode) {
    for (auto&& [side, results] : info.ModeStatisticsByFaction) {
        if (std::ranges::any_of(results, [=](const auto& result) { return result->Type == mode; })) continue;
        const auto first = New<PlateStatistics>();
        first->Type = mode;
        results.Add(first);
    }
    for (const Ref<PlateStatistics>& result : info.ModeStatisticsByFaction[faction]) {
        if (result->Type == mode) return *result;
    }
    throw ArgumentException("Clans have no results of that faction");
}

}  // namespace

int HighestDivision(const PublicAccount& account) {
    return std::max(account.AccountLightFactionInfo->Division->Id,
                    account.AccountDarkFactionInfo->Division->Id - kDarkDivisions);
}

DateTime ClansClosedUntil(GameServer& server, int accountId) {
    const auto* const pause = server.Kept.Find<KeptClanPause>(accountId);
    if (!pause) return {};
    // Who has left while the date was ahead would have to wait until then.
    const bool isPlausible =
        pause->Until - server.Calendar.Now() <= server.Rules.Balance().Clans.PauseAfterLeaving;
    return isPlausible ? pause->Until : DateTime();
}

void CloseClansTo(GameServer& server, int accountId) {
    server.Kept.Edit<KeptClanPause>(accountId).Until =
        server.Calendar.Now() + server.Rules.Balance().Clans.PauseAfterLeaving;
}

Clan::Clan(GameServer& server, int id) : m_server(&server), m_id(id) {
    if (!server.Kept.Find<KeptClan>(id)) throw ArgumentException(fmt::format("There is no clan {}", id));
}

std::optional<Clan> Clan::Find(GameServer& server, int id) {
    if (!server.Kept.Find<KeptClan>(id)) return {};
    return Clan(server, id);
}

std::optional<Clan> Clan::Of(GameServer& server, int accountId) {
    const Ref<PublicClanInfo>& clan = server.Accounts.Get(accountId).Clan;
    return clan ? Find(server, clan->Id) : std::nullopt;
}

std::vector<Clan> Clan::All(GameServer& server) {
    std::vector<Clan> clans;
    for (const int id : server.Kept.All<KeptClan>()) clans.push_back(Clan(server, id));
    return clans;
}

Clan Clan::Found(GameServer& server, int leaderId, Ref<PublicClanDetailedInfo> info) {
    const int id = server.Kept.NextNumber<KeptClan>();
    info->PublicClanInfo->PublicClanInfo->Id = id;
    for (const FactionEnum faction : {FactionEnum::LIGHT, FactionEnum::DARK}) {
        if (!info->ModeStatisticsByFaction.Contains(faction))
            info->ModeStatisticsByFaction.Add(faction, List<Ref<PlateStatistics>>(Present));
    }
    server.Kept.Edit<KeptClan>(id).Info = std::move(info);
    Clan clan(server, id);
    clan.Add(leaderId);
    return clan;
}

bool Clan::IsFull() const { return std::ssize(Kept().Members) >= Rules().MostMembers; }

bool Clan::TakesCalls() const { return std::ssize(Kept().Calls) < Rules().MostCalls; }

bool Clan::IsOpenTo(int accountId) const {
    return HighestDivision(m_server->Accounts.Get(accountId)) >= Settings().MinJoinDivision;
}

Ref<PublicClanInfo> Clan::Info() const { return DeepCopy(Settings().PublicClanInfo); }

Ref<PublicClanSettingsInfo> Clan::SettingsInfo() const { return DetailedInfo()->PublicClanInfo; }

Ref<PublicClanDetailedInfo> Clan::DetailedInfo() const {
    const Ref<PublicClanDetailedInfo> info = DeepCopy(Kept().Info);
    info->MaxCallsInClan = !TakesCalls();
    info->PublicClanInfo->Leader = PublicAccountOf(*m_server, Leader());
    info->PublicClanInfo->ParticipantsAmount = static_cast<int>(Kept().Members.size());
    info->PublicClanInfo->MaxParticipantsNumber = Rules().MostMembers;
    return info;
}

Ref<ClanParticipant> Clan::Participant(int accountId) const {
    const auto member = New<ClanParticipant>();
    member->Account = PublicAccountOf(*m_server, accountId);
    member->LastLogin = LastSeen(*m_server, accountId);
    return member;
}

const Balance::ClanRules& Clan::Rules() const { return m_server->Rules.Balance().Clans; }

void Clan::MarkMembers() const {
    for (const int id : Kept().Members) m_server->Accounts.Edit(id).Clan = Info();
}

void Clan::Rename(const Text& name) {
    Edit().Info->PublicClanInfo->PublicClanInfo->Name = name;
    MarkMembers();
}

void Clan::SetEmblem(const ClanIcon& emblem) {
    Edit().Info->PublicClanInfo->PublicClanInfo->Emblem = New<ClanIcon>(emblem);
    MarkMembers();
}

void Clan::SetSettings(const PublicClanDetailedInfo& settings) {
    PublicClanDetailedInfo& info = *Edit().Info;
    info.Description = settings.Description;
    info.PublicClanInfo->MinJoinDivision = settings.PublicClanInfo->MinJoinDivision;
    info.PublicClanInfo->Language = settings.PublicClanInfo->Language;
    info.PublicClanInfo->AvailableToJoin = settings.PublicClanInfo->AvailableToJoin;
}

void Clan::Dismiss() {
    for (const auto& [caller, until] : std::map(Kept().Calls)) {
        DropCall(caller);
        if (!m_server->Accounts.IsResident(caller))
            SendNews(*m_server, caller, NewsKind::DisbandedClan, Name());
    }
    for (const int id : Kept().Members) m_server->Accounts.Edit(id).Clan = nullptr;
    m_server->Kept.Remove<KeptClan>(m_id);
}

void Clan::Add(int accountId) {
    for (const Clan& clan : All(*m_server)) clan.DropCall(accountId);
    Edit().Members.push_back(accountId);
    m_server->Accounts.Edit(accountId).Clan = Info();
    // Nobody has missed what was written before he came.
    OpenRoom::Find(*m_server, accountId, ChatTypeEnum::Clan, 0)->MarkAsRead();
}

void Clan::Remove(int accountId) {
    std::erase(Edit().Members, accountId);
    m_server->Accounts.Edit(accountId).Clan = nullptr;
    const auto news = New<ClanLeaveNotification>();
    news->Account = PublicAccountOf(*m_server, accountId);
    for (const int id : Kept().Members) {
        // A new main scene asks for the members anew.
        if (Player* const player = m_server->PlayerOf(id)) player->TellIfThere(news);
    }
}

bool Clan::Exclude(int accountId) {
    KeptClan& kept = Edit();
    const DateTime today = m_server->Calendar.Today();
    if (std::exchange(kept.Day, today) != today) kept.Exclusions = 0;
    if (kept.Exclusions >= Rules().ExclusionsADay) return false;
    ++kept.Exclusions;
    Remove(accountId);
    PromiseNews(*m_server, accountId, ReactiveRewardTypes::CLAN_EXCLUDED,
                New<ClanExcludeNotification>(Info()));
    return true;
}

Ref<ClanCall> Clan::Call(int accountId) {
    const auto call = New<ClanCall>();
    call->ClanId = m_id;
    call->ExpiredAt = Edit().Calls[accountId] = m_server->Calendar.Now() + Rules().LifeOfCall;
    TellCallCount();
    return call;
}

void Clan::DropCall(int accountId) const {
    if (!Kept().Calls.contains(accountId)) return;
    Edit().Calls.erase(accountId);
    TellCallCount();
}

void Clan::DropExpiredCalls() const {
    for (const auto& [caller, until] : std::map(Kept().Calls)) {
        if (until <= m_server->Calendar.Now()) DropCall(caller);
    }
}

void Clan::Approve(int accountId) {
    Add(accountId);
    const auto news = New<ClanCallConfirmationNotification>();
    news->PublicClan = Info();
    PromiseNews(*m_server, accountId, ReactiveRewardTypes::CLAN_CALL_NOTIFICATION, news);
}

void Clan::Decline(int accountId) {
    DropCall(accountId);
    const auto news = New<ClanCallRejectionNotification>();
    news->Clan = Info();
    PromiseNews(*m_server, accountId, ReactiveRewardTypes::CLAN_CALL_REJECT, news);
}

void Clan::TellCallCount() const {
    const auto news = New<ClanCallCountNotification>();
    news->ClanCallCount = static_cast<int>(Kept().Calls.size());
    m_server->Tell(Leader(), news);
}

/// So that a battle of several members counts once.
bool Clan::IsFirstMemberIn(const Outcome& outcome) const {
    const auto isMember = [this](const Ref<BattleSideStatistics>& line) {
        return std::ranges::count(Kept().Members, line->AccountId) > 0 &&
               !m_server->Accounts.IsResident(line->AccountId);
    };
    const auto& lines = outcome.Result->BaseResult->SideStatistics;
    const auto first = std::ranges::find_if(lines, isMember);
    return first != lines.end() && (*first)->AccountId == outcome.AccountId;
}

void Clan::Count(const Outcome& outcome) {
    const std::optional<ClanStatisticTypeEnum> mode = ResultsFor(*outcome.Mission);
    if (!mode || !IsFirstMemberIn(outcome)) return;
    PlateStatistics& results = ResultsOf(*Edit().Info, outcome.Faction, *mode);
    ++results.AmountOfBattles;
    results.AmountOfVictories += outcome.HasWon;
}

}  // namespace zarn::server
