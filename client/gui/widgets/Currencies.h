#pragma once
#include <string>

#include "client/data/account/CurrencyIconsConfig.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

/// One price, ready to be shown.
struct CostCurrencyInfo {
    CostCurrencyType CurrencyType{};
    std::string Cost;
    std::string OldCost;       // before a discount; empty for none
    std::string CurrencyCode;  // only of real money: "EUR"
    /// Whether the player can pay it, and what he is told where he cannot.
    bool Enough = true;
    LocalizationStringIds NotEnoughHintStringId = kNoTextId;
};

/// The icons have two looks: in the shop, and everywhere else. What has no icon throws HVException.
namespace CurrencyUtils {

std::string GetIconNameByCurrencyId(int currencyId, bool isForShop = false);
std::string GetIconNameByCurrencyType(CostCurrencyType currencyType, bool isForShop = false);
/// The icon as it stands in a text: `<sprite name="icon_gold">`.
std::string GetCurrencyIconString(int currencyId, bool isForShop = false);
CostCurrencyType GetCostTypeByCurrencyId(int currencyId);

}  // namespace CurrencyUtils

namespace HintUtils {

/// INVALID_STRING, and an error in the log, for a currency that cannot run short.
LocalizationStringIds GetStringForNotEnoughCurrencyHint(int currencyId);

}  // namespace HintUtils

/// How much the player has of a currency. Template "Widgets/Currency".
class CurrencyView final : public UIElement {
 public:
    Event<> OnButtonSinglePress;

    int Value() const { return m_value; }
    void SetValue(int value);

 protected:
    void OnCreated() override;

 private:
    Part<UIButton> m_uiButton{this, "Button"};
    Part<TextLabel> m_valueText{this, "Value"};
    int m_value = 0;
};

}  // namespace zarn
