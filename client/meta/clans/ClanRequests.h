#pragma once
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "core/tasks/Disposable.h"
#include "platform/tasks/Waits.h"

namespace zarn::clans {

/// Through this all features of clans ask the server. The requests of one class follow on each other, because
/// their answers are told apart by nothing else. Cancelling ends only the wait: the answer comes all the
/// same, and must not pass for that of the next request.
class ClanRequests final : public DisposableWithCts {
 public:
    explicit ClanRequests(std::shared_ptr<net::IServerMessagesService> messages)
        : m_messages(std::move(messages)) {}

    /// Gives the answer, whatever it says.
    template <class Request>
    Task<Ref<typename Request::Answer>> AskForAny(Ref<Request> request, CancellationToken token) {
        return WithCancellation(AskInTurn(std::move(request), token), token);
    }
    /// Throws where the server has not agreed.
    template <class Reject = ServerNotConfirmedException, class Request>
    Task<Ref<typename Request::Answer>> Ask(Ref<Request> request, CancellationToken token) {
        const auto answer = co_await AskForAny(std::move(request), std::move(token));
        MessageHelper::ThrowIfNotConfirmed<Reject>(*answer);
        co_return answer;
    }

 private:
    template <class Request>
    Task<Ref<typename Request::Answer>> AskInTurn(Ref<Request> request, CancellationToken token) {
        const auto end = std::make_shared<TaskCompletionSource<>>();
        const Subscription ending([end] { end->TrySetResult(); });
        const auto before = std::exchange(m_last[&Request::Record], end);
        if (before) co_await before->Task();
        token.ThrowIfCancellationRequested();
        co_return co_await m_messages->Ask(std::move(request), Cts.Token());
    }

    const std::shared_ptr<net::IServerMessagesService> m_messages;
    std::map<const RecordType*, std::shared_ptr<TaskCompletionSource<>>> m_last;
};

}  // namespace zarn::clans
