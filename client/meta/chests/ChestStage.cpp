/*
 * Builds the small scene in which a chest stands, and moves the chest in it. The config looks up
 * the model for a kind of chest, copies the scene template and dresses the copy; waking that copy
 * starts the landing and the fade-in. From then on PlayAnimation drives the clips, effects and
 * fades, and IsMoving tells whether an opening or a jump is still under way. Chest and shadow each
 * have one tween, and a new fade kills the one before it.
 */
#include "client/meta/chests/ChestStage.h"

#include "client/app/ParamNames.h"
#include "client/art/Models.h"
#include "client/meta/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "platform/animation/Animation.h"
#include "platform/motion/ValueTween.h"
#include "platform/render/Renderer.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::chests {
namespace {

using enum ChestAnimation;

constexpr Seconds FADEIN_DURATION{0.4}, FADEOUT_DURATION{0.6};
constexpr Seconds LIGHT_SHADOW_FADEIN_DURATION{0.4}, LIGHT_SHADOW_FADEOUT_DURATION{1.2};
constexpr Seconds kTapVfxDelay{0.1}, VFX_TAP_PLAYBACK_TIME{1.2};
constexpr float kBlend = 0.1f;

const TemplateClass<ChestModelView> kChestModelView;

Animation& AnimationOf(const SceneObject& chest) { return *Live(chest.GetComponent<Animation>()); }

}  // namespace

// The keys are what the stored data uses, and some differ from the members, as "Light" does from
// m_lamp. Changing a key means changing the data, too.
void ChestModelView::DataParts(DataFields& data) {
    data("Chest", m_chest);
    data("Light", m_lamp);
    data("IdleEffect", m_idleEffect);
    data("TapEffect", m_tapEffect);
    data("DestroyWithFadeChestDelay", DestroyWithFadeChestDelay);
}

// A copied component still refers to the parts of its original. Without this, a stage copied from
// the template would animate the template's chest.
void ChestModelView::OnCopied(const CopyMap& copies) {
    for (Live<SceneObject>* part : {&m_chest, &m_lamp, &m_idleEffect, &m_tapEffect}) copies.Redirect(*part);
}

void ChestModelView::SetModel(std::string_view model) const {
    art::Models::Standard().Dress(*m_chest, model);
}

// Needs the model to be in place: the fade sets alpha on the renderers it finds under the chest.
// Both effects are switched off first, so that neither shows while the chest lands.
void ChestModelView::OnEnabled() {
    m_idleEffect->SetActive(false);
    m_tapEffect->SetActive(false);
    AnimationOf(*m_chest).Play("Birth");
    AnimationOf(*m_chest).CrossFadeQueued("Idle", kBlend);
    Fade(0, 1, FADEIN_DURATION);
    FadeShadows(0, 1, LIGHT_SHADOW_FADEIN_DURATION);
}

// Open and Tap pass into OpenedIdle by themselves, while Close has nothing queued after it. A tap
// leaves the idle effect as it is; the others switch it on, except Close.
void ChestModelView::PlayAnimation(ChestAnimation animation, const CancellationToken& token) {
    m_animation = animation;
    Animation& clips = AnimationOf(*m_chest);
    clips.Stop(EnumText(animation));  // a second tap begins anew
    clips.CrossFade(EnumText(animation), kBlend);
    if (animation == Open || animation == Tap) clips.CrossFadeQueued(EnumText(OpenedIdle), kBlend);

    if (animation == Tap) {
        TaskUtils::HVForgetWithCancelling(PlayTapVfxAsync(token), shared_from_this());
    } else {
        m_idleEffect->SetActive(animation != Close);
    }
    if (animation == Close) {
        // The chest is invisible after 0.6 seconds, just before the default
        // DestroyWithFadeChestDelay of 0.7. The shadow's 1.2 seconds would run on beyond that.
        Fade(1, 0, FADEOUT_DURATION);
        FadeShadows(1, 0, LIGHT_SHADOW_FADEOUT_DURATION);
    }
}

// False as soon as the clip has run out, although m_animation still names it, since OpenedIdle
// plays by then. Landing and closing do not count.
bool ChestModelView::IsMoving() const {
    return (m_animation == Open || m_animation == Tap) &&
           AnimationOf(*m_chest).IsPlaying(EnumText(m_animation));
}

Task<> ChestModelView::PlayTapVfxAsync(CancellationToken token) const {
    const Live<SceneObject> effect = m_tapEffect;
    // Set up before the first delay, so cancellation switches the effect off at whatever point it
    // comes. The effect is held apart from the view, and tested, because the stage may be
    // destroyed first.
    const Subscription end([effect] {
        if (effect) effect->SetActive(false);
    });
    co_await Delay(kTapVfxDelay, token);
    effect->SetActive(false);  // that of the tap before
    effect->SetActive(true);
    co_await Delay(VFX_TAP_PLAYBACK_TIME, token);
}

void ChestModelView::Fade(float from, float to, Seconds length) {
    // Otherwise two tweens would write the same alpha in turn. The start value is set at once,
    // without waiting for the tween's first step.
    if (m_fade) m_fade->Kill();
    SetAlpha(from);
    m_fade = TweenValue(*this, &ChestModelView::m_alpha, &ChestModelView::SetAlpha, to, length,
                        {.Ease = Ease::Linear});
}

void ChestModelView::SetAlpha(float alpha) {
    m_alpha = alpha;
    // Includes inactive parts, so that one switched on later already has the right alpha.
    for (Renderer* renderer : m_chest->GetComponentsInChildren<Renderer>(Inactive::Include))
        renderer->PropertyBlock.SetFloat("_Alpha", alpha);
}

void ChestModelView::FadeShadows(float from, float to, Seconds length) {
    if (m_shadows) m_shadows->Kill();
    Light& light = *Live(m_lamp->GetComponent<Light>());
    light.ShadowStrength = from;
    m_shadows = TweenValue(light, &Light::ShadowStrength, to, length);
}

// All three properties must match, and the first entry that does is taken. The result refers into
// m_chestModels and is valid only as long as that list stays unchanged.
const std::string& ChestOpenConfig::GetChestModelByCategory(const ChestType& chest) const {
    const auto found = std::ranges::find_if(m_chestModels, [&chest](const ChestModelByCategory& one) {
        return one.Category == chest.Category && one.Rarity == chest.Rarity && one.Faction == chest.Faction;
    });
    if (found == m_chestModels.end())
        throw ChestModelNotFoundException("can't find chest prefab",
                                          {{CEParamNameS::ChestCategory, chest.Category},
                                           {CEParamNameS::Rarity, chest.Rarity},
                                           {CEParamNameS::Faction, chest.Faction}});
    return found->ChestModel;
}

ChestModelView& ChestOpenConfig::CreatePreviewScene(const ChestType& chest) const {
    // Looked up before anything is copied: if it throws, no half-built stage is left in the scene.
    const std::string& model = GetChestModelByCategory(chest);
    const Live<SceneObject> original = BuiltInResources::Current().LoadTemplate(m_sceneTemplate);
    ChestModelView& view =
        *Live(SceneObject::Copy(*original, {.Position = m_spawnPosition}).GetComponent<ChestModelView>());
    view.SetModel(model);
    return view;
}

void ChestOpenConfig::DataParts(DataFields& data) {
    data("ChestPreviewSceneSpawnPosition", m_spawnPosition);
    data("ChestOpenPreviewSceneViewTemplate", m_sceneTemplate);
    data("ChestModels", m_chestModels);
}

void ChestOpenConfig::ChestModelByCategory::DataParts(DataFields& data) {
    data("Category", Category);
    data("Rarity", Rarity);
    data("Faction", Faction);
    data("ChestModel", ChestModel);
}

}  // namespace zarn::chests
