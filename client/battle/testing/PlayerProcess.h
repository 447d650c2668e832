#pragma once
#include <gtest/gtest.h>

#include <fstream>

#include "client/battle/testing/BadLine.h"
#include "client/battle/testing/BattleCalls.h"
#include "client/battle/testing/TestBattleClient.h"
#include "platform/device/Files.h"
#include "platform/testing/Patience.h"
#include "platform/testing/SecondProcess.h"
#include "shared/protocol/session/HostAddress.h"

namespace zarn::view {

inline void WaitFor(const std::function<bool()>& isReached) {
    for (const auto end = std::chrono::steady_clock::now() + kTestPatience; !isReached();
         std::this_thread::sleep_for(std::chrono::milliseconds(10))) {
        if (std::chrono::steady_clock::now() > end) throw TimeoutException("The players do not get there");
    }
}

inline std::vector<std::string> LinesOf(const std::filesystem::path& file) {
    std::vector<std::string> lines;
    std::ifstream stream(file);
    for (std::string line; std::getline(stream, line);) lines.push_back(line);
    return lines;
}

/// After a failure: how it came to it.
inline void PrintEndOf(const std::filesystem::path& file) {
    constexpr std::ptrdiff_t kMostLines = 300;
    const std::vector<std::string> lines = LinesOf(file);
    const auto first = lines.end() - std::min(std::ssize(lines), kMostLines);
    fmt::print("The end of {}:\n{}\n", file.string(), fmt::join(first, lines.end(), "\n"));
}

/// A whole client that plays a battle in a process of its own: this program, running AsPlayer. It takes the
/// call to the battle and wishes ("cheat", "surrender") from files in its folder, and adds lines to others:
/// "ready", "side", "checksums", "news", "errors", "log", and "differences" of its views after a resumption.
/// With "hands", a seed and the tick of its surrender, it plays at random, notes "acts", and compares its
/// views all the time.
class PlayerProcess {
 public:
    static constexpr int kTickLength = 20;
    static constexpr const char* kServersVariable = "ZARN_TEST_SERVERS";

    PlayerProcess(std::filesystem::path folder, const server::StandIn& servers,
                  std::chrono::milliseconds delay)
        : Line(delay),
          m_folder(std::move(folder)),
          m_variables{"ZARN_TEST_FOLDER=" + m_folder.string(),
                      fmt::format("{}={}", kServersVariable, servers.Address())} {
        std::filesystem::create_directories(m_folder);
        Start();
    }
    ~PlayerProcess() {
        Kill();
        if (!testing::Test::HasFailure()) return;
        PrintEndOf(m_folder / "news");
        PrintEndOf(m_folder / "log");
    }

    void Start() {
        m_process.emplace(std::vector<std::string>{"--gtest_filter=AsPlayer.*", "--gtest_brief=1"},
                          m_variables);
    }
    /// The servers do not wait long for those whom they have called, so it has to be ready before.
    void Enter(const GoToBattleNotification& call) {
        Line.LeadTo(call.HostAddresses[0]->Port);
        WriteFile(m_folder / "call", DescribeCall(call, Line.Port()));
    }
    void Kill() { m_process.reset(); }
    int Join() { return m_process->Join(); }

    void Wish(const char* what, const std::string& how = "") const { WriteFile(m_folder / what, how); }
    std::vector<std::string> Lines(const char* file) const { return LinesOf(m_folder / file); }
    long CountInLog(std::string_view text) const {
        return std::ranges::count_if(Lines("log"), [=](const auto& line) { return line.contains(text); });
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
    /// The tick at which it was out. What it plays after that lacks the orders of those who fight on.
    int End() const {
        constexpr std::string_view kEnded = "ended ";
        for (const std::string& line : Lines("news")) {
            if (line.starts_with(kEnded)) return std::stoi(line.substr(kEnded.size()));
        }
        return Tick();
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
