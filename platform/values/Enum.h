#pragma once
#include <fmt/format.h>

#include <concepts>
#include <initializer_list>
#include <optional>
#include <ostream>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace zarn {

/// Names with their numbers: the members of an enum, or the constants of a class. It is made from the text of
/// the list as it stands in the source and reads it when it is first asked.
class NamedValues {
 public:
    struct Member {
        std::string_view Name;
        int Value;
    };

    /// `list` is "FIRST, SECOND = 5, THIRD = FIRST"; it must outlive this object.
    explicit NamedValues(std::string_view list);

    const std::vector<Member>& Members() const { return m_members; }
    /// The name of the first member with that value; empty when there is none.
    std::string_view NameOf(int value) const;
    std::optional<int> ValueOf(std::string_view name) const;

 private:
    std::vector<Member> m_members;
    std::vector<int> m_byValue;  // positions in m_members, by value and then by place
};

/// ENUM(Color, RED = 1, GREEN, BLUE) declares `enum class Color : int` and makes its names known.
#define ENUM(Name, ...)                                       \
    enum class Name : int { __VA_ARGS__ };                    \
    inline const ::zarn::NamedValues& EnumNames(Name) {       \
        static const ::zarn::NamedValues names(#__VA_ARGS__); \
        return names;                                         \
    }

/// Declares an enum like ENUM, inside a class.
#define NESTED_ENUM(Name, ...)                                 \
    enum class Name : int { __VA_ARGS__ };                     \
    friend inline const ::zarn::NamedValues& EnumNames(Name) { \
        static const ::zarn::NamedValues names(#__VA_ARGS__);  \
        return names;                                          \
    }

/// FLAGS(Access, None = 0, Read = 1, Write = 2) declares an enum whose members can be set together; the text
/// of such a set is "Read, Write".
#define FLAGS(Name, ...)                                              \
    ENUM(Name, __VA_ARGS__)                                           \
    [[maybe_unused]] constexpr Name operator|(Name one, Name other) { \
        return Name(static_cast<int>(one) | static_cast<int>(other)); \
    }                                                                 \
    [[maybe_unused]] constexpr bool HasFlag(Name set, Name flag) {    \
        return (static_cast<int>(set) & static_cast<int>(flag)) != 0; \
    }

/// CONSTANTS(STATUS_A = 1, STATUS_B = 2) declares integer constants of a class and their names.
#define CONSTANTS(...)                                        \
    enum : int { __VA_ARGS__ };                               \
    static const ::zarn::NamedValues& Constants() {           \
        static const ::zarn::NamedValues names(#__VA_ARGS__); \
        return names;                                         \
    }

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E value) {
    { EnumNames(value) } -> std::same_as<const NamedValues&>;
};

/// The names of the members that are set, joined by ", "; the number where they do not make it up.
std::string FlagsText(const NamedValues& names, int set);

/// The member's name, or the number where no member has it.
template <NamedEnum E>
std::string EnumText(E value) {
    if constexpr (requires { HasFlag(value, value); }) {
        return FlagsText(EnumNames(value), static_cast<int>(value));
    }
    const std::string_view name = EnumNames(value).NameOf(static_cast<int>(value));
    return name.empty() ? std::to_string(static_cast<int>(value)) : std::string(name);
}

template <NamedEnum E>
std::optional<E> EnumFromName(std::string_view name) {
    const std::optional<int> value = EnumNames(E{}).ValueOf(name);
    return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

template <NamedEnum E>
std::ostream& operator<<(std::ostream& stream, E value) {
    return stream << EnumText(value);
}

}  // namespace zarn

template <zarn::NamedEnum E>
struct fmt::formatter<E> : fmt::formatter<std::string_view> {
    auto format(E value, format_context& context) const {
        return formatter<std::string_view>::format(zarn::EnumText(value), context);
    }
};
