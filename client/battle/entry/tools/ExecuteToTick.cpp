#include "client/battle/entry/tools/ExecuteToTick.h"

#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/entry/scene/BattleStarter.h"
#include "client/battle/logic/BattleViews.h"
#include "client/battle/logic/ClientBattleContext.h"

namespace zarn::view {

void ExecuteToTickConfig::AddFavouriteTick(int tick) {
    if (std::ranges::count(m_favouriteTicks, tick) == 0) m_favouriteTicks.push_back(tick);
}

void ExecuteToTickConfig::GoToTick(int tick) {
    OnGoToTick.RaiseGuarded("OnGoToTick", tick);
    AddFavouriteTick(tick);
}

void ExecuteToTickConfig::Clear() {
    m_favouriteTicks.clear();
    OnClear.Raise();
}

void ExecuteToTickController::Initialize() {
    m_jumps = m_executeToTickConfig->OnGoToTick.Subscribe(
        [](int tick) { ClientBattleContext::Screen->Starter().ReplayStartFromTick(tick); });
}

void ExecuteToTickController::Tick() {
    const bool showUI = m_executeToTickConfig->ShowReplayUI;
    if (std::exchange(m_showUI, showUI) != showUI) ClientBattleContext::Views().ActivateLayout(showUI);
}

}  // namespace zarn::view
