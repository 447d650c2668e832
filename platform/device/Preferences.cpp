#include "platform/device/Preferences.h"

#include <nlohmann/json.hpp>

#include "platform/device/Application.h"
#include "platform/device/Files.h"
#include "platform/threads/Worker.h"
#include "platform/values/Failures.h"

namespace zarn {

using nlohmann::json;

namespace {

constexpr std::string_view kCannotSave = "The preferences cannot be saved";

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

/// One write at a time, for which no frame waits.
class Preferences::BackgroundWrite {
 public:
    bool IsRunning() const {
        return m_write.valid() && m_write.wait_for(Seconds(0)) != std::future_status::ready;
    }
    void Start(std::filesystem::path file, std::string bytes) {
        m_write = m_worker.Post([file = std::move(file), bytes = std::move(bytes)] {
            bool isWritten = false;
            Guarded(kCannotSave, [&] {
                WriteFile(file, bytes);
                isWritten = true;
            });
            return isWritten;
        });
    }
    /// Waits for the last write; says, once, whether it failed.
    bool HasFailed() { return m_write.valid() && !m_write.get(); }

 private:
    Worker m_worker;
    std::future<bool> m_write;
};

Preferences::Preferences(std::filesystem::path file)
    : m_file(std::move(file)), m_background(std::make_unique<BackgroundWrite>()) {
    std::optional<std::string> bytes;
    Guarded("The preferences cannot be read, and are left as they are", [&] {
        bytes = ReadFileIfThere(m_file);
        m_mayWrite = true;
    });
    const std::filesystem::path copy = m_file.string() + ".copy";
    std::error_code ignored;
    try {
        if (bytes) {
            m_values = Read(*bytes);
            std::filesystem::copy_file(m_file, copy, std::filesystem::copy_options::overwrite_existing,
                                       ignored);
        }
    } catch (...) {
        ReportFailure(std::current_exception(), "The preferences are damaged: " + m_file.string());
        std::filesystem::rename(m_file, m_file.string() + ".damaged", ignored);
        Guarded("The copy of the preferences is damaged, too", [&] {
            if (const std::optional<std::string> kept = ReadFile(copy)) m_values = Read(*kept);
        });
        NoteChange();
    }
    if (FrameLoop::Exists()) {
        m_everyFrame = FrameLoop::Current().Add(FramePoint::EndOfFrame, FrameOrder::Last,
                                                [this] { SaveChangesInBackground(); });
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
    if (m_background->HasFailed()) NoteChange();  // the disk may have room again
    if (m_mayWrite && !std::exchange(m_wasSaveTried, true)) Guarded(kCannotSave, [this] { Save(); });
}

void Preferences::SaveChangesInBackground() {
    if (!m_mayWrite || m_background->IsRunning() || std::exchange(m_wasSaveTried, true)) return;
    if (std::exchange(m_changed, false)) m_background->Start(m_file, Bytes());
}

// The file is a binary form of JSON: a text may hold any bytes, which JSON itself would refuse.
Preferences::Values Preferences::Read(const std::string& bytes) {
    FlatObjectCheck check;
    const json values =
        json::sax_parse(bytes, &check, json::input_format_t::cbor) ? json::from_cbor(bytes) : json();
    if (!values.is_object()) throw FormatException("The file does not hold named values");
    Values read;
    for (const auto& [key, value] : values.items()) {
        if (value.is_number_integer()) {
            read[key] = value.get<std::int32_t>();
        } else if (value.is_number_float()) {
            read[key] = value.get<float>();
        } else {
            read[key] = value.get<std::string>();
        }
    }
    return read;
}

void Preferences::Save() {
    m_changed |= m_background->HasFailed();
    if (!m_changed) return;
    if (!m_mayWrite) throw IOException("The preferences could not be read, so nothing is written over them");
    WriteFile(m_file, Bytes());
    m_changed = false;
}

std::string Preferences::Bytes() const {
    json values = json::object();
    for (const auto& [key, value] : m_values) {
        std::visit([&, &name = key](const auto& known) { values[name] = known; }, value);
    }
    const std::vector<std::uint8_t> bytes = json::to_cbor(values);
    return {bytes.begin(), bytes.end()};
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

}  // namespace zarn
