/*
 * Gives an offer's window its cells and its close event, and makes room for the icons around it.
 * The usual window collects the cells that its template already has and sorts them, while the
 * debug one fills a row with as many as the offer has sales. Either way a cell's place in the
 * result matches the place of its sale.
 */
#include "client/meta/offers/OfferWindowView.h"

#include "client/data/shop/ClientGoods.h"
#include "client/gui/lists/FillRow.h"
#include "client/meta/goods/ClientGoodsView.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::offers {
namespace {

const TemplateClass<OfferWindowView> kOfferWindowView;
const TemplateClass<DebugOfferWindowView> kDebugOfferWindowView;
const TemplateClass<OfferWindowContainerView> kOfferWindowContainerView;

}  // namespace

void OfferWindowView::OnCreated() {
    m_closeButton->OnSinglePressEvent.Add(this, [this] { OnCloseButtonPressed.Raise(); });
}

void OfferWindowView::SetUpOfferId(bool isEnabled, int offerId) {
    if (!m_offerId) return;
    m_offerId->Object().SetActive(isEnabled);
    m_offerId->SetText(fmt::format("OfferId:{0}", offerId));
}

OfferWindowAbstract::Cells OfferWindowView::GetClientGoodsViews(const ClientOffer&) {
    // Cells that are switched off are collected too.
    const auto found = Object().GetComponentsInChildren<goods::ClientGoodsView>(Inactive::Include);
    Cells cells(found.begin(), found.end());
    // Cells of equal Priority keep the order in which they were found: priorities 2, 1, 1 give the
    // second, the third, then the first.
    std::ranges::stable_sort(cells, {}, [](const auto& cell) { return cell->Priority; });
    return cells;
}

OfferWindowAbstract::Cells DebugOfferWindowView::GetClientGoodsViews(const ClientOffer& offer) {
    FillRow("Goods/Cell", offer.ClientGoods, m_cells, *m_row, [](const auto&, goods::ClientGoodsView&) {});
    // Relies on FillRow having left at least one cell in m_cells for each sale.
    return {m_cells.begin(), m_cells.begin() + std::ssize(offer.ClientGoods)};
}

void OfferWindowContainerView::SetCarouselActive(bool isActive) const {
    Carousel->SetActive(isActive);
    const float left = isActive ? m_carouselPanelOffset : 0;
    // Only the left edge moves; the other three offsets are passed back as they were.
    OfferWindowRoot->SetOffsets({left, OfferWindowRoot->OffsetMin().y}, OfferWindowRoot->OffsetMax());
}

void OfferWindowContainerView::DataParts(DataFields& data) {
    OrderedWindowAbstract::DataParts(data);
    data("CarouselPanelOffset", m_carouselPanelOffset);
}

}  // namespace zarn::offers
