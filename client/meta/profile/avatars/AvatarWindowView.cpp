/*
 * Shows the avatar elements to choose from and a preview of one of them. A tab sorts its own copy
 * of the cells, then fills pooled views, each with a press callback bound to its cell. Marks are
 * laid over these views by element id, so a tab has to be filled before it can be marked.
 */
#include "client/meta/profile/avatars/AvatarWindowView.h"

#include "client/gui/lists/FillRow.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/shop/Goods.h"

namespace zarn::profile {
namespace {

const TemplateClass<AvatarEntityViewNew> kAvatarEntityViewNew;
const TemplateClass<AvatarElementTabView> kAvatarElementTabView;
const TemplateClass<ChangeAvatarWindowView> kChangeAvatarWindowView;

}  // namespace

void AvatarEntityViewNew::DataParts(DataFields& data) { data("UnavailableToning", m_unavailableToningColor); }

void AvatarEntityViewNew::SetElement(const AvatarCell& cell, std::function<void()> onPress) {
    m_elementId = cell->AvatarElement->Id;
    m_press = Live(Object().GetComponent<UIButton>())->OnSinglePressEvent.Subscribe(std::move(onPress));
    const bool isLocked = cell->State == AvatarElementState::Locked;
    m_icon->Sprite = cell->Sprite();
    m_additionalIcon->Sprite = cell->AdditionalSprite();
    m_icon->Color = m_additionalIcon->Color = isLocked ? m_unavailableToningColor : Color(1);
    m_unavailablePanel->SetActive(isLocked);
    m_pricePanel->SetActive(cell->State == AvatarElementState::Purchasable);
    // An owned element can have a good too, so the text may be set behind a hidden panel. The
    // repository calls purchasable only what has a good.
    if (cell->Good)
        m_priceText->SetText(fmt::format("{}{}", cell->Good->CostValue,
                                         CurrencyUtils::GetCurrencyIconString(cell->Good->CostType->Id)));
}

void AvatarElementTabView::Initialize(std::vector<AvatarCell> cells,
                                      const std::function<void(const AvatarCell&)>& onPress) {
    // The enum's order is the order on screen, and equal states keep their order: Locked A,
    // Available B, Available C becomes B, C, A.
    std::ranges::stable_sort(cells, {}, [](const AvatarCell& cell) { return cell->State; });
    Transform& grid = m_scroll->Content();
    FillRow("Profile/AvatarCell", cells, m_avatarEntityPool, grid,
            [&onPress](const AvatarCell& cell, AvatarEntityViewNew& view) {
                // Callback and cell are copied because the press comes after this call has
                // returned.
                view.SetElement(cell, [onPress, cell] { onPress(cell); });
            });
    // The vector serves as a mere count, its values are ignored. Empty cells move to the end, as
    // pooled ones could otherwise stand before newly made views.
    FillRow("Profile/EmptyCell", std::vector<int>(kGrid.CountPlaceholders(static_cast<int>(cells.size()))),
            m_emptyItemPool, grid,
            [](int, const UIElement& empty) { empty.GetTransform().SetAsLastSibling(); });
}

void AvatarElementTabView::Mark(int selectedId, int usedId) const {
    for (const Live<AvatarEntityViewNew>& cell : m_avatarEntityPool) {
        cell->SetHighlighted(cell->ElementId() == selectedId);
        cell->SetUsed(cell->ElementId() == usedId);
    }
}

void ChangeAvatarWindowView::UpdatePreviewView(const ClientAvatarElement& element, bool isUsed) const {
    using Ids = LocalizationStringIds;
    m_nameText->SetText(Localized(element.AvatarElement->Name));
    m_unavailableText->SetText(Localization::Instance().ParseLocalizationString(element.AvatarElement->Hint));
    m_unavailableText->Object().SetActive(element.State == AvatarElementState::Locked);
    BuyButton->SetActive(element.State == AvatarElementState::Purchasable);
    // A worn element keeps this button whatever its state, but it then reads USED and cannot be
    // pressed.
    SelectButton->Object().SetActive(element.State == AvatarElementState::Available || isUsed);
    SelectButton->SetInteractive(!isUsed);
    SelectButton->Caption()->SetText(Localized(isUsed ? Ids::USED : Ids::SELECT));
}

}  // namespace zarn::profile
