// Ready, but the game does not use it yet.
#pragma once
#include <string>
#include <string_view>

#include "client/net/messages/ConnectorStateErrors.h"
#include "client/texts/TextOrId.h"
#include "core/app/ApplicationUtils.h"
#include "core/logging/Thrown.h"
#include "shared/wire/records/Message.h"

namespace zarn {

/// How much of a technical detail players of the released game may see.
enum class EDIPInputStyle { Fully, ErrorOnly, Never };

/// The short technical line under the message of a dialog. Builds for developers always show all of it.
class ExplanatoryDebugInfo {
    using Style = EDIPInputStyle;

 public:
    static ExplanatoryDebugInfo Text(Style style, const std::string& text) { return {style, text, text}; }
    static ExplanatoryDebugInfo Exception(Style style, const Thrown& exception);
    static ExplanatoryDebugInfo Error(Style style, int error) {
        const std::string text = fmt::format("Code: {}", error);
        return {style, text, text};
    }
    static ExplanatoryDebugInfo CSError(Style style, ConnectorStateErrors error) {
        const std::string code = CodeLine(EnumText(error));
        return {style, code, code};
    }
    static ExplanatoryDebugInfo CSMessage(Style style, ConnectorStateErrors error,
                                          std::string_view messageName) {
        const std::string code = CodeLine(EnumText(error));
        return {style, fmt::format("{}\nMessage: {}", code, messageName), code};
    }
    static ExplanatoryDebugInfo CSExpectedServerMessageWasNotReceived(Style style,
                                                                      const RecordType& messageClass) {
        return CSMessage(style, ConnectorStateErrors::ExpectedServerMessageWasNotReceived, messageClass.Name);
    }
    static ExplanatoryDebugInfo CSResource(Style style, ConnectorStateErrors error,
                                           std::string_view resourceName) {
        const std::string code = CodeLine(EnumText(error));
        return {style, fmt::format("{}\nResource: {}", code, resourceName), code};
    }
    static ExplanatoryDebugInfo NotConfirmedMessage(Style style, const ConfirmationMessage& answer) {
        return {style, fmt::format("{}.Status: {}", answer.recordType().Name, answer.StatusText()), ""};
    }

    const std::string& ToString() const { return m_text; }

    static inline bool IsForPlayers = ApplicationUtils::IsProduction();

 private:
    ExplanatoryDebugInfo(Style style, const std::string& fully, const std::string& errorOnly)
        : m_text(!IsForPlayers || style == Style::Fully ? fully
                 : style == Style::ErrorOnly            ? errorOnly
                                                        : "") {}
    static std::string CodeLine(const std::string& code) { return "CSCode: " + code; }

    std::string m_text;
};

/// The text of a dialog with the technical line under it, where there is one.
std::string FormatDebugInfo(const TextOrId& text, const ExplanatoryDebugInfo* debugInfo);

}  // namespace zarn
