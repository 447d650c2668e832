#pragma once
#include "client/gui/layers/AskingWindowLayer.h"
#include "client/gui/lists/UnseenRewardsCountView.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/meta/rewards/CommonRewardsPrepareUtility.h"

namespace zarn::rewards {

/// Template "Rewards/Received".
class UniversalRewardsWindowView final : public OrderedWindowAbstract {
 public:
    Part<TextLabel> HeaderText{this, "Title"};
    Part<UIButton> OkButton{this, "Ok"};
    Part<UnseenRewardsCountView> Rewards{this, "Rewards"};
};

struct RewardsRow {
    /// Puts something into the row, and gives what takes it away again.
    std::function<std::function<void()>(Transform& row)> Fill;
    LocalizationStringIds Header, Button;
};

/// Shows a row of cards, or of sets of them, under a header and over a button of the caller's, and tells
/// whether that was pressed. A new row takes the place of one that is shown. What the player has just got is
/// announced by the CommonRewardWindow: that presents one card after the other, with what he has now.
class UniversalRewardsWindow final : public AskingWindowLayer<UniversalRewardsWindowView, RewardsRow> {
 public:
    struct Services {
        std::shared_ptr<CommonRewardsPool> Rewards;
        std::shared_ptr<CommonRewardsPrepareUtility> Order;
        std::shared_ptr<UniversalRewardsRepository> UniversalRewards;
    };

    UniversalRewardsWindow(const Needs& needs, Services services)
        : AskingWindowLayer(needs, {.Location = LocationType::UniversalReward,
                                    .Depth = GUIManagedWindowDepth::ImportantWindow,
                                    .DeactivateOtherWindows = true,
                                    .BlurBackground = true}),
          m(std::move(services)) {}

    /// Cancel where the player closes it without the button, or the token is cancelled.
    Task<UIDialogWindowResult> ShowWindowAsync(List<Ref<ProductItem>> items, CommonRewardSource source,
                                               LocalizationStringIds header, LocalizationStringIds button,
                                               bool showNewIcons, CancellationToken token);
    Task<UIDialogWindowResult> ShowWindowAsync(RewardsRow row, CancellationToken token) {
        return AskAsync(std::move(row), std::move(token));
    }
    /// What the player has just received, in the usual order. Ends when the window closes, at once for
    /// nothing.
    Task<> HandleProductsAsync(Ref<Products> products, CancellationToken token);

 private:
    void OnAsking(UniversalRewardsWindowView& view, const RewardsRow& row) override;
    void OnAnswered(UniversalRewardsWindowView& view) override;

    const Services m;
    std::function<void()> m_emptyRow;
};

}  // namespace zarn::rewards
