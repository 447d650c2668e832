#pragma once
#include <filesystem>

namespace zarn {

/// Where this run keeps the account, the cache and the logs. A folder that takes nothing is warned of, once;
/// the run then works on a temporary copy of it, which ends with this object. Where others play, too, it must
/// not be forgotten: that throws IOException.
class DataFolder {
 public:
    DataFolder(std::filesystem::path wanted, bool mayBeForgotten);
    ~DataFolder();
    DataFolder(const DataFolder&) = delete;

    const std::filesystem::path& Path() const { return m_path; }
    bool IsTemporary() const { return m_isTemporary; }
    /// For one game at a time: each writes its account over that of the other. Throws IOException where
    /// another one runs; the servers alone do not count.
    void Claim();

 private:
    DataFolder() = default;

    std::filesystem::path m_path;
    bool m_isTemporary = false;
    int m_claim = -1;
};

}  // namespace zarn
