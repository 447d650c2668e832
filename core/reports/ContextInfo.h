#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/parameters/ParamsPairList.h"

namespace zarn {

/// Adds to an error report what is known of the client's situation. It is called on the thread on which the
/// error happened.
class IContextInfoCollector {
 public:
    virtual ~IContextInfoCollector() = default;
    virtual void Collect(ParamsPairList& contextInfo) = 0;
};

/// What reports and events tell of the client. A stored report is only valid with its session, version and
/// platform.
struct ClientFacts {
    int AccountId = 0, AccountIdLast = 0;  // 0 while nobody is logged in
    std::string CurrentScene = "None";
    std::string CountryDevice;
    std::string ClientBundleVersion = "undefined";
    int ClientBuildNumber = 0;
    int CompatibilityVersion = 0;
    std::string OSVersion, DeviceToken, DeviceModel, Duid;
    std::string GameSessionId = "undefined";
    std::string Platform = "undefined";
    std::string ClientBuildType = "UNDEFINED";

    // Only in events.
    std::string SessionId;        // of the connection to the main server
    std::string BattleId;         // of the running battle
    bool IsBattleServer = false;  // connected to the server of a battle
    std::string Adid;             // for advertisers
    Text AnalyticsDuid;           // absent until the analytics service knows the device
    DateTime InstallationDate;
    std::string SystemLanguage, GameLanguage = "English";
};

class ContextInfoCollectorDefault : public IContextInfoCollector {
 public:
    explicit ContextInfoCollectorDefault(std::function<ClientFacts()> client) : m_client(std::move(client)) {}
    void Collect(ParamsPairList& contextInfo) override;

 private:
    std::function<ClientFacts()> m_client;
};

/// What the scene that runs on the calling thread adds to the reports of that thread; null ends it.
void SetThreadInfoCollector(std::shared_ptr<IContextInfoCollector> collector);

/// The default information and that of the thread's scene. A collector that fails loses only what it had not
/// added yet.
class ContextInfoCollector : public IContextInfoCollector {
 public:
    explicit ContextInfoCollector(std::shared_ptr<IContextInfoCollector> defaultCollector)
        : m_defaultCollector(std::move(defaultCollector)) {}
    void Collect(ParamsPairList& contextInfo) override;

 private:
    std::shared_ptr<IContextInfoCollector> m_defaultCollector;
};

/// What a scene knows of the server behind it. Absent texts are shown as "null".
struct ServerContext {
    std::string LoadingStatus;  // "MainLoadingStatus.Ready"
    Text ServerAddress;         // host and port
    Text CommonFeatures;        // "[CLANS, QUESTS]"
    struct Build {
        int ImageNumber = 0, DeployNumber = 0;
    };
    std::optional<Build> Server;
};

/// The context of the logon scene.
class LogonInfoLogCollector : public IContextInfoCollector {
 public:
    struct Context : ServerContext {
        Text LastReceivedMessageClass, LastSendedMessageClass, MainSessionId;
    };
    explicit LogonInfoLogCollector(std::function<Context()> scene) : m_scene(std::move(scene)) {}
    void Collect(ParamsPairList& contextInfo) override;

 private:
    std::function<Context()> m_scene;
};

/// The context of the scene between the end of a battle and the way back to the main scene.
class BattleLogoutInfoLogCollector : public IContextInfoCollector {
 public:
    struct Context : ServerContext {
        Text SessionId, BattleId;
    };
    explicit BattleLogoutInfoLogCollector(std::function<Context()> scene) : m_scene(std::move(scene)) {}
    void Collect(ParamsPairList& contextInfo) override;

 private:
    std::function<Context()> m_scene;
};

}  // namespace zarn
