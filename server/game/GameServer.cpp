#include "server/game/GameServer.h"

#include "core/logging/HVLogger.h"
#include "server/Secrets.h"
#include "server/battle/BattleServer.h"
#include "shared/protocol/battle/BattleInfo.h"
#include "shared/protocol/session/HandshakeMessages.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/protocol/session/PingMessages.h"
#include "shared/protocol/session/SessionMessages.h"
#include "shared/wire/types/Features.h"

namespace zarn::server {
namespace {

using namespace std::chrono_literals;

constexpr int kKeyLength = 8;
constexpr Milliseconds kLifeOfTicket = 5min;
/// Longer than any battle, during which the main server hears nothing.
constexpr Milliseconds kLifeOfSilentSession = 4h;

constexpr CommonFeature kFeatures[] = {CommonFeature::DEFAULT, CommonFeature::CORE_SETTINGS,
                                       CommonFeature::WITHOUT_BASE_DICTIONARY, CommonFeature::FEATURE_PACKS};
constexpr const char* kRemoteParameters =
    R"({"parameter_list": [{"id": "4", "name": "Matching_UseBackgroundMatching", "data": true}]})";

void ShakeHands(Connection& connection, const PlayerHandshakeRequest& request) {
    PlayerHandshakeAnswer answer;
    answer.EnabledFeatures = request.EnabledFeatures;
    connection.Send(answer);
}

/// Whether a request to go on names the session that its connection was greeted with.
bool MayGoOn(const Player& player, const Text& sessionId) { return player.Account && sessionId == player.Id; }

}  // namespace

GameServer::GameServer(const Content& content, const Library& library, server::Accounts& accounts,
                       BattleServer& battles)
    : Rules(content), Accounts(accounts), Battles(battles), Matching(*this), m_library(library) {}

Ticket GameServer::IssueTicket() {
    net::Bytes key = RandomBytes(kKeyLength);
    const auto player = std::make_shared<Player>(*this, key);
    m_players[player->Id] = player;
    return {.SessionId = player->Id, .SessionKey = std::move(key)};
}

void GameServer::Advance() {
    Matching.Advance();
    if (Now() - m_lastPing < PingInterval) return;
    m_lastPing = Now();
    for (const auto& [id, player] : std::map(m_players)) {
        if (player->Silence() > (player->Account ? kLifeOfSilentSession : kLifeOfTicket)) End(*player);
        if (Ping ping; player->IsInMainScene) player->SendAside(ping);
    }
}

void GameServer::LeaveAccount(Player& player) {
    Matching.Cancel(player);
    player.Close();
    player.Account = nullptr;
}

void GameServer::End(Player& player) {
    LeaveAccount(player);
    m_players.erase(std::string(player.Id));
}

void GameServer::Open(Connection& connection, Message& request) {
    if (const auto* handshake = As<PlayerHandshakeRequest>(request))
        return ShakeHands(connection, *handshake);
    if (const auto* greeting = As<GreetingMessage>(request)) return Greet(connection, *greeting);

    if (!connection.Named || !m_players.contains(connection.Named->Id))
        throw ProtocolException("It has no session");
    Player& player = static_cast<Player&>(*connection.Named);
    if (As<RegistrationRequest>(request)) return Register(connection);
    if (const auto* login = As<LoginRequest>(request)) return LogIn(connection, player, *login);
    if (const auto* restore = As<SessionRestoreRequest>(request))
        return Restore(connection, player, *restore);
    if (const auto* back = As<ReturnFromBattleRequest>(request)) return TakeBack(connection, player, *back);
    throw ProtocolException(fmt::format("{} is not for the main server", request.recordType().Name));
}

void GameServer::Greet(Connection& connection, const GreetingMessage& greeting) {
    if (connection.Named) throw ProtocolException("It greets twice");
    const auto found = m_players.find(greeting.SessionId.Str());
    if (found == m_players.end())
        return connection.Send(*Refusal<WelcomeMessage>(WelcomeMessage::STATUS_UNREGISTERED));
    WelcomeMessage welcome;
    for (const int type : *net::NetworkSettings::ZippedMessageTypes()) welcome.Zipped.Add(type);
    connection.Send(welcome);
    // Only who has the key can say anything more.
    connection.Named = found->second;
    connection.Cipher = found->second->Cipher;
}

void GameServer::Register(Connection& connection) {
    RegistrationAnswer answer;
    try {
        answer.LoginToken = Accounts.Register().Token;
    } catch (const IOException& failure) {
        HVLogger::Warning("Server::A new account cannot be kept: " + failure.Message());
        answer.Status = RegistrationAnswer::STATUS_PROFILE_COULD_NOT_BE_SAVE;
    }
    connection.Send(answer);
}

void GameServer::LogIn(Connection& connection, Player& player, const LoginRequest& request) {
    if (player.Account || player.IsReplaced) throw ProtocolException("It logs in twice");
    StoredAccount* const account = Accounts.FindByToken(request.LoginToken.Str());
    if (!account) return connection.Send(*Refusal<LoginAnswer>(LoginAnswer::STATUS_NOT_VALID_LOGIN));
    for (const auto& [id, other] : m_players) {
        if (other->Account != account) continue;
        LeaveAccount(*other);
        other->IsReplaced = true;
    }
    player.Account = account;

    LoginAnswer answer;
    answer.SessionId = player.Id;
    answer.AccountId = account->Id;
    answer.ResourcesConfiguration = m_library.Resources;
    answer.ServerInfo = New<ServerInfo>();
    answer.Hosts = {kLoopback};
    answer.ClientRemoteParams = kRemoteParameters;
    answer.EnabledCommonFeatures.Clear();
    for (const CommonFeature feature : kFeatures) {
        if (request.CommonFeatures.Contains(feature)) answer.EnabledCommonFeatures.Add(feature);
    }
    player.Attach(connection, request, answer);
    player.Serializer.Context().AddEntitiesOf(m_library.Entities);
}

void GameServer::Restore(Connection& connection, Player& player, const SessionRestoreRequest& request) {
    if (!MayGoOn(player, request.SessionId)) {
        return connection.Send(*Refusal<SessionRestoreAnswer>(
            player.IsReplaced ? SessionRestoreAnswer::STATUS_CLIENT_RELOGINED
                              : SessionRestoreAnswer::STATUS_SESSION_WAS_NOT_FOUND));
    }
    if (request.Reason == SessionRestoreReason::ReturnFromBattleReplay) player.ForgetClientNumber();
    SessionRestoreAnswer answer;
    player.Attach(connection, request, answer);
}

void GameServer::TakeBack(Connection& connection, Player& player, const ReturnFromBattleRequest& request) {
    if (!MayGoOn(player, request.SessionId)) {
        return connection.Send(
            ReturnFromBattleAnswer(ReturnFromBattleAnswer::STATUS_NO_VALID_CLIENT_SESSION));
    }
    Battles.GiveUp(player.Account->Id);
    player.IsInMainScene = true;
    player.ForgetClientNumber();
    ReturnFromBattleAnswer answer;
    player.Attach(connection, request, answer);
}

void GameServer::Handle(Session& session, Message& message) {
    const std::shared_ptr<Player> player = m_players.at(session.Id);
    if (As<LogoutRequest>(message)) return End(*player);
    const Answering* const answering = FindAnswer(message);
    if (!answering) return HVLogger::WarningFmt("Server::Nobody answers {}", message.recordType().Name);
    if (const Ref<Message> answer = (*answering)(*player, message)) player->Send(answer);
}

}  // namespace zarn::server
