#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/ParamNames.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/meta/rewards/FeatureEntityVisuals.h"
#include "client/meta/rewards/RewardItemDataFactory.h"
#include "client/meta/rewards/finders/RewardDataFinders.h"
#include "client/texts/Localization.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "core/time/TimeSource.h"

namespace zarn::rewards {
namespace {

constexpr int NORMAL_EXPIRE_DURATION = 7, RARE_EXPIRE_DURATION = 30;
constexpr int kSecondsPerDay = 24 * 60 * 60;

/// For how long the player gets it, or how many there are.
std::pair<std::string, CountAlignment> GetCountStringAndAlignment(const FeaturePackType& pack,
                                                                  const ClientSpecificRewardData& reward) {
    if (reward.ChestItem) return {reward.Count, CountAlignment::Center};
    switch (pack.ExpireType) {
        case FeaturePackExpireEnum::ByDays:
            return {GUIUtils::FormatLocalizedTime1Component(std::int64_t{reward.Amount} *
                                                            pack.ExpireDuration * kSecondsPerDay),
                    CountAlignment::Center};
        case FeaturePackExpireEnum::Infinite:
        case FeaturePackExpireEnum::ByBPEnding:
            return {reward.Count, CountAlignment::Right};
    }
    HVLogger::Error("RewardDataFinderFeaturePack.GetCountStringAndAlignment::Not support fot this ExpireType",
                    {{CEParamNameS::FeaturePackType, ToText(pack)}});
    return {"", CountAlignment::Right};
}

/// Premium is the rarer the longer it lasts.
RarityEnum RarityOf(const FeaturePackType& pack) {
    if (pack.EffectType != FeaturePackEffectEnum::Premium) return RarityEnum::LEGENDARY;
    if (pack.ExpireDuration <= NORMAL_EXPIRE_DURATION) return RarityEnum::NORMAL;
    return pack.ExpireDuration <= RARE_EXPIRE_DURATION ? RarityEnum::RARE : RarityEnum::UNIQUE;
}

class RewardDataFinderFeaturePack final : public IRewardDataFinder {
 public:
    using Interfaces = Types<IRewardDataFinder>;
    struct Needs {
        std::shared_ptr<MetaDictionaryDataSource> PackTypes;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<FeatureEntitiesVisualDataConfig> Visuals;
        std::shared_ptr<MainSpritesCollection> Sprites;
        std::shared_ptr<ITimeSource> Time;
    };
    explicit RewardDataFinderFeaturePack(Needs needs) : m(std::move(needs)) {}

    ProductItemTypeEnum ProductItemType() const override { return ProductItemTypeEnum::FEATURE_PACK; }
    RewardItemData GetRewardItemData(const ClientSpecificRewardData& reward) override {
        const Ref<FeaturePackType> pack = m.PackTypes->FeaturePackTypes().GetOr(reward.TypeId, nullptr);
        if (!pack) {
            HVLogger::Error("RewardDataFinderFeaturePack.TryGetFeaturePackType::Not found FeaturePackType!",
                            {{CEParamNameI::FeaturePackTypeId, reward.TypeId}});
            return {.TextTitle = "UnknownFeaturePack"};
        }
        const FeatureEntityVisualData& visual = m.Visuals->Of(pack->EffectType);
        RewardItemData data;
        data.VisualizeMethod = visual.ShowMethod;
        if (visual.ShowMethod == RewardVisualizeMethod::Text && !reward.ChestItem)
            data.TextDescription = Localized(visual.Description);
        if (visual.ShowMethod == RewardVisualizeMethod::Card) FillCard(data, *pack, visual, reward);
        return data;
    }

 private:
    void FillCard(RewardItemData& data, const FeaturePackType& pack, const FeatureEntityVisualData& visual,
                  const ClientSpecificRewardData& reward) const {
        std::tie(data.Count, data.Alignment) = GetCountStringAndAlignment(pack, reward);
        const RichHintData hint = visual.Hint.GetHintData(pack);
        data.TextTitle = hint.TitleText;
        data.TextDescription = hint.DescriptionText;
        const int days = reward.Amount * pack.ExpireDuration + DaysLeft(pack.EffectType);
        data.TextHasOrAvailableFor = pack.ExpireType == FeaturePackExpireEnum::ByDays
                                         ? Localized(visual.HasOrAvailableFor, days)
                                         : hint.TitleText;
        data.Rarity = RarityOf(pack);
        data.Sprite = m.Sprites->GetFeatureEntitySprite(visual.SpriteName);
        data.IsRectangularIcon = true;
        if (visual.IsNeedShowMultiplier && !pack.EffectValue.IsEmpty()) {
            data.FeatureEffectValue = pack.EffectValue[0];
            data.FeatureEffectMultiplierColor = visual.MultiplierColor;
        }
    }

    /// Whole days of the pack that the player has.
    int DaysLeft(FeaturePackEffectEnum effect) const {
        const Ref<FeaturePackData> active = m.Packs->FeaturePacks().GetOr(effect, nullptr);
        if (!active || active->ExpireType != FeaturePackExpireEnum::ByDays) return 0;
        const std::int64_t now = m.Time->GetDateTimeNow().ToUnixMilliseconds() / 1000;
        return static_cast<int>(std::max<std::int64_t>(0, active->ExpireDate - now) / kSecondsPerDay);
    }

    const Needs m;
};

}  // namespace

void BindFeaturePackFinder(Container& scene) { scene.BindInterfacesTo<RewardDataFinderFeaturePack>(); }

}  // namespace zarn::rewards
