/*
 * Finds the concrete product that a universal reward stands for, which depends on the player's
 * league. Resolve does the work: it looks up the reward, asks the leagues repository for the
 * league that applies, and picks the entry for that league's level. The strict lookups report
 * failure as HVException, while TryGetSpecificReward and the list version log it and keep the
 * universal item.
 */
#include "client/meta/rewards/UniversalRewardsRepository.h"

#include "client/data/ParamNames.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/meta/ParamNames.h"
#include "core/values/EnumUtils.h"

namespace zarn::rewards {
namespace {

// Two known leagues settle it for each faction; one settles it just for a reward of its own
// faction. With only Dark set, a DARK reward is defined, a LIGHT one waits for its faction, and
// NONE waits for the younger faction.
LeagueDefinitionState StateOf(LeagueIds leagues, FactionEnum faction) {
    const bool isDefined = leagues.Dark != 0 ? leagues.Light != 0 || faction == FactionEnum::DARK
                                             : leagues.Light != 0 && faction == FactionEnum::LIGHT;
    if (isDefined) return LeagueDefinitionState::LeagueDefined;
    return faction == FactionEnum::NONE ? LeagueDefinitionState::LeagueWillBeDefinedByYoungerFaction
                                        : LeagueDefinitionState::LeagueWillBeDefinedBySpecificFaction;
}

/// The first one that fits; throws HVException for none.
template <class T>
const T& Find(const List<Ref<T>>& records, const auto& fits) {
    const auto found = std::ranges::find_if(records, [&](const Ref<T>& record) { return fits(*record); });
    if (found == records.end()) throw HVException("The rules lack it");
    return **found;
}

}  // namespace

UniversalRewardInfo UniversalRewardsRepository::GetSpecificRewardByUniversalRewardWithFullInformation(
    const Item& item, LeagueIds leagues) const {
    if (item->Type != ProductItemTypeEnum::UNIVERSAL_REWARD) {
        throw HVException("Incorrect type of product item. Must be UNIVERSAL_REWARD",
                          {{CEParamNameI::RewardId, item->TypeId},
                           {CEParamNameS::RewardType, GetNamedEnum(item->Type, "Unknown")}});
    }
    return Resolve(item->TypeId, leagues);
}

UniversalRewardInfo UniversalRewardsRepository::Resolve(int universalRewardId, LeagueIds leagues) const {
    // Declared outside the try so that the handler can report its id, or -1 if the failure came
    // before a league was found.
    Ref<League> league;
    try {
        const auto& reward = Find(m_rewards->UniversalRewards(), [&](const UniversalReward& candidate) {
            return candidate.Id == universalRewardId;
        });
        league =
            m_persistentLeaguesRepository->GetLeagueForReward(leagues.Dark, leagues.Light, reward.Faction);
        // The rules number the levels of leagues here.
        const auto& entry =
            Find(m_rewards->UniversalRewardItems(), [&](const UniversalRewardItem& candidate) {
                return candidate.RewardId == universalRewardId &&
                       (candidate.LeagueId == 0 || candidate.LeagueId == LeagueExtension::GetLevel(*league));
            });
        if (entry.LeagueId == 0 || entry.Products->ProductItems.Count() != 1) {
            throw HVException(
                "Universal reward contains more than one reward item. Support for this is not implemented in "
                "the client");
        }
        return {entry.Products->ProductItems[0], league, StateOf(leagues, reward.Faction)};
    } catch (const std::exception&) {
        // Wraps the failures thrown above as well, so callers get one exception type that carries
        // the ids and the cause.
        throw HVException("Сould not find a specific reward for the universal",
                          {{CEParamNameI::UniversalRewardId, universalRewardId},
                           {CEParamNameI::LeagueId, league ? league->Id : -1}},
                          std::current_exception());
    }
}

Ref<ProductItem> UniversalRewardsRepository::TryGetSpecificReward(const Item& item) const {
    if (item->Type != ProductItemTypeEnum::UNIVERSAL_REWARD) return item;
    try {
        return GetSpecificRewardByUniversalReward(item);
    } catch (const HVException& failure) {
        // Callers get the universal item itself back, so they must be ready to meet that type in
        // the result.
        HVLogger::Exception("The reward stays a universal one", failure);
        return item;
    }
}

List<Ref<ProductItem>> UniversalRewardsRepository::GetSpecificRewardsByUniversal(
    const List<Item>& items) const {
    List<Item> specific{Present};
    // Adds one result for each item, in the same order, so positions in both lists match even
    // where an item couldn't be resolved.
    for (const Item& item : items) specific.Add(TryGetSpecificReward(item));
    return specific;
}

}  // namespace zarn::rewards
