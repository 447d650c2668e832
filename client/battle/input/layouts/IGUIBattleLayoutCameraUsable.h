#pragma once

namespace zarn::view {

/// A layout that can tell whether the player still has a reason to move the camera in it.
class IGUIBattleLayoutCameraUsable {
 public:
    virtual ~IGUIBattleLayoutCameraUsable() = default;
    virtual bool IsCameraTranslateAllowed() const = 0;
};

}  // namespace zarn::view
