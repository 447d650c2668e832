#pragma once

namespace zarn {
struct RegistrationRequest;
struct SocialProfile;
}  // namespace zarn

namespace zarn::server {

class Connection;
class GameServer;

// Profiles of the phones' platforms, by which an account is found again on another device.

/// The account that has the profile; 0 for none.
int AccountOf(GameServer& server, const SocialProfile& profile);
void BindProfile(GameServer& server, int accountId, const SocialProfile& profile);

/// Gives a device that asks for a new account the one of its profile, with a new token; says whether there is
/// one. Nobody here can ask a platform whose profile it is, so that only servers for testers take its word.
bool TryRestoreAccount(GameServer& server, Connection& connection, const RegistrationRequest& request);

}  // namespace zarn::server
