/*
 * Keeps the list of active offers that have a window, remembers which of them the player has been
 * shown, and opens one by itself. Initialize loads the remembered ids, and the list is built anew
 * when the offers are ready or when the looks of an active one arrive; each time SetDataReady
 * follows. The handler waits for that, takes the first unseen offer, and goes to its window once
 * the main screen is free. An offer counts as shown when it is handed out, before its window
 * opens.
 */
#include "client/meta/offers/OfferWindowsRepository.h"

#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/data/locations/DataToGo.h"
#include "client/data/shop/OffersData.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/ParamNames.h"
#include "client/meta/offers/IActiveOffersSource.h"
#include "client/meta/queue/ReactiveRewardsStorage.h"
#include "core/tasks/TaskUtils.h"
#include "platform/tasks/Waits.h"

namespace zarn::offers {
namespace {

class OfferWindowsUpdateHandler final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<OfferWindowsRepository> Windows;
        std::shared_ptr<IActiveOffersSource> Offers;
        std::shared_ptr<queue::ReactiveRewardsStorage> Queue;
        std::shared_ptr<ClientRemoteParams> RemoteParams;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

    explicit OfferWindowsUpdateHandler(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m.Windows);
    }

 private:
    void OnDataReady() const {
        if (ClientConfiguration::Instance().OfferAutoShowEnabling != EnablingEnum::Enabled) return;
        const auto offer = m.Windows->GetFirstUnseenOfferAndMarkAsShown();
        if (!offer) return HVLogger::Info("OfferWindowsUpdateHandler.OnDataReady:: No offers to show");
        // The offer already counts as shown here, so one that is skipped does not come up by
        // itself later while it stays active.
        if (m.RemoteParams->GetValueBool(ClientRemoteParameters::OffersSystem_SkipOfferWindows, false))
            return;
        TaskUtils::HVForgetWithCancelling(OpenOfferWindowAsync(offer->Id, Cts.Token()));
    }

    /// By then there may be a newer form of the offer, or it may be over.
    Task<> OpenOfferWindowAsync(int offerId, CancellationToken token) const {
        const auto isFree = [this] {
            return m.Screens->ActiveLocation().Value().first == LocationType::MainScreen &&
                   !m.Queue->IsDequeuingNow().Value();
        };
        // Stands before the try block, so an exception that ends the wait is not logged as a
        // failure to open the window.
        co_await WaitUntil(isFree, token);
        const std::shared_ptr<ClientOffer> offer = m.Offers->TryGetActiveClientOffer(offerId);
        if (!offer) co_return;
        try {
            co_await m.Screens->GoToAsync(
                {LocationType::Offer, std::make_shared<OfferDataToGo>(offer, /*openedByUser=*/false)});
        } catch (const std::exception&) {
            HVLogger::Exception(
                "OfferWindowsUpdateHandler.OpenOfferWindowAsync:: Exception while trying to open offer "
                "window",
                std::current_exception());
        }
    }

    const Needs m;
};

}  // namespace

void OfferWindowsRepository::Initialize() {
    m_shown = m.Shown->LoadShownOffers();
    const auto update = [this] {
        FindOffersWithWindows();
        SetDataReady();
    };
    // Looks may arrive after the offers. Those of an offer that is not active change nothing, and
    // where the offers are not ready yet, the subscription below builds the list later.
    Subscriptions += m.Looks->OfferWindowVisualLoaded.Subscribe([this, update](int offerId, const auto&) {
        if (m.Offers->IsReady() && m.Offers->IsOfferActive(offerId)) update();
    });
    SubscribeToAllDataReady(
        [this, update] {
            // Has to wait for the offers: compared with a list that is not filled yet, remembered
            // ids would seem to be over and would be lost.
            ForgetOldOffers();
            update();
        },
        Cts.Token(), m.Offers);
}

void OfferWindowsRepository::FindOffersWithWindows() {
    // The list is built more than once, so the old one goes first. The order of CurrentOffers is
    // kept, and it decides which unseen offer is the first.
    m_offersWithWindows.clear();
    std::ranges::copy_if(m.Offers->CurrentOffers(), std::back_inserter(m_offersWithWindows),
                         [this](const Offer& offer) { return m.Looks->HasWindowVisualData(offer->Id); });
}

/// One that comes again is new.
void OfferWindowsRepository::ForgetOldOffers() {
    // With 41 and 57 remembered and only 57 still active, 57 alone is kept and saved.
    std::erase_if(m_shown, [this](int offerId) { return !m.Offers->IsOfferActive(offerId); });
    m.Shown->SaveShownOffers(m_shown);
}

std::vector<OfferWindowVisualData> OfferWindowsRepository::Visuals() const {
    std::vector<OfferWindowVisualData> visuals;
    for (const Offer& offer : m_offersWithWindows) visuals.push_back(m.Looks->GetWindowVisualData(offer));
    return visuals;
}

OfferWindowsRepository::Offer OfferWindowsRepository::GetFirstUnseenOfferAndMarkAsShown() {
    ThrowIfDataNotReady();
    // Ends the search for the whole run, even if other offers are still unseen.
    if (m.Run->OfferHasBeenShown()) return nullptr;
    const auto unseen = std::ranges::find_if(
        m_offersWithWindows, [this](const Offer& offer) { return !m_shown.contains(offer->Id); });
    if (unseen == m_offersWithWindows.end()) return nullptr;
    HVLogger::Info("OfferWindowsRepository.GetFirstUnseenOfferAndMarkAsShown::got unseen offer",
                   {{CEParamNameI::OfferId, (*unseen)->Id}});
    MarkAsShown((*unseen)->Id);
    m.Run->MarkOfferAsForcedShown();
    return *unseen;
}

OfferWindowsRepository::Offer OfferWindowsRepository::GetOfferAndMarkAsShown(int offerId) {
    ThrowIfDataNotReady();
    // An offer that is active but whose looks have not come is not in this list either, so asking
    // for it throws as well.
    const auto found = std::ranges::find(m_offersWithWindows, offerId, &ClientOffer::Id);
    if (found == m_offersWithWindows.end()) {
        throw HVOfferSystemException(
            "OfferWindowsRepository.GetOfferAndMarkAsShown::Tried to get invalid or not active offer",
            {{CEParamNameI::OfferId, offerId}});
    }
    // Unlike the automatic way, this does not touch m.Run, so a window that the player chooses is
    // not marked there as a forced one.
    MarkAsShown(offerId);
    return *found;
}

void OfferWindowsRepository::MarkAsShown(int offerId) {
    m_shown.insert(offerId);
    m.Shown->SaveShownOffers(m_shown);
}

void UseAutomaticOffers(Container& scene) { scene.BindInterfacesTo<OfferWindowsUpdateHandler>(); }

}  // namespace zarn::offers
