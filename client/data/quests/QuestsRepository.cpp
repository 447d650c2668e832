/*
 * Keeps quests in two forms that have to change together: the account record, shared with the data
 * source so that it outlives the scene, and reactive maps that screens observe. Data from the
 * source rebuilds the maps and makes the repository ready. After that, server updates and refresh
 * answers edit record and maps side by side and then raise events. Completed daily and weekly
 * quests are also reported to analytics on the way.
 */
#include "client/data/quests/QuestsRepository.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/data/ParamNames.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "client/phone/analytics/AnalyticsEventType.h"
#include "core/tasks/SafeInvoke.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn {
namespace {

constexpr std::string_view kListener = "QuestsRepository";

// Gives main screen quests and upgrade quests one shape, so that both fit into the same map.
template <class T>
AccountClientQuest ForClient(const T& quest) {
    return {quest.QuestType, quest.State, quest.Amount};
}

bool IsComplete(const Ref<AccountQuest>& quest) { return quest->State == QuestStateEnum::STATE_COMPLETE; }

}  // namespace

// Starts with an empty record and empty maps, so the getters have something to return before the
// source has data.
QuestsRepository::QuestsRepository(std::shared_ptr<QuestsDataSource> source,
                                   std::shared_ptr<AnalyticsAdaptersMediator> analytics)
    : m_source(std::move(source)),
      m_analytics(std::move(analytics)),
      m_account(New<AccountQuests>()),
      m_maps(std::make_unique<Maps>()) {}

QuestsRepository::~QuestsRepository() = default;

void QuestsRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_source);
}

const Map<int, Ref<Products>>& QuestsRepository::PrizeScaleRewards() const {
    return m_account->PrizeScaleRewards;
}

void QuestsRepository::OnDataReady() {
    // The record is shared, not copied: what is written to it later is also seen through the
    // source. Without one, an empty record stands in.
    m_account = m_source->Quests() ? m_source->Quests() : New<AccountQuests>();
    // New maps instead of cleared ones: subscriptions to the old maps hear nothing of what
    // follows.
    m_maps = std::make_unique<Maps>();
    const AccountQuests& account = *m_account;
    // With all five parts empty the repository does not report itself ready. Data that arrives
    // later gets another try.
    if (account.AccountUpgradeQuestsById.IsEmpty() && account.AccountMainScreenQuestsById.IsEmpty() &&
        account.PrizeScaleRewards.IsEmpty() && account.PrizeScaleById.IsEmpty() &&
        account.QuestGroupsById.IsEmpty())
        return;
    for (const auto& [id, quest] : account.AccountMainScreenQuestsById)
        m_maps->MainScreenQuests.Set(id, ForClient(*quest));
    // Upgrade quests share the map with main screen quests, so their ids must differ. Quest 1 of
    // the one kind and quest 2 of the other give the keys 1 and 2.
    for (const auto& [id, quest] : account.AccountUpgradeQuestsById)
        m_maps->MainScreenQuests.Set(id, ForClient(*quest));
    for (const auto& [id, scale] : account.PrizeScaleById) m_maps->PrizeScales.Set(id, scale);
    for (const auto& [id, group] : account.QuestGroupsById) m_maps->QuestGroups.Set(id, group);
    // Comes last, so that whoever waits for readiness finds the maps filled.
    SetDataReady();
}

// Handles each part of the message on its own, and an empty part changes nothing and raises
// nothing. Prize steps and group quests are not stored here but handed to the subscribers, first
// one by one and then with a closing event.
void QuestsRepository::UpdateQuests(const SetAccountQuests& message) {
    UpdateMainScreenQuests(message.AccountMainScreenQuests, m_account->AccountMainScreenQuestsById);
    UpdateMainScreenQuests(message.AccountUpgradeQuests, m_account->AccountUpgradeQuestsById);
    if (!message.AccountPrizeSteps.IsEmpty()) {
        for (const auto& step : message.AccountPrizeSteps) NewAccountPrizeStep.RaiseGuarded(kListener, step);
        OnPrizeStepsUpdated.RaiseGuarded(kListener);
    }
    if (!message.PrizeScaleRewards.IsEmpty()) {
        m_account->PrizeScaleRewards = message.PrizeScaleRewards;
        OnPrizeScaleRewardsUpdated.RaiseGuarded(kListener);
    }
    if (!message.AccountQuests.IsEmpty()) {
        for (const auto& quest : message.AccountQuests) NewAccountQuest.RaiseGuarded(kListener, quest);
        // Follows the single events, so changes that their listeners make to the groups are in
        // place when analytics looks for the last open quest.
        SendEventsIfQuestsCompleted(message.AccountQuests);
        OnQuestsUpdated.RaiseGuarded(kListener);
    }
    // An update without replacements leaves the earlier ones readable.
    if (!message.AccountQuestReplaces.IsEmpty()) m_accountQuestReplaces = message.AccountQuestReplaces;
}

// Applies one list to the reactive map and to the matching part of the record. With quests 1 and 2
// stored, news of 1 as STATE_REWARD_TAKEN and 3 as STATE_COMPLETE leaves 2 and 3 in the map. The
// change event comes once per list that is not empty, so a message with both kinds raises it
// twice.
template <class T>
void QuestsRepository::UpdateMainScreenQuests(const List<Ref<T>>& quests, Map<int, Ref<T>>& stored) {
    if (quests.IsEmpty()) return;
    for (const Ref<T>& quest : quests) {
        const int id = quest->QuestType->Id;
        if (quest->State == QuestStateEnum::STATE_REWARD_TAKEN) {
            m_maps->MainScreenQuests.Remove(id);
            stored.Remove(id);
        } else {
            m_maps->MainScreenQuests.Set(id, ForClient(*quest));
            stored.Set(id, quest);
        }
    }
    OnMainScreenQuestChanged.RaiseGuarded(kListener);
}

void QuestsRepository::RefreshQuests(const RefreshQuestAnswer& answer, const List<int>& prizeScaleIds) {
    // Rewards are replaced as a whole, while scales and groups below are merged by id.
    m_account->PrizeScaleRewards = answer.PrizeScaleRewards;
    if (prizeScaleIds) {
        HVLogger::InfoFmt("QuestsRepository.ClearPrizeScaleIds:: prizeScaleId=[{}]",
                          fmt::format("{}", fmt::join(prizeScaleIds, ", ")));
        // Removal comes before the new scales are set, so a scale that stays is observed as
        // removed and added again. Asking for 5 and 6 and receiving just 5 renews 5 and drops 6.
        for (const int id : prizeScaleIds) {
            m_maps->PrizeScales.Remove(id);
            m_account->PrizeScaleById.Remove(id);
        }
    }
    std::vector<std::string> scales;
    for (const auto& [id, scale] : answer.PrizeScaleById) {
        scales.push_back(fmt::format("id={} type={}", id, scale->ScaleType->Type));
        m_account->PrizeScaleById.Set(id, scale);
        m_maps->PrizeScales.Set(id, scale);
    }
    HVLogger::InfoFmt("QuestsRepository.RefreshPrizeScales:: scales=[{}]",
                      fmt::format("{}", fmt::join(scales, ", ")));
    OnPrizeScaleRewardsUpdated.RaiseGuarded(kListener);
    // Without groups in the answer the stored ones stay, and OnQuestsUpdated is not raised.
    if (!answer.QuestGroupsById) return;
    for (const auto& [id, group] : answer.QuestGroupsById) {
        m_account->QuestGroupsById.Set(id, group);
        m_maps->QuestGroups.Set(id, group);
    }
    OnQuestsUpdated.RaiseGuarded(kListener);
}

void QuestsRepository::SendEventsIfQuestsCompleted(const List<Ref<AccountQuest>>& quests) const {
    for (const Ref<AccountQuest>& quest : quests) {
        // The try sits inside the loop, so a quest that fails does not keep the next ones from
        // being reported.
        try {
            if (IsComplete(quest)) SendEventsOf(*quest);
        } catch (const std::exception&) {  // the player's quests go on all the same
            HVLogger::Exception(
                "QuestsAnalyticsEventsService.SendEventsIfQuestsCompleted::Exception during sending quest "
                "completed event",
                {{CEParamNameI::QuestId, quest && quest->Quest ? quest->Quest->Id : 0}},
                std::current_exception());
        }
    }
}

/// Tells the analytics services of a daily or weekly quest, and when it was the last one of its group.
void QuestsRepository::SendEventsOf(const AccountQuest& completed) const {
    constexpr struct {
        QuestGroupEnum Group;
        AnalyticsEventType One, All;
    } kEvents[] = {{QuestGroupEnum::DAILY, AnalyticsEventType::Event_21_Quests_Daily_Quest_Complete_Success,
                    AnalyticsEventType::Event_22_Quests_Daily_All_Complete_Success},
                   {QuestGroupEnum::WEEKLY, AnalyticsEventType::Event_23_Quests_Weekly_Quest_Complete_Success,
                    AnalyticsEventType::Event_24_Quests_Weekly_All_Complete_Success}};
    // A quest whose group is not in the map is passed over without an event.
    const Ref<AccountQuestGroup>* const group = m_maps->QuestGroups.Find(completed.Quest->QuestGroup);
    if (!group) return;
    for (const auto& events : kEvents) {
        if ((*group)->QuestGroup->Type != events.Group) continue;
        m_analytics->SendCustomEvent(events.One);
        // Looks at the records held by the group, not at the message. In a daily group of two, the
        // first completion sends just the event for one quest; the second sends that event and
        // then the one for all.
        if (std::ranges::all_of((*group)->Quests, IsComplete)) m_analytics->SendCustomEvent(events.All);
    }
}

}  // namespace zarn
