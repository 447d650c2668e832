#pragma once

namespace zarn {
class Container;
}

namespace zarn::net {

namespace SocialProfileInstaller {

/// The platform and the profile, for the whole run.
void UseSocialProfile(Container& project);

}  // namespace SocialProfileInstaller

namespace SocialSignInInstaller {

/// For a scene in which the player may sign in.
void UseSocialSignIn(Container& scene);

}  // namespace SocialSignInInstaller

namespace SocialAuthMainInstaller {

/// Signing in from the main scene, with the binding and its offer; the scene binds an IAuthOfferQueue.
void UseSocialAuthOnMain(Container& scene);

}  // namespace SocialAuthMainInstaller
}  // namespace zarn::net
