/*
 * Carries army news from the network into the client's stores and shows on the bottom bar whether
 * the army has something new. UseArmyNews registers one handler for each kind of message, and each
 * handler gets the message with the store it changes. The mark on the army button does not depend
 * on these handlers directly: it follows the news repository.
 */
#include "client/meta/army/ArmyNews.h"

#include "client/data/army/ClientEquipmentUtils.h"
#include "client/data/army/PersistentAccountScrollsRepository.h"
#include "client/data/army/PersistentArmyNewSystemRepository.h"
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/net/messages/OnNews.h"
#include "core/tasks/SafeInvoke.h"
#include "shared/protocol/account/AccountMessages.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/economy/UpgradeMessages.h"
#include "shared/protocol/equipment/EquipmentMessages.h"

namespace zarn::army {
namespace {

// One bad entry does not cost the player the others.

void AddEquipment(GiveEquipmentNotification& news, PersistentEntitiesManipulator& manipulator) {
    for (const Ref<EquipmentLevelType>& item : news.Equipments) {
        try {
            // Checked before it is stored, so an item that fails the check never reaches the
            // storage. The exception is logged and the loop goes on with the next item.
            ClientEquipmentUtils::ThrowIfInvalid(*item);
            manipulator.AddNewEquipmentItemToStorage(item);
        } catch (const std::exception&) {
            HVLogger::Exception(
                "ArmyMainAndUpgradesSystemDataUpdater.OnGiveEquipmentNotificationReceived::Can not add "
                "equipment to storage!",
                std::current_exception());
        }
    }
}

void ApplyUpgrades(UpgradesChangedNotification& news, PersistentEntitiesManipulator& manipulator) {
    for (const auto& [prototype, level] : news.ChangedUpgrades) {
        HVSafeInvoke([&] {
            // A missing level is passed on as no value, which the manipulator can tell apart from
            // a level of 0. The guard is inside the loop, so it covers one upgrade at a time.
            manipulator.AddAppliedUpgrade(prototype, level ? std::optional(level->Level) : std::nullopt);
        });
    }
}

class PersistentArmyMainNewController final : public IInitializable, public DisposableWithCts {
 public:
    PersistentArmyMainNewController(std::shared_ptr<PersistentArmyNewSystemRepository> news,
                                    std::shared_ptr<main_screen::UIMainDefaultBottomBar> bottomBar)
        : m_news(std::move(news)), m_bottomBar(std::move(bottomBar)) {}

    void Initialize() override {
        // The callback uses this object, so the subscription is kept in the object's own
        // Subscriptions.
        Subscriptions += m_news->HasArmySomethingNew().Subscribe(
            [this](bool isNew) { m_bottomBar->ArmyButton->SetNotify(isNew); });
    }

 private:
    const std::shared_ptr<PersistentArmyNewSystemRepository> m_news;
    const std::shared_ptr<main_screen::UIMainDefaultBottomBar> m_bottomBar;
};

}  // namespace

void UseArmyNews(Container& scene) {
    net::OnNews(scene, &AddEquipment);
    net::OnNews(scene, &ApplyUpgrades);
    // The scroll messages are handled by members of the repository, so small functions bring them
    // into the same form as the handlers above: the message first, then the store.
    net::OnNews(scene, [](SetAccountScrolls& news, PersistentAccountScrollsRepository& scrolls) {
        scrolls.OnSetAccountScrolls(news);
    });
    net::OnNews(scene, [](SetAccountScrollXp& news, PersistentAccountScrollsRepository& scrolls) {
        scrolls.OnSetScrollsXp(news);
    });
    scene.BindInterfacesTo<PersistentArmyMainNewController>();
}

}  // namespace zarn::army
