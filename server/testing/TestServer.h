#pragma once
#include <deque>

#include "server/game/GameServer.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/session/LoginMessages.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::server {

/// For tests without sockets: a client that has logged in and stands in the main scene. It gets copies of the
/// messages, as if they had travelled.
class DirectPlayer final : public Player {
 public:
    using Player::Player;

    /// Gives the answer, and leaves what comes behind it. Null where there is none.
    template <std::derived_from<Message> Request>
    Ref<typename Request::Answer> Ask(const Ref<Request>& request) {
        Server.Answer(*this, *request);
        return Next<typename Request::Answer>();
    }
    /// The first message that has not been taken yet, if it is of that class.
    template <std::derived_from<Message> T>
    Ref<T> Next() {
        const Ref<T> next = Inbox.empty() ? nullptr : boost::dynamic_pointer_cast<T>(Inbox.front());
        if (next) Inbox.pop_front();
        return next;
    }
    /// The first one of that class; those before it are dropped. Null where there is none.
    template <std::derived_from<Message> T>
    Ref<T> Heard() {
        Ref<T> found;
        while (!found && !Inbox.empty()) {
            found = Next<T>();
            if (!found) Inbox.pop_front();
        }
        return found;
    }

    /// So does a client that leaves for a replay.
    void LoseLine() {
        Connection line{net::Descriptor()};
        LoginAnswer welcome;
        Attach(line, LoginRequest(), welcome);
        Detach(line);
    }

    std::deque<Ref<Message>> Inbox;
    /// Sees each message in place of the inbox.
    std::function<void(const Ref<Message>&)> OnMessage;

 private:
    void Deliver(Message& message) override {
        const auto isNoEntity = [](const auto& record) { return record.recordType().Form != Wire::Entity; };
        const auto copy = boost::static_pointer_cast<Message>(DeepCopy(message, isNoEntity));
        if (OnMessage) return OnMessage(copy);
        Inbox.push_back(copy);
    }
};

/// A main server that keeps all in memory. Its time stands still unless it is moved on.
struct TestServer {
    /// In the middle of a day, a week and a month.
    static constexpr std::int64_t kStart = 1'781'697'600'000;  // 17 June 2026, 12:00

    /// Without a battle server no battle begins.
    explicit TestServer(BattleServer* battles = nullptr, const std::filesystem::path& file = ":memory:",
                        const Content& rules = Content::Standard())
        : Kept(file), Game(rules, Kept, battles, nullptr) {
        Game.Calendar.StopAt(DateTime::FromUnixMilliseconds(kStart));
    }

    /// A new account and its client.
    std::shared_ptr<DirectPlayer> Enter() {
        int id = 0;
        Game.Step([&] { id = Game.Accounts.Register().Id; });
        return Enter(id);
    }
    std::shared_ptr<DirectPlayer> Enter(int accountId) {
        const auto player = std::make_shared<DirectPlayer>(Game, net::Bytes());
        player->AccountId = accountId;
        Game.Enter(player);
        player->Ask(New<OnlineProfileRequest>());
        Game.BeginMainScene(*player);
        player->Inbox.clear();
        return player;
    }

    Store Kept;
    GameServer Game;
};

}  // namespace zarn::server
