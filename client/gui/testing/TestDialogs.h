/*
 * Answers dialogs in place of a player. The methods that show one turn it into a line of text,
 * which Note adds to Log before it runs the chosen action, if there is one. Code under test thus
 * gets its answer while it is still calling the service.
 */
#pragma once
#include "client/gui/windows/DialogWindowUIService.h"
#include "shared/wire/records/Domain.h"

namespace zarn {

/// For tests without a screen: notes each dialog, and the player presses its last button at once.
struct TestDialogs : IDialogWindowUIService {
    using Action = std::function<void()>;

    void ShowMessage(const TextOrId& header, const TextOrId&, Action onContinue) override {
        Note("dialog " + NameOf(header), onContinue);
    }
    void ShowError(const TextOrId& header, DomainEnum domain, std::uint16_t errorId, Action onContinue,
                   const TextOrId&) override {
        Note(fmt::format("error {} {} {}", NameOf(header), domain, errorId), onContinue);
    }
    // The second action is dropped, so tests follow only the path of consent.
    void ShowConfirmation(const TextOrId& message, Action onOk, Action, const TextOrId&) override {
        Note("confirmation " + NameOf(message), onOk);
    }
    Task<UIDialogWindowResult> ShowConfirmationAsync(TextOrId message, CancellationToken, TextOrId) override {
        Note("confirmation " + NameOf(message), nullptr);
        co_return UIDialogWindowResult::Ok;
    }
    void Show(std::vector<DialogButton> buttons, GUIManagedWindowDepth, const TextOrId& header,
              std::optional<DialogWindowErrorCode>, const TextOrId&) override {
        // Without buttons the dialog is noted and nothing is pressed.
        Note("dialog " + NameOf(header), buttons.empty() ? nullptr : buttons.back().Clicked);
    }
    void MailToSupport(const DialogWindowErrorCode&) override {}
    void Close() override {}
    /// It is answered when it is shown.
    ShownDialog LastShown() const override { return std::make_shared<DialogFate>(DialogFate::Answered); }

    std::vector<std::string> Log;

 private:
    // A text with an id is noted by its number, as in "dialog 42", and others by their ready
    // string.
    static std::string NameOf(const TextOrId& text) {
        return text.Id ? std::to_string(static_cast<int>(*text.Id)) : text.Ready.Str();
    }
    void Note(std::string entry, const Action& pressed) {
        // Noted first, so a dialog that the action opens comes after this one in Log.
        Log.push_back(std::move(entry));
        if (pressed) pressed();
    }
};

}  // namespace zarn
