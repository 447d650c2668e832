/*
 * Drives the three buttons for the selected item: dressing, sale and upgrade. Their common base
 * follows the item selection and the dressing state in the screen model and has the derived class
 * set its button up anew after a change. A press is passed on if the blocker allows it, and then
 * starts a coroutine, opens a dialog or switches the dressing state. While that state lasts, the
 * other two buttons are disabled, since the player is choosing a slot. Failures end in the log and
 * in a dialog or hint.
 */
#include "client/meta/entity/equipment/ItemButtons.h"

#include "client/app/config/FeatureToggles.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/ParamNames.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/army/EntityInfoUpgradeRepository.h"
#include "client/data/army/EntityInfoUtils.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/widgets/ValueViews.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/ParamNames.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/meta/entity/EntityInfoView.h"
#include "client/meta/entity/equipment/Dressing.h"
#include "client/meta/entity/equipment/ItemPanel.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/Localizators.h"
#include "core/tasks/TaskUtils.h"
#include "platform/ui/PressMeaning.h"
#include "shared/protocol/equipment/EquipmentMessages.h"
#include "shared/wire/records/Domain.h"

namespace zarn::entity {
namespace {

using Item = Ref<EquipmentLevelType>;
using Ids = LocalizationStringIds;

/// What support learns from the dialogs. Dressing has 1.
constexpr std::uint16_t kSaleError = 2, kItemUpgradeError = 3;

/// The base of the three buttons.
class ItemButtonController : public EntityInfoAbstractController, public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;
    // What the three controllers have in common. Bundling it lets the derived constructors pass it
    // on as one argument beside their own needs.
    struct Common {
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    // Texts are set in Configure, so a change of language runs it again. Away from the screen this
    // is left out, as there is no shown button to bring up to date.
    void Localize() override {
        if (Model->IsOnScreenNow().Value()) Configure();
    }

 protected:
    explicit ItemButtonController(Common common)
        : EntityInfoAbstractController(common.Model),
          Panel(&common.View->Element<EntityInfoEquipmentInfoCommonView>()),
          Dialogs(common.Dialogs),
          m_blocker(common.Blocker) {}

    // The subscriptions go to WhileOnScreen, like those of the derived class. One action of the
    // player can change several of the observed values, so Configure may run more than once in a
    // row and has to set the state from scratch instead of building on the last one.
    void Subscribe() override {
        const auto configure = [this](const auto&) { Configure(); };
        WhileOnScreen += Model->ItemSelection().Subscribe(configure);
        WhileOnScreen += Model->IsInDressingState.Changes().Subscribe(configure);
        WhileOnScreen += Button().OnSinglePressEvent.Subscribe([this] {
            if (!m_blocker->CheckIfActionIsBlockedWithFeedback()) Press();
        });
    }

    virtual UIButton& Button() const = 0;
    /// After a change of the selected item, or of whether a slot is chosen for it.
    virtual void Configure() = 0;
    /// Not while the player waits for a battle.
    virtual void Press() = 0;

    const EntityInfoEquipmentSelection& Selected() const { return Model->ItemSelection().Value(); }
    // The wearer is read from the model at the time of the call. A coroutine that waits must
    // therefore get it as an argument, or it could go on with the entity selected later.
    const Ref<Prototype>& Wearer() const { return Model->Selection().Value().Prototype; }
    bool IsDressing() const { return Model->IsInDressingState.Value(); }

    // Can become empty when the view goes away. Code that runs after a wait has to check it, as
    // the upgrade does before its effect.
    const Live<EntityInfoEquipmentInfoCommonView> Panel;
    const std::shared_ptr<IDialogWindowUIService> Dialogs;

 private:
    const std::shared_ptr<view::MatchingActionsBlocker> m_blocker;
};

class EntityInfoEquipmentPutOnButtonController final : public ItemButtonController {
 public:
    EntityInfoEquipmentPutOnButtonController(Common common,
                                             std::shared_ptr<PersistentEquipmentData> equipment,
                                             std::shared_ptr<EntityInfoEquipmentDressUtil> dressing)
        : ItemButtonController(std::move(common)),
          m_equipment(std::move(equipment)),
          m_dressing(std::move(dressing)) {}

 private:
    UIButton& Button() const override { return *Panel->PutOnAndOffButton; }

    void Configure() override {
        GUIUtils::SetButtonInteractive(Button(), Selected().Item != nullptr, Ids::CHOOSE_ITEM_FROM_INVENTORY);
        // The slot is asked first: an item in slot 1 gives PUT_OFF even in the dressing state. An
        // item from the storage gives CANCEL while a slot is being chosen, and PUT_ON otherwise.
        const Ids action = Selected().SlotIndex ? Ids::PUT_OFF : IsDressing() ? Ids::CANCEL : Ids::PUT_ON;
        Button().Caption()->SetText(Localized(action));
        // The number changes together with the action. This lets a quick second tap, made for
        // putting on, be told from a press meant for taking off.
        PressMeaning::Set(Button(), std::to_underlying(action));
    }

    void Press() override {
        // A copy, so that the item and slot stay the same for the rest of the press. The slot is
        // optional, and the test below asks whether there is one: index 0 is a slot like the
        // others and leads to taking off.
        const auto [item, slot] = Selected();
        if (slot) {
            TaskUtils::HVForgetWithCancelling(
                m_dressing->ItemPutOffAsync(Wearer(), item, *slot, Cts.Token()));
            return;
        }
        if (!WornEquipment::CanEquipItem(*Wearer(), *item))
            return HVLogger::Error(
                "Can not equip item to entity. This item should not be displayed and selected!",
                {{CEParamNameS::EquipmentLevelType, item->ToString()}});
        // A negative number means that no slot is free; 0 is the first slot, so the test must not
        // treat it as missing.
        const int free = WornEquipment::FindAvailableSlotForItem(*m_equipment->GetSlots(*Wearer()), *item);
        // Where no slot is free, the player chooses one.
        if (IsDressing() || free < 0) {
            // Works as a switch. The first press with full slots starts the choice, and the next
            // one, captioned CANCEL, ends it without a request. In the dressing state a press
            // cancels even if a slot has become free.
            Model->IsInDressingState = !IsDressing();
        } else {
            TaskUtils::HVForgetWithCancelling(m_dressing->ItemPutOnAsync(Wearer(), item, free, Cts.Token()));
        }
    }

    const std::shared_ptr<PersistentEquipmentData> m_equipment;
    const std::shared_ptr<EntityInfoEquipmentDressUtil> m_dressing;
};

class EntityInfoEquipmentSellButtonController final : public ItemButtonController {
 public:
    EntityInfoEquipmentSellButtonController(Common common,
                                            std::shared_ptr<PersistentEntitiesManipulator> manipulator,
                                            std::shared_ptr<ColorSchemeCollection> colors,
                                            std::shared_ptr<net::IServerMessagesService> messages)
        : ItemButtonController(std::move(common)),
          m_manipulator(std::move(manipulator)),
          m_colors(std::move(colors)),
          m_messages(std::move(messages)) {}

 private:
    UIButton& Button() const override { return *Panel->SellButton; }

    void Configure() override {
        if (Selected().Item) {
            // During dressing the button is off without a hint, whereas a missing item gives one
            // that says what to do.
            GUIUtils::SetButtonInteractive(Button(), !IsDressing(), kNoTextId);
        } else {
            GUIUtils::SetButtonInteractive(Button(), false, Ids::CHOOSE_ITEM_FROM_INVENTORY);
        }
    }

    void Press() override {
        const EquipmentLevelType& item = *Selected().Item;
        // A rarity without a colour scheme gives a null pointer; the name is then written in
        // white.
        const auto* const scheme = m_colors->FindStatsFieldsColorSchemeByRarity(item.Rarity);
        const std::string name =
            fmt::format("<color=#{}>{}</color>",
                        ToHtmlStringRGB(scheme ? scheme->ItemRarityTextColor : Color(1, 1, 1, 1)),
                        Localization::Instance().ParseLocalizationString(item.ItemName));
        // The dialog is answered later, when the selection may have moved on. The wearer and the
        // selection are therefore captured by value now, and what is sold is the item the player
        // was asked about. The wearer is set just for an item in a slot.
        Dialogs->ShowConfirmation(
            Localized(Ids::DO_YOU_WANT_TO_SELL_EQUIPMENT_0_1, name,
                      fmt::format("{}<sprite name=\"icon_gold\">", item.SellCost)),
            [this, wearer = Selected().SlotIndex ? Wearer() : nullptr, selection = Selected()] {
                TaskUtils::HVForgetWithCancelling(SellEquipmentAsync(wearer, selection));
            });
    }

    /// Null as the wearer of an item that lies in the storage.
    Task<> SellEquipmentAsync(Ref<Prototype> wearer, EntityInfoEquipmentSelection sold) {
        const auto request = New<EquipmentSellRequest>();
        request->Entity = wearer;
        request->Equipment = sold.Item;
        try {
            const auto answer = co_await m_messages->Ask(request, Cts.Token());
            MessageHelper::ThrowIfNotConfirmed<HVEquipmentSellException>(*answer);
            // Runs after the confirmation, so a refused sale keeps the item. An item without a
            // slot is reported with kStorage in place of the index.
            m_manipulator->RemoveItem(wearer, sold.Item,
                                      sold.SlotIndex.value_or(EquipmentItemEventArgs::kStorage));
        } catch (const std::exception&) {
            HVLogger::Exception(std::current_exception());
            Dialogs->ShowError(Ids::FAILED_TO_SELL_EQUIPMENT, DomainEnum::ARMY, kSaleError);
        }
    }

    const std::shared_ptr<PersistentEntitiesManipulator> m_manipulator;
    const std::shared_ptr<ColorSchemeCollection> m_colors;
    const std::shared_ptr<net::IServerMessagesService> m_messages;
};

class EntityInfoEquipmentUpgradeButtonController final : public ItemButtonController {
 public:
    struct Needs {
        std::shared_ptr<PersistentEquipmentData> Equipment;
        std::shared_ptr<PersistentEntitiesManipulator> Manipulator;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<EntityInfoUpgradeRepository> Upgrades;
        std::shared_ptr<EntityInfoUtils> Requirements;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<RichHintUIService> Hints;
    };

    EntityInfoEquipmentUpgradeButtonController(Common common, Needs needs)
        : ItemButtonController(std::move(common)), m(std::move(needs)) {}

 private:
    void Subscribe() override {
        ItemButtonController::Subscribe();
        const auto configure = [this](const auto&) { Configure(); };
        // The price can become affordable or too high without a new selection, and a changed
        // upgrade can lift a lock. Both have to refresh the button, beyond what the base follows.
        WhileOnScreen += m.Currencies->SoftCurrency().Changes().Subscribe(configure);
        WhileOnScreen += m.Manipulator->OnUpgradeChanged.Subscribe(configure);
    }

    UIButton& Button() const override { return Panel->UpgradeButton->UpgradeButton(); }

    void Configure() override;
    void Press() override {
        // Presses during a running upgrade are dropped, so that one request is under way at a time
        // and a double tap does not pay twice.
        if (!m_isUpgrading) TaskUtils::HVForgetWithCancelling(UpgradeAsync(Wearer(), Selected()));
    }
    Task<> UpgradeAsync(Ref<Prototype> wearer, EntityInfoEquipmentSelection upgraded);

    const Needs m;
    // True from the start of UpgradeAsync until it ends, whichever way it ends.
    bool m_isUpgrading = false;
};

// Shows the price of the next level and picks the state of the button. The order of the cases
// matters: dressing comes first, then the missing item, then the missing or excluded next level,
// then the lock, and the price last. The later cases dereference the next level, which the third
// case has ruled out as null.
void EntityInfoEquipmentUpgradeButtonController::Configure() {
    const Item& item = Selected().Item;
    const Item next = item ? m.Equipment->GetNextEquipment(*item) : nullptr;
    // The discount depends on the faction of the wearer, so the same item can cost less on another
    // entity. Without a next level the cost is 0 and a dash is shown instead.
    const int cost = next ? m.Requirements->CalculateDiscountedGoldCostForEquipment(
                                next->UpgradeCost, m.Requirements->GetPrototypeFaction(*Wearer()))
                          : 0;
    Panel->CostText->SetText(next ? fmt::format("{} <sprite name=\"icon_gold\">", cost)
                                  : Localized(Ids::DASH));
    CostButtonView& button = *Panel->UpgradeButton;
    // The id of the next level is what a press would buy. After an upgrade to level 2 it is the id
    // of level 3, so a second tap that was aimed at the former price can be recognised. 0 stands
    // for nothing to buy.
    PressMeaning::Set(Button(), next ? next->Id : 0);
    if (IsDressing()) {
        button.SetAsDisabled(Ids::UPGRADE, kNoTextId);
    } else if (!item) {
        button.SetAsDisabled(Ids::UPGRADE, Ids::CHOOSE_ITEM_FROM_INVENTORY);
    } else if (!next || !m.Requirements->IsEquipmentInMaxLevelLimits(next->Level, next->Rarity)) {
        // The last level and a next level beyond the allowed limits look the same to the player.
        button.SetAsDisabled(Ids::UPGRADE, Ids::EQUIPMENT_UPGRADES_WILL_BE_ADDED_IN_NEXT_UPDATE);
    } else if (!m.Requirements->CanUpgradeEquipmentToThisLevel(*next, Wearer())) {
        // The text is made when the hint is asked for. The next level is captured by value because
        // the local variable is gone by then.
        button.SetAsDisabled(Ids::UPGRADE, [this, next] {
            return RichHintData{.DescriptionText =
                                    m.Requirements->GetLockedEquipmentUpgradeText(Wearer(), *next)};
        });
    } else {
        // Gold equal to the price is enough: 100 for a cost of 100 leaves the button enabled, 99
        // disables it. The price compared is the discounted one, the same that CostText shows.
        button.SetCost(
            {.Prices = {{.CurrencyType = CostCurrencyType::Gold,
                         .Cost = std::to_string(cost),
                         .Enough = m.Currencies->SoftCurrency().Value() >= cost,
                         .NotEnoughHintStringId = Ids::YOU_NEED_MORE_GOLD_TO_UPGRADE_ITEM}},
             .Options = CostButtonOptions::DisabledIfNotEnough,
             .ActionStringId = Ids::UPGRADE,
             .IsRealPurchaseEnabled = m.Features->IsFeatureEnabled(CommonFeature::REAL_PURCHASES)});
    }
}

Task<> EntityInfoEquipmentUpgradeButtonController::UpgradeAsync(Ref<Prototype> wearer,
                                                                EntityInfoEquipmentSelection upgraded) {
    m_isUpgrading = true;
    // Clears the flag when the coroutine's locals are destroyed, hence also after an exception. A
    // plain assignment at the end could be skipped, and the button would stay dead.
    const Subscription end([this] { m_isUpgrading = false; });
    try {
        co_await m.Upgrades->UpgradeEquipmentAsync(wearer, upgraded.Item, upgraded.SlotIndex);
        // The view may have been closed during the wait; the sound does not need it.
        if (Panel) Panel->PlayUpgradeVfx();
        PlaySound(SoundEventType::UIMetaArmyEquipmentUpgrade);
    } catch (const std::exception& failure) {
        HVLogger::Exception("EntityInfoEquipmentUpgradeButtonController.UpgradeAsync",
                            {{CEParamNameS::EquipmentLevelType, upgraded.Item->ToString()},
                             {CEParamNameI::Gold, m.Currencies->SoftCurrency().Value()}},
                            std::current_exception());
        // Null if the failure is of another kind, such as a lost connection. The condition below
        // then leads to the general error dialog.
        const auto* const refusal = dynamic_cast<const HVEquipmentUpgradeException*>(&failure);
        const Item next = m.Equipment->GetNextEquipment(*upgraded.Item);
        // A lock is explained by a hint with the requirement. This takes a next level to describe
        // and the server's own status; if either is missing, the dialog with error 3 appears. The
        // wearer is the one the upgrade began with.
        if (next && refusal && refusal->Status() == EquipmentUpgradeAnswer::EQUIPMENT_UPGRADE_LOCKED) {
            m.Hints->ShowHint(
                {.DescriptionText = m.Requirements->GetLockedEquipmentUpgradeText(wearer, *next)});
        } else {
            Dialogs->ShowError(Ids::FAILED_TO_UPGRADE_EQUIPMENT, DomainEnum::ARMY, kItemUpgradeError);
        }
    }
}

}  // namespace

// Each controller is bound through its interfaces, so the container can reach it for localization
// as well as for the screen.
void UseItemButtons(Container& scene) {
    scene.BindInterfacesTo<EntityInfoEquipmentPutOnButtonController>();
    scene.BindInterfacesTo<EntityInfoEquipmentSellButtonController>();
    scene.BindInterfacesTo<EntityInfoEquipmentUpgradeButtonController>();
}

}  // namespace zarn::entity
