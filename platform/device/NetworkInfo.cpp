#include "platform/device/NetworkInfo.h"

#include <filesystem>
#include <fstream>
#include <limits>
#include <sstream>

namespace zarn {
namespace {

/// The interface through which packets leave that have no nearer way; empty when there is none.
std::string DefaultInterface(const std::string& root) {
    std::ifstream routes(root + "proc/net/route");
    std::string best;
    int bestMetric = std::numeric_limits<int>::max();
    for (std::string line; std::getline(routes, line);) {
        std::istringstream fields(line);
        std::string name, destination, gateway, flags, references, use;
        int metric = 0;
        fields >> name >> destination >> gateway >> flags >> references >> use >> metric;
        if (!fields || destination != "00000000" || metric >= bestMetric) continue;
        best = name;
        bestMetric = metric;
    }
    return best;
}

int TypeOf(const std::string& root, const std::string& interface) {
    if (std::filesystem::exists(root + "sys/class/net/" + interface + "/wireless"))
        return ActiveNetwork::Wifi;
    const bool isModem = interface.starts_with("wwan") || interface.starts_with("ppp");
    return isModem ? ActiveNetwork::Mobile : ActiveNetwork::Ethernet;
}

}  // namespace

std::function<std::optional<ActiveNetwork>()> NetworkInfo::Source = [] { return OfKernel(); };

std::optional<ActiveNetwork> NetworkInfo::OfKernel(const std::string& root) {
    const std::string interface = DefaultInterface(root);
    if (interface.empty()) return std::nullopt;
    return ActiveNetwork{.Type = TypeOf(root, interface)};
}

}  // namespace zarn
