/*
 * Gives testers extra buttons in the settings window. Once the MainSettingsView is made,
 * SetupButtons() adds them to its cheats panel. One asks for an offer id and sends a cheat command
 * with it, the others act directly in the client.
 */
#include "client/meta/cheats/OfFeatures.h"
#include "client/meta/cheats/ValueWindow.h"
#include "client/meta/settings/MainSettingsView.h"
#include "client/phone/notifications/PushNotificationsScheduler.h"
#include "core/memory/LowMemory.h"

namespace zarn::settings {
namespace {

/// What testers try that belongs to no screen.
class DebugCheatSettingsController final : public cheats::DebugCheatButtonControllerBase {
 public:
    struct Services {
        std::shared_ptr<ViewLoader<MainSettingsView>> Settings;
        std::shared_ptr<cheats::DebugCheatSetValueWindow> Window;
        std::shared_ptr<PersistentLowMemoryHandler> Memory;
        std::shared_ptr<PushNotificationEventBus> Pushes;
    };

    DebugCheatSettingsController(Needs needs, Services services)
        : DebugCheatButtonControllerBase(std::move(needs)), m(std::move(services)) {}

 private:
    void SetupButtons() override {
        WhenMade<MainSettingsView>(m.Settings, [this](MainSettingsView& view) {
            // Wraps a plain action into the coroutine that AddButton() takes. The inner lambda
            // holds its own copy of act, since the arguments of this helper are gone by the time
            // the button is tapped.
            const auto add = [&](const char* caption, std::function<void()> act) {
                AddButton(view,
                          {caption,
                           [act]() -> Task<> {
                               act();
                               co_return;
                           }},
                          "Cheats/SettingsPanel");
            };
            AddButton(view,
                      {"Get offer",
                       [this] {
                           return m.Window->Ask("Incorrect Offer Id",
                                                [this](int offerId) { return GetOfferAsync(offerId); });
                       }},
                      "Cheats/SettingsPanel");
            add("Low memory", [this] { m.Memory->RaiseLowMemory(); });
            add("Notification", [this] { m.Pushes->OnTestPushRequired(); });
            add("Log error", [] { HVLogger::Error("Simulate Error"); });
        });
    }

    Task<bool> GetOfferAsync(int offerId) const {
        // The format string is a fragment without enclosing braces. For account 7 and offer 12 it
        // ends in "accountId": 7, "offerId": 12.
        co_await SendCheatCommandAsync(
            cheats::DebugCheatCommandType::Debug,
            fmt::format(R"("makeOffer", "accountId": {}, "offerId": {})", AccountId(), offerId));
        // True means that sending has not thrown. Whether the offer exists is not checked here.
        co_return true;
    }

    const Services m;
};

}  // namespace

void UseSettingsCheats(Container& scene) { scene.BindInterfacesTo<DebugCheatSettingsController>(); }

}  // namespace zarn::settings
