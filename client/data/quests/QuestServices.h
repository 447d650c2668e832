#pragma once
#include "client/data/quests/QuestsRepository.h"

namespace zarn {

class Container;
class PersistentMainReadyToActModel;
namespace net {
class IServerMessagesService;
}

/// Asks the server for what follows on prize scales and groups of quests whose time is over, one request
/// after the other.
class RefreshQuestService final : public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<PersistentMainReadyToActModel> ReadyToAct;
        std::shared_ptr<QuestsRepository> Quests;
    };

    explicit RefreshQuestService(Needs needs) : m(std::move(needs)) {}

    /// Either list may be absent. Ends when the repository has the answer; a failure is only logged.
    Task<> SendRefreshQuestRequestAsync(List<int> prizeScaleIds, List<int> questGroupIds,
                                        CancellationToken token);

 private:
    const Needs m;
    bool m_isWaiting = false;
};

/// The quests of the main scene: their repository, its news and its refresher.
void UseQuests(Container& scene);

}  // namespace zarn
