#include "client/texts/TextTranslator.h"

#include <nlohmann/json.hpp>

#include "core/http/WWWResourceLoader.h"
#include "core/logging/HVException.h"
#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "platform/scene/DataFields.h"

namespace zarn {
namespace {

constexpr const char* SOURCE_LANG = "auto";
constexpr const char* kUserAgent =
    "Mozilla/5.0 (Windows NT 6.1) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/41.0.2228.0 Safari/537.36";

WWWResourceLoader CreateRequest(std::string_view endpoint, std::string_view targetLang,
                                std::string_view sourceText) {
    HVLogger::InfoFmt("GoogleTextTranslator.CreateRequest(targetLang={}, sourceText=***)", targetLang);
    constexpr const char* kPlain = "-_.";

    return {fmt::format("{}/translate_a/single?client=gtx&sl={}&tl={}&dt=t&q={}", endpoint, SOURCE_LANG,
                        PercentEncoded(targetLang, kPlain), PercentEncoded(sourceText, kPlain)),
            WWWResourceType::NoHtmlText, HttpPostData{.Headers = HttpHeaders{{"user-agent", kUserAgent}}}};
}

/// [[["Hello. ", ...], ["Goodbye.", ...]], ...]
std::string JoinSegments(std::string_view answer) {
    std::string text;
    try {
        const auto root = nlohmann::json::parse(answer);
        for (const auto& segment : root.at(0).get_ref<const nlohmann::json::array_t&>()) {
            if (!segment.at(0).is_null()) text += segment.at(0).get<std::string>();
        }
    } catch (const nlohmann::json::exception& failure) {
        throw FormatException(std::string("The answer is no translation: ") + failure.what());
    }
    return text;
}

}  // namespace

void TextTranslatorConfig::DataParts(DataFields& data) { data("Endpoint", Endpoint); }

Task<std::string> GoogleTextTranslator::TranslateTextAsync(std::string languageCode,
                                                           std::string textToTranslate,
                                                           CancellationToken token) {
    const std::string& endpoint = EndpointOfServers.empty() ? m_config->Endpoint : EndpointOfServers;
    WWWResourceLoader request = CreateRequest(endpoint, languageCode, textToTranslate);
    // Logs go out with reports, and what players write to one another is private.
    request.LoggedUrl = request.ShortUrl = request.Url.substr(0, request.Url.find('?'));
    co_await request.LoadAsync(std::move(token));
    if (request.Result() != WWWResourceDownloadingResult::Success) {
        throw HVException("The text could not be translated", {{CEParamNameS::Reason, request.Result()}});
    }
    co_return JoinSegments(request.ResultBytes());
}

}  // namespace zarn
