#pragma once
#include <string>

#include "core/parameters/ParamsPairList.h"
#include "platform/values/Exception.h"

namespace zarn {

/// A failure of the client. Reports are grouped by the short message, so details belong into the parameters;
/// the message shows them: "Bad state (index=3)".
class HVException : public Exception {
 public:
    TYPE_NAME("Holmvik.Common.Core.Logging.HVException")

    explicit HVException(std::string message, std::exception_ptr inner = nullptr);
    HVException(const std::string& message, ParamsPairList parameters, std::exception_ptr inner = nullptr);
    HVException(std::string message, std::string shortMessage, std::exception_ptr inner = nullptr);

    const std::string& ShortMessage() const { return m_shortMessage; }
    const ParamsPairList& Parameters() const { return m_parameters; }

 protected:
    /// For failures that learn their details after they were made.
    void SetParameters(ParamsPairList parameters);

 private:
    std::string m_rawMessage;
    std::string m_shortMessage;
    ParamsPairList m_parameters;
};

/// Declares an HVException that adds nothing but its name; `FullName` is what reports show.
#define HV_EXCEPTION(Name, Base, FullName) \
    class Name : public Base {             \
     public:                               \
        TYPE_NAME(FullName)                \
        using Base::Base;                  \
    }

/// An assertion did not hold.
HV_EXCEPTION(AssertException, HVException, "Holmvik.Common.Core.Logging.AssertException");
HV_EXCEPTION(HVNotImplementedException, HVException, "Holmvik.Common.Core.Logging.HVNotImplementedException");
HV_EXCEPTION(HVTimeoutException, HVException, "Holmvik.Common.Core.Exceptions.HVTimeoutException");
HV_EXCEPTION(HVConnectionBrokenDuringReceiveMessageException, HVException,
             "Holmvik.Common.Core.Exceptions.HVConnectionBrokenDuringReceiveMessageException");

/// The key that is not there, or whose value is wrong.
PARAM_NAMES(CEParamNameS, ElementKey)

class HVKeyNotFoundException : public HVException {
 public:
    TYPE_NAME("Holmvik.Common.Core.Logging.HVKeyNotFoundException")

    template <class K>
    HVKeyNotFoundException(const std::string& message, const K& key)
        : HVException(message, {{CEParamNameS::ElementKey, key}}), Key(ToStringNullable(key)) {}

    const std::string Key;
};

}  // namespace zarn
