#include "client/battle/hud/ending/BattleFinishDialogueUIService.h"

#include "client/battle/entry/connector/BattleConnector.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/logic/AICommandHelper.h"
#include "client/battle/logic/BattleStartMode.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/gui/elements/InputKeyManager.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameTime.h"

namespace zarn::view {
namespace {

using Context = ClientBattleContext;
using Id = LocalizationStringIds;

const TemplateClass<BattleFinishDialogueUIService> kFinishDialogue;

Id Question() {
    if (BattleStartModeHelper::IsReplay()) return Id::DO_YOU_WANT_TO_EXIT_REPLAY;
    if (Context::Session.IsSpectator) return Id::DO_YOU_WANT_TO_STOP_WATCHING;
    if (Context::Run.IsBattleWon) return Id::DO_YOU_WANT_TO_FINISH_BATTLE_WITH_VICTORY;
    return Context::IsPvE() ? Id::ARE_YOU_SURE_YOU_WANT_TO_SURRENDER
                            : Id::BRAVE_COMMANDER_NEVER_LEAVES_BATTLEFIELD_UNTIL_THE_END;
}

}  // namespace

void BattleFinishDialogueUIService::OnCreated() {
    InputKeyManager::Instance()->Insert({this, &BattleFinishDialogueUIService::OnEscPressed});
}

// An open dialog would have taken the key.
void BattleFinishDialogueUIService::OnEscPressed() {
    if (Context::BattleState() != BattleState::Run) return;
    const UIBattleAbstractLayout* const layout = Dispatcher().ActiveLayout();
    if (layout && layout->CanBeCancelled()) return Dispatcher().Cancel();
    if (PlayerSelection().SelectedBuilding()) return PlayerSelection().ClearSelection();
    ShowBattleFinishDialog();
}

void BattleFinishDialogueUIService::ShowBattleFinishDialog() {
    DialogButton cancel = CancelDialogButton();
    // Whoever fights and presses sooner has meant to send his army there: that only puts the question away.
    const Seconds untilSeen{BattleStartModeHelper::IsWatched() ? 0 : 0.5};
    DialogButton action = ActionDialogButton([this, time = UnscaledTime() + untilSeen] {
        if (UnscaledTime() >= time) OnDialogWindowSurrenderPressed();
    });
    if (BattleStartModeHelper::IsWatched()) {
        cancel.Caption = Id::CANCEL;
        action.Caption = Id::OK;
    } else {
        cancel.Caption = Id::TO_BATTLE;
        cancel.BackgroundColor = ButtonColorEnum::Green;
        action.Caption = Id::SURRENDER;
        action.BackgroundColor = ButtonColorEnum::Red;
    }
    Context::Screen->DialogWindowUIService().Show({cancel, action}, GUIManagedWindowDepth::SystemClose, {},
                                                  {}, Question());
}

void BattleFinishDialogueUIService::OnDialogWindowSurrenderPressed() {
    if (BattleStartModeHelper::IsReplay()) return Context::NetworkConnector->ToQuitReplay();
    if (Context::Run.IsBattleWon) return AICommandHelper::SendSideWinPvP();
    Context::Session.IsSpectator ? AICommandHelper::SendSpectatorSurrender()
                                 : AICommandHelper::SendSideSurrender();
}

}  // namespace zarn::view
