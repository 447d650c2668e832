#pragma once

#include "platform/math/Curve.h"
#include "platform/ui/graphics/Image.h"

namespace zarn::view {

/// Lets the image on its object fill up to a new value within a tick.
class ProgressBarFill final : public Component {
 public:
    /// From 0 to 1.
    float Value() const { return Fill().FillAmount; }
    void GlideTo(int position, int amount);
    void Empty();
    void SetColors(const Gradient& gradient, bool isSwiped = false) const;

 private:
    void OnUpdate() override;
    Image& Fill() const { return *Object().GetComponent<Image>(); }

    float m_progressPrev = 0, m_progressNew = 0;
    std::optional<int> m_tick;  // at which it is there
};

}  // namespace zarn::view
