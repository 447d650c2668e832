#include "client/meta/pass/PrizeStepViews.h"

#include "client/gui/layers/ViewLoader.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::pass {
namespace {

const TemplateClass<BattlePassItemLevelView> kBattlePassItemLevelView;
const TemplateClass<BPPrizeStepsListAdapter> kBPPrizeStepsListAdapter;
const TemplateClass<BPPrizeStepsPanelView> kBPPrizeStepsPanelView;

BattlePassItemLevelView& ViewOf(const ViewsHolder& holder) {
    return *Live(holder.Root().GetComponent<BattlePassItemLevelView>());
}

}  // namespace

void BattlePassItemLevelView::SetState(bool isSelected, bool isPassed) const {
    m_selected->SetActive(isSelected);
    m_passed->SetActive(isPassed);
    // The button for points reaches over the next level.
    isSelected ? GetTransform().SetAsLastSibling() : GetTransform().SetAsFirstSibling();
}

void BattlePassItemLevelView::SetNextLevelCost(int cost) const {
    BuyPointsButton->Object().SetActive(cost > 0);
    Live(BuyPointsButton->Caption())->SetText(fmt::format("{} <sprite name=\"icon_gems\">", cost));
}

void BattlePassItemLevelView::SetNextLevelBuyPointsPosition(float fromEdge) const {
    RectTransform& button = RectOf(*BuyPointsButton);
    button.SetAnchoredPosition({fromEdge + button.Size().x / 2, button.AnchoredPosition().y});
}

void BPPrizeStepsListAdapter::OnCreated() {
    RecyclingList::OnCreated();
    m_rewardCounts = ItemStore<int>(*this);
}

void BPPrizeStepsListAdapter::Clear() {
    HVLogger::Info("BPPrizeStepsListAdapter.Clear");
    SetItems({});
}

void BPPrizeStepsListAdapter::CollectItemsSizes(std::vector<double>& sizes) {
    for (int i = 0; i < m_rewardCounts.Count(); ++i) {
        const int count = m_rewardCounts[i];
        sizes[i] = count >= 4   ? m_fourPrizeStepWidth
                   : count >= 2 ? m_extendedPrizeStepWidth
                                : m_defaultPrizeStepWidth;
    }
}

std::shared_ptr<ViewsHolder> BPPrizeStepsListAdapter::CreateViewsHolder(int index) {
    const auto holder = std::make_shared<ViewsHolder>();
    holder->Init(ViewTemplate("Pass/Level"), Scroll().Content(), index);
    return holder;
}

void BPPrizeStepsListAdapter::UpdateViewsHolder(ViewsHolder& holder) {
    Filling.Raise(ViewOf(holder), holder.ItemIndex);
}

void BPPrizeStepsListAdapter::OnBeforeRecycle(ViewsHolder& holder, int newIndex) {
    if (newIndex < 0) Emptying.Raise(ViewOf(holder));
}

void BPPrizeStepsListAdapter::DataParts(DataFields& data) {
    data("DefaultWidth", m_defaultPrizeStepWidth);
    data("ExtendedWidth", m_extendedPrizeStepWidth);
    data("FourWidth", m_fourPrizeStepWidth);
    if (const auto padding = data.Get<float>("Padding")) Padding.Left = Padding.Right = *padding;
}

void BPPrizeStepsPanelView::SetIsPremium(bool isPremium) const {
    BuyPremiumButton->Object().SetActive(!isPremium);
    m_premiumActive->SetActive(isPremium);
}

void BPPrizeStepsPanelView::SetTimer(std::optional<std::string> time) const {
    m_timer->SetActive(time.has_value());
    if (time) m_time->SetText(*time);
}

}  // namespace zarn::pass
