#pragma once
#include <functional>
#include <string_view>

namespace zarn {

/// Less than 0 where the first text comes before the second.
using TextComparison = std::function<int(std::string_view, std::string_view)>;

/// The order of a dictionary in the player's present language: "Äpfel" before "Birnen", whatever the
/// capitals.
TextComparison DictionaryOrder();

}  // namespace zarn
