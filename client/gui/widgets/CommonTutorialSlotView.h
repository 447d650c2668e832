#pragma once
#include <string>
#include <vector>

#include "client/gui/elements/UIElement.h"
#include "core/pools/SceneObjectPool.h"

namespace zarn {

ENUM(CornerEdge, LeftBottom, LeftTop, RightBottom, RightTop)
ENUM(CornerMoveDirection, Any, Horizontal, Vertical)
ENUM(HintMoveDirection, None, FromBottomToTop, FromTopToBottom, FromLeftToRight, FromRightToLeft,
     FromCenterToTop, FromCenterToBottom, FromCenterToLeft, FromCenterToRight)

/// How one corner of the tutorial's frame moves.
struct CornerFrameData {
    zarn::CornerEdge CornerEdge{};
    zarn::CornerMoveDirection CornerMoveDirection{};

    void DataParts(DataFields& data);
};

/// Marks an element that the tutorial may point at. The names are in client/data/tutorial/SlotNames.h.
class CommonTutorialSlotView final : public UIElement, public IReusable {
 public:
    std::string SlotName;
    // The hand
    float Rotation = 345;
    Vector3 ArrowPointerScale{2.5f};
    // The frame
    std::vector<zarn::CornerFrameData> CornerFrameData;
    Vector2 FramePointerStartScale{1}, FramePointerCornerOffset{20};
    Vector2 FramePointerStartSize{300}, FramePointerLoopSize{150};
    /// Whether it is pointed at only where a tap would reach it.
    bool UseRaycast = true;
    // The hint; without a place there is none.
    OptionalPart<RectTransform> HintSlotTransform{this, "HintPlace"};
    zarn::HintMoveDirection HintMoveDirection{};
    float HintMoveOffset = 0;

    void SetSlotName(std::string name) { SlotName = std::move(name); }
    void SetVisualSettings(float rotation, Vector3 arrowScale) {
        Rotation = rotation;
        ArrowPointerScale = arrowScale;
    }
    /// Those that are on the screen, in no certain order.
    static const std::vector<CommonTutorialSlotView*>& OnScreen();
    /// Of the nearest canvas above.
    int SortingOrder() const;

    void Create() override {}
    void Destroy() override { SlotName.clear(); }
    void DataParts(DataFields& data);

 protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace zarn
