// Ready, but the game does not use it yet.
#pragma once
#include <optional>
#include <string>

#include "core/text/TextCase.h"
#include "platform/reactive/Event.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

/// A text that tells when it is changed.
class RichTextObservable : public TextLabel {
 public:
    void SetText(std::string_view text) override {
        SetTextWithoutSignal(text);
        TextChanged.RaiseGuarded("A handler of a changed text failed");
    }
    void SetTextWithoutSignal(std::string_view newText) { TextLabel::SetText(newText); }
    Event<> TextChanged;
};

/// Changes every text that its element is given, in the order of these settings.
class RichTextModifier final : public Component {
 public:
    std::optional<TextCase> Case;
    std::string AddCharsToStart, AddCharsToEnd;
    std::string StringToRemove;
    /// Shortens a text that is wider than the element.
    bool IsNeedToCut = false;
    std::string CuttingString = "...";
    /// Whether the text that is there at the start is changed too.
    bool IsNeedToRefreshOnEnable = true;

 protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDestroyed() override;

 private:
    void Modify();
    std::string Shortened(std::string text) const;

    Live<RichTextObservable> m_element;
};

}  // namespace zarn
