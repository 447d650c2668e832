#include "client/app/DemoList.h"

#include <iterator>

#include "platform/ui/Look.h"

namespace zarn {
namespace {

constexpr float kRowSize = 76, kEmblemSize = 52;
constexpr std::array kNames{"Archers", "Engineers", "Healers", "Riders", "Scouts", "Wardens"};
constexpr std::array kColors{Color{0.30f, 0.62f, 0.46f}, Color{0.83f, 0.55f, 0.24f},
                             Color{0.35f, 0.50f, 0.80f}, Color{0.72f, 0.33f, 0.36f},
                             Color{0.55f, 0.45f, 0.75f}, Color{0.25f, 0.62f, 0.68f}};

std::shared_ptr<const Sprite> MakeEmblem(int kind) {
    constexpr float kSize = 104;  // twice as fine as it is shown
    auto picture = std::make_shared<Picture>(static_cast<int>(kSize), static_cast<int>(kSize));
    Painter painter(*picture);
    painter.FillRoundedRect({0, 0, kSize, kSize}, 20, kColors[kind]);
    const Color white{1, 1, 1, 0.92f};
    std::vector<Vector2> outline;
    const int corners = kind + 3;
    for (int i = 0; i < corners; ++i) {
        const float angle =
            kDegreesToRadians * (90 + 360.0f / static_cast<float>(corners) * static_cast<float>(i));
        outline.push_back(Vector2{kSize / 2} + Vector2{std::cos(angle), std::sin(angle)} * 32.0f);
    }
    painter.FillPolygon(outline, white);
    painter.FillCircle({kSize / 2, kSize / 2}, 11, kColors[kind]);
    return std::make_shared<Sprite>(picture, kNames[kind]);
}

TextLabel& AddLine(Transform& row, const char* name, float top, float size, const Color& color) {
    SceneObject& object = SceneObject::Create(name, &row);
    RectTransform& rect = RectOf(object);
    rect.SetAnchors({0, 1}, {1, 1});
    rect.SetOffsets({82, -top - size * 1.3f}, {-16, -top});
    TextLabel& label = object.AddComponent<TextLabel>();
    label.FontSize = size;
    label.Color = color;
    label.Wraps = false;
    return label;
}

SceneObject& MakeRow(Transform& parent) {
    SceneObject& row = SceneObject::Create("Row", &parent);
    row.SetActive(false);
    RectOf(row).SetSizeDelta({100, kRowSize});
    Image& background = row.AddComponent<Image>();
    background.CornerRadius = 10;

    SceneObject& emblem = SceneObject::Create("Emblem", &row.GetTransform());
    emblem.AddComponent<Image>();
    RectTransform& place = RectOf(emblem);
    place.SetAnchors({0, 0.5f});
    place.SetPivot({0, 0.5f});
    place.SetAnchoredPosition({14, 0});
    place.SetSizeDelta({kEmblemSize, kEmblemSize});

    AddLine(row.GetTransform(), "Name", 12, 20, look::kText).IsBold = true;
    AddLine(row.GetTransform(), "Detail", 41, 16, look::kFaintText);
    return row;
}

class RowHolder final : public ViewsHolder {
 public:
    Image* Background = nullptr;
    Image* Emblem = nullptr;
    TextLabel* Name = nullptr;
    TextLabel* Detail = nullptr;
    std::string Written;  // keeps its memory from one row to the next

 protected:
    void CollectViews() override {
        const auto part = [this](int index) -> SceneObject& {
            return Root().GetTransform().Child(index).Object();
        };
        Background = Root().GetComponent<Image>();
        Emblem = part(0).GetComponent<Image>();
        Name = part(1).GetComponent<TextLabel>();
        Detail = part(2).GetComponent<TextLabel>();
    }
};

}  // namespace

DemoList& DemoList::Build(SceneObject& object, int count) {
    ScrollView& scroll = object.AddComponent<ScrollView>();
    const Vector2 size = RectOf(object).Size();
    scroll.MakePlain();
    RectOf(object).SetSize(size);

    DemoList& list = object.AddComponent<DemoList>();
    list.SetItemTemplate(MakeRow(object.GetTransform()));
    list.Spacing = 6;
    list.Padding = {10, 10, 10, 10};
    for (int kind = 0; kind < static_cast<int>(kNames.size()); ++kind)
        list.m_emblems.push_back(MakeEmblem(kind));

    std::vector<DemoItem> items;
    for (int i = 0; i < count; ++i)
        items.push_back({i + 1, i * 7 % static_cast<int>(kNames.size()), 1 + i * 13 % 40});
    list.m_items.ResetItems(std::move(items));
    return list;
}

void DemoList::Sort(Order order) {
    std::vector<DemoItem> items = m_items.Items();
    std::ranges::sort(items, {}, [order](const DemoItem& item) {
        const int first = order == Order::Level ? item.Level : order == Order::Name ? item.Emblem : 0;
        return std::pair(first, item.Number);
    });
    m_items.ResetItems(std::move(items));
}

std::shared_ptr<ViewsHolder> DemoList::CreateViewsHolder(int index) {
    ++m_holdersMade;
    auto holder = std::make_shared<RowHolder>();
    holder->Init(ItemTemplate(), Scroll().Content(), index);
    return holder;
}

void DemoList::UpdateViewsHolder(ViewsHolder& holder) {
    auto& row = static_cast<RowHolder&>(holder);
    const DemoItem& item = m_items[holder.ItemIndex];
    row.Background->Color = item.Number % 2 ? Color{0.20f, 0.24f, 0.31f} : Color{0.18f, 0.21f, 0.28f};
    row.Emblem->Sprite = m_emblems[item.Emblem];

    const auto write = [&row]<class... Arguments>(TextLabel& label, fmt::format_string<Arguments...> format,
                                                  Arguments&&... arguments) {
        row.Written.clear();
        fmt::format_to(std::back_inserter(row.Written), format, std::forward<Arguments>(arguments)...);
        label.SetText(row.Written);
    };
    write(*row.Name, "{} {}", kNames[item.Emblem], item.Number);
    write(*row.Detail, "Level <color=#f2c14e><b>{}</b></color>  ·  ready in {} min", item.Level,
          2 + item.Level / 4);
}

}  // namespace zarn
