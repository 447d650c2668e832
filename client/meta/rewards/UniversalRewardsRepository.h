#pragma once
#include <memory>

#include "platform/values/Enum.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn {
struct League;
class MetaDictionaryDataSource;
class PersistentLeaguesRepository;
}  // namespace zarn

namespace zarn::rewards {

/// How certain the league is by which a reward is chosen.
ENUM(LeagueDefinitionState, Unknown = 0, LeagueDefined = 1, LeagueWillBeDefinedBySpecificFaction = 2,
     LeagueWillBeDefinedByYoungerFaction = 3)

/// Of a moment in the past; 0 stands for the player's league now.
struct LeagueIds {
    int Dark = 0, Light = 0;
};

struct UniversalRewardInfo {
    Ref<zarn::ProductItem> ProductItem;
    Ref<League> CurrentRewardLeague;
    zarn::rewards::LeagueDefinitionState LeagueDefinitionState{};
};

/// Some rewards are named in general, and each league has another thing for them. This finds the thing. It
/// throws HVException where the rules have none, or several.
class UniversalRewardsRepository {
 public:
    using Item = Ref<ProductItem>;

    UniversalRewardsRepository(std::shared_ptr<PersistentLeaguesRepository> leagues,
                               std::shared_ptr<MetaDictionaryDataSource> rewards)
        : m_persistentLeaguesRepository(std::move(leagues)), m_rewards(std::move(rewards)) {}

    /// For an item that is a universal reward.
    UniversalRewardInfo GetSpecificRewardByUniversalRewardWithFullInformation(const Item& item,
                                                                              LeagueIds leagues = {}) const;
    UniversalRewardInfo GetUniversalRewardInfoByUniversalReward(const UniversalReward& reward,
                                                                LeagueIds leagues = {}) const {
        return Resolve(reward.Id, leagues);
    }
    Item GetSpecificRewardByUniversalReward(const Item& item, LeagueIds leagues = {}) const {
        return GetSpecificRewardByUniversalRewardWithFullInformation(item, leagues).ProductItem;
    }
    Item GetSpecificRewardByUniversalReward(const UniversalReward& reward, LeagueIds leagues = {}) const {
        return Resolve(reward.Id, leagues).ProductItem;
    }

    /// Any other item, and one that the rules lack, is what it is.
    Item TryGetSpecificReward(const Item& item) const;
    List<Item> GetSpecificRewardsByUniversal(const List<Item>& items) const;

 private:
    UniversalRewardInfo Resolve(int universalRewardId, LeagueIds leagues) const;

    const std::shared_ptr<PersistentLeaguesRepository> m_persistentLeaguesRepository;
    const std::shared_ptr<MetaDictionaryDataSource> m_rewards;
};

}  // namespace zarn::rewards
