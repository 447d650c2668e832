#pragma once
#include "core/scene/Singletons.h"
#include "platform/ui/RectTransform.h"

namespace zarn {

class Camera;
class Collider;
class DataFields;
class TabletCanvasScaler;
class UIHintRich;
class UIInfoFeed;

namespace UIConstants {

inline constexpr Seconds LONG_PRESS{0.5};
inline constexpr int PVP_POST_COMBAT_SEVEN_MEDALS_COUNT = 7;

}  // namespace UIConstants

/// The canvas of a scene. It is at least 1920 units wide and 1080 high, whatever the shape of the screen. The
/// static functions mean that of the current scene, and throw where it has none.
class UI final : public SceneComponentSceneSingleton<UI> {
 public:
    /// Puts one into the active scene, with a back key and a feed of notices.
    static UI& Create();

    /// The parent of screens and windows.
    static RectTransform& Root() { return Current().Child("Root"); }
    /// The parent of what covers them.
    static RectTransform& ServiceRoot() { return Current().Child("ServiceRoot"); }
    static zarn::Canvas& Canvas();
    static TabletCanvasScaler& CanvasScaler();
    static Vector2 ScreenSize() { return Root().Size(); }
    /// Null where the scene has none.
    static UIHintRich* HintRich();
    static UIInfoFeed& InfoFeed();

    // Points as seen from the middle of the root, or from the pivot of the rectangle.
    static Vector2 ScreenToUI(Vector2 screenPosition) { return ScreenToUI(Root(), screenPosition); }
    static Vector2 ScreenToUI(const RectTransform& rect, Vector2 screenPosition);
    static Vector2 WorldToUI(const Camera& worldCamera, Vector3 worldPosition);
    /// Over the collider's head.
    static Vector2 GetContextMenuPosition(const Camera& worldCamera, const Collider& collider);

    /// Switched off, only what has a canvas of its own is drawn: windows, and the picture behind them.
    static void SetRootCanvasEnabled(bool enabled);

    void DataParts(DataFields& data);

 protected:
    void OnSingletonAwake() override;
    void OnSingletonStart() override;

 private:
    static UI& Current();
    RectTransform& Child(std::string_view name) const;

    Live<SceneObject> m_infoFeedTemplate;
    Live<UIHintRich> m_richHint;
    Live<UIInfoFeed> m_infoFeed;
};

}  // namespace zarn
