/*
 * Sends messages to standard error through a BackgroundFile, and passes reports on to one
 * replaceable listener and then to the subscribers of a shared event.
 */
#include "platform/diagnostics/Console.h"

#include <unistd.h>

#include <memory>
#include <mutex>
#include <utility>

#include "platform/diagnostics/BackgroundFile.h"

namespace zarn {
namespace {

std::mutex g_lock;
std::shared_ptr<const Console::Listener> g_listener;

}  // namespace

void Console::Print(std::string_view text) {
    // Never taken down, as destructors may print.
    static BackgroundFile& file = *new BackgroundFile(dup(STDERR_FILENO));
    file.Write(text, "\n");
}

void Console::Report(LogType type, std::string_view message) {
    Print(message);
    std::unique_lock lock(g_lock);
    // The copied pointer keeps the listener alive during the call even if it is replaced
    // meanwhile, and calling it unlocked lets it use SetListener without a deadlock.
    const auto listener = g_listener;
    lock.unlock();
    // SetListener(nullptr) stores an empty function, hence the second test.
    if (listener && *listener) (*listener)(type, message);
    Reported().Raise(type, message);
}

SharedEvent<LogType, std::string_view>& Console::Reported() {
    static auto& event = *new SharedEvent<LogType, std::string_view>;  // destructors may report
    return event;
}

Console::Listener Console::SetListener(Listener listener) {
    auto next = std::make_shared<const Listener>(std::move(listener));
    const std::lock_guard lock(g_lock);
    const auto previous = std::exchange(g_listener, std::move(next));
    return previous ? *previous : nullptr;
}

}  // namespace zarn
