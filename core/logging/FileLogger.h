#pragma once
#include <memory>
#include <string>
#include <thread>

#include "platform/diagnostics/BackgroundFile.h"
#include "platform/reactive/Subscription.h"
#include "platform/values/Text.h"

namespace zarn {

/// Writes the log of this run into a file of its own, and deletes those that are older than ten days. Whoever
/// logs does not wait for the disk.
class FileLogger {
 public:
    static constexpr int FILE_STORAGE_TIME_IN_DAYS = 10;

    /// Without a name the file is called after the local time: "20240316_091502.log". Throws IOException.
    explicit FileLogger(const std::string& folder, const Text& name = {});

 private:
    std::shared_ptr<BackgroundFile> m_file;
    Subscription m_onLog, m_onError;
    std::jthread m_cleanUp;
};

}  // namespace zarn
