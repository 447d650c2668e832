/*
 * Picks localized texts for factions, for players without a clan, and for requests that the server
 * refused.
 */
#include "client/texts/LocalizationUtils.h"

#include "client/net/messages/RequestRejects.h"
#include "client/texts/LocalizationStringIds.h"
#include "shared/utils/ParamNames.h"

namespace zarn {

using Ids = LocalizationStringIds;

std::string LocalizationUtils::GetFactionName(FactionEnum faction) {
    switch (faction) {
        case FactionEnum::NONE:
            return "#Invalid faction";
        case FactionEnum::LIGHT:
            return Localized(Ids::LIGHT);
        case FactionEnum::DARK:
            return Localized(Ids::DARK);
    }
    // The switch has no default, so a value outside the enumerators, such as one cast from a bad
    // number, ends up here.
    throw ArgumentOutOfRangeException(fmt::format("faction: {}", faction));
}

std::string LocalizationUtils::GetClanNameOrNoClanString(const PublicAccount&) {
    return Localized(Ids::NO_CLAN);
}

// The answer's class selects a function, which turns the status into a text id. A class without an
// entry and an exception on the way, which is logged, both end at the general text below.
std::string BaseExceptionErrorMessageLocalizer::LocalizeStatus(
    const ServerNotConfirmedException& refusal) const {
    try {
        const Text answerClass = refusal.Parameters().TryGetPairValue(CEParamNameS::MessageClass);
        const auto found = m_statusCodesDictionary.find(answerClass.Str());
        if (found != m_statusCodesDictionary.end())
            return m_localization->GetString(found->second(refusal.Status()));
    } catch (...) {
        m_logger->Exception("BaseExceptionErrorMessageLocalizer::LocalizeStatus", std::current_exception());
    }
    return m_localization->GetString(Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM);
}

}  // namespace zarn
