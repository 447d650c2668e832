#pragma once
#include <vector>

#include "client/gui/widgets/Currencies.h"

namespace zarn {

enum class CostButtonOptions { AlwaysEnabled, DisabledIfNotEnough };

struct CostButtonArgs {
    std::vector<CostCurrencyInfo> Prices;
    CostButtonOptions Options{};
    /// The word beside the prices: "Upgrade".
    LocalizationStringIds ActionStringId = kNoTextId;
    /// The colour says whether it costs nothing, game money or real money. Otherwise it stays as the template
    /// has it.
    bool EnableShopBehavior = false;
    bool IsAddSpaceBetweenNumberRanks = false;
    /// Without it real money buys nothing.
    bool IsRealPurchaseEnabled = true;
};

/// What the button says of the prices: "1 500<sprite name=\"icon_gold\">".
std::string TextOfPrices(const CostButtonArgs& args);

/// A button that says what a press costs. Template "Widgets/CostButton":
///
///     "Upgrade": {"Use": "Widgets/CostButton", "Right": 0, "Bottom": 0}
///
///     view.Upgrade->SetCost({.Prices = {{CostCurrencyType::Gold, "1500"}}, .ActionStringId = Ids::UPGRADE});
class CostButtonView final : public UIElement {
 public:
    Event<>& OnClick() const { return UpgradeButton().OnSinglePressEvent; }
    UIButton& UpgradeButton() const { return *Live(Object().GetComponent<UIButton>()); }
    TextLabel& CostText() const { return *Live(UpgradeButton().Caption()); }

    void SetCost(const CostButtonArgs& args);
    /// Locked, with the action alone. A press shows the hint: an id, a text or a builder.
    void SetAsDisabled(LocalizationStringIds action, const auto& hint) {
        ShowText({.ActionStringId = action});
        GUIUtils::SetButtonInteractive(UpgradeButton(), false, hint);
    }
    void SetButtonInteractive(bool enable, LocalizationStringIds hint = kNoTextId) {
        GUIUtils::SetButtonInteractive(UpgradeButton(), enable, hint);
    }

    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;

 private:
    using SpritePtr = std::shared_ptr<const Sprite>;

    void ShowText(const CostButtonArgs& args);
    std::string TextOf(const CostButtonArgs& args) const;
    const SpritePtr& SpriteFor(const CostButtonArgs& args) const;
    void PaintWith(const SpritePtr& sprite);

    bool m_appendNewLineOnCurrency = true, m_costFirst = false;
    SpritePtr m_freeSprite, m_defaultSprite, m_hardCurrencySprite, m_notShopSprite;
};

}  // namespace zarn
