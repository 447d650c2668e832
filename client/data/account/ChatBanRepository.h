#pragma once
#include "platform/reactive/ReactiveProperty.h"

namespace zarn {
struct ChatBanChangeNotification;
}

namespace zarn::net {

/// Keeps until when the player may not write in the chat.
class IChatBanRepository {
 public:
    virtual ~IChatBanRepository() = default;
    /// Whether the state at the login is known, which the server's news change.
    virtual IReadOnlyReactiveProperty<bool>& IsBanKnown() const = 0;
    virtual void UpdateBanEndDate(const ChatBanChangeNotification& notification) = 0;
};

}  // namespace zarn::net
