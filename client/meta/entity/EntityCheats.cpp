/*
 * Adds tester buttons to the entity screen that raise or lower a level and grant currencies, cards
 * or scrolls. A press on a level button reads the current selection, finds the entity that owns
 * its levels, and from that the next or previous level, whose data then fill a command for the
 * server. The grants of resources start from the same next level and ask only for the shortfall.
 * The buttons are updated when the selection or an upgrade changes.
 */
#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/EntityInfoUtils.h"
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/meta/cheats/CheatButtons.h"
#include "client/meta/cheats/OfFeatures.h"
#include "client/meta/entity/EntityInfoScreenModel.h"
#include "client/meta/entity/EntityInfoView.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/protocol/economy/Upgrade.h"

namespace zarn::entity {
namespace {

using cheats::DebugCheatCommandType;

/// Testers change the level of what they look at, and get what its next level costs.
class DebugCheatEntityInfoController final : public cheats::DebugCheatButtonControllerBase {
 public:
    struct Services {
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<PersistentEntitiesManipulator> Manipulator;
        std::shared_ptr<EntityInfoUtils> Prices;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<PersistentCardsRepository> Cards;
    };

    DebugCheatEntityInfoController(Needs needs, Services services)
        : DebugCheatButtonControllerBase(std::move(needs)), m(std::move(services)) {}

 private:
    void SetupButtons() override {
        // The buttons made with this share the failure text and the panel. Their conditions are
        // functions and not values, since the selection they look at changes after the setup.
        const auto add = [this](const char* caption, std::function<Task<>()> onPress,
                                std::function<bool()> isUseful) {
            AddButton(*m.View,
                      {caption, std::move(onPress), "The cheat has changed nothing", std::move(isUseful)},
                      "Cheats/EntityPanel");
        };
        const auto hasNext = [this] { return Next() != nullptr; };
        add("Level up", [this] { return SetLevelAsync(Next()); }, hasNext);
        add(
            "Level down", [this] { return SetLevelAsync(Previous()); },
            [this] { return Previous() != nullptr; });
        add("Get resources", [this] { return GetResourcesAsync(); }, hasNext);
        // Made without add because the failure text differs. The amount is captured by value, as
        // the loop's variable is gone when the button is pressed.
        for (const int amount : {1, 10})
            AddButton(*m.View,
                      {fmt::format("+{}", amount), [this, amount] { return GetScrollsAsync(amount); },
                       "The cheat has brought no scrolls",
                       [this] { return dynamic_cast<const ScrollType*>(Selected().get()) != nullptr; }},
                      "Cheats/EntityPanel");
        // The conditions depend on what is selected and on the level it has, so either change has
        // to update the buttons.
        Subscriptions += m.Model->Selection().Changes().Subscribe([this](const auto&) { UpdateButtons(); });
        Subscriptions +=
            m.Manipulator->OnUpgradeChanged.Subscribe([this](const UpgradeChangedData&) { UpdateButtons(); });
    }

    // Refers to the pointer inside the model's value, so it is read anew at each use; it is null
    // when nothing is selected.
    const Ref<Prototype>& Selected() const { return m.Model->Selection().Value().Prototype; }
    /// A master has the levels of its puppet, too.
    Ref<Entity> Owner() const { return Selected() ? m.Upgrades->GetMasterPrototype(Selected()) : nullptr; }
    /// Null at the last level, and for what the player has not got yet.
    Ref<UpgradeLevel> Next() const {
        const Ref<Entity> owner = Owner();
        // The optional is tested for being there and not for its number, so an applied level 0
        // would count as open too.
        const bool isOpen = owner && m.Upgrades->GetLastAppliedUpgradeLevel(*owner);
        return isOpen ? m.Upgrades->GetNextUpgrade(*owner) : nullptr;
    }
    /// Null at the first one.
    Ref<UpgradeLevel> Previous() const {
        const Ref<Entity> owner = Owner();
        const auto level = owner ? m.Upgrades->GetLastAppliedUpgradeLevel(*owner) : std::nullopt;
        const Ref<UpgradeLevel> now = level ? m.Upgrades->GetUpgrade(*owner, level) : nullptr;
        // Follows the link to the level that this one requires, instead of subtracting 1 from its
        // number.
        return now ? now->ReqLvl : nullptr;
    }

    /// The server tells of the change.
    Task<> SetLevelAsync(Ref<UpgradeLevel> level) const {
        // Next and Previous give null where there is no such level; then nothing is sent.
        if (!level) co_return;
        // The text is a piece of JSON without its outer braces. The id comes from the level and
        // not from the selection, so for a puppet it is the master's level that changes.
        co_await SendCheatCommandAsync(
            DebugCheatCommandType::Debug,
            fmt::format(R"("upgradeUnitBuildingScroll", "accountID": {}, "entityId": {}, )"
                        R"("upgradeTypeEnum":"{}", "maxUpgradeLVL": {})",
                        AccountId(), level->OwnerId, level->Type, level->Level));
    }

    /// As much as is missing.
    Task<> GetResourcesAsync() const {
        const Ref<UpgradeLevel> next = Next();
        if (!next)
            co_return HVLogger::Error(
                "NextUpgrade is null in DebugCheatArmyGetResButtonController.GetFormattedCommand");
        // A scroll's value is set to what the level needs, not raised by a difference. The costs
        // below are still looked at afterwards.
        if (next->Type == UpgradeTypeEnum::SCROLL)
            co_await SendCheatCommandAsync(
                DebugCheatCommandType::Debug,
                fmt::format(R"("setScrollXp", "accountID": {}, "scrollId": {}, "scrollXp": {})", AccountId(),
                            next->OwnerId, next->ScrollXp));
        std::vector<std::string> products;
        // With 500 needed and 120 owned it asks for 380; with 500 or more owned it adds nothing,
        // so no amount is zero or negative. The doubled braces become single ones in the text.
        const auto add = [&products](const char* type, int id, int needed, int owned) {
            if (needed > owned)
                products.push_back(
                    fmt::format(R"({{"type": "{}", "typeId": {}, "amount": {}}})", type, id, needed - owned));
        };
        // The soft price is the discounted one, worked out for the selected prototype; the other
        // costs are taken from the level as they are.
        add("CURRENCY", Currency::ID_SOFT, m.Prices->CalculateDiscountedGoldCost(*Selected(), next->CostSoft),
            m.Currencies->SoftCurrency().Value());
        add("CURRENCY", Currency::ID_HARD, next->CostHard, m.Currencies->HardCurrency().Value());
        add("CARD", next->Card->Id, next->CostCards, m.Cards->GetCardsCountForUpgrade(*next));
        add("CURRENCY", Currency::ID_SCROLL_BOOK, next->CostBooks, m.Currencies->BooksCurrency().Value());
        // All that is missing goes into one JSON array, and nothing is granted when the list is
        // empty.
        if (!products.empty()) co_await GrantAsync(fmt::format("[{}]", fmt::join(products, ",")));
    }

    // Needs a selected prototype; the condition of its buttons asks for a scroll. The amount is
    // requested as it is, whatever the player already has.
    Task<> GetScrollsAsync(int amount) const {
        return GrantAsync(fmt::format(R"( [ {{ "type": "SCROLL", "typeId": {} , "amount": {} }} ])",
                                      Selected()->Id, amount));
    }

    const Services m;
};

}  // namespace

void UseEntityCheats(Container& scene) { scene.BindInterfacesTo<DebugCheatEntityInfoController>(); }

}  // namespace zarn::entity
