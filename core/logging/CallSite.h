#pragma once
#include <source_location>
#include <string>
#include <string_view>

namespace zarn {

/// A function's name taken apart: "zarn.Shop", "Buy" and "int, bool". Lambdas count as the function that
/// holds them.
struct MethodName {
    /// Reads what the compiler or a stack trace calls the function: "void zarn::Shop::Buy(int, bool)".
    explicit MethodName(std::string_view signature);

    std::string Class;
    std::string Method;
    std::string Parameters;

    /// "zarn.Shop.Buy(int, bool)", with another separator in front of the method where one is given.
    std::string FullName(std::string_view separator = ".") const;
};

/// The file of a place in the code, as seen from the project's folder.
std::string_view SourceFile(const std::source_location& where);

}  // namespace zarn
