#pragma once
#include <string>
#include <string_view>

namespace zarn::server {

class GameServer;

/// The page on which a player pays for something in the browser; `path` is what follows "/pay/" in its
/// address. With `isPaying` its button has been pressed. An address that was never given out has an empty
/// page.
std::string PaymentPage(GameServer& server, std::string_view path, bool isPaying);

}  // namespace zarn::server
