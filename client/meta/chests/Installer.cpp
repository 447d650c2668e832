#include "client/meta/chests/Installer.h"

#include "client/app/config/FeatureToggles.h"
#include "client/gui/BindSettings.h"
#include "client/meta/chests/ChestOpenLayer.h"
#include "client/meta/chests/TutorialSaveChestOpened.h"
#include "client/meta/queue/QueueHandlers.h"
#include "client/meta/queue/SharedWindow.h"
#include "shared/protocol/rewards/Chests.h"

namespace zarn::chests {
namespace {

using queue::ReactiveQueueItemType;

/// Puts chests into the window.
class ChestOpenUIService final : public queue::SharedWindow, public IInitializable {
 public:
    struct Needs {
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<queue::ReactiveRewardsStorage> Queue;
        std::shared_ptr<rewards::CommonRewardsPrepareUtility> Rewards;
        std::shared_ptr<ChestOpenWindowModel> Window;
    };

    explicit ChestOpenUIService(Needs needs)
        : SharedWindow({needs.Screens, needs.Queue}, ReactiveQueueItemType::Chest, LocationType::ChestOpen),
          m(std::move(needs)) {}

    void Initialize() override {
        Subscriptions += m.Queue->IsDequeuingNow().Subscribe([this](bool) { m_number = 0; });
        Subscriptions += m.Window->ChestDone.Subscribe([this] { EndItem(); });
    }

    /// Ends when the player has taken everything out of the chest.
    Task<> ShowChestOpenWindowAsync(Ref<ChestRewardNotification> content, CancellationToken token) {
        m.Window->Chest = Prepare(*content);
        return ShowAsync([this] { m.Window->ChestChanged.Raise(); }, std::move(token));
    }

 private:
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
        chest->Count = fmt::format("{}/{}", m_number, m_number + ItemsLeft());
        return chest;
    }

    const Needs m;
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
    static constexpr int DARK_CHEST_ID_OLD = 1240001;

    Task<> HandleRewardAsync(Ref<ChestRewardNotification> reward, CancellationToken token) override {
        co_await ShowChestOpenWindow(reward, token);
        if (reward->ChestType) co_await m.Tutorial->RunAsync(reward->ChestType->Id);
    }

    Task<> ShowChestOpenWindow(Ref<ChestRewardNotification> reward, CancellationToken token) {
        using enum ClientFeatureToggleTypes;
        const int id = reward->ChestType ? reward->ChestType->Id : 0;
        if (!m.Toggles->IsFeatureEnabled(FastUIMode) && id != ChestType::DARK_CHEST_ID &&
            id != DARK_CHEST_ID_OLD)
            co_return co_await m.Window->ShowChestOpenWindowAsync(reward, token);
        m.Window->CloseWindow();
        // It shows the dark faction for the first time.
        if (id == ChestType::DARK_CHEST_ID && !m.Toggles->IsFeatureEnabled(FastUIMode) &&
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
