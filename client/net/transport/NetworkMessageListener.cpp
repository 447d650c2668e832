/*
 * Keeps frames in memory while it listens and writes them as lines of text when it stops. Starting
 * drops the old records and names the file, adding appends in the order of the calls, and stopping
 * turns the times into distances. One lock covers these steps, the writing of the file too, so a
 * thread that adds a message may wait for the disk.
 */
#include "client/net/transport/NetworkMessageListener.h"

#include "core/logging/HVLogger.h"
#include "core/text/ConvertUtils.h"
#include "core/time/DateText.h"
#include "core/time/TimeUtils.h"
#include "platform/device/Files.h"
#include "shared/wire/frames/SerializationManager.h"

namespace zarn::net {

// The time is taken once, so all recordings of one object share a folder.
NetworkMessageListener::NetworkMessageListener(const std::filesystem::path& projectFolder)
    : m_folder(projectFolder / "BotScenarios" / FormatDate(TimeUtils::GetDateTime(), "HH-mm-ss")) {}

void NetworkMessageListener::StartListening(std::string fileName) {
    const std::lock_guard lock(m_lock);
    m_records.clear();
    m_fileName = std::move(fileName);
    m_isListening = true;
}

void NetworkMessageListener::AddMessage(int messageTypeId, std::span<const std::uint8_t> frame,
                                        NetworkMessageType type) {
    const std::lock_guard lock(m_lock);
    if (!m_isListening) return;
    const std::string_view direction = type == NetworkMessageType::Received ? "RECEIVE" : "SEND";
    m_records.push_back({TimeUtils::GetMilliTicks(),
                         fmt::format("{};{}", direction, MessageUtils::GetMessageConstantName(messageTypeId)),
                         ConvertUtils::ToBase64String(frame)});
}

void NetworkMessageListener::StopListening() {
    const std::lock_guard lock(m_lock);
    if (!m_isListening) {
        throw InvalidOperationException(
            "NetworkMessageListener is trying to stop listening, while not started listening.");
    }
    m_isListening = false;
    std::string text;
    std::int64_t last = 0;
    for (const Record& record : m_records) {
        // Records at 5000 and 5020 give 5000 and 20, as the first has none before it.
        text += fmt::format("{};{};{}\n", record.Line, record.Time - last, record.Bytes);
        last = record.Time;
    }
    // A failure is only logged; the listening has ended by then, and the records stay until the
    // next start.
    try {
        std::filesystem::create_directories(m_folder);
        WriteFile(m_folder / m_fileName, text);
        m_fileName.clear();
    } catch (...) {
        HVLogger::Exception("Can't save NetworkMessageListener data to file.", std::current_exception());
    }
}

bool NetworkMessageListener::IsListening() const {
    const std::lock_guard lock(m_lock);
    return m_isListening;
}

}  // namespace zarn::net
