#pragma once
#include <string_view>

namespace zarn {

/// An object whose class name appears in texts, logs or look-ups. The class states that name with TYPE_NAME;
/// names that the compiler makes up are never shown.
class Named {
 public:
    virtual ~Named() = default;
    /// The full name, with its namespace where it has one: "Holmvik.Common.Core.HVException".
    virtual std::string_view TypeName() const = 0;
    std::string_view ShortTypeName() const { return ShortNameOf(TypeName()); }

    /// What stands behind the last point of a full name.
    static constexpr std::string_view ShortNameOf(std::string_view fullName) {
        return fullName.substr(fullName.rfind('.') + 1);
    }
};

/// Stands in the public part of a class derived from Named; `Class::ClassName` is then the name without an
/// object.
#define TYPE_NAME(FullName)                                 \
    static constexpr std::string_view ClassName = FullName; \
    std::string_view TypeName() const override { return ClassName; }

}  // namespace zarn
