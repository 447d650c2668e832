/*
 * Keeps the rules' rewards sorted by calendar, scale and day, and sends the player's claims for
 * them to the server. The repository fills its map once the rules are ready, and its lookups throw
 * before that. The handler does not use the repository: it checks a claim against the player's own
 * calendars, then sends the request. These checks run in plain functions that return the task of
 * AskAsync, so a claim with nothing to take throws at the call itself, before there is a task to
 * await.
 */
#include "client/meta/daily/EntranceRewards.h"

#include "client/app/sources/DictionaryDataSources.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"

namespace zarn::daily {

using enum EntranceEnum;

EntranceRewardInvalidEntranceTypeException::EntranceRewardInvalidEntranceTypeException(
    zarn::EntranceEnum entranceEnum, int scaleId)
    : HVException(fmt::format("{} {}", entranceEnum, scaleId)),
      EntranceEnum(entranceEnum),
      ScaleId(scaleId) {}

void EntranceRewardsRepository::Initialize() {
    SubscribeToAllDataReady(
        [this] {
            // Emptied first, so that another run of this callback would not leave days of the
            // older rules among the new ones.
            m_rewards.clear();
            for (const Ref<EntranceReward>& reward : m_rules->EntranceRewards())
                m_rewards[{reward->EntranceEnum, reward->ScaleId}].Set(reward->Day, reward);
            // Comes after the map is full, because whoever waits for readiness may look up a
            // reward at once.
            SetDataReady();
        },
        Cts.Token(), m_rules);
}

const EntranceRewardsRepository::RewardsByDay& EntranceRewardsRepository::RewardsOf(EntranceEnum calendar,
                                                                                    int scaleId) const {
    ThrowIfDataNotReady();
    const auto found = m_rewards.find({calendar, scaleId});
    // A pair that the rules lack is an error here and not an empty calendar. The reference that is
    // returned points into m_rewards, so it must not be kept beyond the next filling.
    if (found == m_rewards.end()) throw EntranceRewardInvalidEntranceTypeException(calendar, scaleId);
    return found->second;
}

const EntranceReward& EntranceRewardsRepository::GetEntranceReward(EntranceEnum calendar, int scaleId,
                                                                   int day) const {
    const auto* const reward = RewardsOf(calendar, scaleId).Find(day);
    if (!reward) throw EntranceRewardInvalidDayException(day);
    return **reward;
}

int EntranceRewardsRepository::GetRewardsCount(EntranceEnum calendar, int scaleId) const {
    // This counts entries and is not the highest day. The monthly window walks from 0 to this
    // number less one, so it relies on days without gaps.
    return RewardsOf(calendar, scaleId).Count();
}

const EntranceRewardsRepository::RewardsByDay& EntranceRewardsRepository::GetChestsScaleRewardsAndDays(
    EntranceEnum boxes, int scaleId) const {
    // The EntranceEnum of a month names its boxes, while the gifts of its days lie under
    // ENTRANCE_30. Passing ENTRANCE_30 here therefore throws, even where that scale exists.
    if (boxes != ENTRANCE_BOX_1 && boxes != ENTRANCE_BOX_2)
        throw EntranceRewardInvalidEntranceTypeException(boxes, scaleId);
    return RewardsOf(boxes, scaleId);
}

std::vector<int> EntranceRewardsRepository::GetChestDays(const ReoccurringEntranceRewardsData& month) const {
    std::vector<int> days;
    for (const auto& [day, reward] : GetChestsScaleRewardsAndDays(month.EntranceEnum, month.ScaleId))
        days.push_back(day);
    return days;
}

template <class Request>
Task<> EntranceRewardsMessagesHandler::AskAsync(Ref<Request> request, CancellationToken token) {
    // The answer only confirms the request, and the changed calendars come in a message of their
    // own. A refusal throws here, so nobody waits for calendars after it.
    MessageHelper::ThrowIfNotConfirmed(*co_await m_messages->Ask(request, token));
    co_await m_messages->template ReceiveAsync<SetAccountEntrance>(token);
}

namespace {

/// Throws where the player has no such calendar.
const auto& Existing(const auto& calendar) {
    if (!calendar.Value()) throw EntranceRewardScaleDoesNotExistException("");
    return *calendar.Value();
}

template <class Request>
Ref<Request> RequestFor(int day) {
    const Ref<Request> request = New<Request>();
    request->Day = day;
    return request;
}
// Names the calendar and no day, unlike the requests made by RequestFor.
Ref<EntranceRewardTakeRequest> RequestForToday(EntranceEnum calendar) {
    const auto request = New<EntranceRewardTakeRequest>();
    request->EntranceEnum = calendar;
    return request;
}

}  // namespace

Task<> EntranceRewardsMessagesHandler::TakeStarterDailyRewardAsync(CancellationToken token) {
    const auto& starter = Existing(m_scales->StarterEntranceRewardsData());
    if (starter.RewardTaken) throw EntranceRewardAlreadyTakenException("");
    return AskAsync(RequestForToday(starter.EntranceEnum), std::move(token));
}

Task<> EntranceRewardsMessagesHandler::TakeReoccurringDailyRewardAsync(CancellationToken token) {
    const auto& month = Existing(m_scales->ReoccurringEntranceRewardsData());
    if (month.IsRewardTaken(month.CurrentDay)) throw EntranceRewardAlreadyTakenException("");
    return AskAsync(RequestForToday(ENTRANCE_30), std::move(token));
}

Task<> EntranceRewardsMessagesHandler::RedeemReoccurringRewardAsync(int day, CancellationToken token) {
    // A day that was bought before is turned away without asking the server.
    if (Existing(m_scales->ReoccurringEntranceRewardsData()).IsRewardAlreadyBoughtOut(day))
        throw EntranceRewardAlreadyBoughtOutException("");
    return AskAsync(RequestFor<EntranceRewardBuyRequest>(day), std::move(token));
}

Task<> EntranceRewardsMessagesHandler::TakeBoxScaleRewardAsync(int day, CancellationToken token) {
    // The day of a box is the number of rewards that opens it, not a day of the month.
    if (Existing(m_scales->ReoccurringEntranceRewardsData()).IsChestScaleRewardTaken(day))
        throw EntranceRewardAlreadyTakenException("");
    return AskAsync(RequestFor<EntranceRewardTakeBoxRequest>(day), std::move(token));
}

}  // namespace zarn::daily
