/*
 * Shows the player's currencies and lets gains count up over 2.5 seconds. The controller passes
 * the earlier and the new amount to an indicator, which then moves its text on in OnUpdate.
 * Whether it is counting follows from m_elapsed: at or above the playback time it is at rest.
 */
#include "client/meta/main_screen/bars/ResourceIndicators.h"

#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/frame/TopBar.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::main_screen {
namespace {

const TemplateClass<UIMainIndicatorView> kUIMainIndicatorView;
const TemplateClass<UIMainIndicatorsContainerView> kUIMainIndicatorsContainerView;

}  // namespace

void UIMainIndicatorView::SetValue(int value) {
    // Ends a running count, which would otherwise write over this value in the next frame.
    m_elapsed = VFX_PLAYBACK_TIME;
    if (m_vfx) m_vfx->SetActive(false);
    ShowText(value);
}

void UIMainIndicatorView::ChangeValue(int oldValue, int newValue) {
    if (newValue <= oldValue) return SetValue(newValue);
    // Read before m_elapsed is set back below. A second gain goes on from the figure on the
    // screen, so that it does not jump.
    const bool isCounting = m_elapsed < VFX_PLAYBACK_TIME;
    m_from = isCounting ? m_shown : oldValue;
    m_to = newValue;
    m_elapsed = Seconds(0);
    ShowText(m_from);
    if (m_vfx) m_vfx->SetActive(true);
}

void UIMainIndicatorView::OnUpdate() {
    if (m_elapsed >= VFX_PLAYBACK_TIME) return;
    m_elapsed += FrameLoop::Current().Delta(FrameClock::Game);
    // The last step sets m_to itself, so rounding cannot leave the figure short, and it hides the
    // effect.
    if (m_elapsed >= VFX_PLAYBACK_TIME) return SetValue(m_to);
    // From 100 to 350, after 1 second: 100 + 250 * 0.4 = 200.
    ShowText(m_from + static_cast<int>((m_to - m_from) * (m_elapsed / VFX_PLAYBACK_TIME)));
}

void UIMainIndicatorView::ShowText(int value) {
    m_shown = value;
    // Hands over a function rather than a finished text, so the number can be written anew for
    // another language.
    SetLocalizedText(*m_valueText, [value] { return GUIUtils::ShortNumber(value); });
}

void UIMainIndicatorsContainerView::ShowBooks(bool isShown) const {
    BooksCurrencyIndicator->SetActive(isShown);
    RecalculateLayoutsAround(BooksCurrencyIndicator->Object());
}

void UIMainIndicatorsController::Initialize() {
    const Live view = &m_topBar->Element<UIMainIndicatorsContainerView>();
    Subscriptions += m_currencyRepository->SoftCurrency().Subscribe([this, view](int amount) {
        // The earlier amount is read before it is reset, as it is needed for the count.
        const int previous = m_currencyRepository->PreviousSoftCurrencyValue();
        m_currencyRepository->ResetPreviousSoftCurrencyValue();
        view->SoftCurrencyIndicator->ChangeValue(previous, amount);
    });
    Subscriptions += m_currencyRepository->HardCurrency().Subscribe([this, view](int amount) {
        const int previous = m_currencyRepository->PreviousHardCurrencyValue();
        m_currencyRepository->ResetPreviousHardCurrencyValue();
        view->HardCurrencyIndicator->ChangeValue(previous, amount);
    });
    // Books are set directly, without counting up.
    Subscriptions += m_currencyRepository->BooksCurrency().Subscribe(
        [view](int amount) { view->BooksCurrencyIndicator->SetValue(amount); });
}

}  // namespace zarn::main_screen
