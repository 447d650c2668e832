/*
 * Puts four debug buttons on the army list and turns each press into cheat commands for the
 * current account. The two opening buttons send at once, while the other two first ask for a level
 * in the value window and go on with the number entered. All commands pass through Send, which
 * gives them the same command type.
 */
#include "client/data/army/PersistentEquipmentData.h"
#include "client/meta/army/ArmyListView.h"
#include "client/meta/cheats/CheatButtons.h"
#include "client/meta/cheats/OfFeatures.h"
#include "client/meta/cheats/ValueWindow.h"

namespace zarn::army {
namespace {

using cheats::DebugCheatCommandType, cheats::DebugCheatSetValueWindow;

/// Testers open the whole army, and have it at any level and with any equipment.
class DebugCheatArmyListController final : public cheats::DebugCheatButtonControllerBase {
 public:
    struct Services {
        std::shared_ptr<ArmyListView> View;
        std::shared_ptr<DebugCheatSetValueWindow> Window;
        std::shared_ptr<PersistentEquipmentData> Equipment;
    };

    DebugCheatArmyListController(Needs needs, Services services)
        : DebugCheatButtonControllerBase(std::move(needs)), m(std::move(services)) {}

 private:
    void SetupButtons() override {
        const auto add = [this](const char* caption, std::function<Task<>()> onPress) {
            AddButton(*m.View, {caption, std::move(onPress), "The army's cheat has failed"},
                      "Cheats/ArmyPanel");
        };
        add("Open all", [this] { return OpenAsync(/*onlyByLeague=*/false); });
        add("Open league's", [this] { return OpenAsync(/*onlyByLeague=*/true); });
        add("Set levels", [this] {
            return m.Window->Ask("Incorrect Entities Level",
                                 [this](int level) { return SetLevelsAsync(level); });
        });
        add("Equipment", [this] {
            return m.Window->Ask("Incorrect Equip Level",
                                 [this](int level) { return GetEquipmentAsync(level); });
        });
    }

    // Takes a bare list of JSON members without the outer braces, the command's name first and its
    // parameters after it. A new command has to keep this shape.
    Task<> Send(std::string command) const {
        co_await SendCheatCommandAsync(DebugCheatCommandType::Debug, std::move(command));
    }

    Task<> OpenAsync(bool onlyByLeague) const {
        co_await Send(fmt::format(R"("openAllEntity", "accountID": {}, "openOnlyByLeague": {})", AccountId(),
                                  onlyByLeague));
        // Sent only once the opening has gone through: if the first command throws, the scroll
        // counts are not touched.
        co_await Send(fmt::format(R"("setScrolls", "accountID": {}, "countScroll": 20)", AccountId()));
    }

    Task<bool> SetLevelsAsync(int level) const {
        co_await Send(fmt::format(R"("allUpgradeUnitsBuildingsScrolls", "accountID": {},"maxUpgradeLVL": {})",
                                  AccountId(), level));
        co_return true;
    }

    Task<bool> GetEquipmentAsync(int level) const {
        // The order matters: the old equipment is deleted remotely, then dropped locally, and only
        // then is the new set requested. Clearing after the last command could wipe items that
        // have just arrived.
        co_await Send(fmt::format(R"("deleteEquipments", "accountID": {})", AccountId()));
        m.Equipment->ClearItems();
        co_await Send(
            fmt::format(R"("setEquipments", "accountID": {}, "equipmentLVL": {})", AccountId(), level));
        co_return true;
    }

    const Services m;
};

}  // namespace

void UseArmyCheats(Container& scene) { scene.BindInterfacesTo<DebugCheatArmyListController>(); }

}  // namespace zarn::army
