/*
 * Keeps the state of the running application and passes its changes on. Each change goes first to
 * the components of the scenes, if there are scenes, and then to the handlers of the event. Pause,
 * focus and quitting are passed on only when they really change. Addresses go through a check of
 * their scheme before UrlOpener gets them.
 */
#include "platform/device/Application.h"

#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>
#include <cstdlib>
#include <thread>

#include "platform/diagnostics/Console.h"
#include "platform/scene/Scenes.h"
#include "platform/values/Letters.h"

extern char** environ;

namespace zarn {
namespace {

/// Hands the address to the desktop, as an argument of its own: no shell reads it.
bool OpenOnDesktop(const std::string& address) {
    // The argument list wants writable characters, so both texts are copied.
    std::string program = "xdg-open", argument = address;
    char* arguments[] = {program.data(), argument.data(), nullptr};
    pid_t process = 0;
    if (posix_spawnp(&process, program.c_str(), nullptr, nullptr, arguments, environ) != 0) return false;
    // The child has to be waited for, or it would stay behind as a zombie; a thread does so
    // without holding up the caller. True therefore means that the program started, not that it
    // opened the address.
    std::thread([process] { waitpid(process, nullptr, 0); }).detach();
    return true;
}

/// Whether the text begins like "https:"; addresses of local files are not for others to open.
bool IsOutsideAddress(std::string_view address) {
    // Without a colon the scheme is the whole text, which the comparison of sizes refuses. That
    // keeps "--help" from reaching the desktop's program as an option.
    const std::string_view scheme = address.substr(0, address.find(':'));
    return scheme.size() < address.size() && !scheme.empty() && !EqualsIgnoringCase(scheme, "file") &&
           std::ranges::all_of(scheme, [](char c) { return IsLetterOrDigit(c) || c == '+' || c == '.'; });
}

}  // namespace

// The members are made in the order of their declaration: CacheFolder needs DataFolder, and Device
// needs Name, as the parameters are already moved from.
Application::Application(std::string name, std::filesystem::path dataFolder)
    : Name(std::move(name)),
      DataFolder(std::move(dataFolder)),
      CacheFolder(DataFolder / "cache"),
      UrlOpener(&OpenOnDesktop),
      Device(DeviceFacts::OfThisMachine(Name)) {
    std::error_code error;
    // Creates the data folder along the way. The returned bool is false for a folder that exists,
    // so only the error counts; the application runs on without the folder.
    if (std::filesystem::create_directories(CacheFolder, error); error) {
        Console::Report(LogType::Warning,
                        fmt::format("Nothing can be kept in {}: {}", DataFolder.string(), error.message()));
    }
}

std::filesystem::path Application::DefaultDataFolder(const std::string& name) {
    if (const char* folder = std::getenv("XDG_DATA_HOME"); folder && *folder) {
        return std::filesystem::path(folder) / name;
    }
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home ? home : ".") / ".local/share" / name;
}

void Application::SetPaused(bool paused) {
    // The new state is set before anyone hears of it, so handlers that ask IsPaused get the new
    // answer.
    if (std::exchange(m_paused, paused) == paused) return;
    if (Scenes::Exists()) Scenes::Current().SendPause(paused);
    PauseChanged.RaiseGuarded("A handler of the application's pause failed", paused);
}

void Application::SetFocus(bool focused) {
    if (std::exchange(m_focused, focused) == focused) return;
    if (Scenes::Exists()) Scenes::Current().SendFocus(focused);
    FocusChanged.RaiseGuarded("A handler of the application's focus failed", focused);
}

void Application::ReportLowMemory() {
    if (Scenes::Exists()) Scenes::Current().SendLowMemory();
    LowMemory.RaiseGuarded("A handler of low memory failed");
}

void Application::Quit() {
    // Set first, so a handler that calls Quit again does not start a second round.
    if (std::exchange(m_quitting, true)) return;
    if (Scenes::Exists()) Scenes::Current().SendQuit();
    Quitting.RaiseGuarded("A handler of the application's end failed");
}

bool Application::OpenUrl(const std::string& address) {
    return IsOutsideAddress(address) && UrlOpener && UrlOpener(address);
}

void PictureQuality::SetLevel(int level) {
    if (level < 0 || level >= static_cast<int>(m_levels.size())) {
        throw IndexOutOfRangeException("There is no such level of picture quality");
    }
    m_level = level;
}

}  // namespace zarn
