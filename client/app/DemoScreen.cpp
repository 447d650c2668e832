#include "client/app/DemoScreen.h"

#include "platform/ui/Canvas.h"
#include "platform/ui/Dropdown.h"
#include "platform/ui/Look.h"

namespace zarn {
namespace {

/// Adds an element at a place that is counted from the upper left corner of its parent.
template <class T>
T& AddAt(Transform& parent, const char* name, const Rect& place) {
    SceneObject& object = SceneObject::Create(name, &parent);
    RectTransform& rect = RectOf(object);
    rect.SetAnchors({0, 1});
    rect.SetPivot({0, 1});
    rect.SetAnchoredPosition({place.X, -place.Y});
    rect.SetSizeDelta({place.Width, place.Height});
    if constexpr (std::is_same_v<T, SceneObject>) {
        return object;
    } else {
        return object.AddComponent<T>();
    }
}

/// The same for a widget with its plain look.
template <class T>
T& AddWidget(Transform& parent, const char* name, const Rect& place) {
    T& widget = AddAt<T>(parent, name, place);
    widget.MakePlain();
    RectOf(widget).SetSize({place.Width, place.Height});
    for (TextLabel* label : widget.Object().template GetComponentsInChildren<TextLabel>(Inactive::Include)) {
        label->FontSize = 20;
    }
    return widget;
}

TextLabel& AddText(Transform& parent, const Rect& place, std::string_view text, float size,
                   const Color& color = look::kText) {
    TextLabel& label = AddAt<TextLabel>(parent, "Text", place);
    label.SetText(text);
    label.FontSize = size;
    label.Color = color;
    return label;
}

Image& AddPanel(Transform& parent, const char* name, const Rect& place) {
    Image& panel = AddAt<Image>(parent, name, place);
    panel.Color = look::kPanel;
    panel.CornerRadius = look::kRadius;
    return panel;
}

DemoButton& AddButton(Transform& parent, const Rect& place, std::string_view caption, bool isQuiet = false) {
    DemoButton& button = AddAt<DemoButton>(parent, "Button", place);
    button.Build(caption, 20, isQuiet);
    return button;
}

}  // namespace

DemoScreen& DemoScreen::Create() {
    SceneObject& object = SceneObject::Create<RectTransform>("Demo");
    Canvas& canvas = object.AddComponent<Canvas>();
    canvas.ReferenceSize = {1280, 720};
    canvas.SetMatchWidthOrHeight(1);
    DemoScreen& screen = object.AddComponent<DemoScreen>();
    screen.Build();
    return screen;
}

void DemoScreen::Build() {
    SceneObject& background = SceneObject::Create("Background", &GetTransform());
    RectOf(background).Fill();
    background.AddComponent<Image>().Color = look::kBackground;

    BuildHeader();
    SceneObject& list = AddAt<SceneObject>(GetTransform(), "List", {32, 104, 700, 584});
    m_list = &DemoList::Build(list, 1000);
    BuildSettings();
    BuildDialog();
}

void DemoScreen::BuildHeader() {
    AddText(GetTransform(), {34, 26, 500, 52}, "Camp", 38).IsBold = true;
    TextLabel& count = AddText(GetTransform(), {432, 44, 300, 28}, "1,000 troops", 20, look::kFaintText);
    count.Align = TextAlign::Right;
}

void DemoScreen::BuildSettings() {
    Transform& panel = AddPanel(GetTransform(), "Settings", {764, 104, 484, 584}).GetTransform();
    constexpr float kLeft = 28, kWidth = 428;
    const auto addCaption = [&](float top, std::string_view text) {
        AddText(panel, {kLeft, top, kWidth, 26}, text, 18, look::kFaintText);
    };
    addCaption(24, "Name of the camp");
    m_name = &AddWidget<InputField>(panel, "Name", {kLeft, 56, kWidth, 56});
    m_name->CharacterLimit = 24;
    m_name->Placeholder()->SetText("Write a name");
    m_name->SetText("Northern gate");

    addCaption(136, "Volume");
    m_volumeText = &AddText(panel, {kLeft, 136, kWidth, 26}, "", 18);
    m_volumeText->Align = TextAlign::Right;
    Slider& volume = AddWidget<Slider>(panel, "Volume", {kLeft, 168, kWidth, 36});
    volume.ValueChanged.Add(this, &DemoScreen::OnVolumeChanged);
    volume.SetValue(0.65f);

    addCaption(226, "Order of the list");
    Dropdown& order = AddWidget<Dropdown>(panel, "Order", {kLeft, 258, kWidth, 56});
    order.SetOptions({"By number", "By level", "By name"});
    order.ValueChanged.Add(this, &DemoScreen::OnOrderChanged);

    AddWidget<Toggle>(panel, "Messages", {kLeft, 344, 40, 40}).SetIsOn(true);
    AddText(panel, {kLeft + 56, 344, 370, 40}, "Tell me when troops are ready", 20);

    AddButton(panel, {kLeft, 420, 206, 56}, "First", true).Pressed.Add(this, &DemoScreen::OnTop);
    AddButton(panel, {kLeft + 222, 420, 206, 56}, "Last", true).Pressed.Add(this, &DemoScreen::OnLast);
    AddButton(panel, {kLeft, 500, kWidth, 56}, "Start").Pressed.Add(this, &DemoScreen::OnStart);
}

void DemoScreen::BuildDialog() {
    SceneObject& shade = SceneObject::Create("Dialog", &GetTransform());
    RectOf(shade).Fill();
    shade.AddComponent<Image>().Color = {0, 0, 0, 0.5f};
    m_dialog = &shade;

    SceneObject& box = SceneObject::Create("Box", &shade.GetTransform());
    RectOf(box).SetSizeDelta({520, 264});
    Image& panel = box.AddComponent<Image>();
    panel.Color = {0.21f, 0.25f, 0.33f};
    panel.CornerRadius = 16;
    AddText(box.GetTransform(), {32, 26, 456, 40}, "Leave the camp?", 28).IsBold = true;
    m_dialogText = &AddText(box.GetTransform(), {32, 78, 456, 84}, "", 20, {0.76f, 0.80f, 0.87f});
    m_dialogText->AlignVertical = TextAlignVertical::Top;
    AddButton(box.GetTransform(), {32, 182, 220, 54}, "Stay", true)
        .Pressed.Add(this, &DemoScreen::OnCloseDialog);
    AddButton(box.GetTransform(), {268, 182, 220, 54}, "Leave").Pressed.Add(this, &DemoScreen::OnCloseDialog);

    m_name->TextChanged.Add(this, &DemoScreen::OnNameChanged);
    OnNameChanged(m_name->GetText());
    ShowDialog(false);
}

void DemoScreen::OnVolumeChanged(float value) { m_volumeText->SetText(fmt::format("{:.0f} %", value * 100)); }

void DemoScreen::OnOrderChanged(int order) { m_list->Sort(static_cast<DemoList::Order>(order)); }

void DemoScreen::OnNameChanged(std::string_view name) {
    m_dialogText->SetText(
        fmt::format("The troops of <color=#f2c14e><noparse>{}</noparse></color> march on without you. They "
                    "are back in <b>12 minutes</b>.",
                    name.empty() ? "the camp" : name));
}

}  // namespace zarn
