/*
 * Fills a list with 1000 made-up items and shows them through rows that are used again while
 * scrolling. OnCreated draws the emblems and stores the items; the list then asks for holders and
 * has UpdateViewsHolder write an item into each. Sort puts the same items back in another order.
 */
#include "client/demo/DemoList.h"

#include <iterator>

#include "platform/scene/TemplateFile.h"
#include "platform/ui/View.h"

namespace zarn {
namespace {

constexpr int kCount = 1000;
// The index is the kind of an item, shared with kColors and the emblems, so both arrays need the
// same length. The names stand in alphabetical order, which Sort relies on.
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
    // Kind 0 is a triangle and kind 5 an octagon. The corners lie 32 from the centre, for the
    // triangle at 90, 210 and 330 degrees.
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

class DemoRow final : public View {
 public:
    TYPE_NAME("DemoRow")
    Part<Image> Emblem{this, "Emblem"};
    Part<TextLabel> Name{this, "Name"}, Level{this, "Level"}, Time{this, "Time"};
};

struct RowHolder final : ViewsHolder {
    void CollectViews() override { Row = Root().GetComponent<DemoRow>(); }

    DemoRow* Row = nullptr;
    std::string Written;  // keeps its memory from one item to the next
};

const TemplateClass<DemoRow> kDemoRow;
const TemplateClass<DemoList> kDemoList;

}  // namespace

void DemoList::OnCreated() {
    SetItemTemplate(*BuiltInResources::Current().LoadTemplate("Demo/Row"));
    Spacing = 6;
    Padding = {10, 10, 10, 10};
    // The emblems have to be there before the items, since updating a row looks them up by index.
    for (int kind = 0; kind < static_cast<int>(kNames.size()); ++kind) m_emblems.push_back(MakeEmblem(kind));
    Initialize();

    std::vector<DemoItem> items;
    for (int i = 0; i < kCount; ++i) {
        // Fixed arithmetic gives the same list on each run. For i = 10 the item has number 11,
        // emblem 70 % 6 = 4 and level 1 + 130 % 40 = 11; levels stay within 1 to 40.
        items.push_back({i + 1, i * 7 % static_cast<int>(kNames.size()), 1 + i * 13 % 40});
    }
    m_items = ItemStore<DemoItem>(*this);
    m_items.ResetItems(std::move(items));
}

void DemoList::Sort(Order order) {
    std::vector<DemoItem> items = m_items.Items();
    // The number breaks ties, so the result is fixed although the sort is not stable. By Number
    // the first part is 0 throughout.
    std::ranges::sort(items, {}, [order](const DemoItem& item) {
        const int first = order == Order::Level ? item.Level : order == Order::Name ? item.Emblem : 0;
        return std::pair(first, item.Number);
    });
    m_items.ResetItems(std::move(items));
    Scroll().SetScrolled(Vector2(0));
}

std::shared_ptr<ViewsHolder> DemoList::CreateViewsHolder(int index) {
    ++m_holdersMade;
    auto holder = std::make_shared<RowHolder>();
    holder->Init(ItemTemplate(), Scroll().Content(), index);
    return holder;
}

// A holder comes back with the contents of its last item, so whatever differs between items has to
// be written here each time.
void DemoList::UpdateViewsHolder(ViewsHolder& holder) {
    std::string& written = static_cast<RowHolder&>(holder).Written;
    DemoRow& row = *static_cast<RowHolder&>(holder).Row;
    const DemoItem& item = m_items[holder.ItemIndex];
    const auto write = [&written]<class... Arguments>(TextLabel& label,
                                                      fmt::format_string<Arguments...> format,
                                                      Arguments&&... arguments) {
        written.clear();
        fmt::format_to(std::back_inserter(written), format, std::forward<Arguments>(arguments)...);
        label.SetText(written);
    };
    // The shade goes by the place in the list, not by the item, so the stripes still alternate
    // after sorting.
    row.Object().GetComponent<Image>()->Color =
        holder.ItemIndex % 2 == 0 ? Color{0.20f, 0.24f, 0.31f} : Color{0.18f, 0.21f, 0.28f};
    row.Emblem->Sprite = m_emblems[item.Emblem];
    write(*row.Name, "{} {}", kNames[item.Emblem], item.Number);
    write(*row.Level, "Level <color=#f2c14e><b>{}</b></color>", item.Level);
    // Whole-number division: level 11 gives 2 + 2 = 4 minutes.
    write(*row.Time, "{} min", 2 + item.Level / 4);
}

}  // namespace zarn
