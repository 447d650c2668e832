#pragma once
#include <functional>
#include <memory>

#include "client/net/messages/ConnectorStateErrors.h"
#include "client/texts/PersistentLocalizationRepository.h"

// What keeps the main scene in step with the language.
namespace zarn {

/// The main scene's connector, as far as new dictionaries need it.
class ILocalizationUpdater {
 public:
    virtual ~ILocalizationUpdater() = default;

    /// Downloads the dictionary and makes it the repository's.
    virtual void UpdateLocalization(Ref<ResourceDescription> resource, std::function<void()> onCompleted,
                                    std::function<void(ConnectorStateErrors)> onFailed,
                                    Ref<HolmvikLocale> locale) = 0;
};

namespace LocalizationSystemInstaller {

/// From then on a new language aligns and writes the texts below `root` anew, and those of the services that
/// are bound as ILocalizable; and dictionaries that the server announces are loaded.
void UseLocalizationSystem(Container& container, Transform& root);

}  // namespace LocalizationSystemInstaller

}  // namespace zarn
