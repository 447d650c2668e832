/*
 * Registers in the scene's container what the profile needs: the player's own data, the top bar,
 * statistics, the profile page, avatars and the window for changing the name.
 */
#include "client/meta/profile/Installer.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/PersistentAvatarsRepository.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/BindSettings.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/meta/clans/ClanInfoServices.h"
#include "client/meta/profile/OwnProfile.h"
#include "client/meta/profile/ProfilePanels.h"
#include "client/meta/profile/ProfileShowDataService.h"
#include "client/meta/profile/ProfileStatistics.h"

namespace zarn::profile {

void UseProfile(Container& scene, const frame::UIMainContext& context) {
    // Bound by its interfaces too, as the name is first taken from the account in Initialize.
    scene.BindInterfacesAndSelfTo<ProfileRepository>();
    scene.Bind<ProfileClientRemoteUtils>();
    scene.Bind<ProfileWindowShowData>();
    scene.BindInterfacesAndSelfTo<ProfileShowDataService>();
    scene.BindInterfacesAndSelfTo<PlayerInfoFiller>();
    UseTopBarProfile(scene);

    BindSettings<ProfileStatisticsConfig>(scene);
    scene.Bind<ProfileStatisticsController>();
    // Every user gets a controller of its own. A shared one would serve a single page at a time,
    // because Open begins m_open anew and so ends what an earlier page had subscribed to.
    scene.Bind<ProfilePageController>().AsTransient();
    UseProfileWindow(scene);
    UseProfileSection(scene, context);
    UseAvatars(scene);
    UseChangeNameWindow(scene);
}

}  // namespace zarn::profile
