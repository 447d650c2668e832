/*
 * Fills DeviceFacts from uname, the environment and the text files that Linux keeps under /etc,
 * /proc and /sys. FirstLine and Field cut out the texts and Number makes them whole numbers; where
 * a source yields nothing, some facts have a substitute. BatteryLevel reads the power supplies
 * anew at each call.
 */
#include "platform/device/DeviceFacts.h"

#include <fmt/format.h>
#include <sys/socket.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cctype>
#include <charconv>
#include <cstdlib>
#include <filesystem>
#include <string_view>
#include <thread>

#include "platform/device/Files.h"
#include "platform/values/Digest.h"

namespace zarn {
namespace {

std::string FirstLine(const std::filesystem::path& path) {
    const std::string text = ReadFile(path).value_or("");
    return text.substr(0, text.find('\n'));
}

/// The value behind "name : value" or "name=value" in one of the system's own text files.
std::string Field(std::string_view text, std::string_view name) {
    for (std::size_t start = 0; start < text.size();) {
        const std::size_t end = std::min(text.find('\n', start), text.size());
        const std::string_view line = text.substr(start, end - start);
        start = end + 1;
        if (!line.starts_with(name)) continue;
        const std::size_t value = line.find_first_not_of("\t =:\"", name.size());
        if (value == line.npos || value == name.size()) continue;
        return std::string(line.substr(value, line.find_last_not_of("\" ") - value + 1));
    }
    return "";
}

// Reads as far as the text is a number: "2400.5" gives 2400, "8388608 kB" gives 8388608, and a
// text without a number 0.
int Number(std::string_view text) {
    double value = 0;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return static_cast<int>(value);
}

// Creating a socket is enough to learn whether the system knows the address family; nothing is
// connected.
bool SocketsSupport(int family) {
    const int connection = socket(family, SOCK_STREAM, 0);
    if (connection >= 0) close(connection);
    return connection >= 0;
}

/// 32 hexadecimal digits that belong to this machine and application, without giving the machine's own away.
std::string Identifier(const std::string& application) {
    return Sha256(application + FirstLine("/etc/machine-id")).substr(0, 32);
}

/// "en_GB.UTF-8" gives "en" and "GB".
void SetLocale(DeviceFacts& info) {
    std::string locale = "en_US";
    // Later names override earlier ones, so LC_ALL goes last. Values such as "C" or "POSIX" have
    // no underscore in third place and change nothing; the same condition makes both cuts below
    // stay within the text.
    for (const char* name : {"LANG", "LC_MESSAGES", "LC_ALL"}) {
        const char* value = std::getenv(name);
        if (value && std::isalpha(value[0]) && std::string_view(value).find('_') == 2) locale = value;
    }
    info.Language = locale.substr(0, 2);
    info.Country = locale.substr(3, 2);
}

}  // namespace

DeviceFacts DeviceFacts::OfThisMachine(const std::string& application) {
    DeviceFacts info;
    info.UniqueIdentifier = Identifier(application);
    SetLocale(info);

    // Zeroed, so that its texts are empty should uname fail.
    utsname system{};
    uname(&system);
    const std::string release = ReadFile("/etc/os-release").value_or("");
    info.Name = system.nodename;
    info.OSVersion = Field(release, "VERSION_ID");
    info.OperatingSystem = fmt::format("{} {}", Field(release, "PRETTY_NAME"), system.release);
    const std::string model = FirstLine("/sys/class/dmi/id/product_name");
    info.Model = model.empty() ? system.machine : model;

    const std::string processor = ReadFile("/proc/cpuinfo").value_or("");
    // hardware_concurrency may answer 0 when it does not know.
    info.ProcessorCount = static_cast<int>(std::max(1u, std::thread::hardware_concurrency()));
    info.ProcessorType = Field(processor, "model name");
    if (info.ProcessorType.empty()) info.ProcessorType = system.machine;
    info.ProcessorFrequency = Number(Field(processor, "cpu MHz"));
    // /proc/meminfo counts in kB: 8388608 becomes 8192 MB.
    info.SystemMemorySize = Number(Field(ReadFile("/proc/meminfo").value_or(""), "MemTotal")) / 1024;

    info.SocketSupportsIPv4 = SocketsSupport(AF_INET);
    info.SocketSupportsIPv6 = SocketsSupport(AF_INET6);
    return info;
}

float BatteryLevel() {
    std::error_code error;
    // With the error code, a missing folder gives an empty loop instead of an exception, and so
    // -1. Supplies without a capacity, such as a mains adapter, are passed over; a capacity of 85
    // gives 0.85.
    for (const auto& supply : std::filesystem::directory_iterator("/sys/class/power_supply", error)) {
        const std::string capacity = FirstLine(supply.path() / "capacity");
        if (!capacity.empty()) return static_cast<float>(Number(capacity)) / 100;
    }
    return -1;
}

}  // namespace zarn
