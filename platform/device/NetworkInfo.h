#pragma once
#include <functional>
#include <optional>
#include <string>

namespace zarn {

/// The connection that the device uses, in the numbers of the phone's system.
struct ActiveNetwork {
    static constexpr int Mobile = 0, Wifi = 1, Ethernet = 9;

    int Type = -1;
    int Subtype = 0;        // the kind of mobile network
    std::string ExtraInfo;  // the access point of a mobile network
};

class NetworkInfo {
 public:
    /// None while the device is offline. Throws where the system does not answer.
    static std::optional<ActiveNetwork> Active() { return Source(); }

    /// Looks the way out up in /proc and /sys below `root`.
    static std::optional<ActiveNetwork> OfKernel(const std::string& root = "/");

    /// Who is asked: the kernel, unless a phone or a test puts its own here.
    static std::function<std::optional<ActiveNetwork>()> Source;
};

}  // namespace zarn
