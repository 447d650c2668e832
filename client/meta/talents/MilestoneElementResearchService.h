#pragma once
#include "core/tasks/Disposable.h"
#include "platform/tasks/Task.h"

namespace zarn {
class ResearchedMilestoneElementsRepository;
}  // namespace zarn
namespace zarn::net {
class IServerMessagesService;
}  // namespace zarn::net

namespace zarn::talents {

/// Researches cells of the tree of talents. The player pays with the server's answer; whatever shows the tree
/// or the purse follows by itself.
class MilestoneElementResearchService final : public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<ResearchedMilestoneElementsRepository> Researched;
    };

    explicit MilestoneElementResearchService(Needs needs) : m(std::move(needs)) {}

    /// Throws ServerNotConfirmedException where the server refuses.
    Task<> ResearchMilestoneElementAsync(int milestoneElementId, CancellationToken token);

 private:
    const Needs m;
};

}  // namespace zarn::talents
