/*
 * Turns a reward into the data shown for it by handing it to the finder registered for its product
 * type. The public lookups do their work inside FindSafely, so an exception from a finder or from
 * the universal rewards repository ends as a log entry and placeholder data. A product item of
 * type UNIVERSAL_REWARD is first swapped for the item behind it, one level deep. The chest and
 * specific-data lookups skip that swap.
 */
#include "client/meta/rewards/RewardItemDataFactory.h"

#include "client/gui/ParamNames.h"
#include "client/meta/ParamNames.h"
#include "client/meta/rewards/UniversalRewardsRepository.h"
#include "core/logging/HVLogger.h"
#include "core/numbers/IntUtils.h"
#include "core/parameters/ParamNames.h"

namespace zarn::rewards {
namespace {

/// What `find` gives, or else a stand-in and an entry in the log.
RewardItemData FindSafely(const ParamsPairList& parameters, const std::function<RewardItemData()>& find) {
    try {
        return find();
    } catch (...) {
        HVLogger::Exception("Can not create RewardItemData", parameters, std::current_exception());
        return {.TextTitle = "Invalid data"};
    }
}

ParamsPairList Describe(ProductItemTypeEnum type, int typeId) {
    return {{CEParamNameS::Type, EnumText(type)}, {CEParamNameS::Identifier, typeId}};
}

}  // namespace

std::string RewardItemData::ToString() const {
    return fmt::format("RewardItemData with TextTitle={}, Rarity={}, CardType={}", TextTitle,
                       Rarity ? EnumText(*Rarity) : "", CardType ? EnumText(*CardType) : "");
}

// An unset method counts as showable, like Card. Text is refused with an error in the log; the
// dereference there is valid because an empty optional never equals Text.
bool NoneAndTextVisualizationFilter::CanShowReward(const RewardItemData& data) const {
    if (data.VisualizeMethod == RewardVisualizeMethod::Text) {
        HVLogger::Error(
            fmt::format("NoneAndTextVisualizationFilter.CanShowReward:: Can't show reward with visualize "
                        "method: {}.",
                        EnumText(*data.VisualizeMethod)));
    }
    return !data.VisualizeMethod || data.VisualizeMethod == RewardVisualizeMethod::Card;
}

ClientSpecificRewardData::ClientSpecificRewardData(ProductItemTypeEnum type, int typeId, int amount)
    : Type(type), TypeId(typeId), Amount(amount), Count(std::to_string(amount)) {}

// Members initialise in the order of their declaration, and ChestItem is declared last, so the
// move comes after Type, TypeId and Count have read the item. Amount keeps its default of 1,
// because a chest line has a range, which Count carries as text.
ClientSpecificRewardData::ClientSpecificRewardData(Ref<zarn::ChestItem> item)
    : Type(ProductTypeOf(item->Type)),
      TypeId(item->TypeId),
      Count(IntUtils::GetRangeString(item->ValueMin, item->ValueMax)),
      ChestItem(std::move(item)) {}

RewardItemDataFactory::RewardItemDataFactory(const std::vector<std::shared_ptr<IRewardDataFinder>>& finders,
                                             std::shared_ptr<UniversalRewardsRepository> universalRewards)
    : m_universalRewardsRepository(std::move(universalRewards)) {
    for (const auto& finder : finders) m_rewardDataFinders.Add(finder->ProductItemType(), finder);
}

RewardItemData RewardItemDataFactory::GetRewardDataByProductItem(const Ref<ProductItem>& item) const {
    // A finder's failure is caught by the inner lookup's own FindSafely, so it is logged once and
    // its placeholder passes through here as a normal result. This outer guard is for what
    // resolving a universal reward throws.
    return FindSafely(Describe(item->Type, item->TypeId), [&] {
        return GetRewardItemDataBySpecificRewardData(CreateSpecificRewardDataFrom(item));
    });
}

RewardItemData RewardItemDataFactory::GetRewardItemDataByChestItem(const Ref<ChestItem>& item) const {
    return FindSafely({{CEParamNameS::ChestItem, ToText(item)}}, [&] {
        const ClientSpecificRewardData reward(item);
        return m_rewardDataFinders[reward.Type]->GetRewardItemData(reward);
    });
}

RewardItemData RewardItemDataFactory::GetRewardItemDataBySpecificRewardData(
    const ClientSpecificRewardData& reward) const {
    return FindSafely(Describe(reward.Type, reward.TypeId),
                      [&] { return m_rewardDataFinders[reward.Type]->GetRewardItemData(reward); });
}

ClientSpecificRewardData RewardItemDataFactory::CreateSpecificRewardDataFrom(
    const Ref<ProductItem>& item) const {
    if (item->Type != ProductItemTypeEnum::UNIVERSAL_REWARD) return ClientSpecificRewardData(*item);
    const Ref<ProductItem> specific = m_universalRewardsRepository->GetSpecificRewardByUniversalReward(item);
    // Stops after one step, so a universal reward that refers to itself can't send the lookup
    // round in circles.
    if (specific->Type == ProductItemTypeEnum::UNIVERSAL_REWARD) {
        throw HVException(
            "Reward visualization process has been stopped because the UNIVERSAL REWARD refers to another "
            "UNIVERSAL_REWARD");
    }
    // Type and id come from the specific item but the amount from the universal one: 3 of a
    // universal reward that stands for 20 coins gives an amount of 3.
    return {specific->Type, specific->TypeId, item->Amount};
}

}  // namespace zarn::rewards
