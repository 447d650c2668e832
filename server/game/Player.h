#pragma once
#include <functional>

#include "server/game/Accounts.h"
#include "server/net/Session.h"

namespace zarn::server {

class GameServer;

/// A client's session on the main server, from the ticket of the login service on.
class Player : public Session {
 public:
    Player(GameServer& server, const net::Bytes& key) : Session(key), Server(server) {}

    GameServer& Server;
    /// Null until the client has logged in; no answer is called before.
    StoredAccount* Account = nullptr;
    /// While it is, the client expects pings; without them it takes the connection for lost.
    bool IsInMainScene = false;
    /// The account has logged in again elsewhere. The session is kept only to tell that to its client.
    bool IsReplaced = false;
};

using Answering = std::function<Ref<Message>(Player&, Message&)>;
void AddAnswer(const RecordType& request, Answering answering);
/// Null where no feature answers that message.
const Answering* FindAnswer(const Message& request);

/// How the main server answers a class of requests; where the function gives nothing, nothing is sent. A
/// feature's answers stand in one file of answers/:
///
///     const AnswerTo<RenameRequest> kRename([](Player& player, RenameRequest& request) {
///         player.Account->Name = request.Name.Str();
///         player.Server.Accounts.Save(*player.Account);
///         return New<RenameAnswer>();
///     });
template <std::derived_from<Message> Request>
struct AnswerTo {
    explicit AnswerTo(std::function<Ref<Message>(Player&, Request&)> answer) {
        AddAnswer(Request::Record, [answer](Player& player, Message& request) {
            return answer(player, static_cast<Request&>(request));
        });
    }
};

/// An answer that says no.
template <std::derived_from<ConfirmationMessage> Answer>
Ref<Answer> Refusal(int status) {
    const Ref<Answer> answer = New<Answer>();
    answer->Status = status;
    return answer;
}

}  // namespace zarn::server
