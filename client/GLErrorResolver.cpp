#include "client/GLErrorResolver.h"

#include "client/app/shell/SceneUtils.h"
#include "client/connector/Connector.h"
#include "core/parameters/ParamNames.h"
#include "platform/diagnostics/Console.h"
#include "platform/render/Graphics.h"

namespace zarn {
namespace {

constexpr Seconds kPause(1);
constexpr int kMostRelogons = 3;

void Relogon(int count) {
    HVLogger::Warning("GLErrorResolver::Relogon");
    if (const auto connector = net::ActiveConnector()->Value()) {
        connector->NetworkDisconnect(net::NetworkDisconnectMode::WithExpectation);
    }
    if (count > 1) HVLogger::Error("GLErrorResolver::Multiple relogon", {{CEParamNameI::Count, count}});
    SceneUtils::LoadScene(ZarnScene::Logon);
}

}  // namespace

void GLErrorResolver::OnSingletonAwake() {
    m_listening =
        Console::Reported().Subscribe([isDetected = m_isDetectedError](LogType, std::string_view message) {
            if (message == Graphics::kUnexplainedLinkFailure) *isDetected = true;
        });
    StartRoutine(Listen());
}

Routine GLErrorResolver::Listen() {
    for (int count = 1; count <= kMostRelogons; ++count) {
        do {
            co_yield RoutineWait::For(kPause);
        } while (!*m_isDetectedError);
        Relogon(count);
        co_yield RoutineWait::For(kPause);  // the old scene may still fail meanwhile
        *m_isDetectedError = false;
    }
}

}  // namespace zarn
