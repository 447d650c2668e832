/*
 * Sets up a client whose frames, input and time a test drives, and checks how its screens look.
 * The constructor fills the app's container, sets the texts and the army, and then fills the
 * scene. The input helpers run frames so that the interface can react. LookAtScreen goes through
 * several screen sizes, runs frames at each and calls the checks, which read the live objects
 * under the canvas and report through gtest without stopping the test. The destructor closes the
 * scene and fails the test for errors still in the log.
 */
#include "client/gui/testing/TestScreen.h"

#include <nlohmann/json.hpp>

#include "client/app/config/ClientPrefs.h"
#include "client/gui/GuiInstaller.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/players/PlayerWidgets.h"
#include "client/gui/sprites/PortraitSprites.h"
#include "client/gui/testing/Pressable.h"
#include "client/texts/BuiltInTexts.h"
#include "client/texts/Localization.h"
#include "core/logging/PackagesLogger.h"
#include "core/memory/LowMemory.h"
#include "core/scene/EngineUtils.h"
#include "core/time/TimeSource.h"
#include "platform/device/Files.h"
#include "platform/device/SystemLanguage.h"
#include "platform/scene/FindNearest.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameTime.h"
#include "platform/ui/UiTree.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/session/Locale.h"

namespace zarn {
namespace {

// LookAtScreen ends with this size too, so a GuiTest goes on at the one it began with.
constexpr int kWidth = 960, kHeight = 540;

/// Goes on with the frames that a test runs.
struct FrameTimeSource final : ITimeSource {
    DateTime GetDateTimeNow() const override {
        return Start + std::chrono::duration_cast<TimeSpan>(RealTime());
    }

    const DateTime Start = DateTime::UtcNow();
};

/// The member that an environment variable names.
template <class E>
E Chosen(const char* variable, E otherwise) {
    const char* const name = std::getenv(variable);
    // A name that the enum lacks throws at value(), so a misspelt one does not pass as the
    // default.
    return name ? EnumFromName<E>(name).value() : otherwise;
}

void ExpectOnScreen(const Component& element, Vector2 lowerLeft, Vector2 upperRight) {
    // What stands in a mask may be scrolled out of sight, so its place says nothing.
    if (FindAbove<RectMask>(element.GetTransform())) return;
    // One pixel of slack on each side: at a width of 960, x may go from -1 to 961.
    const Rect screen{-1, -1, Screen::Current().Size().x + 2, Screen::Current().Size().y + 2};
    for (const Vector2 corner : {lowerLeft, upperRight}) {
        EXPECT_TRUE(screen.Contains(Canvas::LocalToScreen(RectOf(element), corner)))
            << EngineUtils::GetHierarchy(element) << " at " << Screen::Current().Width() << " x "
            << Screen::Current().Height();
    }
}

void ExpectFits(const TextLabel& label) {
    constexpr float kSlack = 1;
    const TextLayout& layout = label.Layout();
    const Vector2 room = RectOf(label).Size() + kSlack;
    // The height counts only from two lines on: a single line may be taller than its element.
    if (layout.Size().x > room.x || (layout.Lines().size() > 1 && layout.Size().y > room.y))
        ADD_FAILURE() << EngineUtils::GetHierarchy(label) << " has no room for " << label.ParsedText();
}

/// Who stands in an element that is as wide as the text needs no more room.
template <class View>
void ExpectRoomFor(std::string_view longest) {
    constexpr float kSlack = 4;
    for (const View* view : UI::Canvas().Object().GetComponentsInChildren<View>()) {
        for (TextLabel* label : view->Object().template GetComponentsInChildren<TextLabel>()) {
            if (std::abs(label->PreferredWidth() - RectOf(*label).Size().x) < kSlack) continue;
            const std::string shown = label->GetText();
            // The text is swapped only for the measurement and then put back, as the test goes on
            // with the same screen.
            label->SetText(longest);
            ExpectFits(*label);
            label->SetText(shown);
        }
    }
}

void ExpectRoomForNames() {
    ExpectRoomFor<UINicknameView>("<sprite name=\"icon_premium\"> GrandmasterWilhelm");
    ExpectRoomFor<UIClanNameView>("Wardens Of The WWWWW");
}

/// Nobody is in a hurry here, as he is in a battle.
void ExpectAllForThumbs() {
    constexpr float kCalmThumb = 60;
    const std::vector<Pressable> all = AllPressable();
    for (const Pressable& one : all)
        EXPECT_TRUE(!one.IsReachable() || HasRoomFor(kCalmThumb, one, all)) << one.Name << " is small";
}

/// What it may draw into, in a picture that shows the screen at another size. Letters stand out of their
/// element.
PixelArea AreaOf(const Graphic& graphic, float scale, const Picture& picture) {
    const Rect rect = RectOf(graphic).LocalRect();
    Vector2 margin{8};
    // A label may be larger than its rect. The overflow is added in full on every side, as the
    // alignment decides where it runs out.
    if (const auto* const label = dynamic_cast<const TextLabel*>(&graphic))
        margin += glm::max(label->Layout().Size() - RectOf(graphic).Size(), Vector2(0)) + label->FontSize;
    Vector2 low{std::numeric_limits<float>::max()}, high{0};
    // All four corners are taken, as a turned element may have its extremes at any of them.
    for (const float x : {rect.X - margin.x, rect.X + rect.Width + margin.x}) {
        for (const float y : {rect.Y - margin.y, rect.Y + rect.Height + margin.y}) {
            const Vector2 corner = Canvas::LocalToScreen(RectOf(graphic), {x, y}) * scale;
            low = glm::min(low, corner);
            high = glm::max(high, corner);
        }
    }
    const auto within = [](float value, int end) { return std::clamp(static_cast<int>(value), 0, end); };
    // Screen heights count from the bottom and picture rows from the top. In a picture 270 high,
    // heights from 100.4 to 119.6 become the rows from 150 up to, but without, 170.
    return {within(low.x, picture.Width()), picture.Height() - within(high.y + 1, picture.Height()),
            within(high.x + 1, picture.Width()), picture.Height() - within(low.y, picture.Height())};
}

/// The window or the section in which it stands.
const Transform* PlaceOf(const Component& element) {
    const Transform* place = &element.GetTransform();
    // Climbs until the parent is the root or has a name that ends with "Layer". In
    // "TopLayer/Shop/Panel/Title" the place of Title is Shop.
    while (place->Parent() && place->Parent() != &UI::Root() &&
           !place->Parent()->Object().Name.ends_with("Layer"))
        place = place->Parent();
    return place;
}

/// A price is struck out, lists fade at their ends, and hints and windows come up over everything.
bool MayCover(const Graphic& cover, const TextLabel& text) {
    const auto* const list = FindAbove<ScrollView>(text.GetTransform());
    // Part of the list but not of its content, like a fade that stays put while the rows pass
    // beneath it.
    const bool isOverList = list && cover.GetTransform().IsChildOf(list->GetTransform()) &&
                            !cover.GetTransform().IsChildOf(list->Content());
    return isOverList || cover.GetTransform().IsChildOf(text.GetTransform()) ||
           PlaceOf(cover) != PlaceOf(text);
}

void SavePicture(const std::filesystem::path& folder, std::string_view name) {
    Picture picture(Screen::Current().Width(), Screen::Current().Height());
    Painter painter(picture);
    DrawScreen(painter);
    WriteFile(folder / fmt::format("{}-{}x{}.png", name, picture.Width(), picture.Height()),
              picture.EncodePng());
}

}  // namespace

void ExpectAllInPlace() {
    const SceneObject& canvas = UI::Canvas().Object();
    for (const UIButton* button : canvas.GetComponentsInChildren<UIButton>()) {
        const Rect rect = RectOf(*button).LocalRect();
        ExpectOnScreen(*button, {rect.X, rect.Y}, {rect.X + rect.Width, rect.Y + rect.Height});
    }
    for (const TextLabel* label : canvas.GetComponentsInChildren<TextLabel>()) {
        if (label->GetText().empty()) continue;
        if (label->MinFontSize > 0) ExpectFits(*label);  // others have elements that follow them
        const TextLayout& layout = label->Layout();
        for (int line = 0; line < std::ssize(layout.Lines()); ++line) {
            const Vector2 start =
                layout.LineStart(line, RectOf(*label).LocalRect(), label->Align, label->AlignVertical);
            // Both ends of the line at one height: a label's rect may stick out of the screen as
            // long as its lines do not.
            ExpectOnScreen(*label, start, start + Vector2(layout.Lines()[line].Width, 0));
        }
    }
}

// Looks at the picture after each graphic and keeps for each pixel which text was written there
// last. A later graphic that paints over such a pixel takes it from the text's Seen and is entered
// in its Covers. For a text of 200 pixels, a graphic that covers 30 is above the allowed tenth and
// fails unless MayCover lets it, while one that covers 15 passes.
void ExpectNothingWrittenOver() {
    constexpr float kPart = 0.5f;  // of the screen's pixels: that is enough for letters
    constexpr Pixel kOpaque = 128;
    constexpr float kSlack = 0.1f;  // outlines may touch
    struct Text {
        const TextLabel* Label;
        int Pixels = 0, Seen = 0;
        std::map<const Graphic*, int> Covers;
    };
    Picture picture(static_cast<int>(Screen::Current().Width() * kPart),
                    static_cast<int>(Screen::Current().Height() * kPart));
    // An index into texts for each pixel, or -1 where no text is on top.
    std::vector<int> textAt(static_cast<std::size_t>(picture.Width()) * picture.Height(), -1);
    std::vector<Text> texts;
    Painter painter(picture);
    DrawUi(painter, [&](const Graphic& graphic) {
        const auto* const label = dynamic_cast<const TextLabel*>(&graphic);
        const int self = label ? static_cast<int>(texts.size()) : -1;
        if (label) texts.push_back({label});
        const PixelArea area = AreaOf(graphic, kPart, picture);
        for (int y = area.Top; y < area.Bottom; ++y) {
            Pixel* const row = picture.Row(y);
            int* const textsOfRow = &textAt[static_cast<std::size_t>(y) * picture.Width()];
            for (int x = area.Left; x < area.Right; ++x) {
                // Reading also clears the pixel, so what the next call finds there comes from its
                // own graphic. This needs AreaOf to enclose all that a graphic paints: anything
                // left outside would be counted for a later one.
                if (std::exchange(row[x], 0) >> 24 < kOpaque) continue;
                // A text loses each pixel once, to the first graphic above it.
                const int covered = std::exchange(textsOfRow[x], self);
                if (covered >= 0) {
                    --texts[covered].Seen;
                    ++texts[covered].Covers[&graphic];
                }
                if (!label) continue;
                ++texts[self].Pixels;
                ++texts[self].Seen;
            }
        }
    });
    for (const Text& text : texts) {
        // This also passes over texts that painted nothing, as 0 <= 0.
        if (text.Seen <= kSlack * text.Pixels) continue;  // it lies behind something else as a whole
        for (const auto& [cover, pixels] : text.Covers) {
            EXPECT_TRUE(pixels <= kSlack * text.Pixels || MayCover(*cover, *text.Label))
                << text.Label->ParsedText() << " is covered at " << Screen::Current().Width() << " x "
                << Screen::Current().Height() << ": " << EngineUtils::GetHierarchy(*text.Label) << " by "
                << EngineUtils::GetHierarchy(*cover);
        }
    }
}

GuiTest::GuiTest() {
    App.Platform.Screen.Resize(kWidth, kHeight);
    App.Platform.Resources.AddFolder(InstallationFolder() / "client/resources");
    App.Services.Bind<HVPackagesLoggerAdapter>().FromInstance(std::make_shared<HVPackagesLoggerAdapter>());
    Application::Current().Device.SystemMemorySize = MemoryAnalyzeRepository::kMinimumMemory;
    App.Services.Bind<MemoryAnalyzeRepository>();
    App.Services.Bind<ITimeSource, FrameTimeSource>();
    InstallGui(App.Services);

    static const SystemLanguage language = Chosen("GUI_LANGUAGE", SystemLanguage::English);
    // Static, so the texts are read once for all tests of a process, in the language chosen by the
    // first.
    static const Map<int, Text> texts = ReadBuiltInTexts(language);
    const auto locale = New<HolmvikLocale>();
    locale->Language = static_cast<LocaleEngineEnum>(language);
    App.Get<Localization>().SetCurrentLocale(nullptr, locale, texts);
    App.Get<ClientPrefs>().SetKey(PrefKeysI::CurrentFaction, Chosen("GUI_ARMY", FactionEnum::LIGHT));
    InstallSceneGui(Scene);
}

GuiTest::~GuiTest() {
    // Disposed first, so that errors logged while the scene closes count too.
    Scene.Dispose();
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

SceneObject& GuiTest::Make(std::string_view templateName, Transform& parent) {
    // Holds the original until the copy is made.
    const Live<SceneObject> original = App.Platform.Resources.LoadTemplate(templateName);
    return SceneObject::Copy(*original, {.Parent = &parent, .Services = &Scene});
}

SceneObject& GuiTest::MakeFrom(std::string_view json) {
    SceneObject& holder = SceneObject::Create("Holder");
    // The original is built under an inactive holder, so only the copy beneath the root can be
    // active.
    holder.SetActive(false);
    const auto file = App.Platform.Resources.Theme().Read(std::string(json));
    return SceneObject::Copy(ApplyTemplate(file, "Made", holder.GetTransform(), nullptr),
                             {.Parent = &UI::Root(), .Services = &Scene});
}

void GuiTest::Wait(double seconds) {
    constexpr double kFrame = 0.02;
    // Rounded to whole frames of 0.02 seconds: 0.5 runs 25 of them, and less than 0.01 runs none.
    App.Platform.Loop.RunFrames(static_cast<int>(std::lround(seconds / kFrame)), Seconds(kFrame));
}

SceneObject* GuiTest::Find(std::string_view name) {
    return FindNearest(UI::Canvas().GetTransform(),
                       [name](SceneObject& object) { return object.Name == name && object.IsActive(); });
}

Vector2 GuiTest::MiddleOf(std::string_view name) {
    // Find passes over inactive objects, so a name that exists but is hidden throws as well.
    const SceneObject* object = Find(name);
    if (!object) throw ArgumentException(fmt::format("No '{}' is to be seen", name));
    return Canvas::LocalToScreen(RectOf(*object), RectOf(*object).LocalRect().Center());
}

// The frame lets the interface take the press before this returns. The pointer stays down until
// Release is called with the same number.
void GuiTest::Press(Vector2 point, int pointer) {
    App.Platform.Input.PointerDown(pointer, point);
    App.Platform.Loop.RunFrame();
}

void GuiTest::Release(Vector2 point, int pointer) {
    App.Platform.Input.PointerUp(pointer, point);
    App.Platform.Loop.RunFrame();
}

void GuiTest::Tap(Vector2 point) {
    App.Platform.Input.PointerAway(0);
    // Down and up fall into separate frames, so a button is held for a frame before it is let go.
    Press(point);
    Release(point);
}

void GuiTest::PressBack() {
    App.Platform.Input.KeyDown(Key::Escape);
    App.Platform.Input.KeyUp(Key::Escape);
    App.Platform.Loop.RunFrame();
}

void GuiTest::LookAt(std::string_view name) {
    // Covered texts are checked at each size, but thumbs only once, at the last size that
    // LookAtScreen leaves behind.
    LookAtScreen(App.Platform, name, &ExpectNothingWrittenOver);
    ExpectAllForThumbs();
}

std::vector<std::string> GuiTest::ShownTexts() {
    std::vector<std::string> texts;
    for (const TextLabel* label : UI::Canvas().Object().GetComponentsInChildren<TextLabel>()) {
        if (!label->GetText().empty()) texts.push_back(label->ParsedText());
    }
    return texts;
}

std::vector<std::string> GuiTest::TakeErrors() {
    std::vector<std::string> errors;
    // Empties the whole log, so entries of lower levels are dropped too. The level's name is cut
    // off, which leaves the bare message to compare with.
    for (const std::string& entry : std::exchange(Log.Entries, {})) {
        for (const DebugLevel level : {DebugLevel::Error, DebugLevel::Critical, DebugLevel::Fatal}) {
            const std::string mark = fmt::format("{} ", DebugLevelExtensions::GetLevelName(level));
            if (entry.starts_with(mark)) errors.push_back(entry.substr(mark.size()));
        }
    }
    return errors;
}

void LookAtScreen(Platform& platform, std::string_view name, const std::function<void()>& expectMore) {
    const char* folder = std::getenv("GUI_PICTURES");
    for (const auto& [width, height] :
         {std::pair{1024, 768}, {2560, 1080}, {2560, 1440}, {kWidth, kHeight}}) {
        platform.Screen.Resize(width, height);
        // A frame of zero length lets the layout follow the new size while no time passes for
        // animations. When pictures are wanted, more frames follow until HeadsToCome is 0, or
        // heads would be missing from the file.
        do platform.Loop.RunFrame(Seconds(0));
        while (folder && PortraitSprites::HeadsToCome > 0);
        ExpectAllInPlace();
        if (expectMore) expectMore();
        if (folder) SavePicture(folder, name);
    }
    // Comes after the pictures, since it puts other names into the labels for a moment, and so
    // runs at the last size only.
    ExpectRoomForNames();
}

}  // namespace zarn
