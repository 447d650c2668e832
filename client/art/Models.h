#pragma once
#include "client/art/Descriptions.h"
#include "platform/render/Mesh.h"
#include "platform/render/ShaderValues.h"

namespace zarn::art {

/// Makes scene objects out of the descriptions in content/models. Every model faces along +x and stands on
/// the origin; all copies of one share their meshes, clips and material. For the main thread.
class Models {
 public:
    explicit Models(Descriptions descriptions) : m_descriptions(std::move(descriptions)) {}

    /// Those of the game, read when they are first needed.
    static Models& Standard();

    const Descriptions& Described() const { return m_descriptions; }
    bool Has(std::string_view name) const;
    /// In the order of their files.
    std::vector<std::string> Names() const;

    // These throw FormatException where there is no such model, or its description is faulty.

    /// Gives the object a child for each joint, on the object's own layer, and an Animation with the model's
    /// clips, of which "Idle" plays by itself. With a biome it has the colours of that.
    void Dress(SceneObject& object, std::string_view name, std::string_view biome = {});
    /// The box around it at rest.
    Bounds BoundsOf(std::string_view name) { return Build(name).Box; }

    /// The one material of all models with that shader.
    const std::shared_ptr<Material>& MaterialOf(const std::string& shader);

 private:
    struct Built {
        std::vector<std::shared_ptr<Mesh>> Meshes;  // by joint; none where it has no shapes of its own
        std::vector<ClipRef> Clips;
        Bounds Box;
    };

    const Built& Build(std::string_view name, std::string_view biome = {});
    void BuildMeshes(const ModelDescription& model, std::string_view biome, Built& built);
    /// An earlier one that looks the same, if there is one: left and right legs are then drawn in one call.
    std::shared_ptr<Mesh> Shared(const std::shared_ptr<Mesh>& mesh);

    Descriptions m_descriptions;
    ByName<Built> m_built;
    ByName<std::shared_ptr<Material>> m_materials;
    std::vector<std::shared_ptr<Mesh>> m_meshes;
};

/// The joint of that name anywhere below a dressed object, such as "Muzzle"; null when it has none.
Transform* FindJoint(const SceneObject& object, std::string_view name);

/// Gives the renderers of the object and below it the colour of a side, for where no effects do.
void SetSideColor(const SceneObject& object, const Color& color);

}  // namespace zarn::art
