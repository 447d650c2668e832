#include "server/battle/ReplayShelf.h"

#include "platform/device/Files.h"

namespace zarn::server {
namespace {

constexpr const char* kExtension = ".lgc";

std::string PublicName(const std::string& fileName) { return "replays/" + fileName; }

}  // namespace

ReplayShelf::ReplayShelf(std::filesystem::path folder, WebHost& web)
    : m_folder(std::move(folder)), m_web(web) {
    std::multimap<std::filesystem::file_time_type, std::filesystem::path> byAge;
    std::error_code noFolderYet;
    for (const auto& entry : std::filesystem::directory_iterator(m_folder, noFolderYet)) {
        if (entry.path().extension() == kExtension) byAge.emplace(entry.last_write_time(), entry.path());
    }
    for (const auto& [time, path] : byAge) {
        if (const auto file = ReadFile(path))
            Publish(path.filename(), std::vector<std::uint8_t>(file->begin(), file->end()));
    }
}

void ReplayShelf::Add(const std::string& battleId, std::span<const std::uint8_t> file) {
    if (file.empty()) return;
    const std::string fileName = battleId + kExtension;
    Publish(fileName, file);
    WriteFile(m_folder / fileName, std::string(file.begin(), file.end()));
}

void ReplayShelf::Publish(const std::string& fileName, std::span<const std::uint8_t> file) {
    m_web.Publish(PublicName(fileName), file);
    m_fileNames.push_back(fileName);
    if (m_fileNames.size() <= kKept) return;
    m_web.Withdraw(PublicName(m_fileNames.front()));
    std::error_code goneAlready;
    std::filesystem::remove(m_folder / m_fileNames.front(), goneAlready);
    m_fileNames.pop_front();
}

Text ReplayShelf::AddressOf(const std::string& battleId) const {
    const std::string fileName = battleId + kExtension;
    if (std::ranges::count(m_fileNames, fileName) == 0) return {};
    return m_web.ContentAddress() + PublicName(fileName);
}

}  // namespace zarn::server
