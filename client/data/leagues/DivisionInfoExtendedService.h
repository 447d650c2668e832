#pragma once
#include <memory>

#include "platform/values/Text.h"

namespace zarn {

class Localization;
class PersistentLeaguesRepository;

/// Names divisions for the screens of clans.
class DivisionInfoExtendedService {
 public:
    DivisionInfoExtendedService(std::shared_ptr<PersistentLeaguesRepository> leagues,
                                std::shared_ptr<Localization> localization)
        : m_leagues(std::move(leagues)), m_localization(std::move(localization)) {}

    /// Absent, and logged, for an unknown id.
    Text TryGetDivisionLocalizedName(int divisionId) const;

 private:
    const std::shared_ptr<PersistentLeaguesRepository> m_leagues;
    const std::shared_ptr<Localization> m_localization;
};

}  // namespace zarn
