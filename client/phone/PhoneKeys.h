#pragma once
#include <string>

#include "core/app/ApplicationUtils.h"

namespace zarn {

/// The settings asset with the keys that outside services issue for the application. It comes with a build
/// for a store, and is never logged.
struct PhoneKeys {
    static constexpr const char* NAME = "PhoneKeys";

    struct ByPlatform {
        std::string Android, IOS;

        const std::string& Current() const { return ApplicationUtils::IsIOS() ? IOS : Android; }
        void DataParts(auto& data) {
            data("Android", Android);
            data("IOS", IOS);
        }
    };
    ByPlatform AdMediation, Attribution;

    void DataParts(auto& data) {
        data("AdMediation", AdMediation);
        data("Attribution", Attribution);
    }
};

}  // namespace zarn
