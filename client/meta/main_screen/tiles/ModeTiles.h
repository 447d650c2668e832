#pragma once

namespace zarn {
class Container;
}

namespace zarn::main_screen {

void UseModeTiles(Container& scene);

}  // namespace zarn::main_screen
