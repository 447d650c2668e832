/*
 * Tells by its name whether a parameter holds a server's session id, and renders a whole report as
 * text.
 */
#include "core/reports/ErrorData.h"

#include <fmt/ranges.h>

#include "core/collections/ClientArrayUtils.h"
#include "core/time/DateText.h"

namespace zarn {

bool ErrorData::IsSessionOfServer(std::string_view key) {
    // "CpMainSessionId" and "CpSessionId" pass; "EpSessionId" fails on its prefix, and
    // "CpGameSessionId" fits the pattern but is excluded by name.
    return key.starts_with("Cp") && key.ends_with("SessionId") && key != "CpGameSessionId";
}

std::string ErrorData::ToString() const {
    return fmt::format(
        "ErrorData{{m_errorId={}, m_level={}, m_clientTime={}, m_gameSessionId={}, m_errorIndex={}, "
        "m_buildVersion={}, m_platform={}, m_obfuscationState={}, m_parameters={}, m_logHistory={}}}",
        ErrorId, EnumText(Level), DateText(ClientTime), GameSessionId, ErrorIndex, BuildVersion, Platform,
        ObfuscationState, ClientArrayUtils::ToStringEventPair(Parameters), fmt::join(LogHistory, "\n"));
}

}  // namespace zarn
