/*
 * Forwards log calls to the static HVLogger and adds a domain name to errors where the caller
 * gives none. The name is fixed at construction; the overloads that take a domainName use that one
 * instead, for that single call. Debug, Info and Warning pass no domain. The object holds no other
 * state, so its methods are const and one adapter can serve a whole feature.
 */
#pragma once
#include "core/logging/DebugUtils.h"
#include "core/logging/HVLogger.h"

namespace zarn {

/// The logger as a service: features get one that knows the domain their errors belong to.
class HVPackagesLoggerAdapter {
    using Parameters = const ParamsPairList&;

 public:
    explicit HVPackagesLoggerAdapter(Text domainName = {}) : m_domainName(std::move(domainName)) {}

    void Debug(const LogText& message) const { HVLogger::Debug(message); }
    // The default makes an empty list that lives just for this call, as Parameters is a reference.
    void Info(const LogText& message, Parameters parameters = {}) const {
        HVLogger::Info(message, parameters);
    }
    void Warning(const LogText& message, Parameters parameters = {}) const {
        HVLogger::Warning(message, parameters);
    }

    void Error(const LogText& message, Parameters parameters = {}) const {
        HVLogger::Error(message, parameters, m_domainName);
    }
    void Error(const LogText& message, Parameters parameters, const Text& domainName) const {
        HVLogger::Error(message, parameters, domainName);
    }
    void Error(const LogText& message, std::string_view messageShort) const {
        HVLogger::Error(message, messageShort);
    }
    // The flag comes before the parameters here, which keeps this overload apart from the one that
    // ends in a domain name.
    void Error(const LogText& message, bool isExpected, Parameters parameters) const {
        HVLogger::Error(message, parameters, isExpected ? DebugOptions::IsExpected : DebugOptions::None);
    }

    // The default location is evaluated where the caller stands. It has to be a parameter here and
    // be handed on, or reports would point into this class.
    void Exception(const Thrown& exception,
                   std::source_location where = std::source_location::current()) const {
        HVLogger::Exception(exception, m_domainName, where);
    }
    void Exception(const Thrown& exception, Parameters parameters,
                   std::source_location where = std::source_location::current()) const {
        HVLogger::Exception({exception.Message(), where}, parameters, exception, m_domainName);
    }
    void Exception(const Thrown& exception, Parameters parameters, const Text& domainName,
                   std::source_location where = std::source_location::current()) const {
        HVLogger::Exception({exception.Message(), where}, parameters, exception, domainName);
    }
    void Exception(const LogText& message, const Thrown& exception) const {
        HVLogger::Exception(message, exception, m_domainName);
    }
    void Exception(const LogText& message, const Thrown& exception, const Text& domainName) const {
        HVLogger::Exception(message, exception, domainName);
    }

 private:
    // Being const, it rules out assigning one adapter to another; copying still works.
    const Text m_domainName;
};

}  // namespace zarn
