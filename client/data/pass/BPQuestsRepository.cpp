#include "client/data/pass/BPQuestsRepository.h"

#include "client/data/ParamNames.h"
#include "shared/protocol/quests/QuestTypes.h"

namespace zarn {
namespace {

using enum QuestGroupEnum;

constexpr std::string_view CANNOT_FIND_QUEST_GROUP_ERROR = "Can't find quest group",
                           CANNOT_FIND_QUEST = "Can't find quest", kPassListener = "BPQuestsRepository";

}  // namespace

void BPQuestsRepository::Initialize() {
    SubscribeToAllDataReady([this] { Follow(); }, Cts.Token(), m_quests);
}

void BPQuestsRepository::Follow() {
    m_following.BeginAnew({Cts.Token()});
    auto& groups = m_quests->QuestGroupsById();
    m_following += groups.ObserveAdd().Subscribe([this](const auto& added) { OnGroup(added.Value); });
    m_following +=
        groups.ObserveReplace().Subscribe([this](const auto& change) { OnGroup(change.NewValue); });
    m_following += m_quests->NewAccountQuest.Subscribe([this](const auto& news) { Update(*news); });
    m_following += m_quests->OnQuestsUpdated.Subscribe([this] { CheckRewards(); });
    for (const auto& [id, group] : groups) OnGroup(group);
    CheckRewards();
    SetDataReady();
}

auto BPQuestsRepository::GroupOf(QuestGroupEnum kind) const -> Group {
    for (const auto& [id, group] : m_quests->QuestGroupsById()) {
        if (group->QuestGroup->Type == kind) return group;
    }
    return nullptr;
}

void BPQuestsRepository::OnGroup(const Group& group) {
    const QuestGroupType& rule = *group->QuestGroup;
    EndDates dates = m_endDates.Value();
    dates[rule.Type] = group->StartDate + rule.RefreshInterval * std::chrono::days(1);
    m_endDates = std::move(dates);
    QuestsGroupChanged.RaiseGuarded(kPassListener, rule.Type);
}

void BPQuestsRepository::Update(const AccountQuest& news) {
    const Group* const group = m_quests->QuestGroupsById().Find(news.Quest->QuestGroup);
    if (!group) {
        return HVLogger::Error(CANNOT_FIND_QUEST_GROUP_ERROR,
                               {{CEParamNameI::GroupId, news.Quest->QuestGroup}});
    }
    const auto quest = std::ranges::find((*group)->Quests, news.Quest->Id,
                                         [](const Ref<AccountQuest>& one) { return one->Quest->Id; });
    if (quest == (*group)->Quests.end())
        return HVLogger::Error(CANNOT_FIND_QUEST, {{CEParamNameI::QuestId, news.Quest->Id}});
    (*quest)->Amount = news.Amount;
    (*quest)->State = news.State;
    QuestUpdated.RaiseGuarded(kPassListener, **quest, (*group)->QuestGroup->Type);
}

void BPQuestsRepository::CheckRewards() {
    std::map<QuestGroupEnum, bool> hasRewards{{DAILY, false}, {WEEKLY, false}, {ROTATION, false}};
    for (const auto& [id, group] : m_quests->QuestGroupsById()) {
        hasRewards[group->QuestGroup->Type] |= std::ranges::any_of(
            group->Quests,
            [](const Ref<AccountQuest>& quest) { return quest->State == QuestStateEnum::STATE_COMPLETE; });
    }
    for (const auto& [kind, has] : hasRewards) m_hasRewards[kind] = has;
    m_hasAnyRewards = std::ranges::any_of(hasRewards, [](const auto& entry) { return entry.second; });
}

void BPQuestsRepository::SendRefreshQuestRequest(QuestGroupEnum kind) {
    DueRequest& request = kind == WEEKLY ? m_weekly : m_dailyAndRotation;
    request.Ask([=, this](CancellationToken token) { return Refresh(kind, std::move(token)); }, Cts.Token());
}

Task<> BPQuestsRepository::Refresh(QuestGroupEnum kind, CancellationToken token) {
    List<int> ids{Present};
    for (const QuestGroupEnum one : {ROTATION, DAILY, WEEKLY}) {
        const Group group = (one == WEEKLY) == (kind == WEEKLY) ? GroupOf(one) : nullptr;
        if (group) ids.Add(group->QuestGroup->Id);
    }
    co_await m_refresher->SendRefreshQuestRequestAsync({}, ids, std::move(token));
}

}  // namespace zarn
