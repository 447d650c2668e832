#pragma once
#include "platform/values/Ref.h"

namespace zarn {

struct PublicAccount;

/// Opens a player's profile, as a window or as a screen. It never throws, and shows only the last one that
/// was asked for.
class IProfileShowDataService {
 public:
    virtual ~IProfileShowDataService() = default;

    virtual void ShowProfile(int accountId) = 0;
    /// For who has the account at hand.
    virtual void ShowProfile(const Ref<PublicAccount>& account) = 0;
    virtual void ShowOurProfile() = 0;
};

}  // namespace zarn
