#pragma once
#include <functional>

#include "server/game/Purse.h"
#include "server/net/Session.h"
#include "shared/protocol/account/Account.h"

namespace zarn::server {

class GameServer;

/// A client's session on the main server, from the ticket of the login service on.
class Player : public Session, public std::enable_shared_from_this<Player> {
 public:
    Player(GameServer& server, const net::Bytes& key) : Session(key), Server(server) {}

    GameServer& Server;
    /// 0 until the client has logged in; no answer is called before.
    int AccountId = 0;
    /// Of the simulation's rules that the client knows; 0 stands for the newest.
    int LogicVersion = 0;
    /// While it is, the client expects pings; without them it takes the connection for lost.
    bool IsInMainScene = false;
    /// The game is in the background, where its client reads no news.
    bool IsAway = false;
    /// A client leaves for a replay without a word, and needs no server until it has ended.
    Milliseconds MayWatchUntil{0};
    /// The account has logged in again elsewhere. The session is kept only to tell that to its client.
    bool IsReplaced = false;

    /// The account, to change.
    zarn::Account& Account();
    server::Purse Purse() { return {Server, AccountId}; }
    /// The server's own rule in place of what a client has sent; null where there is none.
    template <std::derived_from<Entity> T>
    Ref<T> Known(const Ref<T>& sent) const {
        return sent ? boost::dynamic_pointer_cast<T>(FindRule(*sent)) : nullptr;
    }

    /// News for the client. They come after the answer of the present step, once that is kept; and they wait
    /// while the client is in a battle, or has no main scene yet.
    void Tell(Ref<Message> news);
    /// For what is of no use later: who is not in the main scene does not get it.
    void TellIfThere(Ref<Message> news) {
        if (IsInMainScene) Tell(std::move(news));
    }

 private:
    friend class GameServer;
    /// Hands a message to the client.
    virtual void Deliver(Message& message) { Send(message); }
    Ref<Entity> FindRule(const Entity& sent) const;

    std::vector<Ref<Message>> m_waiting;  // for a main scene
};

using Answering = std::function<Ref<Message>(Player&, Message&)>;
void AddAnswer(const RecordType& request, Answering answering);
/// Null where no feature answers that message.
const Answering* FindAnswer(const Message& request);

/// How the main server answers a class of requests; where the function gives nothing, nothing is sent. All
/// that it does is kept together, or not at all when it throws: then the request is refused. A feature's
/// answers stand in one file of answers/:
///
///     const AnswerTo<RenameRequest> kRename([](Player& player, RenameRequest& request) {
///         player.Account().Name = request.Name;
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
