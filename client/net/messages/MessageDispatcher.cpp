/*
 * Routes incoming messages to listeners by type number. Dispatch keeps a fixed order: hook,
 * silence check, sequence number, removal of ended listeners, then the global handlers and the
 * listeners of the type, or else the unhandled handlers. A registered listener has one Listener
 * record, shared between m_registered and the lists by type, and is removed by the address of that
 * record. Subscriptions stand in the lists by type alone. Handlers may change the tables during a
 * dispatch, because the calls run over copies.
 */
#include "client/net/messages/MessageDispatcher.h"

#include "client/net/ParamNames.h"
#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "core/time/TimeUtils.h"
#include "shared/utils/ParamNames.h"
#include "shared/wire/frames/NetworkErrors.h"
#include "shared/wire/records/RecordText.h"

namespace zarn::net {
namespace {

/// In milliseconds: a session that has been silent for 3 h 58 min 20 s is not restored any more.
constexpr std::int64_t kLongestInactivity = ((3 * 60 + 58) * 60 + 20) * 1000 - 1;

// Empty when the message names no domains; Traits then falls back to the default ErrorTraits.
Text DomainsOf(const Message& message) {
    const std::vector<DomainEnum> domains = message.Domains();
    return domains.empty() ? Text() : Text(fmt::format("{}", fmt::join(domains, ", ")));
}

ParamsPairList Describe(const Message& message) {
    return {{CEParamNameS::Class, message.recordType().Name}, {CEParamNameI::MsgType, message.Type()}};
}

ErrorTraits Traits(const Text& domains) { return domains ? ErrorTraits(domains) : ErrorTraits(); }

}  // namespace

// The clock starts here, so silence before the first message counts as inactivity too.
MessageDispatcher::MessageDispatcher(Hook hook)
    : m_hook(std::move(hook)), m_lastMessageTime(TimeUtils::GetMilliTicks()) {}

MessageDispatcher::Registered::iterator MessageDispatcher::FindRegistered(const MessageListener& listener) {
    return std::ranges::find(m_registered, listener, &Registered::value_type::first);
}

bool MessageDispatcher::Add(const std::vector<int>& types, const MessageListener& listener) {
    if (FindRegistered(listener) != m_registered.end()) return false;
    const auto added = std::make_shared<const Listener>(Listener{listener, listener.ToString()});
    m_registered.emplace_back(listener, added);
    Append(types, added);
    return true;
}

void MessageDispatcher::Append(const std::vector<int>& types,
                               const std::shared_ptr<const Listener>& listener) {
    for (const int type : types) {
        Listeners& listeners = m_listeners[type];
        // A record being added can only be the last in a list, so a look at the back is enough to
        // drop repeats: types {100, 3, 100} put it once under 100 and once under 3.
        if (listeners.empty() || listeners.back() != listener) listeners.push_back(listener);
    }
}

void MessageDispatcher::Register(int type, const MessageListener& listener) {
    if (SafeRegister(type, listener)) return;
    throw NetworkException("Failed to register the listener, it is already registered",
                           {{CEParamNameI::MsgType, type}, {CEParamNameS::Listener, listener.ToString()}});
}

void MessageDispatcher::Register(const std::vector<int>& types, const MessageListener& listener) {
    // Checked before Add, which would otherwise give the listener its one registration without any
    // message ever reaching it.
    if (types.empty()) {
        throw NetworkException("Failed to register the listener, argument 'types' is empty",
                               {{CEParamNameS::Listener, listener.ToString()}});
    }
    if (!Add(types, listener)) {
        throw NetworkException("Failed to register the listener, it is already registered",
                               {{CEParamNameS::MsgTypes, fmt::format("[{}]", fmt::join(types, ", "))},
                                {CEParamNameS::Listener, listener.ToString()}});
    }
}

void MessageDispatcher::Remove(const Listener* listener) {
    for (auto& [type, listeners] : m_listeners) {
        std::erase_if(listeners, [listener](const auto& one) { return one.get() == listener; });
    }
    // Dispatch takes a type found in the map to mean that somebody listens, so an emptied list
    // must not stay behind.
    std::erase_if(m_listeners, [](const auto& entry) { return entry.second.empty(); });
}

void MessageDispatcher::ForgetEndedListeners() {
    for (const auto& [listener, added] : m_registered) {
        if (listener.HasEnded()) Remove(added.get());
    }
    // Comes after the loop, which needs these rows to get at the records by address.
    std::erase_if(m_registered, [](const auto& entry) { return entry.first.HasEnded(); });
    std::erase_if(m_globalHandlers, std::mem_fn(&MessageListener::HasEnded));
    std::erase_if(m_unhandledHandlers, std::mem_fn(&MessageListener::HasEnded));
}

bool MessageDispatcher::SafeUnregister(const MessageListener& listener) {
    const auto found = FindRegistered(listener);
    if (found == m_registered.end()) return false;
    Remove(found->second.get());
    // Remove does not touch m_registered, so the iterator still holds, and the row has kept the
    // record alive until now.
    m_registered.erase(found);
    return true;
}

void MessageDispatcher::Unregister(const MessageListener& listener) {
    if (!SafeUnregister(listener)) {
        HVLogger::Error("Failed to unregister the listener, it has not been registered",
                        {{CEParamNameS::Listener, listener.ToString()}});
    }
}

Subscription MessageDispatcher::Subscribe(const std::vector<int>& types,
                                          std::function<void(Message&)> function) {
    // Gets no row in m_registered, so the same function may be subscribed repeatedly and
    // SafeUnregister does not find it.
    const auto added = std::make_shared<const Listener>(Listener{std::move(function), "null"});
    Append(types, added);
    return Subscription([this, added, life = std::weak_ptr(m_life)] {
        // A dispatch under way works on a copy of the list and learns of the end only from this
        // flag. The closure shares the record, so setting it works even after the dispatcher is
        // gone.
        added->HasEnded = true;
        // Once m_life has expired the dispatcher is destroyed and its members must not be touched.
        if (!life.expired()) Remove(added.get());
    });
}

void MessageDispatcher::RegisterGlobalMessageHandler(const MessageListener& handler) {
    // Registering a handler again moves it to the end of the row instead of having it called
    // twice.
    std::erase(m_globalHandlers, handler);
    m_globalHandlers.push_back(handler);
}

void MessageDispatcher::RegisterUnhandledMessageHandler(const MessageListener& handler) {
    std::erase(m_unhandledHandlers, handler);
    m_unhandledHandlers.push_back(handler);
}

void MessageDispatcher::Dispatch(Message& message) {
    // Holds a reference, so the message lasts until the end even if a handler drops another one.
    const Ref<Message> kept(&message);
    const int number = message.ServerSequenceNumber;
    ParamsPairList details = Describe(message);
    details.Add(CEParamNameI::SequenceNumberNew, number);
    HVLogger::Info("MessageDispatcher::Dispatch::starting dispatch message...", details);
    if (m_hook && !m_hook(message)) {
        // A withheld message still counts in the sequence: if 1 stops here, 2 follows it without
        // an error.
        m_lastNumber = number;
        return;
    }
    // Must run before the time is overwritten, or the silence that this message ends would go
    // unnoticed. The result is remembered in m_wasTooLongInactive.
    TooLongSessionInactivity();
    m_lastMessageTime = TimeUtils::GetMilliTicks();

    const Text domains = DomainsOf(message);
    CheckNumber(message, domains);
    // Must come before the lookup: it can erase entries of m_listeners, which would leave the
    // iterator dangling.
    ForgetEndedListeners();
    const auto found = m_listeners.find(message.Type());
    if (found != m_listeners.end()) {
        // Copied before the global handlers run, so that neither they nor the listeners can change
        // who gets this message. The shared pointers keep removed records alive during the loop.
        const Listeners listeners = found->second;
        CallInOrder(m_globalHandlers, message, "Global message handling caused an exception", domains);
        for (const std::shared_ptr<const Listener>& listener : listeners) {
            try {
                // The flag covers subscriptions; a registered listener checks the life of its
                // object itself when called.
                if (!listener->HasEnded) listener->Call(message);
            } catch (...) {
                ParamsPairList parameters = Describe(message);
                parameters.Add(CEParamNameS::Listener, listener->Name);
                HVLogger::Exception("Message handling caused an exception", parameters,
                                    std::current_exception(), Traits(domains));
            }
        }
    } else if (m_unhandledHandlers.empty()) {
        ParamsPairList parameters = Describe(message);
        parameters.Add(CEParamNameS::Contents, TextForLog(message));
        HVLogger::Error("Message was not handled", parameters, Traits(domains));
    } else {
        CallInOrder(m_unhandledHandlers, message, "Unhandled message handling caused an exception", domains);
    }
}

void MessageDispatcher::CheckNumber(const Message& message, const Text& domains) {
    const int number = message.ServerSequenceNumber;
    if (number == Message::NOT_ENUMERATED_MESSAGE) return;
    // Stored before the comparison, so a gap is reported once: after 3, the number 5 is an error,
    // but 6 then fits. Messages without a number have returned above and leave the last one as it
    // was.
    const int last = std::exchange(m_lastNumber, number);
    if (last == number - 1) return;
    ParamsPairList parameters = Describe(message);
    parameters.Add(CEParamNameI::SequenceNumberLast, last);
    parameters.Add(CEParamNameI::SequenceNumberNew, number);
    HVLogger::Error("MessageDispatcher::Inconsistent server sequence number of the dispatched message",
                    parameters, Traits(domains));
}

/// A handler that fails ends the row.
void MessageDispatcher::CallInOrder(const std::vector<MessageListener>& handlers, Message& message,
                                    std::string_view failure, const Text& domains) {
    // A copy, since a handler may register or unregister others while the row is being called.
    const std::vector<MessageListener> row = handlers;
    try {
        for (const MessageListener& handler : row) handler(message);
    } catch (...) {
        HVLogger::Exception(failure, Describe(message), std::current_exception(), Traits(domains));
    }
}

// Sequence number, time and inactivity flag stay as they are. Subscriptions lose their place too,
// and ending one later does no harm, as Remove then finds nothing.
void MessageDispatcher::Clear() {
    m_listeners.clear();
    m_registered.clear();
    m_globalHandlers.clear();
    m_unhandledHandlers.clear();
}

bool MessageDispatcher::TooLongSessionInactivity() {
    const std::int64_t silence = TimeUtils::GetMilliTicks() - m_lastMessageTime;
    // Once true, it stays true, even when messages come again. The limit is 14,299,999 ms, so a
    // silence of exactly 14,300,000 ms is the first to count as too long.
    m_wasTooLongInactive = m_wasTooLongInactive || silence > kLongestInactivity;
    return m_wasTooLongInactive;
}

}  // namespace zarn::net
