/*
 * Loads a remote catalog by trying content links one after another, and leads requests for the
 * files it names to the link in use. Each try first sets the shared link, then builds the
 * catalog's address from link, engine version, platform folder and category, and waits for the
 * load. The request hook reads that same link whenever an address goes out, so Initialize has to
 * run before files below the placeholder can be found. A failed load becomes an entry in the
 * attempts, and the next link follows.
 */
#include "client/app/assetcatalog/RemoteCatalogs.h"

#include "core/app/ApplicationUtils.h"
#include "core/http/HttpClient.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/assets/Assets.h"
#include "platform/device/Application.h"
#include "platform/tasks/FrameTime.h"

namespace zarn {
namespace {

using Attempts = AssetCatalogRemoteCatalogLoader::Attempts;

constexpr std::string_view kOneLink =
    "AdditionalRemoteCatalogIterativeLoader::TryLoadCatalogFromCdnLinkAsync::";

std::string WithSlash(std::string_view link) {
    return fmt::format("{}{}", link, link.ends_with('/') ? "" : "/");
}

// Addresses that do not begin with "http" pass untouched and unlogged. Of the others, those that
// end in one of the three suffixes can be rewritten: with the link L, the placeholder followed by
// "a.bundle" becomes "L/a.bundle".
void AssetCatalogWebRequestOverride(std::string& url, const std::string& currentLink) {
    constexpr std::string_view kPlaceholder = AssetCatalogCdnLinkOverrider::LINK_PLACEHOLDER;
    if (!url.starts_with("http")) return;
    const bool isContent = url.ends_with(".json") || url.ends_with(".hash") || url.ends_with(".bundle");
    // The address of a catalog is made of the link already, and that may itself be on this machine.
    const bool isLed = currentLink != kPlaceholder && url.starts_with(WithSlash(currentLink));
    // Were the link the placeholder plus "cdn", a catalog address below it would match the
    // placeholder too, and without the isLed check "cdn/x.json" would become "cdn/cdn/x.json".
    if (isContent && !isLed && url.starts_with(kPlaceholder))
        url.replace(0, kPlaceholder.size(), WithSlash(currentLink));
    HVLogger::Info("AssetCatalogCdnLinkOverrider::AssetCatalogWebRequestOverride::requests for url " + url);
}

/// Empties the attempts, and says whether there is anything to try.
bool Begin(Attempts& attempts, const RemoteCatalogRequest& request) {
    attempts.clear();
    if (!request.Links.empty()) return true;
    // An empty list of links still leaves one failed entry, so the caller finds a reason in the
    // attempts; it carries no exception.
    attempts.push_back({.Stage = request.Stage,
                        .Version = request.Version,
                        .ErrorMessage =
                            "AssetCatalogRemoteCatalogLoader::TryLoadRemoteCatalogIterativeAsync::Skip "
                            "catalog loading because no cdn links found"});
    return false;
}

Task<> LoadCatalog(const std::string& address, std::optional<Seconds> timeout, CancellationToken token) {
    if (!HVHttpUtils::IsHttpOrHttps(address) || !AssetLocation::IsWebAddress(address)) {
        throw ArgumentException("A content link is no web address");
    }
    // Cancelled by the caller's token or by the timeout, whichever comes first; without a timeout
    // only the caller's token counts.
    CancellationTokenSource patience = CancellationTokenSource::LinkedTo({token});
    if (timeout) patience.CancelAfter(*timeout, FrameClock::Game);
    AnyAssetHandle handle = Assets::Current().LoadCatalog(address);
    // Declared after the handle and so destroyed before it, which keeps the captured reference
    // valid on each way out, exceptions included.
    const Subscription release([&handle] { handle.Release(); });
    try {
        co_await handle.Wait(patience.Token());
    } catch (const OperationCanceledException&) {
        // Both causes arrive as the same exception. It stays a cancellation if the caller's token
        // is cancelled, even when the time has run out as well; only the timeout alone becomes a
        // TimeoutException.
        if (token.IsCancellationRequested() || !patience.IsCancellationRequested()) throw;
        throw TimeoutException("The catalog did not come in time");
    }
}

}  // namespace

std::string AssetCatalogUtils::GetCatalogAssetKey(std::string_view stage, std::string_view version) {
    return fmt::format("catalog_{}_{}.json", stage, version);
}

std::string AssetCatalogUtils::GetPlatformSpecificFolder() {
    using enum HVRuntimePlatforms;
    static constexpr std::pair<HVRuntimePlatforms, const char*> kFolders[] = {
        {Android, "Android"},
        {IOS, "iOS"},
        {Windows, "StandaloneWindows64"},
        {OSX, "StandaloneOSX"},
        {Linux, "StandaloneLinux64"}};
    // The platforms are tested as flags, so the first match in table order wins.
    for (const auto& [platform, folder] : kFolders) {
        if (HasFlag(ApplicationUtils::RuntimePlatforms(), platform)) return folder;
    }
    throw NotSupportedException(
        fmt::format("{0}::{1}::Unknown platform: {2}", "AssetCatalogCatalogPlatformSpecificFolderFactory",
                    "GetPlatformSpecificFolder", ApplicationUtils::RuntimePlatforms()));
}

// For Android, category "Maps", stage "PROD" and version "1", the path ends in
// "Android/Maps/catalog_PROD_1.json".
std::string AssetCatalogUtils::GetPathToCatalog(std::string_view link, const RemoteCatalogRequest& request) {
    return fmt::format("{}{}/{}/{}/{}", WithSlash(link), Application::Current().Device.EngineVersion,
                       HVSafeInvoke([] { return GetPlatformSpecificFolder(); }, "StandaloneWindows"),
                       request.Category, GetCatalogAssetKey(request.Stage, request.Version));
}

void AssetCatalogCdnLinkOverrider::Initialize() {
    SetLink(std::string(LINK_PLACEHOLDER));
    // The hook shares the string itself, so it sees each later SetLink and stays valid if this
    // object goes first. SetLink must therefore assign into that string and not put another in its
    // place.
    Assets::Current().SetRequestHook(
        [link = m_currentLink](HttpRequest& request) { AssetCatalogWebRequestOverride(request.Url, *link); });
}

Task<bool> AssetCatalogRemoteCatalogLoader::TryLoadRemoteCatalogAsync(Attempts& attempts,
                                                                      RemoteCatalogRequest request,
                                                                      CancellationToken token) {
    if (!Begin(attempts, request)) co_return false;
    co_return co_await TryAllLinks(attempts, request, token);
}

Task<bool> AssetCatalogRemoteCatalogLoader::TryLoadRemoteCatalogIterativeAsync(Attempts& attempts,
                                                                               RemoteCatalogRequest request,
                                                                               CancellationToken token) {
    if (!Begin(attempts, request)) co_return false;
    // The pauses before the five passes are 0, 60, 120, 180 and 240 seconds, ten minutes in all.
    // The attempts are not emptied in between: three links that keep failing leave 15 entries.
    for (int pass = 0; pass < MAX_ATTEMPTS_COUNT; ++pass) {
        // Outside the try block, so an exception from the pause ends the whole method instead of
        // starting the next pass.
        co_await Delay(pass * TIME_BETWEEN_ATTEMPTS, token);
        try {
            if (co_await TryAllLinks(attempts, request, token)) co_return true;
        } catch (const std::exception&) {
            HVLogger::Exception(
                "AssetCatalogRemoteCatalogLoader::TryLoadRemoteCatalogIterativeInternalAsync "
                "Exception during load catalog",
                std::current_exception());
        }
    }
    co_return false;
}

Task<bool> AssetCatalogRemoteCatalogLoader::TryAllLinks(Attempts& attempts,
                                                        const RemoteCatalogRequest& request,
                                                        CancellationToken token) {
    HVLogger::Info(
        "AdditionalRemoteCatalogIterativeLoader::TryLoadRemoteCatalogAsync::Start checking "
        "asset-catalog catalog updates");
    for (const std::string& link : request.Links) {
        const RemoteCatalogLoadingInfo attempt =
            co_await TryLoadCatalogFromCdnLinkAsync(link, request, token);
        // If the first of three links fails and the second succeeds, the list holds the second,
        // then the first; the third is not tried.
        attempts.insert(attempt.Success ? attempts.begin() : attempts.end(), attempt);
        if (attempt.Success) co_return true;
    }
    co_return false;
}

Task<RemoteCatalogLoadingInfo> AssetCatalogRemoteCatalogLoader::TryLoadCatalogFromCdnLinkAsync(
    const std::string& link, const RemoteCatalogRequest& request, CancellationToken token) {
    // Set before the load, because the hook reads it for requests made meanwhile. It is not reset
    // afterwards: after a success, files of the catalog come from this link. As the link is
    // shared, links are tried in turn and not side by side.
    m_linkOverrider->SetLink(link);
    RemoteCatalogLoadingInfo attempt{
        .AssetKey = AssetCatalogUtils::GetCatalogAssetKey(request.Stage, request.Version),
        .CdnLink = link,
        .CatalogPath = AssetCatalogUtils::GetPathToCatalog(link, request),
        .Stage = request.Stage,
        .Version = request.Version};
    const ParamsPairList parameters{
        {"link", attempt.CatalogPath}, {"cdnLink", link}, {"assetCatalogStage", request.Stage}};
    HVLogger::Info(fmt::format("{}Trying to load asset-catalog catalog at CDN", kOneLink), parameters);
    const Seconds start = GameTime();
    // Only the load is covered here. An exception from building the path above leaves the method:
    // the iterative variant logs it and goes on to its next pass, the single one passes it to the
    // caller.
    try {
        co_await LoadCatalog(attempt.CatalogPath, request.Timeout, token);
        HVLogger::Info(fmt::format("{}Catalog loaded successfully", kOneLink), parameters);
        attempt.Success = true;
    } catch (const std::exception&) {
        attempt.ErrorMessage = fmt::format(
            "{}Check asset-catalog for update failed, trying to check updates at another CDN", kOneLink);
        attempt.OperationException = std::current_exception();
    }
    // Measured for failures too, so a link that timed out shows about the length of its timeout.
    attempt.DownloadTime = (GameTime() - start).count();
    co_return attempt;
}

}  // namespace zarn
