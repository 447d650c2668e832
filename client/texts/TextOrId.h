#pragma once
#include <concepts>
#include <optional>
#include <string>
#include <string_view>

#include "platform/values/Text.h"

namespace zarn {

enum class LocalizationStringIds : int;

/// INVALID_STRING, for headers.
inline constexpr LocalizationStringIds kNoTextId{-1};

/// An argument that is a ready text, the id of a localized one, or nothing.
struct TextOrId {
    TextOrId() = default;
    TextOrId(std::nullptr_t) {}
    TextOrId(std::nullopt_t) {}
    TextOrId(LocalizationStringIds id) : Id(id) {}
    TextOrId(std::optional<LocalizationStringIds> id) : Id(id) {}
    TextOrId(const char* text) : Ready(text) {}
    TextOrId(std::string text) : Ready(std::move(text)) {}
    TextOrId(std::string_view text) : Ready(text) {}
    TextOrId(Text text) : Ready(std::move(text)) {}

    /// Absent for nothing and for INVALID_STRING, and the id's name where its text is empty: whoever has
    /// nothing to read still gets the dialog, and its buttons.
    Text Resolve() const;

    std::optional<LocalizationStringIds> Id;
    Text Ready;
};

}  // namespace zarn
