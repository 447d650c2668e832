#pragma once
#include <cstddef>
#include <cstdint>
#include <type_traits>

#include "platform/values/Containers.h"
#include "platform/values/DateTime.h"
#include "platform/values/Enum.h"
#include "platform/values/Ref.h"
#include "platform/values/Text.h"

namespace zarn {

struct HolmvikSerializable;
struct Entity;
struct Message;

/// How a value stands on the wire.
enum class Wire : std::uint8_t {
    Boolean,
    Byte,
    Char,
    Short,
    Int,
    Long,
    Float,
    Double,
    String,
    Date,
    Enum,
    Object,          // a record that is shared within a message
    Entity,          // a record that is shared within a connection
    Message,         // a message inside a record
    PrimitiveArray,  // an array of plain values: any length
    Array,           // any other array: at most 30,000 members
    Collection,      // a list or a set
    Map,
};

struct Kind;

/// Puts a value in its place, whatever its kind: reading, copying and filling do.
class Filler {
 public:
    virtual void Fill(const Kind& kind, void* value) = 0;

 protected:
    ~Filler() = default;
};

/// What code that knows a container only by its kind can do with it.
struct ContainerOperations {
    struct View {
        bool IsPresent;
        int Count;
        std::byte* Members;  // one behind the other; the members of a map are pairs
    };

    View (*Look)(const void* container);
    /// Makes the container present, with that many new members if it is an array or a list, else with none.
    View (*Make)(void* container, int count);
    /// Adds a member to a set or a map, its parts filled by `filler`. A repeated key of a map throws.
    void (*Add)(void* container, Filler& filler);
    void (*Reset)(void* container);
};

/// What is known of the type of a field: data, so that one loop each can write, read, copy and compare all
/// records.
struct Kind {
    Wire Form;
    std::uint8_t LeastBytes;   // on the wire, so that a count can be checked before memory is taken for it
    std::uint16_t Size;        // in memory
    std::uint16_t Stride = 0;  // containers: from one member to the next
    std::uint16_t ValuePlace = 0;  // maps: where the value stands in a pair
    const Kind* Member = nullptr;  // containers: of the members, or of a map's keys
    const Kind* Value = nullptr;   // maps
    const ContainerOperations* Container = nullptr;
    const NamedValues& (*Names)() = nullptr;                // enums
    bool (*Accepts)(const HolmvikSerializable&) = nullptr;  // records: whether the field can refer to it
};

namespace detail {

template <class T>
struct KindFor;

}  // namespace detail

/// The kind of a type that a record can hold.
template <class T>
inline constexpr Kind KindOf = detail::KindFor<T>::Make();

namespace detail {

template <Wire Form, class T, int LeastBytes>
struct PlainKind {
    static constexpr Kind Make() { return {.Form = Form, .LeastBytes = LeastBytes, .Size = sizeof(T)}; }
};
template <>
struct KindFor<bool> : PlainKind<Wire::Boolean, bool, 1> {};
template <>
struct KindFor<std::int8_t> : PlainKind<Wire::Byte, std::int8_t, 1> {};
template <>
struct KindFor<char16_t> : PlainKind<Wire::Char, char16_t, 2> {};
template <>
struct KindFor<std::int16_t> : PlainKind<Wire::Short, std::int16_t, 2> {};
template <>
struct KindFor<std::int32_t> : PlainKind<Wire::Int, std::int32_t, 4> {};
template <>
struct KindFor<std::int64_t> : PlainKind<Wire::Long, std::int64_t, 8> {};
template <>
struct KindFor<float> : PlainKind<Wire::Float, float, 8> {};
template <>
struct KindFor<double> : PlainKind<Wire::Double, double, 16> {};
template <>
struct KindFor<Text> : PlainKind<Wire::String, Text, 4> {};
template <>
struct KindFor<DateTime> : PlainKind<Wire::Date, DateTime, 8> {};

template <NamedEnum E>
struct KindFor<E> {
    static constexpr Kind Make() {
        return {.Form = Wire::Enum, .LeastBytes = 4, .Size = sizeof(E), .Names = []() -> const NamedValues& {
                    return EnumNames(E{});
                }};
    }
};

template <class T>
struct KindFor<Ref<T>> {
    static constexpr Kind Make() {
        constexpr Wire form = std::is_base_of_v<Entity, T>    ? Wire::Entity
                              : std::is_base_of_v<Message, T> ? Wire::Message
                                                              : Wire::Object;
        return {.Form = form,
                .LeastBytes = 1,
                .Size = sizeof(Ref<T>),
                .Accepts = [](const HolmvikSerializable& record) {
                    return dynamic_cast<const T*>(&record) != nullptr;
                }};
    }
};

template <class C>
inline constexpr ContainerOperations kSequenceOperations{
    .Look = [](const void* container) -> ContainerOperations::View {
        auto& c = *static_cast<C*>(const_cast<void*>(container));
        return {c.IsPresent(), c.Count(), reinterpret_cast<std::byte*>(c.data())};
    },
    .Make = [](void* container, int count) -> ContainerOperations::View {
        auto& c = *static_cast<C*>(container);
        c.Make(count);
        return {true, count, reinterpret_cast<std::byte*>(c.data())};
    },
    .Add = nullptr,
    .Reset = [](void* container) { static_cast<C*>(container)->Reset(); },
};

template <class T>
struct KindFor<Array<T>> {
    static constexpr Kind Make() {
        return {.Form = KindOf<T>.Form <= Wire::String ? Wire::PrimitiveArray : Wire::Array,
                .LeastBytes = 4,
                .Size = sizeof(Array<T>),
                .Stride = sizeof(T),
                .Member = &KindOf<T>,
                .Container = &kSequenceOperations<Array<T>>};
    }
};
template <class T>
struct KindFor<List<T>> {
    static constexpr Kind Make() {
        return {.Form = Wire::Collection,
                .LeastBytes = 4,
                .Size = sizeof(List<T>),
                .Stride = sizeof(T),
                .Member = &KindOf<T>,
                .Container = &kSequenceOperations<List<T>>};
    }
};

template <class T>
inline constexpr ContainerOperations kSetOperations{
    .Look = [](const void* container) -> ContainerOperations::View {
        auto& c = *static_cast<const Set<T>*>(container);
        return {c.IsPresent(), c.Count(), reinterpret_cast<std::byte*>(const_cast<T*>(c.begin()))};
    },
    .Make = [](void* container, int) -> ContainerOperations::View {
        static_cast<Set<T>*>(container)->Clear();
        return {true, 0, nullptr};
    },
    .Add =
        [](void* container, Filler& filler) {
            T member{};
            filler.Fill(KindOf<T>, &member);
            static_cast<Set<T>*>(container)->Add(std::move(member));
        },
    .Reset = [](void* container) { static_cast<Set<T>*>(container)->Reset(); },
};
template <class T>
struct KindFor<Set<T>> {
    static constexpr Kind Make() {
        return {.Form = Wire::Collection,
                .LeastBytes = 4,
                .Size = sizeof(Set<T>),
                .Stride = sizeof(T),
                .Member = &KindOf<T>,
                .Container = &kSetOperations<T>};
    }
};

/// For a Map<K, V>, or what can stand for one.
template <class C, class K, class V>
inline constexpr ContainerOperations kMapOperations{
    .Look = [](const void* container) -> ContainerOperations::View {
        auto& c = *static_cast<const C*>(container);
        return {c.IsPresent(), c.Count(),
                reinterpret_cast<std::byte*>(const_cast<std::pair<K, V>*>(c.Data()))};
    },
    .Make = [](void* container, int) -> ContainerOperations::View {
        static_cast<C*>(container)->Clear();
        return {true, 0, nullptr};
    },
    .Add =
        [](void* container, Filler& filler) {
            K key{};
            V value{};
            filler.Fill(KindOf<K>, &key);
            if constexpr (std::is_class_v<K> && !std::is_same_v<K, DateTime>) {
                if (!key) throw ArgumentNullException("Map contains null key");
            }
            filler.Fill(KindOf<V>, &value);
            static_cast<C*>(container)->Add(std::move(key), std::move(value));
        },
    .Reset = [](void* container) { static_cast<C*>(container)->Reset(); },
};
template <class K, class V>
struct KindFor<Map<K, V>> {
    static constexpr Kind Make() {
        using Pair = std::pair<K, V>;
        return {.Form = Wire::Map,
                .LeastBytes = 4,
                .Size = sizeof(Map<K, V>),
                .Stride = sizeof(Pair),
                .ValuePlace = offsetof(Pair, second),
                .Member = &KindOf<K>,
                .Value = &KindOf<V>,
                .Container = &kMapOperations<Map<K, V>, K, V>};
    }
};

}  // namespace detail
}  // namespace zarn
