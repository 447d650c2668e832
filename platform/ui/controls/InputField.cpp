#include "platform/ui/controls/InputField.h"

#include <algorithm>
#include <cmath>

#include "platform/tasks/FrameTime.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Look.h"
#include "platform/ui/graphics/Image.h"
#include "platform/values/Utf16.h"

namespace zarn {

void InputField::SetTextWithoutNotify(std::string_view text) {
    m_text = CharacterLimit > 0 ? Utf16Substring(text, 0, CharacterLimit) : std::string(text);
    m_caret = std::min(m_caret, m_text.size());
    while (m_caret > 0 && m_caret < m_text.size() && (m_text[m_caret] & 0xC0) == 0x80) --m_caret;
    UpdateLook();
}

void InputField::SetText(std::string_view text) {
    const std::string before = m_text;
    SetTextWithoutNotify(text);
    if (m_text != before) TextChanged.RaiseGuarded("A handler of an input field failed", m_text);
}

void InputField::Change(std::string text, std::size_t caret) {
    m_caret = caret;
    SetText(text);
}

void InputField::Activate() {
    if (CanBeUsed() && IsActiveAndEnabled()) EventSystem::Current().SetFocus(&Object());
}

void InputField::Deactivate() {
    if (m_hasFocus && EventSystem::Current().Focused() == &Object()) EventSystem::Current().SetFocus(nullptr);
    // A field that is switched off already hears nothing of the focus any more.
    if (m_hasFocus) OnFocusChanged(false);
}

void InputField::OnFocusChanged(bool hasFocus) {
    if (std::exchange(m_hasFocus, hasFocus) == hasFocus) return;
    if (!hasFocus) EditEnded.RaiseGuarded("A handler of an input field failed", m_text);
    UpdateLook();
}

void InputField::OnPointerClick(const PointerEvent& event) {
    if (!CanBeUsed()) return;
    Activate();
    MoveCaretToEnd();
    if (!m_label) return;
    const float x =
        Canvas::ScreenToLocal(RectOf(*m_label), event.Position).x - RectOf(*m_label).LocalRect().X;
    std::size_t place = 0;
    for (const TextCharacter& character : m_label->Layout().Characters()) {
        if (x < character.X + character.Advance / 2) {
            m_caret = place;
            return;
        }
        place = Behind(place);
    }
}

std::size_t InputField::Before(std::size_t place) const {
    while (place > 0 && (m_text[--place] & 0xC0) == 0x80) {
    }
    return place;
}

std::size_t InputField::Behind(std::size_t place) const {
    if (place < m_text.size()) ++place;
    while (place < m_text.size() && (m_text[place] & 0xC0) == 0x80) ++place;
    return place;
}

void InputField::OnTyped(std::string_view typed) {
    if (!CanBeUsed()) return;
    std::string text = m_text;
    std::size_t caret = m_caret;
    while (!typed.empty()) {
        char32_t character = TakeCodePoint(typed);
        if (character < ' ') continue;
        if (Validate) {
            const int position = Utf16Length(std::string_view(text).substr(0, caret));
            const std::optional<char32_t> allowed = Validate(text, position, character);
            if (!allowed) continue;
            character = *allowed;
        }
        std::string bytes;
        AppendCodePoint(bytes, character);
        if (CharacterLimit > 0 && Utf16Length(text) + Utf16Length(bytes) > CharacterLimit) break;
        text.insert(caret, bytes);
        caret += bytes.size();
    }
    Change(std::move(text), caret);
}

void InputField::OnKey(Key key) {
    if (!CanBeUsed()) return;
    const auto erase = [this](std::size_t from, std::size_t to) {
        std::string text = m_text;
        text.erase(from, to - from);
        Change(std::move(text), from);
    };
    switch (key) {
        case Key::Backspace:
            return erase(Before(m_caret), m_caret);
        case Key::Delete:
            return erase(m_caret, Behind(m_caret));
        case Key::Left:
            m_caret = Before(m_caret);
            return;
        case Key::Right:
            m_caret = Behind(m_caret);
            return;
        case Key::Home:
            m_caret = 0;
            return;
        case Key::End:
            MoveCaretToEnd();
            return;
        case Key::Escape:
            return Deactivate();
        case Key::Enter: {
            const std::string text = m_text;
            Submitted.RaiseGuarded("A handler of an input field failed", text);
            return Deactivate();
        }
        default:
            return;
    }
}

void InputField::UpdateLook() {
    if (m_placeholder) m_placeholder->SetEnabled(m_text.empty());
    if (!m_label) return;
    m_label->SetText(m_text);
    if (!m_caretMark) return;
    const double seconds = UnscaledTime().count();
    const bool isShown = m_hasFocus && std::fmod(seconds, 1.0) < 0.5;
    if (m_caretMark->IsActiveSelf() != isShown) m_caretMark->SetActive(isShown);
    if (!isShown) return;
    const float x = m_label->PreferredSize(std::string_view(m_text).substr(0, m_caret)).x;
    RectTransform& caret = RectOf(*m_caretMark);
    caret.SetAnchoredPosition({x, 0});
    caret.SetSize({caret.Size().x, m_label->FontSize * 1.2f});
}

void InputField::OnCopied(const CopyMap& copies) {
    copies.Redirect(m_label);
    copies.Redirect(m_placeholder);
    copies.Redirect(m_caretMark);
    m_hasFocus = false;
}

void InputField::MakePlain() {
    RectOf(*this).SetSize({look::kWidth, look::kRowHeight});
    Image& background = Object().AddComponent<Image>();
    background.Color = look::kField;
    background.CornerRadius = look::kRadius;
    Object().AddComponent<RectMask>();

    TextLabel& placeholder = look::AddText(GetTransform(), "Placeholder", Object().Name, 16);
    placeholder.Color = look::kFaintText;
    TextLabel& label = look::AddText(GetTransform(), "Text", "", 16);
    label.HasTags = false;
    placeholder.Wraps = label.Wraps = false;
    SetPlaceholder(placeholder);
    SetLabel(label);

    SceneObject& caret = SceneObject::Create("Caret", &label.GetTransform());
    RectOf(caret).SetAnchors({0, 0.5f});
    RectOf(caret).SetSizeDelta({2, 0});  // as high as the text
    caret.AddComponent<Image>().Color = look::kText;
    caret.SetActive(false);
    SetCaret(caret);
}

}  // namespace zarn
