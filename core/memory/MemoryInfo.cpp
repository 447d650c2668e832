/*
 * Reads the memory figures of the system from /proc and converts them to bytes and whole
 * megabytes. Figures that cannot be read stay at -1.
 */
#include "core/memory/MemoryInfo.h"

#include <fstream>

#include "core/logging/HVLogger.h"

namespace zarn {

MemoryInfo MemoryInfo::GetMemoryInfo(const std::string& root) {
    MemoryInfo info;
    std::ifstream file(root + "proc/meminfo");
    std::string name, unit;
    // Reading the rest of the line as the unit also copes with lines that have none, such as
    // HugePages_Total.
    for (std::int64_t kilobytes; file >> name >> kilobytes && std::getline(file, unit);) {
        if (name == "MemAvailable:") info.Available = kilobytes * 1024;
        if (name == "MemTotal:") info.Total = kilobytes * 1024;
    }
    std::int64_t reserve = 0;
    if (std::ifstream(root + "proc/sys/vm/min_free_kbytes") >> reserve) info.Threshold = reserve * 1024;
    if (info.Available < 0 || info.Total < 0)
        HVLogger::Error("The system does not tell how much memory it has");
    return info;
}

int MemoryInfo::ValueInMb(std::int64_t value) {
    // Passes the -1 of a missing figure through unchanged.
    if (value <= 0) return static_cast<int>(value);
    const std::int64_t megabytes = value / (1 << 20);
    return std::in_range<int>(megabytes) ? static_cast<int>(megabytes) : -1;
}

}  // namespace zarn
