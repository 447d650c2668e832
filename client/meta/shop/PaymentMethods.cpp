/*
 * Decides which payment buttons are offered, lets the player pick one in a window, and starts a
 * payment in the browser. The window takes a list of the type that SelectBillingButtonsList
 * returns and gives back the provider text of the pressed button, or nothing.
 * SendProviderBillingRequest puts such a provider into a request to the server and opens the page
 * that the answer names. It ends there: the payment itself is not awaited.
 */
#include "client/meta/shop/PaymentMethods.h"

#include "client/app/shell/ApplicationEventDispatcher.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/ParamNames.h"
#include "client/gui/layers/AskingWindowLayer.h"
#include "client/gui/lists/FillRow.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/shop/Installer.h"
#include "client/meta/shop/PurchaseConsumeHandler.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "client/phone/billing/BillingService.h"
#include "client/texts/LabelTexts.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/dictionaries/Configurations.h"
#include "shared/protocol/shop/BillingMessages.h"
#include "shared/utils/ParamNames.h"

namespace zarn::shop {
namespace {

/// A way to pay, with what it is about where that needs to be said.
class PaymentMethodPanelView final : public UIElement {
 public:
    void ShowMethod(const BillingButtonInfo& method, std::function<void()> choose) {
        SetLocalizedText(*m_name, method.Name);
        SetLocalizedText(*m_description, method.Desc);
        // An empty description is switched off, not shown blank. This has to come before the
        // layout is recalculated below, so that the panel is measured with or without it.
        m_description->Object().SetActive(!m_description->GetText().empty());
        m_press = m_button->OnSinglePressEvent.Subscribe(std::move(choose));
        RecalculateLayoutsAround(m_description->Object());
    }

 private:
    Part<UIButton> m_button{this, "Button"};
    Part<TextLabel> m_name{this, "Name"}, m_description{this, "Description"};
    NotCopied<Subscription> m_press;
};
const TemplateClass<PaymentMethodPanelView> kPaymentMethodPanelView;

class PaymentMethodWindowView final : public OrderedWindowAbstract {
 public:
    Part<RectTransform> ButtonsLocation{this, "Methods"};
};
const TemplateClass<PaymentMethodWindowView> kPaymentMethodWindowView;

class PaymentMethodWindowUILayer final : public AskingWindowLayer<PaymentMethodWindowView, BillingButtons>,
                                         public IPaymentMethodUIService,
                                         public DisposableWithCts {
 public:
    using Interfaces = Types<IPaymentMethodUIService>;

    explicit PaymentMethodWindowUILayer(const Needs& needs)
        : AskingWindowLayer(needs, {.Location = LocationType::PaymentMethodWindow,
                                    .Depth = GUIManagedWindowDepth::ImportantWindow,
                                    .DeactivateOtherWindows = true,
                                    .BlurBackground = true}) {}

    // The answer travels in two parts: AskAsync tells how the window ended, and m_provider holds
    // what was chosen. Any ending other than Ok gives nullopt, so a provider left from an earlier
    // question is not returned by mistake.
    Task<std::optional<std::string>> ShowPaymentMethodAndSelectProvider(BillingButtons buttons) override {
        const auto result = co_await AskAsync(std::move(buttons), Cts.Token());
        if (result != UIDialogWindowResult::Ok) co_return std::nullopt;
        co_return m_provider;
    }

 private:
    void OnAsking(PaymentMethodWindowView& view, const BillingButtons& buttons) override {
        FillRow("Shop/PaymentMethod", buttons, m_panels, *view.ButtonsLocation,
                [this](const Ref<BillingButtonInfo>& method, PaymentMethodPanelView& panel) {
                    // The provider is captured as a value of its own, because the handler runs on
                    // a later press, when the reference to the method is no longer valid.
                    panel.ShowMethod(*method, [this, provider = method->Provider.Str()] {
                        // Has to be stored before Accept, which ends the question: whoever waits
                        // in ShowPaymentMethodAndSelectProvider reads m_provider as soon as it
                        // goes on.
                        m_provider = provider;
                        Accept();
                    });
                });
    }

    std::vector<Live<PaymentMethodPanelView>> m_panels;
    std::string m_provider;
};

}  // namespace

BillingButtons SelectBillingButtonsList(const BillingConfigurationDataSource& configuration,
                                        goods::BuyGoodsInitiator initiator) {
    configuration.ThrowIfDataNotReady();
    // Only STORE counts as the non-universal window; every other initiator is treated as the
    // universal one.
    const int place = initiator == goods::BuyGoodsInitiator::STORE
                          ? BillingButtonInfo::FLAG_NON_UNIVERSAL_WINDOW
                          : BillingButtonInfo::FLAG_UNIVERSAL_WINDOW;
    BillingButtons offered;
    for (const Ref<BillingButtonInfo>& button : configuration.BillingConfiguration()->BillingButtons) {
        const int places = button->TapInitiatorFlag;
        // TapInitiatorFlag is a set of bits, but FLAG_DEFAULT is compared as a whole and means
        // both places. With place set to the universal bit, a button carrying both bits is kept,
        // while one carrying only the non-universal bit gives 0 and is left out.
        if (places == BillingButtonInfo::FLAG_DEFAULT || (places & place) != 0) offered.push_back(button);
    }
    return offered;
}

Task<> ProviderBillingService::SendProviderBillingRequest(ShopPurchaseItem item, std::string provider,
                                                          CancellationToken token) const {
    const HVSkuDetails* const details = m.Billing->GetSkuDetails(item.Sku);
    // Without an initialized billing service the request still goes out, only the error is logged.
    // With an initialized one, a product that the store does not know stops the payment before the
    // server is asked.
    if (!m.Billing->IsInitialized()) {
        HVLogger::Error(
            "ProviderBillingService::SendProviderBillingRequest BillingService is not initialized",
            {{CEParamNameB::IsInitialized, false}}, DebugOptions::IsExpected);
    } else if (!details || details->Sku.IsEmpty()) {
        throw HVException("ProviderBillingService::SendProviderBillingRequest Cant find skuDetails for sku",
                          {{CEParamNameS::Sku, item.Sku}});
    }
    const Ref<ProviderBillingRequest> request = New<ProviderBillingRequest>();
    request->GoodsId = item.GoodsId;
    request->SalePresetId = item.PresetId;
    request->OfferId = item.OfferId;
    request->SaleDailyId = item.SaleDailyId;
    request->Sku = item.Sku;
    request->Provider = provider;
    // Details may be null here when billing is not initialized; the request then goes without
    // currency and price.
    if (details) {
        request->Currency = details->CurrencyCode;
        request->Price = details->PriceValue;
    }
    const auto answer = co_await m.Messages->Ask(request, token);
    // A refusal is thrown before the address is read, so the empty address checked below is that
    // of a confirmed answer.
    MessageHelper::ThrowIfNotConfirmed<HVBuyGoodsException>(*answer);
    const std::string url = answer->PaymentUrl.Str();
    if (url.empty()) {
        throw HVException(
            "ProviderBillingService.HandleAnswer:: received ProviderBillingAnswer with empty payment url");
    }
    // OpenURL is tried only for a full web address. An address such as "/pay/1", which has no
    // scheme, fails here with the same exception as a browser that does not open.
    const bool isPage = url.starts_with("https://") || url.starts_with("http://");
    if (!isPage || !m.Browser->OpenURL(url))
        throw HVException("ProviderBillingService.HandleAnswer:: the payment page does not open");
}

void UsePaymentMethodWindow(Container& scene) {
    BindWindow<PaymentMethodWindowUILayer>(scene, "Shop/PaymentMethods");
}

}  // namespace zarn::shop
