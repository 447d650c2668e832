/*
 * Implements the steps that look for the list of servers, one source per state. A step that finds
 * a list puts it into the repository and fires LoadServersConfigSuccess; one that finds nothing
 * fires the trigger of the next source, or LoadServersConfigFailed with a reason. The order is the
 * choice for this run, the stored choice, the list in memory, then the remote hosts or the
 * built-in file. The two final states report through the shared Complete callback. A step fires
 * once its work is done, so the list must be stored before the trigger.
 */
#include "client/logon/servers/ServersConfigSteps.h"

#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/ClientConfigurationStatic.h"
#include "client/connector/services/GsXmlLoader.h"
#include "client/connector/services/InternetCheck.h"
#include "client/logon/ParamNames.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/SafeInvoke.h"
#include "core/text/StringUtils.h"
#include "core/time/DateText.h"
#include "core/time/TimeUtils.h"

namespace zarn::net {
namespace {

using enum LoadServersConfigTriggers;
using Result = LoadServersConfigResult;

constexpr std::chrono::milliseconds kHeadTimeout(
    ClientConfigurationStatic::DOWNLOADING_SMALL_RESOURCE_TIMEOUT);
// LogHostFailure looks for this text and the next one in the message of a failure, so the text
// thrown and the text sought have to stay the same.
constexpr std::string_view TIMEOUT_EXCEPTION_MESSAGE = "HeadRequest was failed by timeout";
constexpr std::string_view CONNECTION_RESET_BY_PEER_EXCEPTION_MESSAGE =
    "Unable to read data from the transport connection: Connection reset by peer.";

/// What tells one edition of the list from another; the list itself is left empty.
ServerConfigWithMetaData EditionOf(const HVHttpClient& head, const std::string& url) {
    ServerConfigWithMetaData edition{.ETag = head.GetHeaderValueByKey("Etag"),
                                     .LastModifiedData = head.GetHeaderValueByKey("Last-Modified")};
    ParamsPairList parameters{{CEParamNameS::Url, url},
                              {CEParamNameS::LastModifiedData, edition.LastModifiedData},
                              {CEParamNameS::ETag, edition.ETag}};
    // One of the two headers is enough; the missing one stays empty and is compared as such in
    // LoadFrom.
    if (!edition.ETag.IsEmpty() || !edition.LastModifiedData.IsEmpty()) {
        HVLogger::Info(
            "LoadRemoteServersConfigState.CheckLastModifiedAndETagOnEmpty::found etag and lastModified in "
            "response headers",
            parameters);
        return edition;
    }
    parameters.insert(parameters.begin(), {CEParamNameS::ResponseHeaders,
                                           HVHttpUtils::ResponseHeadersToString(head.GetResponseHeaders())});
    HVLogger::Error(
        "LoadRemoteServersConfigState.CheckLastModifiedAndETagOnEmpty::responseHeaders does not provide eTag "
        "and "
        "lastModified. Current time will be used for lastModified",
        parameters);
    // The current time stands in for the edition, so LoadFrom takes the saved list only if it was
    // stored with that very text; otherwise it downloads.
    edition.LastModifiedData = DateText(TimeUtils::GetDateTime());
    return edition;
}

// Waits for the head request, but no longer than kHeadTimeout on the game clock. A timeout throws
// a plain HVException and a failed request an HVRequestMetaDataException; ExecuteAsync of the
// remote state checks the internet connection only for the latter.
Task<ServerConfigWithMetaData> AskForEdition(std::string url, CancellationToken token) {
    const std::unique_ptr<HVHttpClient> head = HVHttpClient::Head(url);
    head->Send();
    const FrameLoop& loop = FrameLoop::Current();
    const Seconds end = loop.Now(FrameClock::Game) + kHeadTimeout;
    co_await WaitUntil([&] { return head->IsDone() || loop.Now(FrameClock::Game) >= end; }, token);
    // Asked again because the wait also ends at the deadline. A request that is done by then still
    // counts, even if the time is up.
    if (!head->IsDone()) {
        throw HVException(std::string(TIMEOUT_EXCEPTION_MESSAGE),
                          {{CEParamNameI::TimeoutMs, kHeadTimeout.count()},
                           {CEParamNameS::Status, head->Status()},
                           {CEParamNameS::Url, url}});
    }
    if (head->IsError()) {
        throw HVRequestMetaDataException("Head request is not successful",
                                         {{CEParamNameS::Status, head->Status()},
                                          {CEParamNameS::Error, head->ErrorMessage()},
                                          {CEParamNameI::HttpCode, head->HttpCode()},
                                          {CEParamNameB::IsExpected, true},
                                          {CEParamNameS::Url, url}});
    }
    co_return EditionOf(*head, url);
}

void LogHostFailure(const Thrown& failure, const std::string& url, bool isExpected) {
    const std::string message(failure.Message());
    // The text can only raise the flag: a timeout passed in with false is logged as expected,
    // while a true from the caller stays true.
    isExpected |= message.contains(TIMEOUT_EXCEPTION_MESSAGE) ||
                  message.contains(CONNECTION_RESET_BY_PEER_EXCEPTION_MESSAGE);
    HVLogger::Exception(message, {{CEParamNameS::Url, url}, {CEParamNameB::IsExpected, isExpected}}, failure);
}

}  // namespace

// The reason travels as the trigger's argument to LoadServersConfigFailedState, which casts it
// back to exactly this type; another type would make std::any_cast throw.
void ServersConfigStep::Fail(Result reason) {
    StateMachine.Fire(static_cast<int>(LoadServersConfigFailed), reason);
}

// The repository comes first, since Fire may enter the success state, and so call Complete, before
// it returns.
void ServersConfigStep::Succeed(ServerConfig config) {
    m_search.Repository->SetData(std::move(config));
    Fire(LoadServersConfigSuccess);
}

Task<Result> ServersConfigStep::TryLoad(std::string url, ParamsPairList details, CancellationToken token) {
    try {
        m_search.Repository->SetData(
            co_await GsXmlLoader::LoadServerConfigAsync(url, m_search.Events, token));
        co_return Result::Success;
    } catch (const std::exception& failure) {
        HVLogger::Exception(fmt::format("{}::Exception while loading servers config", ShortTypeName()),
                            details, std::current_exception());
        // A loader result exception means that the document could not be fetched. For other
        // failures the address decides: an HTTP or HTTPS one gives RemoteConfigBroken, a built-in
        // file name BuildInConfigBroken.
        if (dynamic_cast<const ResourceLoaderResultException*>(&failure)) co_return Result::ConnectionError;
        co_return GsXmlLoader::IsHttpOrHttps(url) ? Result::RemoteConfigBroken : Result::BuildInConfigBroken;
    }
}

// Only a missing choice passes the search on to the next source. Once a choice exists it is final:
// if its list cannot be loaded, the search fails rather than quietly using other servers.
Task<> ServersConfigStep::FollowChoice(std::optional<MagicWindowServerDescription> choice,
                                       LoadServersConfigTriggers otherwise, CancellationToken token) {
    if (!choice) co_return Fire(otherwise);
    const std::string url = choice->Url.Str();
    // A blank address, such as two spaces, means that the choice brings its list along. Without
    // that list there is nothing to load, and the reason is MagicalWindowWrongUrl.
    if (StringUtils::Trim(url).empty())
        co_return choice->ServerConfig ? Succeed(*choice->ServerConfig) : Fail(Result::MagicalWindowWrongUrl);
    const ParamsPairList details{{CEParamNameS::KeyName, choice->Name}, {CEParamNameS::Url, url}};
    const Result result = co_await TryLoad(url, details, token);
    co_return result == Result::Success ? Fire(LoadServersConfigSuccess) : Fail(result);
}

Task<bool> ServersConfigStep::IsInternetAvailable(CancellationToken token) {
    // The check is given no token of its own, so the wrapper ties the wait for it to the machine's
    // token.
    return WithCancellation(InternetAvailabilityChecker::CheckInternetAvailabilityAsync(
                                {.Blank = ClientConfigurationStatic::ConnectivityCheckHost}),
                            std::move(token));
}

Task<> LoadMagicalWindowOnceServersConfigState::ExecuteAsync(CancellationToken token) {
    return FollowChoice(ClientServerAddressConfiguration::MagicWindowServerDescription,
                        LoadMagicalWindowPermanentServersConfig, token);
}

Task<> LoadMagicalWindowPermanentServersConfigState::ExecuteAsync(CancellationToken token) {
    return FollowChoice(ServerConfigHelper::LoadMagicWindowServerDescription(), LoadInMemoryServersConfig,
                        token);
}

Task<> LoadInMemoryServersConfigState::ExecuteAsync(CancellationToken) {
    const ClientConfiguration& configuration = ClientConfiguration::Instance();
    // Who waits for it has forgotten it since the last logon.
    if (configuration.ServerConfig) co_return Succeed(*configuration.ServerConfig);
    // Without the remote setting the content hosts are skipped, and with them the list of the last
    // successful logon, which only the remote step reads.
    Fire(configuration.IsUseRemoteConfig ? LoadRemoteServersConfig : LoadBuildInServersConfig);
}

Task<> LoadRemoteServersConfigState::ExecuteAsync(CancellationToken token) {
    // Loops over a copy, so that a change to the static list during one of the waits cannot
    // invalidate the iteration.
    for (const std::string& url : std::vector(ClientConfigurationStatic::GameServerRemoteUrls)) {
        // C++ forbids co_await inside a handler, so a failed head is kept here and dealt with
        // after the try block, where the internet check can be awaited.
        std::exception_ptr headFailure;
        try {
            co_return Succeed(co_await LoadFrom(url, token));
        } catch (const HVRequestMetaDataException&) {
            // This handler must stay before the general one, which would also catch this derived
            // type and so skip the internet check.
            headFailure = std::current_exception();
        } catch (const std::exception&) {
            LogHostFailure(std::current_exception(), url, /*isExpected=*/false);
        }
        if (!headFailure) continue;
        // Without internet the other hosts are not tried, nor is the last successful list: the
        // search ends here. With internet the fault lies with this host, so it is logged and the
        // next one asked.
        if (!co_await IsInternetAvailable(token)) co_return Fail(Result::InternetNotAvailable);
        LogHostFailure(headFailure, url, /*isExpected=*/true);
    }
    const std::optional<ServerConfig> lastSuccess = ServerConfigHelper::LoadLastSuccessServerConfig();
    co_return lastSuccess ? Succeed(*lastSuccess) : Fire(LoadBuildInServersConfig);
}

Task<ServerConfig> LoadRemoteServersConfigState::LoadFrom(std::string url, CancellationToken token) {
    ServerConfigWithMetaData current = co_await AskForEdition(url, token);
    const std::optional<ServerConfigWithMetaData> saved = ServerConfigHelper::LoadLastLoadedServerConfigs();
    // Both values must match. The same ETag with another Last-Modified leads to a new download.
    if (saved && saved->ETag.Str() == current.ETag.Str() &&
        saved->LastModifiedData.Str() == current.LastModifiedData.Str()) {
        HVLogger::Info(
            "LoadRemoteServersConfigState.NeedUsedSavedConfig::Used saved server config because metadata "
            "matched",
            {{CEParamNameS::LastModifiedData, current.LastModifiedData},
             {CEParamNameS::ETag, current.ETag},
             {CEParamNameS::Url, url}});
        co_return saved->ServerConfig;
    }
    current.ServerConfig = co_await GsXmlLoader::LoadServerConfigAsync(url, m_search.Events, token);
    // Reached only when the download succeeded, so a failure leaves the earlier saved list in
    // place. The edition from the head request is stored with the list, for the next comparison.
    ServerConfigHelper::StoreLastLoadedServerConfigs(current);
    co_return current.ServerConfig;
}

Task<> LoadBuildInServersConfigState::ExecuteAsync(CancellationToken token) {
    const std::string name = ClientConfiguration::Instance().ServersConfigBuiltInFileName.Str();
    const ParamsPairList details{{CEParamNameS::Filename, name}};
    // Whatever reason TryLoad gives is replaced. A ConnectionError would make the failed state
    // check the internet, which has no bearing on a built-in file.
    co_return co_await TryLoad(name, details, token) == Result::Success ? Fire(LoadServersConfigSuccess)
                                                                        : Fail(Result::BuildInConfigBroken);
}

LoadServersConfigFailedState::LoadServersConfigFailedState(StateMachineBase& stateMachine,
                                                           const ServersConfigSearch& search)
    : ServersConfigStep(stateMachine, search, /*skipConfiguration=*/true) {
    // Has to be added before RegisterActions, because entry actions run in order and that one
    // starts the body. The other way round, the body could read m_failReason while it is still
    // NotLoadedYet.
    StateMachine.Configure(*this).OnEntryFrom(
        static_cast<int>(LoadServersConfigFailed),
        [this](const std::any& reason) { m_failReason = std::any_cast<Result>(reason); });
    RegisterActions();
}

Task<> LoadServersConfigFailedState::ExecuteAsync(CancellationToken token) {
    // Narrows a general connection error down to missing internet where the check confirms it;
    // other reasons are passed on unchanged and without a check.
    if (m_failReason == Result::ConnectionError && !co_await IsInternetAvailable(token))
        m_failReason = Result::InternetNotAvailable;
    HVSafeInvoke(m_search.Complete, m_failReason);
}

Task<> LoadServersConfigSuccessState::ExecuteAsync(CancellationToken) {
    // The list is dereferenced without a test, so it must be set by the time this state is
    // entered. The steps call SetData before they fire the success trigger.
    HVLogger::DebugFmt("{}::Loaded config {}", ShortTypeName(),
                       *ClientConfiguration::Instance().ServerConfig);
    HVSafeInvoke(m_search.Complete, Result::Success);
    co_return;
}

}  // namespace zarn::net
