#include "client/meta/offers/Installer.h"

#include "client/app/config/ClientPrefs.h"
#include "client/data/shop/OffersData.h"
#include "client/meta/offers/ActiveOffersRepository.h"
#include "client/meta/offers/MiniPromo.h"
#include "client/meta/offers/OfferBundlesLoader.h"
#include "client/meta/offers/OfferWindowsRepository.h"
#include "client/net/messages/IServerMessagesService.h"
#include "core/time/TimeSource.h"

namespace zarn::offers {

void UseOffers(Container& scene) {
    scene.BindInterfacesTo<ActiveOffersRepository>();
    scene.Bind<ShownOffersCachedData>();
    UseOfferBundles(scene);
}

void UseOfferWindows(Container& scene) {
    scene.BindInterfacesAndSelfTo<OfferWindowsRepository>();
    UseOfferWindow(scene);
    UseAutomaticOffers(scene);
    UseMiniPromo(scene);
    UseBoosts(scene);
}

}  // namespace zarn::offers
