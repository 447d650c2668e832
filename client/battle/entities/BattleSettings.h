#pragma once

#include "client/app/config/PrefKeys.h"
#include "core/screen/SafeAreaRectTransformHandler.h"

namespace zarn::view {

/// The player's options for battles, which live in the preferences. The window behind the menu button has a
/// row for each.
class BattleSettings final : public IInterfaceSides {
 public:
    static bool IsOn(PrefKeysB key);
    static void SaveSettingToPref(PrefKeysB key, bool value);
    /// For those who must act at once, and do not ask anew each time.
    static inline Event<PrefKeysB> Toggled;

    bool DrawInterfaceLeft() const override { return IsOn(PrefKeysB::DrawInterfaceLeft); }
    bool DrawInterfaceRight() const override { return IsOn(PrefKeysB::DrawInterfaceRight); }
};

}  // namespace zarn::view
