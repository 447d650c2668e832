#pragma once
#include <map>
#include <vector>

#include "client/net/messages/IServerMessagesService.h"
#include "platform/tasks/Waits.h"

namespace zarn::net {

/// For tests of screens: the main server without a connection. A request that it has no answer for waits for
/// good.
///
///     const auto server = std::make_shared<net::TestMessages>();
///     server->Answer<UpgradeRequest>([](const UpgradeRequest&) { return New<UpgradeAnswer>(); });
///     Scene.Bind<net::IServerMessagesService>().FromInstance(server);
class TestMessages : public IServerMessagesService {
 public:
    /// The answer comes in the next frame.
    template <std::derived_from<Message> Request>
    void Answer(std::function<Ref<Message>(const Request&)> answer) {
        m_answers[Request::Record.Id] = [answer = std::move(answer)](const Message& request) {
            return answer(static_cast<const Request&>(request));
        };
    }
    /// Tells the client something that it has not asked for.
    void Tell(const Ref<Message>& news) {
        for (const Listener& listener : std::vector(m_listeners)) {
            if (!listener.End.IsCancellationRequested() && IsWanted(listener.Filter, *news))
                Forget(listener.Handle(*news));
        }
    }

    Task<> SendAsync(Ref<Message> message, CancellationToken, Options) override {
        co_await Take(message, {});
    }
    Task<> SendNotMandatoryAsync(Ref<Message> message, CancellationToken) override {
        co_await Take(message, {});
    }

 protected:
    Task<Ref<Message>> Receive(MessageFilter filter, CancellationToken token, Milliseconds,
                               Options) override {
        TaskCompletionSource<Ref<Message>> received;
        const CancellationTokenSource end = CancellationTokenSource::LinkedTo({token});
        Deliver(
            std::move(filter),
            [&received](Message& message) -> Task<> {
                received.TrySetResult(&message);
                co_return;
            },
            end.Token());
        co_return co_await WithCancellation(received.Task(), token);
    }
    Task<Ref<Message>> ReceiveNotMandatory(MessageFilter filter, CancellationToken token,
                                           Milliseconds timeout) override {
        return Receive(std::move(filter), std::move(token), timeout, {});
    }
    Task<Ref<Message>> SendAndReceive(Ref<Message> message, MessageFilter filter, CancellationToken token,
                                      Milliseconds timeout, Options options) override {
        if (Ref<Message> answer = co_await Take(message, token)) co_return answer;
        co_return co_await Receive(std::move(filter), std::move(token), timeout, options);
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
        return &message.recordType() == &filter.Type && (!filter.Accepts || filter.Accepts(message));
    }
    Task<Ref<Message>> Take(Ref<Message> request, CancellationToken token) {
        const auto found = m_answers.find(request->recordType().Id);
        if (found == m_answers.end()) co_return nullptr;
        co_await NextFrame(token);
        co_return found->second(*request);
    }

    std::map<int, std::function<Ref<Message>(const Message&)>> m_answers;
    std::vector<Listener> m_listeners;
};

}  // namespace zarn::net
