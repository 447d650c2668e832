#pragma once
#include <memory>
#include <string>

#include "core/logging/HVLogger.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/values/Named.h"

namespace zarn {

/// Settings that come with the application under the name of their class.
template <class T>
class SettingsAssetSingleton {
 public:
    /// Null, and an error in the log, as long as there are none.
    static std::shared_ptr<T> Instance() {
        auto asset = BuiltInResources::Current().Load<T>(Named::ShortNameOf<T>());
        if (!asset) {
            HVLogger::Error(std::string(Named::TypeNameOf<T>()) +
                            "::SettingsAsset instance not found in Resources folder");
        }
        return asset;
    }
};

}  // namespace zarn
