#pragma once
#include <vector>

#include "client/app/shell/LocationType.h"

namespace zarn {

class Container;

/// The ways through a main scene. Some places have something to show only after something has happened, or
/// while the player leads a clan or a lobby.
class Places {
 public:
    /// With whatever they need to show: a `unit`, and `somebody` else's profile.
    Places(Container& scene, int unit, int somebody) : m_scene(scene), m_unit(unit), m_somebody(somebody) {}

    /// To all of these one can simply go.
    std::vector<LocationType> All() const;
    void Open(LocationType place) const;
    bool IsOpen(LocationType place) const;
    /// A section stays until the next one opens.
    void Close(LocationType place) const;

 private:
    Container& m_scene;
    const int m_unit, m_somebody;
};

}  // namespace zarn
