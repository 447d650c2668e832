#pragma once
#include "client/app/testing/TestApp.h"
#include "core/time/TimeSource.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/dictionaries/Dictionaries.h"

namespace zarn {

/// For tests: a record that has nothing but its id.
template <class T>
Ref<T> WithId(int id) {
    const Ref<T> entity = New<T>();
    entity->Id = id;
    return entity;
}

/// For tests: what our own server would give a new player at the logon. The test may change it before it logs
/// on; the entities in the dictionaries are those of the standard content, and are replaced, never changed.
struct TestSession {
    TestSession();

    /// Binds the data sources of a session and their keepers, and what these need.
    static void Install(Container& services);
    /// Resets the sources and fills them, with all features on; those of testers only where the server has
    /// them.
    void FillSources(Container& services) const;

    /// The server at which the player has an account.
    server::TestServer MainServer;
    const std::shared_ptr<server::DirectPlayer> Player = MainServer.Enter();
    Ref<UserConfiguration> Profile;
    Ref<BattleDictionary> BattleRules;
    Ref<MetaDictionary> Meta;
    Ref<EquipDictionary> Equipment;
    Ref<MissionDictionary> Missions;
    Ref<ShopDictionary> Shop;
    Ref<TalentsDictionary> Talents;
};

/// For tests: a client with the data of a session. The test may bind more before it logs on.
struct TestAppWithData : TestApp, TestSession {
    struct Clock : ITimeSource {
        DateTime GetDateTimeNow() const override { return Now; }
        DateTime Now;
    };

    TestAppWithData();

    /// Starts the services if need be, and fills the sources.
    void LogOn();

    const std::shared_ptr<Clock> Time = std::make_shared<Clock>();

 private:
    bool m_isStarted = false;
};

}  // namespace zarn
