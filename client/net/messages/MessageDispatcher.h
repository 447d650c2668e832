#pragma once
#include <array>
#include <cstring>
#include <functional>
#include <map>
#include <vector>

#include "platform/reactive/Event.h"
#include "shared/wire/records/Message.h"

namespace zarn::net {

/// A function of an object that takes a message. Two are equal when they name the same function on the same
/// object, so that a listener is removed by naming it again. Once the object has ended it is not called.
class MessageListener {
 public:
    template <std::derived_from<EventListener> Object, class Class, std::derived_from<Message> T>
    MessageListener(Object* object, void (Class::*function)(T&))
        : m_object(object), m_life(object->ListenerLife()) {
        static_assert(sizeof(function) <= sizeof(m_function));
        std::memcpy(m_function.data(), &function, sizeof(function));
        m_call = [object, function](Message& message) { (object->*function)(dynamic_cast<T&>(message)); };
        if constexpr (std::derived_from<Object, Named>) m_name = object->ShortTypeName();
    }

    bool HasEnded() const { return m_life.expired(); }
    void operator()(Message& message) const {
        if (!HasEnded()) m_call(message);
    }
    const std::string& ToString() const { return m_name; }
    friend bool operator==(const MessageListener& one, const MessageListener& other) {
        // A new object may stand where an ended one stood.
        return one.m_object == other.m_object && one.m_function == other.m_function &&
               one.HasEnded() == other.HasEnded();
    }

 private:
    const void* m_object;
    std::weak_ptr<const void> m_life;
    std::array<std::byte, 2 * sizeof(void*)> m_function{};
    std::function<void(Message&)> m_call;
    std::string m_name = "null";
};

/// Hands the messages of a connection to whoever listens for their types, in the order of registration. It
/// belongs to the thread that owns the connection.
class MessageDispatcher {
 public:
    /// Tools may look at every message first; where the hook answers false, the message goes no further.
    using Hook = std::function<bool(Message&)>;

    explicit MessageDispatcher(Hook hook = nullptr);

    /// False when the listener is registered already, for whatever type.
    bool SafeRegister(int type, const MessageListener& listener) { return Add({type}, listener); }
    /// Throws in that case.
    void Register(int type, const MessageListener& listener);
    void Register(const std::vector<int>& types, const MessageListener& listener);
    /// The type is that of the message that the function takes.
    template <std::derived_from<EventListener> Object, class Class, std::derived_from<Message> T>
    void Register(Object* object, void (Class::*function)(T&)) {
        Register(T::Record.Id, MessageListener(object, function));
    }

    bool SafeUnregister(const MessageListener& listener);
    /// Logs an error when the listener is not registered.
    void Unregister(const MessageListener& listener);

    /// Calls the function for every message of that type until the subscription ends.
    template <std::derived_from<Message> T>
    [[nodiscard]] Subscription Subscribe(std::function<void(T&)> function) {
        return Subscribe({T::Record.Id}, [function = std::move(function)](Message& message) {
            function(dynamic_cast<T&>(message));
        });
    }
    [[nodiscard]] Subscription Subscribe(const std::vector<int>& types,
                                         std::function<void(Message&)> function);

    /// Sees every message that somebody listens for, before they do.
    void RegisterGlobalMessageHandler(const MessageListener& handler);
    void UnregisterGlobalMessageHandler(const MessageListener& handler) {
        std::erase(m_globalHandlers, handler);
    }
    /// Sees the others. Without such a handler they are logged as errors.
    void RegisterUnhandledMessageHandler(const MessageListener& handler);
    void UnregisterUnhandledMessageHandler(const MessageListener& handler) {
        std::erase(m_unhandledHandlers, handler);
    }

    /// A listener that fails is logged and does not stop the others. Changes of the listeners count from the
    /// next message on, but a subscription that has ended is not called any more.
    void Dispatch(Message& message);
    void Clear();
    void ResetServerSequenceNumber() { m_lastNumber = 0; }

    /// In milli ticks.
    std::int64_t LastReceivedMessageTime() const { return m_lastMessageTime; }
    /// Whether no message came for nearly four hours, now or ever: the session is not worth restoring.
    bool TooLongSessionInactivity();

 private:
    struct Listener {
        std::function<void(Message&)> Call;
        std::string Name;
        mutable bool HasEnded = false;  // its subscription has: what it refers to may be gone
    };
    using Listeners = std::vector<std::shared_ptr<const Listener>>;
    using Registered = std::vector<std::pair<MessageListener, std::shared_ptr<const Listener>>>;

    Registered::iterator FindRegistered(const MessageListener& listener);
    bool Add(const std::vector<int>& types, const MessageListener& listener);
    void Append(const std::vector<int>& types, const std::shared_ptr<const Listener>& listener);
    void Remove(const Listener* listener);
    /// So that a message which only ended objects listened for counts as unhandled.
    void ForgetEndedListeners();
    void CheckNumber(const Message& message, const Text& domains);
    void CallInOrder(const std::vector<MessageListener>& handlers, Message& message, std::string_view failure,
                     const Text& domains);

    Hook m_hook;
    std::map<int, Listeners> m_listeners;
    Registered m_registered;
    std::vector<MessageListener> m_globalHandlers, m_unhandledHandlers;
    std::shared_ptr<int> m_life = std::make_shared<int>();  // subscriptions may end after the dispatcher
    int m_lastNumber = 0;
    std::int64_t m_lastMessageTime;
    bool m_wasTooLongInactive = false;
};

}  // namespace zarn::net
