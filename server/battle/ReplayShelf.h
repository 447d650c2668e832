#pragma once
#include <deque>
#include <filesystem>

#include "server/web/WebHost.h"

namespace zarn::server {

/// The replays of the latest battles: in a folder, so that they outlive the servers, and on the content host.
class ReplayShelf {
 public:
    static constexpr std::size_t kKept = 50;

    ReplayShelf(std::filesystem::path folder, WebHost& web);

    /// An empty file is not kept.
    void Add(const std::string& battleId, std::span<const std::uint8_t> file);
    /// Absent where there is none.
    Text AddressOf(const std::string& battleId) const;

 private:
    void Publish(const std::string& fileName, std::span<const std::uint8_t> file);

    const std::filesystem::path m_folder;
    WebHost& m_web;
    std::deque<std::string> m_fileNames;  // the oldest first
};

}  // namespace zarn::server
