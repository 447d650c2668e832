#pragma once
#include "client/battle/input/gestures/GHAbstractCameraControl.h"
#include "client/battle/input/layouts/LayoutArguments.h"
#include "client/battle/selection/GroundMarks.h"

// Orders that were chosen in the HUD and wait for their place.

namespace zarn::view {

/// Those whose state has a bit of the UnitStateSpecType.
std::vector<ClientUnit*> SelectedUnitsThatCan(int specType);

/// Two taps on different cells are the route. It stays to be seen for a moment.
class GHUnitPatrolTargeting final : public GHAbstractCameraControl {
 public:
    void OnStart() override;
    void OnStop() override;
    void OnShortTapBegan(const Gesture& gesture) override;
    void OnTapDrag(const Gesture& gesture) override;
    void OnTapEnded(const Gesture& gesture) override;
    /// Leaves without an order, and without a trace.
    void CancelPatrolMode();

 private:
    void SetPoint(Vector3 point);

    int m_fingerId = kNoFinger;
    std::optional<Vector3> m_startPointOnTerrain;
    bool m_routeIsSet = false;
    GroundMarkSet m_route;
};

/// Every tap is a new place to fire at. Its marks say how widely the shells will fall.
class GHUnitBombardTargeting final : public GHAbstractClickHandler {
 public:
    static constexpr float WEAPON_RADIUS_MIN = 0.75f, WEAPON_RADIUS_MAX = 2.5f;

 private:
    void OnBattleMapClick(const Gesture& gesture) override;
};

/// A tap attacks the enemy under it; anywhere else the units fight their way there.
class GHUnitForcedMoveTargeting final : public GHAbstractClickHandler {
    void OnBattleMapClick(const Gesture& gesture) override;
};

class GHMarkerPointSet final : public GHAbstractClickHandler {
 public:
    /// Before its layout is activated.
    void Initiate(int markerTypeId) { m_markerTypeId = markerTypeId; }
    void OnStop() override;

 private:
    void OnBattleMapClick(const Gesture& gesture) override;

    int m_markerTypeId = -1;
};

/// The arena drops a card's units by itself, so the place is only written to the log.
class GHUnitSet final : public GHAbstractClickHandler {
 public:
    void Initiate(const GHUnitSetArgs& args) { m_deckPos = args.DeckPos; }

 private:
    void OnBattleMapClick(const Gesture& gesture) override;

    int m_deckPos = -1;
};

}  // namespace zarn::view
