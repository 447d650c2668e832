/*
 * Plays the server's side of the reward exchange in memory. Announce stores a reward's content and
 * tells the listeners that Deliver registered; the code under test then asks for the reward's
 * info, receives the content and at last requests that it be given. The info request must come
 * before Receive, because it sets m_asked, which selects the content to hand out.
 */
#pragma once
#include <map>

#include "client/net/messages/IServerMessagesService.h"
#include "shared/protocol/rewards/ReactiveRewards.h"

namespace zarn::queue {

/// For tests: a server that keeps rewards until the player has seen them.
class TestRewardServer : public net::IServerMessagesService {
 public:
    /// The reward's id is the number of those before it.
    void Announce(int kind, Ref<Message> content) {
        const auto item = New<ReactiveRewardItem>(static_cast<int>(m_contents.size()),
                                                  New<ReactiveRewardTypes>(kind, "", ""), DateTime());
        // Stored before the news goes out, since a listener may ask for it at once. The id equals
        // the index here: the first reward is 0, the second 1.
        m_contents.push_back(std::move(content));
        Tell(*New<NewReactiveRewardItems>(List<Ref<ReactiveRewardItem>>{item}));
    }
    void Tell(Message& news) {
        for (const auto& listener : m_listeners) {
            // Record types are compared by address, so the type must match exactly. Cancelled
            // listeners stay in the list and are passed over.
            if (&listener.Filter.Type == &news.recordType() && !listener.Token.IsCancellationRequested())
                Forget(listener.Handle(news));
        }
    }

    /// Answers requests of the class; those for rewards have answers from the beginning.
    template <class Request>
    void Answer(std::function<Ref<typename Request::Answer>(Request&)> answer) {
        // The key is the address of the class's record type, the same one SendAndReceive looks up.
        // A second answer for a class replaces the first.
        m_answers[&Request::Record] = [answer = std::move(answer)](Message& request) -> Ref<Message> {
            return answer(static_cast<Request&>(request));
        };
    }

    // Goes into each info answer, so a test can set it to try another outcome.
    int InfoStatus = 0;
    // The ids of the rewards requested to be given, in order and with repeats, so a test can see
    // if one was requested twice.
    std::vector<int> Given;

 private:
    struct Listener {
        MessageFilter Filter;
        std::function<Task<>(Message&)> Handle;
        CancellationToken Token;
    };

    Task<Ref<Message>> SendAndReceive(Ref<Message> message, MessageFilter, CancellationToken, Milliseconds,
                                      Options) override {
        if (const auto* info = dynamic_cast<const ReactiveRewardInfoRequest*>(message.get())) {
            m_asked = info->Item->Id;
            const auto answer = New<ReactiveRewardInfoAnswer>();
            answer->Status = InfoStatus;
            co_return answer;
        }
        if (const auto* give = dynamic_cast<const ReactiveRewardGiveRequest*>(message.get())) {
            Given.push_back(give->Item->Id);
            co_return New<ReactiveRewardGiveAnswer>();
        }
        // Throws std::out_of_range for a request that no test has given an answer for.
        co_return m_answers.at (&message->recordType())(*message);
    }
    Task<Ref<Message>> Receive(MessageFilter filter, CancellationToken token, Milliseconds,
                               Options) override {
        // Throws if no reward with that id was announced.
        const Ref<Message> content = m_contents.at(m_asked);
        if (&content->recordType() == &filter.Type) co_return content;
        // Content of another type never arrives, so the wait lasts until the token is cancelled.
        // The timeout is ignored.
        co_await WaitUntil([] { return false; }, token);
        co_return nullptr;
    }
    void Deliver(MessageFilter filter, std::function<Task<>(Message&)> handler,
                 CancellationToken token) override {
        m_listeners.push_back({std::move(filter), std::move(handler), std::move(token)});
    }
    // Messages that expect no answer are dropped and leave no trace for a test.
    Task<> SendAsync(Ref<Message>, CancellationToken, Options) override { co_return; }
    Task<> SendNotMandatoryAsync(Ref<Message>, CancellationToken) override { co_return; }
    Task<Ref<Message>> ReceiveNotMandatory(MessageFilter filter, CancellationToken token,
                                           Milliseconds timeout) override {
        return Receive(std::move(filter), std::move(token), timeout, Options::None);
    }
    Task<Ref<Message>> SendNotMandatoryAndReceive(Ref<Message> message, MessageFilter filter,
                                                  CancellationToken token, Milliseconds timeout) override {
        return SendAndReceive(std::move(message), std::move(filter), std::move(token), timeout,
                              Options::None);
    }

    std::vector<Ref<Message>> m_contents;
    std::vector<Listener> m_listeners;
    std::map<const RecordType*, std::function<Ref<Message>(Message&)>> m_answers;
    int m_asked = 0;
};

}  // namespace zarn::queue
