#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "platform/reactive/ReactiveDictionary.h"
#include "platform/reactive/ReactiveProperty.h"
#include "shared/protocol/quests/AccountQuests.h"

namespace zarn {

struct AccountQuests;
class AnalyticsAdaptersMediator;
struct Products;
class QuestsDataSource;
struct RefreshQuestAnswer;
struct SetAccountQuests;

/// A quest of the main screen and how far the player is with it. An upgrade quest has an UpgradeQuestType.
struct AccountClientQuest {
    Ref<MainScreenQuestType> QuestType;
    QuestStateEnum State{};
    int Amount = 0;
    friend bool operator==(const AccountClientQuest&, const AccountClientQuest&) = default;
};

/// Quests and prize scales as the server last described them. It belongs to the main scene; what it learns it
/// also writes to the QuestsDataSource, where the next scene finds it. An account without any quests or
/// scales never makes it ready.
class QuestsRepository final : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    template <class T>
    using ById = ReactiveDictionary<int, T>;

    QuestsRepository(std::shared_ptr<QuestsDataSource> source,
                     std::shared_ptr<AnalyticsAdaptersMediator> analytics);
    ~QuestsRepository() override;
    void Initialize() override;

    // For reading and observing only. Each time the repository says that it is ready they begin anew, and
    // observers have to subscribe again.

    /// Quests of the main screen and upgrade quests whose reward has not been taken.
    ById<AccountClientQuest>& AccountMainScreenQuestById() const { return m_maps->MainScreenQuests; }
    /// One that was refreshed comes as an addition.
    ById<Ref<AccountPrizeScale>>& PrizeScaleById() const { return m_maps->PrizeScales; }
    ById<Ref<AccountQuestGroup>>& QuestGroupsById() const { return m_maps->QuestGroups; }
    /// By the ids of the steps of prize scales.
    const Map<int, Ref<Products>>& PrizeScaleRewards() const;
    Event<> OnPrizeScaleRewardsUpdated;

    /// Quests that were replaced in the last update that had any, and what came in their place.
    using Replaces = Map<Ref<AccountQuest>, Ref<AccountQuest>>;
    IReadOnlyReactiveProperty<Replaces>& AccountQuestReplaces() const { return m_accountQuestReplaces; }

    void UpdateQuests(const SetAccountQuests& message);
    /// Scales that were asked for and that the answer lacks are gone.
    void RefreshQuests(const RefreshQuestAnswer& answer, const List<int>& prizeScaleIds);

    // Each quest and step of an update, and then, once, that there was one.

    Event<const Ref<AccountQuest>&> NewAccountQuest;
    Event<> OnQuestsUpdated;
    Event<const Ref<AccountPrizeStep>&> NewAccountPrizeStep;
    Event<> OnPrizeStepsUpdated;
    Event<> OnMainScreenQuestChanged;

 private:
    struct Maps {
        ById<AccountClientQuest> MainScreenQuests;
        ById<Ref<AccountPrizeScale>> PrizeScales;
        ById<Ref<AccountQuestGroup>> QuestGroups;
    };

    void OnDataReady();
    template <class T>
    void UpdateMainScreenQuests(const List<Ref<T>>& quests, Map<int, Ref<T>>& stored);
    void SendEventsIfQuestsCompleted(const List<Ref<AccountQuest>>& quests) const;
    void SendEventsOf(const AccountQuest& completed) const;

    const std::shared_ptr<QuestsDataSource> m_source;
    const std::shared_ptr<AnalyticsAdaptersMediator> m_analytics;
    Ref<AccountQuests> m_account;  // the record of the source, where it has one
    std::unique_ptr<Maps> m_maps;
    ReactiveProperty<Replaces> m_accountQuestReplaces;
};

}  // namespace zarn
