#pragma once
#include <functional>
#include <memory>

#include "client/app/config/ClientPrefs.h"
#include "core/logging/HVException.h"
#include "core/logging/HVLogger.h"
#include "platform/reactive/ReactiveProperty.h"

namespace zarn {

namespace detail {

template <class T>
struct PrefKeyOf {
    using Type = PrefKeysI;  // numbers and members of enums
};
template <>
struct PrefKeyOf<bool> {
    using Type = PrefKeysB;
};
template <>
struct PrefKeyOf<float> {
    using Type = PrefKeysF;
};
template <>
struct PrefKeyOf<std::string> {
    using Type = PrefKeysS;
};

}  // namespace detail

/// A choice that this device remembers. Views follow it like any property, and setting it stores it:
///
///     Setting<float> MusicVolume{prefs, PrefKeysF::MusicVolume, 0.8f};
///
/// Where nothing is stored, or what `isAllowed` refuses, it has its default.
template <class T>
class Setting : public ReactiveProperty<T> {
 public:
    using Key = detail::PrefKeyOf<T>::Type;
    using Check = std::function<bool(const T&)>;

    Setting(std::shared_ptr<ClientPrefs> prefs, Key key, T otherwise = {}, Check isAllowed = nullptr)
        : m_prefs(std::move(prefs)), m_key(key), m_isAllowed(std::move(isAllowed)) {
        Read(std::move(otherwise));
    }

    /// Reads what is stored anew, with that default.
    void Read(T otherwise) {
        T stored = m_prefs->GetKey(m_key, otherwise);
        if (m_isAllowed && !m_isAllowed(stored)) {
            HVLogger::Warning("A stored setting is out of range", {{CEParamNameS::ElementKey, m_key}});
            stored = std::move(otherwise);
        }
        Override(std::move(stored));
    }
    /// Has that value for now, without storing it.
    void Override(T value) { ReactiveProperty<T>::SetValue(std::move(value)); }

    void SetValue(T value) {
        m_prefs->SetKey(m_key, value);
        ReactiveProperty<T>::SetValue(std::move(value));
    }
    void SetValueAndForceNotify(T value) {
        m_prefs->SetKey(m_key, value);
        ReactiveProperty<T>::SetValueAndForceNotify(std::move(value));
    }
    Setting& operator=(T value) {
        SetValue(std::move(value));
        return *this;
    }

 private:
    const std::shared_ptr<ClientPrefs> m_prefs;
    const Key m_key;
    const Check m_isAllowed;
};

}  // namespace zarn
