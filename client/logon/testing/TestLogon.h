#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <mutex>

#include "core/logging/HVLogger.h"
#include "platform/Platform.h"
#include "platform/testing/Patience.h"
#include "platform/testing/TestFolder.h"
#include "server/StandIn.h"

namespace zarn::net {

/// The whole client and its servers, on real sockets and at the real pace. Its main scene is empty.
class TestLogon : public testing::Test {
 public:
    /// The object of that name that can be seen; null for none, and between two scenes.
    static SceneObject* Find(std::string_view name);

 protected:
    explicit TestLogon(server::StandIn::Options servers = {});
    ~TestLogon() override;

    /// Ends the client that runs, and starts another one in the same data folder. `prepare` comes before
    /// its first frame.
    void StartClient(const std::function<void()>& prepare = nullptr);
    /// What the phone has before the game starts on it.
    virtual void FurnishPhone() {}
    /// As after a fault of the power: they go on with what they have kept.
    void RestartServers();
    /// Replaces what the servers do wrong; without an argument they are sound again.
    void Interfere(server::Interference interference = {});

    /// False where it has not come true in that time.
    bool RunUntil(const std::function<bool()>& condition, Seconds patience = kTestPatience);
    void RunFor(Seconds time);
    /// All of the client's clocks jump.
    void Skip(Seconds time);
    static bool IsInMain();
    /// Runs up to the main scene ("Main"), or to a dialog: its code ("1-020"), or else its first words.
    std::string RunToOutcome();

    void Tap(SceneObject* object);
    void Tap(std::string_view name) { Tap(Find(name)); }

    // For players who wait for nothing, by the paths of Pressable.

    /// Of what has this name itself and can be pressed now; empty for none.
    static std::string PathTo(std::string_view name);
    /// False where it is gone or covered, or has lost the press.
    bool Press(std::string_view path);
    void PressBack();

    /// Where the variable GUI_PICTURES names a folder, draws the screen there.
    static void LookAt(std::string_view name);

    /// All that has been logged from that level on.
    std::string Logged(DebugLevel from);
    void ForgetLog();

    TestFolder Folder;
    std::unique_ptr<server::StandIn> Servers;
    std::unique_ptr<Platform> Client;

 private:
    /// Not a base of the test: the servers still log while that is being destroyed.
    struct Sink : AbstractDebug {
        void Log(const LogEntry& entry) override;

        std::mutex Lock;
        std::vector<std::pair<DebugLevel, std::string>> Entries;
    };

    void StopClient();
    server::Interference CurrentInterference();
    static std::string ShownDialog();

    server::StandIn::Options m_servers;
    std::mutex m_lock;
    server::Interference m_interference;
    Sink m_log;
    AbstractDebug& m_previousLog = HVLogger::SetInstance(m_log);
};

}  // namespace zarn::net
