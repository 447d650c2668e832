/*
 * Checks the name and the description of a clan against the configured limits, and tells the
 * player which of them is at fault. While a name is typed, a fixed and looser pattern applies; a
 * finished name must also reach the minimum length and match the configured pattern. Both patterns
 * go through Matches, which treats a broken pattern or a timeout as no match. Lengths are counted
 * in UTF-16 units.
 */
#include "client/meta/clans/edit/ClanEditModelValidator.h"

#include <unicode/regex.h>

#include "client/data/clans/ClanRules.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/meta/ParamNames.h"
#include "client/meta/clans/edit/ClanEditModel.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/parameters/ParamNames.h"
#include "core/text/StringUtils.h"
#include "platform/values/Utf16.h"

namespace zarn::clans {
namespace {

// The lookahead refuses two whitespace characters in a row anywhere: "Red Fox" passes, but not
// with a second space in the middle. The star admits an empty name, so the field can be cleared.
constexpr const char* CLAN_NAME_CLIENT_REGEX_PATTERN = R"(^(?!.*\s{2})[a-zA-Z0-9'!?&_\\.\-\s]*$)";
/// The library counts its steps, which take about a millisecond each.
constexpr int REGEX_MILLISECONDS_TIMEOUT = 1000;

icu::UnicodeString ToUnicode(std::string_view text) {
    return icu::UnicodeString::fromUTF8({text.data(), static_cast<std::int32_t>(text.size())});
}

}  // namespace

// There is no lower limit here, as a half-typed name is naturally shorter than NameMinLen.
bool ClanEditModelValidator::IsValidInputText(std::string_view name) const {
    return Utf16Length(name) <= m_configuration->Rules().NameMaxLen &&
           Matches(name, CLAN_NAME_CLIENT_REGEX_PATTERN);
}

bool ClanEditModelValidator::ValidateClanNameLength(std::string_view name) const {
    const ClanConfiguration& rules = m_configuration->Rules();
    const int length = Utf16Length(name);
    // The first condition refuses an empty name even if the configured minimum is 0.
    return length > 0 && length >= rules.NameMinLen && length <= rules.NameMaxLen;
}

bool ClanEditModelValidator::ValidateClanName(std::string_view name) const {
    return ValidateClanNameLength(name) && Matches(name, m_configuration->ClanNameRegexPattern());
}

ClanValidationResult ClanEditModelValidator::ValidateClanModel(const ClanEditWindowModel& clan) const {
    if (!ValidateClanName(clan.Name.Value())) return ClanValidationResult::InvalidName;
    const Text& description = clan.Description.Value();
    // A description of nothing but spaces passes at any length. Otherwise the outer spaces count
    // too: with a limit of 100, 98 letters and 3 trailing spaces make 101 and fail.
    const bool isTooLong =
        !Trim(description).empty() && Utf16Length(description) > m_configuration->Rules().DescriptionMaxLen;
    return isTooLong ? ClanValidationResult::InvalidDescription : ClanValidationResult::Success;
}

// Any value but InvalidName is told as a fault of the description, so it must be called only with
// a real fault.
void ClanEditModelValidator::TellFault(ClanValidationResult fault) const {
    m_hints->ShowHint(
        {.DescriptionText = Localized(fault == ClanValidationResult::InvalidName
                                          ? LocalizationStringIds::CLAN_NAME_IS_INVALID
                                          : LocalizationStringIds::CLAN_DESCRIPTION_IS_INVALID)});
    HVLogger::Info("Clan validation failed.", {{CEParamNameS::ValidationFailedReason, EnumText(fault)}});
}

bool ClanEditModelValidator::Matches(std::string_view name, const std::string& pattern) const {
    // The matcher refers to its input without copying it, so the text needs a variable that lives
    // as long as the matcher.
    const icu::UnicodeString text = ToUnicode(name);
    UErrorCode status = U_ZERO_ERROR;
    icu::RegexMatcher matcher(ToUnicode(pattern), text, 0, status);
    // m_brokenPattern holds the last pattern that failed to compile, so the same one is logged
    // once and not at each call.
    if (U_FAILURE(status)) {
        // It comes from the server, and is tried at every letter.
        if (std::exchange(m_brokenPattern, pattern) != pattern)
            HVLogger::Error("ClanNameTextValidator::RegexValidator Regex is invalid.",
                            {{CEParamNameS::Text, pattern}, {CEParamNameS::Error, u_errorName(status)}});
        return false;
    }
    matcher.setTimeLimit(REGEX_MILLISECONDS_TIMEOUT, status);
    // A search is content with a part of the name, so a pattern that is to cover all of it must
    // carry its own ^ and $, as the client's does.
    const bool isMatching = matcher.find(status);
    if (U_SUCCESS(status)) return isMatching;
    HVLogger::Error("ClanNameTextValidator::RegexValidator Regex match timeout exception.",
                    {{CEParamNameS::Text, name}});
    return false;
}

}  // namespace zarn::clans
