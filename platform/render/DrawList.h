#pragma once
#include <array>
#include <boost/unordered/unordered_flat_map.hpp>
#include <memory>
#include <span>
#include <vector>

#include "platform/render/Mesh.h"
#include "platform/render/ShaderValues.h"

namespace zarn {

class Renderer;

/// A material's Shader is one of these names; README.md says what each does. Any other is Lit.
ENUM(ShaderKind, Lit, Foliage, Water, Unlit, Additive, Grid, Outline)

/// A vertex as the shaders get it.
struct DrawVertex {
    Vector3 Position{0};
    Vector3 Normal{kUp};
    Vector3 Outwards{0};  // the mean of the normals that meet here: where a hull grows to
    Vector2 Uv{0};
    std::array<std::uint8_t, 4> Color{255, 255, 255, 255};
    std::uint8_t SideShare = 0, GlowShare = 0;  // as those of a Mesh
    std::uint8_t Joint = 0;
    std::uint8_t Unused = 0;
};

/// A corner of a quad, which takes no light, as the shaders get it.
struct QuadVertex {
    Vector3 Position;  // in the world
    Vector2 Uv;
    std::array<std::uint8_t, 4> Color;
};

std::array<std::uint8_t, 4> ToBytes(const Color& color);

/// Where something stands in the world: the first three rows of its matrix.
using DrawPlace = std::array<Vector4, 3>;

/// What differs between the copies of a mesh that are drawn in one call.
struct DrawInstance {
    Vector4 Tint{1};
    Vector3 SideColor{1};
    float Greyness = 0;
    Vector3 Glow{0};
    float Growth = 0;  // how far its hull stands out
    Vector4 Outline{0};
    float FirstPlace = 0;  // that of its first joint among the places of the list
};

/// What can be drawn in one call.
struct DrawBatch {
    struct Kind {
        bool IsBlended = false;
        int Queue = 0, SortingLayer = 0, SortingOrder = 0;
        ShaderKind Shader{};
        bool CastsShadows = false;
        const Mesh* Shape = nullptr;
        const Picture* Image = nullptr;
        const Material* Values = nullptr;  // for shaders that read more than an instance holds

        friend bool operator==(const Kind&, const Kind&) = default;
        friend std::size_t hash_value(const Kind& kind);
    };

    Kind What;
    std::shared_ptr<const Mesh> Shape;  // none where the batch has vertices of its own
    Texture Image;
    std::vector<DrawInstance> Instances;
    bool HasOutlines = false;          // any of them
    std::vector<QuadVertex> Vertices;  // four to a quad
};

/// All that a camera sees in one frame, in as few batches as it takes: a thousand soldiers of one kind cost
/// as many calls as one, whatever their colours and effects.
class DrawList {
 public:
    struct Corner {
        Vector3 Position;  // in the world
        Vector2 Uv;
        zarn::Color Color;
    };

    /// Begins a frame; the memory of the last one is used again.
    void Clear();

    /// With a place for each joint of the mesh.
    void AddMesh(const Renderer& renderer, const std::shared_ptr<Mesh>& mesh, std::span<const Matrix> places);
    /// Flat pieces of four corners each, which are seen from both sides and take no light. `image` stands in
    /// where the renderer's material has no texture.
    void AddQuads(const Renderer& renderer, std::span<const Corner> corners, const Texture& image = nullptr);

    /// Solid things first, then by render queue and sorting order.
    std::vector<const DrawBatch*> InOrder() const;
    const std::vector<DrawPlace>& Places() const { return m_places; }

 private:
    /// What the values of a material, and of a property block over them, come to.
    struct Look {
        ShaderKind Shader{};
        Texture Image;
        Vector4 Color{1}, BaseColor{1}, Tone{1, 1, 1, 0}, Side{1}, SideGlow{0};
        Vector4 Emission{0}, Soft{0}, Fluctuation{0}, Outline{0};
        float Alpha = 1, FadeAlpha = 1, Growth = 0, FluctuationSpeed = 0;
        bool IsGrey = false;

        void Take(const ShaderValues& values);
        DrawInstance ToInstance(double time) const;
    };

    Look LookOf(const Renderer& renderer, const Material* material);
    DrawBatch& BatchFor(const DrawBatch::Kind& kind, const Texture& image);

    std::vector<DrawBatch> m_batches;
    std::vector<DrawPlace> m_places;
    boost::unordered_flat_map<DrawBatch::Kind, int> m_batchIndexes;
    boost::unordered_flat_map<const Material*, Look> m_materialLooks;
    double m_time = 0;
};

}  // namespace zarn
