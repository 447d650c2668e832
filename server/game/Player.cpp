#include "server/game/Player.h"

#include "server/game/GameServer.h"

namespace zarn::server {
namespace {

/// It is filled while the program's static objects are made.
std::unordered_map<const RecordType*, Answering>& Answers() {
    static std::unordered_map<const RecordType*, Answering> answers;
    return answers;
}

}  // namespace

zarn::Account& Player::Account() { return Server.Accounts.Edit(AccountId); }

Ref<Entity> Player::FindRule(const Entity& sent) const {
    return Server.Rules.Find(sent.recordType(), sent.Id);
}

void Player::Tell(Ref<Message> news) {
    if (Server.Kept.IsInStep()) {
        Server.m_news.push_back({shared_from_this(), std::move(news)});
    } else {
        Server.Send({shared_from_this(), std::move(news)});
    }
}

void AddAnswer(const RecordType& request, Answering answering) {
    if (!Answers().emplace(&request, std::move(answering)).second)
        throw ArgumentException("A request has two answers");
}

const Answering* FindAnswer(const Message& request) {
    const auto found = Answers().find(&request.recordType());
    return found == Answers().end() ? nullptr : &found->second;
}

}  // namespace zarn::server
