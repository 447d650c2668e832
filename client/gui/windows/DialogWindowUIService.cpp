#include "client/gui/windows/DialogWindowUIService.h"

#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "client/gui/windows/DialogWindowView.h"
#include "client/gui/windows/SupportMail.h"
#include "client/layout/ScreenFitting.h"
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
        m_view->Closed.Add(this, &CommonDialogWindowUIService::OnClosedByOthers);
    }

    void Dispose() override {
        Disposable::Dispose();
        if (const auto awaited = std::exchange(m_awaited, nullptr)) awaited->TrySetCanceled();
    }

    void ShowMessage(const TextOrId& header, const TextOrId& message, Action onContinue) override {
        Show({ActionDialogButton(std::move(onContinue))}, Depth::ImportantNotification, header, {}, message);
    }

    void ShowError(const TextOrId& header, DomainEnum domain, std::uint16_t errorId, Action onContinue,
                   const TextOrId& message) override {
        const DialogWindowErrorCode code{domain, errorId};
        Show({SupportDialogButton([this, code] { ReportToSupport(code); }),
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
        const auto answer = std::make_shared<TaskCompletionSource<UIDialogWindowResult>>();
        const auto answerWith = [answer](UIDialogWindowResult result) {
            return [answer, result] { answer->TrySetResult(result); };
        };
        Replace(ConfirmationButtons(answerWith(UIDialogWindowResult::Ok),
                                    answerWith(UIDialogWindowResult::Cancel)),
                Depth::ImportantNotification, header, {}, message, answer);
        const Subscription cancelling = token.Register([this, answer] {
            if (m_awaited == answer) TakeDown();
            answer->TrySetCanceled();
        });
        co_return co_await answer->Task();
    }

    void Show(std::vector<DialogButton> buttons, Depth depth, const TextOrId& header,
              std::optional<DialogWindowErrorCode> code, const TextOrId& message) override {
        Replace(std::move(buttons), depth, header, code, message, nullptr);
    }

    void Close() override { LeaveUnanswered(TakeDown()); }

 private:
    using Answer = std::shared_ptr<TaskCompletionSource<UIDialogWindowResult>>;

    /// The chat needs dialogs itself, and so is looked for only now.
    void ReportToSupport(const DialogWindowErrorCode& code) {
        const auto chat = m_scene.TryResolve<ISupportChat>();
        if (chat && chat->TryReport(SupportMail::ReportFor(code.ToString()))) return Close();
        Application::Current().OpenUrl(SupportMail::LinkFor(code.ToString()));
    }

    static std::vector<DialogButton> ConfirmationButtons(Action onOk, Action onCancel) {
        DialogButton ok = ActionDialogButton(std::move(onOk));
        ok.Caption = Ids::OK;
        return {CancelDialogButton(std::move(onCancel)), std::move(ok)};
    }

    void Replace(std::vector<DialogButton> buttons, Depth depth, const TextOrId& headerOrId,
                 std::optional<DialogWindowErrorCode> code, const TextOrId& messageOrId, Answer awaited) {
        const Text header = headerOrId.Resolve(), message = messageOrId.Resolve();
        const Answer replaced = TakeDown();
        m_view->ResetAllElements();
        if (!header.IsEmpty()) m_view->AddHeaderWithSeparator(header);
        for (DialogButton& button : buttons) m_view->AddButton(Closing(std::move(button)));
        if (code) m_view->AddErrorId(code->ToString());
        if (!message.IsEmpty()) m_view->AddMessage(message);
        m_awaited = std::move(awaited);
        m_view->ShowDialogWindow(depth);
        LeaveUnanswered(replaced);
    }

    /// Closing comes first, so that the handler may show the next dialog.
    DialogButton Closing(DialogButton button) {
        if (!button.Closes) return button;
        button.Clicked = [this, life = ListenerLife(), handler = std::move(button.Clicked)] {
            if (life.expired()) return;
            TakeDown();
            if (handler) handler();
        };
        return button;
    }

    /// Gives the answer that somebody waited for.
    Answer TakeDown() {
        Answer awaited = std::exchange(m_awaited, nullptr);
        m_view->CloseWindowIfActive();
        return awaited;
    }
    void OnClosedByOthers() { LeaveUnanswered(std::exchange(m_awaited, nullptr)); }
    static void LeaveUnanswered(const Answer& awaited) {
        if (awaited) awaited->TrySetResult(UIDialogWindowResult::Cancel);
    }

    const std::shared_ptr<DialogWindowView> m_view;
    Container& m_scene;
    Answer m_awaited;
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
