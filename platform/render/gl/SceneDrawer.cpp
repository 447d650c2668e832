#include "platform/render/gl/SceneDrawer.h"

#include "platform/render/Atmosphere.h"
#include "platform/render/Camera.h"
#include "platform/render/gl/SunView.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn::gl {
namespace {

enum TextureUnit { kImageUnit, kShadowUnit, kFogUnit };

/// The screen's, and a few for portraits and icons.
constexpr std::size_t kMostTargets = 4;

Vector3 Rgb(const Color& color) { return {color.R, color.G, color.B}; }

struct Shading {
    const char* FragmentFile;
    const char* Switches;
    bool TakesLight;
};

Shading ShadingOf(ShaderKind shader) {
    switch (shader) {
        case ShaderKind::Lit:
            return {"Lit.frag", "", true};
        case ShaderKind::Foliage:
            return {"Lit.frag", " SWAYS", true};
        case ShaderKind::Water:
            return {"Water.frag", "", true};
        case ShaderKind::Unlit:
            return {"Unlit.frag", "", false};
        case ShaderKind::Additive:
            return {"Unlit.frag", " ADDS", false};
        case ShaderKind::Grid:
            return {"Unlit.frag", " FADES_FROM_CENTER", false};
        case ShaderKind::Outline:
            return {"Unlit.frag", " OUTLINES", false};
    }
    std::unreachable();
}

void Enable(GLenum capability, bool isOn) { isOn ? glEnable(capability) : glDisable(capability); }

void SetStateFor(const DrawBatch::Kind& kind) {
    const bool isBody = kind.Shader == ShaderKind::Lit || kind.Shader == ShaderKind::Foliage;
    const bool isOutline = kind.Shader == ShaderKind::Outline;
    Enable(GL_BLEND, kind.IsBlended);
    Enable(GL_CULL_FACE, isBody || isOutline);
    glCullFace(isOutline ? GL_FRONT : GL_BACK);
    glDepthMask(isBody);
    // Marks lie in the ground's own plane.
    Enable(GL_POLYGON_OFFSET_FILL, !isBody && !isOutline && kind.Shader != ShaderKind::Water);
    glPolygonOffset(-2, -8);
}

}  // namespace

/// What is the same for all that a camera sees.
struct SceneDrawer::View {
    Matrix ToClip;
    Vector3 Eye;
    float PixelSize;  // as a part of half the picture's height
    float Zoom;       // how many of those halves a length of 1 takes at a distance of 1
    Sunlight Sun = Sunlight::Current();
    std::optional<SunView> Shadows;
    std::shared_ptr<const DataTexture> FogOfWar = GlobalShaderValues::Current().GetData("_FogMap");
};

const ColorTarget& SceneDrawer::Draw(const Camera& camera) {
    if (const int frame = FrameLoop::Current().FrameCount(); std::exchange(m_countedFrame, frame) != frame) {
        m_counters = {};
    }
    m_quality = DrawingQuality::Current();
    if (m_quality.IsModestInSoftware && IsSoftwareContext()) m_quality = {};
    m_list.Clear();
    m_uploads.Sweep();
    camera.Collect(m_list);
    const Batches batches = m_list.InOrder();
    m_counters.Batches += static_cast<int>(batches.size());

    glActiveTexture(GL_TEXTURE0 + kImageUnit);
    const ColorTarget& target = TargetFor(camera);
    View view{.ToClip = camera.Projection() * camera.ViewMatrix(),
              .Eye = camera.GetTransform().Position(),
              .PixelSize = 2.0f / static_cast<float>(target.Height),
              .Zoom = camera.Projection()[1].y};
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glFrontFace(GL_CW);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

    if (camera.ReplacementShader == "Overdraw") {
        target.Begin({0, 0, 0, 1});
        DrawOverdraw(view, batches);
        target.Finish();
        return target;
    }
    const int shadowMapSize = m_quality.ShadowMapSize;
    if (shadowMapSize > 0 && view.Sun.ShadowStrength > 0) {
        if (!m_shadows || m_shadows->Size != shadowMapSize) m_shadows.emplace(shadowMapSize);
        view.Shadows = SunView::Over(camera, view.Sun.Direction, shadowMapSize);
        DrawShadows(view, batches);
    }
    target.Begin(camera.ClearsBackground ? camera.Background.WithAlpha(1) : Color{0, 0, 0, 0});
    DrawColors(view, batches);
    target.Finish();
    return target;
}

const ColorTarget& SceneDrawer::TargetFor(const Camera& camera) {
    const Rect pixels = camera.PixelRect();
    const int width = std::max(static_cast<int>(std::lround(pixels.Width)), 1);
    const int height = std::max(static_cast<int>(std::lround(pixels.Height)), 1);
    const int samples = m_quality.Samples;
    const auto fitting = std::ranges::find_if(m_targets, [&](const ColorTarget& target) {
        return target.Width == width && target.Height == height && target.Samples == samples;
    });
    if (fitting != m_targets.end()) {
        m_targets.splice(m_targets.begin(), m_targets, fitting);
    } else {
        if (m_targets.size() == kMostTargets) m_targets.pop_back();
        m_targets.emplace_front(width, height, samples);
    }
    return m_targets.front();
}

void SceneDrawer::DrawShadows(const View& view, const Batches& batches) {
    m_shadows->Begin();
    SetStateFor({.Shader = ShaderKind::Lit});
    const Program& program = m_programs.Get("Surface.vert", "Shadow.frag", "DEPTH_ONLY");
    program.Use();
    program.Set("ToClip", view.Shadows->ToClip);
    ++m_counters.ShaderChanges;
    for (const DrawBatch* batch : batches) {
        if (batch->What.CastsShadows) DrawBatchWith(program, *batch);
    }
}

void SceneDrawer::DrawColors(const View& view, const Batches& batches) {
    std::string everywhere = Atmosphere::Current().HasFog ? " HAZE" : "";
    std::string inLight;
    if (view.Shadows) {
        inLight += m_quality.HasSoftShadows ? " SHADOWS SOFT_SHADOWS" : " SHADOWS";
        glActiveTexture(GL_TEXTURE0 + kShadowUnit);
        glBindTexture(GL_TEXTURE_2D, m_shadows->Depths());
    }
    if (view.FogOfWar) {
        inLight += " FOG_OF_WAR";
        glActiveTexture(GL_TEXTURE0 + kFogUnit);
        m_uploads.Bind(view.FogOfWar);
    }
    glActiveTexture(GL_TEXTURE0 + kImageUnit);

    m_inUse = nullptr;
    for (const DrawBatch* batch : batches) {
        const Shading shading = ShadingOf(batch->What.Shader);
        const std::string switches = everywhere + shading.Switches +
                                     (shading.TakesLight ? inLight : " UNLIT") +
                                     (batch->Image ? " TEXTURED" : "");
        const Program& program = m_programs.Get("Surface.vert", shading.FragmentFile, switches);
        Use(program, view);
        SetStateFor(batch->What);
        if (batch->Image) m_uploads.Bind(batch->Image);
        DrawBatchWith(program, *batch);
    }
}

void SceneDrawer::DrawOverdraw(const View& view, const Batches& batches) {
    glDisable(GL_DEPTH_TEST);
    const Program& program = m_programs.Get("Surface.vert", "Overdraw.frag", "DEPTH_ONLY");
    program.Use();
    program.Set("ToClip", view.ToClip);
    ++m_counters.ShaderChanges;
    for (const DrawBatch* batch : batches) {
        DrawBatch::Kind kind = batch->What;
        kind.IsBlended = true;
        SetStateFor(kind);
        DrawBatchWith(program, *batch);
    }
}

void SceneDrawer::Use(const Program& program, const View& view) {
    if (std::exchange(m_inUse, &program) == &program) return;
    ++m_counters.ShaderChanges;
    program.Use();
    program.Set("ToClip", view.ToClip);
    program.Set("Eye", view.Eye);
    program.Set("PixelAtUnitDistance", view.PixelSize / view.Zoom);
    program.Set("SunDirection", view.Sun.Direction);
    program.Set("SunColor", view.Sun.Color);

    const Atmosphere& air = Atmosphere::Current();
    program.Set("SkyColor", Rgb(air.SkyColor));
    program.Set("EquatorColor", Rgb(air.EquatorColor));
    program.Set("GroundColor", Rgb(air.GroundColor));
    program.Set("HazeColor", Rgb(air.FogColor));
    program.Set("HazeStart", air.FogStart);
    program.Set("HazeEnd", air.FogEnd);

    if (view.Shadows) {
        program.SetTextureUnit("ShadowMap", kShadowUnit);
        program.Set("ToSunClip", view.Shadows->ToClip);
        program.Set("ShadowTexel", view.Shadows->TexelInWorld);
        program.Set("ShadowStrength", view.Sun.ShadowStrength);
    }
    if (view.FogOfWar) {
        program.SetTextureUnit("_FogMap", kFogUnit);
        program.Set("_MapSize", GlobalShaderValues::Current().GetVector("_MapSize"));
        program.Set("_FogTime", GlobalShaderValues::Current().GetFloat("_FogTime"));
    }
}

void SceneDrawer::DrawBatchWith(const Program& program, const DrawBatch& batch) {
    if (const Material* material = batch.What.Values) {
        for (const char* name : {"_Scale", "_Power", "_DistortionPower", "_Size"}) {
            program.Set(name, material->GetFloat(name));
        }
        program.Set("_Center", material->GetVector("_Center"));
        // A number for the wind in the trees, four for the waves.
        program.Set("WindTime", material->GetFloat("_AccumulatedTime"));
        program.Set("WaveTimes", material->GetVector("_AccumulatedTime"));
    }
    if (!batch.Shape) m_quads.Set(batch.Vertices);
    const Geometry& geometry = batch.Shape ? m_uploads.Of(batch.Shape) : m_quads;
    geometry.Draw(batch.Instances);

    const auto copies = static_cast<int>(batch.Instances.size());
    ++m_counters.DrawCalls;
    m_counters.Triangles += geometry.TriangleCount() * copies;
    m_counters.Vertices += geometry.VertexCount() * copies;
}

}  // namespace zarn::gl
