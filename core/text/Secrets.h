#pragma once
#include <string>
#include <string_view>

namespace zarn {

/// Whether values of that name must not be shown: "LoginToken", "password", "sessionId". The device token and
/// the id of a game session are no secrets but identifiers, and a plural like "Tokens" is money.
bool IsSecretName(std::string_view name);

/// Replaces the values of secret names in a text: "https://host/?token=***&page=2", "\"password\":\"***\"".
void MaskSecrets(std::string& text);

}  // namespace zarn
