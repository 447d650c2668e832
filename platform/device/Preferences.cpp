#include "platform/device/Preferences.h"

#include <nlohmann/json.hpp>

#include "platform/device/Files.h"
#include "platform/values/Failures.h"

namespace zarn {

using nlohmann::json;

Preferences::Preferences(std::filesystem::path file) : m_file(std::move(file)) {
    try {
        Read();
    } catch (...) {
        ReportFailure(std::current_exception(), "The preferences are damaged: " + m_file.string());
        m_values.clear();
        std::error_code error;
        std::filesystem::rename(m_file, m_file.string() + ".damaged", error);
    }
}

Preferences::~Preferences() {
    Guarded("The preferences are lost", [this] { Save(); });
}

// The file is a binary form of JSON: a text may hold any bytes, which JSON itself would refuse.
void Preferences::Read() {
    const std::optional<std::string> bytes = ReadFile(m_file);
    if (!bytes) return;
    const json values = json::from_cbor(*bytes);
    if (!values.is_object()) throw FormatException("The file does not hold named values");
    for (const auto& [key, value] : values.items()) {
        if (value.is_number_integer()) {
            m_values[key] = value.get<std::int32_t>();
        } else if (value.is_number_float()) {
            m_values[key] = value.get<float>();
        } else {
            m_values[key] = value.get<std::string>();
        }
    }
}

void Preferences::Save() {
    if (!m_changed) return;
    json values = json::object();
    for (const auto& [key, value] : m_values) {
        std::visit([&, &name = key](const auto& known) { values[name] = known; }, value);
    }
    const std::vector<std::uint8_t> bytes = json::to_cbor(values);
    WriteFile(m_file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    m_changed = false;
}

void Preferences::Set(std::string_view key, Value value) {
    m_values.insert_or_assign(std::string(key), std::move(value));
    m_changed = true;
}

void Preferences::Delete(std::string_view key) {
    const auto found = m_values.find(key);
    if (found == m_values.end()) return;
    m_values.erase(found);
    m_changed = true;
}

void Preferences::DeleteAll() {
    m_changed = m_changed || !m_values.empty();
    m_values.clear();
}

}  // namespace zarn
