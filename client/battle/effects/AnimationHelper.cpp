#include "client/battle/effects/AnimationHelper.h"

#include "client/battle/effects/PooledEffects.h"
#include "client/battle/effects/auras/EffectDelayedDestroyer.h"
#include "client/battle/effects/flashes/FlashCreators.h"
#include "client/battle/effects/flashes/OneShotFlashes.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entities/looks/TemplateParts.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/logic/ParamNames.h"
#include "client/gui/elements/UI.h"
#include "core/parameters/ParamNames.h"
#include "core/pools/SceneObjectPoolController.h"
#include "shared/utils/ParamNames.h"

namespace zarn::view::AnimationHelper {

namespace {

using namespace LayerManager;

BattleScreen& Screen() { return *ClientBattleContext::Screen; }

bool PutOnGround(Place& place) {
    const SurfaceRaycastHit ground = BattleSurfaceUtils::RaycastDownOnSurfaceFast(place.Position);
    if (!ground.Collider) {
        HVLogger::Warning(
            "AnimationHelper.CreateGroundedSelfDestroyableAnimation Surface point is not found");
        return false;
    }
    place.Position.y = ground.Point.y;
    return true;
}

InstantiateLocation LocationOfAction(const SceneObject& original, const Place& place) {
    if (original.Layer == LAYER_UI) {
        const Vector3 point(UI::WorldToUI(Screen().MainCamera(), place.Position), 0);
        return {&UI::Root(), point, place.Rotation, false};
    }
    if (original.Layer == LAYER_UI_3D || original.Layer == LAYER_ACTIONS)
        return {&Screen().ActionsNode(), place.Position, place.Rotation, false};
    HVLogger::Error(fmt::format("Layer of field '{}' is invalid", original.Layer),
                    {{CEParamNameS::TemplateName, original.Name},
                     {CEParamNameS::LayerName, std::to_string(original.Layer)}});
    return {nullptr, place.Position, place.Rotation, false};
}

ParamsPair KindOf(const ClientEntity* entity) {
    return {CEParamNameS::EntityTypeName, std::string(entity ? entity->ShortTypeName() : "")};
}

/// "unit::s2:" for a unit of the second side.
std::string MarkerOf(const ClientEntity& entity) {
    const auto* const owner = dynamic_cast<const IEntityLivingWeaponOwner*>(&entity);
    if (!owner || Entities().Corpses.Contains(entity.Id())) return "";
    return fmt::format("{}::s{}:", Entities().Buildings.Contains(entity.Id()) ? "building" : "unit",
                       owner->Side().Id);
}

}  // namespace

Transform& EffectsNodeOf(const ClientEntity& entity) {
    Transform* const node = entity.GetTransform().FindChild(kEffectsChild);
    return node ? *node : entity.GetTransform();
}

SceneObject* TakeEffect(const SceneObject& original, const Place& place, std::optional<int> ownerId) {
    SceneObject* const effect = ClientBattleContext::PoolController->Instantiate(
        original, {place.Parent ? place.Parent : &Screen().EffectsNode(), place.Position, place.Rotation});
    if (effect && ownerId) effect->Name = fmt::format("{} ({})", original.Name, *ownerId);
    return effect;
}

void Recolor(const SceneObject& effect, Color color) {
    const auto* const recolorer = color == kNoColor ? nullptr : effect.GetComponent<FlashRecolorer>();
    if (recolorer) recolorer->Recolor(color);
}

SceneObject* CreateEffectAnimation(const ClientEntity* entity, Template original, const Place& place) {
    if (original) return TakeEffect(*original, place, entity ? std::optional(entity->Id()) : std::nullopt);
    if (!entity)
        HVLogger::Error("AnimationHelper::The template is not found", {{CEParamNameS::TemplateName, "null"}});
    return nullptr;
}

SceneObject* CreateSelfDestroyableAnimation(const ClientEntity* entity, Template original, const Place& place,
                                            Color color) {
    SceneObject* const effect = CreateEffectAnimation(entity, original, place);
    if (!effect) return nullptr;
    SettingsOf<SelfDestroyableTemplateSettings>(*effect, *original, KindOf(entity)).Initiate();
    Recolor(*effect, color);
    return effect;
}

SceneObject* CreateScalableEffectAnimation(const ClientEntity* entity, Template original, const Place& place,
                                           const ScalingArguments& arguments) {
    SceneObject* const effect = CreateEffectAnimation(entity, original, place);
    if (!effect) return nullptr;
    auto& settings = SettingsOf<ScalableFlashTemplateSettings>(*effect, *original, KindOf(entity));
    settings.SetupParticles(arguments);
    settings.Initiate();
    return effect;
}

SceneObject* CreateDelayedDestroyScalableEffectAnimation(Template original, const Place& place,
                                                         const ScalingArguments& arguments, float delay) {
    SceneObject* const effect = CreateScalableEffectAnimation(nullptr, original, place, arguments);
    if (auto* const destroyer = effect ? effect->GetComponent<EffectDelayedDestroyer>() : nullptr)
        destroyer->StartDelayedDestroy(delay);
    return effect;
}

SceneObject* CreateGroundedSelfDestroyableAnimation(const ClientEntity* entity, Template original,
                                                    Place place, Color color) {
    return PutOnGround(place) ? CreateSelfDestroyableAnimation(entity, original, place, color) : nullptr;
}

SceneObject* CreateGroundedScalableEffectAnimation(const ClientEntity* entity, Template original, Place place,
                                                   const ScalingArguments& arguments) {
    return PutOnGround(place) ? CreateScalableEffectAnimation(entity, original, place, arguments) : nullptr;
}

SceneObject* CreateEffectWithTemplateCreator(Template original, const Place& place) {
    SceneObject* const effect = CreateEffectAnimation(nullptr, original, place);
    if (effect) SettingsOf<FlashTemplateCreator>(*effect, *original);
    return effect;
}

Transform* CreateAction(const SceneObject& original, const Place& place, bool isPoolable) {
    const InstantiateLocation location = LocationOfAction(original, place);
    SceneObject* const action = isPoolable
                                    ? ClientBattleContext::PoolController->Instantiate(original, location)
                                    : &SceneObject::Copy(original, {.Parent = location.Parent});
    if (!action) return nullptr;
    Transform& transform = action->GetTransform();
    transform.SetLocalPosition(location.Position);
    transform.SetLocalRotation(location.Rotation);
    transform.SetLocalScale(original.GetTransform().LocalScale());
    return &transform;
}

Transform* CreateAction(const SceneObject& original, const ClientEntity& entity, const Transform& muzzle,
                        bool isPoolable) {
    Transform* const action = CreateAction(original, muzzle.Position(), isPoolable);
    if (action)
        action->Object().Name = fmt::format("{} ({}{})", original.Name, MarkerOf(entity), entity.Id());
    return action;
}

}  // namespace zarn::view::AnimationHelper
