#pragma once
#include "server/content/Content.h"
#include "server/web/WebHost.h"
#include "shared/wire/serializer/SerializationContext.h"

namespace zarn::server {

/// The dictionaries and texts on the content host.
struct Library {
    /// Publishes those of the standard content. `textIds` are the client's; without them there are no texts.
    /// Only testers get the scripts of all missions.
    Library(WebHost& web, const NamedValues* textIds, bool hasTesters);

    /// Where they are, for the answer to a login.
    Ref<ResourcesConfiguration> Resources = New<ResourcesConfiguration>();
    /// Their entities, which a client that has loaded them counts as known on its connection.
    SerializationContext Entities;
};

}  // namespace zarn::server
