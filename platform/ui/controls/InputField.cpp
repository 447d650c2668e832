/*
 * A text field that edits UTF-8 text at a caret. Typed text and keys come in through OnTyped and
 * OnKey, which work out a new text and caret and hand both to Change; from there SetText limits
 * the text, updates the look and tells the handlers. The caret is a byte offset that stays at the
 * start of a character, while limits and Validate count UTF-16 units and the layout counts
 * characters, so the helpers convert between the three. The event system owns the focus, and
 * m_hasFocus follows it through OnFocusChanged.
 */
#include "platform/ui/controls/InputField.h"

#include <algorithm>
#include <cmath>

#include "platform/tasks/FrameTime.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Look.h"
#include "platform/ui/graphics/Image.h"
#include "platform/values/Utf16.h"

namespace zarn {
namespace {

constexpr float kMargin = 16;

int CountCharacters(std::string_view text) {
    // Bytes of the form 10xxxxxx continue a character and are left out: "äb" has three bytes and
    // counts as 2.
    return static_cast<int>(std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; }));
}

}  // namespace

void InputField::SetTextWithoutNotify(std::string_view text) {
    m_text = CharacterLimit > 0 ? Utf16Substring(text, 0, CharacterLimit) : std::string(text);
    // The old caret may lie behind the new text or inside one of its characters. At 2, behind the
    // 'ä' of "äb", it would split the 'ä' of "bä" and goes back to 1.
    m_caret = std::min(m_caret, m_text.size());
    while (m_caret > 0 && m_caret < m_text.size() && (m_text[m_caret] & 0xC0) == 0x80) --m_caret;
    m_isSelected = false;
    UpdateLook();
}

void InputField::SetText(std::string_view text) {
    const std::string before = m_text;
    SetTextWithoutNotify(text);
    if (m_text != before) TextChanged.RaiseGuarded("A handler of an input field failed", m_text);
}

void InputField::Change(std::string text, std::size_t caret) {
    // Set before the text, because SetText checks the caret against the new text and draws it
    // there.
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

InputField* InputField::Focused() {
    SceneObject* const focused = EventSystem::Current().Focused();
    return focused ? focused->GetComponent<InputField>() : nullptr;
}

void InputField::SelectAll() {
    Activate();
    MoveCaretToEnd();
    // Comes last, since a change of focus clears the selection. An empty text is never marked as
    // selected here.
    m_isSelected = m_hasFocus && !m_text.empty();
}

void InputField::OnFocusChanged(bool hasFocus) {
    // News that changes nothing is dropped. As m_hasFocus is set before EditEnded is raised, a
    // handler that calls Deactivate does not start a second round.
    if (std::exchange(m_hasFocus, hasFocus) == hasFocus) return;
    m_isSelected = false;
    if (!hasFocus) EditEnded.RaiseGuarded("A handler of an input field failed", m_text);
    UpdateLook();
}

void InputField::OnPointerClick(const PointerEvent& event) {
    if (!CanBeUsed()) return;
    Activate();
    // The end is where the caret stays if there is no label to measure the click against.
    MoveCaretToEnd();
    if (m_label) MoveCaretTo(PlaceAt(Canvas::ScreenToLocal(RectOf(*m_label), event.Position)));
}

std::size_t InputField::Before(std::size_t place) const {
    // Goes back at least one byte and on over continuing bytes: in "äb" from 2 over 1 to 0. At 0
    // it stays.
    while (place > 0 && (m_text[--place] & 0xC0) == 0x80) {
    }
    return place;
}

std::size_t InputField::Behind(std::size_t place) const {
    // The counterpart of Before: in "äb" from 0 over 1 to 2. At the end of the text it stays.
    if (place < m_text.size()) ++place;
    while (place < m_text.size() && (m_text[place] & 0xC0) == 0x80) ++place;
    return place;
}

Vector2 InputField::CaretPoint() const {
    const TextLayout& layout = m_label->Layout();
    const Rect box = RectOf(*m_label).LocalRect();
    // The layout numbers characters, not bytes, so the caret is converted. It belongs to the last
    // line that starts at or before it, which puts it at the start of the new line where a text
    // wraps.
    const int index = CountCharacters(std::string_view(m_text).substr(0, m_caret));
    int line = static_cast<int>(layout.Lines().size()) - 1;
    while (line > 0 && layout.Lines()[line].First > index) --line;
    const Vector2 start = layout.LineStart(line, box, m_label->Align, m_label->AlignVertical);
    float x = 0;
    if (index > layout.Lines()[line].First) {
        const TextCharacter& before = layout.Characters().at(index - 1);
        x = before.X + before.Advance;
    }
    const Font& font = *m_label->Face.Regular;
    // The line start lies on the baseline, so this is the middle of the letters: with an ascent of
    // 20 and a descent of 4 it is 8 above.
    const float middle = (font.Ascent(m_label->FontSize) - font.Descent(m_label->FontSize)) / 2;
    // With many lines, a blank at the end of a line may reach beyond the box; the caret then stops
    // at the edge.
    return start + Vector2(m_lines ? std::min(x, box.Width) : x, middle);
}

std::size_t InputField::PlaceAt(Vector2 point) const {
    const TextLayout& layout = m_label->Layout();
    const auto startOf = [&](int line) {
        return layout.LineStart(line, RectOf(*m_label).LocalRect(), m_label->Align, m_label->AlignVertical);
    };
    const int lastLine = static_cast<int>(layout.Lines().size()) - 1;
    int line = 0;
    // Goes down while the point is below the lower edge of the line. A point above the first line
    // or below the last one thus counts for that line.
    while (line < lastLine && point.y < startOf(line).y - m_label->Face.Regular->Descent(m_label->FontSize))
        ++line;
    // The blank or the break at the end of a line stays behind the caret.
    const int last = layout.Lines()[line].Last + (line == lastLine ? 1 : 0);
    int index = layout.Lines()[line].First;
    for (; index < last; ++index) {
        const TextCharacter& character = layout.Characters()[index];
        // The middle of a character decides: one that starts at 10 and is 8 wide has the caret
        // before it up to 14 and behind it from there on.
        if (point.x < startOf(line).x + character.X + character.Advance / 2) break;
    }
    // Turns the number of characters into bytes: index 1 in "äb" is place 2.
    std::size_t place = 0;
    for (int i = 0; i < index; ++i) place = Behind(place);
    return place;
}

void InputField::MoveCaretByLines(int lines) {
    if (!m_label) return;
    const float height = m_label->Face.Regular->LineHeight(m_label->FontSize);
    // y grows upwards, so a line further down is subtracted. CaretPoint gives the middle of the
    // letters, from which a full line height lands well within the next line.
    MoveCaretTo(PlaceAt(CaretPoint() - Vector2(0, static_cast<float>(lines) * height)));
}

void InputField::OnTyped(std::string_view typed) {
    if (!CanBeUsed()) return;
    // Works on copies and replaces a selection by starting from an empty text, so handlers hear of
    // one change for the whole input and nothing is lost if all of it is refused.
    std::string text = m_isSelected ? "" : m_text;
    std::size_t caret = m_isSelected ? 0 : m_caret;
    while (!typed.empty()) {
        char32_t character = TakeCodePoint(typed);
        // Control characters are dropped, apart from the line break where Enter may make one.
        if (character < ' ' && !(character == '\n' && EnterBreaksLine)) continue;
        if (Validate) {
            const int position = Utf16Length(std::string_view(text).substr(0, caret));
            const std::optional<char32_t> allowed = Validate(text, position, character);
            if (!allowed) continue;
            character = *allowed;
        }
        std::string bytes;
        AppendCodePoint(bytes, character);
        // Measured after Validate, whose answer may be longer than what was typed. The first
        // character without room ends the input, so no later, shorter one slips in.
        if (CharacterLimit > 0 && Utf16Length(text) + Utf16Length(bytes) > CharacterLimit) break;
        text.insert(caret, bytes);
        caret += bytes.size();
    }
    if (m_isSelected && text.empty()) return;  // nothing of it is allowed here
    Change(std::move(text), caret);
}

void InputField::OnKey(Key key) {
    if (!CanBeUsed()) return;
    const auto erase = [this](std::size_t from, std::size_t to) {
        // A selection covers the whole text, so the given range does not matter then.
        if (m_isSelected) return Change("", 0);
        std::string text = m_text;
        text.erase(from, to - from);
        Change(std::move(text), from);
    };
    switch (key) {
        case Key::Backspace:
            // At the start of the text the range is empty; the text stays the same and SetText
            // raises nothing.
            return erase(Before(m_caret), m_caret);
        case Key::Delete:
            return erase(m_caret, Behind(m_caret));
        case Key::Left:
            return MoveCaretTo(m_isSelected ? 0 : Before(m_caret));
        case Key::Right:
            // Needs no case for a selection, because SelectAll has left the caret at the end.
            return MoveCaretTo(Behind(m_caret));
        case Key::Up:
            return MoveCaretByLines(-1);
        case Key::Down:
            return MoveCaretByLines(1);
        case Key::Home:
            return MoveCaretTo(0);
        case Key::End:
            return MoveCaretToEnd();
        case Key::Escape:
            return Deactivate();
        case Key::Enter: {
            if (EnterBreaksLine) return OnTyped("\n");
            // A copy, because a handler may set the text of this field, for instance to clear it.
            // The focus is given up afterwards, so EditEnded follows Submitted.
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
    // The label comes first, since the steps below measure its layout; the height of the lines has
    // to be known before scrolling, and scrolling comes before the marks are placed.
    m_label->SetText(m_text);
    if (m_lines) UpdateLines();
    KeepCaretInSight();
    UpdateSelection();
    if (!m_caretMark) return;
    const double seconds = UnscaledTime().count();
    // Shown in the first half of each second: at 12.3 but not at 12.7.
    const bool isShown = m_hasFocus && std::fmod(seconds, 1.0) < 0.5;
    if (m_caretMark->IsActiveSelf() != isShown) m_caretMark->SetActive(isShown);
    if (!isShown) return;
    const Rect box = RectOf(*m_label).LocalRect();
    RectTransform& caret = RectOf(*m_caretMark);
    // The mark is anchored at the left edge and half the height of the label, so the point is
    // given from there.
    caret.SetAnchoredPosition(CaretPoint() - Vector2(box.X, box.Center().y));
    caret.SetSize({caret.Size().x, m_label->FontSize * 1.2f});
}

void InputField::UpdateLines() {
    RectTransform& content = m_lines->Content();
    // A text 100 high needs 132 with its margins above and below. The content is at least as high
    // as the viewport.
    const float height = m_label->Layout().Size().y + 2 * kMargin;
    content.SetSize({content.Size().x, std::max(height, m_lines->Viewport().Size().y)});
}

/// Over all lines, as wide as the longest.
void InputField::UpdateSelection() const {
    if (!m_selectionMark) return;
    if (m_selectionMark->IsActiveSelf() != m_isSelected) m_selectionMark->SetActive(m_isSelected);
    if (!m_isSelected) return;
    const TextLayout& text = m_label->Layout();
    const Rect box = RectOf(*m_label).LocalRect();
    const Vector2 start = text.LineStart(0, box, m_label->Align, m_label->AlignVertical);
    const float top = start.y + m_label->Face.Regular->Ascent(m_label->FontSize);
    RectTransform& mark = RectOf(*m_selectionMark);
    // The middle of the text block, half its width from the start of the first line and half its
    // height below the top.
    mark.SetAnchoredPosition(Vector2(start.x + text.Size().x / 2, top - text.Size().y / 2) -
                             Vector2(box.X, box.Center().y));
    mark.SetSize(text.Size());
}

void InputField::KeepCaretInSight() {
    const Rect box = RectOf(*m_label).LocalRect();
    const Vector2 caret = CaretPoint();
    if (m_lines) {
        if (std::exchange(m_caretInSight, m_caret) == m_caret) return;  // the user may look elsewhere
        const float height = m_label->Face.Regular->LineHeight(m_label->FontSize);
        // The distances from the top to where the caret's line begins and ends, the latter with
        // both margins. In the third line at a height of 30 they are 60 and 122; a viewport of 100
        // must then be scrolled by at least 22 and at most 60, and stays put within that range.
        const float above = box.Y + box.Height - caret.y - height / 2, below = above + height + 2 * kMargin;
        const float scrolled = std::max(m_lines->Scrolled().y, below - m_lines->Viewport().Size().y);
        m_lines->SetScrolled({0, std::min(scrolled, above)});
        return;
    }
    // Without the focus the label goes back to its own place.
    float shift = 0;
    if (m_hasFocus) {
        const TextLayout& text = m_label->Layout();
        const float x = caret.x - box.X;
        const float start = text.LineStart(0, box, m_label->Align, m_label->AlignVertical).x - box.X;
        // The caret may stand behind blanks that the measured text leaves out, so it counts for
        // the end too.
        const float end = std::max(start + text.Size().x, x);
        // First keeps the text from leaving a gap, then the caret in the box. For a text of 500 in
        // a box of 300 the shift lies between 0 and 200; a caret at 450 asks for at least 150, so
        // a shift of 0 becomes 150 and one of 180 stays.
        shift = std::clamp(m_shift, std::min(start, 0.0f), std::max(end - box.Width, 0.0f));
        shift = std::clamp(shift, x - box.Width, x);
    }
    if (shift == m_shift) return;
    RectTransform& label = RectOf(*m_label);
    // Moves by the difference alone, which keeps the position that the label had from elsewhere:
    // from 0 to 150 it goes 150 to the left.
    label.SetAnchoredPosition(label.AnchoredPosition() + Vector2(std::exchange(m_shift, shift) - shift, 0));
}

void InputField::OnCopied(const CopyMap& copies) {
    copies.Redirect(m_label);
    copies.Redirect(m_placeholder);
    copies.Redirect(m_caretMark);
    copies.Redirect(m_selectionMark);
    copies.Redirect(m_lines);
    // The event system still has its focus on the original, so the copy starts without focus and
    // selection.
    m_hasFocus = m_isSelected = false;
}

void InputField::MakePlain() {
    RectOf(*this).SetSize({look::kWidth, look::kRowHeight});
    Image& background = Object().AddComponent<Image>();
    background.Color = look::kField;
    background.CornerRadius = look::kRadius;
    // Cuts off what KeepCaretInSight has shifted out of the field.
    Object().AddComponent<RectMask>();

    TextLabel& placeholder = look::AddText(GetTransform(), "Placeholder", Object().Name, kMargin);
    placeholder.Color = look::kFaintText;
    TextLabel& label = look::AddText(GetTransform(), "Text", "", kMargin);
    // Typed tags are to be shown as they are, and the characters of the layout must match those of
    // m_text one by one.
    label.HasTags = false;
    placeholder.Wraps = label.Wraps = false;
    SetPlaceholder(placeholder);
    SetLabel(label);

    const auto addMark = [&label](const char* name, const Color& color) -> SceneObject& {
        // As children of the label, the marks move along when it is shifted or scrolled.
        SceneObject& mark = SceneObject::Create(name, &label.GetTransform());
        RectOf(mark).SetAnchors({0, 0.5f});
        mark.AddComponent<Image>().Color = color;
        mark.SetActive(false);
        return mark;
    };
    m_selectionMark = &addMark("Selection", look::kText.WithAlpha(0.3f));
    m_caretMark = &addMark("Caret", look::kText);
    RectOf(*m_caretMark).SetSizeDelta({2, 0});  // as high as the text
}

void InputField::AllowManyLines() {
    // Does its work once, and needs the label to be set before.
    if (m_lines || !m_label) return;
    SceneObject& content = SceneObject::Create("Lines", &GetTransform());
    // Hangs from the upper edge with the width of the field; UpdateLines gives it its height.
    RectOf(content).SetAnchors({0, 1}, {1, 1});
    RectOf(content).SetPivot({0, 1});
    RectOf(content).SetOffsets({0, 0}, {0, 0});
    for (const Live<TextLabel>& text : {m_placeholder, m_label}) {
        if (!text) continue;
        // The old place is of no use in the content, as Fill sets a new one with margins on all
        // sides.
        text->GetTransform().SetParent(&content.GetTransform(), /*worldPositionStays=*/false);
        RectOf(*text).Fill(kMargin);
        text->Wraps = true;
        text->AlignVertical = TextAlignVertical::Top;
    }
    // From here on m_lines is set, which makes UpdateLook and KeepCaretInSight scroll the content
    // instead of shifting the label.
    m_lines = &Object().AddComponent<ScrollView>();
    m_lines->SetContent(content);
}

}  // namespace zarn
