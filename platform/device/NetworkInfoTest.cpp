#include "platform/device/NetworkInfo.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "platform/testing/TestFolder.h"

namespace zarn {
namespace {

TEST(NetworkInfoTest, TheKernelKnowsTheWayOut) {
    const TestFolder folder;
    const std::string root = folder.Path.string() + "/";
    EXPECT_FALSE(NetworkInfo::OfKernel(root));
    std::filesystem::create_directories(root + "proc/net");
    std::filesystem::create_directories(root + "sys/class/net/wlan0/wireless");
    std::ofstream(root + "proc/net/route")
        << "Iface\tDestination\tGateway\tFlags\tRefCnt\tUse\tMetric\tMask\n"
           "eth0\t00000000\t010200C0\t0003\t0\t0\t600\t00000000\n"
           "eth1\t000200C0\t00000000\t0001\t0\t0\t0\t00FFFFFF\n"
           "wlan0\t00000000\t010200C0\t0003\t0\t0\t100\t00000000\n";
    EXPECT_EQ(NetworkInfo::OfKernel(root)->Type, ActiveNetwork::Wifi);
}

}  // namespace
}  // namespace zarn
