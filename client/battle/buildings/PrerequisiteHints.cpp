#include "client/battle/buildings/PrerequisiteHints.h"

#include "client/battle/logic/ParamNames.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/logging/HVLogger.h"
#include "core/numbers/IntUtils.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::view::ClientBuildingHelper {

namespace {

/// A building that a level needs.
struct Requirement {
    const BuildingType* Prototype;
    int Level;
    bool IsMet;
    bool IsLimit = false;  // it is needed at that level because there are too many of the other

    bool HasLevels() const { return Prototype->Levels.Count() > 1; }
    bool IsOutOfReach() const { return Level >= Prototype->Levels.Count(); }
};

/// The first level of the headquarters, from `hqLevel` on, that allows one more than `count`.
int LevelThatAllowsMore(const BuildingLevelType& level, int count, int hqLevel) {
    while (hqLevel < level.HqCount.Length() && level.HqCount[hqLevel] != kUnlimitedCount &&
           level.HqCount[hqLevel] <= count)
        ++hqLevel;
    return hqLevel;
}

struct Requirements {
    explicit Requirements(const BuildingLevelType& level) {
        const ClientBuildingLevelTypeInfo& info = GetLevelInfo(level.Id);
        Count = CalcBuildingsByLevelIncludeProcessed(*info.Prototype, info.Level);
        IsLimitUnexplained = IsBuildingLimitExceeded(info);
        for (const Ref<Contribution>& contribution : level.ParsedContribs) {
            const ClientBuildingLevelTypeInfo& needed = GetLevelInfo(contribution->Id);
            if (needed.Prototype == info.Prototype) continue;
            Requirement requirement{needed.Prototype, needed.Level,
                                    CalcBuildingsConstructed(contribution->Id) >= contribution->Count};
            // The first building with levels is the one that sets the limit.
            if (requirement.HasLevels() && std::exchange(IsLimitUnexplained, false) && requirement.IsMet)
                requirement = {needed.Prototype, LevelThatAllowsMore(level, Count, needed.Level + 1), false,
                               true};
            Items.push_back(requirement);
        }
        // A level may be limited by headquarters that it does not name among its needs. Without any there is
        // room for none.
        if (IsLimitUnexplained && level.HqBldLevel > 0) {
            Items.push_back({GetLevelInfo(level.HqBldLevel).Prototype, LevelThatAllowsMore(level, Count, 0),
                             false, true});
            IsLimitUnexplained = false;
        }
    }

    std::vector<Requirement> Items;
    int Count;  // of the level that is asked for
    bool IsLimitUnexplained;
};

void CheckIsMissing(const BuildingLevelType& level, int count, const BuildingLevelType& hqLevel) {
    const int hqCount = CalcBuildingsConstructed(hqLevel.Id);
    if (hqCount == 0) return;
    const std::string_view error = "GetBuildingContributionFmt::Building count error";
    HVLogger::Error(fmt::format("{} (levelPrototype.Id={}, count={}, hqLevelPrototype.Id={}, hqCount={})",
                                error, level.Id, count, hqLevel.Id, hqCount),
                    error);
}

std::string Line(const Requirement& requirement) {
    return fmt::format("<color=\"{}\">{} {}</color>", requirement.IsMet ? "green" : "red",
                       Localized(requirement.Prototype->Name),
                       requirement.HasLevels() ? IntUtils::ArabicToRoman(requirement.Level + 1) : "");
}

/// A unit may name a level twice: as the one that trains it, and as one that it needs.
std::vector<ClientBuildingLevelTypeInfo> NeededOnce(const ClientBuilding* from, const UnitType& unitType,
                                                    int first) {
    std::vector<ClientBuildingLevelTypeInfo> needed = GetBuildingsNeededForHint(from, unitType, first);
    const auto repeated = std::ranges::unique(needed, {}, &ClientBuildingLevelTypeInfo::LevelPrototype);
    needed.erase(repeated.begin(), repeated.end());
    return needed;
}

HintSoundParams::value_type SoundParam(const BuildingType& type) {
    return {std::string(type.ModelName), GetActiveBuildingCount(type)};
}

}  // namespace

std::string GetBuildingContributionFmt(const BuildingLevelType& level, LocalizationStringIds stringId,
                                       LocalizationStringIds limitStringId) {
    const Requirements requirements(level);
    std::vector<std::string> lines;
    for (const Requirement& requirement : requirements.Items) {
        if (requirement.IsOutOfReach()) return Localized(limitStringId);
        if (requirement.IsLimit)
            CheckIsMissing(level, requirements.Count, *requirement.Prototype->Levels[requirement.Level]);
        lines.push_back(Line(requirement));
    }
    if (requirements.IsLimitUnexplained) {
        const std::string_view error = "GetBuildingContributionFmt::isBuildingLimitExceeded=true";
        HVLogger::Error(fmt::format("{}, levelPrototype.Id={}", error, level.Id), error);
    }
    return fmt::format("{}\n{}", Localized(stringId), fmt::join(lines, "\n"));
}

std::string GetBuildingContributionFmt(const BuildingLevelType& level, LocalizationStringIds stringId) {
    std::string text = Localized(stringId);
    AppendBuildingContributionFmt(text, level);
    return text;
}

void AppendBuildingContributionFmt(std::string& text, const BuildingLevelType& level) {
    const ClientBuildingLevelTypeInfo& info = GetLevelInfo(level.Id);
    text += fmt::format("\n<color=red>{} {}</color>", Localized(info.Prototype->Name),
                        IntUtils::ArabicToRoman(info.Level + 1));
}

std::string GetBuildingNeededFormattedStringForHint(const ClientBuilding* from, const UnitType& unitType,
                                                    int first) {
    std::string text = Localized(LocalizationStringIds::BUILDING_CONTRIBUTION_REQUIRES);
    for (const ClientBuildingLevelTypeInfo& info : NeededOnce(from, unitType, first))
        AppendBuildingContributionFmt(text, *info.LevelPrototype);
    return text;
}

HintSoundParams GetSoundParamsForUnitContributionHint(const UnitType& unitType) {
    HintSoundParams params;
    for (const ClientBuildingLevelTypeInfo& info : NeededOnce(nullptr, unitType, 0))
        params.push_back(SoundParam(*info.Prototype));
    if (params.empty()) {
        HVLogger::Error(
            "ClientBuildingHelper.GetSoundParamsForUnitContributionHint::contribution list is empty",
            {{CEParamNameS::Unit, unitType.ModelName}});
    }
    return params;
}

HintSoundParams GetSoundParamsForBuildingContributionHint(const BuildingLevelType& level,
                                                          LocalizationStringIds limitStringId) {
    HintSoundParams params;
    const Requirements requirements(level);
    for (const Requirement& requirement : requirements.Items) {
        if (requirement.IsOutOfReach()) params.emplace_back(EnumText(limitStringId), 0);
        if (!requirement.IsMet) params.push_back(SoundParam(*requirement.Prototype));
    }
    return params;
}

}  // namespace zarn::view::ClientBuildingHelper
