#include "client/meta/chests/Installer.h"

#include "client/app/config/FeatureToggles.h"
#include "client/gui/BindSettings.h"
#include "client/meta/chests/ChestOpenLayer.h"
#include "client/meta/chests/TutorialSaveChestOpened.h"
#include "client/meta/queue/QueueHandlers.h"
#include "core/tasks/TaskUtils.h"
#include "platform/tasks/FrameTime.h"

namespace zarn::chests {
namespace {

using namespace std::chrono_literals;
using queue::ReactiveQueueItemType;

/// Puts chests into the window. Those that follow each other stay in one window.
class ChestOpenUIService final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<queue::ReactiveRewardsStorage> Queue;
        std::shared_ptr<rewards::CommonRewardsPrepareUtility> Rewards;
        std::shared_ptr<ChestOpenWindowModel> Window;
    };

    explicit ChestOpenUIService(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        Subscriptions += m.Queue->IsDequeuingNow().Subscribe([this](bool) { m_number = 0; });
        Subscriptions += m.Window->ChestDone.Subscribe([this] { m_taken->TrySetResult(); });
    }

    /// Ends when the player has taken everything out of the chest.
    Task<> ShowChestOpenWindowAsync(Ref<ChestRewardNotification> content, CancellationToken token) {
        m.Window->Chest = Prepare(*content);
        const auto taken = m_taken = std::make_shared<TaskCompletionSource<>>();
        if (m_isOpen) {
            m.Window->ChestChanged.Raise();
        } else {
            Forget(OpenWindowAsync(Cts.Token()));
        }
        co_await WithCancellation(taken->Task(), token);
        if (ChestsLeftCountNotHidden() == 0) co_return CloseWindow();
        TaskUtils::HVForgetWithCancelling(CloseUnlessAnotherComesAsync(taken, Cts.Token()));
    }

    void CloseWindow() {
        if (std::exchange(m_isOpen, false)) m.Screens->CloseWindow(LocationType::ChestOpen);
    }

 private:
    using Taken = std::shared_ptr<TaskCompletionSource<>>;

    int ChestsLeftCountNotHidden() const { return m.Queue->CountOf(ReactiveQueueItemType::Chest); }

    std::shared_ptr<const ShownChest> Prepare(const ChestRewardNotification& content) {
        if (!content.Products || !content.ChestType)
            throw HVException("ChestOpenDataModel.SetData data was null!");
        std::vector<rewards::AdditionalProducts> fromTalents;
        if (content.ProductsFromTalents)
            fromTalents.push_back({content.ProductsFromTalents, rewards::AdditionalProductsType::Talents});

        const auto chest = std::make_shared<ShownChest>();
        chest->Type = content.ChestType;
        chest->Rewards = m.Rewards->FillCommonRewardsData(content.Products->ProductItems,
                                                          rewards::NoneVisualizationFilter(), fromTalents);
        for (const auto& [advert, item] : content.AdsItemsByType)
            chest->ForAdverts.emplace(
                advert, m.Rewards->GetCommonRewardConsideringExistingAmounts(item, chest->Rewards));
        ++m_number;
        chest->Count = fmt::format("{}/{}", m_number, m_number + ChestsLeftCountNotHidden());
        return chest;
    }

    /// Where it cannot be opened, or the player leaves for a battle, the chest stays on the server and comes
    /// again.
    Task<> OpenWindowAsync(CancellationToken token) {
        try {
            co_await WaitWhile([this] { return m_isShown; }, token);  // it may still be moving out
            m_isOpen = m_isShown = true;
            co_await m.Screens->GoToAndWaitForCloseAsync({LocationType::ChestOpen}, token);
            if (m_isOpen) m_taken->TrySetCanceled();
        } catch (...) {
            m_taken->TrySetException(std::current_exception());
        }
        m_isOpen = m_isShown = false;
    }

    /// The next chest may not be shown at all: it has failed, or has a place of its own.
    Task<> CloseUnlessAnotherComesAsync(Taken last, CancellationToken token) {
        constexpr Seconds kPatience{5};
        const Seconds end = RealTime() + kPatience;
        int handled = 0;  // the first one is the chest that was taken
        const Subscription counting =
            m.Queue->LastHandledReactiveItem().Changes().Subscribe([&handled](const auto&) { ++handled; });
        const auto isOver = [&] {
            return m_taken != last || handled > 1 || !m.Queue->IsDequeuingNow().Value() || RealTime() > end;
        };
        co_await WaitUntil(isOver, token);
        if (m_taken == last) CloseWindow();
    }

    const Needs m;
    Taken m_taken;
    /// It stays shown for a moment after it was closed.
    bool m_isOpen = false, m_isShown = false;
    int m_number = 0;
};

class ReactiveRewardHandlerChest final : public queue::ReactiveRewardBehavior<ChestRewardNotification> {
 public:
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<PersistentClientFeatureToggleRepository> Toggles;
        std::shared_ptr<ChestOpenUIService> Window;
        std::shared_ptr<TutorialSaveChestOpened> Tutorial;
    };

    explicit ReactiveRewardHandlerChest(Needs needs)
        : ReactiveRewardBehavior(ReactiveQueueItemType::Chest, needs.Messages), m(std::move(needs)) {}

 private:
    /// It shows the dark faction for the first time.
    static constexpr int DARK_CHEST_ID = 1240002, DARK_CHEST_ID_OLD = 1240001;

    Task<> HandleRewardAsync(Ref<ChestRewardNotification> reward, CancellationToken token) override {
        co_await ShowChestOpenWindow(reward, token);
        if (reward->ChestType) co_await m.Tutorial->RunAsync(reward->ChestType->Id);
    }

    Task<> ShowChestOpenWindow(Ref<ChestRewardNotification> reward, CancellationToken token) {
        using enum ClientFeatureToggleTypes;
        const int id = reward->ChestType ? reward->ChestType->Id : 0;
        if (!m.Toggles->IsFeatureEnabled(FastUIMode) && id != DARK_CHEST_ID && id != DARK_CHEST_ID_OLD)
            co_return co_await m.Window->ShowChestOpenWindowAsync(reward, token);
        m.Window->CloseWindow();
        if (id == DARK_CHEST_ID && !m.Toggles->IsFeatureEnabled(FastUIMode) &&
            !m.Toggles->IsFeatureEnabled(DisableOpenFactionWindow))
            co_await m.Screens->GoToAndWaitForCloseAsync({LocationType::DarkFactionOpening}, token);
    }

    const Needs m;
};

}  // namespace

void UseChestOpen(Container& scene) {
    BindWindow<ChestOpenUILayer>(scene, "Chests/Window");
    BindSettings<ChestOpenConfig>(scene);
    scene.Bind<ChestOpenWindowModel>();
    scene.BindInterfacesAndSelfTo<ChestOpenAdsService>();
    scene.BindInterfacesAndSelfTo<ChestOpenUIService>();
    scene.Bind<TutorialSaveChestOpened>();
    scene.BindInterfacesTo<ReactiveRewardHandlerChest>();
}

}  // namespace zarn::chests
