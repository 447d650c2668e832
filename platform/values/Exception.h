#pragma once
#include <exception>
#include <string>

#include "platform/diagnostics/StackTrace.h"
#include "platform/values/Named.h"

namespace zarn {

/// The root of every failure that code here raises: a message, the failure behind it where there is one, and
/// the calls that led to the place where it was made.
class Exception : public std::exception, public Named {
 public:
    explicit Exception(std::string message = "", std::exception_ptr cause = nullptr)
        : m_message(std::move(message)), m_cause(std::move(cause)) {}

    const char* what() const noexcept override { return m_message.c_str(); }
    const std::string& Message() const { return m_message; }
    const std::exception_ptr& Cause() const { return m_cause; }
    const StackTrace& Stack() const { return m_stack; }

 protected:
    void SetMessage(std::string message) { m_message = std::move(message); }

 private:
    std::string m_message;
    std::exception_ptr m_cause;
    StackTrace m_stack = StackTrace::Here();
};

/// Declares an exception class that adds nothing but its name.
#define EXCEPTION(Name, Base)  \
    class Name : public Base { \
     public:                   \
        TYPE_NAME(#Name)       \
        using Base::Base;      \
    }

EXCEPTION(ArgumentException, Exception);
EXCEPTION(ArgumentNullException, ArgumentException);
EXCEPTION(ArgumentOutOfRangeException, ArgumentException);
EXCEPTION(FormatException, Exception);
EXCEPTION(IndexOutOfRangeException, Exception);
EXCEPTION(InvalidCastException, Exception);
EXCEPTION(InvalidOperationException, Exception);
EXCEPTION(IOException, Exception);
EXCEPTION(KeyNotFoundException, Exception);
EXCEPTION(NotSupportedException, Exception);
EXCEPTION(NullReferenceException, Exception);
EXCEPTION(ObjectDisposedException, InvalidOperationException);
EXCEPTION(OverflowException, Exception);
EXCEPTION(TimeoutException, Exception);

/// "std::exception: text" or "ClassName: text", whatever was thrown.
std::string DescribeException(const std::exception_ptr& failure);

}  // namespace zarn
