#pragma once
#include "client/data/daily/EntranceRewardsScales.h"
#include "client/meta/rewards/CommonRewardsPrepareUtility.h"
#include "client/meta/rewards/UniversalRewardsRepository.h"
#include "client/meta/rewards/card/UIMainCommonRewardDirector.h"

namespace zarn {
class IDialogWindowUIService;
}  // namespace zarn

namespace zarn::rewards {
class CommonRewardsPool;
class RewardHintUIService;
class UniversalChestPreviewUIService;
class UniversalRewardInfoShowUtil;
}  // namespace zarn::rewards

namespace zarn::daily {

/// Of the cards in both calendars.
inline constexpr rewards::CardLook kCardOfDay{.Flags = rewards::CommonRewardFlags::StateComponents |
                                                       rewards::CommonRewardFlags::ShowCurrencyPrefix};

inline rewards::LeagueIds LeaguesOf(const auto& calendar) {
    return {.Dark = calendar.LeagueIdDark, .Light = calendar.LeagueIdLight};
}

/// The sound of a reward that waits to be taken.
void StopShine();

/// What both windows do with rewards.
class EntranceRewardUtils {
 public:
    using Request = std::function<Task<>()>;
    struct Needs {
        std::shared_ptr<rewards::CommonRewardsPrepareUtility> Rewards;
        std::shared_ptr<rewards::UniversalRewardsRepository> UniversalRewards;
        std::shared_ptr<rewards::UniversalRewardInfoShowUtil> Info;
        std::shared_ptr<rewards::UniversalChestPreviewUIService> Chests;
        std::shared_ptr<rewards::RewardHintUIService> Received;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit EntranceRewardUtils(Needs needs) : m(std::move(needs)) {}

    rewards::CommonRewardData GetCommonRewardDataFromEntranceReward(const EntranceReward& reward,
                                                                    rewards::LeagueIds leagues) const;
    /// Explains what the player can get.
    void ShowRewardHint(const EntranceReward& reward, rewards::LeagueIds leagues) const;
    /// Shows the reward once the server has given it. A refusal is logged with that text, and told.
    Task<bool> ReceiveAsync(rewards::CommonRewardData reward, Request request,
                            std::string_view failure) const;
    /// As ReceiveAsync does in the end.
    void ShowReceivedRewardHint(const rewards::CommonRewardData& reward) const;

 private:
    const Needs m;
};

}  // namespace zarn::daily
