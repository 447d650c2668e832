// Ready, but the game uses only GetFactionName yet.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "client/texts/Localization.h"
#include "core/logging/PackagesLogger.h"

namespace zarn {

enum class FactionEnum : int;
struct PublicAccount;
class ServerNotConfirmedException;

namespace LocalizationUtils {

std::string GetFactionName(FactionEnum faction);
/// The text for players without a clan, whatever the account says.
std::string GetClanNameOrNoClanString(const PublicAccount& account);

}  // namespace LocalizationUtils

/// Says in the player's language why the server refused a request.
class BaseExceptionErrorMessageLocalizer {
 public:
    using GetLocalizationKeyByMessageDelegate = std::function<LocalizationStringIds(int status)>;
    /// By the name of the answer's class.
    using StatusCodes = std::map<std::string, GetLocalizationKeyByMessageDelegate>;

    BaseExceptionErrorMessageLocalizer(std::shared_ptr<HVPackagesLoggerAdapter> logger,
                                       std::shared_ptr<Localization> localization, StatusCodes statusCodes)
        : m_logger(std::move(logger)),
          m_localization(std::move(localization)),
          m_statusCodesDictionary(std::move(statusCodes)) {}

    std::string LocalizeStatus(const ServerNotConfirmedException& refusal) const;

 private:
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    const std::shared_ptr<Localization> m_localization;
    const StatusCodes m_statusCodesDictionary;
};

}  // namespace zarn
