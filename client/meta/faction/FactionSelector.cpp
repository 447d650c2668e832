#include "client/meta/faction/Installer.h"

#include "client/app/data/account/SelectedFactionRepository.h"
#include "client/app/data/shop/FeaturePacksRepository.h"
#include "client/app/phone/analytics/AnalyticsAdaptersMediator.h"
#include "client/app/phone/analytics/AnalyticsEventType.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/meta/faction/MainSelectedFactionView.h"
#include "client/meta/frame/TopBar.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/SceneServices.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn::faction {
namespace {

/// Each section says whether it has the switch at all; this takes it away during a matching.
class FactionSelectorController final : public IInitializable, public DisposableWithCts {
 public:
    FactionSelectorController(const std::shared_ptr<frame::UIMainDefaultTopBar>& topBar,
                              std::shared_ptr<PersistentSelectedFactionRepository> factions,
                              std::shared_ptr<PersistentFeaturePacksRepository> packs,
                              std::shared_ptr<view::MatchingStateModel> matching,
                              std::shared_ptr<IBlockUIService> blockUI,
                              std::shared_ptr<AnalyticsAdaptersMediator> analytics)
        : m_view(Shared(topBar->Element<MainSelectedFactionView>())),
          m_factions(std::move(factions)),
          m_packs(std::move(packs)),
          m_matching(std::move(matching)),
          m_blockUI(std::move(blockUI)),
          m_analytics(std::move(analytics)) {}

    void Initialize() override {
        m_subscriptions += m_factions->SelectedFaction().Subscribe(
            [this](FactionEnum faction) { OnSelectedFactionChanged(faction); });
        m_subscriptions += m_view->DisplayFaction().Subscribe(
            [this](FactionEnum faction) { OnDisplayFactionChanged(faction); });
        m_subscriptions += m_matching->CurrentMatchingParams.Subscribe(
            [this](const auto& matching) { m_view->SetActive(!matching); });
        m_subscriptions += SubscribeToAllDataReady([this] { OnDataReady(); }, m_packs);
    }

 private:
    void DisposeInternal() override { m_subscriptions.Dispose(); }

    void OnDataReady() const {
        const bool mayChange = m_packs->IsFeaturePackEnabled(FeaturePackEffectEnum::ChangeFaction);
        m_view->SetSwitchButtonEnabled(mayChange);
        m_view->SetInteractiveFactionSwitcherButton(mayChange);
    }

    void OnSelectedFactionChanged(FactionEnum faction) const {
        if (!m_view->IsToggleAnimationPlaying()) m_view->Initialize(faction);
    }

    void OnDisplayFactionChanged(FactionEnum faction) {
        using enum AnalyticsEventType;
        if (faction == m_factions->SelectedFaction().Value()) return;
        m_analytics->SendCustomEvent(faction == FactionEnum::DARK ? Click_15_Menu_Faction_Choose_Dark
                                                                  : Click_16_Menu_Faction_Choose_Light);
        TaskUtils::HVForgetWithCancelling(SwitchTo(faction, Cts.Token()));
    }

    Task<> SwitchTo(FactionEnum faction, CancellationToken token) {
        const Subscription block = m_blockUI->BlockUI({.Options = GUIWaitingWindowOptions::Hidden});
        co_await m_factions->TrySetFactionWithNotify(faction);
        token.ThrowIfCancellationRequested();
        co_await WaitUntil([this] { return !m_view->IsToggleAnimationPlaying(); }, token);
        // The change may have been refused.
        m_view->Initialize(m_factions->SelectedFaction().Value());
    }

    const std::shared_ptr<MainSelectedFactionView> m_view;
    const std::shared_ptr<PersistentSelectedFactionRepository> m_factions;
    const std::shared_ptr<PersistentFeaturePacksRepository> m_packs;
    const std::shared_ptr<view::MatchingStateModel> m_matching;
    const std::shared_ptr<IBlockUIService> m_blockUI;
    const std::shared_ptr<AnalyticsAdaptersMediator> m_analytics;
    CompositeDisposable m_subscriptions;
};

}  // namespace

void UseFactionSelector(Container& scene) { scene.BindInterfacesTo<FactionSelectorController>(); }

}  // namespace zarn::faction
