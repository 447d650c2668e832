#pragma once
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/parameters/ParamName.h"
#include "core/text/Secrets.h"
#include "core/text/ToText.h"
#include "platform/values/DateTime.h"
#include "platform/values/Enum.h"
#include "platform/values/Exception.h"

namespace zarn {

template <class T>
concept WholeNumber = std::integral<T> && !std::same_as<T, bool>;

/// Which values go with a name of that kind.
template <ParamKind kind, class T>
concept ParamOf = kind == ParamKind::Text || (kind == ParamKind::Flag && std::same_as<T, bool>) ||
                  (kind == ParamKind::Number && WholeNumber<T>) ||
                  (kind == ParamKind::Fraction && std::is_arithmetic_v<T>) ||
                  (kind == ParamKind::Date && std::same_as<T, DateTime>);

/// One detail of a log entry, a failure or a client event. The value becomes text where the pair is made, so
/// that nobody who prints, stores or sends it needs to know its type.
struct ParamsPair {
    CONSTANTS(TYPE_STRING = 1, TYPE_INTEGER = 2, TYPE_DOUBLE = 3, TYPE_DATE = 4, TYPE_BOOLEAN = 5)

    std::string Key;
    std::string Value;
    int Type = TYPE_STRING;

    ParamsPair() = default;
    ParamsPair(std::string key, std::string value, int type)
        : Key(std::move(key)), Value(std::move(value)), Type(type) {}

    template <ParamKind kind, class T>
        requires ParamOf<kind, T>
    ParamsPair(ParamName<kind> name, const T& value) : Key(name.Key) {
        if constexpr (kind == ParamKind::Text) {
            Set(ToText(value));
        } else if constexpr (kind == ParamKind::Fraction) {
            Set(static_cast<double>(value));
        } else {
            SetByType(value);
        }
    }
    /// With a free name the value's type tells the kind.
    template <class T>
    ParamsPair(std::string_view key, const T& value) : Key(key) {
        SetByType(value);
    }

    /// The value as a log may show it: tokens and passwords are masked.
    std::string_view ShownValue() const { return IsSecretName(Key) ? "***" : std::string_view(Value); }
    /// The value as it may be stored and sent: secrets within it are masked, too.
    std::string ValueWithoutSecrets() const {
        std::string value(ShownValue());
        MaskSecrets(value);
        return value;
    }
    std::string ToString() const;

    /// "String", "Int32", "Double", "DateTime" or "Boolean".
    static std::string GetTypeName(int type);

    friend bool operator==(const ParamsPair&, const ParamsPair&) = default;

 private:
    template <class T>
    void SetByType(const T& value) {
        if constexpr (std::same_as<T, bool> || std::same_as<T, DateTime>) {
            Set(value);
        } else if constexpr (std::integral<T>) {
            Set(static_cast<std::int64_t>(value));
        } else if constexpr (std::floating_point<T>) {
            Set(static_cast<double>(value));
        } else {
            Set(ToText(value));
        }
    }
    void Set(const Text& value);
    void Set(bool value);
    void Set(std::int64_t value);
    void Set(double value);
    void Set(DateTime value);
};

/// The details, in the order in which they were added; the same key may stand there twice. A list without
/// pairs and no list at all mean the same.
///
///     HVLogger::Error("Download failed", {{CEParamNameS::Url, url}, {CEParamNameI::Attempt, attempt}});
class ParamsPairList : public std::vector<ParamsPair> {
 public:
    ParamsPairList() = default;
    ParamsPairList(std::initializer_list<ParamsPair> pairs) : vector(pairs) {}

    template <class Name, class T>
    void Add(Name&& name, const T& value) {
        emplace_back(std::forward<Name>(name), value);
    }
    /// For parameters that come with names of their own; throws OverflowException for an unsigned number
    /// that no signed one can hold.
    template <class T>
    void AddUnsafe(std::string_view key, const T& value) {
        if constexpr (WholeNumber<T>) {
            if (!std::in_range<std::int64_t>(value)) throw OverflowException("The value is too large");
        }
        Add(key, value);
    }
    /// Takes the first pair of that name out and adds the new one at the end.
    template <ParamKind kind, class T>
    void AddWithReplace(ParamName<kind> name, const T& value) {
        TryToRemoveKey(name.Key);
        Add(name, value);
    }
    /// Adds what an optional or a pointer holds, if it holds anything.
    template <ParamKind kind, class T>
    void AddOnlyNotNull(ParamName<kind> name, const T& value) {
        if (value) Add(name, *value);
    }
    void AddOnlyNotNull(CEParamNameS::Name name, const Text& value) {
        if (value) Add(name, value);
    }
    void TryToRemoveKey(std::string_view key);

    /// The first pair of that name, or null.
    const ParamsPair* TryGetParameter(std::string_view name) const;

    // The value of the first pair whose key is the text of `key`.

    /// Absent when there is none.
    template <class Key>
    Text TryGetPairValue(const Key& key) const {
        const ParamsPair* pair = TryGetParameter(ToText(key));
        return pair ? Text(pair->Value) : Text();
    }
    template <class Key>
    std::string GetPairValue(const Key& key) const {
        const Text value = TryGetPairValue(key);
        if (!value) throw ArgumentException(fmt::format("The key is not find (key={})", ToText(key)));
        return value.Str();
    }
    template <class Key>
    Text GetPairValueSafe(const Key& key, const Text& defaultValue) const {
        const Text value = TryGetPairValue(key);
        return value ? value : defaultValue;
    }

    /// "Url='a', Count=3"
    std::string ToString() const;
};

}  // namespace zarn
