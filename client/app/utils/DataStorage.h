#pragma once
#include <map>
#include <memory>
#include <optional>

#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "platform/values/Named.h"

namespace zarn {

/// Objects of any named class, by the members of an enum. Main thread only.
template <class Key>
class DataStorage {
 public:
    void Set(Key key, std::shared_ptr<Named> data) { m_storage[key] = std::move(data); }
    bool Delete(Key key) { return m_storage.erase(key) > 0; }

    /// None where nothing was set, or something of another class, which is logged. What was set may be null.
    template <class T>
    std::optional<std::shared_ptr<T>> Get(Key key) const {
        const auto found = m_storage.find(key);
        if (found == m_storage.end()) return std::nullopt;
        const std::shared_ptr<T> data = std::dynamic_pointer_cast<T>(found->second);
        if (data || !found->second) return data;
        HVLogger::Error("Invalid cast type", {{CEParamNameS::Class, found->second->ShortTypeName()}});
        return std::nullopt;
    }

 private:
    std::map<Key, std::shared_ptr<Named>> m_storage;
};

}  // namespace zarn
