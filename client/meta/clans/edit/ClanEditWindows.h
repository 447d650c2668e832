#pragma once
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/widgets/CostButton.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/clans/edit/ClanEditModel.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/logging/HVLogger.h"
#include "platform/ui/controls/InputField.h"
#include "shared/wire/records/Domain.h"

namespace zarn {
class PersistentCurrencyRepository;
}

namespace zarn::clans {

class ClanEditModelValidator;

/// The windows in which a clan is founded or changed. One that cannot show the clan says so, and closes.
template <class TView>
class ClanEditBaseUIWindowLayer : public ViewWindowLayer<TView> {
 public:
    using typename ViewWindowLayer<TView>::Needs;

 protected:
    ClanEditBaseUIWindowLayer(const Needs& needs, LocationType location, std::uint16_t errorId,
                              std::shared_ptr<IDialogWindowUIService> dialogs)
        : ViewWindowLayer<TView>(needs, {.Location = location,
                                         .Depth = GUIManagedWindowDepth::ImportantWindow,
                                         .CanBeDiscarded = true,
                                         .DeactivateOtherWindows = true,
                                         .BlurBackground = true}),
          m_errorId(errorId),
          m_dialogs(std::move(dialogs)) {}

    /// Before the view is shown. What is added to WhileOpen ends when the window closes.
    virtual void ShowClan(TView& view) = 0;

 private:
    void OnOpening(TView& view) final {
        try {
            ShowClan(view);
        } catch (const std::exception&) {
            HVLogger::Exception(fmt::format("{}::OpenInternal", this->ShortTypeName()),
                                std::current_exception());
            m_dialogs->ShowError(LocalizationStringIds::FAILED_TO_EDIT_CLAN, DomainEnum::CLANS, m_errorId);
            throw;
        }
    }

    const std::uint16_t m_errorId;
    const std::shared_ptr<IDialogWindowUIService> m_dialogs;
};

/// What a name costs, for a new clan or for the one that there is.
class ClanEditCostButton {
 public:
    ClanEditCostButton(std::shared_ptr<PersistentCurrencyRepository> currencies,
                       std::shared_ptr<ClanEditModelValidator> validator)
        : m_currencies(std::move(currencies)), m_validator(std::move(validator)) {}

    /// Follows the text of the field. While the player lacks gems, or the text is no name, the button is
    /// locked and says why.
    Subscription Follow(InputField& name, int cost, LocalizationStringIds action, CostButtonView& button,
                        CurrencyView& gems) const;

 private:
    const std::shared_ptr<PersistentCurrencyRepository> m_currencies;
    const std::shared_ptr<ClanEditModelValidator> m_validator;
};

/// Takes only what a clan's name may have, while it is typed.
void AllowNameOnly(InputField& field, std::shared_ptr<ClanEditModelValidator> validator);

// They bind the windows.

void UseClanEditWindow(Container& scene);
void UseClanEditNameWindow(Container& scene);
void UseClanEditChoices(Container& scene);
void UseClanEditEmblemWindow(Container& scene);

}  // namespace zarn::clans
