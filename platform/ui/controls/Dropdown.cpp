#include "platform/ui/controls/Dropdown.h"

#include <algorithm>
#include <functional>

#include "platform/ui/Look.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {
namespace {

constexpr int kAboveAll = 30000;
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

/// Gives the list that size, behind which its rows are scrolled.
RectTransform& MakeScroll(RectTransform& list, Vector2 size, float heightOfRows) {
    list.SetSizeDelta(size);
    list.Object().AddComponent<RectMask>();
    SceneObject& rows = SceneObject::Create("Rows", &list);
    RectOf(rows).SetAnchors({0, 1}, {1, 1});
    RectOf(rows).SetPivot({0, 1});
    RectOf(rows).SetOffsets({0, -heightOfRows}, {0, 0});
    list.Object().AddComponent<ScrollView>().SetContent(rows);
    return RectOf(rows);
}

}  // namespace

void Dropdown::SetOptions(std::vector<std::string> options) {
    Hide();
    m_options = std::move(options);
    SetValueWithoutNotify(m_value);
}

void Dropdown::SetValueWithoutNotify(int value) {
    m_value = std::clamp(value, 0, std::max(static_cast<int>(m_options.size()) - 1, 0));
    if (m_caption) m_caption->SetText(m_options.empty() ? "" : m_options[m_value]);
}

void Dropdown::SetValue(int value) {
    const int before = m_value;
    SetValueWithoutNotify(value);
    if (m_value != before) ValueChanged.RaiseGuarded("A handler of a dropdown failed", m_value);
}

void Dropdown::OnPointerClick(const PointerEvent&) {
    if (IsOpen()) return Hide();
    if (CanBeUsed()) Show();
}

void Dropdown::Show() {
    Canvas* canvas = Canvas::RootOf(GetTransform());
    if (IsOpen() || m_options.empty() || !canvas) return;
    // A sheet over the whole canvas closes the list; the options stand on it.
    SceneObject& sheet = SceneObject::Create("Options", &canvas->GetTransform());
    m_list = &sheet;
    RectOf(sheet).Fill();
    Canvas& layer = sheet.AddComponent<Canvas>();
    layer.OverridesSorting = true;
    layer.SortOrder = kAboveAll;
    sheet.AddComponent<Image>().Color = {0, 0, 0, 0};
    sheet.AddComponent<PressTarget>().Action = [this] { Hide(); };

    const Vector2 size = RectOf(*this).Size();
    const float height = size.y * static_cast<float>(m_options.size());
    Image& list = look::AddBox(GetTransform(), "List", ListSprite ? Color{} : look::kField);
    list.Sprite = ListSprite;
    RectTransform& place = RectOf(list);
    place.SetAnchors({0, 0});
    place.SetPivot({0, 1});
    place.SetSizeDelta({size.x, height});
    place.SetAnchoredPosition({0, -4});
    place.SetParent(&sheet.GetTransform());
    // It opens upwards where there is no room below, and scrolls where there is none at all.
    const Rect screen = RectOf(sheet).LocalRect();
    const float below = place.LocalPosition().y - screen.Y;
    const float above = screen.Height - below - size.y - 8;
    const float shown = std::min(height, std::max(below, above));
    if (shown > below) place.SetLocalPosition(place.LocalPosition() + Vector3{0, shown + size.y + 8, 0});
    RectTransform& rows = shown < height ? MakeScroll(place, {size.x, shown}, height) : place;

    for (int i = 0; i < static_cast<int>(m_options.size()); ++i) {
        const Color color = i == m_value ? ChosenColor : Color{0, 0, 0, 0};
        RectTransform& row = RectOf(look::AddBox(rows, "Option", color));
        row.SetAnchors({0, 1}, {1, 1});
        const float top = -size.y * static_cast<float>(i);
        row.SetOffsets({0, top - size.y}, {0, top});
        TextLabel& label = look::AddText(row, "Text", m_options[i], kTextMargin);
        if (m_caption) {
            label.Face = m_caption->Face;
            label.FontSize = m_caption->FontSize;
            label.Color = m_caption->Color;
        }
        row.Object().AddComponent<PressTarget>().Action = [this, i] {
            Hide();
            SetValue(i);
        };
    }
}

void Dropdown::Hide() {
    if (!m_list) return;
    m_list->SetActive(false);
    m_list->Destroy();
    m_list.Reset();
}

void Dropdown::OnCopied(const CopyMap& copies) {
    copies.Redirect(m_caption);
    m_list.Reset();
}

void Dropdown::MakePlain() {
    RectOf(*this).SetSize({look::kWidth, look::kRowHeight});
    Image& background = Object().AddComponent<Image>();
    background.Color = look::kField;
    background.CornerRadius = look::kRadius;
    SetCaption(look::AddText(GetTransform(), "Text", Object().Name, kTextMargin));
    TextLabel& arrow = look::AddText(GetTransform(), "Arrow", "▾", kTextMargin);
    arrow.Align = TextAlign::Right;
    arrow.Color = look::kFaintText;
}

}  // namespace zarn
