/*
 * Waits until the repository's data is ready, and only then subscribes to ban changes, so that no
 * change is applied to data not yet loaded.
 */
#include "client/connector/services/ChatBanMessageService.h"

namespace zarn::net {

void ChatBanMessageService::Initialize() {
    m_readiness = m_repository->DataReady().Subscribe([this](bool isReady) {
        if (!isReady) return;
        m_news = m_messages->SubscribeUsing<ChatBanChangeNotification>(
            [repository = m_repository](ChatBanChangeNotification& news) {
                repository->UpdateBanEndDate(news);
            },
            Cts.Token());
    });
}

}  // namespace zarn::net
