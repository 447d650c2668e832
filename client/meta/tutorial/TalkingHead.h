#pragma once
#include <deque>

#include "client/battle/dialogs/UIBattleTalkingHeadWide.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/windows/UniversalWindow.h"
#include "client/meta/tutorial/TutorialProgress.h"

namespace zarn {
class PersistentClientFeatureToggleRepository;
}

namespace zarn::tutorial {

/// The window in which a character speaks.
class TutorialTalkingHeadView final : public UIMainAbstractUniversalWindow {
 public:
    Part<view::UIBattleTalkingHeadWide> Head{this, "Head"};

    WindowTraits Traits() const override;

 private:
    /// The back key is a tap like any other.
    void OnWindowCancel(const WindowHandlePtr&) override { Head->Tap(); }
};

/// Lets a character speak where the tutorial's state has one. A tap completes what is being said, or goes on
/// to the next message; after the last one the character leaves.
class TutorialTalkingHeadController final : public IInitializable, public DisposableWithCts {
 public:
    static constexpr Seconds THROTTLE_TIME{0.5};
    struct Needs {
        std::shared_ptr<TutorialActiveStateRepository> States;
        std::shared_ptr<ViewLoader<TutorialTalkingHeadView>> Loader;
        std::shared_ptr<PersistentClientFeatureToggleRepository> ClientFeatures;
    };

    explicit TutorialTalkingHeadController(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    /// Somebody begins to speak; with the first message.
    Event<LocalizationStringIds> WindowShown;

 private:
    void OnActiveState(const TutorialActiveStateRepository::State& state);
    void OnTap();
    void SayNext();
    Task<> LeaveAsync();

    const Needs m;
    std::deque<view::UIBattleTalkingHeadWide::Line> m_toSay;
    bool m_isLeaving = false;
    Subscription m_taps;
};

}  // namespace zarn::tutorial
