/*
 * Turns a list of prices into the text, the sprite and the lock of a button. SetCost paints first,
 * then sets the text, and decides last whether the button can be pressed. The helpers at the top
 * answer what the prices amount to: nothing, real money, or more than the player has.
 */
#include "client/gui/widgets/CostButton.h"

#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "core/app/ApplicationUtils.h"
#include "core/logging/HVLogger.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {
namespace {

using enum CostCurrencyType;

const TemplateClass<CostButtonView> kCostButtonView;

/// Empty for what has none.
std::string IconOf(CostCurrencyType type) {
    // Cards are answered before the config is asked for an icon.
    if (type == Cards) return "icon_cards";
    const auto currency = CurrencyIconsConfig::Of(type);
    return currency ? currency->ButtonIcon : "";
}

bool IsFree(const CostButtonArgs& args) {
    // This also holds for an empty list, so a shop button without prices reads as free.
    return std::ranges::all_of(args.Prices, [](const auto& price) { return price.CurrencyType == Free; });
}

bool CostsRealMoney(const CostButtonArgs& args) {
    return std::ranges::any_of(args.Prices, [](const auto& price) { return price.CurrencyType == Real; });
}

/// The first price that the player cannot pay; null for none. Of real money only the store knows.
const CostCurrencyInfo* MissingOf(const CostButtonArgs& args) {
    // Real and Free prices are passed over whatever their Enough says.
    const auto missing = std::ranges::find_if(args.Prices, [](const auto& price) {
        return !price.Enough && price.CurrencyType != Real && price.CurrencyType != Free;
    });
    return missing == args.Prices.end() ? nullptr : &*missing;
}

}  // namespace

std::string TextOfPrices(const CostButtonArgs& args) {
    // One missing price greys the icons of all the prices, not just its own.
    const char* tone = MissingOf(args) ? " color=#aaaaaa" : "";
    std::string text;
    for (const CostCurrencyInfo& price : args.Prices) {
        // A free price leaves no trace here, so a list of nothing else gives an empty text and
        // TextOf shows the action alone.
        if (price.CurrencyType == Free) continue;
        if (!text.empty()) text += ' ';
        text +=
            args.IsAddSpaceBetweenNumberRanks ? GUIUtils::AddSpaceBetweenNumberRanks(price.Cost) : price.Cost;
        // Real money is followed by its code, as in "4.99 EUR". A game currency without an icon
        // shows its bare number.
        if (price.CurrencyType == Real) {
            text += ' ' + price.CurrencyCode;
        } else if (const std::string icon = IconOf(price.CurrencyType); !icon.empty()) {
            text += fmt::format("<sprite name=\"{}\"{}>", icon, tone);
        }
    }
    return text;
}

void CostButtonView::DataParts(DataFields& data) {
    data("AppendNewLineOnCurrency", m_appendNewLineOnCurrency);
    data("CostFirst", m_costFirst);
    data("Free", m_freeSprite);
    data("Default", m_defaultSprite);
    data("HardCurrency", m_hardCurrencySprite);
}

void CostButtonView::OnCreated() {
    // Remembered before PaintWith can replace it, because a button without shop behaviour goes
    // back to this sprite.
    if (const auto* image = Object().GetComponent<Image>()) m_notShopSprite = image->Sprite;
}

void CostButtonView::SetCost(const CostButtonArgs& args) {
    PaintWith(SpriteFor(args));
    ShowText(args);

    const bool costsRealMoney = CostsRealMoney(args);
    const CostCurrencyInfo* missing = MissingOf(args);
    // The first case that holds decides. Real money on iOS locks the button even where real
    // purchases are enabled. A missing price locks it only with DisabledIfNotEnough; with
    // AlwaysEnabled the icons are grey, yet the button can be pressed.
    if (costsRealMoney && ApplicationUtils::IsIOS()) {
        GUIUtils::SetButtonInteractive(UpgradeButton(), false,
                                       Localized(LocalizationStringIds::REAL_PURCHASES_NOT_AVAILABLE));
    } else if (missing && args.Options == CostButtonOptions::DisabledIfNotEnough) {
        SetButtonInteractive(false, missing->NotEnoughHintStringId);
    } else if (costsRealMoney && !args.IsRealPurchaseEnabled) {
        HVLogger::Error("Set real cost on button, when isRealPurchaseEnabled = false");
        SetButtonInteractive(false);
    } else {
        SetButtonInteractive(true);
    }
}

void CostButtonView::ShowText(const CostButtonArgs& args) {
    // The builder holds its own copy of the arguments, because SetAsDisabled passes a temporary
    // that is gone after the call.
    SetLocalizedText(CostText(), [args, this] { return TextOf(args); });
}

std::string CostButtonView::TextOf(const CostButtonArgs& args) const {
    if (args.EnableShopBehavior && IsFree(args))
        return Localized(LocalizationStringIds::SHOP_GOODS_PRICE_FREE);
    std::string first = args.ActionStringId == kNoTextId ? "" : Localized(args.ActionStringId);
    std::string second = TextOfPrices(args);
    // With one part empty there is nothing to separate, so no stray blank or line break is added.
    if (first.empty() || second.empty()) return first + second;
    // "Upgrade" and "1500" give the action, a line break and the price by default; with CostFirst
    // the price leads.
    if (m_costFirst) std::swap(first, second);
    return first + (m_appendNewLineOnCurrency ? '\n' : ' ') + second;
}

const CostButtonView::SpritePtr& CostButtonView::SpriteFor(const CostButtonArgs& args) const {
    if (!args.EnableShopBehavior) return m_notShopSprite;
    if (IsFree(args)) return m_freeSprite;
    return CostsRealMoney(args) ? m_hardCurrencySprite : m_defaultSprite;
}

void CostButtonView::PaintWith(const SpritePtr& sprite) {
    auto* image = Object().GetComponent<Image>();
    // A sprite that was not set leaves the picture as it is.
    if (!image || !sprite) return;
    image->Sprite = sprite;
    // A locked button puts its own sprite over the new one.
    if (!UpgradeButton().Interactive()) UpgradeButton().ResetSettings();
}

}  // namespace zarn
