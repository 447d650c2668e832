/*
 * Declares the link between the tutorial's state and its views. The activator receives the views
 * and repositories through Needs, starts its subscriptions in Initialize, and from then on keeps
 * the pointers in line with the active state by itself. Other code can listen to HintClicked to
 * learn of a tap on a covering hint.
 */
#pragma once
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/tutorial/PointerViews.h"
#include "client/meta/tutorial/TutorialProgress.h"

namespace zarn {
struct PersistentDebugButtonsModel;
class PersistentFeatureToggleRepository;
class PersistentClientFeatureToggleRepository;
namespace view {
class MatchingStateModel;
}
}  // namespace zarn

namespace zarn::tutorial {

/// Decides in every frame what is pointed at: only what the player can reach.
class TutorialPointersActivator final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        // Also keeps the states whose hints the player has put away.
        std::shared_ptr<PersistentTutorialDataRepository> Chains;
        std::shared_ptr<TutorialActiveStateRepository> States;
        std::shared_ptr<TutorialArrowView> Arrow;
        std::shared_ptr<TutorialFrameView> Frame;
        std::shared_ptr<TutorialHintView> Hint;
        std::shared_ptr<TutorialHardLockPanel> HardLock;
        std::shared_ptr<view::MatchingStateModel> Matching;
        std::shared_ptr<PersistentDebugButtonsModel> DebugButtons;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<PersistentClientFeatureToggleRepository> ClientFeatures;
    };

    explicit TutorialPointersActivator(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    /// The player has tapped a hint that covers the screen.
    Event<> HintClicked;

 private:
    using Slot = CommonTutorialSlotView;

    void OnHintClosed();
    void UpdatePointers();
    bool IsReachable(const Slot& slot) const;
    bool MayLock() const;
    void HideAll();
    void ShowHint(const Slot* slot, const TutorialState& state);

    const Needs m;
    // Null where nothing is shown. A slot can be destroyed while it is remembered, so test before
    // use.
    Live<const Slot> m_arrowSlot, m_frameSlot, m_hintSlot;  // where they are
};

}  // namespace zarn::tutorial
