#pragma once
#include <map>

namespace zarn {

inline namespace battle {
struct Battle;
}
struct ClientBattleSideAppearance;

namespace view {

/// Of all sides by their ids: in the colour that the script names, else in the next one of their alliance.
std::map<int, const ClientBattleSideAppearance*> SideAppearancesOf(const Battle& battle);

}  // namespace view
}  // namespace zarn
