#pragma once

namespace zarn {
class PersistentLocalizationRepository;
}

namespace zarn::net::LogonPreLocalization {

/// Gives the client texts before it has spoken to a server: those that it downloaded last, else the built-in
/// ones of the player's language, of the device's, or the English ones.
void LoadTexts(PersistentLocalizationRepository& repository);

}  // namespace zarn::net::LogonPreLocalization
