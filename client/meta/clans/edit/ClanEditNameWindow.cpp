/*
 * Renames the player's clan for a price, and supplies the typing filter and the cost button that
 * belong to a name field. On opening, the field is filled and filtered, and
 * ClanEditCostButton::Follow keeps the button in step with the currency owned and the text typed.
 * A press trims the name, checks it once more and asks the server; the shared model and the window
 * change only after consent.
 */
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/clans/ClanRules.h"
#include "client/meta/clans/edit/ClanEditModelValidator.h"
#include "client/meta/clans/edit/ClanEditServices.h"
#include "client/meta/clans/edit/ClanEditWindows.h"
#include "core/tasks/TaskUtils.h"
#include "core/text/StringUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/values/Utf16.h"

namespace zarn::clans {
namespace {

using Ids = LocalizationStringIds;

class ClanEditNameWindowView final : public OrderedWindowAbstract {
 public:
    Part<InputField> Name{this, "NameInput"};
    Part<CostButtonView> Save{this, "Save"};
    Part<CurrencyView> Currency{this, "Currency"};
};
const TemplateClass<ClanEditNameWindowView> kNameWindowView;

/// Gives the player's clan another name, for a price and at once.
class ClanEditNameWindowUILayer final : public ClanEditBaseUIWindowLayer<ClanEditNameWindowView> {
 public:
    struct Services {
        std::shared_ptr<ClanEditWindowModel> Model;
        std::shared_ptr<ClanEditModelValidator> Validator;
        std::shared_ptr<MainClanEditUIService> Editing;
        std::shared_ptr<ClanEditCostButton> CostButton;
        std::shared_ptr<PersistentClanConfigurationModel> Configuration;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    ClanEditNameWindowUILayer(const Needs& needs, Services services)
        : ClanEditBaseUIWindowLayer(needs, LocationType::ClanEditNameWindow, 8, services.Dialogs),
          m(std::move(services)) {}

 private:
    void ShowClan(ClanEditNameWindowView& view) override {
        view.Name->SetText(m.Model->Name.Value());
        AllowNameOnly(*view.Name, m.Validator);
        WhileOpen += m.CostButton->Follow(*view.Name, m.Configuration->Rules().ClanChangeNameCost,
                                          Ids::CHANGE_NAME_CONFIRM, *view.Save, *view.Currency);
        // This must come after Follow, whose first refresh sets the button by price and name and
        // would undo it.
        view.Save->SetButtonInteractive(false);  // until the name is touched
        WhileOpen += view.Save->OnClick().Subscribe([this, &view] {
            // The trimmed text is copied into a string of its own, because the field may change
            // during the request. The pointer to this layer keeps it alive for as long.
            TaskUtils::HVForgetWithCancelling(ChangeClanNameAsync(std::string(Trim(view.Name->GetText()))),
                                              shared_from_this());
        });
    }

    Task<> ChangeClanNameAsync(std::string newClanName) {
        // The button judged the text before trimming. With a minimum of 4, "abc" and a trailing
        // space has length 4 in the field but only 3 here.
        if (!m.Validator->ValidateClanName(newClanName)) {
            m.Validator->TellFault(ClanValidationResult::InvalidName);
            co_return;
        }
        // On failure the old name stays in the model and the window stays open for another try.
        // The empty token lets the request finish even if the window is closed.
        if (!co_await m.Editing->SaveClanNameAsync(newClanName, {})) co_return;
        m.Model->Name = newClanName;
        if (IsShown()) CloseWindow();
    }

    const Services m;
};

}  // namespace

void AllowNameOnly(InputField& field, std::shared_ptr<ClanEditModelValidator> validator) {
    // The callback shares ownership of the validator, so the field may outlive whoever set it up.
    field.Validate = [validator = std::move(validator)](std::string_view text, int position,
                                                        char32_t character) -> std::optional<char32_t> {
        // Tests the name as it would be with the character inserted, not just the character. In
        // "Red Fox", a space typed at position 3 would give two in a row and is dropped. Positions
        // count UTF-16 units, whereas the character is a whole code point and may take two of
        // them.
        std::string name = Utf16Substring(text, 0, position);
        AppendCodePoint(name, character);
        name += Utf16Substring(text, position);
        return validator->IsValidInputText(name) ? std::optional(character) : std::nullopt;
    };
}

Subscription ClanEditCostButton::Follow(InputField& name, int cost, Ids action, CostButtonView& button,
                                        CurrencyView& gems) const {
    // The lambda refers to the field, the button and the currency view, so the returned
    // subscription must end before they do. The window ensures this by keeping it in WhileOpen.
    const auto show = [this, &name, cost, action, &button, &gems] {
        const int owned = m_currencies->HardCurrency().Value();
        gems.SetValue(owned);
        CostButtonArgs price{.Options = CostButtonOptions::DisabledIfNotEnough, .ActionStringId = action};
        // A cost of 0 leaves the list of prices empty.
        if (cost > 0)
            price.Prices = {{.CurrencyType = CostCurrencyType::Crystals,
                             .Cost = std::to_string(cost),
                             .Enough = owned >= cost,
                             .NotEnoughHintStringId = Ids::NOT_ENOUGH_HARD_CURRENCY}};
        // Each refresh starts from the price, which lets the button recover once the name is
        // right; the checks below can only disable it. With a cost of 100, 40 owned and a name
        // that is too short, the player hears of the missing currency and not of the length.
        button.SetCost(price);
        // The first reason is the one that the player is told.
        if (!button.UpgradeButton().Interactive()) return;
        // Length goes first because ValidateClanName fails on it as well, and would give the less
        // exact hint.
        if (!m_validator->ValidateClanNameLength(name.GetText()))
            button.SetButtonInteractive(false, Ids::WRONG_NAME_LENGTH);
        else if (!m_validator->ValidateClanName(name.GetText()))
            button.SetButtonInteractive(false, Ids::CLAN_NAME_IS_INVALID);
    };
    CompositeDisposable parts;
    // Both sources run the same refresh, since either the currency or the text can change whether
    // the button may be pressed.
    parts += m_currencies->HardCurrency().Subscribe([show](int) { show(); });
    parts += name.TextChanged.Subscribe([show](std::string_view) { show(); });
    return Joined(std::move(parts));
}

void UseClanEditNameWindow(Container& scene) {
    BindWindow<ClanEditNameWindowUILayer>(scene, "Clans/EditName");
}

}  // namespace zarn::clans
