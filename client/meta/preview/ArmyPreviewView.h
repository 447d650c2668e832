#pragma once
#include <map>

#include "client/meta/preview/ArmyPreviewEntityView.h"
#include "client/meta/preview/PreviewTemplateCollection.h"
#include "core/tasks/Period.h"
#include "platform/render/Atmosphere.h"

namespace zarn {
class Container;
class MainSpritesCollection;
}  // namespace zarn

namespace zarn::preview {

/// The props that surround the model. An empty stage only has a spot to stand on.
ENUM(ArmyEnvironmentType, Fleet, Buildings, Units, Empty, Scrolls)

/// Who lights the stage: the army's screen, or the window of a new unit or building.
ENUM(UnitPreviewLightEnum, None, Army, EntityOpenUnit, EntityOpenBuilding)

/// The stage on which one unit, hero, building or scroll stands. The main scene has one; whoever wants to use
/// it gives it to a StagePicture, and sets what it needs:
///
///     view.Picture->Show(m.Stage->Object());
///     m.Stage->SetLight(UnitPreviewLightEnum::Army);
///     m.Stage->GetEntity(*unit, GradeIndex::WithoutGrade).SetActive(true);
class ArmyPreviewView final : public View {
 public:
    void Construct(std::shared_ptr<PreviewTemplateCollection> previews,
                   std::shared_ptr<MainSpritesCollection> sprites) {
        m_previews = std::move(previews);
        m_sprites = std::move(sprites);
    }

    /// The model of a unit, or of a building at that level, or else the scroll with its sign. What stood
    /// there before stays: the caller knows when and how it goes. Throws where it has no place on the stage.
    ArmyPreviewEntityView& GetEntity(const Prototype& prototype, GradeIndex grade);
    /// Deactivates all models but that one.
    void KeepOnly(const ArmyPreviewEntityView& model) const;
    /// Destroys the models, for want of memory.
    void Clear();

    /// Throws ArgumentOutOfRangeException where the stage has no props of that type.
    void SetEnvironmentType(ArmyEnvironmentType type) const;
    void SetEnvironmentFaction(FactionEnum faction) const;
    void SetEmptySpotScale(float scale) const;
    void SetLight(UnitPreviewLightEnum light) const;

    /// Where the model stands and how it is turned; a new position turns nothing back.
    void SetSpawnPointPosition(Vector3 position) const;
    Transform& ModelParentTransform() const { return m_modelParent->GetTransform(); }

    /// The device's gyroscope then lets the camera swing a little, if it has one.
    void SetCameraPositionAndRotation(Vector3 position, Vector3 eulerAngles);
    /// A newer flight, or a cancellation, ends it where it is.
    Task<> SetCameraPositionAndRotationAsync(Vector3 position, Vector3 eulerAngles, CancellationToken token);
    void SetGyroscopicMovementEnabled(bool isEnabled);

    // The shadows come and go with the model.

    Task<> ShowShadowsAsync(CancellationToken token);
    Task<> HideShadowsAsync(CancellationToken token);
    void SetShadowsTransparency(float transparency);

    /// What surrounds a model that has reached a new level, for a few seconds.
    void PlayBigVfx(float scale);

    void DataParts(DataFields& data);

 protected:
    void OnEnabled() override;
    void OnDisabled() override;

 private:
    void OnUpdate() override;
    /// Made when it is first shown, and kept until Clear.
    ArmyPreviewEntityView& GetModel(const std::string& name);
    Task<> FadeShadows(float to, CancellationToken token);
    Task<> PlayVfxWithSelfHideAsync(CancellationToken token) const;

    Part<SceneObject> m_camera{this, "Camera"}, m_spawnPoint{this, "SpawnPoint"},
        m_modelParent{this, "ModelParent"}, m_lights{this, "Lights"}, m_bigVfx{this, "BigVfx"};
    Part<SceneObject> m_background{this, "Background"};  // absent on an empty stage
    Part<ArmyPreviewScrollView> m_scroll{this, "Scroll"};
    float m_maxShadowStrength = 1, m_shadows = 1;
    float m_maxDistance = 1, m_gyroscopeSpeed = -2.5f;
    Color m_ambientLight{0.5f, 0.5f, 0.5f};
    Atmosphere m_airBefore;

    std::shared_ptr<PreviewTemplateCollection> m_previews;
    std::shared_ptr<MainSpritesCollection> m_sprites;
    NotCopied<std::map<std::string, Live<ArmyPreviewEntityView>>> m_models;
    NotCopied<Ref<Tween>> m_flight, m_shadowFade;
    NotCopied<Period> m_vfx;
    bool m_swings = false;
    float m_middleX = 0;  // of the camera, around which it swings
};

/// Binds the stage, which sleeps, and the places of all entities on it.
void UsePreviewStage(Container& scene);

}  // namespace zarn::preview
