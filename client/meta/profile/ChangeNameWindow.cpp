/*
 * Runs the window in which the player types a new name and pays for it. A click goes to
 * OnConfirmClickedHandler, which checks the money and then the text before ChangeNameAsync asks
 * the server. Success stores the name and the next price and closes the window. A caught failure
 * goes through AfterFailure, which reports it to analytics and has the typed text selected once
 * the dialog is gone. m_isAsking keeps a second request from starting while one is under way.
 */
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/widgets/CostButton.h"
#include "client/meta/ParamNames.h"
#include "client/meta/profile/Installer.h"
#include "client/meta/profile/OwnProfile.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "client/phone/analytics/AnalyticsEventType.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/Waits.h"
#include "platform/ui/controls/InputField.h"
#include "platform/values/Letters.h"
#include "platform/values/Utf16.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/PlayerNameMessages.h"

namespace zarn::profile {
namespace {

using Ids = LocalizationStringIds;

class ChangeProfileNameWindowView final : public OrderedWindowAbstract {
 public:
    Part<TextLabel> MessageFree{this, "Free"};
    Part<zarn::InputField> InputField{this, "Name"};
    Part<CostButtonView> ConfirmButton{this, "Confirm"};
    Part<zarn::CurrencyView> CurrencyView{this, "Currency"};
};
const TemplateClass<ChangeProfileNameWindowView> kChangeProfileNameWindowView;

// In UTF-16 units.
constexpr int MIN_LENGTH = 4, MAX_LENGTH = 18;

/// What keeps a text from being a player's name; empty for a good one.
std::string FaultsOfName(std::string_view name) {
    // Both faults can come together: "a b" has 3 units, which is too short, and holds a space, so
    // the player reads both lines.
    const int length = Utf16Length(name);
    std::string faults;
    if (Trim(name).empty() || length < MIN_LENGTH || length > MAX_LENGTH)
        faults += Localized(Ids::WRONG_NAME_LENGTH) + "\n";
    // all_of is true for an empty range, so an empty name needs its own test.
    if (name.empty() || !std::ranges::all_of(name, &IsLetterOrDigit))
        faults += Localized(Ids::WRONG_NAME_SYMBOLS) + "\n";
    return faults;
}

/// Gives the player another name, for the price that the account has. What was typed stays until the server
/// agrees.
class ChangeProfileNameWindowUILayer final : public ViewWindowLayer<ChangeProfileNameWindowView> {
 public:
    // One code for refusals and for unexpected errors alike.
    static constexpr std::uint16_t CHANGE_NICKNAME_ALL_ERRORS = 1;
    static constexpr int kUsualPrice = 100;  // of every change after the first
    struct Services {
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<ProfileRepository> Profile;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<AnalyticsAdaptersMediator> Analytics;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        std::shared_ptr<RichHintUIService> Hints;
    };

    // The server decides for itself, so m_refusals has an entry even for a lack of money, which
    // the click handler has checked before.
    ChangeProfileNameWindowUILayer(const Needs& needs, Services services)
        : ViewWindowLayer(needs, {.Location = LocationType::ChangeProfileName,
                                  .Depth = GUIManagedWindowDepth::ImportantWindow,
                                  .BlurBackground = true}),
          m(std::move(services)),
          m_refusals(m.Dialogs,
                     {{PlayerNameChangeAnswer::STATUS_NAME_TAKEN,
                       {Ids::THIS_NICKNAME_IS_INAPPROPRIATE, Ids::THIS_NICKNAME_HAS_ALREADY_TAKEN}},
                      {PlayerNameChangeAnswer::STATUS_INVALID_NAME, {Ids::THIS_NICKNAME_IS_INAPPROPRIATE}},
                      {PlayerNameChangeAnswer::STATUS_NOT_ENOUGH_MONEY,
                       {Ids::FAILED_TO_CHANGE_NICKNAME, Ids::NOT_ENOUGH_HARD_CURRENCY}}}) {}

 private:
    void OnOpening(ChangeProfileNameWindowView& view) override {
        view.InputField->SetText("");
        // A change of the currency alters both the sum shown and whether the price can be paid.
        WhileOpen += m.Currencies->HardCurrency().Subscribe([this](int) { UpdateView(); });
        WhileOpen += view.ConfirmButton->OnClick().Subscribe(
            [this, &view] { OnConfirmClickedHandler(view.InputField->GetText()); });
    }

    void WriteTexts(ChangeProfileNameWindowView&) override { UpdateView(); }

    // Read anew at each use, since ChangeNameAsync writes the next price into the account. Below 1
    // the change is free.
    int Price() const { return m.Account->Account()->PriceNameChange; }

    void UpdateView() {
        const ChangeProfileNameWindowView& view = WindowView();
        const int price = Price(), owned = m.Currencies->HardCurrency().Value();
        // The message is visible only while the change is free, so its text names kUsualPrice and
        // not the present price.
        view.MessageFree->Object().SetActive(price < 1);
        view.MessageFree->SetText(fmt::format("{} {} <sprite name=\"icon_gems\">",
                                              Localized(Ids::CHANGE_NAME_HINT_1), kUsualPrice));
        view.CurrencyView->SetValue(owned);
        // With the button always enabled, a click without enough money still reaches
        // OnConfirmClickedHandler, which answers with a sound and a hint.
        CostButtonArgs cost{
            .Options = CostButtonOptions::AlwaysEnabled,
            .ActionStringId = Ids::CHANGE_NAME_CONFIRM,
            .IsRealPurchaseEnabled = m.Features->IsFeatureEnabled(CommonFeature::REAL_PURCHASES)};
        // A free change leaves Prices empty. With a price of 100 and 80 owned, Enough is false.
        if (price > 0)
            cost.Prices = {{.CurrencyType = CostCurrencyType::Crystals,
                            .Cost = std::to_string(price),
                            .Enough = owned >= price,
                            .NotEnoughHintStringId = Ids::NOT_ENOUGH_HARD_CURRENCY}};
        view.ConfirmButton->SetCost(cost);
    }

    void OnConfirmClickedHandler(const std::string& newName) {
        // Without this a second click during the wait would send a second request, and each change
        // has its price.
        if (m_isAsking) return;
        // The same comparison as Enough in UpdateView. A free change passes with nothing owned,
        // since 0 < 0 is false.
        if (m.Currencies->HardCurrency().Value() < Price()) {
            PlaySound(SoundEventType::UINotAvailable);
            return m.Hints->ShowHint({.DescriptionText = Localized(Ids::NOT_ENOUGH_HARD_CURRENCY)});
        }
        const std::string faults = FaultsOfName(newName);
        if (!faults.empty()) {
            m.Dialogs->ShowMessage(Ids::THIS_NICKNAME_IS_INAPPROPRIATE, faults);
            return LetTypeAnew();
        }
        TaskUtils::HVForgetWithCancelling(ChangeNameAsync(newName), shared_from_this());
    }

    // newName is a copy because the coroutine goes on after the click handler has returned, when a
    // reference to the handler's argument may no longer hold.
    Task<> ChangeNameAsync(std::string newName) {
        m_isAsking = true;
        // Clears the flag on every way out, by return or by exception, so that the player can try
        // again.
        const Subscription end([this] { m_isAsking = false; });
        try {
            const auto request = New<PlayerNameChangeRequest>();
            request->Name = newName;
            const auto answer = co_await m.Messages->Ask(request, {});
            // Turns a refusal into the exception caught below, so the lines that follow run for a
            // confirmed change only.
            MessageHelper::ThrowIfNotConfirmed<HVPlayerNameChangeException>(*answer);
            m.Profile->SetProfileName(newName);
            // The answer brings the price of the next change, which Price() returns from here on.
            m.Account->Account()->PriceNameChange = answer->PriceNameChange;
            m.Analytics->SendCustomEvent(
                AnalyticsEventType::System_9_Initialization_Account_Name_Change_Success);
            // The player may have closed the window during the wait.
            if (IsShown()) CloseWindow();
        } catch (const HVPlayerNameChangeException& refusal) {
            m_refusals.ShowDialogWindowByAnswerStatus(refusal.Status(), DomainEnum::PROFILE,
                                                      Ids::FAILED_TO_CHANGE_NICKNAME,
                                                      CHANGE_NICKNAME_ALL_ERRORS);
            AfterFailure();
        } catch (const OperationCanceledException&) {
            AfterFailure();  // the player has been told already
        } catch (const std::exception&) {
            // Unlike a refusal or a cancelled request, this was not expected, so it is logged as
            // well as shown.
            HVLogger::Exception("ChangeProfileNameWindowUILayer.ChangeNameAsync",
                                {{CEParamNameS::PlayerName, newName}}, std::current_exception());
            m.Dialogs->ShowError(Ids::FAILED_TO_CHANGE_NICKNAME, DomainEnum::PROFILE,
                                 CHANGE_NICKNAME_ALL_ERRORS);
            AfterFailure();
        }
    }
    void AfterFailure() {
        m.Analytics->SendCustomEvent(AnalyticsEventType::System_10_Initialization_Account_Name_Change_Error);
        LetTypeAnew();
    }

    /// Once the player has read what is wrong, the next name takes the place of the refused one.
    void LetTypeAnew() {
        // The dialog is looked up now, right after it was put up, so that the wait is for this one
        // and not for one shown later.
        TaskUtils::HVForgetWithCancelling(SelectNameAsync(m.Dialogs->LastShown()), shared_from_this());
    }
    Task<> SelectNameAsync(ShownDialog refusal) {
        // Ends at once if there is no dialog, otherwise when its fate is no longer Open. The
        // lambda may refer to the parameter because that lives in the coroutine's own frame.
        co_await WaitUntil([&] { return !refusal || *refusal != DialogFate::Open; });
        if (IsShown()) WindowView().InputField->SelectAll();
    }

    // Declared before m_refusals, whose construction already uses m.Dialogs.
    const Services m;
    const AnswerStatusErrorHandler m_refusals;
    bool m_isAsking = false;
};

}  // namespace

void UseChangeNameWindow(Container& scene) {
    BindWindow<ChangeProfileNameWindowUILayer>(scene, "Profile/ChangeName");
}

}  // namespace zarn::profile
