#pragma once
#include <cstdint>
#include <filesystem>
#include <mutex>
#include <span>
#include <string>
#include <vector>

#include "platform/values/Enum.h"

namespace zarn::net {

/// Records the frames of a connection for scenarios that bots play: one line for each message, with its
/// direction, its type, the milliseconds since the one before, and its bytes. Any thread may add messages.
class NetworkMessageListener {
 public:
    NESTED_ENUM(NetworkMessageType, Received, Sended)

    /// Files go to a new folder, named by the time, below "BotScenarios" in this one.
    explicit NetworkMessageListener(const std::filesystem::path& projectFolder);

    void StartListening(std::string fileName);
    /// Does nothing unless somebody listens.
    void AddMessage(int messageTypeId, std::span<const std::uint8_t> frame, NetworkMessageType type);
    /// Writes the file.
    void StopListening();
    bool IsListening() const;

 private:
    struct Record {
        std::int64_t Time;
        std::string Line;  // all but the time, which is relative
        std::string Bytes;
    };

    const std::filesystem::path m_folder;
    mutable std::mutex m_lock;
    std::vector<Record> m_records;
    std::string m_fileName;
    bool m_isListening = false;
};

}  // namespace zarn::net
