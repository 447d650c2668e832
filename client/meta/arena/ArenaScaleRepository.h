#pragma once
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/pass/DueRequest.h"
#include "client/data/quests/QuestServices.h"
#include "core/tasks/Period.h"

namespace zarn::arena {

/// The prizes of the selected army, and the points that it has won towards them. An army without prizes shows
/// those of the other one.
class ArenaCurrentFactionScaleRepository final : public IAsyncDataSource,
                                                 public IInitializable,
                                                 public DisposableWithCts {
 public:
    using Scale = Ref<AccountPrizeScale>;
    using Step = Ref<AccountPrizeStep>;
    struct Needs {
        std::shared_ptr<QuestsRepository> Quests;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<RefreshQuestService> Refresher;
    };

    explicit ArenaCurrentFactionScaleRepository(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    /// Null until the player has one.
    IReadOnlyReactiveProperty<Scale>& CurrentFactionPrizeScale() const { return m_scale; }
    const List<Step>& PrizeSteps() const;
    /// With the stored step, which has changed already.
    Event<const Step&> SinglePrizeStepChanged;
    IReadOnlyReactiveProperty<int>& CurrentFactionPointCount() const { return m_points; }
    /// The default date where none is known.
    IReadOnlyReactiveProperty<DateTime>& CurrentFactionScaleEndDate() const { return m_endDate; }
    /// For testers, who have had the server end it earlier.
    void OverrideCurrentEndTime(DateTime end) { m_endDate = end; }
    /// To be called while the scale is over, as often as one likes.
    void SendRefreshQuestRequest();

 private:
    void Follow();
    void ChooseScale();
    void SetScale(const Scale& scale);
    void CountPoints();
    void UpdateStep(const AccountPrizeStep& news);
    FactionEnum Faction() const;

    const Needs m;
    ReactiveProperty<Scale> m_scale;
    ReactiveProperty<DateTime> m_endDate;
    ReactiveProperty<int> m_points;
    Period m_following;
    DueRequest m_nextScale;
};

}  // namespace zarn::arena
