/*
 * Finds out what kind of failure was caught and gives it one face for logs and reports. The
 * constructor sorts a held exception into a std::exception, a cancellation or neither, and the
 * getters answer from those pointers. Inner steps to the cause, and FullText and the system error
 * checks walk that chain until a Thrown is false.
 */
#include "core/logging/Thrown.h"

#include <system_error>

#include "core/logging/EngineDebugHelpers.h"
#include "core/logging/HVException.h"
#include "platform/tasks/Cancellation.h"

namespace zarn {

// Presence is read from m_holder, which is declared first and so already filled, and not from the
// moved parameter. It is kept apart from the two pointers since something like a thrown int sets
// neither and is still a failure.
Thrown::Thrown(std::exception_ptr exception)
    : m_holder(std::move(exception)), m_isPresent(m_holder != nullptr) {
    if (!m_isPresent) return;
    try {
        std::rethrow_exception(m_holder);
    } catch (const std::exception& known) {
        m_exception = &known;  // lives as long as its holder
    } catch (const OperationCanceledException& cancellation) {
        m_cancellation = &cancellation;
    } catch (...) {
    }
}

// As gives null when m_exception is null, so the order of these checks works for all kinds. A
// plain std::runtime_error is reported as "std::exception", a thrown int as "unknown failure".
std::string Thrown::ClassName() const {
    if (m_cancellation) return std::string(m_cancellation->TypeName());
    if (const auto* named = As<Exception>()) return std::string(named->TypeName());
    return m_exception ? "std::exception" : "unknown failure";
}

std::string Thrown::Message() const {
    if (m_cancellation) return m_cancellation->Message();
    return m_exception ? m_exception->what() : "";
}

std::string Thrown::ShortMessage() const {
    const auto* known = As<HVException>();
    return known ? known->ShortMessage() : Message();
}

const ParamsPairList* Thrown::Parameters() const {
    const auto* known = As<HVException>();
    return known ? &known->Parameters() : nullptr;
}

StackTrace Thrown::Stack() const {
    const auto* known = As<Exception>();
    return known ? known->Stack() : StackTrace();
}

Thrown Thrown::Inner() const {
    if (m_cancellation) return Thrown(m_cancellation->Cause());
    const auto* known = As<Exception>();
    return known ? Thrown(known->Cause()) : Thrown();
}

// A failure Load with the text "no save", caused by a std::runtime_error "disk", gives "Load: no
// save", then " ---> std::exception: disk" on the next line. The calls are those of the outermost
// failure.
std::string Thrown::FullText() const {
    std::string text;
    for (Thrown failure = *this; failure; failure = failure.Inner()) {
        text.append(text.empty() ? "" : "\n ---> ").append(failure.ClassName());
        if (const std::string message = failure.Message(); !message.empty())
            text.append(": ").append(message);
    }
    const std::string calls = EngineDebugHelpers::ExtractFormattedStackTrace(Stack());
    return calls.empty() ? text : text + "\n" + calls;
}

namespace ExceptionUtils {
namespace {

/// The error may stand behind the failure that tells what was being done.
bool IsSystemError(const Thrown& exception, std::errc error) {
    for (Thrown failure = exception; failure; failure = failure.Inner()) {
        // The cast also finds derived classes such as std::filesystem::filesystem_error. Comparing
        // with std::errc matches platform codes by their portable meaning.
        const auto* known = failure.As<std::system_error>();
        if (known && known->code() == error) return true;
    }
    return false;
}

}  // namespace

bool IsDiskFullException(const Thrown& exception) {
    return IsSystemError(exception, std::errc::no_space_on_device);
}

bool IsInvalidHandleException(const Thrown& exception) {
    return IsSystemError(exception, std::errc::bad_file_descriptor);
}

}  // namespace ExceptionUtils
}  // namespace zarn
