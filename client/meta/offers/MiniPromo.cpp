#include "client/meta/offers/MiniPromo.h"

#include "client/data/locations/DataToGo.h"
#include "client/data/shop/OffersData.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/lists/FillRow.h"
#include "client/gui/widgets/Countdown.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/offers/IActiveOffersSource.h"
#include "client/meta/offers/OfferWindowsRepository.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::offers {
namespace {

const TemplateClass<OfferMiniPromoElementView> kOfferMiniPromoElementView;
const TemplateClass<OfferMiniPromoPanelView> kOfferMiniPromoPanelView;

constexpr Seconds kGrowing{0.5};

/// Shows the icons while the main screen is open. Each leads to its offer.
class OfferMiniPromoController final : public PlaceController {
 public:
    static constexpr int kNotOpened = 5;
    struct Needs {
        std::shared_ptr<main_screen::UIMainScreenView> MainScreen;
        std::shared_ptr<OfferWindowsRepository> Windows;
        std::shared_ptr<IActiveOffersSource> Offers;
        std::shared_ptr<TimerVisualizer> Timer;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit OfferMiniPromoController(Needs needs)
        : PlaceController(LocationType::MainScreen),
          m(std::move(needs)),
          m_panel(Live(
              m.MainScreen->Object().GetComponentInChildren<OfferMiniPromoPanelView>(Inactive::Include))) {}

 private:
    void OnOpen() override {
        WhileOpen += SubscribeToAllDataReady([this] { m_panel->ShowOffers(m.Windows->Visuals(), *m.Timer); },
                                             m.Windows);
        WhileOpen += m.Offers->OffersTimeChanged.Subscribe([this] { m_panel->UpdateTimerTexts(*m.Timer); });
        WhileOpen += m_panel->OnMiniPromoPressed.Subscribe([this](int offerId) { GoToOffer(offerId); });
    }

    void GoToOffer(int offerId) const {
        try {
            const auto offer = m.Windows->GetOfferAndMarkAsShown(offerId);
            m.Screens->GoTo({LocationType::Offer, std::make_shared<OfferDataToGo>(offer)});
        } catch (...) {
            HVLogger::Exception("OfferMiniPromoController::OnMiniPromoPressedHandler",
                                std::current_exception());
            m.Dialogs->ShowError(LocalizationStringIds::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM,
                                 DomainEnum::OFFERS, kNotOpened);
        }
    }

    const Needs m;
    const Live<OfferMiniPromoPanelView> m_panel;
};

}  // namespace

void OfferMiniPromoElementView::OnCreated() {
    m_button->OnSinglePressEvent.Add(this, [this] { OnPress(); });
}

void OfferMiniPromoElementView::ShowOffer(const OfferWindowVisualData& offer) {
    m_offer = offer.ClientOffer;
    m_icon->Sprite = offer.OfferIcon;
    m_discount->SetActive(m_offer->HasAnyDiscount());
}

void OfferMiniPromoElementView::UpdateTimerText(const TimerVisualizer& timer) const {
    m_timer->SetText(timer.FormatLocalizedRemainingTime(m_offer->EndTime));
}

void OfferMiniPromoElementView::SetSelected(bool isSelected) {
    if (isSelected && m_outline->IsActiveSelf()) return;
    m_outline->SetActive(isSelected);
    m_icon->Color = m_timer->Color = isSelected ? m_selectedColor : m_deselectedColor;
    if (m_growing) m_growing->Kill();
    if (isSelected) {
        m_growing = ScaleTo(*m_root, Vector3(m_selectedScale), kGrowing, {.Owner = &Object()});
    } else {
        m_root->SetLocalScale(Vector3(1));
    }
}

void OfferMiniPromoElementView::DataParts(DataFields& data) {
    data("SelectedScale", m_selectedScale);
    data("SelectedColor", m_selectedColor);
    data("DeselectedColor", m_deselectedColor);
}

void OfferMiniPromoPanelView::ShowOffers(const std::vector<OfferWindowVisualData>& offers,
                                         const TimerVisualizer& timer, int selectedId) {
    if (m_fader) m_fader->SetActive(!offers.empty());
    FillRow("Offers/Icon", offers, m_icons, *m_row,
            [&](const OfferWindowVisualData& offer, OfferMiniPromoElementView& icon) {
                icon.ShowOffer(offer);
                icon.UpdateTimerText(timer);
                icon.SetSelected(icon.OfferId() == selectedId);
                icon.OnPress = [this, id = icon.OfferId()] { OnMiniPromoPressed.Raise(id); };
            });
}

void OfferMiniPromoPanelView::UpdateTimerTexts(const TimerVisualizer& timer) const {
    for (const Live<OfferMiniPromoElementView>& icon : m_icons) {
        if (icon->IsActive()) icon->UpdateTimerText(timer);
    }
}

void UseMiniPromo(Container& scene) { scene.BindInterfacesTo<OfferMiniPromoController>(); }

}  // namespace zarn::offers
