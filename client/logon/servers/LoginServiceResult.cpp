/*
 * Turns the login service's HTTP answer into a LoginServiceResult. ProcessResponse hands the body
 * to Parse, which insists on a JSON object, and Read then fills either the session or an error
 * from it. Parsing failures travel as exceptions to ProcessResponse, where they become an error
 * result built from the pinged service alone, so a half-read answer is dropped. The log details
 * carry a masked copy of the body.
 */
#include "client/logon/servers/LoginServiceResult.h"

#include "client/connector/ErrorConverters.h"
#include "client/connector/ParamNames.h"
#include "client/net/ParamNames.h"
#include "core/http/WWWResourceLoader.h"
#include "core/json/Json.h"
#include "core/parameters/ParamNames.h"
#include "core/text/ConvertUtils.h"

namespace zarn::net {
namespace {

using enum ConnectorStateErrors;

constexpr std::string_view kGotResponse =
    "CSChooseBestLoginService.ProcessResponse::Got response from login service";

// Does not return Success, so a refusal cannot be taken for a session. Statuses without a case of
// their own, such as 1 or 9, are logged as illegal and become Failed, as UNKNOWN (100) does
// without that log entry.
ConnectorStateErrors ErrorOf(LoginError error) {
    switch (error) {
        case LoginError::HAS_NO_REGISTERED_PLAYER_SERVICES:
            return DeniedByHasNoRegisteredPs;
        case LoginError::HAS_NO_FREE_PLAYER_SERVICE_FOR_VERSION_AND_DATASET:
            return DeniedByHasNoPsForVersionAndDataset;
        case LoginError::LOGIN_SERVICE_CANT_ALLOW_PLAYER_SERVICE_SESSION:
            return DeniedByLsCantAllowPsSession;
        case LoginError::INCORRECT_DATASET:
            return DeniedByIncorrectDataSet;
        case LoginError::CLIENT_VERSION_TOO_OLD:
            return DeniedByClientVersionTooOld;
        case LoginError::CLIENT_BUILD_BANNED:
            return DeniedByClientBuildBanned;
        case LoginError::PREVENTION:
            return DeniedByServerIsOnPrevention;
        case LoginError::UNKNOWN:
            return Failed;
        default:
            HVLogger::Error("Illegal loginError", {{CEParamNameS::Status, error}});
            return Failed;
    }
}

/// These throw for a member of another kind.
Text TextOf(const JSON& value) { return value.is_null() ? Text() : Text(value.get<std::string>()); }
Text TextOf(const JSON& object, const char* name) {
    return object.contains(name) ? TextOf(object[name]) : Text();
}

JSON Parse(const std::string& body, const ParamsPairList& details) {
    if (body.empty()) throw HVException("Response string from login server result is empty", details);
    // Not with the parser's own failure, whose text quotes the body.
    JSON answer = JSON::parse(body, nullptr, /*allow_exceptions=*/false);
    // With exceptions off, text that is not JSON gives a discarded value, which is no object
    // either. Broken text, an array and a bare null therefore all end here.
    if (!answer.is_object()) throw HVException("Response parse result is null", details);
    return answer;
}

void ReadSession(const JSON& answer, LoginServiceResult& result) {
    const int port = answer.value("socketPort", 0);
    // A port such as -1 or 65536 is refused before it goes into the two addresses, which share it.
    if (!std::in_range<std::uint16_t>(port)) throw FormatException("The port is out of range");
    result.PrivateServerAddress = {TextOf(answer, "wanHost"), port};
    result.PrivateIpv6ServerAddress = {TextOf(answer, "wanHost6"), port};
    result.SessionId = TextOf(answer, "sessionId").Str();
    const std::string key = ConvertUtils::FromBase64String(TextOf(answer, "sessionKey").Str());
    // A missing or null sessionKey reads as empty text and is refused here, so a result with
    // Success has a key.
    if (key.empty()) throw FormatException("The answer has no key");
    result.SessionKey.assign(key.begin(), key.end());
}

LoginServiceResult Read(const JSON& answer, const PingLoginServersResult& service, ParamsPairList details) {
    LoginServiceResult result{service};
    // The links are read before the status is looked at, so a refusal carries them too. A missing
    // or null member leaves the optional unset, while an empty object gives an empty map.
    if (const auto links = answer.find("parametersForUpdateClient");
        links != answer.end() && !links->is_null()) {
        result.ParametersForUpdateClient.emplace();
        for (const auto& link : links->items())
            (*result.ParametersForUpdateClient)[link.key()] = TextOf(link.value());
    }
    // A missing errorStatus counts as 0, and the answer must then hold a valid session.
    const int errorStatus = answer.value("errorStatus", 0);
    if (errorStatus == 0) {
        ReadSession(answer, result);
    } else {
        result.Error = ErrorOf(static_cast<LoginError>(errorStatus));
    }

    constexpr std::string_view kGotError =
        "CSChooseBestLoginService.ProcessResponse::Got error from login service";
    details.Add(CEParamNameS::Result, result.Error);
    details.Add(CEParamNameS::Status, errorStatus);
    // A client that is too old or banned gets only a warning; the other refusals are logged as
    // errors.
    if (result.Error == Success) {
        HVLogger::Info(kGotResponse, details);
    } else if (result.Error == DeniedByClientVersionTooOld || result.Error == DeniedByClientBuildBanned) {
        HVLogger::Warning(kGotError, details);
    } else {
        HVLogger::Error(kGotError, details);
    }
    return result;
}

}  // namespace

std::string LoginServiceResult::ToString() const {
    // Of the key only its length is shown: 16 bytes print as "16", no key as "null".
    return fmt::format(
        "LoginServiceResult::{{Region: {}, LoginAddress: {}, PrivateServerAddress: {}, "
        "PrivateIpv6ServerAddress: {},"
        "SessionId: ***, SessionKey: {}, Ping: {}, Error: {}}}",
        Region.ToString(), LoginAddress.ToString(), PrivateServerAddress.ToString(),
        PrivateIpv6ServerAddress.ToString(), SessionKey.empty() ? "null" : std::to_string(SessionKey.size()),
        Ping, Error);
}

LoginServiceResult LoginServiceResponseProcessor::ProcessResponse(const Download& download,
                                                                  const PingLoginServersResult& service) {
    // The masking is done on a copy, because Read still needs the real session values from
    // download.Body.
    std::string shownBody = download.Body;
    MaskSecrets(shownBody);
    const ParamsPairList details{{CEParamNameS::Url, download.Url},
                                 {CEParamNameS::DownloadingResult, download.Result},
                                 {CEParamNameS::Error, download.Error},
                                 {CEParamNameS::Response, shownBody}};
    try {
        // Tried even after a failed download: a body with errorStatus 7 gives
        // DeniedByClientVersionTooOld, not the converted download error.
        return Read(Parse(download.Body, details), service, details);
    } catch (...) {
        // An unreadable body is to be expected after a failed download, so the download's own
        // result becomes the error. After a successful one the answer itself is at fault, which
        // gives BadServerAnswer.
        if (download.Result != WWWResourceDownloadingResult::Success) {
            HVLogger::Warning(kGotResponse, details);
            return {service, ConnectorStateErrorsConverter::Convert(download.Result)};
        }
        HVLogger::Exception("CSChooseBestLoginService::Exception during parsing response from login service",
                            details, std::current_exception());
        return {service, BadServerAnswer};
    }
}

}  // namespace zarn::net
