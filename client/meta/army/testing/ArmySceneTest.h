#pragma once
#include "client/data/ScreenLocationData.h"
#include "client/meta/testing/MetaTest.h"

namespace zarn {

/// The army and the screen of its members, over the account of a new player.
class ArmySceneTest : public MetaTest {
 protected:
    ArmySceneTest();

    /// With the features of our own server.
    void Start();

    /// The server's rule, by its name in the content.
    template <class T>
    Ref<T> Rule(std::string_view name) const {
        const server::Content& rules = Session.MainServer.Game.Rules;
        return rules.Find<T>(rules.IdOf<T>(name));
    }
    /// All that players can see in their armies.
    List<Ref<Prototype>> Army();

    void GoTo(LocationType place, const std::shared_ptr<const IDataToGo>& data = nullptr);
    bool IsAt(LocationType place);
};

}  // namespace zarn
