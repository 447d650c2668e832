#pragma once
#include <optional>

#include "client/battle/entities/ClientEntity.h"
#include "core/geometry/RectI.h"
#include "platform/ui/View.h"

// The marks that stand or lie in the world. Their templates are in "Marks": a WorldCanvas whose part "Plane"
// has 100 units to a cell. All their images take the mark's colour, and keep their alpha.

namespace zarn {
class DataFields;
}

namespace zarn::view {

class ClientBuilding;
class ClientUnit;
enum class ClientBuildingIndicators : int;

/// One that belongs to an entity is seen as long as that is, and is removed with its death.
class AbstractMark : public View {
 public:
    static constexpr float kUnitsOfCell = 100;

 protected:
    void Recolor(Color color) const;
    void TieTo(IEntityLivingWeaponOwner& entity);
    /// In every frame, for an entity that lives.
    virtual void Follow(IEntityLivingWeaponOwner&) {}
    void FaceCamera() const;
    /// Puts it into the middle of the cells, and stretches its part "Area" over them.
    void Cover(RectI cells) const;

    Part<RectTransform> m_plane{this, "Plane"};

 private:
    void OnLateUpdate() override;

    OptionalPart<RectTransform> m_area{this, "Area"};
    std::optional<ClientEntityReference> m_entity;
};

/// Goes along with a unit; its part "Lifted" stays above the unit's head and bars.
class MarkUnitRecolored final : public AbstractMark {
 public:
    void Initiate(ClientUnit& unit, bool isBillboard, Color color);

 private:
    void Follow(IEntityLivingWeaponOwner& entity) override;

    OptionalPart<RectTransform> m_lifted{this, "Lifted"};
    bool m_isBillboard = false;
};

/// Floats above a building, and makes way for its bars.
class MarkBuildingRecolored final : public AbstractMark {
 public:
    void Initiate(ClientBuilding& building, Color color);
    void DataParts(DataFields& data);

 private:
    void Follow(IEntityLivingWeaponOwner& entity) override;
    Vector3 ShownPosition(const ClientBuilding& building) const;

    Map<ClientBuildingIndicators, float> m_arrowOffsetByIndicator;
    /// By how much of their height bars count more when the camera is farthest.
    float m_maxCameraScaleOffset = 1;
    Seconds m_animationDuration{0.3};

    ClientBuildingIndicators m_indicators{};
    Vector3 m_liftedFrom{0};
    Seconds m_liftTimeLeft{0};
};

class MarkGroundRecolored final : public AbstractMark {
 public:
    static constexpr Seconds FADE_DURATION{0.4};

    void Initiate(Vector3 position, int width, int angle, Color color);
    void DataParts(DataFields& data);

 private:
    void OnEnabled() override;

    bool m_enableFadeAnimation = false, m_useRecolor = true;
};

/// Where troops leave the map, or with `revers` where they come.
class MarkGroundAreaWithArrow final : public AbstractMark {
 public:
    void Initiate(RectI cells, int angle, Color color, bool revers);

 private:
    Part<RectTransform> m_arrow{this, "Arrow"};
};

class MarkGroundAreaWithCornerArrows final : public AbstractMark {
 public:
    /// Without a building it is always seen.
    void Initiate(ClientBuilding* building, RectI cells, Color color);
};

}  // namespace zarn::view
