#pragma once
#include <gtest/gtest.h>

#include <fstream>

#include "client/battle/testing/BadLine.h"
#include "client/battle/testing/BattleCalls.h"
#include "client/battle/testing/TestBattleClient.h"
#include "platform/device/Files.h"
#include "platform/testing/SecondProcess.h"
#include "shared/protocol/session/HostAddress.h"

namespace zarn::view {

inline void WaitFor(const std::function<bool()>& isReached) {
    for (const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(90); !isReached();
         std::this_thread::sleep_for(std::chrono::milliseconds(10))) {
        if (std::chrono::steady_clock::now() > end) throw TimeoutException("The players do not get there");
    }
}

/// A whole client that plays a battle in a process of its own: this program, running AsPlayer. It takes
/// wishes ("cheat", "surrender") from files in its folder, and adds lines to others: "side", "checksums",
/// "news", "errors", "log", and "differences" of its views after a resumption.
class PlayerProcess {
 public:
    static constexpr int kTickLength = 20;
    static constexpr const char *kServersVariable = "ZARN_TEST_SERVERS", *kCallVariable = "ZARN_TEST_CALL";

    PlayerProcess(std::filesystem::path folder, const server::StandIn& servers,
                  const GoToBattleNotification& call, std::chrono::milliseconds delay)
        : Line(call.HostAddresses[0]->Port, delay),
          m_folder(std::move(folder)),
          m_variables{"ZARN_TEST_FOLDER=" + m_folder.string(),
                      fmt::format("{}={}", kServersVariable, servers.Address()),
                      fmt::format("{}={}", kCallVariable, DescribeCall(call, Line.Port()))} {
        std::filesystem::create_directories(m_folder);
        Start();
    }
    ~PlayerProcess() {
        Kill();
        if (testing::Test::HasFailure())
            fmt::print("{}\n{}\n", fmt::join(Lines("news"), "\n"), fmt::join(Lines("log"), "\n"));
    }

    void Start() {
        m_process.emplace(std::vector<std::string>{"--gtest_filter=AsPlayer.*", "--gtest_brief=1"},
                          m_variables);
    }
    void Kill() { m_process.reset(); }
    int Join() { return m_process->Join(); }

    void Wish(const char* what) const { WriteFile(m_folder / what, ""); }
    std::vector<std::string> Lines(const char* file) const {
        std::vector<std::string> lines;
        std::ifstream stream(m_folder / file);
        for (std::string line; std::getline(stream, line);) lines.push_back(line);
        return lines;
    }
    /// Of a tick that it has played twice, the later.
    Checksums ItsChecksums() const {
        Checksums checksums;
        for (const std::string& line : Lines("checksums"))
            checksums[std::stoi(line)] = line.substr(line.find(' ') + 1);
        return checksums;
    }
    int Tick() const {
        const Checksums checksums = ItsChecksums();
        return checksums.empty() ? 0 : checksums.rbegin()->first;
    }
    void WaitTicks(int ticks) const {
        WaitFor([end = Tick() + ticks, this] { return Tick() >= end; });
    }

    BadLine Line;

 private:
    const std::filesystem::path m_folder;
    const std::vector<std::string> m_variables;
    std::optional<SecondProcess> m_process;
};

}  // namespace zarn::view
