#include "client/meta/rewards/windows/RewardsWindow.h"

#include "client/gui/texts/Localization.h"
#include "client/gui/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::rewards {
namespace {

using Result = UIDialogWindowResult;

const TemplateClass<UniversalRewardsWindowView> kUniversalRewardsWindowView;

}  // namespace

struct UniversalRewardsWindow::RewardsDataToGo : IDataToGo {
    FillRow Fill;
    LocalizationStringIds Header, Button;
};

Task<Result> UniversalRewardsWindow::ShowWindowAsync(List<Ref<ProductItem>> items, CommonRewardSource source,
                                                     LocalizationStringIds header,
                                                     LocalizationStringIds button, bool showNewIcons,
                                                     CancellationToken token) {
    const CommonRewardFlags flags =
        showNewIcons ? CommonRewardFlags::ShowHintOnSingleTap | CommonRewardFlags::NewSystemComponents
                     : CommonRewardFlags::ShowHintOnSingleTap;
    const FillRow fill = [pool = m.Rewards, items, source, flags](Transform& row) {
        auto cards = pool->SpawnRewards(row, items, source, {RewardSize::Big, flags});
        return [pool, cards = std::move(cards)]() mutable { pool->DeSpawnRewards(cards); };
    };
    return ShowWindowAsync(fill, header, button, std::move(token));
}

Task<Result> UniversalRewardsWindow::ShowWindowAsync(FillRow fill, LocalizationStringIds header,
                                                     LocalizationStringIds button, CancellationToken token) {
    const auto data = std::make_shared<RewardsDataToGo>();
    data->Fill = std::move(fill);
    data->Header = header;
    data->Button = button;
    return AskAsync(data, std::move(token));
}

Task<> UniversalRewardsWindow::HandleProductsAsync(Ref<Products> products, CancellationToken token) {
    if (!products || products->ProductItems.Count() == 0) co_return;
    const auto items =
        m.Order->Sort(m.UniversalRewards->GetSpecificRewardsByUniversal(products->ProductItems));
    co_await ShowWindowAsync(items, CommonRewardSource::Other, LocalizationStringIds::REWARDS_RECEIVED,
                             LocalizationStringIds::CONTINUE, true, std::move(token));
}

void UniversalRewardsWindow::SetDataToGo(const std::shared_ptr<const IDataToGo>& data) {
    m_data = std::dynamic_pointer_cast<const RewardsDataToGo>(data);
}

void UniversalRewardsWindow::OnOpening(UniversalRewardsWindowView& view) {
    if (!m_data) return CloseWindow();
    view.HeaderText->SetText(Localized(m_data->Header));
    Live(view.OkButton->Caption())->SetText(Localized(m_data->Button));
    m_emptyRow = m_data->Fill(view.Rewards->Row());
    view.Rewards->PrepareIfHasHiddenRewards();
    WhileOpen += view.OkButton->OnSinglePressEvent.Subscribe([this] { Accept(); });
}

void UniversalRewardsWindow::OnClosing(UniversalRewardsWindowView&) {
    HVSafeInvoke(std::exchange(m_emptyRow, nullptr));
    m_data = nullptr;
}

}  // namespace zarn::rewards
