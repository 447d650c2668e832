#include "client/gui/windows/SupportMail.h"

#include "client/app/config/ClientContext.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/app/CurrentBundleVersion.h"
#include "core/time/DateText.h"
#include "core/time/TimeUtils.h"
#include "platform/http/HttpMessages.h"

namespace zarn {
namespace {

constexpr const char* HEADER_PATTERN = "Bug Report, Code {0}";
constexpr const char* HINT_STRING =
    "Please write: what exactly was happening in the game when the error occurred?";
constexpr std::chrono::hours MOSCOW_TIME_REGION{3};

std::string DebugData() {
    // The id of a session is a credential: the mail only says that there is one.
    return fmt::format("{}Datetime: {}\nBuildVer: {}\n\n",
                       ClientContext::SessionId().empty() ? "" : "SessionId: ***\n",
                       FormatDate(TimeUtils::GetDateTimeUtc() + MOSCOW_TIME_REGION, "HH:mm:ss dd.MM.yyyy"),
                       CurrentBundleVersion::BUILD_NUMBER);
}

std::string Hint() {
    const auto hint =
        Localization::Instance().TryGetString(LocalizationStringIds::PLEASE_WRITE_WHAT_HAPPENED_BEFORE_ERROR);
    return (hint && !hint->empty() ? *hint : HINT_STRING) + "\n\n";
}

}  // namespace

std::string SupportMail::GetSupportURL(std::string_view header, std::string_view body) {
    constexpr std::string_view kPlain = "-_.!*()";
    return fmt::format("mailto:{}?subject={}&body={}", SUPPORT_EMAIL, PercentEncoded(header, kPlain),
                       PercentEncoded(body, kPlain));
}

std::string SupportMail::LinkFor(std::string_view errorId) {
    return GetSupportURL(FormatWith(HEADER_PATTERN, errorId) + "\n", DebugData() + Hint());
}

std::string SupportMail::ReportFor(std::string_view errorId) {
    return FormatWith(HEADER_PATTERN, errorId) + "\n" + DebugData();
}

}  // namespace zarn
