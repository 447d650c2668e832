#pragma once
#include <string>

namespace zarn {

/// What the code calls something, from the name that the compiler has given it: `typeid(service).name()`.
std::string Demangled(const char* name);

}  // namespace zarn
