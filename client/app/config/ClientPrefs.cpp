/*
 * Passes typed settings to the device's key-value store: GetKeyName turns a key into a name, and
 * the key's enum type picks the overload and with it the stored form. The setters contain no Save,
 * so one Save can follow several changes. SharedInstance throws until SetInstance has supplied an
 * object.
 */
#include "client/app/config/ClientPrefs.h"

#include "core/tasks/SafeInvoke.h"
#include "core/values/EnumUtils.h"
#include "platform/device/Preferences.h"

namespace zarn {
namespace {

std::shared_ptr<ClientPrefs> g_prefs;

// Asked for on every use rather than kept, so this class holds no store of its own.
Preferences& Store() { return Preferences::Current(); }

template <PrefKey Key>
void DeleteKeys(ClientPrefs& prefs, const std::vector<std::string>& excludeNames) {
    for (const int value : GetEnumIntValues<Key>()) {
        const auto key = static_cast<Key>(value);
        const std::string name = prefs.GetKeyName(key);
        // The comparison is with the name that GetKeyName gives, not with the enumerator, so
        // excludeNames must hold names in that form.
        if (std::ranges::count(excludeNames, name) > 0) continue;
        HVLogger::Debug("Delete preference key '" + name + "'");
        prefs.DeleteKey(key);
    }
}

}  // namespace

const std::shared_ptr<ClientPrefs>& ClientPrefs::SharedInstance() {
    if (!g_prefs) throw NullReferenceException("ClientPrefs instance is null!");
    return g_prefs;
}

void ClientPrefs::SetInstance(std::shared_ptr<ClientPrefs> prefs) { g_prefs = std::move(prefs); }

void ClientPrefs::SetKey(PrefKeysS key, std::string_view value) {
    Store().SetText(GetKeyName(key), std::string(value));
}
// A bool is stored as an int, true as 1 and false as 0. GetKey tests for != 0, so a stored 2 would
// also read as true.
void ClientPrefs::SetKey(PrefKeysB key, bool value) { Store().SetInt(GetKeyName(key), value); }
void ClientPrefs::SetKey(PrefKeysF key, float value) { Store().SetFloat(GetKeyName(key), value); }
void ClientPrefs::SetKey(PrefKeysI key, int value) { Store().SetInt(GetKeyName(key), value); }
void ClientPrefs::SetKey(int accountId, PrefKeysB key, bool value) {
    Store().SetInt(GetKeyName(accountId, key), value);
}

std::string ClientPrefs::GetKey(PrefKeysS key, std::string_view defaultValue) const {
    return Store().GetText(GetKeyName(key), std::string(defaultValue));
}
bool ClientPrefs::GetKey(PrefKeysB key, bool defaultValue) const {
    return Store().GetInt(GetKeyName(key), defaultValue) != 0;
}
float ClientPrefs::GetKey(PrefKeysF key, float defaultValue) const {
    return Store().GetFloat(GetKeyName(key), defaultValue);
}
int ClientPrefs::GetKey(PrefKeysI key, int defaultValue) const {
    return Store().GetInt(GetKeyName(key), defaultValue);
}
bool ClientPrefs::GetKey(int accountId, PrefKeysB key, bool defaultValue) const {
    return Store().GetInt(GetKeyName(accountId, key), defaultValue) != 0;
}

bool ClientPrefs::Has(const std::string& name) { return Store().Has(name); }
void ClientPrefs::Delete(const std::string& name) { Store().Delete(name); }

// Takes one pass for each of the four key enums and saves once at the end. A further key enum
// needs a pass of its own here, or its keys would be left out.
void ClientPrefs::DeletePreferences(const std::vector<std::string>& excludeNames) {
    DeleteKeys<PrefKeysB>(*this, excludeNames);
    DeleteKeys<PrefKeysF>(*this, excludeNames);
    DeleteKeys<PrefKeysI>(*this, excludeNames);
    DeleteKeys<PrefKeysS>(*this, excludeNames);
    Save();
}

void ClientPrefs::Save() {
    HVSafeInvoke([] { Store().Save(); });
}

}  // namespace zarn
