/*
 * Shows rewards in a window and answers whether the player accepted them. A request travels as a
 * RewardsRow: its Fill is run only when the window opens, in OnAsking, and returns the function
 * that empties the row, which is kept in m_emptyRow until OnAnswered runs it.
 */
#include "client/meta/rewards/windows/RewardsWindow.h"

#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::rewards {
namespace {

using Result = UIDialogWindowResult;

const TemplateClass<UniversalRewardsWindowView> kUniversalRewardsWindowView;

}  // namespace

Task<Result> UniversalRewardsWindow::ShowWindowAsync(List<Ref<ProductItem>> items, CommonRewardSource source,
                                                     LocalizationStringIds header,
                                                     LocalizationStringIds button, bool showNewIcons,
                                                     CancellationToken token) {
    const CommonRewardFlags flags =
        showNewIcons ? CommonRewardFlags::ShowHintOnSingleTap | CommonRewardFlags::NewSystemComponents
                     : CommonRewardFlags::ShowHintOnSingleTap;
    // The function owns the items and shares the pool, because it may run after this call has
    // returned.
    const auto fill = [pool = m.Rewards, items = std::move(items), source, flags](Transform& row) {
        auto cards = pool->SpawnRewards(row, items, source, {RewardSize::Big, flags});
        // The spawned cards move into the clean-up function, so exactly those go back to the pool.
        // It is mutable because the pool gets the list as one it may change.
        return [pool, cards = std::move(cards)]() mutable { pool->DeSpawnRewards(cards); };
    };
    return AskAsync({fill, header, button}, std::move(token));
}

Task<> UniversalRewardsWindow::HandleProductsAsync(Ref<Products> products, CancellationToken token) {
    if (!products || products->ProductItems.Count() == 0) co_return;
    const auto items =
        m.Order->Sort(m.UniversalRewards->GetSpecificRewardsByUniversal(products->ProductItems));
    // The answer is dropped: for received products, pressing the button and closing the window
    // mean the same.
    co_await ShowWindowAsync(items, CommonRewardSource::Other, LocalizationStringIds::REWARDS_RECEIVED,
                             LocalizationStringIds::CONTINUE, true, std::move(token));
}

void UniversalRewardsWindow::OnAsking(UniversalRewardsWindowView& view, const RewardsRow& row) {
    SetLocalizedText(*view.HeaderText, row.Header);
    SetLocalizedText(*Live(view.OkButton->Caption()), row.Button);
    m_emptyRow = row.Fill(view.Rewards->Row());
    // Has to follow Fill, as there are no cards to look at before.
    view.Rewards->PrepareIfHasHiddenRewards();
    WhileOpen += view.OkButton->OnSinglePressEvent.Subscribe([this] { Accept(); });
}

void UniversalRewardsWindow::OnAnswered(UniversalRewardsWindowView&) {
    // The member is emptied before the call, so the same cards cannot be given back twice.
    HVSafeInvoke(std::exchange(m_emptyRow, nullptr));
}

}  // namespace zarn::rewards
