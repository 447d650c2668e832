#pragma once

namespace zarn {
class Container;
}  // namespace zarn
namespace zarn::frame {
struct UIMainContext;
}  // namespace zarn::frame

namespace zarn::talents {

/// The section with the tree of talents and their list, and the window in which they are researched.
void UseTalents(Container& scene, const frame::UIMainContext& context);

}  // namespace zarn::talents
