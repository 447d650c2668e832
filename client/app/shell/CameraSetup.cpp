/*
 * Prepares cameras, global shader values and renderers for drawing a scene. CreateDepthTexture
 * gives the depth camera its target, ShareDepthTexture publishes that target to all shaders, and
 * ReleaseDepthTexture lets go of it. CameraSetup shares it from creation to destruction,
 * MetaCameraSetup only while enabled; both write the same global values, so the last writer wins.
 */
#include "client/app/shell/CameraSetup.h"

#include "client/app/HVSystemInfo.h"
#include "client/app/config/DeviceQuality.h"
#include "platform/draw/Picture.h"
#include "platform/render/Renderer.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

constexpr const char *kDepthTexture = "_CustomDepthTexture", *kNoiseMap = "_NoiseMap", *kFogMap = "_FogMap";

// Compared as whole strings with the lowercase device model, so an entry must be complete and in
// lower case to match.
constexpr std::string_view kModelsLikeX86[] = {"asus z00d",
                                               "samsung gt-i9500",
                                               "samsung gt-p3100",
                                               "lenovo lenovo b8000-h",
                                               "unknown rmd-870",
                                               "huawei huawei g700-u20",
                                               "dns dns airtab mf1011",
                                               "sony d6603",
                                               "sony c2305",
                                               "digma optima e7.1 3g tt7071mg",
                                               "acer a1-811",
                                               "lenovo lenovo s820",
                                               "prestigio pmt3797_3g",
                                               "lenovo ideatab a3000-h",
                                               "lenovo ideatab s6000-h"};

GlobalShaderValues& Shaders() { return GlobalShaderValues::Current(); }

}  // namespace

// Has to run before ShareDepthTexture(true), which publishes the picture stored here.
void CustomDepthSetup::CreateDepthTexture(int width, int height) {
    DepthCamera->Object().SetActive(true);
    DepthCamera->SortsByDistance = false;
    DepthCamera->Target = m_depthTexture = std::make_shared<Picture>(width, height);
}

// Texture and keyword change together, so that the keyword does not stay on once the texture is
// withdrawn.
void CustomDepthSetup::ShareDepthTexture(bool isShared) const {
    Shaders().SetTexture(kDepthTexture, isShared ? m_depthTexture : nullptr);
    if (isShared) {
        Shaders().Keywords.emplace(CUSTOM_DEPTH);
    } else {
        Shaders().Keywords.erase(CUSTOM_DEPTH);
    }
}

void CustomDepthSetup::ReleaseDepthTexture() {
    // The depth camera may already be gone when a scene is torn down, hence the check.
    if (DepthCamera) DepthCamera->Target = nullptr;
    m_depthTexture = nullptr;
}

void CameraSetup::OnCreated() {
    if (DesamplingRate) {
        // The rate divides both sides: 2 turns a 1280 x 720 screen into a 640 x 360 depth texture.
        CreateDepthTexture(Div(Screen::Current().Width(), *DesamplingRate),
                           Div(Screen::Current().Height(), *DesamplingRate));
        DepthCamera->ReplacementShader = DepthShader;
        DepthCamera->ReplacementTag = REPLACEMENT_TAG;
    } else {
        DepthCamera->Object().SetActive(false);
    }
    // Called without a rate as well, which removes a texture and keyword that another setup may
    // have left in the global values.
    ShareDepthTexture(DesamplingRate.has_value());
    BattlefieldCamera->SortsByDistance = false;
    Shaders().SetTexture(kNoiseMap, NoiseMap);
}

void CameraSetup::OnDestroyed() {
    // The global values hold the texture too; without this step it would stay visible to shaders
    // after the release.
    ShareDepthTexture(false);
    ReleaseDepthTexture();
}

void MetaCameraSetup::OnCreated() {
    try {
        CreateDepthTexture(RenderTexture->Width(), RenderTexture->Height());
    } catch (const std::exception&) {
        HVLogger::Error("Failed to create depth texture");
    }
}

void MetaCameraSetup::OnEnabled() {
    ShareDepthTexture(true);
    Shaders().SetTexture(kNoiseMap, NoiseMap);
    // The models are drawn without fog, so a map set earlier must not reach their shaders.
    // OnDisabled does not bring it back; whoever needs it sets it again.
    Shaders().SetData(kFogMap, nullptr);
}

void MetaCameraSetup::OnDisabled() {
    ShareDepthTexture(false);
    Shaders().SetTexture(kNoiseMap, nullptr);
}

void RendererSortingLayer::OnCreated() {
    int index = 0;
    FillRendererSortingOrderRecursively(GetTransform(), 0, index, false);
}

void RendererSortingLayer::FillRendererSortingOrderRecursively(Transform& parentTransform, int sortingLayerID,
                                                               int& index, bool enableResorting) {
    // One call covers the object and everything below it, inactive objects included. As index is a
    // reference, numbering can go on across calls: three renderers starting at 5 get 5, 6 and 7,
    // and the caller is left with 8.
    for (Renderer* renderer : parentTransform.Object().GetComponentsInChildren<Renderer>(Inactive::Include)) {
        if (enableResorting) renderer->SortingOrder = index++;
        renderer->SortingLayer = sortingLayerID;
    }
}

bool GraphicsUtils::IsAdaptMaterialsForX86Enabled() {
    return DeviceQualityUtils::IsMobileX86() ||
           std::ranges::count(kModelsLikeX86, HVSystemInfo::Current().DeviceModelLowercase) > 0;
}

}  // namespace zarn
