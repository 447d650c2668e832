/*
 * Makes a compiler's symbol name readable, or returns it unchanged when __cxa_demangle gives null.
 */
#include "platform/diagnostics/Demangled.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace zarn {

std::string Demangled(const char* name) {
    const std::unique_ptr<char, decltype(&std::free)> readable(
        abi::__cxa_demangle(name, nullptr, nullptr, nullptr), &std::free);
    return readable ? readable.get() : name;
}

}  // namespace zarn
