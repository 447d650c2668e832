/*
 * Turns a caught failure into one line of text by throwing it again and letting the handlers sort
 * out its type.
 */
#include "platform/values/Exception.h"

#include <fmt/format.h>

namespace zarn {

std::string DescribeException(const std::exception_ptr& failure) {
    if (!failure) return "";
    // Exception is also a std::exception, so its handler must come first or the class name is
    // lost.
    try {
        std::rethrow_exception(failure);
    } catch (const Exception& exception) {
        return fmt::format("{}: {}", exception.ShortTypeName(), exception.Message());
    } catch (const std::exception& exception) {
        return fmt::format("std::exception: {}", exception.what());
    } catch (const Named& other) {
        return std::string(other.ShortTypeName());
    } catch (...) {
        return "unknown failure";
    }
}

}  // namespace zarn
