#include "client/meta/tutorial/Pointers.h"

#include "client/gui/elements/UI.h"
#include "client/gui/texts/Localization.h"
#include "client/gui/texts/LocalizationStringIds.h"
#include "client/meta/tutorial/Installer.h"
#include "core/scene/InjectionBindExtensions.h"
#include "platform/scene/FindNearest.h"
#include "platform/tasks/Timers.h"
#include "platform/ui/UiTree.h"

namespace zarn::tutorial {
namespace {

using Slot = CommonTutorialSlotView;

const Slot* FindSlot(const SlotNameData& wanted) {
    const std::string name = wanted.SlotName();
    if (name.empty()) return nullptr;
    const auto& slots = Slot::OnScreen();
    const auto found = std::ranges::find(slots, name, &Slot::SlotName);
    return found == slots.end() ? nullptr : *found;
}

/// Whether a tap on the slot would reach it, but for the tutorial's own hint.
bool IsReachable(const Slot& slot, bool isBlockedByHint) {
    if (!slot.UseRaycast) return true;
    const auto* const canvas = FindAbove<Canvas>(slot.GetTransform());
    const auto hits = UiRayCast(canvas->WorldToScreen(slot.GetTransform().Position()));
    const std::size_t wanted = isBlockedByHint && !hits.empty() && hits[0] != &slot.Object() ? 1 : 0;
    return hits.size() > wanted && hits[wanted] == &slot.Object();
}

template <class View>
void BindPointer(Container& scene, const char* templateName) {
    BindInstantiateTemplateAsSingle<View>(scene, ViewTemplate(templateName), UI::Root()).Hide();
}

}  // namespace

void TutorialPointersActivator::Initialize() {
    HideAll();
    Subscriptions += m.States->ActiveState().Subscribe([this](const auto&) { HideAll(); });
    Subscriptions += m.Hint->CloseButton->OnSinglePressEvent.Subscribe([this] { HintClicked.Raise(); });
    Subscriptions += RunEveryFrames(1, [this] { UpdatePointers(); });
}

void TutorialPointersActivator::HideAll() {
    m_arrowSlot = m_frameSlot = m_hintSlot = nullptr;
    for (UIElement* view : std::initializer_list<UIElement*>{m.Arrow.get(), m.Frame.get(), m.Hint.get()})
        view->Hide();
}

void TutorialPointersActivator::UpdatePointers() {
    const TutorialActiveStateRepository::State& state = m.States->ActiveState().Value();
    const bool isBlockedByHint = state && state->HintStringId && state->NeedBlockByHint;
    const auto find = [&](const SlotNameData& wanted) {
        const Slot* const slot = state ? FindSlot(wanted) : nullptr;
        return slot && IsReachable(*slot, isBlockedByHint) ? slot : nullptr;
    };
    const Slot* const arrow = state ? find(state->ArrowSlot) : nullptr;
    const Slot* const frame = state ? find(state->FramePlace) : nullptr;

    const auto place = [](auto& view, Live<const Slot>& place, const Slot* slot) {
        if (place.Get() == slot && view.IsActive() == (slot != nullptr)) return;
        place = slot;
        slot ? view.PlaceInSlot(*slot) : view.Hide();
    };
    if (state && state->HintStringId) {
        using enum TutorialHintPointerType;
        const bool canBeAtArrow = arrow && arrow->HintSlotTransform;
        const bool isAtArrow =
            state->HintPointerType == Arrow || (state->HintPointerType == Any && canBeAtArrow);
        ShowHint(isAtArrow ? arrow : frame, *state);
    } else if (m.Hint->IsActive()) {
        m.Hint->Hide();
    }
    if (arrow && state->IsBlocksUI) {
        m.HardLock->ShowLockPanel(RectOf(arrow->Object()));
    } else if (m.HardLock->IsActive()) {
        m.HardLock->Hide();
    }
    place(*m.Arrow, m_arrowSlot, arrow);
    place(*m.Frame, m_frameSlot, frame);
}

void TutorialPointersActivator::ShowHint(const Slot* slot, const TutorialState& state) {
    if (!slot || !slot->HintSlotTransform) {
        m_hintSlot = nullptr;
        if (m.Hint->IsActive()) m.Hint->Hide();
    } else if (m_hintSlot.Get() != slot || !m.Hint->IsActive()) {
        m_hintSlot = slot;
        m.Hint->PlaceInSlot(*slot, Localized(*state.HintStringId), state.NeedBlockByHint);
    }
}

void UsePointers(Container& scene) {
    BindPointer<TutorialFrameView>(scene, "Tutorial/Frame");
    BindPointer<TutorialHardLockPanel>(scene, "Tutorial/HardLock");
    BindPointer<TutorialHintView>(scene, "Tutorial/Hint");
    BindPointer<TutorialArrowView>(scene, "Tutorial/Arrow");
    scene.BindInterfacesAndSelfTo<TutorialPointersActivator>();
}

}  // namespace zarn::tutorial
