/*
 * Turns an offer into its downloaded window, icon and shop cells. LoadOfferVisualAsync is the way
 * in: it lets LoadFromAnyLink try one content host after another, and each try reads the offer's
 * config first, then the templates that the config names. InTime puts a limit on the waiting and
 * wraps what goes wrong. IsFailedDownload looks into that wrapping to tell a host problem, where
 * another host is worth trying, from looks that do not fit the offer. An id that failed stays in
 * m_clientOffersWithError, and this loader does not download it again.
 */
#include "client/meta/offers/OfferBundlesLoader.h"

#include "client/app/ParamNames.h"
#include "client/app/assetcatalog/RemoteCatalogs.h"
#include "client/app/assetcatalog/ResourcesLoader.h"
#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/FeatureToggles.h"
#include "client/data/shop/OffersData.h"
#include "client/gui/ParamNames.h"
#include "client/meta/ParamNames.h"
#include "client/meta/offers/OfferWindowView.h"
#include "core/parameters/ParamNames.h"
#include "platform/scene/DataFields.h"
#include "platform/tasks/Waits.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::offers {
namespace {

/// For each thing that is loaded, in game time. The download itself goes on, and is found by the next
/// attempt.
constexpr Seconds kTimeout{60};

ParamsPairList DetailsOf(const ClientOffer& offer) {
    return {{CEParamNameS::ClientOfferId, offer.ClientOfferId}, {CEParamNameI::OfferId, offer.Id}};
}

/// Why something could not be loaded.
struct Complaint {
    // InTime reports Timeout when the limit ran out and Failure when the loading itself threw.
    const char *Timeout, *Failure;
};
constexpr Complaint kNoConfig{
    "ClientOfferConfigLoader::LoadClientOfferConfigAsync::config loading stopped by timeout",
    "ClientOfferConfigLoader::LoadClientOfferConfigAsync::can't load offer's config"};
constexpr Complaint kNoWindow{
    "OfferWindowAndShopContentLoader.TryLoadOfferWindowAsync::window loading stopped by timeout",
    "OfferWindowAndShopContentLoader.TryLoadOfferWindowAsync::can't load offer's window"};
constexpr Complaint kNoShopViews{
    "OfferWindowAndShopContentLoader.TryLoadShopContentViewsAsync::shop bundles loading stopped by timeout",
    "OfferWindowAndShopContentLoader.TryLoadShopContentViewsAsync::can't load shop bundles"};

// Waits under a token that fires with the caller's or after kTimeout. Errors come out as
// HVException with the original as cause, which IsFailedDownload relies on; a cancellation by the
// caller passes through as it is.
template <class T>
Task<T> InTime(Task<T> loading, Complaint complaint, ParamsPairList details, CancellationToken token) {
    CancellationTokenSource patience = CancellationTokenSource::LinkedTo({token});
    patience.CancelAfter(kTimeout, FrameClock::Game);
    try {
        co_return co_await WithCancellation(std::move(loading), patience.Token());
    } catch (const OperationCanceledException&) {
        // Both ways of cancelling end in the same exception, so the tokens tell them apart: if
        // patience is cancelled and the caller's token is not, the limit ran out.
        if (token.IsCancellationRequested() || !patience.IsCancellationRequested()) throw;
        // With a TimeoutException as cause, LoadFromAnyLink counts this as a failed download and
        // turns to the next host.
        throw HVException(complaint.Timeout, details, std::make_exception_ptr(TimeoutException()));
    } catch (...) {
        throw HVException(complaint.Failure, details, std::current_exception());
    }
}

/// Only then may another host help.
bool IsFailedDownload(std::exception_ptr failure) {
    // Walks down the chain of causes, since InTime has wrapped the first error: an HVException
    // around an IOException takes two rounds and gives true. The exchange empties failure before
    // each throw, so an exception without a cause, or of a foreign type, ends the loop with false.
    while (failure) {
        try {
            std::rethrow_exception(std::exchange(failure, nullptr));
        } catch (const IOException&) {
            return true;
        } catch (const TimeoutException&) {
            return true;
        } catch (const Exception& other) {
            failure = other.Cause();
        } catch (...) {
        }
    }
    return false;
}

bool HasBattlePass(const ClientGoods& goods) {
    return std::ranges::any_of(goods.Products->ProductItems, [](const Ref<ProductItem>& item) {
        return item->Type == ProductItemTypeEnum::CURRENCY &&
               item->TypeId == Currency::ID_PREMIUM_BATTLE_PASS;
    });
}

/// Throws HVOfferSystemException where the looks do not fit the offer.
void Check(bool fits, const char* complaint, const ClientOffer& offer, const ParamsPairList& details = {}) {
    if (fits) return;
    ParamsPairList all = DetailsOf(offer);
    all.insert(all.end(), details.begin(), details.end());
    throw HVOfferSystemException(complaint, all);
}

// A missing window component is refused for any kind of window, but cells are compared only for an
// OfferWindowView. There the counts must agree exactly: 3 sales against 2 cells throws with
// PresetsCount 3 and SalePresetViewCount 2.
void CheckWindow(const ClientOffer& offer, OfferWindowAbstract* window) {
    Check(window,
          "OfferWindowsDataValidator.ValidateOfferWindowExisting::Offer window module has no window template",
          offer);
    if (!dynamic_cast<OfferWindowView*>(window)) return;
    const auto cells = window->GetClientGoodsViews(offer);
    const auto& goods = offer.ClientGoods;
    Check(cells.size() == goods.size(),
          "OfferWindowsDataValidator.ValidateSalePresetsCount::Offer window does not match the data", offer,
          {{CEParamNameI::PresetsCount, std::ssize(goods)},
           {CEParamNameI::SalePresetViewCount, std::ssize(cells)}});
    // Needs the count check above, which keeps cells[i] in range. The rule goes one way: a cell
    // that shows the battle pass needs goods that contain it, but goods with a pass may stand in a
    // cell that does not show it.
    for (std::size_t i = 0; i < goods.size(); ++i) {
        Check(
            !cells[i]->ShowsBattlePass() || HasBattlePass(*goods[i]),
            "OfferWindowsDataValidator.ValidateBattlePass::Sale preset doesn't contain battle pass but view "
            "expects",
            offer, {{CEParamNameS::Identifier, goods[i]->Identifier()}});
    }
}

// The cells are checked before their number, so a template without the component is reported by
// its position, counted from 0, even when the count is wrong too.
void CheckShopViews(const ClientOffer& offer, const ClientOfferWithVisual::ShopViews& views) {
    for (std::size_t i = 0; i < views.size(); ++i) {
        Check(bool(views[i].View),
              "ShopGoodsDataValidator.ValidateViewsExisting::Shop bundle has no ClientGoodsView component",
              offer, {{CEParamNameI::SalePresetIndex, i}});
    }
    Check(views.size() == offer.ClientGoods.size(),
          "ShopGoodsDataValidator.ValidateViewsCount::ClientGoodsView count in shop bundle doesn't match "
          "to salePreset count in offer",
          offer,
          {{CEParamNameI::PresetsCount, std::ssize(offer.ClientGoods)},
           {CEParamNameI::SalePresetViewCount, std::ssize(views)}});
}

}  // namespace

void OfferWindowModule::DataParts(DataFields& data) {
    data("Template", Template);
    data("Icon", Icon);
}

void ShopContentModule::DataParts(DataFields& data) {
    data("Template", Template);
    data("Group", Group);
}

// Both parts are optional, and TryLoadOfferVisualData loads nothing for a part that is absent.
void ClientOfferConfig::DataParts(DataFields& data) {
    data("OfferWindowModule", OfferWindowModule);
    data("ShopContentModules", ShopContentModules);
}

Task<std::optional<ClientOfferWithVisual>> OfferBundlesLoader::LoadOfferVisualAsync(Offer offer,
                                                                                    CancellationToken token) {
    // A failed id costs no further download and gets the same answer as right after its failure:
    // the debug offer or none.
    if (m_clientOffersWithError.contains(offer->Id)) co_return TryToGetDebugOffer();
    try {
        co_return co_await LoadFromAnyLink(offer, token);
    } catch (const std::exception&) {
        m_clientOffersWithError.insert(offer->Id);
        HVLogger::Exception("OfferBundlesLoader::LoadOfferVisualDataAsync::can't load offer's visual data",
                            DetailsOf(*offer), std::current_exception());
    }
    co_return TryToGetDebugOffer();
}

/// A host that fails is left for all downloads of the client, until the next one fails.
Task<ClientOfferWithVisual> OfferBundlesLoader::LoadFromAnyLink(Offer offer, CancellationToken token) const {
    // A copy, so taking out the current host leaves the configuration alone. With hosts A, B and C
    // and B as the current one, the attempts go B, A, C. A current host that is not in the list is
    // still tried first, and then the listed ones.
    std::vector<std::string> others = ClientConfiguration::Instance().CdnLinks();
    if (const auto current = std::ranges::find(others, m.Link->GetLink()); current != others.end())
        others.erase(current);
    for (auto next = others.begin();; ++next) {
        try {
            co_return co_await TryLoadOfferVisualData(offer, token);
        } catch (const std::exception&) {
            // Looks that arrived but do not fit the offer end the search here, without a change of
            // host.
            if (!IsFailedDownload(std::current_exception())) throw;
            ParamsPairList details = DetailsOf(*offer);
            // Read before SetLink below, so the log names the host that failed.
            details.Add(CEParamNameS::CdnLink, m.Link->GetLink());
            HVLogger::Exception(
                "OfferBundlesLoader::TryLoadOfferVisualDataWithCDNChangeOnFail::loading offer's visual data "
                "failed from cdn",
                details, std::current_exception(), DebugOptions::IsExpected);
            // With no host left, the last error becomes the cause. Throwing here also keeps *next
            // below from being read at the end of the list.
            if (next == others.end()) {
                throw HVException(
                    "OfferBundlesLoader::TryLoadOfferVisualDataWithCDNChangeOnFail::can't load offer's "
                    "visual "
                    "data from any cdn",
                    DetailsOf(*offer), std::current_exception());
            }
        }
        // The next round starts again with the config; nothing is carried over from the failed
        // attempt.
        m.Link->SetLink(*next);
    }
}

Task<ClientOfferWithVisual> OfferBundlesLoader::TryLoadOfferVisualData(Offer offer,
                                                                       CancellationToken token) const {
    const ParamsPair id(CEParamNameS::ClientOfferId, offer->ClientOfferId);
    HVLogger::Info("ClientOfferConfigLoader.LoadClientOfferConfigAsync::Starting loading of offer's config",
                   {id});
    // Has to be complete before anything else is requested, because it names the templates.
    const auto config =
        co_await InTime(m.Resources->LoadResourceAsync<ClientOfferConfig>(offer->ClientOfferId.Str(), token),
                        kNoConfig, {id}, token);
    HVLogger::Info("OfferBundlesLoader::LoadOfferVisualDataAsync::offer's config loaded", DetailsOf(*offer));

    // Both load at the same time.
    std::optional<Task<Live<OfferWindowAbstract>>> window;
    std::optional<Task<ClientOfferWithVisual::ShopViews>> shopViews;
    // The key and the modules are passed by value, so the coroutines own them for as long as they
    // are suspended.
    if (config->OfferWindowModule) window = LoadWindow(offer, config->OfferWindowModule->Template, token);
    if (config->ShopContentModules) shopViews = LoadShopViews(offer, *config->ShopContentModules, token);
    ClientOfferWithVisual visual;
    if (window) {
        // An error in either part leaves the method through its co_await, so the caller gets
        // everything the config asks for or nothing.
        visual.OfferWindow = co_await std::move(*window);
        visual.OfferIcon = config->OfferWindowModule->Icon;
    }
    if (shopViews) visual.ShopContentViewDatas = co_await std::move(*shopViews);
    co_return visual;
}

Task<Live<OfferWindowAbstract>> OfferBundlesLoader::LoadWindow(Offer offer, std::string key,
                                                               CancellationToken token) const {
    HVLogger::Info("OfferWindowAndShopContentLoader.TryLoadOfferWindowAsync::Starting loading offer's window",
                   {{CEParamNameS::SceneObjectName, key}});
    // Only the download goes through InTime. What CheckWindow throws below carries no cause, so it
    // is not taken for a failed download.
    const auto object = co_await InTime(m.Resources->LoadResourceAsync<SceneObject>(key, token), kNoWindow,
                                        {{CEParamNameS::ClientOfferId, offer->ClientOfferId}}, token);
    OfferWindowAbstract* const window = object->GetComponent<OfferWindowAbstract>();
    CheckWindow(*offer, window);
    co_return window;
}

Task<ClientOfferWithVisual::ShopViews> OfferBundlesLoader::LoadShopViews(
    Offer offer, std::vector<ShopContentModule> modules, CancellationToken token) const {
    const ParamsPair id(CEParamNameS::ClientOfferId, offer->ClientOfferId);
    std::vector<Task<std::shared_ptr<SceneObject>>> cells;
    for (const ShopContentModule& module : modules) {
        HVLogger::Info(
            "OfferWindowAndShopContentLoader.TryLoadShopContentViewsAsync::Starting loading shop bundle",
            {{CEParamNameS::SceneObjectName, module.Template}, id});
        cells.push_back(m.Resources->LoadResourceAsync<SceneObject>(module.Template, token));
    }
    // One InTime surrounds the whole group: five cells share a single limit of 60 seconds.
    const auto loaded = co_await InTime(WhenAll(std::move(cells)), kNoShopViews, {id}, token);
    HVLogger::Info("OfferWindowAndShopContentLoader.TryLoadShopContentViewsAsync::All shop bundles loaded",
                   {id});
    // Results, modules and sales are matched by index alone, so their order must stay the same all
    // the way.
    ClientOfferWithVisual::ShopViews views;
    for (std::size_t i = 0; i < modules.size(); ++i)
        views.push_back({loaded[i]->GetComponent<goods::ClientGoodsView>(), modules[i].Group});
    CheckShopViews(*offer, views);
    co_return views;
}

std::optional<ClientOfferWithVisual> OfferBundlesLoader::TryToGetDebugOffer() const {
    // Without the cheats feature a failed offer has no looks at all. With it, the offer gets a
    // built-in window, and ShopContentViewDatas stays absent, so SetOfferVisual raises no shop
    // event for it.
    if (!m.Features->IsFeatureEnabled(CommonFeature::CHEATS)) return std::nullopt;
    SceneObject* const window = BuiltInResources::Current().LoadTemplate("Offers/Debug");
    return ClientOfferWithVisual{.OfferWindow = Live(window)->GetComponent<OfferWindowAbstract>(),
                                 .OfferIcon = Sprite::Named("icon:bug")};
}

}  // namespace zarn::offers
