#pragma once
#include <cstdint>
#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <vector>

#include "platform/values/Enum.h"
#include "platform/values/Text.h"

namespace zarn {

using JSON = nlohmann::ordered_json;

/// A remote parameter with several fields. Its readers never throw: a field that is missing, cannot be
/// converted or does not pass the filter has no value.
///
///     bool ParseFromJson(const JSON& json) override {
///         Attempts = Get<int>(json, "attempts", [](int count) { return count > 0; }).value_or(3);
///         return true;
///     }
class CustomParamObjectBase {
 public:
    virtual ~CustomParamObjectBase() = default;
    /// Says whether it took its fields.
    virtual bool ParseFromJson(const JSON& json) = 0;

    /// For bool, int, std::int64_t, std::uint64_t, float and std::string. Numbers, switches and texts convert
    /// into each other; a fraction is rounded.
    template <class T>
    static std::optional<T> Get(const JSON& json, std::string_view fieldName,
                                const std::function<bool(T)>& filter = nullptr);
    /// Absent also where it is empty.
    static Text GetString(const JSON& json, std::string_view fieldName);
    /// By the exact name of a member.
    template <NamedEnum E>
    static std::optional<E> GetEnum(const JSON& json, std::string_view fieldName) {
        return EnumFromName<E>(GetString(json, fieldName));
    }
    /// Null where the field is no object.
    static const JSON* GetInternalJSON(const JSON& json, std::string_view fieldName);
    /// Empty where the field is no list.
    template <class T>
    static std::optional<std::vector<T>> GetArray(const JSON& json, std::string_view fieldName);

    // For enums that are given by their numbers.

    template <class E>
    static E CastTypeFromInt(const JSON& json, std::string_view fieldName, E defaultValue) {
        return static_cast<E>(Get<int>(json, fieldName).value_or(static_cast<int>(defaultValue)));
    }
    template <class E>
    static std::optional<std::vector<E>> GetTypedArray(const JSON& json, std::string_view fieldName) {
        const std::optional<std::vector<int>> numbers = GetArray<int>(json, fieldName);
        if (!numbers) return std::nullopt;
        std::vector<E> members;
        for (const int number : *numbers) members.push_back(static_cast<E>(number));
        return members;
    }
};

}  // namespace zarn
