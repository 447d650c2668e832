/*
 * Puts together what the clan screens need in a scene: first the shared services, then the button,
 * the windows, the list and the sections of the player's clan. UseClans is the whole;
 * UseClanServices can be called alone where a scene needs the services without the screens.
 */
#include "client/meta/clans/Installer.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/AvailableLocalesDataSource.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/clans/ClanRules.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/RatingViewProvider.h"
#include "client/meta/clans/ClanCallsService.h"
#include "client/meta/clans/ClanInfoServices.h"
#include "client/meta/clans/ClanInfoViews.h"
#include "client/meta/clans/ClanListService.h"
#include "client/meta/clans/ClanMembership.h"
#include "client/meta/clans/ClanParticipants.h"
#include "client/meta/clans/ClansButton.h"
#include "client/meta/clans/PlayerClanCalls.h"

namespace zarn::clans {

// Types bound with Bind are found by their class alone. One that other code should find through an
// interface needs one of the BindInterfaces forms.
void UseClanServices(Container& scene) {
    scene.BindInterfacesAndSelfTo<ClanRequests>();
    scene.Bind<ClanInfoModel>();
    scene.BindInterfacesAndSelfTo<ClanInfoUIService>();
    scene.Bind<PlayerExtendedPublicClanService>();
    scene.Bind<PlayerClanCallsRepository>();
    scene.Bind<PlayerClanCallsUIService>();
    scene.BindInterfacesAndSelfTo<ClanParticipantsService>();
    scene.BindInterfacesAndSelfTo<ClanCallsService>();
    scene.Bind<ClanListService>();
    scene.Bind<ClanCommonInfoFiller>();
    UseClanMembership(scene);
}

// The context goes to the parts that receive the main screen's frame: the list, the sections and
// the bottom bar.
void UseClans(Container& scene, const frame::UIMainContext& context) {
    UseClanServices(scene);
    UseClansButton(scene);
    UseClanInfoWindow(scene);
    UseClanList(scene, context);
    UsePlayerClanInfoSection(scene, context);
    UseClanParticipantsSection(scene, context);
    UseClanCallsSection(scene, context);
    UseClanBottomBar(scene, context);
    UseClanEditing(scene);
}

}  // namespace zarn::clans
