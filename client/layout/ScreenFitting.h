#pragma once
#include <string>

#include "platform/reactive/Event.h"
#include "platform/scene/SceneObject.h"

// What depends on the size and the shape of the screen.
namespace zarn {

class DataFields;

/// Lets the canvas on its object keep its width on narrow screens, so that nothing is cut off there.
class TabletCanvasScaler final : public Component {
 public:
    bool IsScalingEnabled = false;
    /// Width by height, up to which a screen is narrow.
    float MarginalAspectRatioValue = 0;
    float TabletMatch = 0;
    bool IsPreparableOnAwake = false;

    /// Measures the screen, as it does from then on whenever that is resized.
    void Prepare();
    bool IsReady() const { return m_wideMatch.has_value(); }
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;

 private:
    std::optional<float> m_wideMatch;
};

/// Tells when its element has another size than in the frame before.
class RectTransformSizeObserver final : public Component {
 public:
    Event<> OnRectTransformSizeChanged;
    void InvokeRectTransformSizeChanged() const { OnRectTransformSizeChanged.Raise(); }

 protected:
    void OnUpdate() override;

 private:
    Vector2 m_prevSize{0};
};

// With these two, one unit of the world is one pixel, counted from the lower left corner.
class GUIRootObjectTuner final : public Component {
 protected:
    void OnFirstFrame() override;
};

class GUICameraTuner final : public Component {
 protected:
    void OnFirstFrame() override;
};

/// The base of settings that name a view's template twice: for wide screens and for narrow ones. The screen
/// is measured once in a run.
struct AbstractInstallerConfig {
    static constexpr float MARGINAL_ASPECT_RATIO_VALUE = 1.75f;
    enum class ScreenFormat { Wide, Narrow };

    bool IsMultiTemplateSystemEnable = false;

    static ScreenFormat FormatOf(Vector2 screen) {
        return screen.x / screen.y > MARGINAL_ASPECT_RATIO_VALUE ? ScreenFormat::Wide : ScreenFormat::Narrow;
    }
    template <class T>
    const Live<T>& GetReadyTemplateByWidth(const Live<T>& wide, const Live<T>& narrow) const {
        return narrow && PrefersNarrow() ? narrow : wide;
    }
    const std::string& GetReadyTemplatePathByWidth(const std::string& wide, const std::string& narrow) const {
        return !narrow.empty() && PrefersNarrow() ? narrow : wide;
    }
    void DataParts(DataFields& data);

 private:
    bool PrefersNarrow() const;
};

/// The settings of an installer that needs one view: {"View": "Windows/Dialog", "ViewNarrow": ...}.
struct ViewInstallerConfig : AbstractInstallerConfig {
    Live<SceneObject> View, ViewNarrow;

    /// The template that the settings of that name give for this screen. Throws HVException where there are
    /// none.
    static SceneObject& LoadView(std::string_view name);
    void DataParts(DataFields& data);
};

namespace GUIUtils {

inline constexpr float DEFAULT_DPI = 160;

/// The screen's density when it was first asked for.
float GetDpi();
inline float GetTargetDpi() { return GetDpi(); }
inline float GetScale() { return GetDpi() / DEFAULT_DPI; }

}  // namespace GUIUtils

}  // namespace zarn
