/*
 * Races a ping to the login addresses of all regions and sends the login request to the first
 * server that answers. Control runs from OnStart into StartCheckingAsync, which awaits
 * ChooseAndLogIn for the config check, the pings and the login in that order. The pings report
 * through two shared fields: PingLoginServers waits on m_successResult, and ErrorOf turns
 * m_mostImportantStatus into the error when nobody answered. ToCompleted and ToFailed both close
 * the state before they call back.
 */
#include "client/logon/servers/ChooseLoginService.h"

#include "client/app/HVSystemInfo.h"
#include "client/logon/ParamNames.h"
#include "client/logon/servers/ConnectionDiagnostics.h"
#include "client/logon/steps/AppUpdate.h"
#include "core/app/CurrentBundleVersion.h"
#include "core/http/WWWResourceLoader.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "core/text/ConvertUtils.h"
#include "core/time/TimeUtils.h"

namespace zarn::net {
namespace {

using enum ConnectorStateErrors;

constexpr int kBadRequest = 400, kForbidden = 403;

// Used only when no ping succeeded. InProgress is the starting value of m_mostImportantStatus, so
// finding it here means that no failure was recorded before the time ran out, hence
// TimeoutExpired. A recorded HttpError gives BadServerAnswer instead.
ConnectorStateErrors ErrorOf(HVHttpClientStatus status) {
    switch (status) {
        case HVHttpClientStatus::InProgress:
            return TimeoutExpired;
        case HVHttpClientStatus::HttpError:
            return BadServerAnswer;
        case HVHttpClientStatus::NameResolutionFailure:
            return DeniedByServerUnavailable;
        case HVHttpClientStatus::TrustFailure:
        case HVHttpClientStatus::SecureChannelFailure:
            return CertificateError;
        case HVHttpClientStatus::UnknownConnectionError:
            return InternetTroubles;
        case HVHttpClientStatus::DataProcessingError:
            return ViolatedNetworkProtocol;
        default:
            HVLogger::Error("Illegal status", {{CEParamNameS::Status, status}});
            return Failed;
    }
}

// Flattens the logins of all regions into one list for the log: two regions with logins A, B and C
// give "[A, B, C]", and no logins give "[]".
std::string LoginAddressesOf(const ServerConfig& config) {
    std::vector<std::string> addresses;
    for (const ServerRegion& region : config.Regions) {
        for (const ServerAddress& address : region.Logins) addresses.push_back(address.ToString());
    }
    return fmt::format("[{}]", fmt::join(addresses, ", "));
}

}  // namespace

// Nobody awaits the check, so its outcome is told only through ToCompleted or ToFailed.
void CSChooseBestLoginService::OnStart() {
    TaskUtils::HVForgetWithCancelling(StartCheckingAsync(EndToken()), shared_from_this());
}

// Coming back from the background ends the attempt with its own error, without the page
// diagnostics that StartCheckingAsync runs before it reports a failure.
void CSChooseBestLoginService::OnApplicationEvent(ApplicationEvent appEvent) {
    if (appEvent == ApplicationEvent::Resume) ToFailed(ApplicationEventResume);
}

Task<> CSChooseBestLoginService::StartCheckingAsync(CancellationToken token) {
    // Starts as Failed, so that an exception in ChooseAndLogIn, once logged, takes the ordinary
    // failure path below.
    LoginServiceResult result{{}, Failed};
    try {
        result = co_await ChooseAndLogIn(token);
    } catch (const std::exception&) {
        HVLogger::Exception("CSChooseBestLoginService.StartCheckingAsync", std::current_exception());
    }
    if (result.Error == Success) co_return ToCompleted(result);
    // Awaited before ToFailed: for errors that may come from the player's connection, the failure
    // callback waits until the diagnostics are over.
    co_await ReportFailedConnect(result.Error, *m_clientEventsService, token);
    ToFailed(result.Error);
}

Task<LoginServiceResult> CSChooseBestLoginService::ChooseAndLogIn(CancellationToken token) {
    HVLogger::InfoFmt("CSChooseBestLoginService.StartChecking::{}",
                      LoginAddressesOf(m_settings.ServerConfig));
    if (!ValidateConfig()) co_return LoginServiceResult{{}, Failed};
    co_await PingLoginServers(token);
    // This check also guards the dereference on the next step; m_successResult is empty whenever
    // all pings failed or time ran out.
    if (!m_successResult) co_return LoginServiceResult{{}, ErrorOf(m_mostImportantStatus)};
    const LoginServiceResult result = co_await LogIn(*m_successResult, token);
    // Stored whatever result.Error says, so the update links are kept even when the login itself
    // did not succeed.
    if (result.ParametersForUpdateClient) m_updateLinksRepository->SetLinks(result.ParametersForUpdateClient);
    co_return result;
}

// One incomplete region rejects the whole config, even if the others could be pinged. Event
// addresses are required too, although the pings use only Logins.
bool CSChooseBestLoginService::ValidateConfig() const {
    const std::vector<ServerRegion>& regions = m_settings.ServerConfig.Regions;
    // Needs its own test: with no regions the search below finds nothing incomplete and would pass
    // the config as valid.
    if (regions.empty()) {
        HVLogger::Error("CSChooseBestLoginService.ValidateConfig::ServerConfig is empty");
        return false;
    }
    const auto empty = std::ranges::find_if(
        regions, [](const ServerRegion& region) { return region.Logins.empty() || region.Events.empty(); });
    if (empty == regions.end()) return true;
    HVLogger::Error("CSChooseBestLoginService.ValidateConfig::ServerConfig.Region is empty",
                    {{CEParamNameS::Region, empty->Name}});
    return false;
}

// Starts one ping for each login address and returns at the first success, when all have ended, or
// at the timeout. It returns no value; the caller reads the outcome from m_successResult and
// m_mostImportantStatus.
Task<> CSChooseBestLoginService::PingLoginServers(CancellationToken token) {
    CancellationTokenSource pinging = CancellationTokenSource::LinkedTo({token});
    // Tied to the scope, so the pings still under way are cancelled however the wait ends. They
    // listen to the linked token, which leaves the caller's token usable for the login that
    // follows.
    const Subscription stopsTheRest([&pinging] { pinging.Cancel(); });
    std::vector<Task<>> pings;
    for (const ServerRegion& region : m_settings.ServerConfig.Regions) {
        for (const ServerAddress& address : region.Logins)
            pings.push_back(PingLoginServer(region, address, pinging.Token()));
    }

    const FrameLoop& loop = FrameLoop::Current();
    // One deadline for all pings together, on the game clock: at 12 s with a PingTimeout of 5000
    // ms the wait ends at 17 s.
    const Seconds end = loop.Now(FrameClock::Game) + m_settings.PingTimeout;
    const auto haveEnded = [&pings] { return std::ranges::all_of(pings, &Task<>::IsDone); };
    // A failed ping does not end the wait while others are open. With three servers, one failed
    // and two silent, haveEnded stays false and the wait runs on to the deadline.
    co_await WaitUntil([&] { return m_successResult || haveEnded() || loop.Now(FrameClock::Game) >= end; },
                       token);

    // Tested first, so an answer that arrives together with the deadline still counts as a
    // success.
    if (m_successResult) {
        HVLogger::Info("CSChooseBestLoginService::Selected login service by the best ping",
                       {{CEParamNameS::Url, HVHttpUtils::ConstructUrl(m_successResult->LoginAddress, "",
                                                                      m_settings.ServerConfig.IsSecure)},
                        {CEParamNameI::Ping, m_successResult->Ping}});
    } else if (haveEnded()) {
        HVLogger::Warning("CSChooseBestLoginService::Ping to login services failed",
                          {{CEParamNameS::Status, m_mostImportantStatus}});
    } else {
        HVLogger::Warning("CSChooseBestLoginService::Ping to login service timeout");
    }
}

// The coroutine keeps region and address as references, not copies, so they must outlive it;
// PingLoginServers passes elements of m_settings rather than locals.
Task<> CSChooseBestLoginService::PingLoginServer(const ServerRegion& region, const ServerAddress& address,
                                                 CancellationToken token) {
    const std::string url =
        HVHttpUtils::ConstructUrl(address, "public/prelogin", m_settings.ServerConfig.IsSecure);
    const std::unique_ptr<HVHttpClient> request = HVHttpClient::Get(url);
    HVLogger::Info("CSChooseBestLoginService.PingLoginServer::Ping to login service...",
                   {{CEParamNameS::Url, url}});
    const std::int64_t start = TimeUtils::GetMilliTicks();
    request->Send();
    try {
        co_await WaitUntil([&request] { return request->IsDone(); }, token);
    } catch (const OperationCanceledException&) {
        // A cancelled ping leaves both shared fields untouched, so a server that merely lost the
        // race is not counted as failed.
        co_return;
    }

    if (request->IsError()) {
        HVLogger::Warning("CSChooseBestLoginService.PingLoginServer::Ping to login service failed",
                          {{CEParamNameS::Url, url},
                           {CEParamNameS::Status, request->Status()},
                           {CEParamNameS::Error, request->ErrorMessage()},
                           {CEParamNameI::HttpCode, request->HttpCode()}});
        // Keeps the highest status of all failed pings, so the reported error does not depend on
        // the order in which they fail.
        m_mostImportantStatus = std::max(m_mostImportantStatus, request->Status());
    } else if (!m_successResult) {
        // Several requests may finish before PingLoginServers resumes; the test above keeps the
        // first and ignores the rest. The ping spans the whole request: started at tick 10000 and
        // seen done at 10085, it is 85 ms.
        m_successResult = {region, address, static_cast<int>(TimeUtils::GetMilliTicks() - start)};
        HVLogger::Info("CSChooseBestLoginService.PingLoginServer::Got ping to login service",
                       {{CEParamNameS::Url, url}, {CEParamNameI::Ping, m_successResult->Ping}});
    }
}

// Takes the chosen service by value, so the coroutine owns its copy across the await. The login
// parameters travel in the query; the post data sets only headers.
Task<LoginServiceResult> CSChooseBestLoginService::LogIn(PingLoginServersResult service,
                                                         CancellationToken token) {
    const std::string url = fmt::format(
        "{}?compatibilityVersion={}&dataset={}&clientBuildNumber={}&targetStage={}",
        HVHttpUtils::ConstructUrl(service.LoginAddress, "public/login", m_settings.ServerConfig.IsSecure),
        m_settings.CompatibilityVersion, m_settings.Dataset, CurrentBundleVersion::BUILD_NUMBER,
        m_settings.TargetStage);
    const HttpHeaders headers{
        {"authorization", "Basic " + ConvertUtils::ToBase64String(m_settings.AuthToken)},
        {"gameSessionId", HVSystemInfo::Current().GameSessionId}};
    WWWResourceLoader loader(url, WWWResourceType::NoHtmlText, HttpPostData{.Headers = headers});
    loader.DownloadingTimeout = static_cast<int>(m_settings.AuthTimeout.count());
    // These two codes are not treated as load errors, so the response processor can judge the
    // server's answer itself.
    loader.NotErrorHttpCodes = {kBadRequest, kForbidden};
    co_await loader.LoadAsync(token);
    co_return LoginServiceResponseProcessor::ProcessResponse(
        {url, loader.Result(), loader.Error(), loader.ResultText()}, service);
}

// Closes first, so the callback finds this state already ended and may move on to the next one.
void CSChooseBestLoginService::ToCompleted(const LoginServiceResult& result) {
    HVLogger::InfoFmt("CSChooseBestLoginService.ToCompleted::authResult={}", result);
    Close();
    HVSafeInvoke(m_onChooseLoginServiceSuccess, result);
}

// Reached from the check and from a resume of the application; LogFailure comes before Close, the
// callback last.
void CSChooseBestLoginService::ToFailed(ConnectorStateErrors error) {
    LogFailure(error);
    Close();
    HVSafeInvoke(m_onChooseLoginServiceFailed, error);
}

}  // namespace zarn::net
