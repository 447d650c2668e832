#pragma once
#include <memory>
#include <string>

#include "client/app/config/ZarnScene.h"
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"
#include "platform/values/Text.h"

namespace zarn {

struct Account;
struct ClientFacts;
class LoadingStateAnalyzer;
struct MissionDescription;
class ResourceManager;
struct ServerInfo;
enum class SystemLanguage : int;
struct UpdateClientInfo;

namespace net {
class NetworkMessageListener;
class RSANetworkCryptoProvider;
}  // namespace net

ENUM(ClientAbTest1Group, Unknown, Group1, Group2)

/// What the client knows of its session, from scene to scene. Main thread only, but for AddFacts.
class ClientContext {
 public:
    /// Once at the start: reads the last account and the test group.
    static void ClassInitiate();
    /// Before every logon: reads the login token.
    static void Initialize();
    /// Forgets the account and the session. The stored token stays.
    static void Clear();
    /// Forgets everything, as at the start of the process.
    static void Shutdown();

    static ZarnScene ActiveScene();
    static ZarnScene PrevScene();
    /// Throws ArgumentException for None.
    static void SetActiveScene(ZarnScene scene);
    static void ResetActiveScene();

    static const Ref<zarn::Account>& Account();
    static int AccountId();
    /// Known from run to run; 0 on a device on which nobody has logged in.
    static int AccountIdLast();
    static void SetAccount(Ref<zarn::Account> account);
    static void SetAccountId(int id);

    /// The account's credential. It is stored encrypted; an empty one deletes the stored one.
    static const std::string& LoginToken();
    static void SetLoginToken(std::string_view token);
    /// Another user of the phone plays now. The account of the former one is kept for when they come back,
    /// and that of the next one is back if they have played here before.
    static void ChangeUser(const std::string& former, const std::string& next);

    static std::string SessionId();
    static void SetSessionId(std::string_view id);
    static const Ref<zarn::ServerInfo>& ServerInfo();
    static void SetServerInfo(Ref<zarn::ServerInfo> info);
    /// Whether the last connection that was made leads to the server of a battle.
    static bool IsBattleServer();
    static void SetIsBattleServer(bool isBattleServer);
    static Text LastLoadedBattleId();
    static void SetLastLoadedBattleId(Text id);
    /// The language of the texts, for the facts.
    static void SetGameLanguage(SystemLanguage language);
    /// What the service that collects errors calls this device; absent until it has answered.
    static void SetAnalyticsDeviceId(Text id);

    static ClientAbTest1Group AbTest1();
    static const List<Ref<MissionDescription>>& Missions();
    static void SetMissions(List<Ref<MissionDescription>> missions);

    /// Made when it is first needed.
    static LoadingStateAnalyzer& LoadingStatus();
    static void ClearLoadingStatus();

    static const std::shared_ptr<net::NetworkMessageListener>& NetworkMessageListener();

    /// A pair of keys for this run. Making it takes long, so that waits until it is asked for.
    static const net::RSANetworkCryptoProvider& RSA();

    static inline std::shared_ptr<zarn::ResourceManager> ResourceManager;
    /// None unless this build is too old.
    static inline std::shared_ptr<zarn::UpdateClientInfo> UpdateClientInfo;
    /// The account was registered in this session.
    static inline bool IsNewProfileAdded = false;
    static inline int DaysAfterRegistration = 0;
    static inline int MinLogicVersion = 0;

    /// What reports and events tell of the session. Any thread may ask.
    static void AddFacts(ClientFacts& facts);
};

}  // namespace zarn
