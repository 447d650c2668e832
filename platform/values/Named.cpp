/*
 * Gives a type its short name, worked out from the demangled one on first request and then kept.
 */
#include "platform/values/Named.h"

#include <map>
#include <mutex>
#include <string>
#include <typeindex>

#include "platform/diagnostics/Demangled.h"

namespace zarn {
namespace {

/// "zarn::view::Row<zarn::Unit>" is called "Row".
std::string WithoutSurroundings(const std::string& type) {
    std::string name;
    int depth = 0;
    for (std::size_t i = 0; i < type.size(); ++i) {
        const char letter = type[i];
        if (letter == '<' || letter == '(') ++depth;
        if (depth == 0 && letter == ':') {
            name.clear();
        } else if (depth == 0) {
            name += letter;
        }
        // Lowered only after the letter was handled, so the closing bracket is still inside and
        // stays out of the name.
        if (letter == '>' || letter == ')') --depth;
    }
    return name;
}

}  // namespace

std::string_view Named::CalledInCode(const std::type_info& type) {
    static std::mutex mutex;
    // Never destroyed: what ends with the program has a name until then.
    static auto& names = *new std::map<std::type_index, std::string>;
    const std::lock_guard lock(mutex);
    const auto [known, isNew] = names.try_emplace(type);
    if (isNew) known->second = WithoutSurroundings(Demangled(type.name()));
    // The view outlives the lock: map entries do not move when others are added, and none is
    // erased or rewritten.
    return known->second;
}

}  // namespace zarn
