/*
 * Draws what a camera collects into a frame. DrawInto empties the draw list, lets the camera fill
 * it and sends all its data to the driver at once; then it draws either the overdraw picture, or
 * the shadows followed by the colours. All passes end in Issue, which makes the draw call and
 * counts it. Programs, uploads, targets and the shadow map are kept from one call to the next. The
 * passes share OpenGL's state, above all the active texture unit and the program in use, so their
 * order matters.
 */
#include "platform/render/gl/SceneDrawer.h"

#include "platform/render/Atmosphere.h"
#include "platform/render/Camera.h"
#include "platform/render/gl/SunView.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn::gl {
namespace {

// Each unit keeps its own binding: shadows, fog and places are bound once for a pass, while the
// image changes between batches.
enum TextureUnit { kImageUnit, kShadowUnit, kFogUnit, kPlacesUnit };

/// The screen's, and a few for portraits and icons.
constexpr std::size_t kMostTargets = 4;

Vector3 Rgb(const Color& color) { return {color.R, color.G, color.B}; }

glm::ivec2 SizeOf(const Camera& camera) {
    const Rect pixels = camera.PixelRect();
    // At least 1 by 1, as a target needs some size and the view divides by the height.
    return glm::max(glm::ivec2(glm::round(Vector2(pixels.Width, pixels.Height))), 1);
}

struct Shading {
    const char* FragmentFile;
    const char* Switches;
    bool TakesLight;
};

// Switches begin with a blank, because DrawColors joins them to others without adding one.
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
    // A new ShaderKind needs a case above; getting here is undefined behaviour.
    std::unreachable();
}

void Enable(GLenum capability, bool isOn) { isOn ? glEnable(capability) : glDisable(capability); }

// Sets all of this state each time, so that nothing remains from the batch before.
void SetStateFor(const DrawBatch::Kind& kind) {
    const bool isBody = kind.Shader == ShaderKind::Lit || kind.Shader == ShaderKind::Foliage;
    const bool isOutline = kind.Shader == ShaderKind::Outline;
    Enable(GL_BLEND, kind.IsBlended);
    Enable(GL_CULL_FACE, isBody || isOutline);
    // An outline shows only the far side of its hull, which is seen around the body and does not
    // cover it.
    glCullFace(isOutline ? GL_FRONT : GL_BACK);
    // Other kinds are tested against the depth of the bodies but leave none themselves.
    glDepthMask(isBody);
    // Marks lie in the ground's own plane.
    Enable(GL_POLYGON_OFFSET_FILL, !isBody && !isOutline && kind.Shader != ShaderKind::Water);
    // Negative offsets pull the faces towards the camera in depth. They count only where the
    // offset is enabled above.
    glPolygonOffset(-2, -8);
}

// The program must be in use. A value that the material lacks is set to 0, so that none of an
// earlier material's stays in the program.
void SetValuesOf(const Material& material, const Program& program) {
    for (const char* name : {"_Scale", "_Power", "_DistortionPower", "_Size"}) {
        program.Set(name, material.GetFloat(name));
    }
    program.Set("_Center", material.GetVector("_Center"));
    // A number for the wind in the trees, four for the waves.
    program.Set("WindTime", material.GetFloat("_AccumulatedTime"));
    // A material holds one type under a name, so at most one of these two reads finds the time and
    // the other gives 0.
    program.Set("WaveTimes", material.GetVector("_AccumulatedTime"));
}

}  // namespace

/// What is the same for all that a camera sees.
struct SceneDrawer::View {
    Matrix ToClip;
    Vector3 Eye;
    float PixelSize;  // as a part of half the picture's height
    float Zoom;       // how many of those halves a length of 1 takes at a distance of 1
    Sunlight Sun = Sunlight::Current();
    // Filled only when shadows are drawn; DrawColors and Use go by it.
    std::optional<SunView> Shadows;
    std::shared_ptr<const DataTexture> FogOfWar = GlobalShaderValues::Current().GetData("_FogMap");
};

// Falls back to the default quality where software draws and the wish allows for that. The driver
// is asked only in that case.
DrawingQuality SceneDrawer::Quality() {
    const DrawingQuality& wanted = DrawingQuality::Current();
    return wanted.IsModestInSoftware && IsSoftwareContext() ? DrawingQuality() : wanted;
}

// The result belongs to m_targets. A later camera of the same size draws over it, and cameras of
// other sizes can push it out, so it should be used before the next call.
const ColorTarget& SceneDrawer::Draw(const Camera& camera) {
    const ColorTarget& target = TargetFor(camera);
    DrawInto(target.FrameToDrawInto(), camera);
    target.Finish();
    return target;
}

void SceneDrawer::DrawInto(GLuint frame, const Camera& camera) {
    const int frameCount = FrameLoop::Current().FrameCount();
    // The counters add up over all cameras of a frame and begin anew with the first call in the
    // next one.
    if (std::exchange(m_countedFrame, frameCount) != frameCount) m_counters = {};
    m_quality = Quality();
    m_list.Clear();
    // This comes before Send, whose batches point to what m_uploads hands out.
    m_uploads.Sweep();
    camera.Collect(m_list);
    const Batches batches = Send(m_list);
    m_counters.Batches += static_cast<int>(batches.size());

    // Send leaves the unit of the places active; a texture bound there would take their place.
    glActiveTexture(GL_TEXTURE0 + kImageUnit);
    const glm::ivec2 size = SizeOf(camera);
    View view{.ToClip = camera.Projection() * camera.ViewMatrix(),
              .Eye = camera.GetTransform().Position(),
              .PixelSize = 2.0f / static_cast<float>(size.y),
              .Zoom = camera.Projection()[1].y};
    // With the discard on, vertices are still processed but no pixels are drawn.
    Enable(GL_RASTERIZER_DISCARD, m_quality.OnlyHandsOver);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glFrontFace(GL_CW);
    // Colours must come already multiplied by their alpha. A colour of 0.4 over 0.6 gives 0.4 +
    // 0.6 * 0.5 = 0.7 with alpha 0.5, and with alpha 0 it is purely added: 1.0.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

    if (camera.ReplacementShader == "Overdraw") {
        BeginFrame(frame, size, {0, 0, 0, 1});
        return DrawOverdraw(view, batches);
    }
    const int shadowMapSize = m_quality.ShadowMapSize;
    if (shadowMapSize > 0 && view.Sun.ShadowStrength > 0) {
        // The map is made anew only when its size changes.
        if (!m_shadows || m_shadows->Size != shadowMapSize) m_shadows.emplace(shadowMapSize);
        view.Shadows = SunView::Over(camera, view.Sun.Direction, shadowMapSize);
        DrawShadows(view, batches);
    }
    // Without a background the frame starts out transparent, so what nothing covers keeps alpha 0.
    BeginFrame(frame, size, camera.ClearsBackground ? camera.Background.WithAlpha(1) : Color{0, 0, 0, 0});
    DrawColors(view, batches);
}

// Gathers the instances and vertices of all batches in one stream and notes where each begins, so
// that a single Send carries them. No batch may be drawn before that. One without a shape brings
// its own vertices, and its Shape stays null.
SceneDrawer::Batches SceneDrawer::Send(const DrawList& list) {
    Batches batches;
    for (const DrawBatch* batch : list.InOrder()) {
        batches.push_back({*batch, batch->Shape ? &m_uploads.Of(batch->Shape) : nullptr,
                           m_stream.Add(batch->Instances), m_stream.Add(batch->Vertices)});
    }
    m_stream.Send();
    glActiveTexture(GL_TEXTURE0 + kPlacesUnit);
    m_places.Send(list.Places());
    return batches;
}

const ColorTarget& SceneDrawer::TargetFor(const Camera& camera) {
    const glm::ivec2 size = SizeOf(camera);
    // Quality() and not m_quality, which DrawInto sets only after this has run.
    const int samples = Quality().Samples;
    const auto fitting = std::ranges::find_if(m_targets, [&](const ColorTarget& target) {
        return target.Width == size.x && target.Height == size.y && target.Samples == samples;
    });
    if (fitting != m_targets.end()) {
        // The list runs from the latest used to the longest unused. With four targets of other
        // sizes, a fifth size drops the last one, before the new one is made. Splicing moves no
        // target in memory.
        m_targets.splice(m_targets.begin(), m_targets, fitting);
    } else {
        if (m_targets.size() == kMostTargets) m_targets.pop_back();
        m_targets.emplace_front(size.x, size.y, samples);
    }
    return m_targets.front();
}

void SceneDrawer::DrawShadows(const View& view, const Batches& batches) {
    m_shadows->Begin();
    // Like a solid body: depth is written and back faces are left out.
    SetStateFor({.Shader = ShaderKind::Lit});
    const Program& program = m_programs.Get("Surface.vert", "Shadow.frag", "DEPTH_ONLY");
    program.Use();
    program.Set("ToClip", view.Shadows->ToClip);
    program.SetTextureUnit("Places", kPlacesUnit);
    ++m_counters.ShaderChanges;
    for (const SentBatch& sent : batches) {
        if (sent.Batch.What.CastsShadows) Issue(sent, &MeshCopy::Hull);
    }
}

// Draws the picture with programs whose switches follow from the fog, the shadows and the batch.
// Shadows and fog of war only go to shaders that take light.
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
        m_uploads.BindBlurred(view.FogOfWar);
    }
    // The image unit has to be active again, since drawFaces binds the images of its batches next.
    glActiveTexture(GL_TEXTURE0 + kImageUnit);

    // Within one call, kind and texture settle the switches, so this spares joining them for each
    // batch. It cannot outlive the call, as haze, shadows and fog may differ in the next.
    std::map<std::pair<ShaderKind, bool>, const Program*> programs;
    const auto programFor = [&](ShaderKind shader, bool isTextured) -> const Program& {
        const Program*& program = programs[{shader, isTextured}];
        if (program) return *program;
        const Shading shading = ShadingOf(shader);
        // A textured Lit batch with haze and hard shadows gets " HAZE SHADOWS TEXTURED"; an
        // Additive one with haze and no image gets " HAZE ADDS UNLIT".
        const std::string switches = everywhere + shading.Switches +
                                     (shading.TakesLight ? inLight : " UNLIT") +
                                     (isTextured ? " TEXTURED" : "");
        return *(program = &m_programs.Get("Surface.vert", shading.FragmentFile, switches));
    };
    const auto drawFaces = [&](const SentBatch& sent) {
        const DrawBatch& batch = sent.Batch;
        const Program& program = programFor(batch.What.Shader, batch.Image != nullptr);
        // Use comes before SetValuesOf, because uniforms go to the program in use.
        Use(program, view);
        SetStateFor(batch.What);
        if (batch.Image) m_uploads.Bind(batch.Image);
        if (batch.What.Values) SetValuesOf(*batch.What.Values, program);
        Issue(sent, &MeshCopy::Faces);
    };
    const auto drawOutline = [&](const SentBatch& sent) {
        if (!sent.Batch.HasOutlines) return;
        Use(programFor(ShaderKind::Outline, false), view);
        SetStateFor({.IsBlended = true, .Shader = ShaderKind::Outline});
        Issue(sent, &MeshCopy::Hull);
    };

    // The shadow pass switched programs without Use, and the view is a new one, so the first Use
    // must send everything.
    m_inUse = nullptr;
    const auto firstBlended =
        std::ranges::find_if(batches, [](const SentBatch& sent) { return sent.Batch.What.IsBlended; });
    // Solid faces come first, so that their depth hides outlines and blended faces behind them.
    // The batches must come with the blended ones last: whatever follows the first of them is
    // drawn in the third pass and gets no outline.
    std::for_each(batches.begin(), firstBlended, drawFaces);
    std::for_each(batches.begin(), firstBlended, drawOutline);
    std::for_each(firstBlended, batches.end(), drawFaces);
}

// Blends the hull of every batch over black without a depth test, so that layers hidden behind
// others count too. DrawInto turns the test on again for the next camera.
void SceneDrawer::DrawOverdraw(const View& view, const Batches& batches) {
    glDisable(GL_DEPTH_TEST);
    const Program& program = m_programs.Get("Surface.vert", "Overdraw.frag", "DEPTH_ONLY");
    program.Use();
    program.Set("ToClip", view.ToClip);
    program.SetTextureUnit("Places", kPlacesUnit);
    ++m_counters.ShaderChanges;
    for (const SentBatch& sent : batches) {
        DrawBatch::Kind kind = sent.Batch.What;
        kind.IsBlended = true;
        SetStateFor(kind);
        Issue(sent, &MeshCopy::Hull);
    }
}

void SceneDrawer::Use(const Program& program, const View& view) {
    // A program still in use already has the view's values. For programs A, A, B, A they are sent
    // three times, as only the last one is remembered.
    if (std::exchange(m_inUse, &program) == &program) return;
    ++m_counters.ShaderChanges;
    program.Use();
    program.Set("ToClip", view.ToClip);
    program.SetTextureUnit("Places", kPlacesUnit);
    program.Set("Eye", view.Eye);
    // The size of a pixel at distance 1: a picture 1000 pixels high has a PixelSize of 0.002, and
    // with a Zoom of 2 that makes 0.001.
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

// Draws one batch in the given form of its shape, Hull or Faces. Without a shape the form does not
// matter, and the batch's vertices are taken as quads.
void SceneDrawer::Issue(const SentBatch& sent, Geometry MeshCopy::* form) {
    const Geometry* const shape = sent.Shape ? &(sent.Shape->*form) : nullptr;
    const int copies = static_cast<int>(sent.Batch.Instances.size());
    const int vertices = shape ? shape->VertexCount() : static_cast<int>(sent.Batch.Vertices.size());
    // Four vertices make a quad of two triangles: 8 vertices are 2 quads, 4 triangles and 12
    // indices.
    const int triangles = shape ? shape->TriangleCount() : vertices / 2;
    shape ? shape->Bind(sent.InstancesAt) : m_quads.Bind(sent.InstancesAt, sent.VerticesAt, vertices / 4);
    // When the work is only handed over, the call stays but shrinks to one triangle of one copy; 0
    // remains 0.
    const auto drawn = [this](int count) { return m_quality.OnlyHandsOver ? std::min(count, 1) : count; };
    // Shapes have indices of 16 bits, the shared quads of 32. The null pointer means the start of
    // the index buffer that Bind has set, so Bind must come first.
    glDrawElementsInstanced(GL_TRIANGLES, 3 * drawn(triangles), shape ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                            nullptr, drawn(copies));

    ++m_counters.DrawCalls;
    // The full numbers are counted, even where fewer were drawn.
    m_counters.Triangles += triangles * copies;
    m_counters.Vertices += vertices * copies;
}

}  // namespace zarn::gl
