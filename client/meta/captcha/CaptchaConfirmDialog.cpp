/*
 * Asks the player to type a random number before an action goes ahead. The service packs the texts
 * and the handler into data and sends the dispatcher to the window's location; the window layer
 * copies that data and draws a new number at each opening. Typing switches the confirm button on
 * and off, and pressing it closes the window and runs the handler. The layer keeps question and
 * number in members, so both must be set before the button can be used.
 */
#include "client/meta/captcha/CaptchaConfirmDialog.h"

#include "client/data/locations/DataToGo.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/captcha/Installer.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/math/Random.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::captcha {
namespace {

class CaptchaConfirmDialogWindowView final : public OrderedWindowAbstract {
 public:
    Part<TextLabel> Header{this, "Title"}, Message{this, "Message"}, DisclaimerWithNumber{this, "Disclaimer"};
    Part<InputField> Number{this, "Number"};
    Part<UIButton> ConfirmButton{this, "Confirm"};
};
const TemplateClass<CaptchaConfirmDialogWindowView> kCaptchaConfirmDialogWindowView;

class CaptchaConfirmDialogWindowUILayer final : public ViewWindowLayer<CaptchaConfirmDialogWindowView> {
 public:
    /// The last is never drawn.
    static constexpr int MIN_RANDOM_CONFIRM_NUMBER = 1000, MAX_RANDOM_CONFIRM_NUMBER = 9999;

    explicit CaptchaConfirmDialogWindowUILayer(const Needs& needs)
        : ViewWindowLayer(needs, {.Location = LocationType::CaptchaConfirmWindow,
                                  .Depth = GUIManagedWindowDepth::ImportantWindow,
                                  .CanBeDiscarded = true,
                                  .DeactivateOtherWindows = true,
                                  .BlurBackground = true}) {}

    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override {
        // Data of another type, or none, leaves the earlier question in place. The copy makes the
        // window independent of how long the sender keeps the data.
        if (const auto* question = dynamic_cast<const CaptchaConfirmationDataToGo*>(data.get()))
            m_question = *question;
    }

 private:
    void OnOpening(CaptchaConfirmDialogWindowView& view) override {
        m_confirmNumber = std::to_string(Random::Range(MIN_RANDOM_CONFIRM_NUMBER, MAX_RANDOM_CONFIRM_NUMBER));
        SetLocalizedText(*view.Header, m_question.Header);
        view.Message->Object().SetActive(m_question.Message != kNoTextId);
        if (m_question.Message != kNoTextId) SetLocalizedText(*view.Message, m_question.Message);
        SetLocalizedText(*view.DisclaimerWithNumber, LocalizationStringIds::INPUT_NUMBER_FOR_CONFIRM,
                         m_confirmNumber);
        // Field and button are reset before the subscription below, so an opening starts from an
        // empty field and a disabled button whatever was typed before.
        view.Number->SetText("");
        view.ConfirmButton->SetInteractive(false);
        RecalculateLayoutsAround(view.Message->Object());

        WhileOpen += view.Number->TextChanged.Subscribe([this, &view](std::string_view typed) {
            // Compares text and not value: for 1234, neither "01234" nor "1234 " passes. Each
            // further edit is judged anew, so the button can go off again.
            view.ConfirmButton->SetInteractive(typed == m_confirmNumber);
        });
        WhileOpen += view.ConfirmButton->OnSinglePressEvent.Subscribe([this] { Confirm(); });
    }

    void Confirm() {
        // Taking the handler out of the question lets it run once at the most. As a local it also
        // outlives the closing, which comes first so that the handler may open a window of its
        // own.
        const std::function<void()> handler = std::exchange(m_question.OnConfirmClickedHandler, nullptr);
        CloseWindow();
        HVSafeInvoke(handler);
    }

    CaptchaConfirmationDataToGo m_question;
    std::string m_confirmNumber;
};

}  // namespace

void CaptchaConfirmDialogWindowUIService::Show(LocalizationStringIds header, std::function<void()> onConfirm,
                                               std::optional<LocalizationStringIds> message) const {
    const auto question = std::make_shared<CaptchaConfirmationDataToGo>();
    question->Header = header;
    // A missing message travels as kNoTextId, on which OnOpening hides the message part.
    question->Message = message.value_or(kNoTextId);
    question->OnConfirmClickedHandler = std::move(onConfirm);
    m_screenDispatcher->GoTo({LocationType::CaptchaConfirmWindow, question});
}

void UseCaptchaConfirmDialogWindow(Container& scene) {
    BindWindow<CaptchaConfirmDialogWindowUILayer>(scene, "Captcha/Window");
    scene.Bind<CaptchaConfirmDialogWindowUIService>();
}

}  // namespace zarn::captcha
