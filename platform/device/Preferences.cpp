#include "platform/device/Preferences.h"

#include <nlohmann/json.hpp>

#include "platform/device/Application.h"
#include "platform/device/Files.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/values/Failures.h"

namespace zarn {

using nlohmann::json;

namespace {

/// Looks whether bytes hold one object of plain values, and stops at the first thing inside another: the
/// parser would follow a nesting to the end of the stack.
class FlatObjectCheck : public nlohmann::detail::json_sax_acceptor<json> {
 public:
    bool start_object(std::size_t) { return !std::exchange(m_isInside, true); }
    bool start_array(std::size_t) { return false; }

 private:
    bool m_isInside = false;
};

}  // namespace

Preferences::Preferences(std::filesystem::path file) : m_file(std::move(file)) {
    try {
        Read();
    } catch (...) {
        ReportFailure(std::current_exception(), "The preferences are damaged: " + m_file.string());
        m_values.clear();
        std::error_code error;
        std::filesystem::rename(m_file, m_file.string() + ".damaged", error);
    }
    if (FrameLoop::Exists()) {
        m_everyFrame =
            FrameLoop::Current().Add(FramePoint::EndOfFrame, FrameOrder::Last, [this] { SaveChanges(); });
    }
    if (Application::Exists()) {  // a paused application may be ended without another frame
        m_onPause = Application::Current().PauseChanged.Subscribe([this](bool) { SaveChanges(); });
    }
}

Preferences::~Preferences() { SaveChanges(); }

void Preferences::NoteChange() {
    m_changed = true;
    m_wasSaveTried = false;
}

void Preferences::SaveChanges() {
    if (!std::exchange(m_wasSaveTried, true)) Guarded("The preferences cannot be saved", [this] { Save(); });
}

// The file is a binary form of JSON: a text may hold any bytes, which JSON itself would refuse.
void Preferences::Read() {
    const std::optional<std::string> bytes = ReadFile(m_file);
    if (!bytes) return;
    FlatObjectCheck check;
    const json values =
        json::sax_parse(*bytes, &check, json::input_format_t::cbor) ? json::from_cbor(*bytes) : json();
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
    if (const auto found = m_values.find(key); found != m_values.end() && found->second == value) return;
    m_values.insert_or_assign(std::string(key), std::move(value));
    NoteChange();
}

void Preferences::Delete(std::string_view key) {
    const auto found = m_values.find(key);
    if (found == m_values.end()) return;
    m_values.erase(found);
    NoteChange();
}

void Preferences::DeleteAll() {
    if (!m_values.empty()) NoteChange();
    m_values.clear();
}

}  // namespace zarn
