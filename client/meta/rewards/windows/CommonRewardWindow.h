#pragma once
#include <memory>

#include "platform/tasks/Task.h"
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

namespace zarn {
class Container;
struct ProductItem;
class ScreenDispatcher;
}  // namespace zarn

namespace zarn::rewards {

class CommonRewardsPrepareUtility;

/// A window with all that the player has just got, one card after the other, and how many he has now.
class CommonRewardWindowUIService {
 public:
    CommonRewardWindowUIService(std::shared_ptr<ScreenDispatcher> screens,
                                std::shared_ptr<CommonRewardsPrepareUtility> rewards)
        : m_screens(std::move(screens)), m_rewards(std::move(rewards)) {}

    /// Ends when the player has closed the window; what others want to show waits until then. The token ends
    /// only the wait.
    Task<> ShowCommonRewardWindow(List<Ref<ProductItem>> products, bool isPurchase, CancellationToken token);

 private:
    const std::shared_ptr<ScreenDispatcher> m_screens;
    const std::shared_ptr<CommonRewardsPrepareUtility> m_rewards;
    bool m_isOpening = false;
};

void UseCommonRewardWindow(Container& scene);

}  // namespace zarn::rewards
