#include "server/game/Player.h"

namespace zarn::server {
namespace {

/// It is filled while the program's static objects are made.
std::unordered_map<const RecordType*, Answering>& Answers() {
    static std::unordered_map<const RecordType*, Answering> answers;
    return answers;
}

}  // namespace

void AddAnswer(const RecordType& request, Answering answering) {
    if (!Answers().emplace(&request, std::move(answering)).second)
        throw ArgumentException("A request has two answers");
}

const Answering* FindAnswer(const Message& request) {
    const auto found = Answers().find(&request.recordType());
    return found == Answers().end() ? nullptr : &found->second;
}

}  // namespace zarn::server
