#pragma once
#include "core/json/Json.h"

namespace zarn::server {

/// The JSON files in a folder and in those below it, by the alphabet.
std::vector<std::string> ContentFilesIn(const std::string& folder);

JSON ReadContentFile(const std::string& file);

}  // namespace zarn::server
