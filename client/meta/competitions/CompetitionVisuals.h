/*
 * Holds the sprites of competitions and picks one by competition and faction. Both getters go
 * through one search and differ just in the pair of members, light and dark, that they name. The
 * data comes in through DataParts, and the getters only read it.
 */
#pragma once
#include <vector>

#include "platform/scene/DataFields.h"
#include "platform/ui/graphics/Sprite.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn::competitions {

/// How a competition looks, on the main screen and in its own section.
struct CompetitionVisualDataRaw {
    using SpritePtr = std::shared_ptr<const Sprite>;

    int Id = 0;
    SpritePtr MainScreenIconLight, MainScreenIconDark, IconLight, IconDark;

    void DataParts(DataFields& data) {
        data("Id", Id);
        data("MainScreenIconLight", MainScreenIconLight);
        data("MainScreenIconDark", MainScreenIconDark);
        data("IconLight", IconLight);
        data("IconDark", IconDark);
    }
};

/// The servers bring competitions; those that are not known here share a look, which has no dark side.
class CompetitionsVisualDataConfig {
 public:
    static constexpr const char* NAME = "CompetitionsVisualDataConfig";
    using SpritePtr = CompetitionVisualDataRaw::SpritePtr;

    SpritePtr GetCompetitionMainScreenIcon(int competitionId, FactionEnum faction) const {
        return Choose(competitionId, faction, &CompetitionVisualDataRaw::MainScreenIconLight,
                      &CompetitionVisualDataRaw::MainScreenIconDark);
    }
    SpritePtr GetCompetitionIcon(int competitionId, FactionEnum faction) const {
        return Choose(competitionId, faction, &CompetitionVisualDataRaw::IconLight,
                      &CompetitionVisualDataRaw::IconDark);
    }
    void DataParts(DataFields& data) {
        data("Default", m_defaultCompetitionVisualData);
        data("Competitions", m_competitionsVisualData);
    }

 private:
    using Icon = SpritePtr CompetitionVisualDataRaw::*;
    // Takes the first entry with this id, so a second one with the same id is not reached. An
    // unknown id gets the default's light sprite even for DARK. A known one gets its own sprite,
    // dark for DARK and light for any other value; if that pointer is empty it is returned as it
    // is, without falling back to the default.
    SpritePtr Choose(int id, FactionEnum faction, Icon light, Icon dark) const {
        const auto known = std::ranges::find(m_competitionsVisualData, id, &CompetitionVisualDataRaw::Id);
        if (known == m_competitionsVisualData.end()) return m_defaultCompetitionVisualData.*light;
        return (*known).*(faction == FactionEnum::DARK ? dark : light);
    }

    CompetitionVisualDataRaw m_defaultCompetitionVisualData;
    std::vector<CompetitionVisualDataRaw> m_competitionsVisualData;
};

}  // namespace zarn::competitions
