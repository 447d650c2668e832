#pragma once

#include "client/battle/entities/ClientEntity.h"
#include "core/geometry/RectI.h"

namespace zarn::inline battle {
struct BuildingType;
}

namespace zarn::view {

/// The ghost of a building that the player has ordered, until a worker gets there.
class ClientBuildingPlan final : public ClientEntity {
 public:
    void Initiate(int id, const BuildingType& prototype, float angle, Point2I cell);
    void Free();

    const BuildingType& Prototype() const { return *m_prototype; }
    float Angle() const { return m_angle; }
    Point2I Cell() const { return m_cell; }
    RectI Footprint() const;

 private:
    const BuildingType* m_prototype = nullptr;
    float m_angle = 0;
    Point2I m_cell;
};

}  // namespace zarn::view
