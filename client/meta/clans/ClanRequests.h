#pragma once
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "core/tasks/Disposable.h"

namespace zarn::clans {

/// Through this all features of clans ask the server. The end of the scene cancels what is under way.
class ClanRequests final : public DisposableWithCts {
 public:
    explicit ClanRequests(std::shared_ptr<net::IServerMessagesService> messages)
        : m_messages(std::move(messages)) {}

    /// Gives the answer, whatever it says.
    template <class Request>
    Task<Ref<typename Request::Answer>> AskForAny(Ref<Request> request, CancellationToken token) {
        const CancellationTokenSource end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
        co_return co_await m_messages->Ask(std::move(request), end.Token());
    }
    /// Throws where the server has not agreed.
    template <class Reject = ServerNotConfirmedException, class Request>
    Task<Ref<typename Request::Answer>> Ask(Ref<Request> request, CancellationToken token) {
        const auto answer = co_await AskForAny(std::move(request), std::move(token));
        MessageHelper::ThrowIfNotConfirmed<Reject>(*answer);
        co_return answer;
    }

 private:
    const std::shared_ptr<net::IServerMessagesService> m_messages;
};

}  // namespace zarn::clans
