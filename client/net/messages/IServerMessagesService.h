#pragma once
#include <functional>

#include "client/net/messages/WaitingWindowOptions.h"
#include "platform/reactive/Subscription.h"
#include "platform/tasks/Cancellation.h"
#include "platform/tasks/Task.h"
#include "shared/wire/records/Message.h"

namespace zarn::net {

/// How features talk to the server of the current scene:
///
///     const Ref<UpgradeAnswer> answer = co_await m_messages.Ask(request, token);
///
/// An operation is mandatory unless its name says otherwise: the client cannot go on without it. When it
/// fails, the player is told and led back to the login, and the caller only sees a cancellation. Others hand
/// their failure to the caller.
///
/// A message that has been handed over belongs to the sender's thread, which numbers and writes it later, and
/// again after a lost connection: neither it nor a record that it refers to may be changed any more.
class IServerMessagesService {
 public:
    using Milliseconds = std::chrono::milliseconds;
    using Options = GUIWaitingWindowOptions;
    template <class T>
    using Predicate = std::function<bool(T&)>;

    static constexpr Milliseconds kTimeout{35'000};

    virtual ~IServerMessagesService() = default;

    /// Ends when the message is handed over, not when the server has it.
    virtual Task<> SendAsync(Ref<Message> message, CancellationToken token,
                             Options options = Options::Unostentatious) = 0;
    virtual Task<> SendNotMandatoryAsync(Ref<Message> message, CancellationToken token) = 0;

    /// The first message of that class that the predicate accepts.
    template <class T>
    Task<Ref<T>> ReceiveAsync(CancellationToken token, Predicate<T> predicate = nullptr,
                              Milliseconds timeout = kTimeout, Options options = Options::Unostentatious) {
        return Cast<T>(Receive(Wanted<T>(std::move(predicate)), std::move(token), timeout, options));
    }
    template <class T>
    Task<Ref<T>> ReceiveNotMandatoryAsync(CancellationToken token, Predicate<T> predicate = nullptr,
                                          Milliseconds timeout = kTimeout) {
        return Cast<T>(ReceiveNotMandatory(Wanted<T>(std::move(predicate)), std::move(token), timeout));
    }

    /// Sends a request and gives its answer, whatever that says.
    template <class Request, class Answer = Request::Answer>
    Task<Ref<Answer>> Ask(Ref<Request> request, CancellationToken token,
                          Options options = Options::Unostentatious) {
        return SendAndReceiveAsync<Answer>(std::move(request), std::move(token), nullptr, kTimeout, options);
    }
    template <class T>
    Task<Ref<T>> SendAndReceiveAsync(Ref<Message> message, CancellationToken token,
                                     Predicate<T> predicate = nullptr, Milliseconds timeout = kTimeout,
                                     Options options = Options::Unostentatious) {
        return Cast<T>(SendAndReceive(std::move(message), Wanted<T>(std::move(predicate)), std::move(token),
                                      timeout, options));
    }
    /// For a request that outlives its caller: only the end of the service cancels it.
    template <class T>
    Task<Ref<T>> SendAndReceiveWithOwnTokenAsync(Ref<Message> message) {
        return SendAndReceiveAsync<T>(std::move(message), {});
    }
    template <class T>
    Task<Ref<T>> SendNotMandatoryAndReceiveAsync(Ref<Message> message, CancellationToken token,
                                                 Predicate<T> predicate = nullptr,
                                                 Milliseconds timeout = kTimeout) {
        return Cast<T>(SendNotMandatoryAndReceive(std::move(message), Wanted<T>(std::move(predicate)),
                                                  std::move(token), timeout));
    }

    /// Calls the handler for the server's notifications of that class until the token is cancelled.
    template <class T>
    void Subscribe(std::function<void(T&)> handler, CancellationToken token,
                   Predicate<T> predicate = nullptr) {
        Deliver(
            Wanted<T>(std::move(predicate)),
            [handler = std::move(handler)](Message& message) -> Task<> {
                handler(static_cast<T&>(message));
                co_return;
            },
            std::move(token));
    }
    /// Calls the handler until the token is cancelled or the subscription ends.
    template <class T>
    [[nodiscard]] Subscription SubscribeUsing(std::function<void(T&)> handler, CancellationToken token,
                                              Predicate<T> predicate = nullptr) {
        auto end = std::make_shared<CancellationTokenSource>(CancellationTokenSource::LinkedTo({token}));
        Subscribe(std::move(handler), end->Token(), std::move(predicate));
        return Subscription([end = std::move(end)] { end->Cancel(); });
    }
    /// Awaits the handler each time; what comes meanwhile passes it by. Where nothing may be lost, as in a
    /// chat, let a task read what Subscribe writes into an AsyncQueue:
    ///
    ///     m.Messages->Subscribe<ChatPost>([this](ChatPost& post) { m_posts.Write(&post); }, Cts.Token());
    ///     TaskUtils::HVForgetWithCancelling(ForEach(m_posts.ReadAll(Cts.Token()), [this](Ref<ChatPost> post)
    ///     {
    ///         return Show(std::move(post));
    ///     }));
    template <class T>
    void SubscribeAwait(std::function<Task<>(T&)> handler, CancellationToken token,
                        Predicate<T> predicate = nullptr) {
        Deliver(
            Wanted<T>(std::move(predicate)),
            [handler = std::move(handler)](Message& message) { return handler(static_cast<T&>(message)); },
            std::move(token));
    }

 protected:
    struct MessageFilter {
        const RecordType& Type;
        std::function<bool(Message&)> Accepts;  // all where there is none
    };

    virtual Task<Ref<Message>> Receive(MessageFilter filter, CancellationToken token, Milliseconds timeout,
                                       Options options) = 0;
    virtual Task<Ref<Message>> ReceiveNotMandatory(MessageFilter filter, CancellationToken token,
                                                   Milliseconds timeout) = 0;
    virtual Task<Ref<Message>> SendAndReceive(Ref<Message> message, MessageFilter filter,
                                              CancellationToken token, Milliseconds timeout,
                                              Options options) = 0;
    virtual Task<Ref<Message>> SendNotMandatoryAndReceive(Ref<Message> message, MessageFilter filter,
                                                          CancellationToken token, Milliseconds timeout) = 0;
    virtual void Deliver(MessageFilter filter, std::function<Task<>(Message&)> handler,
                         CancellationToken token) = 0;

 private:
    template <class T>
    static MessageFilter Wanted(Predicate<T> predicate) {
        if (!predicate) return {T::Record, nullptr};
        return {T::Record, [predicate = std::move(predicate)](Message& message) {
                    return predicate(static_cast<T&>(message));
                }};
    }
    template <class T>
    static Task<Ref<T>> Cast(Task<Ref<Message>> message) {
        co_return boost::static_pointer_cast<T>(co_await std::move(message));
    }
};

}  // namespace zarn::net
