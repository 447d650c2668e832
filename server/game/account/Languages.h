#pragma once
#include "platform/values/Ref.h"

namespace zarn {
struct HolmvikLocale;
enum class LocaleEngineEnum : int;
}  // namespace zarn

// In which language a player reads the game.

namespace zarn::server {

class GameServer;

/// English where there are no texts in the player's own.
Ref<HolmvikLocale> LocaleOf(GameServer& server, int accountId);
/// A text of the content by its name.
std::string TextFor(GameServer& server, int accountId, std::string_view name);
/// Clients say at each login which language they speak.
void RememberLanguage(GameServer& server, int accountId, LocaleEngineEnum language);

}  // namespace zarn::server
