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
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/session/Locale.h"

namespace zarn {
namespace {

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
    return name ? EnumFromName<E>(name).value() : otherwise;
}

void ExpectOnScreen(const Component& element, Vector2 lowerLeft, Vector2 upperRight) {
    if (FindAbove<RectMask>(element.GetTransform())) return;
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
            ExpectOnScreen(*label, start, start + Vector2(layout.Lines()[line].Width, 0));
        }
    }
}

void ExpectNothingWrittenOver() {
    struct Line {
        const TextLabel* Label;
        Vector2 From, To;

        bool Meets(const Line& other) const {
            return From.x < other.To.x && other.From.x < To.x && From.y < other.To.y && other.From.y < To.y;
        }
    };
    std::vector<Line> written;
    const auto write = [&](const TextLabel& label) {
        const TextLayout& layout = label.Layout();
        for (int i = 0; i < std::ssize(layout.Lines()); ++i) {
            const Vector2 start =
                layout.LineStart(i, RectOf(label).LocalRect(), label.Align, label.AlignVertical);
            const Vector2 end = start + Vector2(layout.Lines()[i].Width, label.FontSize * 0.75f);
            const Vector2 from = Canvas::LocalToScreen(RectOf(label), start),
                          to = Canvas::LocalToScreen(RectOf(label), end);
            const Line line{&label, glm::min(from, to), glm::max(from, to)};
            for (const Line& other : written)
                EXPECT_TRUE(other.Label == &label || !line.Meets(other))
                    << label.ParsedText() << " is written over " << other.Label->ParsedText();
            written.push_back(line);
        }
    };
    // Whoever comes later lies above.
    UI::Canvas().Object().ForEachObject(Inactive::Skip, [&](SceneObject& object) {
        if (const auto* image = object.GetComponent<Image>(); image && image->Color.A > 0.5f) {
            std::erase_if(written, [&](const Line& line) {
                const Vector2 middle = (line.From + line.To) / 2.0f;
                return RectOf(object).LocalRect().Contains(Canvas::ScreenToLocal(RectOf(object), middle));
            });
        }
        const auto* const label = object.GetComponent<TextLabel>();
        if (label && !label->GetText().empty()) write(*label);
    });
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
    static const Map<int, Text> texts = ReadBuiltInTexts(language);
    const auto locale = New<HolmvikLocale>();
    locale->Language = static_cast<LocaleEngineEnum>(language);
    App.Get<Localization>().SetCurrentLocale(nullptr, locale, texts);
    App.Get<ClientPrefs>().SetKey(PrefKeysI::CurrentFaction, Chosen("GUI_ARMY", FactionEnum::LIGHT));
    InstallSceneGui(Scene);
}

GuiTest::~GuiTest() {
    Scene.Dispose();
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

SceneObject& GuiTest::Make(std::string_view templateName, Transform& parent) {
    const Live<SceneObject> original = App.Platform.Resources.LoadTemplate(templateName);
    return SceneObject::Copy(*original, {.Parent = &parent, .Services = &Scene});
}

SceneObject& GuiTest::MakeFrom(std::string_view json) {
    SceneObject& holder = SceneObject::Create("Holder");
    holder.SetActive(false);
    const auto file = App.Platform.Resources.Theme().Read(std::string(json));
    return SceneObject::Copy(ApplyTemplate(file, "Made", holder.GetTransform(), nullptr),
                             {.Parent = &UI::Root(), .Services = &Scene});
}

void GuiTest::Wait(double seconds) {
    constexpr double kFrame = 0.02;
    App.Platform.Loop.RunFrames(static_cast<int>(std::lround(seconds / kFrame)), Seconds(kFrame));
}

SceneObject* GuiTest::Find(std::string_view name) {
    return FindNearest(UI::Canvas().GetTransform(),
                       [name](SceneObject& object) { return object.Name == name && object.IsActive(); });
}

Vector2 GuiTest::MiddleOf(std::string_view name) {
    const SceneObject* object = Find(name);
    if (!object) throw ArgumentException(fmt::format("No '{}' is to be seen", name));
    return Canvas::LocalToScreen(RectOf(*object), RectOf(*object).LocalRect().Center());
}

void GuiTest::Press(Vector2 point, int pointer) {
    App.Platform.Input.PointerDown(pointer, point);
    App.Platform.Loop.RunFrame();
}

void GuiTest::Release(Vector2 point, int pointer) {
    App.Platform.Input.PointerUp(pointer, point);
    App.Platform.Loop.RunFrame();
}

void GuiTest::Tap(Vector2 point) {
    App.Platform.Input.PointerMove(0, {-1000, -1000});  // or it may count as the second of two
    Press(point);
    Release(point);
}

void GuiTest::PressBack() {
    App.Platform.Input.KeyDown(Key::Escape);
    App.Platform.Input.KeyUp(Key::Escape);
    App.Platform.Loop.RunFrame();
}

void GuiTest::LookAt(std::string_view name) {
    LookAtScreen(App.Platform, name);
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
    for (const std::string& entry : std::exchange(Log.Entries, {})) {
        for (const DebugLevel level : {DebugLevel::Error, DebugLevel::Critical, DebugLevel::Fatal}) {
            const std::string mark = fmt::format("{} ", DebugLevelExtensions::GetLevelName(level));
            if (entry.starts_with(mark)) errors.push_back(entry.substr(mark.size()));
        }
    }
    return errors;
}

void LookAtScreen(Platform& platform, std::string_view name) {
    const char* folder = std::getenv("GUI_PICTURES");
    for (const auto& [width, height] :
         {std::pair{1024, 768}, {2560, 1080}, {2560, 1440}, {kWidth, kHeight}}) {
        platform.Screen.Resize(width, height);
        do platform.Loop.RunFrame(Seconds(0));
        while (folder && PortraitSprites::HeadsToCome > 0);
        ExpectAllInPlace();
        if (folder) SavePicture(folder, name);
    }
    ExpectRoomForNames();
}

}  // namespace zarn
