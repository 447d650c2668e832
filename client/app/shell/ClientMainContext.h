#pragma once
#include "client/app/config/SceneHandOver.h"
#include "platform/values/Text.h"

namespace zarn {

/// What the main scene keeps while the client is away in a battle. Main thread only.
struct ClientMainContext {
    /// The session with the main server, as the logon has handed it over.
    static inline FromLogonToMainData Session;
    /// The server's next proposal of that battle is declined unasked. No feature sets it yet.
    static inline Text RefusedBattleId;
    /// In this run.
    static inline bool IsSceneAtLeastOnceLoaded = false;

    /// Lets go of the connection.
    static void Clear() { Session = {}; }
};

}  // namespace zarn
