#pragma once
#include <map>

#include "client/meta/frame/connector/MainConnector.h"
#include "client/meta/testing/TestMainScene.h"
#include "platform/scene/Scenes.h"
#include "server/game/Player.h"
#include "shared/protocol/session/PingMessages.h"
#include "shared/protocol/session/SessionMessages.h"

namespace zarn::frame {

/// For tests of what becomes of the main scene where single messages, or the connection, are lost.
class MainConnectionTest : public TestMainScene {
 protected:
    using Connection = server::Connection;

    using TestMainScene::TestMainScene;

    static ClientMainNetworkConnector* Connector() {
        const auto all = Scenes::Current().Active().GetComponents<ClientMainNetworkConnector>();
        return all.empty() ? nullptr : all.front();
    }
    static bool IsRunning() {
        const auto state = Connector() ? Connector()->ActiveConnectorState() : nullptr;
        return state && state->StateToString() == "Run";
    }

    /// The next message of that class goes to `handle` in place of the server. The flag tells when it has.
    template <class T>
    std::shared_ptr<std::atomic<bool>> AtNext(std::function<bool(Connection&, T&)> handle) {
        const auto hasCome = std::make_shared<std::atomic<bool>>();
        const std::scoped_lock lock(m_traps->Lock);
        m_traps->Waiting[&T::Record] = [=](Connection& connection, Message& message) {
            const bool isDealtWith = handle(connection, static_cast<T&>(message));
            *hasCome = true;
            return isDealtWith;
        };
        Interfere({.OnMessage = [traps = m_traps](Connection& connection, Message& message) {
            const std::scoped_lock lock(traps->Lock);
            const auto trap = traps->Waiting.extract(&message.recordType());
            return trap && trap.mapped()(connection, message);
        }});
        return hasCome;
    }
    template <class T>
    auto Watch() {
        return AtNext<T>([](Connection&, T&) { return false; });
    }
    template <class T>
    auto CutAt() {
        return AtNext<T>([](Connection& connection, T&) { return connection.Cut(), true; });
    }
    void CutConnection() {
        CutAt<ClientResumeNotification>();
        Connector()->SendMessageClientResumeNotification();
    }
    void CutAndRestore() {
        const auto restore = Watch<SessionRestoreRequest>();
        CutConnection();
        Expect("restored session", [&] { return *restore && IsRunning(); });
    }
    /// Without them the client would take its connection for lost once a minute.
    void ExpectPing() {
        Expect("ping", [answer = Watch<Ping>()] { return answer->load(); }, Seconds(30));
    }

 private:
    struct Traps {
        std::mutex Lock;
        std::map<const RecordType*, std::function<bool(Connection&, Message&)>> Waiting;
    };
    const std::shared_ptr<Traps> m_traps = std::make_shared<Traps>();
};

}  // namespace zarn::frame
