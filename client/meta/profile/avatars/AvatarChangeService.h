#pragma once
#include "platform/tasks/Cancellation.h"
#include "platform/tasks/Task.h"
#include "platform/values/Ref.h"

namespace zarn {
struct AvatarElement;
class PersistentAvatarsRepository;
}  // namespace zarn
namespace zarn::net {
class IServerMessagesService;
}

namespace zarn::profile {

/// Puts on what the player has chosen.
class AvatarChangeService final {
 public:
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<PersistentAvatarsRepository> Avatars;
    };

    explicit AvatarChangeService(Needs needs) : m(std::move(needs)) {}

    /// Asks only for what is not worn already. Where the server refuses the frame, the new avatar stays.
    Task<> SetAvatarElementAsync(Ref<AvatarElement> avatar, Ref<AvatarElement> frame,
                                 CancellationToken token) const;

 private:
    Task<> ChangeElementAsync(Ref<AvatarElement> element, CancellationToken token) const;

    const Needs m;
};

}  // namespace zarn::profile
