#pragma once
#include <exception>
#include <string>

#include "core/parameters/ParamsPairList.h"
#include "platform/diagnostics/StackTrace.h"

namespace zarn {

class OperationCanceledException;

/// A failure as the logger takes it: the caught exception itself, or what std::current_exception() gives.
class Thrown {
 public:
    /// No failure.
    Thrown() = default;
    Thrown(const std::exception& exception) : m_exception(&exception), m_isPresent(true) {}
    Thrown(std::exception_ptr exception);

    explicit operator bool() const { return m_isPresent; }

    /// With its namespace, as reports show it.
    std::string ClassName() const;
    std::string Message() const;
    /// The text that groups reports of its kind; the message where the class knows none.
    std::string ShortMessage() const;
    /// Null when the failure carries none.
    const ParamsPairList* Parameters() const;
    StackTrace Stack() const;
    Thrown Inner() const;

    /// Class and message of this failure and of those behind it, then the calls that led here.
    std::string FullText() const;

    /// The failure as the class asked for, or null.
    template <class T>
    const T* As() const {
        return dynamic_cast<const T*>(m_exception);
    }

 private:
    std::exception_ptr m_holder;
    const std::exception* m_exception = nullptr;
    const OperationCanceledException* m_cancellation = nullptr;
    bool m_isPresent = false;
};

namespace ExceptionUtils {

/// The operating system had no room left for a file.
bool IsDiskFullException(const Thrown& exception);
bool IsInvalidHandleException(const Thrown& exception);
inline std::string GetShortMessageException(const Thrown& exception) { return exception.ShortMessage(); }

}  // namespace ExceptionUtils
}  // namespace zarn
