#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "platform/reactive/Subscription.h"

namespace zarn {

/// An event that any thread may raise and subscribe to. A handler may still run for a moment on another
/// thread when its subscription has ended, so it should hold what it uses.
template <class... Arguments>
class SharedEvent {
 public:
    using Handler = std::function<void(Arguments...)>;

    Subscription Subscribe(Handler handler) {
        const auto added = std::make_shared<const Handler>(std::move(handler));
        Change([&](Handlers& handlers) { handlers.push_back(added); });
        return Subscription(
            [this, added] { Change([&](Handlers& handlers) { std::erase(handlers, added); }); });
    }

    void Raise(Arguments... arguments) const {
        std::unique_lock lock(m_lock);
        const std::shared_ptr<const Handlers> handlers = m_handlers;
        lock.unlock();
        if (!handlers) return;
        for (const auto& handler : *handlers) (*handler)(arguments...);
    }

 private:
    using Handlers = std::vector<std::shared_ptr<const Handler>>;

    template <class Action>
    void Change(const Action& action) {
        const std::lock_guard lock(m_lock);
        auto handlers = m_handlers ? std::make_shared<Handlers>(*m_handlers) : std::make_shared<Handlers>();
        action(*handlers);
        m_handlers = std::move(handlers);
    }

    mutable std::mutex m_lock;
    std::shared_ptr<const Handlers> m_handlers;
};

}  // namespace zarn
