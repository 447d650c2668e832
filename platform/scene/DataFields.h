#pragma once
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/math/Math.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/values/Enum.h"

namespace zarn {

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
/// names.
class DataFields {
 public:
    using Json = nlohmann::ordered_json;

    /// Hands the members of a JSON object to `read`, which must take all of them.
    template <class Read>
    static void ReadAll(const Json& object, const Read& read) {
        DataFields fields(object);
        read(fields);
        fields.ThrowIfAnyIsLeft();
    }

    template <class T>
    void operator()(std::string_view name, T& member) {
        if (const Json* value = Take(name)) Within(name, [&] { Convert(*value, member); });
    }
    /// For a value with a setter: `if (const auto text = data.Get<std::string>("Text")) SetText(*text);`
    template <class T>
    std::optional<T> Get(std::string_view name) {
        std::optional<T> value;
        if (m_object.contains(name)) (*this)(name, value.emplace());
        return value;
    }

    /// The value as it stands in the file; null when it is missing.
    const Json* Take(std::string_view name);

    /// Puts the place before the message of whatever `action` throws.
    template <class Action>
    static void Within(std::string_view place, const Action& action) {
        try {
            action();
        } catch (const std::exception& failure) {
            throw FormatException(std::string(place) + ": " + failure.what(), std::current_exception());
        }
    }

 private:
    explicit DataFields(const Json& object);

    void ThrowIfAnyIsLeft() const;

    template <class T>
    static void Convert(const Json& json, T& value);
    static void Convert(const Json& json, Color& value);
    template <glm::length_t Size>
    static void Convert(const Json& json, glm::vec<Size, float>& value) {
        const auto numbers = json.get<std::array<float, Size>>();
        std::ranges::copy(numbers, &value[0]);
    }
    template <class T>
    static void Convert(const Json& json, std::vector<T>& values) {
        values.clear();
        for (const Json& item : json) Convert(item, values.emplace_back());
    }
    template <class T>
    static void Convert(const Json& json, std::shared_ptr<T>& asset) {
        asset = BuiltInResources::Current().Load<T>(json.get<std::string>());
        if (!asset) ThrowNotFound(json);
    }
    template <class T>
    static void Convert(const Json& json, Live<T>& part) {
        SceneObject* object = BuiltInResources::Current().LoadTemplate(json.get<std::string>());
        if constexpr (std::is_same_v<std::remove_const_t<T>, SceneObject>) {
            part = object;
        } else {
            part = object ? object->GetComponent<T>() : nullptr;
        }
        if (!part) ThrowNotFound(json);
    }
    [[noreturn]] static void ThrowNotFound(const Json& name);

    const Json& m_object;
    std::vector<std::string_view> m_taken;
};

template <class T>
void DataFields::Convert(const Json& json, T& value) {
    if constexpr (requires(DataFields& data) { value.DataParts(data); }) {
        ReadAll(json, [&value](DataFields& data) { value.DataParts(data); });
    } else if constexpr (NamedEnum<T>) {
        const std::optional<T> member = EnumFromName<T>(json.get<std::string>());
        if (!member) ThrowNotFound(json);
        value = *member;
    } else {
        if (std::is_integral_v<T> && !std::is_same_v<T, bool> && !json.is_number_integer()) {
            throw FormatException("This must be a whole number");
        }
        json.get_to(value);
    }
}

}  // namespace zarn
