#pragma once
#include "shared/wire/frames/SerializationManager.h"

namespace zarn {

/// What loading files asks of the connection to the server.
class IResourceConnection {
 public:
    virtual ~IResourceConnection() = default;

    virtual bool IsApplicationPaused() const = 0;
    /// It knows the entities that have come over this connection.
    virtual net::ThreadSafeSerializationManagerV2& Deserializer() = 0;
};

}  // namespace zarn
