#pragma once

#include <map>
#include <set>

#include "client/battle/entities/Neighbours.h"
#include "client/battle/minimap/MinimapPictures.h"
#include "client/gui/elements/UIElement.h"
#include "platform/ui/PointerEvents.h"
#include "platform/ui/graphics/Image.h"

namespace zarn::inline script {
enum class GAIMarkGroundType : int;
}

namespace zarn::view {

/// The map from above, with its fog, what stands on it, what the camera sees, and markers where something
/// happens out of view. A tap takes the camera there, and a drag leads it on. Template "Hud/Minimap".
class UIBattleMinimapRenderer final : public UIElement,
                                      public IMinimap,
                                      public PointerDownHandler,
                                      public DragHandler {
 public:
    static constexpr Seconds kMarkerDuration{12}, kRedrawInterval{0.1};
    /// In cells. Within it a second event of a kind gets no marker.
    static constexpr float kMarkerRadius = 8;
    /// The milliseconds between two notices of a kind.
    static constexpr int kNoticeInterval = 15'000;

    void UnitAdd(ClientUnit& unit) override;
    void UnitRemove(ClientUnit& unit) override;
    void BuildingAdd(ClientBuilding& building) override;
    void BuildingRemove(ClientBuilding& building) override;
    void GoldMineAdd(ClientGoldMine& goldMine) override;
    void GoldMineRemove(ClientGoldMine& goldMine) override;
    void FlagAdd(ClientFlag& flag) override;
    void FlagChange(ClientFlag& flag) override;
    void BonusBoxAdd(ClientBonusBox& box) override;
    void SetBonusBoxNormalState(ClientBonusBox& box) override;
    void BonusBoxRemove(ClientBonusBox& box) override;
    void CheckPointAdd(ClientCheckPoint& checkPoint) override;
    void CheckPointRemove(ClientCheckPoint& checkPoint) override;
    void ArenaSpawnZoneAdd(Vector3 position, const ClientBattleSide& side) override;

    // The marks of a mission's script. Whoever asks for one destroys it.
    /// Throws ArgumentOutOfRangeException for a type that is no ghost.
    SceneObject& CreateGhostMarkGround(Point2I cell, GAIMarkGroundType type) const;
    /// Null, and an error in the log, for a type that the minimap does not show.
    SceneObject* CreateMarkGround(Vector3 position, GAIMarkGroundType type, int angle, Color color) const;
    /// A copy of the part of that name below "Templates".
    SceneObject& CreateActionPoint(std::string_view templateName, Vector3 worldPoint) const;

    void MineDetected(ClientMine& mine) override;
    void UnitAttacked(ClientUnit& unit) override;
    void BuildingAttacked(ClientBuilding& building) override;
    void UnitExplodedOnMine(ClientUnit& unit) override;
    void OurHiddenUnitDetected(ClientUnit& unit) override;

    /// A pulse at the box; the second only at one that has its point.
    void BonusBoxDetected(const ClientBonusBox& box);
    void BonusBoxTakeable(const ClientBonusBox& box);
    /// A short pulse with a sound: for news, and for a loss.
    void NeutralNotification(Vector3 worldPoint);
    void BattleNotification(Vector3 worldPoint);

    // While a finger holds the battlefield these do nothing.
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    /// In whole units of the picture, from its lower left corner.
    Vector2 ConvertPosition(Vector3 worldPoint) const;

 private:
    enum class Marker {
        AllyDetected,
        EnemyDetected,
        AttackArea,
        UnitAttacked,
        BuildingAttacked,
        ExplodedOnLand,
        ExplodedOnWater,
        LandMine,
        WaterMine,
        Pulse
    };

    struct ActionInfo {
        Marker Kind;
        Vector3 FirstPosition;
        Live<SceneObject> Action;
        Seconds End;
    };

    void OnCreated() override;
    void OnLateUpdate() override;
    void OnDisabled() override;
    void LookAt(Vector2 screenPoint) const;
    void Redraw();
    void FollowCamera() const;
    void RemoveOldMarkers();

    SceneObject& AddPoint(const ClientEntity& entity, std::string_view templateName);
    void RemovePoint(const ClientEntity& entity);
    bool CreateEntityAction(const ClientEntity& entity, Marker kind, std::string_view templateName);
    void CreateOnceAction(Vector3 worldPoint, std::string_view templateName);
    void EnemyDetected(const ClientEntity& entity, bool isFogDetected);
    /// Says whether the player is to be told.
    bool MarkAttack(const ClientEntity& entity, Marker kind);

    Part<Image> m_texture{this, "Map"}, m_fog{this, "Fog"}, m_points{this, "Entities"};
    Part<RectTransform> m_actionsParent{this, "Points"}, m_cameraTrapezoid{this, "Trapezoid"},
        m_templates{this, "Templates"};

    Vector2 m_mapSize{1}, m_scale{1};
    UIBattleMinimapEntitiesTextureRenderer m_entities;
    std::shared_ptr<Picture> m_fogPicture;
    std::optional<std::pair<unsigned, float>> m_drawnFog;  // its stamp, and how far it had faded
    Seconds m_nextRedraw{0};
    std::map<const ClientEntity*, Live<SceneObject>> m_entityPoints;
    std::set<int> m_sidesWithSpawnZone;
    std::vector<ActionInfo> m_actions;
    std::int64_t m_nextEnemyNoticeTime = 0;
    std::map<Marker, std::int64_t> m_nextAttackNoticeTimes;
};

}  // namespace zarn::view
