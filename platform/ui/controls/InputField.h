#pragma once
#include <functional>
#include <optional>
#include <string>

#include "platform/ui/controls/Control.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

/// A text that the user writes: one line, or many of them that scroll. What lies beyond an edge comes into
/// sight with the caret.
class InputField final : public Control, public PointerClickHandler, public KeyboardHandler {
 public:
    /// In UTF-16 units; 0 for no limit. Longer texts are cut.
    int CharacterLimit = 0;
    /// Says for a character that is typed what is taken in its place, or none. The position counts UTF-16
    /// units.
    std::function<std::optional<char32_t>(std::string_view text, int position, char32_t character)> Validate;

    /// Lets long texts go on in further lines. It cannot be undone.
    void AllowManyLines();
    /// Whether the enter key begins a new one of them; otherwise it submits the text.
    bool EnterBreaksLine = false;

    const std::string& GetText() const { return m_text; }
    void SetText(std::string_view text);
    void SetTextWithoutNotify(std::string_view text);
    void MoveCaretToEnd() { MoveCaretTo(m_text.size()); }

    /// Takes the focus, so that what is typed comes here.
    void Activate();
    void Deactivate();
    /// Also takes the focus. What is typed next takes the place of the whole text.
    void SelectAll();
    bool IsSelected() const { return m_isSelected; }
    bool HasFocus() const { return m_hasFocus; }
    /// Null for none.
    static InputField* Focused();

    Event<std::string_view> TextChanged;
    Event<std::string_view> Submitted;  // by the enter key
    Event<std::string_view> EditEnded;  // by any loss of the focus

    void SetLabel(TextLabel& label) { m_label = &label; }
    /// Shown while there is no text.
    void SetPlaceholder(TextLabel& placeholder) { m_placeholder = &placeholder; }
    TextLabel* Placeholder() const { return m_placeholder.Get(); }

    void OnPointerClick(const PointerEvent& event) override;
    void OnFocusChanged(bool hasFocus) override;
    void OnTyped(std::string_view text) override;
    void OnKey(Key key) override;
    void MakePlain();

 protected:
    void OnDisabled() override { Deactivate(); }
    void OnLateUpdate() override { UpdateLook(); }
    void OnCopied(const CopyMap& copies) override;

 private:
    void Change(std::string text, std::size_t caret);
    void MoveCaretTo(std::size_t place) {
        m_caret = place;
        m_isSelected = false;
    }
    std::size_t Before(std::size_t place) const;
    std::size_t Behind(std::size_t place) const;

    // Points of the label.
    Vector2 CaretPoint() const;
    std::size_t PlaceAt(Vector2 point) const;
    void MoveCaretByLines(int lines);

    void UpdateLook();
    void UpdateLines();
    void UpdateSelection() const;
    void KeepCaretInSight();

    std::string m_text;
    std::size_t m_caret = 0;  // in bytes
    bool m_hasFocus = false;
    bool m_isSelected = false;  // the whole text
    Live<TextLabel> m_label, m_placeholder;
    Live<SceneObject> m_caretMark, m_selectionMark;
    Live<ScrollView> m_lines;  // of a field with many
    std::size_t m_caretInSight = 0;
    float m_shift = 0;  // by which a single line has moved to the left
};

}  // namespace zarn
