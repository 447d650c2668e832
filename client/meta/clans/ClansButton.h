#pragma once
#include "client/data/clans/ClanRules.h"
#include "platform/injection/Lifecycle.h"

namespace zarn {
class Container;
}

namespace zarn::clans {

/// Whether the button of the clans has news. A call and a joining both set it, and the later one holds.
class MainClanButtonNotificationModel final : public IInitializable, public DisposableWithCts {
 public:
    explicit MainClanButtonNotificationModel(std::shared_ptr<PersistentClanConfigurationModel> configuration)
        : m_configuration(std::move(configuration)) {}
    void Initialize() override {
        Subscriptions +=
            m_configuration->CurrentCallCount.Subscribe([this](int count) { m_hasNotification = count > 0; });
    }

    IReadOnlyReactiveProperty<bool>& HasNotification() const { return m_hasNotification; }
    /// The news is that the player has joined a clan.
    bool IsFirstClanOpenNotification() const { return m_isFirstClanOpenNotification; }
    void SetNotification(bool hasNotification, bool isFirstClanOpenNotification) {
        m_isFirstClanOpenNotification = isFirstClanOpenNotification;
        m_hasNotification = hasNotification;
    }

 private:
    const std::shared_ptr<PersistentClanConfigurationModel> m_configuration;
    ReactiveProperty<bool> m_hasNotification{false};
    bool m_isFirstClanOpenNotification = false;
};

/// The clans button of the main screen leads to the player's clan, or else to the list of clans.
void UseClansButton(Container& scene);

}  // namespace zarn::clans
