#pragma once
#include "client/app/analytics/LoadingStateAnalyzer.h"

namespace zarn {

/// What the loading screen follows on the way back to the logon scene.
ENUM(ClientRelogonLoadingStatus, SwitchToLogonScene = 0, Completed = 100)

inline const LoadingStateType& LoadingStateTypeOf(ClientRelogonLoadingStatus) {
    static const LoadingStateType type{"ClientRelogonLoadingStatus", 1};
    return type;
}

}  // namespace zarn
