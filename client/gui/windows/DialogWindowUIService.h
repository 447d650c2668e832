#pragma once
#include <any>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "client/gui/windows/WindowDepth.h"
#include "client/texts/TextOrId.h"
#include "platform/tasks/Cancellation.h"
#include "platform/tasks/Task.h"

namespace zarn {

class Container;
enum class DomainEnum : int;
class Transform;

ENUM(UIDialogWindowResult, Ok, Cancel, BackClosed)
ENUM(ButtonColorEnum, Blue, Green, Red)
ENUM(ButtonIconEnum, None, Support)

struct UIDialogWindowActionArgs {
    UIDialogWindowResult Result{};
    std::any UserData;
};

/// What support asks the player for: "1-025".
struct DialogWindowErrorCode {
    DomainEnum Domain;
    std::uint16_t Id;

    std::string ToString() const { return fmt::format("{}-{:03}", static_cast<int>(Domain), Id); }
};

/// A dialog as tables keep it. With an error id it is that of an error.
struct DialogWindowContent {
    TextOrId Header, Message;
    std::optional<std::uint16_t> ErrorId;
};

/// A button of a dialog; it begins as one of the three below. A dialog has at most one of each.
struct DialogButton {
    std::string SceneObjectName;
    TextOrId Caption;
    ButtonColorEnum BackgroundColor{};
    ButtonIconEnum Icon = ButtonIconEnum::None;
    /// Whether the dialog closes, which it does before the handler runs.
    bool Closes = true;
    std::function<void()> Clicked;
};

DialogButton ActionDialogButton(std::function<void()> clicked = nullptr);
DialogButton CancelDialogButton(std::function<void()> clicked = nullptr);
DialogButton SupportDialogButton(std::function<void()> clicked);

ENUM(DialogFate, Open, Answered, Closed)
/// What has become of a dialog.
using ShownDialog = std::shared_ptr<const DialogFate>;

/// Shows the scene's dialog over whatever is on the screen. A new one takes the place of the one that is
/// open. It can be answered whatever the client waits for, and its handlers go when it does: what they own is
/// given up where no button was pressed.
class IDialogWindowUIService {
 public:
    virtual ~IDialogWindowUIService() = default;

    /// The one that was shown last; null for none.
    virtual ShownDialog LastShown() const = 0;

    virtual void ShowMessage(const TextOrId& header, const TextOrId& message = {},
                             std::function<void()> onContinueButtonClick = nullptr) = 0;
    /// With a button that writes to support.
    virtual void ShowError(const TextOrId& header, DomainEnum domain, std::uint16_t errorCode,
                           std::function<void()> onContinueClick = nullptr, const TextOrId& message = {}) = 0;
    virtual void ShowConfirmation(const TextOrId& message, std::function<void()> actionHandler,
                                  std::function<void()> cancelHandler = nullptr,
                                  const TextOrId& header = {}) = 0;
    /// Cancel also where the dialog is closed or replaced without an answer. The token closes it, and
    /// cancels.
    virtual Task<UIDialogWindowResult> ShowConfirmationAsync(TextOrId message, CancellationToken token,
                                                             TextOrId header = {}) = 0;
    virtual void Show(std::vector<DialogButton> buttons, GUIManagedWindowDepth windowDepth,
                      const TextOrId& header = {}, std::optional<DialogWindowErrorCode> errorCode = {},
                      const TextOrId& message = {}) = 0;
    /// For a button of the open dialog: begins a mail. As nobody can tell whether there is a program for it,
    /// the report is put into the clipboard, too, and the dialog says so.
    virtual void MailToSupport(const DialogWindowErrorCode& code) = 0;
    virtual void Close() = 0;
};

namespace DialogWindowViewInstaller {

void UseDialogWindowView(Container& container, Transform& rootTransform);

}  // namespace DialogWindowViewInstaller

namespace CommonDialogWindowServiceInstaller {

/// Also binds AnswerStatusErrorHandlerFactory.
void UseCommonDialogWindowService(Container& container);

}  // namespace CommonDialogWindowServiceInstaller

}  // namespace zarn
