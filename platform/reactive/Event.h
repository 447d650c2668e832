#pragma once
#include <algorithm>
#include <array>
#include <cstddef>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

#include "platform/reactive/Subscription.h"
#include "platform/values/Failures.h"

namespace zarn {

/// A callback that can be compared: two are equal when they name the same function on the same object, so
/// that a handler is removed by naming it again. The object must outlive its place in any list.
template <class... Arguments>
class Handler {
 public:
    template <class Object, class Class>
    Handler(Object* object, void (Class::*function)(Arguments...))
        : m_object(object),
          m_call([object, function](Arguments... arguments) { (object->*function)(arguments...); }) {
        static_assert(sizeof(function) <= sizeof(m_function));
        std::memcpy(m_function.data(), &function, sizeof(function));
    }
    explicit Handler(void (*function)(Arguments...)) : m_call(function) {
        std::memcpy(m_function.data(), &function, sizeof(function));
    }

    void operator()(Arguments... arguments) const { m_call(arguments...); }
    friend bool operator==(const Handler& one, const Handler& other) {
        return one.m_object == other.m_object && one.m_function == other.m_function;
    }

 private:
    const void* m_object = nullptr;
    std::array<std::byte, 2 * sizeof(void*)> m_function{};
    std::function<void(Arguments...)> m_call;
};

/// A list of handlers, run in the order in which they were added. Raising works on the list as it stood: a
/// handler that is removed meanwhile still runs, one that is added runs the next time.
template <class... Arguments>
class Event {
 public:
    using HandlerType = Handler<Arguments...>;

    Event() = default;
    /// The copy of an object starts without handlers: those of the original mean the original.
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }

    void Add(HandlerType handler) {
        auto handlers = std::make_shared<Handlers>(*m_handlers);
        handlers->push_back(std::move(handler));
        m_handlers = std::move(handlers);
    }
    template <class Object, class Class>
    void Add(Object* object, void (Class::*function)(Arguments...)) {
        Add(HandlerType(object, function));
    }

    /// Takes out the equal handler that was added last; does nothing when there is none.
    void Remove(const HandlerType& handler) {
        for (std::size_t i = m_handlers->size(); i-- > 0;) {
            if (!((*m_handlers)[i] == handler)) continue;
            auto handlers = std::make_shared<Handlers>(*m_handlers);
            handlers->erase(handlers->begin() + i);
            m_handlers = std::move(handlers);
            return;
        }
    }
    template <class Object, class Class>
    void Remove(Object* object, void (Class::*function)(Arguments...)) {
        Remove(HandlerType(object, function));
    }

    bool Contains(const HandlerType& handler) const {
        return std::find(m_handlers->begin(), m_handlers->end(), handler) != m_handlers->end();
    }
    bool IsEmpty() const { return m_handlers->empty(); }
    void Clear() { m_handlers = std::make_shared<Handlers>(); }

    void Raise(Arguments... arguments) const {
        const auto handlers = m_handlers;
        for (const HandlerType& handler : *handlers) handler(arguments...);
    }
    /// Raises the event; a handler that throws is reported and does not stop the others.
    void RaiseGuarded(std::string_view context, Arguments... arguments) const {
        const auto handlers = m_handlers;
        for (const HandlerType& handler : *handlers) Guarded(context, [&] { handler(arguments...); });
    }

 private:
    using Handlers = std::vector<HandlerType>;
    std::shared_ptr<const Handlers> m_handlers = std::make_shared<Handlers>();
};

}  // namespace zarn
