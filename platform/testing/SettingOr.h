#pragma once
#include <cstdlib>

namespace zarn {

/// How long a test is to be, or where it begins: as the environment variable says, for a hunt by hand.
inline int SettingOr(const char* variable, int usual) {
    const char* const wanted = std::getenv(variable);
    return wanted ? std::atoi(wanted) : usual;
}

}  // namespace zarn
