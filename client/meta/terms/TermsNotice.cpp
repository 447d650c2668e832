/*
 * Puts a window with the terms before a player who has not accepted them yet. At the start of the
 * scene the layer asks the repository and goes to its own location if needed; the button then
 * stores the answer through the repository. The window does not close on the press but when the
 * repository raises FirstMissionLoadingStarted.
 */
#include "client/meta/terms/Installer.h"

#include "client/app/config/ClientPrefs.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/meta/terms/PrivacyAndTermsRepository.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/analytics/ClientEvents.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/dictionaries/Configurations.h"
#include "shared/protocol/shop/BillingMessages.h"

namespace zarn::terms {
namespace {

class TermsNoticeWindowView final : public OrderedWindowAbstract {
 public:
    Part<TextLabel> MessageText{this, "Terms"};
    Part<UIButton> AcceptButton{this, "Accept"};
};
const TemplateClass<TermsNoticeWindowView> kTermsNoticeWindowView;

/// Whether a way to pay brings terms of its own.
bool HasOwnTerms(const Ref<BillingButtonInfo>& button) {
    using Info = BillingButtonInfo;
    // An exact match with one of the three names; any other provider is covered by the common
    // text.
    return std::ranges::count(std::array{Info::YOOKASSA, Info::YOOKASSA_CARD, Info::YOOKASSA_FAST},
                              button->Provider.Str()) > 0;
}

class MainTermsNoticeUILayer final : public ViewWindowLayer<TermsNoticeWindowView>, public IInitializable {
 public:
    // The player cannot cancel the window, and other windows are deactivated under it, so
    // accepting is the way on.
    MainTermsNoticeUILayer(const Needs& needs, std::shared_ptr<PrivacyAndTermsRepository> repository,
                           std::shared_ptr<IClientEventsService> events,
                           std::shared_ptr<BillingConfigurationDataSource> billing)
        : ViewWindowLayer(needs, {.Location = LocationType::TermsNotice,
                                  .Depth = GUIManagedWindowDepth::Tutorial,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true,
                                  .CanBeCancelled = false}),
          m_repository(std::move(repository)),
          m_events(std::move(events)),
          m_billing(std::move(billing)) {}

    // Once the answer is stored, later starts skip the window altogether.
    void Initialize() override {
        if (!m_repository->IsTermsAccepted()) Dispatcher()->GoTo({Location()});
    }

 private:
    void OnOpening(TermsNoticeWindowView& view) override {
        SetLocalizedText(*view.MessageText, Wording());
        // Pressing only records the answer. The window stays up until the event below, so whoever
        // raises that event decides when the player sees the game.
        WhileOpen +=
            view.AcceptButton->OnSinglePressEvent.Subscribe([this] { m_repository->MarkTermsAccepted(); });
        WhileOpen += m_repository->FirstMissionLoadingStarted.Subscribe([this] { CloseWindow(); });
        // Counterpart of AgreementAccept, which the repository sends when the terms are accepted.
        m_events->SendStartEvent(ClientEventName::AgreementShow);
    }

    // Chosen at each opening from the billing configuration of that moment. One button with terms
    // of its own is enough for the longer wording; without a configuration the common one is used.
    LocalizationStringIds Wording() const {
        const Ref<BillingConfiguration>& billing = m_billing->BillingConfiguration();
        return billing && std::ranges::any_of(billing->BillingButtons, HasOwnTerms)
                   ? LocalizationStringIds::TERMS_AND_USE_YOKASSA
                   : LocalizationStringIds::TERMS_AND_USE;
    }

    const std::shared_ptr<PrivacyAndTermsRepository> m_repository;
    const std::shared_ptr<IClientEventsService> m_events;
    const std::shared_ptr<BillingConfigurationDataSource> m_billing;
};

}  // namespace

void UsePrivacyAndTerms(Container& scene) {
    scene.Bind<PrivacyAndTermsRepository>();
    BindWindow<MainTermsNoticeUILayer>(scene, "Terms/Window");
}

}  // namespace zarn::terms
