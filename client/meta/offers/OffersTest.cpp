#include "client/app/config/ClientPrefs.h"
#include "client/meta/offers/ShownOffersCachedData.h"
#include "client/meta/testing/MetaTest.h"

namespace zarn::offers {
namespace {

using OffersTest = MetaTest;

TEST_F(OffersTest, ShownOffersAreRememberedAndADamagedListIsForgotten) {
    using Ids = ShownOffersCachedData::Ids;
    ClientPrefs& prefs = ClientPrefs::Instance();
    const ShownOffersCachedData shown(ClientPrefs::SharedInstance());
    EXPECT_EQ(shown.LoadShownOffers(), Ids());
    shown.SaveShownOffers({57, 41});
    EXPECT_EQ(prefs.GetKey(PrefKeysS::ShownOffers), "[41,57]");
    EXPECT_EQ(shown.LoadShownOffers(), Ids({41, 57}));
    shown.SaveShownOffers({});
    EXPECT_EQ(prefs.GetKey(PrefKeysS::ShownOffers), "");

    for (const char* damaged : {"[41,", "{\"a\":1}", "[\"x\"]"}) {
        prefs.SetKey(PrefKeysS::ShownOffers, damaged);
        EXPECT_EQ(shown.LoadShownOffers(), Ids()) << damaged;
        EXPECT_EQ(TakeErrors().size(), 1);
    }
}

}  // namespace
}  // namespace zarn::offers
