/*
 * Answers what a currency looks like, which cost type it has and what to say when it runs short,
 * all from CurrencyIconsConfig. The lookups of icons and cost types throw when they find nothing,
 * while the one for hints logs an error and still returns an id. CurrencyView shows an amount and
 * passes on the presses of its button.
 */
#include "client/gui/widgets/Currencies.h"

#include "client/data/ParamNames.h"
#include "client/gui/ParamNames.h"
#include "client/layout/ManualLayout.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/logging/HVLogger.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

const TemplateClass<CurrencyView> kCurrencyView;

std::string IconOf(const CurrencyIconsConfigData* currency, bool isForShop,
                   const ParamsPairList& parameters) {
    // The parameters say whether the caller asked by id or by type, and go into the exception as
    // they are.
    if (!currency || currency->Icon.empty())
        throw HVException("Could not find icon for currency", parameters);
    return isForShop ? currency->ShopIcon : currency->Icon;
}

}  // namespace

std::string CurrencyUtils::GetIconNameByCurrencyId(int currencyId, bool isForShop) {
    return IconOf(CurrencyIconsConfig::Of(currencyId).get(), isForShop,
                  {{CEParamNameI::CurrencyId, currencyId}});
}

std::string CurrencyUtils::GetIconNameByCurrencyType(CostCurrencyType currencyType, bool isForShop) {
    return IconOf(CurrencyIconsConfig::Of(currencyType).get(), isForShop,
                  {{CEParamNameS::CurrencyType, currencyType}});
}

std::string CurrencyUtils::GetCurrencyIconString(int currencyId, bool isForShop) {
    return fmt::format("<sprite name=\"{}\">", GetIconNameByCurrencyId(currencyId, isForShop));
}

CostCurrencyType CurrencyUtils::GetCostTypeByCurrencyId(int currencyId) {
    const auto currency = CurrencyIconsConfig::Of(currencyId);
    // A currency that is unknown and one that has no cost type end in the same exception.
    if (currency && currency->CostType) return *currency->CostType;
    throw HVException("Could not find CostCurrencyType for currency",
                      {{CEParamNameI::CurrencyId, currencyId}});
}

LocalizationStringIds HintUtils::GetStringForNotEnoughCurrencyHint(int currencyId) {
    const auto currency = CurrencyIconsConfig::Of(currencyId);
    // A known currency without a hint of its own gets the general one. Only an unknown currency
    // reaches the error below.
    if (currency)
        return currency->NotEnough != kNoTextId ? currency->NotEnough
                                                : LocalizationStringIds::NOT_ENOUGH_RESOURCES;
    HVLogger::Error("HintUtils.GetStringForNotEnoughCurrencyHint::Unknown currency",
                    {{CEParamNameI::CurrencyId, currencyId}});
    return LocalizationStringIds::INVALID_STRING;
}

void CurrencyView::OnCreated() {
    // SetValue does nothing for an equal value, so without this line a first SetValue(0) would
    // leave the template's text standing.
    m_valueText->SetText(std::to_string(m_value));
    m_uiButton->OnSinglePressEvent.Add(this, [this] { OnButtonSinglePress.RaiseGuarded("CurrencyView"); });
}

void CurrencyView::SetValue(int value) {
    // Stores the new value and compares the old one in a single step. An unchanged amount costs no
    // new text and no new layout.
    if (std::exchange(m_value, value) == value) return;
    m_valueText->SetText(std::to_string(value));
    RecalculateLayoutsAround(m_valueText->Object());
}

}  // namespace zarn
