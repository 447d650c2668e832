#pragma once
#include <chrono>
#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/math/Math.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/values/Containers.h"
#include "platform/values/Enum.h"

namespace zarn {

struct Gradient;

/// What a data file says of an object, as JSON. The object's class names its members once:
///
///     struct DragSettings {
///         float Speed = 2;
///         Color Trail;
///         std::vector<Ease> Eases;
///         void DataParts(DataFields& data) {
///             data("Speed", Speed);
///             data("Trail", Trail);
///             data("Eases", Eases);
///         }
///     };
///
///     {"Speed": 2.5, "Trail": "#ffcc00", "Eases": ["Linear", "OutBack"]}
///
/// What the file leaves out keeps its value. A name that the class does not know and a value that does not
/// fit throw FormatException, which says where they stand. Templates and other assets are given by their
/// names, lengths of time in seconds, a Map as an object, and a Gradient as a list of colours. In a
/// template, "./Muzzle" is the nearest object of that name, mostly a child; the component redirects it in
/// OnCopied.
class DataFields {
 public:
    using Json = nlohmann::ordered_json;

    /// Hands the members of a JSON object to `read`, which must take all of them.
    static void ReadAll(const Json& object, const std::function<void(DataFields&)>& read);

    template <class T>
    void operator()(std::string_view name, T& member) {
        if (const Json* value = Take(name)) Within(name, [&] { Convert(*value, member); });
    }
    /// For a value with a setter: `if (const auto text = data.Get<std::string>("Text")) SetText(*text);`
    template <class T>
    std::optional<T> Get(std::string_view name) {
        std::optional<T> value;
        (*this)(name, value);
        return value;
    }
    /// The object whose components a template file is describing; null outside of one.
    static inline SceneObject* Described = nullptr;

    /// The value as it stands in the file; null when it is missing.
    const Json* Take(std::string_view name);

    /// Puts the place before the message of whatever `action` throws.
    static void Within(std::string_view place, const std::function<void()>& action);

    /// A class reads itself in `DataParts(DataFields&)`; an asset that has more forms than a name, in a
    /// static `FromData(const Json&)`.
    template <class T>
    static void Convert(const Json& json, T& value);
    static void Convert(const Json& json, bool& value);
    static void Convert(const Json& json, std::string& value);
    static void Convert(const Json& json, Color& value);
    static void Convert(const Json& json, Gradient& value);
    static void Convert(const Json& json, std::chrono::duration<double>& value);
    template <glm::length_t Size>
    static void Convert(const Json& json, glm::vec<Size, float>& value) {
        ReadNumbers(json, &value[0], Size);
    }
    template <class T>
    static void Convert(const Json& json, std::optional<T>& value) {
        Convert(json, value ? *value : value.emplace(T{}));
    }
    template <class T>
    static void Convert(const Json& json, std::vector<T>& values) {
        values.clear();
        ForEachItem(json, [&](const Json& item) { Convert(item, values.emplace_back()); });
    }
    template <class Key, class T>
    static void Convert(const Json& json, Map<Key, T>& values) {
        values.Clear();
        ForEachMember(json, std::is_integral_v<Key>, [&](const Json& name, const Json& item) {
            Key key{};
            Convert(name, key);
            Convert(item, values.Add(std::move(key), T{}));
        });
    }
    template <class T>
    static void Convert(const Json& json, std::shared_ptr<T>& asset) {
        if constexpr (requires { T::FromData(json); }) {
            asset = T::FromData(json);
        } else {
            asset = BuiltInResources::Current().Load<T>(TextOf(json));
        }
        if (!asset) ThrowNotFound(json);
    }
    template <class T>
    static void Convert(const Json& json, Live<T>& part) {
        SceneObject* object = ObjectNamed(TextOf(json));
        if constexpr (std::is_same_v<std::remove_const_t<T>, SceneObject>) {
            part = object;
        } else {
            part = object ? object->GetComponent<T>() : nullptr;
        }
        if (!part) ThrowNotFound(json);
    }

 private:
    explicit DataFields(const Json& object);
    void ThrowIfAnyIsLeft() const;

    static SceneObject* ObjectNamed(std::string_view name);
    static std::string TextOf(const Json& json);
    static double NumberOf(const Json& json);
    static std::int64_t WholeNumberOf(const Json& json);
    static void ReadNumbers(const Json& json, float* numbers, int count);
    static void ForEachItem(const Json& json, const std::function<void(const Json&)>& read);
    static void ForEachMember(const Json& json, bool namesAreNumbers,
                              const std::function<void(const Json& name, const Json& value)>& read);
    [[noreturn]] static void ThrowNotFound(const Json& name);

    const Json& m_object;
    std::vector<std::string_view> m_taken;
};

template <class T>
void DataFields::Convert(const Json& json, T& value) {
    if constexpr (requires(DataFields& data) { value.DataParts(data); }) {
        ReadAll(json, [&value](DataFields& data) { value.DataParts(data); });
    } else if constexpr (NamedEnum<T>) {
        const std::optional<T> member = EnumFromName<T>(TextOf(json));
        if (!member) ThrowNotFound(json);
        value = *member;
    } else if constexpr (std::is_floating_point_v<T>) {
        value = static_cast<T>(NumberOf(json));
    } else {
        value = static_cast<T>(WholeNumberOf(json));
    }
}

/// What files call "$Name", for code: `ThemeValue<Color>("Gold")`.
template <class T>
T ThemeValue(std::string_view name) {
    T value{};
    DataFields::Convert(BuiltInResources::Current().Theme().Value(name), value);
    return value;
}

}  // namespace zarn
