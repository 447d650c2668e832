#pragma once
#include <array>

#include "client/gui/elements/UIElement.h"
#include "platform/motion/Tween.h"
#include "platform/scene/NotCopied.h"

namespace zarn {

class RectMask;
class ScrollView;

/// Shows its parts "FirstFade" (left or top) and "SecondFade" where more lies beyond that end of the scroll
/// view on its object. It does nothing until the first ResetFadeAlpha.
class UIAbstractScrollFadingHandler : public View {
 public:
    bool UseCanvasGroupsInsteadImages = false;
    /// How far the content may stick out without counting as hidden.
    float ScrollDelta = 0.02f;
    Seconds FadeDuration{0.5};
    bool IsCanFade = false;

    /// After the content has changed: at the end of the frame the fades are set without a transition.
    void ResetFadeAlpha();
    void OnValueChanged(Vector2 position);
    void DataParts(DataFields& data);

 protected:
    using Corners = std::array<Vector3, 4>;

    void OnCreated() override;
    /// How far the content sticks out at each end.
    virtual std::array<float, 2> Overhang(const Corners& content, const Corners& viewport) const = 0;

 private:
    struct Fade {
        float Target = 0;
        Ref<Tween> Motion;
    };

    Task<> ResetPostFrameAsync();
    void AnimateFading(bool isInstant);

    OptionalPart<SceneObject> m_first{this, "FirstFade"}, m_second{this, "SecondFade"};
    NotCopied<std::array<Fade, 2>> m_fades;
};

class UIScrollFadingHandlerHorizontal final : public UIAbstractScrollFadingHandler {
 private:
    std::array<float, 2> Overhang(const Corners& content, const Corners& viewport) const override {
        return {viewport[1].x - content[1].x, content[2].x - viewport[2].x};
    }
};

class UIScrollFadingHandlerVertical final : public UIAbstractScrollFadingHandler {
 private:
    std::array<float, 2> Overhang(const Corners& content, const Corners& viewport) const override {
        return {content[1].y - viewport[1].y, viewport[0].y - content[0].y};
    }
};

/// Lets the content of the scroll view on its object fade out at the edges beyond which there is more.
class ScrollPanelView final : public UIElement {
 public:
    /// The height over which it fades.
    float Softness = 56;
    float FloatAccuracy = 0.05f;

    void DataParts(DataFields& data);

 protected:
    void OnLateUpdate() override { UpdateSoftMasks(); }

 private:
    void UpdateSoftMasks() const;

    Part<RectMask> m_mask{this, "Viewport"};
};

}  // namespace zarn
