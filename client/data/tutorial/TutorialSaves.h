#pragma once
#include <functional>
#include <map>
#include <memory>

#include "platform/reactive/Subscription.h"
#include "platform/tasks/Task.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

/// What the tutorial has to store before something that the player has done goes on. Whoever wants that adds
/// a function, and removes it by ending the subscription.
template <class... Arguments>
class TutorialSaves {
 public:
    using Function = std::function<Task<>(Arguments...)>;

    [[nodiscard]] Subscription Add(Function save) {
        const int key = ++m_lastKey;
        m_saves->emplace(key, std::move(save));
        return Subscription([saves = m_saves, key] { saves->erase(key); });
    }
    /// One after the other.
    Task<> RunAsync(Arguments... arguments) {
        for (const auto& [key, save] : std::map(*m_saves)) co_await save(arguments...);
    }

 private:
    const std::shared_ptr<std::map<int, Function>> m_saves = std::make_shared<std::map<int, Function>>();
    int m_lastKey = 0;
};

/// After a battle against players, before its result is shown.
class TutorialSavePvPFinished final : public TutorialSaves<MultiplayerMissionTypeEnum> {};

}  // namespace zarn
