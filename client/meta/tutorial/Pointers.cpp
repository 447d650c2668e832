/*
 * Matches the tutorial's active state to the slots on screen, and shows or hides the pointers
 * accordingly. UpdatePointers runs in each frame: it looks up the arrow's and the frame's slot by
 * name, drops those that a tap could not reach, then settles hint, lock, arrow and frame. The
 * slots kept from the frame before tell what is already in place, so that animations are not
 * started again. A change of state hides the three pointers, and the next frame brings back what
 * the new state asks for.
 */
#include "client/meta/tutorial/Pointers.h"

#include "client/app/config/FeatureToggles.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/SmallModels.h"
#include "client/gui/elements/UI.h"
#include "client/gui/layers/HiddenView.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "client/meta/tutorial/Installer.h"
#include "client/texts/Localization.h"
#include "platform/input/UserInput.h"
#include "platform/tasks/Timers.h"
#include "platform/ui/UiTree.h"

namespace zarn::tutorial {
namespace {

using Slot = CommonTutorialSlotView;

// Null when the state names no slot or the slot is not on screen. Where several slots share a
// name, the first one listed is taken.
const Slot* FindSlot(const SlotNameData& wanted) {
    const std::string name = wanted.SlotName();
    if (name.empty()) return nullptr;
    const auto& slots = Slot::OnScreen();
    const auto found = std::ranges::find(slots, name, &Slot::SlotName);
    return found == slots.end() ? nullptr : *found;
}

/// The button that the slot marks. What is only to be looked at is marked as a child of it.
const Transform& ElementOf(const Slot& slot) {
    // The search begins at the slot's own object and takes the nearest button above. Without one
    // the parent stands in, so a slot must not be a root.
    for (const Transform* above = &slot.GetTransform(); above; above = above->Parent()) {
        if (above->Object().GetComponent<UIButton>()) return *above;
    }
    return *slot.GetTransform().Parent();
}

bool IsPartOf(const SceneObject& object, const Transform& whole) {
    return &object.GetTransform() == &whole || object.GetTransform().IsChildOf(whole);
}

template <class View>
void BindPointer(Container& scene, const char* templateName) {
    BindHiddenView<View>(scene, templateName, UI::Root());
}

}  // namespace

void TutorialPointersActivator::Initialize() {
    HideAll();
    // ShowHint compares slots, not texts. Hiding here is what makes a new state with the same slot
    // show its own text.
    Subscriptions += m.States->ActiveState().Subscribe([this](const auto&) { HideAll(); });
    Subscriptions += m.Hint->CloseButton->OnSinglePressEvent.Subscribe([this] { OnHintClosed(); });
    // Putting the bubble away is remembered for this state, so its hint stays hidden while arrow
    // and frame remain.
    Subscriptions += m.Hint->Bubble->OnSinglePressEvent.Subscribe(
        [this] { m.Chains->HintsPutAway.insert(m.States->ActiveState().Value()); });
    Subscriptions += RunEveryFrames(1, [this] { UpdatePointers(); });
}

/// A tap on what the hint is about is also a press of that.
void TutorialPointersActivator::OnHintClosed() {
    // Copied before the event: a listener may change the state, and HideAll then clears
    // m_hintSlot.
    const Live<const Slot> slot = m_hintSlot;
    HintClicked.Raise();
    if (!slot) return;
    const RectTransform& place = RectOf(slot->Object());
    const Vector2 tap = Canvas::ScreenToLocal(place, UserInput::Current().PointerPosition());
    const auto* const button = ElementOf(*slot).Object().GetComponent<UIButton>();
    // The covering button has taken the tap, so the press is passed on by hand, provided it fell
    // within the slot's rectangle and the button accepts presses.
    if (button && button->Interactive() && place.LocalRect().Contains(tap))
        button->OnSinglePressEvent.Raise();
}

void TutorialPointersActivator::HideAll() {
    // The hard lock is left to UpdatePointers, which moves or hides it in the next frame.
    m_arrowSlot = m_frameSlot = m_hintSlot = nullptr;
    for (UIElement* view : std::initializer_list<UIElement*>{m.Arrow.get(), m.Frame.get(), m.Hint.get()})
        view->Hide();
}

/// Whether a tap would reach it, but for the tutorial itself and a short wait.
bool TutorialPointersActivator::IsReachable(const Slot& slot) const {
    if (!slot.UseRaycast) return true;
    const RectTransform& rect = RectOf(slot.Object());
    std::vector<const Transform*> ignored{&m.Hint->GetTransform(), &m.HardLock->GetTransform()};
    if (const UIWaitingWindow* const waiting = UIWaitingWindow::OfScene())
        ignored.push_back(&waiting->GetTransform());
    // Goes through what lies under the middle of the slot. The first hit that is not ignored
    // decides: it must belong to the slot's element, or something else covers it. No such hit
    // counts as unreachable.
    for (const SceneObject* hit : UiRayCast(Canvas::LocalToScreen(rect, rect.LocalRect().Center()))) {
        if (std::ranges::none_of(ignored, [hit](const Transform* one) { return IsPartOf(*hit, *one); }))
            return IsPartOf(*hit, ElementOf(slot));
    }
    return false;
}

void TutorialPointersActivator::UpdatePointers() {
    // Who waits for a battle needs no advice, and must be free to cancel.
    const TutorialActiveStateRepository::State state =
        m.Matching->CurrentMatchingParams.Value() ? nullptr : m.States->ActiveState().Value();
    // While a server is asked the next task may be on its way.
    const bool mayAppear = !BlockUIService::Blocked();
    const auto find = [&](const SlotNameData& wanted, const Live<const Slot>& present) {
        const Slot* const slot = FindSlot(wanted);
        // While the UI is blocked a pointer may stay at its present slot, but none appears at a
        // new one.
        return slot && (mayAppear || slot == present.Get()) && IsReachable(*slot) ? slot : nullptr;
    };
    const Slot* const arrow = state ? find(state->ArrowSlot, m_arrowSlot) : nullptr;
    const Slot* const frame = state ? find(state->FramePlace, m_frameSlot) : nullptr;

    const auto place = [](auto& view, Live<const Slot>& place, const Slot* slot) {
        // The activity is compared as well, since HideAll or the loss of a slot can leave view and
        // record apart. A destroyed slot reads as null here, yet its view is still active and has
        // to be hidden.
        if (place.Get() == slot && view.IsActive() == (slot != nullptr)) return;
        place = slot;
        slot ? view.PlaceInSlot(*slot) : view.Hide();
    };
    if (state && state->HintStringId && !m.Chains->HintsPutAway.contains(state)) {
        using enum TutorialHintPointerType;
        const bool canBeAtArrow = arrow && arrow->HintSlotTransform;
        // Any prefers the arrow if its slot has a place for a hint, and falls back to the frame.
        // The chosen slot may be null, which ShowHint takes as a reason to hide.
        const bool isAtArrow =
            state->HintPointerType == Arrow || (state->HintPointerType == Any && canBeAtArrow);
        ShowHint(isAtArrow ? arrow : frame, *state);
    } else if (m.Hint->IsActive()) {
        m.Hint->Hide();
    }
    // An arrow is looked up only when there is a state, so state needs no test of its own here.
    if (arrow && state->IsBlocksUI && MayLock()) {
        m.HardLock->ShowLockPanel(RectOf(arrow->Object()));
    } else if (m.HardLock->IsActive()) {
        m.HardLock->Hide();
    }
    place(*m.Arrow, m_arrowSlot, arrow);
    place(*m.Frame, m_frameSlot, frame);
}

/// Not who tests: neither in a hurry nor while there are buttons for it.
bool TutorialPointersActivator::MayLock() const {
    // Debug buttons lift the lock only together with the CHEATS feature; FastUIMode lifts it by
    // itself.
    return !m.ClientFeatures->IsFeatureEnabled(ClientFeatureToggleTypes::FastUIMode) &&
           !(m.DebugButtons->Enabled.Value() && m.Features->IsFeatureEnabledSafe(CommonFeature::CHEATS));
}

void TutorialPointersActivator::ShowHint(const Slot* slot, const TutorialState& state) {
    // A slot without a place for the hint is treated like no slot. If the hint already stands at
    // this slot nothing is done, as placing it in each frame would restart its animation. The
    // caller has checked that the state has a text.
    if (!slot || !slot->HintSlotTransform) {
        m_hintSlot = nullptr;
        if (m.Hint->IsActive()) m.Hint->Hide();
    } else if (m_hintSlot.Get() != slot || !m.Hint->IsActive()) {
        m_hintSlot = slot;
        m.Hint->PlaceInSlot(*slot, *state.HintStringId, state.NeedBlockByHint);
    }
}

void UsePointers(Container& scene) {
    BindPointer<TutorialFrameView>(scene, "Tutorial/Frame");
    BindPointer<TutorialHardLockPanel>(scene, "Tutorial/HardLock");
    BindPointer<TutorialHintView>(scene, "Tutorial/Hint");
    BindPointer<TutorialArrowView>(scene, "Tutorial/Arrow");
    // Bound by its interfaces too, as Initialize comes from IInitializable, and without that call
    // no pointer would be updated.
    scene.BindInterfacesAndSelfTo<TutorialPointersActivator>();
}

}  // namespace zarn::tutorial
