#pragma once
#include <functional>

#include "client/gui/elements/UIElement.h"
#include "platform/tasks/Task.h"

namespace zarn {

/// Lies over a progress bar. Its part "Effect" rides on the edge of what is filled; the images "LeftMask" and
/// "RightMask" fill up to it from their sides.
class ProgressBarVfxView final : public UIElement {
 public:
    /// Where the edge is, from 0 to 1.
    void SetX(float lerp) const;
    void SetLeftMaskFill(float value) const { SetFill("LeftMask", value); }
    void SetRightMaskFill(float value) const { SetFill("RightMask", value); }
    /// Whether its particle systems throw out new particles. At first they do not.
    void SetEmitting(bool isEmitting) const;
    /// Takes the edge from one place to another, and tells `show` of each on the way.
    Task<> SlideAsync(float from, float to, Seconds time, std::function<void(float)> show,
                      CancellationToken token, bool isLinear = false) const;

 protected:
    void OnCreated() override { SetEmitting(false); }

 private:
    void SetFill(std::string_view mask, float value) const;
};

/// Keeps an effect in proportion to its parent, which stretches: at that size its scale is 1.
class UIParticleScaler final : public Component {
 public:
    Vector2 SizeOfParent{100};

    void DataParts(DataFields& data);

 protected:
    void OnEnabled() override { OnLateUpdate(); }
    void OnLateUpdate() override;
};

}  // namespace zarn
