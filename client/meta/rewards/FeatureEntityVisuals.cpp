#include "client/meta/rewards/FeatureEntityVisuals.h"

#include "client/data/ParamNames.h"
#include "client/meta/ParamNames.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "core/time/TimeUtils.h"
#include "platform/scene/DataFields.h"

namespace zarn::rewards {
namespace {

std::string TextOf(LocalizationStringIds id, const auto&... arguments) {
    return id == kNoTextId ? "" : Localized(id, arguments...);
}

std::string FirstValue(const FeaturePackData& pack) {
    return pack.EffectValue.IsEmpty() ? "" : std::to_string(pack.EffectValue[0]);
}

std::string TimeLeft(const FeaturePackData& pack) {
    const std::int64_t now = TimeUtils::ServerDateTimeNow().ToUnixMilliseconds() / 1000;
    return GUIUtils::FormatLocalizedTime(std::max<std::int64_t>(0, pack.ExpireDate - now));
}

std::string WinsPerDay(const FeaturePackData& pack) {
    if (const Text* wins = pack.CustomData.Find(FeaturePackCustomDataType::WinsPerDayBP)) return wins->Str();
    HVLogger::Error(
        "BaseFeatureEntityHintVisualization.GetHintData::Failed to get "
        "FeaturePackCustomDataType.WinsPerDayBP "
        "value in CustomData",
        {{CEParamNameS::FeaturePackType, EnumText(pack.EffectType)}});
    return "";
}

/// "+10, +8"
std::string Bonuses(const FeaturePackData& pack) {
    return fmt::format("{:+}", fmt::join(pack.EffectValue, ", "));
}

}  // namespace

RichHintData FeatureEntityHint::GetHintData(const FeaturePackData& pack) const {
    switch (Kind) {
        case FeatureEntityHintKind::BaseCard:
            return {.TitleText = TextOf(Title, FirstValue(pack)), .DescriptionText = TextOf(Description)};
        case FeatureEntityHintKind::Premium:
            return {.TitleText = TextOf(Title, pack.DurationLeft), .DescriptionText = TextOf(Description)};
        case FeatureEntityHintKind::BaseFeature:
            return {.TitleText = TextOf(Title, FirstValue(pack)),
                    .SubtitleText = TextOf(Subtitle, TimeLeft(pack)),
                    .DescriptionText = TextOf(Description)};
        case FeatureEntityHintKind::BattlePass:
            break;
    }
    const int count = pack.EffectValue.Count();
    return {.TitleText = TextOf(Title),
            .SubtitleText = TextOf(Subtitle, WinsPerDay(pack), count),
            .DescriptionText = TextOf(Description, count, Bonuses(pack))};
}

RichHintData FeatureEntityHint::GetHintData(const FeaturePackType& type) const {
    FeaturePackData pack;
    pack.EffectType = type.EffectType;
    for (const int value : type.EffectValue) pack.EffectValue.Add(value);
    pack.CustomData = {{FeaturePackCustomDataType::ExpireDate, std::to_string(type.ExpireDuration)},
                       {FeaturePackCustomDataType::WinsPerDayBP, std::to_string(type.EffectValue.Count())}};
    pack.ExpireType = type.ExpireType;
    pack.DurationLeft = type.ExpireDuration;
    return GetHintData(pack);
}

void FeatureEntityHint::DataParts(DataFields& data) {
    data("Kind", Kind);
    data("Title", Title);
    data("Subtitle", Subtitle);
    data("Description", Description);
}

const std::string& FeatureEntityVisualData::GetFactionSpriteName(FactionEnum faction) const {
    if (faction != FactionEnum::LIGHT && faction != FactionEnum::DARK)
        throw ArgumentOutOfRangeException("faction");
    const std::string& own = faction == FactionEnum::LIGHT ? LightFactionSpriteName : DarkFactionSpriteName;
    return own.empty() ? SpriteName : own;
}

void FeatureEntityVisualData::DataParts(DataFields& data) {
    data("ShowMethod", ShowMethod);
    data("Sprite", SpriteName);
    data("DarkSprite", DarkFactionSpriteName);
    data("LightSprite", LightFactionSpriteName);
    data("ShowMultiplier", IsNeedShowMultiplier);
    data("MultiplierColor", MultiplierColor);
    data("Description", Description);
    data("HasOrAvailableFor", HasOrAvailableFor);
    data("Hint", Hint);
}

void FeatureEntitiesVisualDataConfig::DataParts(DataFields& data) { data("Effects", m_effects); }

const FeatureEntityVisualData& FeatureEntitiesVisualDataConfig::Of(FeaturePackEffectEnum effect) const {
    static const FeatureEntityVisualData none;
    if (const FeatureEntityVisualData* found = m_effects.Find(effect)) return *found;
    HVLogger::Error("FeatureEntitiesVisualDataConfig.GetFeatureEntityShowMethod::Not found ShowMethod",
                    {{CEParamNameS::FeatureEntityEffectName, EnumText(effect)}});
    return none;
}

void FeatureMiniIconVisualData::DataParts(DataFields& data) {
    data("Sprite", SpriteName);
    data("Hint", Hint);
    data("VFXBack", VFXBack);
    data("VFXFront", VFXFront);
    data("FadeColor", FadeColor);
}

void FeatureEntitiesMiniIconsConfig::DataParts(DataFields& data) { data("Effects", m_icons); }

const FeatureMiniIconVisualData& FeatureEntitiesMiniIconsConfig::Of(FeaturePackEffectEnum effect) const {
    if (const FeatureMiniIconVisualData* found = m_icons.Find(effect)) return *found;
    throw HVException("FeatureEntitiesMiniIconsConfig.GetFeatureEntitySpriteName::Not found Sprite Name",
                      {{CEParamNameS::FeatureEntityEffectName, EnumText(effect)}});
}

}  // namespace zarn::rewards
