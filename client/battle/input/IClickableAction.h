#pragma once

namespace zarn::view {

/// A component of something on the battlefield that is no entity, and answers a click while nothing is
/// selected. Its object has a collider and is on that layer.
class IClickableAction {
 public:
    static constexpr int kLayer = 27;

    virtual ~IClickableAction() = default;
    virtual void OnClick() = 0;
};

}  // namespace zarn::view
