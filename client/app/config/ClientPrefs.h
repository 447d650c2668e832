#pragma once
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "client/app/config/PrefKeys.h"

namespace zarn {

template <class T>
concept PrefKey = std::same_as<T, PrefKeysS> || std::same_as<T, PrefKeysI> || std::same_as<T, PrefKeysB> ||
                  std::same_as<T, PrefKeysF>;

/// The device's preferences, by typed keys. A change holds at once and is durable after Save. Objects are
/// kept as XML: see ClientPrefsUtils.h. Main thread only.
class ClientPrefs {
 public:
    /// The prefix stands before every name in the store.
    explicit ClientPrefs(std::string prefix = "") : m_prefix(std::move(prefix)) {}

    /// Throws NullReferenceException until the configuration is loaded.
    static ClientPrefs& Instance() { return *SharedInstance(); }
    static const std::shared_ptr<ClientPrefs>& SharedInstance();
    static void SetInstance(std::shared_ptr<ClientPrefs> prefs);

    void SetKey(PrefKeysS key, std::string_view value);
    void SetKey(PrefKeysB key, bool value);
    void SetKey(PrefKeysF key, float value);
    void SetKey(PrefKeysI key, int value);
    template <class E>
        requires std::is_enum_v<E>
    void SetKey(PrefKeysI key, E value) {
        SetKey(key, static_cast<int>(value));
    }

    std::string GetKey(PrefKeysS key, std::string_view defaultValue = "") const;
    bool GetKey(PrefKeysB key, bool defaultValue) const;
    float GetKey(PrefKeysF key, float defaultValue) const;
    int GetKey(PrefKeysI key, int defaultValue) const;
    /// The stored number, whether a member has it or not.
    template <class E>
        requires std::is_enum_v<E>
    E GetKey(PrefKeysI key, E defaultValue = {}) const {
        return static_cast<E>(GetKey(key, static_cast<int>(defaultValue)));
    }

    bool HasKey(PrefKey auto key) const { return Has(GetKeyName(key)); }
    void DeleteKey(PrefKey auto key) { Delete(GetKeyName(key)); }

    // Switches that each account has for itself.

    void SetKey(int accountId, PrefKeysB key, bool value);
    bool GetKey(int accountId, PrefKeysB key, bool defaultValue) const;
    bool HasKey(int accountId, PrefKeysB key) const { return Has(GetKeyName(accountId, key)); }
    void DeleteKey(int accountId, PrefKeysB key) { Delete(GetKeyName(accountId, key)); }

    /// Deletes every typed key but those with these names, and saves. The switches of accounts stay.
    void DeletePreferences(const std::vector<std::string>& excludeNames = {});

    /// A disk that refuses is logged; the changes then wait for the next time.
    void Save();

    std::string GetKeyName(PrefKey auto key) const { return m_prefix + EnumText(key); }

 private:
    std::string GetKeyName(int accountId, PrefKeysB key) const {
        return std::to_string(accountId) + GetKeyName(key);
    }
    static bool Has(const std::string& name);
    static void Delete(const std::string& name);

    const std::string m_prefix;
};

}  // namespace zarn
