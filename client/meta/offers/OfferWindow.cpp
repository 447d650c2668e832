/*
 * Shows one offer at a time in a shared container window, lets the player switch by the carousel,
 * buy or preview its goods, and reports the visit on closing. SetDataToGo chooses the offer, and
 * the repository's readiness leads through OnOffersChanged to ShowOffer, which does all the
 * drawing. Window templates are copied once and the copies reused, so each display has to clear
 * and refill the cells. m_offer, m_window and m_filled belong together: ShowOffer sets them up in
 * a fixed order and OnClosing takes them down.
 */
#include "client/app/ParamNames.h"
#include "client/app/config/FeatureToggles.h"
#include "client/data/locations/DataToGo.h"
#include "client/data/shop/OffersData.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/ParamNames.h"
#include "client/meta/goods/ClientGoodsViewSetupHelper.h"
#include "client/meta/goods/IBuyGoodsUIService.h"
#include "client/meta/offers/IActiveOffersSource.h"
#include "client/meta/offers/Installer.h"
#include "client/meta/offers/OfferWindowView.h"
#include "client/meta/offers/OfferWindowsRepository.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/analytics/ClientEvents.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeSource.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::offers {
namespace {

using Goods = std::shared_ptr<ClientGoods>;

/// In the form that the event service gets lists in: "[1, 2]".
std::string ListOf(const auto& items) { return fmt::format("[{}]", fmt::join(items, ", ")); }

/// The place where offers are looked at and bought. It closes with the offer on display.
class OfferWindowUILayer final : public ViewWindowLayer<OfferWindowContainerView>, public DisposableWithCts {
 public:
    // Given to ShowError with the domain, so the two failures reported here carry different
    // numbers.
    static constexpr std::uint16_t kNotSwitched = 2, kNotBought = 4;
    // All of these must be set; the layer uses them without a null check.
    struct Services {
        std::shared_ptr<OfferWindowsRepository> Windows;
        std::shared_ptr<IActiveOffersSource> Offers;
        std::shared_ptr<goods::ClientGoodsViewSetupHelper> Cells;
        std::shared_ptr<goods::IBuyGoodsUIService> Buying;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<IClientEventsService> Events;
        std::shared_ptr<TimerVisualizer> Timer;
        std::shared_ptr<ITimeSource> Time;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    OfferWindowUILayer(const Needs& needs, Services services)
        : ViewWindowLayer(needs, {.Location = LocationType::Offer,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true,
                                  .IsInstantBlur = true}),
          m(std::move(services)) {}

    // Data of another kind, or null, leaves the earlier choice as it was.
    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override {
        if (const auto* chosen = dynamic_cast<const OfferDataToGo*>(data.get()))
            Choose(chosen->Offer, chosen->OpenedByUser);
    }

 private:
    /// The templates that were copied, each once, with their copies.
    using Copies = std::map<const OfferWindowAbstract*, Live<OfferWindowAbstract>>;

    // Starts a new visit: m_chosenAt is the zero point for the viewing time and for
    // IsJustComingUp. OnOffersChanged replaces m_offer directly instead, so a new form of the same
    // offer does not restart the visit.
    void Choose(std::shared_ptr<ClientOffer> offer, bool openedByUser) {
        m_offer = std::move(offer);
        m_openedByUser = openedByUser;
        m_chosenAt = m.Time->GetDateTimeNow();
    }

    void OnOpening(OfferWindowContainerView& view) override {
        WhileOpen += view.Carousel->OnMiniPromoPressed.Subscribe([this](int offerId) { SwitchTo(offerId); });
        WhileOpen += m.Offers->OffersTimeChanged.Subscribe([this] { ShowTimes(); });
        // Nothing is drawn by OnOpening itself; the first display comes through this subscription.
        WhileOpen += SubscribeToAllDataReady([this] { OnOffersChanged(); }, m.Windows);
    }
    // Draws the whole offer again, so that its texts are set anew. The guard keeps this from
    // running when no offer is chosen.
    void Localize() override {
        if (IsShown() && m_offer) Show();
    }
    void OnClosing(OfferWindowContainerView&) override {
        // Comes first because the event reads m_offer, which is let go below.
        if (m_offer) HVSafeInvoke([this] { SendCloseEvent(); });
        ClearCells();
        if (m_window) m_window->Hide();
        m_window = nullptr;
        m_offer = nullptr;
        // Comes last, when m_window no longer points to a copy that may be destroyed. Copies whose
        // templates are still in use stay hidden for the next opening.
        DestroyUnused();
    }

    /// The offer may have a new form, in which less is left to buy.
    void OnOffersChanged() {
        // Looked up by id, since the current form may be another object. ShowOffer compares
        // pointers, so m_offer must be that very object.
        if (auto offer = m_offer ? m.Offers->TryGetActiveClientOffer(m_offer->Id) : nullptr) {
            m_offer = std::move(offer);
            Show();
        } else {
            CloseWindow();
        }
    }

    void SwitchTo(int offerId) {
        if (offerId == m_offer->Id) return;
        try {
            // If the repository throws, Choose has not run yet and the old offer stays on display
            // under the error dialog. Errors in drawing do not get here, as Show handles them by
            // closing. After a switch the close event describes the new offer only, timed from
            // this moment.
            Choose(m.Windows->GetOfferAndMarkAsShown(offerId), /*openedByUser=*/true);
            Show();
        } catch (...) {
            HVLogger::Exception("OfferMiniPromoController::OnMiniPromoPressedHandler",
                                std::current_exception());
            m.Dialogs->ShowError(LocalizationStringIds::FAILED_TO_OPEN_SPECIAL_OFFER, DomainEnum::OFFERS,
                                 kNotSwitched);
        }
    }

    /// One that does not fit its window is not offered by halves.
    void Show() {
        try {
            ShowOffer();
        } catch (...) {
            HVLogger::Exception("OfferWindowSalePresetsController::UpdatePresets", std::current_exception());
            CloseWindow();
        }
    }
    void ShowOffer() {
        const std::vector<OfferWindowVisualData> visuals = m.Windows->Visuals();
        // Compares the shared pointers, not the ids: an outdated form of the offer is not found,
        // and the window closes.
        const auto visual = std::ranges::find(visuals, m_offer, &OfferWindowVisualData::ClientOffer);
        if (visual == visuals.end()) return CloseWindow();
        WindowView().SetCarouselActive(visuals.size() > 1);
        WindowView().Carousel->ShowOffers(visuals, *m.Timer, m_offer->Id);

        // Must come before the window changes, as m_filled still refers to the cells of the
        // previous display.
        ClearCells();
        OfferWindowAbstract& window = CreateOrGetOfferWindow(*visual->OfferWindow);
        // When the same copy is drawn again it is not hidden first.
        if (m_window && &*m_window != &window) m_window->Hide();
        m_window = &window;
        // Drops the close button subscription of the previous display; otherwise a reused copy
        // would collect one more with each drawing.
        m_display.BeginAnew();
        m_display += window.OnCloseButtonPressed.Subscribe([this] { CloseWindow(); });
        window.SetUpOfferId(m.Features->IsFeatureEnabled(CommonFeature::CHEATS), m_offer->Id);
        // Needs m_window, set above. It throws on a misfit before Show is called on the window,
        // and ShowTimes afterwards needs the cells it has filled.
        FillCells();
        window.Show();
        ShowTimes();
    }

    // Keyed by the address of the template, so two offers with the same template share one copy.
    // If copying throws, the empty entry stays in the map and the next call tries again.
    OfferWindowAbstract& CreateOrGetOfferWindow(const OfferWindowAbstract& original) {
        Live<OfferWindowAbstract>& window = m_copies[&original];
        if (window) return *window;
        window = SceneObject::Copy(original.Object(), {.Parent = &*WindowView().OfferWindowRoot})
                     .GetComponent<OfferWindowAbstract>();
        return *window;
    }
    void DestroyUnused() {
        const std::vector<OfferWindowVisualData> visuals = m.Windows->Visuals();
        // A template's address is only compared here, not followed, so it does not matter whether
        // the template still exists.
        std::erase_if(m_copies, [&](const Copies::value_type& copy) {
            const auto isUsed = [&](const OfferWindowVisualData& visual) {
                return visual.OfferWindow.Get() == copy.first;
            };
            if (std::ranges::any_of(visuals, isUsed)) return false;
            if (copy.second) copy.second->Object().Destroy();
            return true;
        });
    }

    /// The sales belong to the cells by their places.
    void FillCells() {
        const OfferWindowAbstract::Cells cells = m_window->GetClientGoodsViews(*m_offer);
        const std::vector<Goods>& sales = m_offer->ClientGoods;
        // Checked for every kind of window, while CheckWindow counts cells only for an
        // OfferWindowView. The offer may also have changed its form since loading. The exception
        // makes Show log it and close the window.
        if (cells.size() != sales.size()) {
            throw HVOfferSystemException(
                "OfferClientGoodsVisualizationService.SetClientGoodsVisualization::Offer window does not "
                "match the data",
                {{CEParamNameI::OfferId, m_offer->Id},
                 {CEParamNameI::GoodsCount, std::ssize(sales)},
                 {CEParamNameI::SalePresetViewCount, std::ssize(cells)}});
        }
        for (std::size_t i = 0; i < sales.size(); ++i) {
            const Goods& sale = sales[i];
            m.Cells->SetupClientGoodsView(
                *cells[i], sale,
                [this](const Goods& wanted) {
                    // Only buying is held back just after an automatic opening; the preview below
                    // costs nothing and reacts at once.
                    if (!IsJustComingUp()) TaskUtils::HVForgetWithCancelling(BuySalePresetAsync(wanted));
                },
                [this](const Goods& wanted) { LookInto(wanted); });
            // Noted only after the setup, so ShowTimes and ClearCells deal with cells that have
            // their goods.
            m_filled.emplace_back(cells[i], sale);
        }
    }
    void ClearCells() {
        // The list is emptied before the first Clear, so a call that leads back here finds nothing
        // to clear twice. A cell may have gone with its window, hence the check.
        for (const auto& [cell, sale] : std::exchange(m_filled, {})) {
            if (cell) cell->Clear();
        }
    }

    void ShowTimes() {
        // The times can change before the first display. Where m_window is set, m_offer is too, as
        // OnClosing drops both.
        if (!m_window) return;
        m_window->SetCurrentTime(m.Timer->FormatLocalizedRemainingTime(m_offer->EndTime));
        WindowView().Carousel->UpdateTimerTexts(*m.Timer);
        for (const auto& [cell, sale] : m_filled)
            m.Cells->UpdateTimeIfNotSoldOutOrMarkAsExpire(*cell, *sale, m.Time->GetDateTimeNow());
    }

    /// A hand that was about to press something else has not meant what it opens over by itself.
    bool IsJustComingUp() const {
        // After an automatic opening, a press at 0.4 seconds is ignored and one at exactly 1
        // second counts. A switch by the carousel sets m_openedByUser, which lifts the wait.
        constexpr std::chrono::seconds kUntilSeen{1};
        return !m_openedByUser && m.Time->GetDateTimeNow() - m_chosenAt < kUntilSeen;
    }
    /// Closing the window does not stop it: the player may have paid already.
    Task<> BuySalePresetAsync(Goods sale) const {
        // The coroutine holds its own pointer to the sale, so the goods outlive a redraw or the
        // closing of the window.
        try {
            co_await m.Buying->BuyGoodsAsync(sale, Cts.Token(), goods::BuyGoodsInitiator::OFFER);
        } catch (const std::exception&) {
            HVLogger::Exception("OfferWindowPurchaseController.BuySalePresetAsync", std::current_exception());
            m.Dialogs->ShowError(LocalizationStringIds::FAILED_TO_MAKE_A_PURCHASE_PLEASE_TRY_AGAIN,
                                 DomainEnum::OFFERS, kNotBought);
        }
    }
    void LookInto(const Goods& sale) const {
        // Goods that are sold out have no preview; the press does nothing.
        if (sale->IsSoldOut()) return;
        Dispatcher()->GoTo(
            {LocationType::OfferGoodsPreview, std::make_shared<OfferGoodsPreviewDataToGo>(sale)});
    }

    void SendCloseEvent() const {
        using std::chrono::duration_cast;
        // Cuts off fractions. For an offer of 60 minutes, chosen after 45.5 and closed 20 seconds
        // later, Duration is 60, DurationLeftMinutes 14 (from 14.5, counted from the choice and
        // not from the closing) and ViewingDurationSeconds 20.
        const auto minutes = [](TimeSpan time) { return duration_cast<std::chrono::minutes>(time).count(); };
        std::vector<int> presets;
        std::vector<std::string> types;
        for (const Goods& sale : m_offer->ClientGoods) {
            presets.push_back(sale->SalePreset()->Id);
            for (const Ref<ProductItem>& item : sale->Products->ProductItems) {
                const std::string type = EnumText(item->Type);
                // Each type is listed once, in the order of its first appearance, however many
                // sales contain it.
                if (std::ranges::find(types, type) == types.end()) types.push_back(type);
            }
        }
        const auto viewed = duration_cast<std::chrono::seconds>(m.Time->GetDateTimeNow() - m_chosenAt);
        m.Events->SendCommonEvent(
            ClientEventName::OfferWindowClosed,
            {{CEParamNameI::OfferId, m_offer->Id},
             {CEParamNameB::IsAutoOpen, !m_openedByUser},
             {CEParamNameI::ViewingDurationSeconds, viewed.count()},
             {CEParamNameI::DurationLeftMinutes, minutes(m_offer->EndTime - m_chosenAt)},
             {CEParamNameI::Duration, minutes(m_offer->EndTime - m_offer->BeginTime)},
             {CEParamNameI::PresetsCount, std::ssize(m_offer->ClientGoods)},
             {CEParamNameS::PresetsIds, ListOf(presets)},
             {CEParamNameS::ProductTypes, ListOf(types)}});
    }

    const Services m;
    std::shared_ptr<ClientOffer> m_offer;
    bool m_openedByUser = true;
    DateTime m_chosenAt;
    // Outlives a single opening; DestroyUnused thins it out on closing.
    Copies m_copies;
    Live<OfferWindowAbstract> m_window;  // on display
    Period m_display{WhileOpen};
    // The cells now in use with the sale each one shows, in the order of the offer's goods.
    std::vector<std::pair<Live<goods::ClientGoodsView>, Goods>> m_filled;
};

}  // namespace

void UseOfferWindow(Container& scene) { BindWindow<OfferWindowUILayer>(scene, "Offers/Container"); }

}  // namespace zarn::offers
