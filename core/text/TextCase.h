// Ready, but the game does not use it yet.
#pragma once
#include <string>
#include <string_view>

namespace zarn {

enum class TextCase { Upper, Lower };

/// The text in capital or in small letters, of whatever alphabet.
std::string WithCase(std::string_view text, TextCase textCase);

}  // namespace zarn
