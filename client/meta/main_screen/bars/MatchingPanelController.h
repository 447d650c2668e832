/*
 * Declares the controller that turns the matching state into what the top bar's panel shows. It
 * subscribes in Initialize to the faction, the matching parameters and the battle start time, and
 * to the panel's two buttons. A start time begins a countdown that runs as a task beside these
 * handlers.
 */
#pragma once
#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/main_screen/bars/MatchingPanelView.h"
#include "client/texts/Localizators.h"
#include "core/time/TimeSource.h"

namespace zarn::main_screen {

/// Where the server lets matching run in the background, shows it in the top bar, which has its only cancel
/// button.
class MainTopBarMatchingPanelController final : public IInitializable,
                                                public ILocalizable,
                                                public DisposableWithCts {
 public:
    using Interfaces = Types<ILocalizable>;
    /// With so many seconds left the notice goes.
    static constexpr int MATCHING_INFO_PANEL_HIDING_TIME = 6;

    struct Needs {
        std::shared_ptr<frame::SectionFrame> Frame;
        std::shared_ptr<view::MatchingStateModel> State;
        std::shared_ptr<view::MatchingService> Matching;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<ClientRemoteParams> RemoteParams;
        std::shared_ptr<ITimeSource> Time;
    };

    explicit MainTopBarMatchingPanelController(Needs needs);
    void Initialize() override;
    void Localize() override;

 private:
    bool IsBackgroundMatching() const;
    // There is no separate flag: a battle counts as found exactly as long as the countdown period
    // is on.
    bool IsBattleFound() const { return m_countdown.IsOn(); }
    void OnCurrentMatchingModeChanged(const std::optional<view::MatchingParams>& matching);
    void OnReceivedBattleStartTime(DateTime start);
    void OnCancelPressed() const;
    void OnPanelPressed() const;
    void LocalizeMatchingPanels(view::MatchingMode mode) const;
    // The token ends the countdown early and also cuts short the animations of the notice.
    Task<> UpdateBattleStartCountdownAsync(DateTime start, CancellationToken token);
    int SecondsUntil(DateTime start) const;

    // Must stay declared before m_view, whose initializer reads the frame from it.
    const Needs m;
    const std::shared_ptr<MatchingPanelView> m_view;
    // Begun when a start time arrives; ended at zero or by a change of the matching parameters.
    Period m_countdown;
};

}  // namespace zarn::main_screen
