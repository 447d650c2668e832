/*
 * Downloads the body of a resource from its main address or, failing that, from its mirrors in
 * order. Failures come in two kinds: an IOException means that no HTTP answer came, an HVException
 * that the answer was a refusal or an error status. TryLoadFromURL turns the first kind into the
 * second after probing the address once more, so the loops above it need to catch only HVException
 * to move on.
 */
#include "client/app/resources/builtin/HVResourceUrlLoader.h"

#include <nlohmann/json.hpp>

#include "core/http/HttpClient.h"
#include "core/parameters/ParamNames.h"
#include "platform/http/Http.h"
#include "platform/scene/DataFields.h"

namespace zarn {
namespace {

// Applies to each request. An address that stays silent can use it twice, in Get and again in
// ProbeStatus, so 200 seconds may pass before the next mirror is tried.
constexpr Seconds kTimeout{100};
constexpr int kForbidden = 403, kFirstUnsuccessfulStatus = 300;

/// Whatever its status; throws IOException where there is none.
Task<HttpResponse> Answer(const std::string& url, CancellationToken token) {
    if (!HVHttpUtils::IsHttpOrHttps(url)) throw IOException("This is no web address");
    HttpResponse response = co_await Http::Current().Fetch(
        {.Url = url, .Timeout = kTimeout, .LargestAnswer = IHVHttpClient::kLargestAnswer}, token);
    // Only a failure to get an answer throws here; a 404 or 500 is returned like any other
    // response.
    if (response.Failure != HttpFailure::None) throw IOException(response.FailureText);
    co_return response;
}

void EnsureHVResourceSuccessStatusCode(const HttpResponse& response, const std::string& url) {
    // Tested first, because this status has its own exception with a message for the player; it is
    // not logged here.
    if (response.Status == kForbidden) throw HVResourceForbiddenException(url);
    // Statuses below 300 pass, so 204 succeeds with whatever body it has, while 304 throws.
    if (response.Status < kFirstUnsuccessfulStatus) return;
    const HVException failure(fmt::format("The answer is {} {}", response.Status, response.Reason));
    HVLogger::Exception(failure.Message(), {{CEParamNameS::Url, url}}, std::make_exception_ptr(failure));
    throw failure;
}

Task<std::string> TryLoadFromURL(const std::string& url, const HVResourceData& data,
                                 CancellationToken token) {
    // Kept for use after the handler, since co_await is not allowed inside one. An HVException
    // from Get is not caught and leaves without a probe.
    std::exception_ptr noAnswer;
    try {
        co_return co_await HVResourceUrlLoader::Get(url, token);
    } catch (const IOException&) {
        noAnswer = std::current_exception();
    }
    const std::string status = co_await HVResourceUrlLoader::ProbeStatus(url, token);
    throw HVException(
        "HVResourceUrlLoader.TryLoadFromURL:: error: ",
        {{CEParamNameS::Data, data.Name}, {CEParamNameS::Url, url}, {CEParamNameS::Status, status}},
        noAnswer);
}

Task<std::optional<std::string>> TryLoadFromMirrors(const HVResourceData& data, CancellationToken token) {
    // Having no mirrors gives none, whereas mirrors that all fail throw below; callers have to
    // handle both.
    if (data.Mirrors.empty()) co_return std::nullopt;
    for (const std::string& mirror : data.Mirrors) {
        const std::string url = HVResourceUrlLoader::TryModifyURLWithHash(mirror, data.AddTimestamp);
        try {
            co_return co_await TryLoadFromURL(url, data, token);
        } catch (const HVException&) {
            // Logged as expected, since a later mirror may still have the resource.
            HVLogger::Error("HVResourceUrlLoader::TryLoadFromMirrors loading from mirror failed",
                            {{CEParamNameS::Url, url}}, DebugOptions::IsExpected);
        }
    }
    throw HVException("HVResourceUrlLoader::TryLoadFromMirrors loading from all mirrors failed");
}

}  // namespace

void HVResourceData::DataParts(DataFields& data) {
    data("Path", Path);
    data("Name", Name);
    data("Url", Url);
    data("Mirrors", Mirrors);
    data("Entries", Entries);
    data("AddTimestamp", AddTimestamp);
    data("Unzip", Unzip);
    data("Extension", Extension);
    data("UpdateFrequencyMinutes", UpdateFrequencyMinutes);
}

Task<std::optional<std::string>> HVResourceUrlLoader::TryLoadWithMirrors(const HVResourceData& data,
                                                                         CancellationToken token) {
    const std::string url = TryModifyURLWithHash(data.Url, data.AddTimestamp);
    try {
        co_return co_await TryLoadFromURL(url, data, token);
    } catch (const HVException&) {
        HVLogger::Error("HVResourceUrlLoader::TryLoadWithMirrors loading original url failed",
                        {{CEParamNameS::Url, url}});
    }
    // Stands after the handler because co_await cannot be used in it; it is reached only when the
    // main address failed.
    co_return co_await TryLoadFromMirrors(data, token);
}

Task<std::string> HVResourceUrlLoader::Get(const std::string& url, CancellationToken token) {
    HttpResponse response = co_await Answer(url, token);
    EnsureHVResourceSuccessStatusCode(response, url);
    co_return std::move(response.Body);
}

Task<std::string> HVResourceUrlLoader::ProbeStatus(const std::string& url, CancellationToken token) {
    try {
        // This sends a new request, so the status may differ from what the first attempt met, and
        // any status is returned without throwing.
        co_return std::to_string((co_await Answer(url, token)).Status);
    } catch (const IOException&) {
        co_return "Bad connection";
    }
}

std::string HVResourceUrlLoader::TryModifyURLWithHash(const std::string& url, bool addTimestamp) {
    // The time is cut to seconds: 1700000000123 milliseconds give "?hash=1700000000".
    return addTimestamp ? url + fmt::format("?hash={0}", DateTime::UtcNow().ToUnixMilliseconds() / 1000)
                        : url;
}

}  // namespace zarn
