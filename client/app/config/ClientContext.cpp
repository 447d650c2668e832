/*
 * Keeps the session in two file-local objects: one whose fields are read and written under a mutex
 * because other threads ask for them, and one without a lock that belongs to the main thread.
 * ClassInitiate comes first, since it settles the server name from which the names of stored
 * tokens are built; Initialize then loads the token. A token goes from memory through KeyStore
 * into a preference named after the server and, for a user who is not playing, that user. Clear
 * ends a logon but leaves what is stored, while Shutdown resets both objects.
 */
#include "client/app/config/ClientContext.h"

#include <mutex>

#include "client/app/analytics/LoadingStateAnalyzer.h"
#include "client/app/config/ClientConfiguration.h"
#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/config/ClientPrefs.h"
#include "client/net/transport/NetworkMessageListener.h"
#include "core/app/ApplicationUtils.h"
#include "core/reports/ContextInfo.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/device/KeyStore.h"
#include "platform/device/Preferences.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/battle/BattleInfo.h"
#include "shared/protocol/missions/MissionDescription.h"
#include "shared/wire/frames/Ciphers.h"

namespace zarn {
namespace {

/// What other threads get to see.
struct Published {
    // Shutdown assigns a fresh Published, so these defaults are also what other threads see
    // afterwards.
    ZarnScene ActiveScene = ZarnScene::None;
    int AccountId = 0, AccountIdLast = 0;
    std::string SessionId;
    bool IsBattleServer = false;
    Text LastLoadedBattleId;
    SystemLanguage GameLanguage = SystemLanguage::English;
    Text AnalyticsDeviceId;
};

struct Session {
    ZarnScene PrevScene = ZarnScene::None;
    Ref<zarn::Account> Account;
    std::string LoginToken;
    // False after KeyStore failed to open the stored token. StoreLoginToken then neither writes
    // nor deletes, until a later read of a protected token succeeds in reaching KeyStore.
    bool MayStoreLoginToken = true;
    Ref<zarn::ServerInfo> ServerInfo;
    ClientAbTest1Group AbTest1 = ClientAbTest1Group::Unknown;
    List<Ref<MissionDescription>> Missions;
    std::optional<LoadingStateAnalyzer> LoadingStatus;
    std::shared_ptr<net::NetworkMessageListener> MessageListener;
};

std::mutex publishedLock;
Published published;
Session session;

// Returns a copy, because a reference would be used after the lock is gone. Two calls take the
// lock twice, so their results may come from different moments.
template <class T>
T Read(T Published::* member) {
    const std::lock_guard lock(publishedLock);
    return published.*member;
}

// The type_identity_t takes the value out of type deduction: T comes from the member alone, and
// the value is converted to it before the lock is taken.
template <class T>
void Publish(T Published::* member, std::type_identity_t<T> value) {
    const std::lock_guard lock(publishedLock);
    published.*member = std::move(value);
}

// A stored Group1 or Group2 wins, so the group stays the same when the language changes later.
// Otherwise English and Russian give Group2, another language gives Group1, and the choice is
// saved at once.
ClientAbTest1Group KeptAbTestGroup() {
    using enum ClientAbTest1Group;
    ClientPrefs& prefs = ClientPrefs::Instance();
    const ClientAbTest1Group stored = prefs.GetKey(PrefKeysI::ABTest1, Unknown);
    if (stored == Group1 || stored == Group2) return stored;

    const SystemLanguage language = ClientConfiguration::Instance().SystemLanguage;
    const ClientAbTest1Group group =
        language == SystemLanguage::English || language == SystemLanguage::Russian ? Group2 : Group1;
    prefs.SetKey(PrefKeysI::ABTest1, group);
    prefs.Save();
    return group;
}

/// That of the device, or of a user who does not play now.
std::string NameOfLoginToken(const std::string& user = "") {
    // The parts are joined into one name, so a change to any of them leads to a different stored
    // token.
    return ClientPrefs::Instance().GetKeyName(PrefKeysS::LoginToken) +
           ClientConfigurationStatic::AccountServer + user;
}

/// The address as it was written when the account was made there. Players write it with and without
/// "http://".
std::string SpellingWithLoginToken(const std::string& address) {
    constexpr std::string_view kScheme = "http://";
    const std::string key = ClientPrefs::Instance().GetKeyName(PrefKeysS::LoginToken);
    std::string_view plain = address;
    if (plain.starts_with(kScheme)) plain.remove_prefix(kScheme.size());
    while (plain.ends_with('/')) plain.remove_suffix(1);
    // The exact spelling goes first, so the variants are tried only when nothing is stored under
    // it.
    if (plain.empty() || Preferences::Current().Has(key + address)) return address;
    // The port keeps its colon. Without a colon, find returns npos, the host is the whole text and
    // the port is empty.
    const std::string_view host = plain.substr(0, plain.find(':')), port = plain.substr(host.size());
    std::vector<std::string_view> hosts{host};
    if (host == "localhost" || host == "127.0.0.1") hosts = {"127.0.0.1", "localhost"};
    for (const std::string_view one : hosts) {
        for (const std::string_view begin : {kScheme, std::string_view()}) {
            for (const char* const end : {"", "/"}) {
                const std::string spelling = fmt::format("{}{}{}{}", begin, one, port, end);
                if (Preferences::Current().Has(key + spelling)) return spelling;
            }
        }
    }
    return address;
}

void StoreLoginToken(const std::string& token, const std::string& user = "") {
    if (!session.MayStoreLoginToken) return;
    const std::string name = NameOfLoginToken(user);
    if (token.empty()) {
        Preferences::Current().Delete(name);
    } else {
        // If Protect throws, SetText is not reached: the older value stays, and the token is not
        // written unencrypted.
        HVSafeInvoke([&] { Preferences::Current().SetText(name, KeyStore::Protect(token)); });
    }
    ClientPrefs::Instance().Save();
}

/// A new account has all of it still before it.
void ForgetWhatWasSeen() {
    const auto forget = [](auto... keys) { (ClientPrefs::Instance().DeleteKey(keys), ...); };
    // The keys belong to different enums; the generic lambda lets each one find its own DeleteKey
    // overload.
    forget(PrefKeysB::FirstMissionStarted, PrefKeysB::BPInfoButtonPressed, PrefKeysB::ArenaInfoButtonPressed,
           PrefKeysB::QuickMarkersButtonPressed, PrefKeysS::ShownOffers, PrefKeysS::SalePresetsIds,
           PrefKeysS::ViewedAcademyMissions, PrefKeysI::LastSeenVprPointsLight,
           PrefKeysI::LastSeenVprPointsDark);
}

std::string StoredLoginToken(const std::string& user = "") {
    const std::string stored =
        Preferences::Current().GetText(NameOfLoginToken(user), ClientPrefDefaultValues::LOGIN_TOKEN);
    if (!KeyStore::IsProtected(stored)) {
        if (!stored.empty()) StoreLoginToken(stored, user);  // older builds kept it in the clear
        return stored;
    }
    std::optional<std::string> token;
    // It is not written over while the disk refuses the key to it, or the account would be lost.
    session.MayStoreLoginToken = HVSafeInvoke(
        [&] {
            // An exception here means the token may be readable later, so storing is barred. An
            // empty result without an exception means it is lost, and storing stays allowed.
            token = KeyStore::Unprotect(stored);
            return true;
        },
        false);
    if (!token) {
        HVLogger::Error("The stored login token cannot be read");
        if (session.MayStoreLoginToken && user.empty()) ForgetWhatWasSeen();  // a new account will follow
    }
    return token.value_or("");
}

}  // namespace

void ClientContext::ClassInitiate() {
    std::string& server = ClientConfigurationStatic::AccountServer;
    server = SpellingWithLoginToken(server);
    Publish(&Published::AccountIdLast, ClientPrefs::Instance().GetKey(PrefKeysI::AccountIdLast, 0));
    session.AbTest1 = KeptAbTestGroup();
}

void ClientContext::Initialize() { session.LoginToken = StoredLoginToken(); }

void ClientContext::Clear() {
    UpdateClientInfo = nullptr;
    IsNewProfileAdded = false;
    DaysAfterRegistration = 0;
    session.Account = nullptr;
    session.ServerInfo = nullptr;
    session.LoginToken.clear();
    // SetAccountId(0) would not do here: it would also overwrite AccountIdLast and its stored
    // copy, which must outlast the logon.
    Publish(&Published::AccountId, 0);
    SetSessionId("");
    SetIsBattleServer(false);
}

void ClientContext::Shutdown() {
    Clear();
    ResourceManager = nullptr;
    MinLogicVersion = 0;
    session = {};
    // Taken only after Clear, which publishes values and so locks the same mutex; std::mutex must
    // not be locked twice by one thread.
    const std::lock_guard lock(publishedLock);
    published = {};
}

const net::RSANetworkCryptoProvider& ClientContext::RSA() {
    // Built once even if several threads ask together. Shutdown does not touch it, so the pair
    // lasts as long as the process.
    static const net::RSANetworkCryptoProvider provider;
    return provider;
}

ZarnScene ClientContext::ActiveScene() { return Read(&Published::ActiveScene); }
ZarnScene ClientContext::PrevScene() { return session.PrevScene; }

void ClientContext::SetActiveScene(ZarnScene scene) {
    if (scene == ZarnScene::None) throw ArgumentException("scene=" + EnumText(scene));
    // Setting the active scene again keeps PrevScene, unless that is None. From the start, A gives
    // None, A again gives A, and B followed by B leaves A.
    if (scene != ActiveScene() || session.PrevScene == ZarnScene::None) session.PrevScene = ActiveScene();
    Publish(&Published::ActiveScene, scene);
}

void ClientContext::ResetActiveScene() {
    session.PrevScene = ZarnScene::None;
    Publish(&Published::ActiveScene, ZarnScene::None);
}

const Ref<Account>& ClientContext::Account() { return session.Account; }
int ClientContext::AccountId() { return Read(&Published::AccountId); }
int ClientContext::AccountIdLast() { return Read(&Published::AccountIdLast); }

// The account must not be null. Its Id is read before the pointer is moved away.
void ClientContext::SetAccount(Ref<zarn::Account> account) {
    SetAccountId(account->Id);
    session.Account = std::move(account);
}

void ClientContext::SetAccountId(int id) {
    Publish(&Published::AccountId, id);
    Publish(&Published::AccountIdLast, id);
    ClientPrefs::Instance().SetKey(PrefKeysI::AccountIdLast, id);
    ClientPrefs::Instance().Save();
}

const std::string& ClientContext::LoginToken() { return session.LoginToken; }

void ClientContext::SetLoginToken(std::string_view token) {
    // The stored token may not have been read yet, so an empty one always deletes it.
    if (token == session.LoginToken && !token.empty()) return;
    // Memory changes first, so the new token serves this run even when storing is barred.
    session.LoginToken = token;
    if (token.empty()) ForgetWhatWasSeen();
    StoreLoginToken(session.LoginToken);
}

// With T1 in use by u1 and T2 kept for u2, T1 is stored under u1, T2 becomes the device's token,
// and the copy under u2 is deleted. If u2 has none, the device's token is deleted, which makes way
// for a new account.
void ClientContext::ChangeUser(const std::string& former, const std::string& next) {
    const std::string token = StoredLoginToken(next);
    if (session.LoginToken.empty() && token.empty()) return;
    // Must precede SetLoginToken, which overwrites the former user's token in memory.
    StoreLoginToken(session.LoginToken, former);
    SetLoginToken(token);
    StoreLoginToken("", next);
}

std::string ClientContext::SessionId() { return Read(&Published::SessionId); }
void ClientContext::SetSessionId(std::string_view id) { Publish(&Published::SessionId, std::string(id)); }

const Ref<ServerInfo>& ClientContext::ServerInfo() { return session.ServerInfo; }
void ClientContext::SetServerInfo(Ref<zarn::ServerInfo> info) { session.ServerInfo = std::move(info); }

bool ClientContext::IsBattleServer() { return Read(&Published::IsBattleServer); }
void ClientContext::SetIsBattleServer(bool isBattleServer) {
    Publish(&Published::IsBattleServer, isBattleServer);
}

Text ClientContext::LastLoadedBattleId() { return Read(&Published::LastLoadedBattleId); }
void ClientContext::SetLastLoadedBattleId(Text id) { Publish(&Published::LastLoadedBattleId, std::move(id)); }

void ClientContext::SetGameLanguage(SystemLanguage language) { Publish(&Published::GameLanguage, language); }
void ClientContext::SetAnalyticsDeviceId(Text id) { Publish(&Published::AnalyticsDeviceId, std::move(id)); }

ClientAbTest1Group ClientContext::AbTest1() { return session.AbTest1; }

const List<Ref<MissionDescription>>& ClientContext::Missions() { return session.Missions; }
void ClientContext::SetMissions(List<Ref<MissionDescription>> missions) {
    session.Missions = std::move(missions);
}

// The reference is good until ClearLoadingStatus or Shutdown destroys the object; the next call
// then makes a new one.
LoadingStateAnalyzer& ClientContext::LoadingStatus() {
    return session.LoadingStatus ? *session.LoadingStatus : session.LoadingStatus.emplace();
}
void ClientContext::ClearLoadingStatus() { session.LoadingStatus.reset(); }

// Clear leaves the listener in place, so it serves later logons too; after Shutdown the next call
// makes another.
const std::shared_ptr<net::NetworkMessageListener>& ClientContext::NetworkMessageListener() {
    if (!session.MessageListener) {
        session.MessageListener =
            std::make_shared<net::NetworkMessageListener>(ApplicationUtils::ProjectPath());
    }
    return session.MessageListener;
}

void ClientContext::AddFacts(ClientFacts& facts) {
    // One lock covers all the fields, so the facts belong to the same moment. Calling Read here
    // would lock the mutex a second time.
    const std::lock_guard lock(publishedLock);
    facts.AccountId = published.AccountId;
    facts.AccountIdLast = published.AccountIdLast;
    facts.CurrentScene = EnumText(published.ActiveScene);
    facts.SessionId = published.SessionId;
    facts.BattleId = published.LastLoadedBattleId.Str();
    facts.IsBattleServer = published.IsBattleServer;
    facts.GameLanguage = EnumText(published.GameLanguage);
    facts.AnalyticsDuid = published.AnalyticsDeviceId;
}

}  // namespace zarn
