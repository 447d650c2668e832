#pragma once
#include "client/art/Descriptions.h"
#include "platform/render/Figure.h"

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

    /// Gives the object a child with the model's figure, on the object's own layer, and an Animation with the
    /// model's clips, of which "Idle" plays by itself. With a biome it has the colours of that.
    void Dress(SceneObject& object, std::string_view name, std::string_view biome = {});
    /// The box around it at rest.
    Bounds BoundsOf(std::string_view name) { return Build(name).Box; }

    /// The one material of all models with that shader.
    const std::shared_ptr<Material>& MaterialOf(const std::string& shader);

 private:
    struct Built {
        std::shared_ptr<const Figure::Build> Shape;
        std::vector<ClipRef> Clips;
        Bounds Box;
    };

    const Built& Build(std::string_view name, std::string_view biome = {});
    Figure::Build BuildFigure(const ModelDescription& model, std::string_view biome);

    Descriptions m_descriptions;
    ByName<Built> m_built;
    ByName<std::shared_ptr<Material>> m_materials;
};

/// The joint of that name in a dressed object, such as "Muzzle", as a scene object; null when it has none.
Transform* FindJoint(const SceneObject& object, std::string_view name);

/// For where a model stands for its faction and not for a side of a battle. The dark one has files of its
/// own.
Color FactionColorOf(std::string_view model);

/// Gives the renderers of the object and below it the colour of a side, for where no effects do.
void SetSideColor(const SceneObject& object, const Color& color);

}  // namespace zarn::art
