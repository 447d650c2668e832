#pragma once
#include <algorithm>
#include <array>
#include <concepts>
#include <cstddef>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

#include "platform/reactive/Subscription.h"
#include "platform/values/Failures.h"

namespace zarn {

/// Lets events know when an object has ended. A class derives from it to add handlers that it need not
/// remove.
class EventListener {
 public:
    std::weak_ptr<const void> ListenerLife() const { return m_life; }

 protected:
    EventListener() = default;
    EventListener(const EventListener&) {}
    EventListener& operator=(const EventListener&) { return *this; }
    ~EventListener() = default;

 private:
    std::shared_ptr<const void> m_life = std::make_shared<char>();
};

/// A component or a scene object.
template <class T>
concept Destroyable = requires(T& object) {
    object.weak_from_this();
    object.IsDestroyed();
};

/// Something whose end an event can see.
template <class T>
concept Watchable = Destroyable<T> || std::derived_from<T, EventListener>;

/// A callback that can be compared: two are equal when they name the same function on the same object, so
/// that a handler is removed by naming it again. Once the object has ended, calling it does nothing.
template <class... Arguments>
class Handler {
 public:
    template <Watchable Object, class Class>
    Handler(Object* object, void (Class::*function)(Arguments...)) : m_object(object) {
        static_assert(sizeof(function) <= sizeof(m_function));
        std::memcpy(m_function.data(), &function, sizeof(function));
        if constexpr (Destroyable<Object>) {
            m_life = object->weak_from_this();
        } else {
            m_life = object->ListenerLife();
        }
        m_call = [object, function](Arguments... arguments) {
            if constexpr (Destroyable<Object>) {
                if (object->IsDestroyed()) return;
            }
            (object->*function)(arguments...);
        };
    }
    explicit Handler(void (*function)(Arguments...)) : m_call(function) {
        std::memcpy(m_function.data(), &function, sizeof(function));
    }
    /// A callback that is good as long as `life` is there.
    Handler(const std::shared_ptr<const void>& life, std::function<void(Arguments...)> call)
        : m_object(life.get()), m_life(life), m_call(std::move(call)) {}

    bool HasEnded() const { return m_object && m_life.expired(); }

    void operator()(Arguments... arguments) const {
        if (!HasEnded()) m_call(arguments...);
    }
    friend bool operator==(const Handler& one, const Handler& other) {
        // A new object may stand where an ended one stood.
        return one.m_object == other.m_object && one.m_function == other.m_function &&
               one.HasEnded() == other.HasEnded();
    }

 private:
    const void* m_object = nullptr;
    std::array<std::byte, 2 * sizeof(void*)> m_function{};
    std::weak_ptr<const void> m_life;
    std::function<void(Arguments...)> m_call;
};

/// A list of handlers, run in the order in which they were added. Components and other listeners `Add`
/// theirs; anybody can `Subscribe`, and keeps the subscription as a member.
///
/// Raising works on the list as it stood: a handler that is removed meanwhile still runs, one that is added
/// runs the next time. But no handler runs whose object or subscription has ended.
template <class... Arguments>
class Event {
 public:
    using HandlerType = Handler<Arguments...>;

    Event() = default;
    /// The copy of an object starts without handlers: those of the original mean the original.
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }

    void Add(HandlerType handler) { Change().push_back(std::move(handler)); }
    template <Watchable Object, class Class>
    void Add(Object* object, void (Class::*function)(Arguments...)) {
        Add(HandlerType(object, function));
    }

    /// Until the object ends.
    template <Watchable Object>
    void Add(Object* object, std::function<void(Arguments...)> call) {
        if constexpr (Destroyable<Object>) {
            Add(HandlerType(object->weak_from_this().lock(),
                            [object, call = std::move(call)](Arguments... arguments) {
                                if (!object->IsDestroyed()) call(arguments...);
                            }));
        } else {
            Add(HandlerType(object->ListenerLife().lock(), std::move(call)));
        }
    }

    /// The subscription may outlive the event.
    Subscription Subscribe(std::function<void(Arguments...)> call) {
        const std::shared_ptr<const void> life = std::make_shared<char>();
        Add(HandlerType(life, std::move(call)));
        return Subscription([life] {});
    }
    template <class Object, class Class>
    Subscription Subscribe(Object* object, void (Class::*function)(Arguments...)) {
        return Subscribe([object, function](Arguments... arguments) { (object->*function)(arguments...); });
    }

    /// Takes out the equal handler that was added last; does nothing when there is none.
    void Remove(const HandlerType& handler) {
        if (!Contains(handler)) return;
        Handlers& handlers = Change();
        const auto found = std::find(handlers.rbegin(), handlers.rend(), handler);
        if (found != handlers.rend()) handlers.erase(std::next(found).base());
    }
    template <Watchable Object, class Class>
    void Remove(Object* object, void (Class::*function)(Arguments...)) {
        Remove(HandlerType(object, function));
    }

    bool Contains(const HandlerType& handler) const {
        return m_handlers && std::find(m_handlers->begin(), m_handlers->end(), handler) != m_handlers->end();
    }
    bool IsEmpty() const { return !m_handlers || std::ranges::all_of(*m_handlers, &HandlerType::HasEnded); }
    void Clear() { m_handlers.reset(); }

    void Raise(Arguments... arguments) const {
        if (const auto handlers = m_handlers) {
            for (const HandlerType& handler : *handlers) handler(arguments...);
        }
    }
    /// Raises the event; a handler that throws is reported and does not stop the others.
    void RaiseGuarded(std::string_view context, Arguments... arguments) const {
        if (const auto handlers = m_handlers) {
            for (const HandlerType& handler : *handlers) Guarded(context, [&] { handler(arguments...); });
        }
    }

 private:
    using Handlers = std::vector<HandlerType>;

    /// The list for changing it: a copy while it is being raised, and without the handlers that have ended.
    Handlers& Change() {
        if (m_handlers.use_count() != 1) {
            m_handlers = std::make_shared<Handlers>(m_handlers ? *m_handlers : Handlers());
        }
        std::erase_if(*m_handlers, std::mem_fn(&HandlerType::HasEnded));
        return *m_handlers;
    }

    std::shared_ptr<Handlers> m_handlers;
};

}  // namespace zarn
