/*
 * Binds the reward window and the reward hint into a scene, together with one handler for each of
 * three kinds of queued rewards. A handler chooses by the number of items in the notification:
 * none ends it at once, several are shown in the window, and a single one is left as a hint for
 * later.
 */
#include "client/meta/rewards/Installer.h"

#include "client/meta/queue/QueueHandlers.h"
#include "client/meta/rewards/windows/CommonRewardWindow.h"
#include "client/meta/rewards/windows/RewardHint.h"
#include "shared/protocol/rewards/RewardMessages.h"

namespace zarn::rewards {
namespace {

using queue::ReactiveQueueItemType;

/// What the support has given, or an offer or a purchase has brought. Several things get a window, one gets
/// a hint.
class ReactiveRewardHandlerCommon final : public queue::ReactiveRewardBehavior<CommonRewardNotification> {
 public:
    ReactiveRewardHandlerCommon(ReactiveQueueItemType type,
                                std::shared_ptr<net::IServerMessagesService> messages,
                                std::shared_ptr<CommonRewardWindowUIService> window,
                                std::shared_ptr<RewardHintUIService> hint,
                                std::shared_ptr<CommonRewardsPrepareUtility> rewards)
        : ReactiveRewardBehavior(type, std::move(messages)),
          m_window(std::move(window)),
          m_hint(std::move(hint)),
          m_rewards(std::move(rewards)) {}

 private:
    Task<> HandleRewardAsync(Ref<CommonRewardNotification> reward, CancellationToken token) override {
        const List<Ref<ProductItem>>& items = reward->Products->ProductItems;
        if (items.Count() == 0) co_return;
        if (items.Count() > 1) {
            // The handler waits here until the window's task ends, and leaves
            // ActionAfterItemHandling unset.
            co_await m_window->ShowCommonRewardWindow(items, /*isPurchase=*/true, token);
            co_return;
        }
        // What the player will hold then is counted before it comes.
        const CommonRewardData data = m_rewards->GetCommonRewardByProductItem(items[0]);
        // The hint is not shown here but stored as an action. The data is copied into it, since
        // the local one is gone when it runs; the handler itself is held by a bare pointer and
        // must outlive the action.
        ActionAfterItemHandling = [this, data] { m_hint->ShowRewardHint(std::vector{data}); };
    }

    const std::shared_ptr<CommonRewardWindowUIService> m_window;
    const std::shared_ptr<RewardHintUIService> m_hint;
    const std::shared_ptr<CommonRewardsPrepareUtility> m_rewards;
};

}  // namespace

void UseRewardWindows(Container& scene) {
    UseCommonRewardWindow(scene);
    UseRewardHint(scene);
    // The same class is bound three times and differs only in the type given here; the container
    // supplies the other constructor arguments.
    for (const auto type : {ReactiveQueueItemType::Command, ReactiveQueueItemType::OfferReward,
                            ReactiveQueueItemType::Purchase})
        scene.BindInterfacesTo<ReactiveRewardHandlerCommon>().WithArguments(type);
}

}  // namespace zarn::rewards
