#pragma once
#include <string_view>
#include <typeinfo>

namespace zarn {

/// An object whose class name appears in texts, logs or look-ups. That is what the class is called in the
/// code, unless the class states another with TYPE_NAME.
class Named {
 public:
    virtual ~Named() = default;
    /// The full name, with its namespace where it states one: "Holmvik.Common.Core.HVException".
    virtual std::string_view TypeName() const { return CalledInCode(typeid(*this)); }
    std::string_view ShortTypeName() const { return ShortNameOf(TypeName()); }

    /// The same without an object, for any class.
    template <class T>
    static std::string_view TypeNameOf() {
        if constexpr (requires { T::ClassName; }) {
            return T::ClassName;
        } else {
            static const std::string_view name = CalledInCode(typeid(T));
            return name;
        }
    }
    template <class T>
    static std::string_view ShortNameOf() {
        return ShortNameOf(TypeNameOf<T>());
    }

    /// What stands behind the last point of a full name.
    static constexpr std::string_view ShortNameOf(std::string_view fullName) {
        return fullName.substr(fullName.rfind('.') + 1);
    }

 private:
    /// Without namespaces and without what a template is made for.
    static std::string_view CalledInCode(const std::type_info& type);
};

/// Stands in the public part of a class derived from Named that is called otherwise than in the code. Classes
/// derived from it state a name, too.
#define TYPE_NAME(FullName)                                 \
    static constexpr std::string_view ClassName = FullName; \
    std::string_view TypeName() const override { return ClassName; }

}  // namespace zarn
