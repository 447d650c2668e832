#include "client/meta/talents/TalentsVisuals.h"

#include "client/data/ParamNames.h"
#include "client/data/talents/MilestonesRepository.h"
#include "client/gui/widgets/Currencies.h"
#include "core/logging/HVLogger.h"
#include "platform/scene/DataFields.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::talents {

std::string TalentVisualDataRaw::ValueText(int value) const {
    const char* const sign = value < 1 ? "" : BenefitInversion ? "-" : "+";
    return fmt::format("{}{}{}", sign, std::max(value, 0), PercentValue ? "%" : "");
}

void TalentVisualDataRaw::DataParts(DataFields& data) {
    data("TypeId", TypeId);
    data("Sprite", Sprite);
    data("PercentValue", PercentValue);
    data("BenefitInversion", BenefitInversion);
    data("MeasureHint", MeasureHint);
}

const TalentVisualDataRaw& TalentsVisualDataConfig::Of(int talentTypeId) const {
    const auto found = std::ranges::find(Talents, talentTypeId, &TalentVisualDataRaw::TypeId);
    if (found != Talents.end()) return *found;
    HVLogger::Error("TalentsVisualDataContainer::Data not found! Check it in config TalentsVisualDataConfig",
                    {{CEParamNameI::TalentTypeId, talentTypeId}});
    return DefaultTalent;
}

void TalentsVisualDataConfig::DataParts(DataFields& data) {
    data("DefaultTalent", DefaultTalent);
    data("Talents", Talents);
}

std::string TalentsUtils::GetCostSpriteTag(const Entity& currency) {
    if (&currency.recordType() != &Currency::Record) return "";
    for (const auto& [id, rune] : {std::pair{Currency::ID_COMMON_RUNES, COMMON_RUNE_NAME},
                                   {Currency::ID_RARE_RUNES, RARE_RUNE_NAME},
                                   {Currency::ID_EPIC_RUNES, EPIC_RUNE_NAME}}) {
        if (currency.Id == id) return fmt::format("<sprite name=\"{}\">", rune);
    }
    return CurrencyUtils::GetCurrencyIconString(currency.Id);
}

FactionEnum TalentsUtils::GetFactionForMilestone(const MilestoneData& milestone) {
    const bool isDark = milestone.AvailableByDarkDivision.Value();
    if (!isDark) return FactionEnum::LIGHT;
    return milestone.AvailableByLightDivision.Value() ? FactionEnum::NONE : FactionEnum::DARK;
}

}  // namespace zarn::talents
