#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace zarn::server {

std::vector<std::uint8_t> RandomBytes(int count);
/// For tokens and the ids of sessions and battles: nobody can guess it.
std::string RandomName();

}  // namespace zarn::server
