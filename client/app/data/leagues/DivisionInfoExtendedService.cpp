/*
 * Looks up a division by its id and localizes its name; a std::exception on the way is logged with
 * the id and gives an empty text, which callers must be ready for.
 */
#include "client/app/data/leagues/DivisionInfoExtendedService.h"

#include "client/app/data/account/PersistentLeaguesRepository.h"
#include "client/gui/texts/Localization.h"

namespace zarn {

Text DivisionInfoExtendedService::TryGetDivisionLocalizedName(int divisionId) const {
    try {
        const auto info = m_leagues->GetDivisionByIdUnsafe(divisionId);
        return Text(m_localization->ParseLocalizationString(info->Division->Name));
    } catch (const std::exception&) {
        HVLogger::Exception("DivisionInfoExtendedService", {{CEParamNameI::DivisionId, divisionId}},
                            std::current_exception());
        return {};
    }
}

}  // namespace zarn
