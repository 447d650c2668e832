/*
 * Keeps the given message apart from the shown one, so that setting parameters again replaces the
 * old ones in the text, while the short message stays free of them.
 */
#include "core/logging/HVException.h"

#include "core/logging/EngineDebugHelpers.h"

namespace zarn {

// The move must come last, which holds while m_shortMessage is declared after m_rawMessage.
HVException::HVException(std::string message, std::exception_ptr inner)
    : Exception(message, std::move(inner)), m_rawMessage(message), m_shortMessage(std::move(message)) {}

HVException::HVException(const std::string& message, ParamsPairList parameters, std::exception_ptr inner)
    : HVException(message, std::move(inner)) {
    SetParameters(std::move(parameters));
}

HVException::HVException(std::string message, std::string shortMessage, std::exception_ptr inner)
    : Exception(message, std::move(inner)),
      m_rawMessage(std::move(message)),
      m_shortMessage(std::move(shortMessage)) {}

void HVException::SetParameters(ParamsPairList parameters) {
    m_parameters = std::move(parameters);
    SetMessage(EngineDebugHelpers::FormatMessageWithParameters(m_rawMessage, m_parameters));
}

}  // namespace zarn
