#pragma once
#include "shared/protocol/serialization/Record.h"

namespace zarn {

/// The build that a server runs.
struct ServerInfo : IObject {
    RECORD_CLASS(ServerInfo)
    int DeployNumber{};
    int ImageNumber{};
};

}  // namespace zarn
