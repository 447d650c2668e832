#pragma once
#include "client/gui/elements/RichHintData.h"
#include "client/meta/rewards/RewardItemData.h"
#include "client/texts/TextOrId.h"
#include "platform/scene/Live.h"
#include "platform/values/Containers.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn {
class DataFields;
class SceneObject;
}  // namespace zarn

// How feature packs look, by what they do.
namespace zarn::rewards {

/// What the placeholders of a hint's texts are filled with.
ENUM(FeatureEntityHintKind,
     BaseCard,     // title: the first value
     Premium,      // title: the days that are left
     BaseFeature,  // title: the first value; subtitle: the time that is left
     BattlePass)   // subtitle: the wins that count today, of how many; description: how many, their points

struct FeatureEntityHint {
    FeatureEntityHintKind Kind{};
    LocalizationStringIds Title = kNoTextId, Subtitle = kNoTextId, Description = kNoTextId;

    RichHintData GetHintData(const FeaturePackData& pack) const;
    /// Of a pack that nobody has yet.
    RichHintData GetHintData(const FeaturePackType& type) const;
    void DataParts(DataFields& data);
};

struct FeatureEntityVisualData {
    RewardVisualizeMethod ShowMethod{};
    std::string SpriteName;
    /// Where the factions have pictures of their own.
    std::string DarkFactionSpriteName, LightFactionSpriteName;
    bool IsNeedShowMultiplier = false;
    std::optional<Color> MultiplierColor;
    LocalizationStringIds Description = kNoTextId;
    /// "You will have {0} days"
    LocalizationStringIds HasOrAvailableFor = kNoTextId;
    FeatureEntityHint Hint;

    const std::string& GetFactionSpriteName(FactionEnum faction) const;
    void DataParts(DataFields& data);
};

/// As rewards.
class FeatureEntitiesVisualDataConfig {
 public:
    static constexpr const char* NAME = "FeatureEntitiesVisualDataConfig";
    using Effects = Map<FeaturePackEffectEnum, FeatureEntityVisualData>;

    /// An effect that has none is logged, and is not shown.
    const FeatureEntityVisualData& Of(FeaturePackEffectEnum effect) const;
    const Effects& All() const { return m_effects; }
    void DataParts(DataFields& data);

 private:
    Effects m_effects;
};

/// As small icons, on offers and on the rating track.
struct FeatureMiniIconVisualData {
    std::string SpriteName;
    FeatureEntityHint Hint;
    /// Effects behind and in front of the icon.
    Live<SceneObject> VFXBack, VFXFront;
    Color FadeColor;

    void DataParts(DataFields& data);
};

class FeatureEntitiesMiniIconsConfig {
 public:
    static constexpr const char* NAME = "FeatureEntitiesMiniIconsConfig";

    bool ContainsFeaturePackEffect(FeaturePackEffectEnum effect) const { return m_icons.Contains(effect); }
    /// Throws HVException for an effect that has none.
    const FeatureMiniIconVisualData& Of(FeaturePackEffectEnum effect) const;
    void DataParts(DataFields& data);

 private:
    Map<FeaturePackEffectEnum, FeatureMiniIconVisualData> m_icons;
};

}  // namespace zarn::rewards
