#pragma once
#include <memory>

#include "client/app/config/ClientConfiguration.h"

namespace zarn {

class ClientConfigAndPrefsLoader {
 public:
    static constexpr const char* CONFIG_FILENAME = "config.xml";

    /// What the client starts with: the defaults, and over them what a tester has stored. It also makes
    /// ClientPrefs::Instance.
    static std::shared_ptr<ClientConfiguration> Load();
    static std::shared_ptr<ClientConfiguration> LoadDefault();

    /// What the file in the working folder says; null where it cannot be read. A bad value is logged and
    /// passed over, but a bad version of the logic throws HVException.
    static std::shared_ptr<ClientConfiguration> LoadFromFile();
    /// A document that takes the place of the file, unless it is absent.
    static void SetDynamicConfig(Text text) { s_dynamicConfig = std::move(text); }

    /// Only then does the language that the player chose count for more than the configured one.
    static inline bool IsDefaultLoaded = false;

 private:
    static inline Text s_dynamicConfig;
};

}  // namespace zarn
