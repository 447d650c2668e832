/*
 * A dropdown whose open list lives on a sheet over the whole canvas. Show makes the sheet, places
 * the list on it and adds a row for each option; a press on a row or beside the list goes through
 * Hide, which takes the whole sheet away. The live reference to the sheet is also the mark that
 * the list is open. The value is an index into the options and is held within their range.
 */
#include "platform/ui/controls/Dropdown.h"

#include <algorithm>
#include <functional>

#include "platform/ui/Look.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {
namespace {

constexpr float kTextMargin = 16;

/// Calls a function when its element is pressed.
class PressTarget final : public Component, public PointerClickHandler {
 public:
    std::function<void()> Action;
    void OnPointerClick(const PointerEvent&) override {
        const auto action = Action;  // it may take this object away
        action();
    }
};

/// Lies over the whole canvas, with the open list on it, and is pressed by who presses beside that.
SceneObject& MakeSheet(Canvas& canvas) {
    constexpr int kAboveAll = 30000;
    SceneObject& sheet = SceneObject::Create("Options", &canvas.GetTransform());
    RectOf(sheet).Fill();
    Canvas& layer = sheet.AddComponent<Canvas>();
    layer.OverridesSorting = true;
    layer.SortOrder = kAboveAll;
    // Invisible, but it fills the sheet, so a press beside the list has something to hit.
    sheet.AddComponent<Image>().Color = {0, 0, 0, 0};
    return sheet;
}

/// Gives the list that size, behind which its rows are scrolled.
RectTransform& MakeScroll(RectTransform& list, Vector2 size, float heightOfRows) {
    list.SetSizeDelta(size);
    list.Object().AddComponent<RectMask>();
    SceneObject& rows = SceneObject::Create("Rows", &list);
    RectOf(rows).SetAnchors({0, 1}, {1, 1});
    RectOf(rows).SetPivot({0, 1});
    // The rows hang from the upper edge of the list and reach below it by their full height, where
    // the mask cuts them off.
    RectOf(rows).SetOffsets({0, -heightOfRows}, {0, 0});
    list.Object().AddComponent<ScrollView>().SetContent(rows);
    return RectOf(rows);
}

}  // namespace

void Dropdown::SetOptions(std::vector<std::string> options) {
    // The rows of an open list stand for indices of the old options, so the list is closed before
    // these change.
    Hide();
    m_options = std::move(options);
    SetValueWithoutNotify(m_value);
}

void Dropdown::SetValueWithoutNotify(int value) {
    // With three options a value of 5 becomes 2. The inner maximum keeps the upper limit at 0
    // where there are no options, since clamp needs limits in order.
    m_value = std::clamp(value, 0, std::max(static_cast<int>(m_options.size()) - 1, 0));
    if (m_caption) m_caption->SetText(m_options.empty() ? "" : m_options[m_value]);
}

void Dropdown::SetValue(int value) {
    const int before = m_value;
    SetValueWithoutNotify(value);
    // Compared after the limiting: asking for 5 while the last option, 2, is already chosen raises
    // nothing.
    if (m_value != before) ValueChanged.RaiseGuarded("A handler of a dropdown failed", m_value);
}

void Dropdown::OnPointerClick(const PointerEvent&) {
    // An open list can be closed even if the dropdown has been locked in the meantime.
    if (IsOpen()) return Hide();
    if (CanBeUsed()) Show();
}

void Dropdown::Show() {
    Canvas* canvas = Canvas::RootOf(GetTransform());
    if (IsOpen() || m_options.empty() || !canvas) return;
    SceneObject& sheet = MakeSheet(*canvas);
    m_list = &sheet;
    sheet.AddComponent<PressTarget>().Action = [this] { Hide(); };
    RectTransform& rows = AddList(sheet);
    for (int i = 0; i < static_cast<int>(m_options.size()); ++i) AddOption(rows, i);
}

/// It opens upwards where there is no room below, and scrolls where there is none at all.
RectTransform& Dropdown::AddList(SceneObject& sheet) const {
    constexpr float kGap = 4;
    const Vector2 size = RectOf(*this).Size();
    const float height = size.y * static_cast<float>(m_options.size());
    // The list is first made below the dropdown, where its place is easy to give, and then moved
    // to the sheet, in whose units the room is measured.
    Image& list = look::AddBox(GetTransform(), "List", ListSprite ? Color{} : look::kField);
    list.Sprite = ListSprite;
    RectTransform& place = RectOf(list);
    place.SetAnchors({0, 0});
    place.SetPivot({0, 1});
    place.SetSizeDelta({size.x, height});
    place.SetAnchoredPosition({0, -kGap});
    place.SetParent(&sheet.GetTransform());

    const Rect screen = RectOf(sheet).LocalRect();
    const float toOtherSide = size.y + 2 * kGap;
    // With rows of 60, three options and the top of the list 100 above the lower edge of a screen
    // 700 high, 100 are free below and 700 - 100 - 68 = 532 above. The 180 of the list do not fit
    // below, so it moves up by 180 + 68, past the dropdown and both gaps. Twenty options need
    // 1200; they get 532 and scroll.
    const float below = place.LocalPosition().y - screen.Y;
    const float above = screen.Height - below - toOtherSide;
    const float shown = std::min(height, std::max(below, above));
    if (shown > below) place.SetLocalPosition(place.LocalPosition() + Vector3{0, shown + toOtherSide, 0});
    return shown < height ? MakeScroll(place, {size.x, shown}, height) : place;
}

void Dropdown::AddOption(RectTransform& rows, int index) {
    const Color color = index == m_value ? ChosenColor : Color{0, 0, 0, 0};
    RectTransform& row = RectOf(look::AddBox(rows, "Option", color));
    // Rows are counted downwards from the upper edge: at a height of 60, index 2 reaches from -120
    // to -180.
    const float height = RectOf(*this).Size().y, top = -height * static_cast<float>(index);
    row.SetAnchors({0, 1}, {1, 1});
    row.SetOffsets({0, top - height}, {0, top});
    TextLabel& label = look::AddText(row, "Text", m_options[index], kTextMargin);
    if (m_caption) {
        label.Face = m_caption->Face;
        label.FontSize = m_caption->FontSize;
        label.Color = m_caption->Color;
    }
    row.Object().AddComponent<PressTarget>().Action = [this, index] {
        // Closed before the value changes, so a handler of ValueChanged finds the list closed and
        // may open it again.
        Hide();
        SetValue(index);
    };
}

void Dropdown::Hide() {
    if (!m_list) return;
    // Switched off first, so the list is out of sight and reach whenever its destruction takes
    // effect. The reset then lets Show open a new one at once.
    m_list->SetActive(false);
    m_list->Destroy();
    m_list.Reset();
}

void Dropdown::OnCopied(const CopyMap& copies) {
    copies.Redirect(m_caption);
    // An open list belongs to the original; with that reference the copy would count as open and
    // its Hide would close the other's list.
    m_list.Reset();
}

void Dropdown::MakePlain() {
    RectOf(*this).SetSize({look::kWidth, look::kRowHeight});
    Image& background = Object().AddComponent<Image>();
    background.Color = look::kField;
    background.CornerRadius = look::kRadius;
    // The caption shows the name of the object until options are set.
    SetCaption(look::AddText(GetTransform(), "Text", Object().Name, kTextMargin));
    TextLabel& arrow = look::AddText(GetTransform(), "Arrow", "▾", kTextMargin);
    arrow.Align = TextAlign::Right;
    arrow.Color = look::kFaintText;
}

}  // namespace zarn
