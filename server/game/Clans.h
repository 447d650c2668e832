#pragma once
#include <nlohmann/json.hpp>

#include "server/content/Balance.h"
#include "server/game/GameServer.h"
#include "server/store/KeptRecords.h"
#include "shared/protocol/clans/Clan.h"
#include "shared/protocol/clans/ClanCalls.h"

namespace zarn::server {

struct Outcome;

/// What is kept of a clan. That an account belongs to it stands in the account, too.
struct KeptClan {
    static constexpr std::string_view kShelf = "clans";

    /// The leader and the numbers are filled in for whoever asks.
    Ref<PublicClanDetailedInfo> Info;
    std::vector<int> Members;       // the leader first
    std::map<int, DateTime> Calls;  // by the accounts that want to join; until when they are good
    DateTime Day;                   // on which it has excluded so many
    int Exclusions = 0;

    // What residents do

    bool TakesNobody = false;  // a resident leads it, who declines all calls
    DateTime NextGuest;        // when the next resident may want to join
    std::vector<int> PastGuests;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptClan, Info, Members, Calls, Day, Exclusions, TakesNobody,
                                                NextGuest, PastGuests)

/// A clan within a step, and everything that happens to it. Whoever is concerned hears of it.
class Clan {
 public:
    /// Throws ArgumentException where there is none.
    Clan(GameServer& server, int id);
    /// Takes the name, the settings and the rest as they are in the record.
    static Clan Found(GameServer& server, int leaderId, Ref<PublicClanDetailedInfo> info);
    /// The one that the account belongs to.
    static std::optional<Clan> Of(GameServer& server, int accountId);
    static std::optional<Clan> Find(GameServer& server, int id);
    /// The oldest first.
    static std::vector<Clan> All(GameServer& server);

    int Id() const { return m_id; }
    const KeptClan& Kept() const { return *m_server->Kept.Find<KeptClan>(m_id); }
    const PublicClanSettingsInfo& Settings() const { return *Kept().Info->PublicClanInfo; }
    const Text& Name() const { return Settings().PublicClanInfo->Name; }
    int Leader() const { return Kept().Members.front(); }
    bool IsFull() const;
    bool TakesCalls() const;
    /// Whether the account stands high enough.
    bool IsOpenTo(int accountId) const;

    // For clients, which may keep them, whatever happens to the clan.

    Ref<PublicClanInfo> Info() const;
    Ref<PublicClanSettingsInfo> SettingsInfo() const;
    Ref<PublicClanDetailedInfo> DetailedInfo() const;
    Ref<ClanParticipant> Participant(int accountId) const;

    void Rename(const Text& name);
    void SetEmblem(const ClanIcon& emblem);
    void SetSettings(const PublicClanDetailedInfo& settings);
    void Dismiss();

    /// Whoever joins a clan calls at no other any more.
    void Add(int accountId);
    /// Tells the others.
    void Remove(int accountId);
    /// Also tells the one who has to go. Says no when the clan has excluded enough for today.
    bool Exclude(int accountId);

    Ref<ClanCall> Call(int accountId);
    /// The call is withdrawn, or has become void.
    void DropCall(int accountId) const;
    /// The applicant hears of these two.
    void Approve(int accountId);
    void Decline(int accountId);
    void DropExpiredCalls() const;

    /// A member has fought against other players.
    void Count(const Outcome& outcome);

 private:
    bool IsFirstMemberIn(const Outcome& outcome) const;
    const Balance::ClanRules& Rules() const;
    KeptClan& Edit() const { return m_server->Kept.Edit<KeptClan>(m_id); }
    /// Accounts carry the name and the emblem of their clan.
    void MarkMembers() const;
    void TellCallCount() const;

    GameServer* m_server;
    int m_id;
};

/// Of both factions, with the number that it has for the light one.
int HighestDivision(const PublicAccount& account);
/// Until when the account may not call at clans, as it has left one.
DateTime ClansClosedUntil(GameServer& server, int accountId);
void CloseClansTo(GameServer& server, int accountId);

/// The clans of content/Residents.json. Those that are there already stay as they are.
void FoundResidentsClans(GameServer& server);
/// Residents answer calls to their clans after some seconds, and want to join those of players.
void ActInClansForResidents(GameServer& server);

}  // namespace zarn::server
