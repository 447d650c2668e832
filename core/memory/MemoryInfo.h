#pragma once
#include <cstdint>
#include <string>

namespace zarn {

/// The memory of the device in bytes; -1 where the system does not tell.
class MemoryInfo {
 public:
    std::int64_t Available = -1;
    std::int64_t Total = -1;
    std::int64_t Threshold = -1;  // the system counts as short of memory below it

    /// Reads /proc below `root`. Failures are logged.
    static MemoryInfo GetMemoryInfo(const std::string& root = "/");

    int AvailableInMb() const { return ValueInMb(Available); }
    int TotalInMb() const { return ValueInMb(Total); }
    int ThresholdInMb() const { return ValueInMb(Threshold); }

    /// -1 for what is too much for the result.
    static int ValueInMb(std::int64_t value);
};

}  // namespace zarn
