#include "client/GameStarter.h"

#include "client/GLErrorResolver.h"
#include "client/app/shell/ClientMainContext.h"
#include "client/app/shell/ReportDomains.h"
#include "client/logon/steps/StatisticsCollection.h"
#include "core/app/ApplicationUtils.h"
#include "core/app/NativeUtils.h"
#include "core/logging/DebugUtils.h"
#include "platform/device/Application.h"
#include "platform/math/Random.h"
#include "platform/threads/CurrentThread.h"

namespace zarn {

void GameStarter::PrepareProcess() {
    EngineDebugHelpers::SetDomains(ReportDomains());
    ApplicationUtils::ClassInitiate();
    ApplicationUtils::InstallerName = Application::Current().Device.InstallerName;
    DebugUtils::SetMainThread(std::this_thread::get_id());
    if (CurrentThread::Name() == "NotSpecified") CurrentThread::SetName(EnumText(ThreadNames::Main));
}

void GameStarter::Initialize() {
    Random::SetSeed(static_cast<unsigned>(NativeTimeUtils::GetNativeMillisecTime()));
    Application::Current().KeepsScreenAwake = true;
    SceneObject::Create("GLErrorResolver").AddComponent<GLErrorResolver>();
    m_statisticsCollection->LogClientInfo();
}

void GameStarter::Dispose() { ClientMainContext::Clear(); }

}  // namespace zarn
