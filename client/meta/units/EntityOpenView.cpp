/*
 * Dresses and animates the window that introduces a new unit, building or scroll. PrepareWindow
 * sets the hidden starting state, the show animation leads from there to the finished picture, and
 * the hide animation leads back. Both animations are coroutines that end with their sequence and
 * take a token to be cancelled. The Continue button can be pressed only between the end of one and
 * the start of the other.
 */
#include "client/meta/units/EntityOpenView.h"

#include "client/gui/elements/CanvasGroupOf.h"
#include "client/texts/LabelTexts.h"
#include "platform/motion/Sequence.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"

namespace zarn::units {
namespace {

constexpr Seconds GLOBAL_ANIMATION_DURATION{0.3}, kScrollUpDelay{0.15};
// The panel travels 336 units to the left when it comes in, and the same way back.
constexpr float DEFAULT_X_POS = 474, START_X_POS = 810;  // of the panel, from the middle of the screen
constexpr Vector3 kLargeHeader{1.2f};

const TemplateClass<EntityOpenInfoView> kInfoView;
const TemplateClass<EntityOpenView> kWindowView;

Ref<Tween> Fade(CanvasGroup& group, float alpha) { return FadeTo(group, alpha, GLOBAL_ANIMATION_DURATION); }

}  // namespace

void EntityOpenView::SetCommonInformation(FactionEnum faction, LocalizationStringIds header) const {
    SetLocalizedText(*m_headerText, header);
    // There are only two looks, so a faction other than DARK gets the LIGHT flag.
    const FactionEnum flag = faction == FactionEnum::DARK ? faction : FactionEnum::LIGHT;
    m_flagImage.SetSpriteByFaction(flag);
    m_flagBackground.SetColorByFaction(flag);
}

void EntityOpenView::PrepareWindow() const {
    for (CanvasGroup* group :
         {&*m_header, &*m_flag, &*m_renderer, &CanvasGroupOf(*Info), &CanvasGroupOf(*ContinueButton)})
        group->Alpha = 0;
    // Being transparent does not keep a button from being pressed, so hits are turned off
    // separately.
    CanvasGroupOf(*ContinueButton).BlocksHits = false;
    m_scrollUpVfx->SetActive(false);
    m_header->GetTransform().SetLocalScale(kLargeHeader);
    RectOf(*Info).SetAnchoredPosition({START_X_POS, RectOf(*Info).AnchoredPosition().y});
}

Task<> EntityOpenView::AnimateWindowShowAsync(bool isScroll, CancellationToken token) const {
    const Ref<Sequence> sequence = NewSequence({.Owner = &Object()});
    // Append waits for what came before and Join runs beside it. Header and flag take 0 to 0.3 s,
    // the picture 0.6 to 0.9, the panel 0.9 to 1.2 and the button 1.5 to 1.8; only then can it be
    // pressed.
    sequence->Append(Fade(*m_header, 1))
        .Join(ScaleTo(m_header->GetTransform(), Vector3(1), GLOBAL_ANIMATION_DURATION))
        .Join(Fade(*m_flag, 1))
        .AppendInterval(GLOBAL_ANIMATION_DURATION)
        .Append(Fade(*m_renderer, 1))
        .Append(Fade(CanvasGroupOf(*Info), 1))
        .Join(MoveAnchoredTo(RectOf(*Info), Axis::X, DEFAULT_X_POS, GLOBAL_ANIMATION_DURATION))
        .AppendInterval(GLOBAL_ANIMATION_DURATION)
        .Append(Fade(CanvasGroupOf(*ContinueButton), 1))
        .Append([this] { CanvasGroupOf(*ContinueButton).BlocksHits = true; });
    if (isScroll) {
        const Ref<Sequence> sparks = NewSequence({.Owner = &Object()});
        sparks->Append([this] { m_scrollUpVfx->SetActive(true); });
        // Starts at 2 * 0.3 + 0.15 = 0.75 s, halfway through the fade of the picture.
        sequence->Insert(2 * GLOBAL_ANIMATION_DURATION + kScrollUpDelay, sparks);
    }
    // Kept in a named local so that it lasts until the sequence has ended or the wait is broken
    // off.
    const Subscription playing = AnimationState().PlayForNow();
    co_await sequence->Ended(std::move(token));
}

Task<> EntityOpenView::AnimateWindowHideAsync(CancellationToken token) const {
    // Comes first, so that a second press cannot start another hide while this one runs.
    CanvasGroupOf(*ContinueButton).BlocksHits = false;
    const Ref<Sequence> sequence = NewSequence({.Owner = &Object()});
    // Has no pauses, so it takes 1.2 s where the show takes 1.8.
    sequence->Append(Fade(*m_header, 0))
        .Join(ScaleTo(m_header->GetTransform(), kLargeHeader, GLOBAL_ANIMATION_DURATION))
        .Join(Fade(*m_flag, 0))
        .Append(Fade(*m_renderer, 0))
        .Append(Fade(CanvasGroupOf(*Info), 0))
        .Join(MoveAnchoredTo(RectOf(*Info), Axis::X, START_X_POS, GLOBAL_ANIMATION_DURATION))
        .Append(Fade(CanvasGroupOf(*ContinueButton), 0));
    const Subscription playing = AnimationState().PlayForNow();
    co_await sequence->Ended(std::move(token));
}

void EntityOpenView::DataParts(DataFields& data) {
    OrderedWindowAbstract::DataParts(data);
    data("Crest", m_flagImage);
    data("Cloth", m_flagBackground);
}

}  // namespace zarn::units
