/*
 * Turns JSON into values strictly: a name in an object that nobody asked for is an error, not
 * ignored. ReadAll wraps an object, lets the callback take its fields and then looks for names
 * left over. The Convert functions each turn one JSON value into a C++ value and throw if it does
 * not fit. Within adds the place to a failure on its way out.
 */
#include "platform/scene/DataFields.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "platform/math/Curve.h"
#include "platform/scene/FindNearest.h"

namespace zarn {

DataFields::DataFields(const Json& object) : m_object(object) {
    if (!object.is_object()) throw FormatException("There must be an object here, in braces");
    m_taken.reserve(object.size());
}

void DataFields::ReadAll(const Json& object, const std::function<void(DataFields&)>& read) {
    DataFields fields(object);
    read(fields);
    fields.ThrowIfAnyIsLeft();
}

const DataFields::Json* DataFields::Take(std::string_view name) {
    const auto found = m_object.find(name);
    if (found == m_object.end()) return nullptr;
    m_taken.push_back(found.key());
    return &*found;
}

void DataFields::Within(std::string_view place, const std::function<void()>& action) {
    const std::string kept(place);  // it may be the name of an object that a failure destroys
    try {
        action();
    } catch (const std::exception& failure) {
        // Nested calls build a path: "FontSize" inside "Title" gives "Title: FontSize: ...". Any
        // standard exception leaves as a FormatException, with the first one kept inside.
        throw FormatException(kept + ": " + failure.what(), std::current_exception());
    }
}

SceneObject* DataFields::ObjectNamed(std::string_view name) {
    // "./Level" searches for "Level" around the object being described, and gives null if there is
    // none; other names are templates.
    if (!name.starts_with("./")) return BuiltInResources::Current().LoadTemplate(name);
    return Described ? FindAround(Described->GetTransform(), name.substr(2)) : nullptr;
}

void DataFields::ThrowIfAnyIsLeft() const {
    for (const auto& [name, value] : m_object.get_ref<const Json::object_t&>()) {
        // With "Speed" taken, a misspelt "Sped" beside it is reported here.
        if (std::ranges::find(m_taken, name) == m_taken.end()) {
            throw FormatException("There is no '" + name + "' to set");
        }
    }
}

void DataFields::ThrowNotFound(const Json& name) {
    throw FormatException("There is no '" + TextOf(name) + "'");
}

std::string DataFields::TextOf(const Json& json) { return json.get<std::string>(); }

double DataFields::NumberOf(const Json& json) { return json.get<double>(); }

std::int64_t DataFields::WholeNumberOf(const Json& json) {
    // Without this check the conversion would cut 1.5 down to 1. A number written as 1.0 is
    // refused too.
    if (!json.is_number_integer()) throw FormatException("This must be a whole number");
    return json.get<std::int64_t>();
}

void DataFields::ReadNumbers(const Json& json, float* numbers, int count) {
    // The caller's array must have room for `count` numbers; a shorter or longer list throws
    // before anything is written.
    if (!json.is_array() || std::ssize(json) != count) {
        throw FormatException(fmt::format("There must be {} numbers here", count));
    }
    for (const Json& number : json) *numbers++ = number.get<float>();
}

void DataFields::ForEachItem(const Json& json, const std::function<void(const Json&)>& read) {
    // A single value counts as a list of one.
    if (!json.is_array()) return read(json);
    for (const Json& item : json) read(item);
}

void DataFields::ForEachMember(const Json& json, bool namesAreNumbers,
                               const std::function<void(const Json&, const Json&)>& read) {
    // The temporary DataFields is there for its constructor's check that this is an object.
    for (const auto& [name, value] : DataFields(json).m_object.items()) {
        // Names in JSON are always text, so a number such as "3" has to be parsed out of its name.
        Within(name, [&] { read(namesAreNumbers ? Json::parse(name) : Json(name), value); });
    }
}

void DataFields::Convert(const Json& json, bool& value) { json.get_to(value); }

void DataFields::Convert(const Json& json, std::string& value) { json.get_to(value); }

void DataFields::Convert(const Json& json, std::chrono::duration<double>& value) {
    value = std::chrono::duration<double>(NumberOf(json));
}

void DataFields::Convert(const Json& json, Color& value) {
    const std::optional<Color> color = ParseColor(TextOf(json));
    if (!color) ThrowNotFound(json);
    value = *color;
}

void DataFields::Convert(const Json& json, Gradient& value) {
    std::vector<Color> colors;
    Convert(json, colors);
    value = {};
    // Three colours give 2 steps and the times 0, 0.5 and 1. For a single colour the lower bound
    // of 1 avoids dividing by zero, and its time is 0.
    const float steps = std::max(static_cast<float>(colors.size()) - 1, 1.0f);
    for (const Color& color : colors) {
        // The size before the push is the index of this colour.
        const float time = static_cast<float>(value.Colors.size()) / steps;
        value.Colors.push_back({color, time});
        value.Alphas.push_back({color.A, time});
    }
}

}  // namespace zarn
