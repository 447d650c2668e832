#pragma once
#include <memory>
#include <string>
#include <vector>

#include "client/texts/LocalizationStringIds.h"
#include "platform/ui/graphics/Sprite.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
class DataFields;
struct Entity;
struct MilestoneData;
}  // namespace zarn

namespace zarn::talents {

/// How players see what a talent does.
struct TalentVisualDataRaw {
    int TypeId = 0;
    std::shared_ptr<const zarn::Sprite> Sprite;
    bool PercentValue = false;
    /// Less is better: it is shown with a minus sign.
    bool BenefitInversion = false;
    LocalizationStringIds MeasureHint = LocalizationStringIds::TALENTS_BONUS_HINT_BASE;

    /// "+15", "-5%"; nothing is just "0".
    std::string ValueText(int value) const;
    void DataParts(DataFields& data);
};

struct TalentsVisualDataConfig {
    static constexpr const char* NAME = "TalentsVisualDataConfig";

    TalentVisualDataRaw DefaultTalent;
    std::vector<TalentVisualDataRaw> Talents;

    /// One that is missing is logged and looks like the default.
    const TalentVisualDataRaw& Of(int talentTypeId) const;
    void DataParts(DataFields& data);
};

namespace TalentsUtils {

inline constexpr char COMMON_RUNE_NAME[] = "icon_rune_common", RARE_RUNE_NAME[] = "icon_rune_rare",
                      EPIC_RUNE_NAME[] = "icon_rune_epic";

/// The icon of a currency as it stands in a text; empty for what is none.
std::string GetCostSpriteTag(const Entity& currency);
/// Whose colours that part of the tree has; none where both factions have reached it.
FactionEnum GetFactionForMilestone(const MilestoneData& milestone);

}  // namespace TalentsUtils

}  // namespace zarn::talents
