/*
 * Turns what renderers show into batches that can each be drawn in one call. A renderer's look
 * comes from its first material with its property block laid over it; it becomes an instance or,
 * for quads, a tint on the vertices. The fields of a Kind then decide which batch it joins. Clear
 * must come before the first addition of a frame, as it lays down the place that quads rely on and
 * sets the time for pulsing glows. InOrder then gives the batches that were filled since.
 */
#include "platform/render/DrawList.h"

#include <boost/container_hash/hash.hpp>

#include "platform/render/Renderer.h"
#include "platform/tasks/FrameTime.h"

namespace zarn {
namespace {

// One step of a colour byte. A mesh fainter than this is left out, and one that is less than a
// step short of full alpha still counts as solid.
constexpr float kLeastAlpha = 1 / 255.0f;
constexpr int kQueueOfQuads = 3000;

const Material* FirstMaterial(const Renderer& renderer) {
    return renderer.SharedMaterials.empty() ? nullptr : renderer.SharedMaterials.front().get();
}

bool IsSolid(ShaderKind shader) { return shader == ShaderKind::Lit || shader == ShaderKind::Foliage; }

// These kinds keep their material in the batch's Kind, so two materials never share a batch. Lit
// meshes with different materials can, since the instance holds all that differs.
bool ReadsMaterial(ShaderKind shader) {
    return shader == ShaderKind::Foliage || shader == ShaderKind::Water || shader == ShaderKind::Grid;
}

/// A colour that counts as much as its alpha says.
Vector3 Weighted(Vector4 color) { return Vector3(color) * color.w; }

}  // namespace

std::size_t hash_value(const DrawBatch::Kind& kind) {
    // Leaves out some fields that == compares. Equal kinds still get equal hashes; kinds that
    // differ in Queue alone merely collide and are told apart by the comparison.
    return boost::hash_value(std::tuple(kind.Shape, kind.Image, kind.Values, kind.SortingOrder));
}

std::array<std::uint8_t, 4> ToBytes(const Color& color) {
    // Clamped first, because a float outside the range of a byte has no defined conversion. The
    // half rounds to the nearest: 0.5 becomes 127.5 + 0.5 = 128, and 1 stays 255.
    const glm::u8vec4 bytes(glm::clamp(Vector4(color.R, color.G, color.B, color.A), 0.0f, 1.0f) * 255.0f +
                            0.5f);
    return {bytes.x, bytes.y, bytes.z, bytes.w};
}

// Called for the material first and then for the property block, so the later values win. This
// relies on Read leaving a member alone when the property is not set.
void DrawList::Look::Take(const ShaderValues& values) {
    if (values.IsEmpty()) return;
    static const std::pair<ShaderProperty, Vector4 Look::*> kColors[] = {
        {"_Color", &Look::Color},
        {"_BaseColor", &Look::BaseColor},
        {"_ToneColor", &Look::Tone},
        {"_SideColor", &Look::Side},
        {"_SideAdditiveColor", &Look::SideGlow},
        {"_EmissionColor", &Look::Emission},
        {"_SoftColor", &Look::Soft},
        {"_FluctuationColor", &Look::Fluctuation},
        {"_OutlineColor", &Look::Outline}};
    static const std::pair<ShaderProperty, float Look::*> kNumbers[] = {
        {"_AlphaValue", &Look::Alpha},
        {"_Alpha", &Look::FadeAlpha},
        {"_OffsetScale", &Look::Growth},
        {"_FluctuationSpeed", &Look::FluctuationSpeed}};
    static const ShaderProperty kImage("_MainTex");

    for (const auto& [property, member] : kColors) values.Read(property, this->*member);
    for (const auto& [property, member] : kNumbers) values.Read(property, this->*member);
    values.Read(kImage, Image);
}

DrawInstance DrawList::Look::ToInstance(double time) const {
    DrawInstance instance;
    // Tone's alpha says how far it replaces white, so the default of 0 changes nothing. The alphas
    // multiply: 0.5 in _Color and 0.5 in _AlphaValue give 0.25.
    instance.Tint = Color * BaseColor * Vector4(Mix(Vector3(1), Vector3(Tone), Tone.w), Alpha * FadeAlpha);
    instance.SideColor = Vector3(Side) + Weighted(SideGlow);
    instance.Greyness = IsGrey ? 1 : 0;
    instance.Glow = Weighted(Emission) + Weighted(Soft);
    // The share swings between 0 and 1 with time; with a speed of 0 it rests at one half.
    if (Fluctuation.w > 0)
        instance.Glow +=
            Weighted(Fluctuation) * static_cast<float>(0.5 + 0.5 * std::sin(time * FluctuationSpeed));
    instance.Growth = Growth;
    instance.Outline = Outline;
    return instance;
}

void DrawList::Clear() {
    // Must run before the instances are cleared below, or all batches would go. A batch that got
    // nothing during a whole frame is dropped here; the others keep their memory.
    std::erase_if(m_batches, [](const DrawBatch& batch) { return batch.Instances.empty(); });
    m_batchIndexes.clear();
    for (int index = 0; DrawBatch & batch : m_batches) {
        batch.Shape = nullptr;
        batch.Image = nullptr;
        batch.Instances.clear();
        batch.HasOutlines = false;
        batch.Vertices.clear();
        // Erasing moves batches, so the indexes are built anew. The key keeps bare addresses while
        // Shape and Image are let go, which is why the first addition to an empty batch sets both
        // again.
        m_batchIndexes.emplace(batch.What, index++);
    }
    // Place 0 changes nothing. The one instance of a quad batch has FirstPlace 0 and so points
    // here.
    m_places.assign(1, {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}}});  // for what is in the world already
    m_materialLooks.clear();
    m_time = GameTime().count();
}

DrawList::Look DrawList::LookOf(const Renderer& renderer, const Material* material) {
    // A material is read once a frame, however many renderers share it. Without a material the
    // look keeps its defaults.
    const auto [known, isNew] = m_materialLooks.try_emplace(material);
    if (isNew && material) {
        known->second.Shader = EnumFromName<ShaderKind>(material->Shader).value_or(ShaderKind::Lit);
        known->second.IsGrey = material->Keywords.contains("_APPLY_GRAYSCALE");
        known->second.Take(*material);
    }
    // A copy, so that one renderer's property block does not leak into the others with this
    // material.
    Look look = known->second;
    look.Take(renderer.PropertyBlock);
    return look;
}

DrawBatch& DrawList::BatchFor(const DrawBatch::Kind& kind, const Texture& image) {
    // The size is the index that a new batch is about to get. The reference that is returned holds
    // until the next batch is added.
    const auto [known, isNew] = m_batchIndexes.try_emplace(kind, static_cast<int>(m_batches.size()));
    DrawBatch& batch = isNew ? m_batches.emplace_back(kind) : m_batches[known->second];
    if (batch.Instances.empty()) batch.Image = image;
    return batch;
}

void DrawList::AddMesh(const Renderer& renderer, const std::shared_ptr<Mesh>& mesh,
                       std::span<const Matrix> places) {
    const Material* const material = FirstMaterial(renderer);
    const Look look = LookOf(renderer, material);
    DrawInstance instance = look.ToInstance(m_time);
    // Leaves before any place is stored, so an unseen mesh takes no room in the table.
    if (instance.Tint.w < kLeastAlpha) return;
    // After Clear the first mesh starts at 1. If it has three joints it takes 1 to 3, and the next
    // mesh starts at 4.
    instance.FirstPlace = static_cast<float>(m_places.size());
    for (const Matrix& place : places) {
        // glm stores columns, so the transposed matrix yields rows; the fourth, 0 0 0 1 for a
        // plain placement, is not kept.
        const Matrix rows = glm::transpose(place);
        m_places.push_back({rows[0], rows[1], rows[2]});
    }

    // A Lit mesh faded to 0.9 is blended too, so copies of one mesh may fall into two batches.
    // Blended ones cast no shadows.
    const bool isBlended = !IsSolid(look.Shader) || instance.Tint.w < 1 - kLeastAlpha;
    DrawBatch& batch = BatchFor({.IsBlended = isBlended,
                                 .Queue = material ? material->RenderQueue : Material::kUsualQueue,
                                 .SortingLayer = renderer.SortingLayer,
                                 .SortingOrder = renderer.SortingOrder,
                                 .Shader = look.Shader,
                                 .CastsShadows = renderer.CastsShadows && !isBlended,
                                 .Shape = mesh.get(),
                                 .Image = look.Image.get(),
                                 .Values = ReadsMaterial(look.Shader) ? material : nullptr},
                                look.Image);
    if (batch.Instances.empty()) batch.Shape = mesh;
    batch.Instances.push_back(instance);
    batch.HasOutlines |= look.Outline.w >= kLeastAlpha;
}

void DrawList::AddQuads(const Renderer& renderer, std::span<const Corner> corners, const Texture& image) {
    const Material* const material = FirstMaterial(renderer);
    const Look look = LookOf(renderer, material);
    const Texture& shown = look.Image ? look.Image : image;
    DrawBatch& batch =
        BatchFor({.IsBlended = true,
                  .Queue = material ? material->RenderQueue : kQueueOfQuads,
                  .SortingLayer = renderer.SortingLayer,
                  .SortingOrder = renderer.SortingOrder,
                  .Shader = look.Shader == ShaderKind::Additive ? look.Shader : ShaderKind::Unlit,
                  .Image = shown.get()},
                 shown);
    // All quads of a batch share one default instance. It also marks the batch as used for InOrder
    // and Clear, and so the tint has to go into the vertices.
    batch.Instances.resize(1);
    const Vector4 tint = look.ToInstance(m_time).Tint;
    for (const auto& [position, uv, color] : corners)
        batch.Vertices.push_back({position, uv, ToBytes(color * Color{tint.x, tint.y, tint.z, tint.w})});
}

std::vector<const DrawBatch*> DrawList::InOrder() const {
    std::vector<const DrawBatch*> batches;
    for (const DrawBatch& batch : m_batches) {
        if (!batch.Instances.empty()) batches.push_back(&batch);
    }
    // Stable, so batches that tie stay in the order in which they were first made. The pointers
    // hold until the list is added to or cleared.
    std::ranges::stable_sort(batches, {}, [](const DrawBatch* batch) {
        const DrawBatch::Kind& kind = batch->What;
        return std::tuple(kind.IsBlended, kind.Queue, kind.SortingLayer, kind.SortingOrder, kind.Shader);
    });
    return batches;
}

}  // namespace zarn
