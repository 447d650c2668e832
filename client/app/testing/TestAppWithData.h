#pragma once
#include "client/app/testing/TestApp.h"
#include "core/time/TimeSource.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/dictionaries/Dictionaries.h"

namespace zarn {

/// For tests: a client with the data sources of a session and their keepers, and what our own server would
/// give it at the logon of a new player. The test may bind more and change that before it logs on; the
/// entities in the dictionaries are those of the standard content, and are replaced, never changed.
struct TestAppWithData : TestApp {
    struct Clock : ITimeSource {
        DateTime GetDateTimeNow() const override { return Now; }
        DateTime Now;
    };

    TestAppWithData();

    /// Starts the services if need be, resets the sources and fills them, with all features on.
    void LogOn();

    const std::shared_ptr<Clock> Time = std::make_shared<Clock>();
    Ref<UserConfiguration> Profile;
    Ref<BattleDictionary> BattleRules;
    Ref<MetaDictionary> Meta;
    Ref<EquipDictionary> Equipment;
    Ref<MissionDictionary> Missions;
    Ref<ShopDictionary> Shop;
    Ref<TalentsDictionary> Talents;

 private:
    bool m_isStarted = false;
};

}  // namespace zarn
