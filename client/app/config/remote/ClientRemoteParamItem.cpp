/*
 * Wraps one remote parameter: the constructor settles its id and name, while the data stays JSON
 * until a getter asks for a type. Plain values, lists and dictionaries are converted item by item
 * through Read, which accepts only the matching JSON kind. ParsedObject instead builds a whole
 * object and remembers it. A mismatch in any getter ends in Fail, which throws an HVException with
 * the parameter's name, id and value.
 */
#include "client/app/config/remote/ClientRemoteParamItem.h"

#include <nlohmann/json.hpp>

#include "core/logging/HVException.h"

namespace zarn {
namespace {

constexpr std::string_view kOwner = "ClientRemoteParams";
constexpr const char* kWrongKind = "The value is of another kind";

int IdOf(const JSON& parameter) {
    // A missing id is allowed and counts as 0; one that is there but does not read as an int
    // throws.
    if (!parameter.contains("id")) return 0;
    const std::optional<int> id = CustomParamObjectBase::Get<int>(parameter, "id");
    if (!id) throw FormatException("The id of a remote parameter is no number");
    return *id;
}

std::string NameOf(const JSON& parameter) {
    const auto name = parameter.find("name");
    // A missing name and one that is no string both become empty, which the constructor then
    // refuses.
    return name != parameter.end() && name->is_string() ? name->get<std::string>() : "";
}

}  // namespace

ClientRemoteParamItem::ClientRemoteParamItem(const JSON& paramDataObject)
    : Id(IdOf(paramDataObject)),
      Name(NameOf(paramDataObject)),
      m_data(
          std::make_unique<const JSON>(paramDataObject.contains("data") ? paramDataObject["data"] : JSON())) {
    // Checked after the members are set, so that the message can give the id.
    if (!Name.empty()) return;
    const std::string message =
        fmt::format("{0}::{1}() Incorrect param name (null or empty).", kOwner, "CheckDataCorrectOnInit");
    throw HVException(fmt::format("{} id: {}", message, Id), message);
}

// Defaulted here, where the JSON type is complete, as the unique_ptr needs for deleting it.
ClientRemoteParamItem::~ClientRemoteParamItem() = default;

template <class T>
T ClientRemoteParamItem::Read(const JSON& value) const {
    if constexpr (std::same_as<T, bool>) {
        if (!value.is_boolean()) Fail("GetValueBoolInternal", kWrongKind);
        return value.get<bool>();
    } else if constexpr (std::same_as<T, std::int64_t>) {
        // The library keeps large positive numbers as unsigned, and is_number_integer accepts
        // those too. Without this check 9223372036854775808 would turn negative.
        const bool isTooLarge = value.is_number_unsigned() && !std::in_range<T>(value.get<std::uint64_t>());
        if (!value.is_number_integer() || isTooLarge) Fail("GetValueLongInternal", kWrongKind);
        return value.get<T>();
    } else if constexpr (std::integral<T>) {
        // Read at full width first, then narrowed: 300 is a valid int but fails as a std::uint8_t.
        const auto number = Read<std::int64_t>(value);
        if (std::in_range<T>(number)) return static_cast<T>(number);
        Fail(std::same_as<T, int> ? "GetValueIntInternal" : "GetValueByteInternal",
             "The number is out of range");
    } else if constexpr (std::floating_point<T>) {
        // Whole numbers are refused here: 5.0 passes, 5 does not.
        if (!value.is_number_float()) Fail("GetValueDoubleInternal", kWrongKind);
        return value.get<T>();
    } else {
        // Text is the only type for which null is a value; the branches above refuse it.
        if (value.is_null()) return nullptr;
        if (!value.is_string()) Fail("GetValueStringInternal", kWrongKind);
        return value.get<std::string>();
    }
}

template <class T>
T ClientRemoteParamItem::GetValue() const {
    return Read<T>(*m_data);
}

template <class T>
std::optional<std::vector<T>> ClientRemoteParamItem::GetValueList() const {
    // Null data gives no list, while an empty array gives an empty one.
    if (m_data->is_null()) return std::nullopt;
    if (!m_data->is_array()) Fail("GetValueList<T>", kWrongKind);
    std::vector<T> values;
    for (const JSON& item : *m_data) values.push_back(Read<T>(item));
    return values;
}

template <class T>
std::optional<std::map<std::string, T>> ClientRemoteParamItem::GetValueDictionaryWithType() const {
    const JSON* object = GetValueDictionary();
    if (!object) return std::nullopt;
    std::map<std::string, T> values;
    for (const auto& entry : object->items()) values[entry.key()] = Read<T>(entry.value());
    return values;
}

// The template bodies are in this file, so other files can link only against the types
// instantiated here. A further type needs its own line below.
#define GETTERS(T)                                                                      \
    template T ClientRemoteParamItem::GetValue() const;                                 \
    template std::optional<std::vector<T>> ClientRemoteParamItem::GetValueList() const; \
    template std::optional<std::map<std::string, T>> ClientRemoteParamItem::GetValueDictionaryWithType() const
GETTERS(bool);
GETTERS(std::uint8_t);
GETTERS(int);
GETTERS(std::int64_t);
GETTERS(float);
GETTERS(double);
GETTERS(Text);

const JSON* ClientRemoteParamItem::GetValueDictionary() const {
    if (m_data->is_null()) return nullptr;
    if (!m_data->is_object()) Fail("GetValueDictionary<string, object>", kWrongKind);
    // Still owned by this item, so the pointer must not outlive it.
    return m_data.get();
}

auto ClientRemoteParamItem::ParsedObject(const std::type_info& type, Object (*make)()) const -> Object {
    if (m_data->is_null()) return nullptr;
    // Held through the parsing as well, so two threads asking at once do not both build the
    // object.
    const std::lock_guard lock(m_cacheLock);
    // There is room for one object, and its exact type must match: asking for A, then B, then A
    // parses three times.
    if (const auto* cached = m_parsedDataClassCache.get(); cached && typeid(*cached) == type) {
        return m_parsedDataClassCache;
    }
    try {
        if (!m_data->is_object()) throw InvalidCastException(kWrongKind);
        const Object object = make();
        // Where ParseFromJson returns false the cache is emptied and null is returned, so the next
        // call tries again.
        return m_parsedDataClassCache = object->ParseFromJson(*m_data) ? object : nullptr;
    } catch (const std::exception& failure) {
        // Fail throws, which is why no return follows. The original exception goes along as the
        // cause.
        Fail("GetValueObject<T>", failure, std::current_exception());
    }
}

void ClientRemoteParamItem::Fail(std::string_view method, std::string reason) const {
    const InvalidCastException inner(std::move(reason));
    Fail(method, inner, std::make_exception_ptr(inner));
}

void ClientRemoteParamItem::Fail(std::string_view method, const std::exception& inner,
                                 std::exception_ptr cause) const {
    // Null data is written as plain "(null)", other data with its JSON type and full content.
    const std::string value = m_data->is_null()
                                  ? "(null)"
                                  : fmt::format("(type: {0} data: {1})", m_data->type_name(), m_data->dump());
    const std::string message = fmt::format("{0}::{1}() {2}", kOwner, method, inner.what());
    throw HVException(fmt::format("{}. Param name: {} ({}) value: {}", message, Name, Id, value), message,
                      std::move(cause));
}

}  // namespace zarn
