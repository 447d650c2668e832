/*
 * Runs the stage on which an entity is shown: it makes and keeps the models, switches props and
 * lights, moves the camera and fades the shadows. GetEntity finds the entity's config and returns
 * a view, which the caller then activates; KeepOnly puts the others away. Flights and the
 * gyroscope move the same camera, so a flight turns the swinging off and turns it on again at its
 * end. While enabled, the stage replaces the global Atmosphere, and it puts the former one back
 * when disabled.
 */
#include "client/meta/preview/ArmyPreviewView.h"

#include "client/gui/BindSettings.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "core/tasks/TaskUtils.h"
#include "platform/device/Phone.h"
#include "platform/motion/ValueTween.h"
#include "platform/render/Atmosphere.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameLoop.h"
#include "shared/battle/rules/ScrollType.h"

namespace zarn::preview {
namespace {

constexpr Seconds kFlight{0.6}, kShadowFade{0.25}, kVfxLength{3};
/// Models face along +x, and the camera looks along +z.
constexpr Vector3 kTurnToCamera{0, 90, 0};

const TemplateClass<ArmyPreviewView> kArmyPreviewView;

// Finds lamps on inactive objects too, so their settings are right whenever they come on.
std::vector<Light*> LightsBelow(const SceneObject& object) {
    return object.GetComponentsInChildren<Light>(Inactive::Include);
}

// Mixes position in a straight line and rotation along the shorter arc. Scale is not mixed: it is
// that of the end from the first step on.
LocalPlace Between(const LocalPlace& from, const LocalPlace& to, float part) {
    return {Mix(from.Position, to.Position, part), glm::slerp(from.Rotation, to.Rotation, part), to.Scale};
}

}  // namespace

void ArmyPreviewView::DataParts(DataFields& data) {
    data("MaxShadowStrength", m_maxShadowStrength);
    data("MaxDistance", m_maxDistance);
    // The key in the data differs from the field: this is the factor for the gyroscope, not for
    // turning the model.
    data("RotationSpeed", m_gyroscopeSpeed);
    data("LightingEnvironmentColor", m_ambientLight);
}

void ArmyPreviewView::OnEnabled() {
    Atmosphere air;
    air.SkyColor = air.EquatorColor = air.GroundColor = m_ambientLight;
    // Keeps the former air in the same step that sets the new one; OnDisabled needs it to restore
    // the scene.
    m_airBefore = std::exchange(Atmosphere::Current(), air);
}

void ArmyPreviewView::OnDisabled() {
    Atmosphere::Current() = m_airBefore;
    SetGyroscopicMovementEnabled(false);
}

// The config is looked up before a model is made, so an entity without an entry throws and leaves
// nothing behind. With WithoutGrade a model keeps the grade it has, which is _1 for a new one.
ArmyPreviewEntityView& ArmyPreviewView::GetEntity(const Prototype& prototype, GradeIndex grade) {
    if (const auto* scroll = dynamic_cast<const ScrollType*>(&prototype)) {
        const auto& config = m_previews->GetConfig<ArmyTextureEntityPreviewConfig>(scroll);
        m_scroll->SetTexture(m_sprites->GetScrollSign(config.ModelTexture));
        m_scroll->SetRarity(scroll->Rarity);
        return *m_scroll;
    }
    const auto& config = m_previews->GetConfig<ArmyTemplateEntityPreviewConfig>(&prototype);
    ArmyPreviewEntityView& model = GetModel(config.ModelTemplate);
    if (grade != GradeIndex::WithoutGrade) model.SetGrade(grade);
    return model;
}

ArmyPreviewEntityView& ArmyPreviewView::GetModel(const std::string& name) {
    // Makes an empty slot for a new name. The slot is also empty when its model was destroyed
    // elsewhere, and then the model is built again.
    Live<ArmyPreviewEntityView>& model = m_models[name];
    if (model) return *model;
    SceneObject& object = SceneObject::Create(name, &ModelParentTransform());
    // Inactive while it is being dressed, so it is not seen half built.
    object.SetActive(false);
    object.GetTransform().SetLocalEulerAngles(kTurnToCamera);
    try {
        object.AddComponent<ArmyPreviewEntityView>().SetModel(name);
    } catch (...) {
        // The slot in m_models is still empty here, so the next call for this name tries afresh.
        object.DestroyNow();
        throw;
    }
    model = object.GetComponent<ArmyPreviewEntityView>();
    return *model;
}

void ArmyPreviewView::KeepOnly(const ArmyPreviewEntityView& model) const {
    // The scroll is a part of the stage and not in m_models, so it needs its own check.
    if (&model != m_scroll.Get()) m_scroll->SetActive(false);
    for (const auto& [name, other] : m_models) {
        if (other && other.Get() != &model) other->SetActive(false);
    }
}

// The scroll stays, being no entry of m_models. References to models that GetEntity gave out must
// not be used afterwards.
void ArmyPreviewView::Clear() {
    for (const auto& [name, model] : m_models) {
        if (model) model->Object().Destroy();
    }
    m_models.clear();
}

void ArmyPreviewView::SetEnvironmentType(ArmyEnvironmentType type) const {
    const std::vector<SceneObject*> environments = PartsNamed<SceneObject>(*this, "Environment");
    for (const SceneObject* environment : environments) {
        const Transform& props = environment->GetTransform();
        // Checked before any child is switched, so an environment without that type keeps what it
        // shows.
        if (!props.FindChild(EnumText(type)))
            throw ArgumentOutOfRangeException("Environment type not found: " + EnumText(type));
        for (int i = 0; i < props.ChildCount(); ++i) {
            SceneObject& one = props.Child(i).Object();
            one.SetActive(one.Name == EnumText(type));
        }
    }
    m_background->SetActive(type != ArmyEnvironmentType::Empty);
}

// A faction other than LIGHT or DARK turns both groups off.
void ArmyPreviewView::SetEnvironmentFaction(FactionEnum faction) const {
    for (SceneObject* object : PartsNamed<SceneObject>(*this, "LightFaction"))
        object->SetActive(faction == FactionEnum::LIGHT);
    for (SceneObject* object : PartsNamed<SceneObject>(*this, "DarkFaction"))
        object->SetActive(faction == FactionEnum::DARK);
}

void ArmyPreviewView::SetEmptySpotScale(float scale) const {
    for (SceneObject* spot : PartsNamed<SceneObject>(*this, EnumText(ArmyEnvironmentType::Empty)))
        spot->GetTransform().SetLocalScale(Vector3(scale));
}

void ArmyPreviewView::SetLight(UnitPreviewLightEnum light) const {
    const Transform& sets = m_lights->GetTransform();
    for (int i = 0; i < sets.ChildCount(); ++i) {
        const SceneObject& set = sets.Child(i).Object();
        // Switches the lamps and not their objects. Where no set has the name of the light, all
        // lamps go out.
        for (Light* lamp : LightsBelow(set)) lamp->SetEnabled(set.Name == EnumText(light));
    }
}

void ArmyPreviewView::SetSpawnPointPosition(Vector3 position) const {
    m_spawnPoint->GetTransform().SetLocalPosition(position);
}

void ArmyPreviewView::SetCameraPositionAndRotation(Vector3 position, Vector3 eulerAngles) {
    // A flight still under way would carry the camera off again from its new place.
    if (m_flight) m_flight->Kill();
    m_camera->GetTransform().SetLocal({position, FromEuler(eulerAngles)});
    // Has to follow the move, because it takes the camera's new x as the middle of the swing.
    SetGyroscopicMovementEnabled(true);
}

Task<> ArmyPreviewView::SetCameraPositionAndRotationAsync(Vector3 position, Vector3 eulerAngles,
                                                          CancellationToken token) {
    const Live self(this);
    // Otherwise OnUpdate would turn the camera while the flight is placing it.
    SetGyroscopicMovementEnabled(false);
    if (m_flight) m_flight->Kill();
    const LocalPlace end{position, FromEuler(eulerAngles)};
    const Ref<Tween> flight = TweenAlong(
        *m_camera, [](SceneObject& camera) { return camera.GetTransform().Local(); },
        [](SceneObject& camera, const LocalPlace& place) { camera.GetTransform().SetLocal(place); },
        [end](const LocalPlace& start, float part) { return Between(start, end, part); }, kFlight,
        {.Ease = Ease::InOutQuad, .Clock = FrameClock::Unscaled});
    m_flight = flight;
    co_await flight->Ended(std::move(token));
    // A newer flight has replaced m_flight by then, and only that one may turn the swinging on
    // again, at its own end.
    if (self && m_flight == flight) SetGyroscopicMovementEnabled(true);
}

void ArmyPreviewView::SetGyroscopicMovementEnabled(bool isEnabled) {
    IGyroscope& gyroscope = Phone::Current().Gyroscope();
    m_swings = isEnabled && gyroscope.IsPresent();
    gyroscope.SetEnabled(m_swings);
    // The limit in OnUpdate is measured from here, so each call makes the camera's present x the
    // new middle.
    m_middleX = m_camera->GetTransform().LocalPosition().x;
}

void ArmyPreviewView::OnUpdate() {
    if (!m_swings) return;
    // The turn of this frame: a rate of 2 with a speed of -2.5 and a delta of 0.02 gives -0.1
    // degrees.
    const float degrees = Phone::Current().Gyroscope().RotationRate().y * m_gyroscopeSpeed *
                          static_cast<float>(FrameLoop::Current().Delta().count());
    Transform& camera = m_camera->GetTransform();
    const LocalPlace before = camera.Local();
    const Vector3 target = m_spawnPoint->GetTransform().Position();
    const Quaternion turn = FromEuler({0, degrees, 0});
    // Swings the camera around the vertical axis through the spawn point, keeping its distance and
    // height. The same turn on its rotation keeps the spawn point at the same spot in the picture.
    camera.SetPosition(target + turn * (camera.Position() - target));
    camera.SetRotation(turn * camera.Rotation());
    // A step that reaches the limit is undone whole. With a middle of 0 and a distance of 1, x =
    // 0.99 stays and x = 1 goes back to the place before.
    if (std::abs(camera.LocalPosition().x - m_middleX) >= m_maxDistance) camera.SetLocal(before);
}

void ArmyPreviewView::SetShadowsTransparency(float transparency) {
    // Keeps the share and not the strength, so fades run from 0 to 1 whatever the maximum is: 0.5
    // of a maximum of 0.8 gives 0.4.
    m_shadows = std::clamp(transparency, 0.0f, 1.0f);
    for (Light* light : LightsBelow(*m_lights)) light->ShadowStrength = m_maxShadowStrength * m_shadows;
}

Task<> ArmyPreviewView::ShowShadowsAsync(CancellationToken token) {
    SetShadowsTransparency(0);
    return FadeShadows(1, std::move(token));
}

// Starts from the present share, so shadows that are only half there fade on from that point.
Task<> ArmyPreviewView::HideShadowsAsync(CancellationToken token) { return FadeShadows(0, std::move(token)); }

Task<> ArmyPreviewView::FadeShadows(float to, CancellationToken token) {
    // Two fades at once would both write m_shadows.
    if (m_shadowFade) m_shadowFade->Kill();
    m_shadowFade = TweenValue(*this, &ArmyPreviewView::m_shadows, &ArmyPreviewView::SetShadowsTransparency,
                              to, kShadowFade, {.Ease = Ease::Linear, .Clock = FrameClock::Unscaled});
    return m_shadowFade->Ended(std::move(token), TweenCancel::KillQuietly);
}

void ArmyPreviewView::PlayBigVfx(float scale) {
    m_bigVfx->GetTransform().SetLocalScale(Vector3(scale));
    TaskUtils::HVForgetWithCancelling(PlayVfxWithSelfHideAsync(m_vfx.BeginAnew()), shared_from_this());
}

Task<> ArmyPreviewView::PlayVfxWithSelfHideAsync(CancellationToken token) const {
    // The effect may be destroyed during the wait, so it is held as Live and checked before it is
    // hidden.
    const Live<SceneObject> effect = m_bigVfx.Get();
    effect->SetActive(false);  // it begins anew
    effect->SetActive(true);
    co_await Delay(kVfxLength, token);
    if (effect) effect->SetActive(false);
}

void UsePreviewStage(Container& scene) {
    BindSettings<PreviewTemplateCollection>(scene);
    scene.Bind<ArmyPreviewView>().FromMethod(CopyOf<ArmyPreviewView>(ViewTemplate("Entity/PreviewStage")));
}

}  // namespace zarn::preview
