#pragma once
#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "platform/reactive/Subscription.h"
#include "platform/values/Ambient.h"

namespace zarn {

/// Small values that the device keeps between runs: whole numbers, floats and texts, by name. A name has one
/// value, whatever its kind; asked for as another kind it counts as missing.
///
/// Changes are there for everybody at once, and set out for the disk at the end of the frame. Save waits
/// until they are there.
class Preferences : public Ambient<Preferences> {
 public:
    static constexpr const char* AmbientName = "preference store";

    /// Reads the file, and keeps a copy of it. One that is damaged is put aside under another name and
    /// reported, and the copy takes its place. One that cannot be read at all is reported and stays as it is;
    /// this run's changes are then not kept.
    explicit Preferences(std::filesystem::path file);
    ~Preferences();

    void SetInt(std::string_view key, std::int32_t value) { Set(key, value); }
    void SetFloat(std::string_view key, float value) { Set(key, value); }
    void SetText(std::string_view key, std::string value) { Set(key, std::move(value)); }

    std::int32_t GetInt(std::string_view key, std::int32_t otherwise = 0) const {
        return Get(key, otherwise);
    }
    float GetFloat(std::string_view key, float otherwise = 0) const { return Get(key, otherwise); }
    std::string GetText(std::string_view key, std::string otherwise = "") const {
        return Get(key, std::move(otherwise));
    }

    bool Has(std::string_view key) const { return m_values.contains(key); }
    void Delete(std::string_view key);
    /// Throws IOException, also where the file could not be read.
    void Save();

 private:
    using Value = std::variant<std::int32_t, float, std::string>;
    using Values = std::map<std::string, Value, std::less<>>;

    static Values Read(const std::string& bytes);
    void NoteChange();
    /// A disk that refuses is reported once for each change.
    void SaveChanges();
    void SaveChangesInBackground();
    std::string Bytes() const;
    void Set(std::string_view key, Value value);
    template <class T>
    T Get(std::string_view key, T otherwise) const {
        const auto found = m_values.find(key);
        const T* value = found == m_values.end() ? nullptr : std::get_if<T>(&found->second);
        return value ? *value : std::move(otherwise);
    }

    const std::filesystem::path m_file;
    Values m_values;
    bool m_mayWrite = false;
    bool m_changed = false;
    bool m_wasSaveTried = false;  // since the last change
    class BackgroundWrite;
    std::unique_ptr<BackgroundWrite> m_background;
    Subscription m_everyFrame, m_onPause;
};

}  // namespace zarn
