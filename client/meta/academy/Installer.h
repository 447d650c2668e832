#pragma once

namespace zarn {
class Container;
namespace frame {
struct UIMainContext;
}
}  // namespace zarn

namespace zarn::academy {

/// The section, and the academy's missions for whoever asks for them.
void UseAcademy(Container& scene, const frame::UIMainContext& context);

}  // namespace zarn::academy
