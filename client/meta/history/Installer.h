#pragma once

namespace zarn {
class Container;
}
namespace zarn::frame {
struct UIMainContext;
}

namespace zarn::history {

/// The player's past battles: their list, how each of them went, and their replays.
void UseHistory(Container& scene, const frame::UIMainContext& context);

// The parts of the above.

void UseReplayWindow(Container& scene);
void UseHistorySection(Container& scene, const frame::UIMainContext& context);

}  // namespace zarn::history
