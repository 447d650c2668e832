#pragma once
#include <memory>
#include <vector>

#include "platform/injection/Container.h"
#include "platform/reactive/Event.h"
#include "platform/scene/SceneObject.h"
#include "platform/window/Screen.h"

namespace zarn {

class RectTransform;

/// The player's choice to let the interface reach into the unsafe parts beside the safe area.
class IInterfaceSides {
 public:
    virtual ~IInterfaceSides() = default;
    virtual bool DrawInterfaceLeft() const = 0;
    virtual bool DrawInterfaceRight() const = 0;
};

/// A component that places and sizes elements when it is asked to.
class IManualLayout : public Component {
 public:
    virtual void Recalculate() = 0;
};

enum class SideToRecalculate { Both, Left, Right };

/// Elements that stay inside the safe area.
struct SafeAreaRectTransforms {
    int Padding = 0;  // beside the safe area's own
    std::vector<Live<SceneObject>> RectTransforms;
    zarn::SideToRecalculate SideToRecalculate = SideToRecalculate::Both;
};

/// Keeps elements inside the safe area of the screen, also when the phone is turned.
class SafeAreaRectTransformHandler final : public Component {
 public:
    void Construct(Optional<IInterfaceSides> sides) { m_sides = sides; }

    std::vector<SafeAreaRectTransforms> ResizingRectTransforms;
    /// Elements below those that reach the edges of the screen all the same.
    std::vector<Live<SceneObject>> IgnoredRects;
    std::vector<Live<IManualLayout>> ManualLayoutsToRecalculate;
    /// Whether the player's choice counts.
    bool ConsidersSettings = false;
    /// Whether the elements keep from the lower edge too; else the custom ones do.
    bool RecalculatesBottomPadding = false;
    std::vector<Live<SceneObject>> RectsForCustomBottomPadding;

    void RecalculateAllSafeAreas();
    /// The phone was turned, and everything has its new place.
    Event<> OnSafeAreaRecalculated;

 protected:
    void OnFirstFrame() override { Recalculate(); }
    void OnUpdate() override;
    void OnApplicationPause(bool paused) override { m_gamePaused = paused; }
    void OnCopied(const CopyMap& copies) override;

 private:
    void Recalculate();
    void RecalculateSafeArea(RectTransform& rect, const SafeAreaRectTransforms& group);

    std::shared_ptr<IInterfaceSides> m_sides;
    ScreenOrientation m_prevScreenOrientation = ScreenOrientation::LandscapeLeft;
    bool m_gamePaused = false;
};

}  // namespace zarn
