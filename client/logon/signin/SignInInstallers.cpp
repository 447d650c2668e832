#include "client/logon/signin/SignInInstallers.h"

#include "client/app/config/ClientPrefs.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/logon/signin/SocialSignInOnMain.h"
#include "client/net/messages/IServerMessagesService.h"
#include "core/analytics/ClientEvents.h"
#include "platform/scene/DataFields.h"

namespace zarn::net {

void SocialProfileInstaller::UseSocialProfile(Container& project) {
    project.Bind<IHVSocialPlatform>().FromMethod(
        [](Container&) { return HVSocialPlatformFactory::Create(); });
    project.Bind<HVSocialPlatformFacade>();
    project.Bind<SocialProfilePrefsDataManager>();
    project.BindInterfacesAndSelfTo<PersistentSocialProfileRepository>();
}

void SocialSignInInstaller::UseSocialSignIn(Container& scene) {
    using DebugConfiguration = ClientDebugHVSocialProfileStandaloneModificationConfiguration;
    scene.BindInterfacesAndSelfTo<SocialSignInService>();
    scene.Bind<ClientDebugHVSocialProfileModificationService>();
    if (const auto configuration =
            BuiltInResources::Current().Load<DebugConfiguration>(DebugConfiguration::NAME)) {
        scene.Bind<DebugConfiguration>().FromInstance(configuration);
    }
}

void SocialAuthMainInstaller::UseSocialAuthOnMain(Container& scene) {
    SocialSignInInstaller::UseSocialSignIn(scene);
    scene.Bind<SignInOnMainAvailabilityChecker>();
    scene.Bind<SocialSignInOnMainService>();
    scene.BindInterfacesAndSelfTo<SignInProposalController>();
    scene.Bind<AuthOfferReactiveItemHandler>();
}

}  // namespace zarn::net
