#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/layers/OrderedWindowAbstract.h"
#include "client/gui/widgets/Countdown.h"
#include "client/meta/offers/MiniPromo.h"
#include "client/meta/offers/OfferWindowAbstract.h"
#include "platform/scene/NotCopied.h"

namespace zarn::offers {

/// The usual window of an offer. Its template has a cell for each sale: those with lower priorities belong to
/// the earlier ones.
class OfferWindowView : public OfferWindowAbstract {
 public:
    void SetCurrentTime(std::string_view timeLeft) override { m_timer->SetTime(timeLeft); }
    void SetUpOfferId(bool isEnabled, int offerId) override;
    Cells GetClientGoodsViews(const ClientOffer& offer) override;

 protected:
    void OnCreated() override;

 private:
    Part<UIButton> m_closeButton{this, "CloseOffer"};
    Part<TimerView> m_timer{this, "TimeLeft"};
    OptionalPart<TextLabel> m_offerId{this, "OfferId"};
};

/// Shows testers the sales of an offer that cannot be shown otherwise.
class DebugOfferWindowView final : public OfferWindowView {
 public:
    Cells GetClientGoodsViews(const ClientOffer& offer) override;

 private:
    Part<RectTransform> m_row{this, "Cells"};
    NotCopied<std::vector<Live<goods::ClientGoodsView>>> m_cells;
};

/// What is around the window of the offer on display: the icons of all offers that have one.
class OfferWindowContainerView final : public OrderedWindowAbstract {
 public:
    Part<OfferMiniPromoPanelView> Carousel{this, "Carousel"};
    /// Offers' windows are made below it.
    Part<RectTransform> OfferWindowRoot{this, "Offer"};

    /// Makes room for the icons, or takes it back.
    void SetCarouselActive(bool isActive) const;
    void DataParts(DataFields& data);

 private:
    float m_carouselPanelOffset = 0;
};

}  // namespace zarn::offers
