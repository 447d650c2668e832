/*
 * Turns the rewards of the calendars into what the player sees: card data, a hint before a reward
 * is taken and another once it has come. ReceiveAsync wraps the request that a caller hands in, so
 * that errors are logged and told in one place and the caller learns only whether the reward
 * arrived.
 */
#include "client/meta/daily/EntranceRewardUtils.h"

#include "client/meta/rewards/windows/ChestPreview.h"
#include "client/meta/rewards/windows/RewardHint.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "shared/wire/records/Domain.h"

namespace zarn::daily {
namespace {

using Ids = LocalizationStringIds;
using rewards::CommonRewardData, rewards::CommonRewardSource, rewards::LeagueDefinitionState,
    rewards::LeagueIds;

constexpr std::uint16_t kTakeError = 6;

}  // namespace

void StopShine() { StopSound(SoundEventType::UIMetaRewardShine); }

CommonRewardData EntranceRewardUtils::GetCommonRewardDataFromEntranceReward(const EntranceReward& reward,
                                                                            LeagueIds leagues) const {
    return m.Rewards->GetCommonRewardByUniversalReward(*reward.UniversalReward, leagues);
}

void EntranceRewardUtils::ShowRewardHint(const EntranceReward& reward, LeagueIds leagues) const {
    rewards::UniversalRewardInfo info =
        m.UniversalRewards->GetUniversalRewardInfoByUniversalReward(*reward.UniversalReward, leagues);
    // Whatever is not a chest gets the common hint, and the league matters no further.
    if (info.ProductItem->Type != ProductItemTypeEnum::CHEST)
        return m.Info->ShowInfoForProductItem(info.ProductItem, CommonRewardSource::Other);
    // A reward without a faction leaves the league to the younger faction; otherwise the reward's
    // own faction decides.
    info.LeagueDefinitionState = reward.UniversalReward->Faction == FactionEnum::NONE
                                     ? LeagueDefinitionState::LeagueWillBeDefinedByYoungerFaction
                                     : LeagueDefinitionState::LeagueWillBeDefinedBySpecificFaction;
    TaskUtils::HVForgetWithCancelling(
        m.Chests->RequestWindowShow({.Chest = info,
                                     .Source = CommonRewardSource::Other,
                                     .CostButton = CostButtonArgs{.ActionStringId = Ids::CONTINUE}}));
}

// The reward is taken by value because it is needed after the wait. The text of failure is only
// viewed, so it must last until the request has ended.
Task<bool> EntranceRewardUtils::ReceiveAsync(CommonRewardData reward, Request request,
                                             std::string_view failure) const {
    try {
        // Being cancelled is no failure, so it is caught first and ends with false and no dialog.
        // Anything else is logged and shown to the player.
        co_await request();
    } catch (const OperationCanceledException&) {
        co_return false;
    } catch (...) {
        HVLogger::Exception(std::string(failure), std::current_exception());
        m.Dialogs->ShowError(Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM,
                             DomainEnum::BATTLEPASS, kTakeError, nullptr,
                             Ids::PLEASE_CONTACT_SUPPORT_TO_RESOLVE_THE_PROBLEM);
        co_return false;
    }
    // Outside the try, so trouble in showing the hint is not reported as a reward that failed to
    // come.
    ShowReceivedRewardHint(reward);
    co_return true;
}

void EntranceRewardUtils::ShowReceivedRewardHint(const CommonRewardData& reward) const {
    m.Received->ShowRewardHint(std::vector{reward});
}

}  // namespace zarn::daily
