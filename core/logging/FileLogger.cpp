#include "core/logging/FileLogger.h"

#include <filesystem>

#include "core/files/FileUtils.h"
#include "core/logging/HVLogger.h"
#include "core/time/DateText.h"
#include "core/time/TimeUtils.h"

namespace zarn {
namespace {

/// What cannot be deleted stays for the next run.
void DeleteOldFiles(const std::string& folder) {
    const auto oldest = std::filesystem::file_time_type::clock::now() -
                        std::chrono::days(FileLogger::FILE_STORAGE_TIME_IN_DAYS);
    std::error_code error;
    for (std::filesystem::directory_iterator file(folder, error), end; file != end; file.increment(error)) {
        if (file->is_regular_file(error) && file->last_write_time(error) <= oldest && !error) {
            std::filesystem::remove(file->path(), error);
        }
    }
}

}  // namespace

FileLogger::FileLogger(const std::string& folder, const Text& name) {
    std::error_code error;  // a folder that cannot be made is one that no file can be created in
    std::filesystem::create_directories(folder, error);
    constexpr int kMaxAttempts = 1024;
    const std::string baseName =
        name.IsEmpty() ? FormatDate(TimeUtils::GetDateTime(), "yyyyMMdd_HHmmss") : name.Str();
    m_file = std::make_shared<BackgroundFile>(
        FileUtils::CreateFileWithUniqueName(folder, FileUtils::GetFileName(baseName) + ".log", kMaxAttempts)
            .Descriptor);

    // The handlers hold the file: one may still run on another thread when the logger goes.
    m_onLog = HVLogger::OnLogPushed().Subscribe(
        [file = m_file](std::string_view line) { file->Write(line, "\n"); });
    m_onError = HVLogger::OnErrorPushed().Subscribe(
        [file = m_file](const PushedError& error) { file->Write(error.FormattedTime, error.Message, "\n"); });
    m_cleanUp = std::jthread([folder] { DeleteOldFiles(folder); });
}

}  // namespace zarn
