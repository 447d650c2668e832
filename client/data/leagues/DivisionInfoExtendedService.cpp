#include "client/data/leagues/DivisionInfoExtendedService.h"

#include "client/data/ParamNames.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/texts/Localization.h"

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
