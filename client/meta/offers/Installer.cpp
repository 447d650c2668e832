#include "client/meta/offers/Installer.h"

#include "client/app/config/ClientPrefs.h"
#include "client/app/data/shop/OffersData.h"
#include "client/meta/offers/ActiveOffersRepository.h"
#include "client/meta/offers/OfferBundlesDataSource.h"
#include "client/meta/offers/OfferLooks.h"
#include "client/meta/offers/ShownOffersCachedData.h"
#include "client/net/messages/IServerMessagesService.h"
#include "core/time/TimeSource.h"

namespace zarn::offers {

void UseOffers(Container& scene) {
    scene.BindInterfacesAndSelfTo<OfferBundlesDataSource>();
    scene.BindInterfacesTo<ActiveOffersRepository>();
    scene.BindInterfacesTo<OfferLooksLoader>();
    scene.Bind<ShownOffersCachedData>();
}

}  // namespace zarn::offers
