#pragma once
#include <string>
#include <vector>

namespace zarn::server {

/// Prints a row of docs/balance.md. With ZARN_WRITE=1 it also takes the place of the row that has this name
/// there.
void NoteFigures(const std::string& name, const std::vector<std::string>& cells);

}  // namespace zarn::server
