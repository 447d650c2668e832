#pragma once

namespace zarn {
class Container;
namespace frame {
struct UIMainContext;
}
}  // namespace zarn

namespace zarn::arena {

/// Short battles of three players, and the prizes that their points bring.
void UseArena(Container& scene, const frame::UIMainContext& context);

// Its parts.

void UseArenaPrizes(Container& scene);
void UseArenaButtons(Container& scene);

}  // namespace zarn::arena
