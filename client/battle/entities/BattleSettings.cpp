#include "client/battle/entities/BattleSettings.h"

#include "client/app/config/ClientPrefs.h"

namespace zarn::view {

bool BattleSettings::IsOn(PrefKeysB key) {
    return ClientPrefs::Instance().GetKey(
        key, key == PrefKeysB::ShowEffectsIcons || key == PrefKeysB::ShowHeroAura);
}

void BattleSettings::SaveSettingToPref(PrefKeysB key, bool value) {
    ClientPrefs::Instance().SetKey(key, value);
    Toggled.RaiseGuarded("SettingToggled", key);
}

}  // namespace zarn::view
