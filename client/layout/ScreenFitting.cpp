/*
 * Fits the interface to the screen: the canvas match, the pixel placement of root and camera, and
 * the choice between wide and narrow templates. The components work from their lifecycle methods,
 * and the canvas one also on every resize. Template format and density are kept in function
 * statics, so a later resize does not change them.
 */
#include "client/layout/ScreenFitting.h"

#include "client/app/ParamNames.h"
#include "platform/render/Camera.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

const TemplateClass<TabletCanvasScaler> kTabletCanvasScaler;
const TemplateClass<RectTransformSizeObserver> kRectTransformSizeObserver;
const TemplateClass<GUIRootObjectTuner> kGUIRootObjectTuner;
const TemplateClass<GUICameraTuner> kGUICameraTuner;

}  // namespace

void TabletCanvasScaler::DataParts(DataFields& data) {
    data("IsEnabled", IsScalingEnabled);
    data("MarginalAspectRatioValue", MarginalAspectRatioValue);
    data("TabletMatch", TabletMatch);
    data("IsPreparableOnAwake", IsPreparableOnAwake);
}

void TabletCanvasScaler::OnCreated() {
    if (IsPreparableOnAwake) Prepare();
}

void TabletCanvasScaler::Prepare() {
    Canvas& canvas = *Live(Object().GetComponent<Canvas>());
    Screen& screen = Screen::Current();
    // The canvas's own match must be read before SetMatchWidthOrHeight overwrites it; the same
    // condition keeps repeated calls from subscribing twice. This runs even with scaling off, so
    // the saved match is there when it is switched on.
    if (!m_wideMatch) {
        m_wideMatch = canvas.MatchWidthOrHeight();
        screen.Resized.Add(this, &TabletCanvasScaler::Prepare);
    }
    if (!IsScalingEnabled) return;
    // With a margin of 1.5, 2048 by 1536 gives 1.33 and takes TabletMatch, while 1920 by 1080
    // gives 1.78 and goes back to the saved match.
    canvas.SetMatchWidthOrHeight(
        screen.Size().x / screen.Size().y <= MarginalAspectRatioValue ? TabletMatch : *m_wideMatch);
}

void RectTransformSizeObserver::OnUpdate() {
    constexpr float kLeastChange = 1e-5f;
    const Vector2 size = RectOf(*this).SizeDelta();
    // Returns without storing the size, so tiny changes add up against the old one until they are
    // reported.
    if (glm::distance(size, m_prevSize) < kLeastChange) return;
    m_prevSize = size;
    InvokeRectTransformSizeChanged();
}

void GUIRootObjectTuner::OnFirstFrame() {
    GetTransform().SetLocalPosition({-Screen::Current().Size() / 2.0f, 0});
}

void GUICameraTuner::OnFirstFrame() {
    Live(Object().GetComponent<Camera>())->OrthographicSize = Screen::Current().Size().y / 2;
}

void AbstractInstallerConfig::DataParts(DataFields& data) {
    data("IsMultiTemplateSystemEnable", IsMultiTemplateSystemEnable);
}

bool AbstractInstallerConfig::PrefersNarrow() const {
    // 1920 by 1080 gives 1.78 and is wide; exactly 1.75 is still narrow.
    static const ScreenFormat screenFormat = FormatOf(Screen::Current().Size());
    return IsMultiTemplateSystemEnable && screenFormat == ScreenFormat::Narrow;
}

void ViewInstallerConfig::DataParts(DataFields& data) {
    AbstractInstallerConfig::DataParts(data);
    data("View", View);
    data("ViewNarrow", ViewNarrow);
}

SceneObject& ViewInstallerConfig::LoadView(std::string_view name) {
    const auto config = BuiltInResources::Current().Load<ViewInstallerConfig>(name);
    if (!config)
        throw HVException("The settings of an installer are missing", {{CEParamNameS::AssetName, name}});
    BuiltInResources::Current().Unload(name);
    return *config->GetReadyTemplateByWidth(config->View, config->ViewNarrow);
}

float GUIUtils::GetDpi() {
    constexpr float kUnknownBelow = 0.0001f;
    static const float density = Screen::Current().Density;
    // A density near zero counts as unknown and becomes 160, which makes GetScale 1.
    return std::abs(density) < kUnknownBelow ? DEFAULT_DPI : density;
}

}  // namespace zarn
