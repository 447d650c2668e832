#include "server/battle/BattleServer.h"

#include <random>

#include "core/tasks/SafeInvoke.h"
#include "server/Secrets.h"
#include "server/battle/LockstepBattle.h"
#include "server/battle/MissionBattle.h"
#include "server/content/missions/Mission.h"
#include "shared/battle/setup/Groups.h"
#include "shared/battle/state/sides/BattleSide.h"
#include "shared/protocol/battle/BattleSessionMessages.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/missions/MapDescription.h"
#include "shared/protocol/session/HostAddress.h"

namespace zarn::server {
namespace {

using Phase = HostedBattle::Phase;

constexpr int kSeeds = 1'000'000;
constexpr Milliseconds kWayBack(15'000);
/// Of a phone whose player finds the battle on its screen when he wakes it.
constexpr Milliseconds kLongestSleep = std::chrono::hours(24);

/// The entrant of each side; null for those that are left.
std::vector<const Entrant*> AssignSides(std::size_t count, const std::vector<Entrant>& entrants) {
    std::vector<const Entrant*> bySide(count);
    const auto place = [&](std::size_t side, const Entrant& entrant) {
        if (side >= count || bySide[side])
            throw ArgumentException(fmt::format("There is no free side {} for an entrant", side + 1));
        bySide[side] = &entrant;
    };
    for (const Entrant& entrant : entrants) {
        if (entrant.SideId > 0) place(entrant.SideId - 1, entrant);
    }
    for (const Entrant& entrant : entrants) {
        if (entrant.SideId == 0 && !entrant.OnlyWatches)
            place(std::ranges::find(bySide, nullptr) - bySide.begin(), entrant);
    }
    return bySide;
}

/// Who is to begin where the mission has a bot changes places with it. The alliances stay where they are.
void MakeRoom(std::vector<SideSetup>& sides, const std::vector<Entrant>& entrants) {
    const auto isFree = [&](const SideSetup& side) {
        return side.PlayerType == PlayerTypeEnum::ALIVE &&
               std::ranges::count(entrants, &side - sides.data() + 1, &Entrant::SideId) == 0;
    };
    for (const Entrant& entrant : entrants) {
        if (entrant.IsBot || entrant.SideId < 1 || entrant.SideId > std::ssize(sides)) continue;
        SideSetup& wanted = sides[entrant.SideId - 1];
        if (wanted.PlayerType != PlayerTypeEnum::BOT_HIDDEN) continue;
        if (const auto free = std::ranges::find_if(sides, isFree); free != sides.end()) {
            std::swap(*free, wanted);
            std::swap(free->Alliance, wanted.Alliance);
        }
    }
}

/// The file of a mission names what it lends at one side only, but all who play get the same.
void LendToAll(std::vector<SideSetup>& sides, const std::vector<const Entrant*>& bySide) {
    const auto lent = std::ranges::find(sides, PlayerTypeEnum::ALIVE, &SideSetup::PlayerType);
    if (lent == sides.end()) return;
    const Map<int, int> scrolls = lent->Scrolls, boosts = lent->Boosts;
    for (std::size_t i = 0; i < sides.size(); ++i) {
        if (!bySide[i] || bySide[i]->IsBot) continue;
        sides[i].Scrolls = scrolls;
        sides[i].Boosts = boosts;
    }
}

void TakeSide(SideSetup& side, const Entrant& entrant) {
    side.PlayerType = entrant.IsBot ? PlayerTypeEnum::BOT_HIDDEN : PlayerTypeEnum::ALIVE;
    side.AccountId = entrant.Account->Id;
    side.Loadout = entrant.Loadout;
    side.Version = entrant.Version;
    if (entrant.Faction != FactionEnum::NONE) side.Faction = entrant.Faction;
    if (entrant.Alliance > 0) side.Alliance = entrant.Alliance;
}

/// They share a side, which has the oldest of their versions.
int VersionOfWatchers(const std::vector<Entrant>& entrants) {
    int oldest = Battle::VERSION_CURR;
    for (const Entrant& entrant : entrants) {
        if (entrant.OnlyWatches && entrant.Version > 0) oldest = std::min(oldest, entrant.Version);
    }
    return oldest;
}

/// What a call and a proposal have in common.
template <class Call>
Ref<Call> Invitation(const HostedBattle& battle, const Seat& seat, int port) {
    const Ref<Call> call = New<Call>();
    call->HostAddresses = {New<HostAddress>(kLoopback, port)};
    call->Description = New<BattleMissionDescription>(battle.Id, battle.Mission);
    call->PlayerSessionId = seat.Pass;
    return call;
}

template <class Answer>
void Refuse(Connection& connection, int status) {
    Answer answer;
    answer.Status = status;
    connection.Send(answer);
}

}  // namespace

const HostedBattle& BattleServer::Host(const Ref<MissionDescription>& description,
                                       const std::vector<Entrant>& entrants, bool isTraining) {
    for (const Entrant& entrant : entrants) GiveUp(entrant.Account->Id);
    Mission mission(description->Gai.Str(), m_content);
    HostedBattle::Setup setup{.Mission = description, .Web = m_web, .TickLength = m_tickLength};
    MakeRoom(mission.Sides, entrants);
    const std::vector<const Entrant*> bySide = AssignSides(mission.Sides.size(), entrants);
    LendToAll(mission.Sides, bySide);
    for (int id = 1; SideSetup & side : mission.Sides) {
        if (const Entrant* const entrant = bySide[id - 1]) {
            TakeSide(side, *entrant);
            setup.Players[id] = entrant->Account;
            if (!entrant->IsBot) setup.Seats.push_back({entrant->Account, id, RandomName(), side.Scrolls});
        } else if (side.PlayerType == PlayerTypeEnum::ALIVE) {
            side.PlayerType = PlayerTypeEnum::BOT_HIDDEN;
        }
        ++id;
    }
    setup.Start = mission.Build(static_cast<int>(std::random_device()() % kSeeds));
    setup.Start->Id = RandomName();
    int league = 0;
    for (const Entrant& entrant : entrants) {
        league = std::max(league, entrant.League);
        if (entrant.OnlyWatches) setup.Seats.push_back({entrant.Account, 0, RandomName()});
    }
    if (league > 0) setup.Start->League = league;
    if (std::ranges::any_of(entrants, &Entrant::OnlyWatches)) {
        AddSpectatorSideTo(*setup.Start);
        setup.Start->SideSpectator->Version = VersionOfWatchers(entrants);
    }
    setup.OnPartEnded = [this, isTraining](const HostedBattle& battle, const Seat& seat) {
        Outcome outcome = OutcomeOf(battle, seat, m_content);
        outcome.IsTraining = isTraining;
        OnOutcome(outcome);
    };
    setup.OnCalledOff = [this, isTraining](const HostedBattle& battle, const Seat& seat, bool hasCome) {
        if (!isTraining && OnCalledOff) OnCalledOff(battle, seat, hasCome);
    };
    if (description->MissionType == MissionTypeEnum::MULTI_PLAYER) {
        return *m_battles.emplace_back(std::make_unique<LockstepBattle>(std::move(setup)));
    }
    return *m_battles.emplace_back(std::make_unique<MissionBattle>(std::move(setup)));
}

Ref<Message> BattleServer::CallTo(const HostedBattle& battle, int accountId) const {
    const auto seat =
        std::ranges::find(battle.Seats(), accountId, [](const Seat& one) { return one.Account->Id; });
    const auto call = Invitation<GoToBattleNotification>(battle, *seat, Port);
    call->BattleUrls = {battle.StartAddress()};
    call->MinimapId = call->Description->MissionDescription->Map->Id;
    return call;
}

Ref<Message> BattleServer::ProposalFor(int accountId, int version) {
    for (const auto& battle : m_battles) {
        const Seat* const seat = battle->SeatOfAccount(accountId);
        if (!seat || battle->CurrentPhase() != Phase::Running || battle->IsOverFor(*seat)) continue;
        const auto proposal = Invitation<GoToBattleProposal>(*battle, *seat, Port);
        proposal->Started = true;
        proposal->Incompatible = version > 0 && version < battle->State().Version;
        return proposal;
    }
    return nullptr;
}

bool BattleServer::HasPlayer(int accountId) {
    return std::ranges::any_of(m_battles, [=](const auto& battle) {
        const Seat* const seat = battle->SeatOfAccount(accountId);
        if (!seat) return false;
        if (!battle->IsOverFor(*seat)) return battle->IsThere(*seat);
        return seat->Client && seat->Client->Absence() < kWayBack;
    });
}

void BattleServer::Step(HostedBattle& battle, const std::function<void()>& action) const {
    const bool wasOver = battle.CurrentPhase() == Phase::Over;
    action();
    if (wasOver || battle.CurrentPhase() != Phase::Over) return;
    if (KeepsReplaysOfMissions || battle.Mission->MissionType == MissionTypeEnum::MULTI_PLAYER)
        HVSafeInvoke([&] { m_replays.Add(battle.Id, battle.Replay()); });
}

void BattleServer::GiveUp(int accountId) {
    for (const auto& battle : m_battles) {
        if (Seat* seat = battle->SeatOfAccount(accountId)) Step(*battle, [&] { battle->GiveUp(*seat); });
    }
}

void BattleServer::Advance() {
    for (const auto& battle : m_battles) Step(*battle, [&] { battle->Advance(); });
    ForgetPastBattles();
}

void BattleServer::ForgetPastBattles() {
    using Answer = BattleSessionRestoreAnswer;
    const Milliseconds now = Now();
    while (!m_pastSessions.empty() && now - m_pastSessions.front().Since > kLongestSleep)
        m_pastSessions.pop_front();
    m_battles.remove_if([&](const auto& battle) {
        if (!battle->CanBeForgotten()) return false;
        for (const Seat& seat : battle->Seats()) {
            if (!seat.ReplacedSession.empty())
                m_pastSessions.push_back({seat.ReplacedSession, Answer::STATUS_CLIENT_RELOGINED, now});
            if (seat.Client) m_pastSessions.push_back({seat.Client->Id, Answer::STATUS_BATTLE_FINISHED, now});
        }
        return true;
    });
}

void BattleServer::Open(Connection& connection, Message& request) {
    if (connection.Named) throw ProtocolException("It has a session already");
    if (const auto* login = As<LoginToBattleRequest>(request)) return LogIn(connection, *login);
    if (const auto* restore = As<BattleSessionRestoreRequest>(request)) return Restore(connection, *restore);
    const auto* const handshake = As<BattleHandshakeRequest>(request);
    if (!handshake)
        throw ProtocolException(fmt::format("{} is not for the battle server", request.recordType().Name));
    BattleHandshakeAnswer answer;
    answer.EnabledFeatures = handshake->EnabledFeatures;
    connection.Send(answer);
}

void BattleServer::LogIn(Connection& connection, const LoginToBattleRequest& request) {
    using Answer = LoginToBattleAnswer;
    const auto found =
        std::ranges::find_if(m_battles, [&](const auto& battle) { return request.BattleId == battle->Id; });
    if (found == m_battles.end()) return Refuse<Answer>(connection, Answer::STATUS_NOT_VALID_BATTLE_ID);
    HostedBattle& battle = **found;
    Seat* const seat = battle.SeatWithPass(request.PlayerSessionId.Str());
    if (!seat) return Refuse<Answer>(connection, Answer::STATUS_NOT_VALID_SESSION_ID);
    if (battle.IsOverFor(*seat)) return Refuse<Answer>(connection, Answer::STATUS_BATTLE_IS_FINISHED);
    battle.LogIn(*seat, connection, request);
}

BattleServer::Place BattleServer::PlaceOfSession(std::string_view sessionId) {
    for (const auto& battle : m_battles) {
        if (Seat* seat = battle->SeatOfSession(sessionId)) return {battle.get(), seat};
    }
    return {};
}

void BattleServer::Restore(Connection& connection, const BattleSessionRestoreRequest& request) {
    using Answer = BattleSessionRestoreAnswer;
    const std::string_view id = request.SessionId.Str();
    if (std::ranges::any_of(m_battles, [=](const auto& battle) { return battle->IsReplaced(id); }))
        return Refuse<Answer>(connection, Answer::STATUS_CLIENT_RELOGINED);
    const Seat* const seat = PlaceOfSession(id).Seat;
    if (!seat) {
        const auto past = std::ranges::find(m_pastSessions, id, &PastSession::Id);
        return Refuse<Answer>(connection, past == m_pastSessions.end()
                                              ? Answer::STATUS_CLIENT_SESSION_WAS_NOT_FOUND
                                              : past->Status);
    }
    // It has missed too much to see the end.
    if (seat->HasLeft) return Refuse<Answer>(connection, Answer::STATUS_BATTLE_FINISHED);
    connection.Named = seat->Client;
    Answer answer;
    seat->Client->Attach(connection, request, answer);
}

void BattleServer::Handle(Session& session, Message& message) {
    const auto [battle, seat] = PlaceOfSession(session.Id);
    if (!battle) throw ProtocolException("Its battle is no more");
    battle->Handle(*seat, message);
}

}  // namespace zarn::server
