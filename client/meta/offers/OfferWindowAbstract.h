#pragma once
#include "client/gui/elements/UIElement.h"

namespace zarn {
class ClientOffer;
}

namespace zarn::goods {
class ClientGoodsView;
}

namespace zarn::offers {

/// What every offer's window has in common, whatever it looks like.
class OfferWindowAbstract : public UIElement {
 public:
    using Cells = std::vector<Live<goods::ClientGoodsView>>;

    Event<> OnCloseButtonPressed;

    virtual void SetCurrentTime(std::string_view timeLeft) = 0;
    /// For testers.
    virtual void SetUpOfferId(bool isEnabled, int offerId) = 0;
    /// A cell for each sale of the offer.
    virtual Cells GetClientGoodsViews(const ClientOffer& offer) = 0;
};

}  // namespace zarn::offers
