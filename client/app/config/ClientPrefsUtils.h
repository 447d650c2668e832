#pragma once
#include <optional>

#include "client/app/config/ClientPrefs.h"
#include "core/tasks/SafeInvoke.h"
#include "core/xml/XmlUtils.h"

namespace zarn {

/// None where nothing is stored. Throws FormatException.
template <class T>
std::optional<T> DeserializeFromPrefKeyXml(const ClientPrefs& prefs, PrefKeysS key) {
    const std::string text = prefs.GetKey(key);
    return text.empty() ? std::nullopt : std::optional(XmlUtils::DeserializeFromString<T>(text));
}

template <class T>
void SerializeToPrefKeyXml(ClientPrefs& prefs, PrefKeysS key, const T& object) {
    prefs.SetKey(key, XmlUtils::SerializeToString(object));
}

/// Objects in the preferences of the client. These save what they change, and log in place of throwing.
namespace ClientPrefsUtils {

template <class T>
std::optional<T> DeserializeFromPrefKeyXml(PrefKeysS key) {
    std::optional<T> object;
    HVSafeInvoke([&] { object = zarn::DeserializeFromPrefKeyXml<T>(ClientPrefs::Instance(), key); });
    return object;
}

template <class T>
void SerializeToPrefKeyXml(PrefKeysS key, const T& object) {
    HVSafeInvoke([&] {
        zarn::SerializeToPrefKeyXml(ClientPrefs::Instance(), key, object);
        ClientPrefs::Instance().Save();
    });
}

inline void DeletePrefKey(PrefKeysS key) {
    HVSafeInvoke([key] {
        ClientPrefs::Instance().DeleteKey(key);
        ClientPrefs::Instance().Save();
    });
}

}  // namespace ClientPrefsUtils
}  // namespace zarn
