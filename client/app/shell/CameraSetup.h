#pragma once
#include <memory>

#include "platform/render/Camera.h"
#include "platform/render/ShaderValues.h"

// Components that prepare the drawing of a scene. Their members are set before the object is first active.

namespace zarn {

/// A second camera that draws how far away everything is, for shaders that ask.
class CustomDepthSetup : public Component {
 public:
    static constexpr const char* CUSTOM_DEPTH = "_CUSTOM_DEPTH";
    static constexpr const char* REPLACEMENT_TAG = "RenderType";

    Texture NoiseMap;
    Live<Camera> DepthCamera;

 protected:
    void CreateDepthTexture(int width, int height);
    void ShareDepthTexture(bool isShared) const;
    void ReleaseDepthTexture();

 private:
    std::shared_ptr<Picture> m_depthTexture;
};

/// For the battlefield.
class CameraSetup : public CustomDepthSetup {
 public:
    Live<Camera> BattlefieldCamera;
    std::string DepthShader;
    /// By how much the depths are coarser than the screen; none where the quality has no room for them.
    std::optional<int> DesamplingRate;

 protected:
    void OnCreated() override;
    void OnDestroyed() override;
};

/// Does not follow the quality settings, so that measurements can be compared.
class ProfilerCameraSetup final : public CameraSetup {
 public:
    ProfilerCameraSetup() { DesamplingRate = 2; }
};

/// For the models of the main scene, which are drawn into a picture and know no fog.
class MetaCameraSetup final : public CustomDepthSetup {
 public:
    std::shared_ptr<Picture> RenderTexture;

 protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override { ReleaseDepthTexture(); }
};

/// While it is enabled, the camera of its object draws into the picture.
class RenderTextureSetup final : public Component {
 public:
    std::shared_ptr<Picture> RenderTexture;

 protected:
    void OnCreated() override { m_camera = Object().GetComponent<Camera>(); }
    void OnEnabled() override { m_camera->Target = RenderTexture; }
    void OnDisabled() override {
        if (m_camera) m_camera->Target = nullptr;
    }

 private:
    Live<Camera> m_camera;
};

/// Puts all renderers of its object and below into the first sorting layer.
class RendererSortingLayer final : public Component {
 public:
    /// With resorting they are also numbered from `index` on, depth first.
    static void FillRendererSortingOrderRecursively(Transform& parentTransform, int sortingLayerID,
                                                    int& index, bool enableResorting);

 protected:
    void OnCreated() override;
};

namespace GraphicsUtils {

/// Whether the device needs simpler materials.
bool IsAdaptMaterialsForX86Enabled();

}  // namespace GraphicsUtils
}  // namespace zarn
