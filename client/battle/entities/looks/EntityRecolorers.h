#pragma once

#include <functional>
#include <map>

#include "platform/render/Renderer.h"

// Recolouring by materials of an entity's own. Where a value for each renderer will do, RendererEffects is
// cheaper.

namespace zarn {
class DataFields;
}

namespace zarn::view {

class ClientEntity;

using MaterialRef = std::shared_ptr<Material>;
/// Gives the material that takes the place of another.
using EntityMaterialCreator = std::function<MaterialRef(const MaterialRef& source)>;

/// A failure of `customize` is logged, and the material is used all the same.
namespace EntityMaterialCreators {

using Customize = std::function<void(Material&)>;

EntityMaterialCreator Const(MaterialRef material);
/// A copy of each source, or with `copied` always one of that.
EntityMaterialCreator Custom(Customize customize, MaterialRef copied = nullptr);
/// One copy of each source for all entities that share the map; it is named after the side.
EntityMaterialCreator BySide(int sideId, std::map<MaterialRef, MaterialRef>& made, Customize customize);

}  // namespace EntityMaterialCreators

/// How the colour of materials comes and goes.
struct Flickering {
    /// Told the seconds since it began.
    std::function<void(Material& material, float time)> Apply;
    /// {"Kind": "Hidden", "Color": "#c090ff", "Duration": 1}, and the "MinColor" and "Pulse" of the other
    /// kinds.
    void DataParts(DataFields& data);

    /// From white to the colour in each period, with a pulse at its start that lasts a share of it.
    static Flickering Detected(Color colorMax, float duration, float flickeringDuration);
    /// To the colour in one period, and back in the next.
    static Flickering Hidden(Color colorMax, float duration);
    /// Only the pulse, between two colours.
    static Flickering InForestDetected(Color colorMin, Color colorMax, float duration,
                                       float flickeringDuration);
};

/// The renderers of an entity have other materials for as long as this exists.
class EntityRecolorerRenderers {
 public:
    EntityRecolorerRenderers(ClientEntity& entity, const EntityMaterialCreator& creator,
                             Flickering flickering = {});
    EntityRecolorerRenderers(const EntityRecolorerRenderers&) = delete;
    ~EntityRecolorerRenderers();

    const zarn::Materials& Materials() const { return m_materials; }

 private:
    Routine Flicker(Flickering flickering) const;

    zarn::Materials m_materials;
    std::vector<std::pair<Live<Renderer>, MaterialRef>> m_materialByRenderer;
    RoutineHandle m_flicker;
};

}  // namespace zarn::view
