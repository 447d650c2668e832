/*
 * Fills the parameter list of an error report with what is known of the client and of the server
 * behind the current scene. ContextInfoCollector runs the default collector first and then the one
 * registered for the calling thread, and both write into the same list. The concrete collectors
 * ask a callback for their facts at each collection and keep no copy between reports.
 */
#include "core/reports/ContextInfo.h"

#include "core/parameters/ParamNames.h"
#include "platform/threads/CurrentThread.h"

namespace zarn {
namespace {

// Each thread has a slot of its own, null until SetThreadInfoCollector fills it. Returning a
// reference lets the setter replace the pointer in place.
std::shared_ptr<IContextInfoCollector>& ThreadInfoCollector() {
    thread_local std::shared_ptr<IContextInfoCollector> collector;
    return collector;
}

void AddAddress(ParamsPairList& info, const ServerContext& context) {
    info.Add(CEParamNameS::LoadingStatus, context.LoadingStatus);
    info.Add(CEParamNameS::ServerAddress, context.ServerAddress ? context.ServerAddress : "undefined");
}

void AddFeaturesAndBuild(ParamsPairList& info, const ServerContext& context) {
    info.Add(CEParamNameS::CommonFeatures, context.CommonFeatures);
    // Without build data both numbers are left out, so a zero in a report is a number that the
    // context really held.
    if (!context.Server) return;
    info.Add(CEParamNameI::ServerImageNumber, context.Server->ImageNumber);
    info.Add(CEParamNameI::ServerDeployNumber, context.Server->DeployNumber);
}

}  // namespace

// Reaches only the calling thread: a collector set on another thread adds nothing to the reports
// made here.
void SetThreadInfoCollector(std::shared_ptr<IContextInfoCollector> collector) {
    ThreadInfoCollector() = std::move(collector);
}

void ContextInfoCollector::Collect(ParamsPairList& contextInfo) {
    // The copy keeps the collector alive through the loop, even if its Collect replaces the
    // registration of this thread.
    const auto collector = ThreadInfoCollector();
    for (IContextInfoCollector* next : {m_defaultCollector.get(), collector.get()}) {
        // The try stands inside the loop, so the scene's collector still runs after the default
        // one has thrown.
        try {
            if (next) next->Collect(contextInfo);
        } catch (...) {  // the report about the error matters more than one about this failure
        }
    }
}

void ContextInfoCollectorDefault::Collect(ParamsPairList& info) {
    // One call serves all the lines below, so the values of a report belong to the same answer.
    const ClientFacts client = m_client();
    info.AddWithReplace(CEParamNameI::AccountId, client.AccountId);
    info.AddWithReplace(CEParamNameI::AccountIdLast, client.AccountIdLast);
    info.AddWithReplace(CEParamNameS::CurrentScene, client.CurrentScene);
    info.AddWithReplace(CEParamNameS::CurrentThread, CurrentThread::Name());
    info.AddWithReplace(CEParamNameS::CountryDevice, client.CountryDevice);
    info.AddWithReplace(CEParamNameS::ClientBundleVersion, client.ClientBundleVersion);
    info.AddWithReplace(CEParamNameI::ClientBuildNumber, client.ClientBuildNumber);
    info.AddWithReplace(CEParamNameS::CompatibilityVersion, client.CompatibilityVersion);
    info.AddWithReplace(CEParamNameS::OSVersion, client.OSVersion);
    info.AddWithReplace(CEParamNameS::DeviceToken, client.DeviceToken);
    info.AddWithReplace(CEParamNameS::DeviceModel, client.DeviceModel);
    info.AddWithReplace(CEParamNameS::Duid, client.Duid);
    info.AddWithReplace(CEParamNameS::GameSessionId, client.GameSessionId);
    info.AddWithReplace(CEParamNameS::Platform, client.Platform);
    info.AddWithReplace(CEParamNameS::ClientBuildType, client.ClientBuildType);
}

void LogonInfoLogCollector::Collect(ParamsPairList& info) {
    const Context context = m_scene();
    AddAddress(info, context);
    info.Add(CEParamNameS::LastReceivedMessageClass, context.LastReceivedMessageClass);
    info.Add(CEParamNameS::LastSendedMessageClass, context.LastSendedMessageClass);
    info.Add(CEParamNameS::MainSessionId, context.MainSessionId);
    AddFeaturesAndBuild(info, context);
}

void BattleLogoutInfoLogCollector::Collect(ParamsPairList& info) {
    const Context context = m_scene();
    AddAddress(info, context);
    info.Add(CEParamNameS::SessionId, context.SessionId);
    info.Add(CEParamNameS::BattleId, context.BattleId);
    AddFeaturesAndBuild(info, context);
}

}  // namespace zarn
