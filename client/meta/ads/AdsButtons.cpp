/*
 * Connects two advertisement buttons with their presses and looks. The first passes presses on as
 * its own event while it is enabled; the second shows whether an offer can be bought and runs the
 * action that was set last.
 */
#include "client/meta/ads/AdsButtons.h"

#include "platform/scene/TemplateFile.h"

namespace zarn::ads {
namespace {

const TemplateClass<AdsButtonView> kAdsButtonView;
const TemplateClass<AdsShopButton> kAdsShopButton;

}  // namespace

void AdsButtonView::OnEnabled() {
    UIElement::OnEnabled();
    m_button->OnSinglePressEvent.Add(this, &AdsButtonView::OnPress);
}

void AdsButtonView::OnDisabled() {
    UIElement::OnDisabled();
    // The button may be gone before this element is disabled, and then there is nothing left to
    // unsubscribe from.
    if (m_button) m_button->OnSinglePressEvent.Remove(this, &AdsButtonView::OnPress);
}

void AdsShopButton::SetButtonInteractive(bool isInteractive, LocalizationStringIds buttonHint) {
    m_buttonImage->Sprite = isInteractive ? m_buttonActiveSprite : m_buttonDisabledSprite;
    m_adsIcon->Sprite = isInteractive ? m_adsActiveSprite : m_adsDisabledSprite;
    GUIUtils::SetButtonInteractive(*m_uiButton, isInteractive, buttonHint);
}

void AdsShopButton::SetupButtonAction(Goods clientGoods, std::function<void(const Goods&)> buyButtonAction) {
    // Clearing first keeps a repeated setup from adding a second action, so one press does not buy
    // twice.
    m_uiButton->OnSinglePressEvent.Clear();
    // The goods are bound into the handler, so a press passes on those of the latest setup.
    m_uiButton->OnSinglePressEvent.Add(
        {shared_from_this(), std::bind_front(std::move(buyButtonAction), std::move(clientGoods))});
}

void AdsShopButton::DataParts(DataFields& data) {
    data("ButtonDisabledSprite", m_buttonDisabledSprite);
    data("ButtonActiveSprite", m_buttonActiveSprite);
    data("AdsDisabledSprite", m_adsDisabledSprite);
    data("AdsActiveSprite", m_adsActiveSprite);
}

}  // namespace zarn::ads
