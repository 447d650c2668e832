/*
 * Takes the place of the message service in tests and keeps everything in memory. A request waits
 * for a frame and then goes to the answer registered for its class or, without one, to the server
 * of the player. Answers and whatever the player's OnMessage reports go through Tell to the
 * listeners. Receive is built on such a listener too, one that completes a task. Listeners are
 * only ever added, and one ends when its token is cancelled.
 */
#pragma once
#include <map>
#include <vector>

#include "client/net/messages/IServerMessagesService.h"
#include "platform/tasks/Waits.h"
#include "server/testing/TestServer.h"

namespace zarn::net {

/// For tests of screens: the way to the main server without a connection. That is our own server, where a
/// player is given; the test can answer in its place. A request that nobody answers waits for good.
///
///     TestAppWithData App;
///     const auto messages = std::make_shared<net::TestMessages>(App.Player);
///     messages->Answer<UpgradeRequest>([](const UpgradeRequest&) { return New<UpgradeAnswer>(); });
///     Scene.Bind<net::IServerMessagesService>().FromInstance(messages);
class TestMessages : public IServerMessagesService {
 public:
    explicit TestMessages(std::shared_ptr<server::DirectPlayer> player = nullptr)
        : m_player(std::move(player)) {
        if (m_player) m_player->OnMessage = [this](const Ref<Message>& message) { Tell(message); };
    }
    ~TestMessages() override {
        // The handler holds a bare pointer to this object, while the player is shared and may live
        // longer. Left in place, it would be called on a destroyed object.
        if (m_player) m_player->OnMessage = nullptr;
    }

    /// The answer comes in the next frame.
    template <std::derived_from<Message> Request>
    void Answer(std::function<Ref<Message>(const Request&)> answer) {
        // A second answer for the same class replaces the first. The cast below relies on the key:
        // only requests with this record's id get here.
        m_answers[Request::Record.Id] = [answer = std::move(answer)](const Message& request) {
            return answer(static_cast<const Request&>(request));
        };
    }
    /// Tells the client something that it has not asked for.
    void Tell(const Ref<Message>& news) {
        // Goes through a copy, because a handler may call Deliver and so make the vector move its
        // elements. A listener added that way does not get the current message.
        for (const Listener& listener : std::vector(m_listeners)) {
            if (!listener.End.IsCancellationRequested() && IsWanted(listener.Filter, *news))
                Forget(listener.Handle(*news));
        }
    }

    Task<> SendAsync(Ref<Message> message, CancellationToken, Options) override {
        // The caller's token is not passed on, so cancelling it does not keep the message from
        // being answered.
        return Take(std::move(message), {});
    }
    Task<> SendNotMandatoryAsync(Ref<Message> message, CancellationToken) override {
        return Take(std::move(message), {});
    }

 protected:
    // The timeout is ignored: without a matching message only the token ends the wait.
    Task<Ref<Message>> Receive(MessageFilter filter, CancellationToken token, Milliseconds,
                               Options) override {
        // Shared with the handler, which stays in the list after this coroutine has ended.
        const auto received = std::make_shared<TaskCompletionSource<Ref<Message>>>();
        Deliver(
            std::move(filter),
            [received](Message& message) -> Task<> {
                // The listener also hears later messages that match; trying to set the result
                // leaves the first one in place.
                received->TrySetResult(&message);
                co_return;
            },
            token);
        co_return co_await WithCancellation(received->Task(), token);
    }
    Task<Ref<Message>> ReceiveNotMandatory(MessageFilter filter, CancellationToken token,
                                           Milliseconds timeout) override {
        return Receive(std::move(filter), std::move(token), timeout, {});
    }
    Task<Ref<Message>> SendAndReceive(Ref<Message> message, MessageFilter filter, CancellationToken token,
                                      Milliseconds timeout, Options options) override {
        // Whoever has asked goes on with the answer before what follows it is told.
        Task<Ref<Message>> answer = Receive(std::move(filter), token, timeout, options);
        Forget(Take(std::move(message), std::move(token)));
        return answer;
    }
    Task<Ref<Message>> SendNotMandatoryAndReceive(Ref<Message> message, MessageFilter filter,
                                                  CancellationToken token, Milliseconds timeout) override {
        return SendAndReceive(std::move(message), std::move(filter), std::move(token), timeout, {});
    }
    void Deliver(MessageFilter filter, std::function<Task<>(Message&)> handler,
                 CancellationToken token) override {
        m_listeners.push_back({std::move(filter), std::move(handler), std::move(token)});
    }

 private:
    struct Listener {
        MessageFilter Filter;
        std::function<Task<>(Message&)> Handle;
        CancellationToken End;
    };

    static bool IsWanted(const MessageFilter& filter, Message& message) {
        // Classes are compared by the address of their record, so only the exact class matches. An
        // empty Accepts lets all messages of that class through.
        return &message.recordType() == &filter.Type && (!filter.Accepts || filter.Accepts(message));
    }
    Task<> Take(Ref<Message> request, CancellationToken token) {
        // Without this frame the answer would be told inside the sending call, before a caller who
        // sends first and receives afterwards is listening.
        co_await NextFrame(token);
        if (const auto found = m_answers.find(request->recordType().Id); found != m_answers.end()) {
            // A registered answer may return null to leave the request unanswered; the player's
            // server is not asked then.
            if (const Ref<Message> answer = found->second(*request)) Tell(answer);
        } else if (m_player) {
            m_player->Server.Answer(*m_player, *request);
        }
    }

    const std::shared_ptr<server::DirectPlayer> m_player;
    std::map<int, std::function<Ref<Message>(const Message&)>> m_answers;
    std::vector<Listener> m_listeners;
};

}  // namespace zarn::net
