/*
 * Gives the sign-in offer its place in the reward queue. AuthOfferQueue tells the sign-in code
 * through an event that the result of a battle against players has been handled, and accepts its
 * request for a dialog as a queue item. When that item's turn comes, AuthOfferHandler passes it to
 * the offer object, and the queue waits for the task that this returns.
 */
#include "client/logon/signin/SignInInstallers.h"
#include "client/logon/signin/SocialSignInOnMain.h"
#include "client/meta/queue/Installer.h"
#include "client/meta/queue/QueueHandlers.h"

namespace zarn::queue {
namespace {

using enum ReactiveQueueItemType;

class AuthOfferQueue final : public net::IAuthOfferQueue {
 public:
    explicit AuthOfferQueue(std::shared_ptr<ReactiveRewardsStorage> storage)
        : m_storage(std::move(storage)),
          m_handled(m_storage->LastHandledReactiveItem().Changes().Subscribe([this](const auto& handled) {
              if (handled.Item->Type == BattlePvPResult) BattlePvPResultHandled.Raise();
          })) {}

    void EnqueueAuthOfferDialog() override { m_storage->Enqueue(AuthOfferDialog); }

 private:
    const std::shared_ptr<ReactiveRewardsStorage> m_storage;
    // Must stay declared after m_storage: members are initialised in order of declaration, and the
    // subscription is made through that pointer.
    const Subscription m_handled;
};

class AuthOfferHandler final : public IReactiveQueueItemHandler {
 public:
    explicit AuthOfferHandler(std::shared_ptr<net::AuthOfferReactiveItemHandler> offer)
        : IReactiveQueueItemHandler(AuthOfferDialog), m_offer(std::move(offer)) {}

    Task<> HandleItemAsync(const ReactiveQueueItem&, CancellationToken token) override {
        return m_offer->HandleItemAsync(std::move(token));
    }

 private:
    const std::shared_ptr<net::AuthOfferReactiveItemHandler> m_offer;
};

}  // namespace

void UseAuthOffer(Container& scene) {
    scene.Bind<net::IAuthOfferQueue, AuthOfferQueue>();
    net::SocialAuthMainInstaller::UseSocialAuthOnMain(scene);
    scene.BindInterfacesTo<AuthOfferHandler>();
}

}  // namespace zarn::queue
