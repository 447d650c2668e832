/*
 * Dresses scene objects as models for the stage and fades them by writing an alpha into their
 * renderers. SetModel comes first; afterwards ShowAsync, HideAsync and SetActive decide what is
 * seen. Both fades go through Fade, whose tween calls SetTransparency, and as that is virtual the
 * scroll takes its effects along on the same path. A new fade or SetActive kills the running tween
 * first, so that two never write the alpha at once.
 */
#include "client/meta/preview/ArmyPreviewEntityView.h"

#include "client/art/Models.h"
#include "client/meta/preview/PreviewUnitAnimation.h"
#include "platform/animation/Animation.h"
#include "platform/motion/ValueTween.h"
#include "platform/render/Renderer.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/graphics/Sprite.h"

namespace zarn::preview {
namespace {

constexpr Seconds kEntityFade{0.25};

const TemplateClass<ArmyPreviewScrollView> kArmyPreviewScrollView;

}  // namespace

void ArmyPreviewEntityView::SetModel(std::string_view model) {
    art::Models::Standard().Dress(Object(), model);
    art::SetSideColor(Object(), art::FactionColorOf(model));
    for (const char* level : {"Level2", "Level3"}) {
        // Its clips let it grow; here it stands from the start.
        if (Transform* const joint = art::FindJoint(Object(), level)) joint->SetLocalScale(Vector3(1));
    }
    // Hides Level2 and Level3, so a fresh model shows its first level until another grade is set.
    SetGrade(GradeIndex::_1);
    MoveLikeItsModel();
}

/// Most buildings stand still, and some units have only one gesture.
void ArmyPreviewEntityView::MoveLikeItsModel() const {
    // Looked up on the dressed object, so this has to run after Dress.
    const Animation* const clips = Object().GetComponent<Animation>();
    const auto has = [=](const char* clip) { return clips && clips->Find(clip); };
    if (!has("Idle")) return;
    auto& animation = Object().AddComponent<PreviewUnitAnimation>();
    if (has("OnStage")) animation.Idle = "OnStage";
    for (const char* gesture : {"SubIdle", "SubIdle2"}) {
        if (has(gesture)) animation.SubIdles.push_back({gesture});
    }
}

void ArmyPreviewEntityView::SetActive(bool active) {
    // A tween left running would overwrite the opaque value at its next step.
    if (m_fading) m_fading->Kill();
    SetTransparency(1);
    Object().SetActive(active);
}

Task<> ArmyPreviewEntityView::ShowAsync(CancellationToken token) {
    // Transparent before it is active, so that it does not flash up with the alpha it had last.
    SetTransparency(0);
    Object().SetActive(true);
    return Fade(0, 1, std::move(token));
}

Task<> ArmyPreviewEntityView::HideAsync(CancellationToken token) {
    // The view can be destroyed during the fade, so it is checked before its object is touched
    // again.
    const Live self(this);
    co_await Fade(1, 0, std::move(token));
    if (!self) co_return;
    SetTransparency(0);
    Object().SetActive(false);
}

Task<> ArmyPreviewEntityView::Fade(float from, float to, CancellationToken token) {
    if (m_fading) m_fading->Kill();
    SetTransparency(from);
    m_fading =
        TweenValue(*this, &ArmyPreviewEntityView::m_transparency, &ArmyPreviewEntityView::SetTransparency, to,
                   kEntityFade, {.Ease = Ease::Linear, .Clock = FrameClock::Unscaled});
    return m_fading->Ended(std::move(token), TweenCancel::KillQuietly);
}

void ArmyPreviewEntityView::SetTransparency(float transparency) {
    m_transparency = transparency;
    // Inactive parts count too: a level that SetGrade turns on later already has the current
    // alpha.
    for (Renderer* renderer : Object().GetComponentsInChildren<Renderer>(Inactive::Include))
        renderer->PropertyBlock.SetFloat("_Alpha", transparency);
}

void ArmyPreviewEntityView::SetGrade(GradeIndex grade) const {
    using enum GradeIndex;
    // A part is on from its own grade upwards: _2 shows Level2 but not Level3, and _3 shows both.
    // Joints the model lacks are passed over.
    for (const auto& [joint, first] : {std::pair("Level2", _2), {"Level3", _3}}) {
        if (const Transform* const part = art::FindJoint(Object(), joint))
            part->Object().SetActive(grade >= first);
    }
}

// The picture must not be null. The texture pointer shares ownership of the whole sprite, so the
// pixels live as long as the renderer holds them.
void ArmyPreviewScrollView::SetTexture(const std::shared_ptr<const Sprite>& picture) const {
    m_picture->GetComponent<Renderer>()->PropertyBlock.SetTexture("_MainTex", {picture, &picture->Pixels()});
}

void ArmyPreviewScrollView::SetRarity(RarityEnum rarity) const {
    const Transform& effects = m_effects->GetTransform();
    for (int i = 0; i < effects.ChildCount(); ++i) {
        SceneObject& effect = effects.Child(i).Object();
        effect.SetActive(effect.Name == EnumText(rarity));
    }
}

void ArmyPreviewScrollView::SetTransparency(float transparency) {
    ArmyPreviewEntityView::SetTransparency(transparency);
    m_effects->GetTransform().SetLocalScale(Vector3(transparency));
}

}  // namespace zarn::preview
