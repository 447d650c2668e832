#pragma once
#include <any>
#include <concepts>
#include <memory>
#include <optional>
#include <type_traits>
#include <typeindex>
#include <utility>
#include <vector>

#include "platform/values/Exception.h"

namespace zarn {

class Container;

/// A constructor argument that may be missing: it arrives empty when nothing is bound.
template <class T>
struct Optional : std::shared_ptr<T> {
    using std::shared_ptr<T>::shared_ptr;
    Optional(std::shared_ptr<T> service) : std::shared_ptr<T>(std::move(service)) {}
};

namespace detail {

/// Arguments that are given by hand, found by their types.
class GivenArguments {
 public:
    template <class... Values>
    explicit GivenArguments(Values... values) {
        (m_values.emplace_back(std::any(std::move(values))), ...);
    }
    template <class T>
    const T* Find() const {
        for (const std::any& value : m_values) {
            if (const T* found = std::any_cast<T>(&value)) return found;
        }
        return nullptr;
    }

 private:
    std::vector<std::any> m_values;
};

template <class T>
struct ResolveArgument;  // defined in Container.h for shared_ptr, vectors of them and Optional

template <class T>
T FindArgument(Container& from, const GivenArguments& given);

/// Stands for one constructor argument of `Target` and turns into whatever type the constructor wants.
template <class Target>
struct Argument {
    Container* From = nullptr;
    const GivenArguments* Given = nullptr;

    template <class T>
        requires(!std::same_as<T, Target>)
    operator T() const {
        return FindArgument<T>(*From, *Given);
    }
};

template <class T, std::size_t>
using ArgumentOf = Argument<T>;

template <class T, std::size_t... Places>
constexpr bool TakesArguments(std::index_sequence<Places...>) {
    return requires { new T(std::declval<ArgumentOf<T, Places>>()...); };
}

/// The number of arguments of the longest constructor; 0 for a class without one.
template <class T, std::size_t Count = 20>
constexpr std::size_t ConstructorArity() {
    if constexpr (std::is_aggregate_v<T>) {
        return 0;
    } else if constexpr (TakesArguments<T>(std::make_index_sequence<Count>())) {
        return Count;
    } else {
        static_assert(Count > 0, "No constructor takes only services and given arguments");
        return ConstructorArity<T, Count - 1>();
    }
}

template <class T, std::size_t... Places>
constexpr bool HasMembers(std::index_sequence<Places...>) {
    return requires { T{std::declval<ArgumentOf<T, Places>>()...}; };
}

/// The number of members of a plain struct.
template <class T, std::size_t Count = 20>
constexpr std::size_t MemberCount() {
    if constexpr (Count == 0 || HasMembers<T>(std::make_index_sequence<Count>())) {
        return Count;
    } else {
        return MemberCount<T, Count - 1>();
    }
}

template <class T, std::size_t... Places>
T FillMembers(Container& from, const GivenArguments& given, std::index_sequence<Places...>) {
    return T{ArgumentOf<T, Places>{&from, &given}...};
}

/// A value given by hand, a service, or a plain struct of such arguments.
template <class T>
T FindArgument(Container& from, const GivenArguments& given) {
    if (const T* found = given.Find<T>()) return *found;
    if constexpr (requires { ResolveArgument<T>::From(from); }) {
        return ResolveArgument<T>::From(from);
    } else if constexpr (std::is_class_v<T> && std::is_aggregate_v<T>) {
        return FillMembers<T>(from, given, std::make_index_sequence<MemberCount<T>()>());
    } else {
        throw InvalidOperationException("An argument is neither a service nor given by hand");
    }
}

template <class T, std::size_t... Places>
std::shared_ptr<T> Construct(Container& from, const GivenArguments& given, std::index_sequence<Places...>) {
    return std::shared_ptr<T>(new T(ArgumentOf<T, Places>{&from, &given}...));
}

template <class T, class Class, class... Services>
void CallConstruct(T& object, void (Class::*construct)(Services...), Container& from,
                   const GivenArguments& given) {
    (object.*construct)(FindArgument<std::remove_cvref_t<Services>>(from, given)...);
}

/// Gives an object that exists its services through its `Construct` member, where it has one.
template <class T>
void Inject([[maybe_unused]] T& object, [[maybe_unused]] Container& from,
            [[maybe_unused]] const GivenArguments& given) {
    if constexpr (requires { &T::Construct; }) CallConstruct(object, &T::Construct, from, given);
}

}  // namespace detail
}  // namespace zarn
