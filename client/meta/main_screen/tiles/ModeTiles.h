#pragma once

namespace zarn {
class Container;
}

namespace zarn::main_screen {

void UseModeTiles(Container& scene);
void UseRankedTiles(Container& scene);
/// What victories bring for the battle pass, on the tiles where they do.
void UseBpBonus(Container& scene);

}  // namespace zarn::main_screen
