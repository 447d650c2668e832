#include "client/gui/widgets/Currencies.h"

#include "client/layout/ManualLayout.h"
#include "core/logging/HVException.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn {
namespace {

using enum CostCurrencyType;

const TemplateClass<CurrencyView> kCurrencyView;

struct CurrencyLook {
    int CurrencyId;
    CostCurrencyType Type;
    const char* Icon;
    const char* ShopIcon = Icon;
};
constexpr CurrencyLook kLooks[] = {
    {Currency::ID_SOFT, Gold, "icon_gold"},
    {Currency::ID_HARD, Crystals, "icon_gems", "icon_gems_shop"},
    {Currency::ID_BATTLE_PASS_POINT, BattlePassPoint, "icon_battle_pass_points"},
    {Currency::ID_SCROLL_BOOK, Books, "icon_scrolls"}};

template <class Key>
std::string IconOf(Key CurrencyLook::* member, Key key, bool isForShop, const ParamsPairList& parameters) {
    const auto look = std::ranges::find(kLooks, key, member);
    if (look == std::end(kLooks)) throw HVException("Could not find icon for currency", parameters);
    return isForShop ? look->ShopIcon : look->Icon;
}

}  // namespace

std::string CurrencyUtils::GetIconNameByCurrencyId(int currencyId, bool isForShop) {
    return IconOf(&CurrencyLook::CurrencyId, currencyId, isForShop, {{CEParamNameI::CurrencyId, currencyId}});
}

std::string CurrencyUtils::GetIconNameByCurrencyType(CostCurrencyType currencyType, bool isForShop) {
    return IconOf(&CurrencyLook::Type, currencyType, isForShop, {{CEParamNameS::CurrencyType, currencyType}});
}

std::string CurrencyUtils::GetCurrencyIconString(int currencyId, bool isForShop) {
    return fmt::format("<sprite name=\"{}\">", GetIconNameByCurrencyId(currencyId, isForShop));
}

CostCurrencyType CurrencyUtils::GetCostTypeByCurrencyId(int currencyId) {
    switch (currencyId) {
        case Currency::ID_REAL:
            return Real;
        case Currency::ID_SOFT:
            return Gold;
        case Currency::ID_HARD:
            return Crystals;
        case Currency::ID_BATTLE_PASS_POINT:
            return BattlePassPoint;
        case Currency::ID_SCROLL_BOOK:
            return Books;
        case Currency::ID_FREE:
            return Free;
        case Currency::ID_COMMON_RUNES:
        case Currency::ID_RARE_RUNES:
        case Currency::ID_EPIC_RUNES:
            return Runes;
        default:
            throw HVException("Could not find CostCurrencyType for currency",
                              {{CEParamNameI::CurrencyId, currencyId}});
    }
}

void CurrencyView::OnCreated() {
    m_valueText->SetText(std::to_string(m_value));
    m_uiButton->OnSinglePressEvent.Add(this, [this] { OnButtonSinglePress.RaiseGuarded("CurrencyView"); });
}

void CurrencyView::SetValue(int value) {
    if (std::exchange(m_value, value) == value) return;
    m_valueText->SetText(std::to_string(value));
    RecalculateLayoutsAround(m_valueText->Object());
}

}  // namespace zarn
