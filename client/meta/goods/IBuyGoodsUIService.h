#pragma once
#include <memory>

#include "platform/tasks/Cancellation.h"
#include "platform/tasks/Task.h"
#include "platform/values/Enum.h"

namespace zarn {
class ClientGoods;
}

namespace zarn::goods {

/// From where the player buys. It decides which ways to pay are offered.
ENUM(BuyGoodsInitiator, STORE = 1, OFFER = 2)

/// Buys anything, whatever it costs. The player is told of every refusal, so a caller has only its own view
/// to look after:
///
///     TaskUtils::HVForgetWithCancelling(m.Buying->BuyGoodsAsync(goods, Cts.Token()));
///
/// What was bought comes with the server's news and the queue of rewards.
class IBuyGoodsUIService {
 public:
    virtual ~IBuyGoodsUIService() = default;

    /// True where it is bought, or the page opens on which it is paid. The amount counts only for game money.
    /// Throws OperationCanceledException where the token ends it, or the phone's store does not answer.
    virtual Task<bool> BuyGoodsAsync(std::shared_ptr<ClientGoods> goods, CancellationToken token,
                                     BuyGoodsInitiator initiator = BuyGoodsInitiator::STORE,
                                     int amount = 1) = 0;
    /// Asks the player first. The token ends only the question; a purchase that has begun is waited for.
    virtual Task<bool> BuyGoodsWithConfirmAsync(std::shared_ptr<ClientGoods> goods, CancellationToken token,
                                                BuyGoodsInitiator initiator = BuyGoodsInitiator::STORE,
                                                int amount = 1) = 0;
};

}  // namespace zarn::goods
