#include "client/battle/dialogs/DialogTiming.h"

#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/logic/LogicCommandContext.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/logic/LogicManager.h"
#include "core/time/TimeUtils.h"

namespace zarn::view {

using Context = ClientBattleContext;

bool IsTooLateToTell(const char* message, ParamsPairList parameters) {
    if (Context::IsBattleForciblyFinished) return true;
    if (!Context::IsBattleFinished) return false;
    parameters.Add(CEParamNameI::CurrentTick, Context::CurrentTick());
    HVLogger::Error(message, parameters);
    return true;
}

bool IsCatchingUp() {
    return Context::LogicCommandContext->Graphics().IsFastExecution || Context::IsResumptionInProgress();
}

ScriptPause::ScriptPause() : m_holdsLogic(!Context::LogicCommandContext->Graphics().IsFastExecution) {
    Context::IsNeedSendBattleResume = false;
    if (m_holdsLogic) {
        Context::LogicExecutor->PauseLogic();
        Context::IsLogicPausedForGraphic = true;
    }
    Context::LogicManager->PauseGraphicsLocker().Lock(this);
}

ScriptPause::~ScriptPause() {
    if (Context::LogicManager) Context::LogicManager->PauseGraphicsLocker().Unlock(this);
    if (m_holdsLogic) LetBattleGoOn();
}

void LetBattleGoOn() {
    Context::IsNeedSendBattleResume = true;
    Context::IsLogicPausedForGraphic = false;
    Context::LastActivityTime = TimeUtils::GetMilliTicks();
}

}  // namespace zarn::view
