#include "client/battle/input/layouts/UIBattleLayouts.h"

namespace zarn::view {

namespace {

void AddReplayLayouts(UIBattleLayouts& layouts) {
    using enum HudElement;
    layouts.Add(BattleLayout::ReplayDefault,
                {.Name = "UIBattleLayoutReplayDefault",
                 .Type = GUIBattleLayoutType::Default,
                 .Handler = &GestureHandlers().ReplayIdle,
                 .Always = {MinimapRenderer, Indicators, ReplayController, ObjectivesButton, ObjectivesPanel,
                            CounterFPS, DeviceIndicators}});
    layouts.Add(BattleLayout::ReplayObserver, {.Name = "UIBattleLayoutObserver",
                                               .Type = GUIBattleLayoutType::Default,
                                               .Handler = &GestureHandlers().ObserverReplayIdle,
                                               .Always = {MinimapRenderer, ObserverReplayController,
                                                          SpectatorIndicators, ObjectivesButton}});
}

}  // namespace

UIBattleLayouts::UIBattleLayouts() {
    AddSelectionLayouts(*this);
    AddReplayLayouts(*this);
    AddBuilderLayouts(*this);
    AddPointLayouts(*this);
    AddTargetingLayouts(*this);
}

}  // namespace zarn::view
