/*
 * Links server messages to the stored chat ban once Initialize is called; the object shares
 * ownership of both sides and holds the subscriptions between them.
 */
#pragma once
#include "client/data/account/ChatRepositories.h"
#include "client/net/messages/IServerMessagesService.h"
#include "core/tasks/Disposable.h"
#include "shared/protocol/chat/ChatMessages.h"

namespace zarn::net {

/// Brings the server's news of the player's chat ban to their keeper.
class ChatBanMessageService : public IInitializable, public DisposableWithCts {
 public:
    ChatBanMessageService(std::shared_ptr<IServerMessagesService> messagesService,
                          std::shared_ptr<PersistentChatBanRepository> chatBanRepository)
        : m_messages(std::move(messagesService)), m_repository(std::move(chatBanRepository)) {}

    void Initialize() override;

 private:
    // The news subscription was given the token of Cts; the one for readiness has no token, so it
    // is released here.
    void DisposeInternal() override { m_readiness = {}; }

    std::shared_ptr<IServerMessagesService> m_messages;
    std::shared_ptr<PersistentChatBanRepository> m_repository;
    Subscription m_readiness, m_news;
};

}  // namespace zarn::net
