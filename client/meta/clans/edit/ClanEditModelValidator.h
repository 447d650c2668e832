#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "platform/values/Enum.h"

namespace zarn {
class PersistentClanConfigurationModel;
class RichHintUIService;
}  // namespace zarn

namespace zarn::clans {

struct ClanEditWindowModel;

ENUM(ClanValidationResult, Success, InvalidName, InvalidDescription)

/// What a clan may be called, and how long it may be described. The limits are the server's.
class ClanEditModelValidator {
 public:
    ClanEditModelValidator(std::shared_ptr<PersistentClanConfigurationModel> configuration,
                           std::shared_ptr<RichHintUIService> hints)
        : m_configuration(std::move(configuration)), m_hints(std::move(hints)) {}

    /// Whether a name may begin like that, while it is typed.
    bool IsValidInputText(std::string_view name) const;
    bool ValidateClanNameLength(std::string_view name) const;
    bool ValidateClanName(std::string_view name) const;
    /// The first fault.
    ClanValidationResult ValidateClanModel(const ClanEditWindowModel& clan) const;

    void TellFault(ClanValidationResult fault) const;

 private:
    bool Matches(std::string_view name, const std::string& pattern) const;

    const std::shared_ptr<PersistentClanConfigurationModel> m_configuration;
    const std::shared_ptr<RichHintUIService> m_hints;
    mutable std::string m_brokenPattern;
};

}  // namespace zarn::clans
