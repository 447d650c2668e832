#include "core/screen/RichTextModifier.h"

#include "platform/values/Utf16.h"

namespace zarn {
namespace {

void RemoveEach(std::string& text, std::string_view part) {
    if (part.empty()) return;
    for (std::size_t at = text.find(part); at != text.npos; at = text.find(part, at))
        text.erase(at, part.size());
}

void RemoveLastCharacter(std::string& text) {
    while (!text.empty() && (text.back() & 0xC0) == 0x80) text.pop_back();
    if (!text.empty()) text.pop_back();
}

}  // namespace

void RichTextModifier::OnCreated() {
    m_element = Object().GetComponent<RichTextObservable>();
    m_element->TextChanged.Add(this, &RichTextModifier::Modify);
}

void RichTextModifier::OnDestroyed() {
    if (m_element) m_element->TextChanged.Remove(this, &RichTextModifier::Modify);
}

void RichTextModifier::OnEnabled() {
    if (std::exchange(IsNeedToRefreshOnEnable, false)) Modify();
}

void RichTextModifier::Modify() {
    std::string text = m_element->GetText();
    if (Case) text = WithCase(text, *Case);
    text = AddCharsToStart + text + AddCharsToEnd;
    RemoveEach(text, StringToRemove);
    m_element->SetTextWithoutSignal(IsNeedToCut ? Shortened(text) : text);
}

std::string RichTextModifier::Shortened(std::string text) const {
    const float width = RectOf(*this).Size().x;
    std::string shown = text;
    int surplus = Utf16Length(CuttingString) + 1;
    while (!text.empty() && m_element->PreferredSize(shown).x > width) {
        for (; surplus > 0; --surplus) RemoveLastCharacter(text);
        surplus = 1;
        shown = text + CuttingString;
    }
    return shown;
}

}  // namespace zarn
