#pragma once
#include "client/gui/widgets/CostButton.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/rewards/windows/ChestContents.h"

namespace zarn::rewards {

struct UniversalChestPreviewWindowArgs {
    /// The chest itself, and the league by which it is filled.
    UniversalRewardInfo Chest;
    CommonRewardSource Source{};
    /// With it the window has a button to buy.
    std::optional<CostButtonArgs> CostButton;
};

class UniversalChestPreviewWindowUILayer;

/// Shows what can be in a chest, with the chances. It buys nothing itself.
class UniversalChestPreviewUIService final : public IChestPreview {
 public:
    using Interfaces = Types<IChestPreview>;
    struct Needs {
        std::shared_ptr<UniversalChestPreviewCacheRepository> Contents;
        std::shared_ptr<UniversalChestPreviewWindowUILayer> Window;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit UniversalChestPreviewUIService(Needs needs) : m(std::move(needs)) {}

    /// Ok at the press of the button to buy.
    Task<UIDialogWindowResult> RequestWindowShow(UniversalChestPreviewWindowArgs args,
                                                 CancellationToken token = {});
    void ShowChest(const UniversalRewardInfo& chest, CommonRewardSource source) override;

 private:
    const Needs m;
};

}  // namespace zarn::rewards
