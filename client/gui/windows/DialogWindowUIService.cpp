#include "client/gui/windows/DialogWindowUIService.h"

#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "client/gui/windows/DialogWindowView.h"
#include "client/gui/windows/SupportMail.h"
#include "client/layout/ScreenFitting.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/scene/InjectionBindExtensions.h"
#include "platform/device/Application.h"

namespace zarn {
namespace {

using Ids = LocalizationStringIds;
using Depth = GUIManagedWindowDepth;
using Action = std::function<void()>;

constexpr const char* kDialogWindowViewInstallerConfig = "module_config_dialog_window";

class CommonDialogWindowUIService final : public IDialogWindowUIService, public Disposable {
 public:
    using Interfaces = Types<IDialogWindowUIService>;

    CommonDialogWindowUIService(std::shared_ptr<DialogWindowView> view, Container* scene)
        : m_view(std::move(view)), m_scene(*scene) {
        m_view->Closed.Add(this, &CommonDialogWindowUIService::OnClosed);
    }

    void Dispose() override {
        Disposable::Dispose();
        if (const DialogPtr dialog = std::exchange(m_dialog, nullptr); dialog && dialog->Awaited)
            dialog->Awaited->TrySetCanceled();
    }

    ShownDialog LastShown() const override { return m_lastShown; }

    void ShowMessage(const TextOrId& header, const TextOrId& message, Action onContinue) override {
        Show({ActionDialogButton(std::move(onContinue))}, Depth::ImportantNotification, header, {}, message);
    }

    void ShowError(const TextOrId& header, DomainEnum domain, std::uint16_t errorId, Action onContinue,
                   const TextOrId& message) override {
        const DialogWindowErrorCode code{domain, errorId};
        const bool leadsOn = onContinue != nullptr;
        Show({SupportDialogButton([=, this] { ReportToSupport(code, leadsOn); }),
              ActionDialogButton(std::move(onContinue))},
             Depth::GoToRelogin, header, code, message);
    }

    void ShowConfirmation(const TextOrId& message, Action onOk, Action onCancel,
                          const TextOrId& header) override {
        Show(ConfirmationButtons(std::move(onOk), std::move(onCancel)), Depth::ImportantNotification, header,
             {}, message);
    }

    Task<UIDialogWindowResult> ShowConfirmationAsync(TextOrId message, CancellationToken token,
                                                     TextOrId header) override {
        const auto answer = std::make_shared<Answer>();
        const auto answerWith = [answer](UIDialogWindowResult result) {
            return [answer, result] { answer->TrySetResult(result); };
        };
        Open(ConfirmationButtons(answerWith(UIDialogWindowResult::Ok),
                                 answerWith(UIDialogWindowResult::Cancel)),
             Depth::ImportantNotification, header, {}, message, answer);
        const Subscription cancelling = token.Register([this, answer] {
            const DialogPtr cancelled = m_dialog && m_dialog->Awaited == answer ? TakeDown() : nullptr;
            answer->TrySetCanceled();
        });
        co_return co_await answer->Task();
    }

    void Show(std::vector<DialogButton> buttons, Depth depth, const TextOrId& header,
              std::optional<DialogWindowErrorCode> code, const TextOrId& message) override {
        Open(std::move(buttons), depth, header, code, message, nullptr);
    }

    void MailToSupport(const DialogWindowErrorCode& code) override {
        Application& application = Application::Current();
        application.OpenUrl(SupportMail::LinkFor(code.ToString()));
        if (application.CopyText(SupportMail::ReportFor(code.ToString())))
            m_view->AddNotice(Localized(Ids::REPORT_IS_IN_CLIPBOARD_FOR_0, SupportMail::SUPPORT_EMAIL));
    }

    void Close() override { const DialogPtr closed = TakeDown(); }

 private:
    using Answer = TaskCompletionSource<UIDialogWindowResult>;

    /// Its end tells those who wait for it, whoever has closed it.
    struct Dialog {
        Dialog(std::vector<DialogButton> buttons, std::shared_ptr<Answer> awaited)
            : Buttons(std::move(buttons)), Awaited(std::move(awaited)) {}
        ~Dialog() {
            if (*Fate == DialogFate::Open) *Fate = DialogFate::Closed;
            if (Awaited) Awaited->TrySetResult(UIDialogWindowResult::Cancel);
        }
        Dialog(const Dialog&) = delete;

        const std::vector<DialogButton> Buttons;
        const std::shared_ptr<Answer> Awaited;
        const std::shared_ptr<DialogFate> Fate = std::make_shared<DialogFate>(DialogFate::Open);
    };
    using DialogPtr = std::shared_ptr<Dialog>;

    /// The chat needs dialogs itself, and so is looked for only now. It would take the place of this one,
    /// which must stay where it leads on.
    void ReportToSupport(const DialogWindowErrorCode& code, bool leadsOn) {
        const auto chat = leadsOn ? nullptr : m_scene.TryResolve<ISupportChat>();
        if (chat && chat->TryReport(SupportMail::ReportFor(code.ToString()))) return Close();
        MailToSupport(code);
    }

    static std::vector<DialogButton> ConfirmationButtons(Action onOk, Action onCancel) {
        DialogButton ok = ActionDialogButton(std::move(onOk));
        ok.Caption = Ids::OK;
        return {CancelDialogButton(std::move(onCancel)), std::move(ok)};
    }

    void Open(std::vector<DialogButton> buttons, Depth depth, const TextOrId& headerOrId,
              std::optional<DialogWindowErrorCode> code, const TextOrId& messageOrId,
              std::shared_ptr<Answer> awaited) {
        const Text header = headerOrId.Resolve(), message = messageOrId.Resolve();
        const DialogPtr replaced = TakeDown();  // until the new one is there, as its end may bring another
        const auto dialog = std::make_shared<Dialog>(std::move(buttons), std::move(awaited));
        m_view->ResetAllElements();
        if (!header.IsEmpty()) m_view->AddHeaderWithSeparator(header);
        for (const DialogButton& button : dialog->Buttons) m_view->AddButton(PressableOn(dialog, button));
        if (code) m_view->AddErrorId(code->ToString());
        if (!message.IsEmpty()) m_view->AddMessage(message);
        m_dialog = dialog;
        m_lastShown = dialog->Fate;
        m_view->ShowDialogWindow(depth);
    }

    /// Closing comes first, so that the handler may show the next dialog.
    DialogButton PressableOn(const DialogPtr& dialog, const DialogButton& button) {
        DialogButton pressable = button;
        pressable.Clicked = [this, &button, shown = std::weak_ptr(dialog)] {
            const DialogPtr pressed = shown.lock();
            if (!pressed) return;
            if (button.Closes) {
                *pressed->Fate = DialogFate::Answered;
                TakeDown();
            }
            if (button.Clicked) button.Clicked();
        };
        return pressable;
    }

    /// Nobody is told before the result goes.
    DialogPtr TakeDown() {
        DialogPtr dialog = std::exchange(m_dialog, nullptr);
        m_view->CloseWindowIfActive();
        return dialog;
    }
    void OnClosed() { const DialogPtr closed = std::exchange(m_dialog, nullptr); }

    const std::shared_ptr<DialogWindowView> m_view;
    Container& m_scene;
    DialogPtr m_dialog;  // while it is open
    ShownDialog m_lastShown;
};

}  // namespace

DialogButton ActionDialogButton(Action clicked) {
    return {"button_action",      Ids::CONTINUE, ButtonColorEnum::Green,
            ButtonIconEnum::None, true,          std::move(clicked)};
}

DialogButton CancelDialogButton(Action clicked) {
    return {"button_cancel",      Ids::CANCEL, ButtonColorEnum::Red,
            ButtonIconEnum::None, true,        std::move(clicked)};
}

DialogButton SupportDialogButton(Action clicked) {
    return {"button_support",  Ids::SUPPORT_CHAT, ButtonColorEnum::Blue, ButtonIconEnum::Support, false,
            std::move(clicked)};
}

void DialogWindowViewInstaller::UseDialogWindowView(Container& container, Transform& rootTransform) {
    BindFromNewTemplateAsSingle<DialogWindowView, DialogWindowView>(
        container, ViewInstallerConfig::LoadView(kDialogWindowViewInstallerConfig), rootTransform,
        [](DialogWindowView& view) { view.Hide(); });
}

void CommonDialogWindowServiceInstaller::UseCommonDialogWindowService(Container& container) {
    container.BindInterfacesTo<CommonDialogWindowUIService>().WithArguments(&container);
    container.Bind<AnswerStatusErrorHandlerFactory>();
}

}  // namespace zarn
