#pragma once
#include "client/meta/frame/UIMainContext.h"

namespace zarn {
class Container;
}

namespace zarn::entity {

/// The screen of a unit, a hero, a building or a scroll.
void UseEntityInfo(Container& scene, const frame::UIMainContext& context);

}  // namespace zarn::entity
