#include <filesystem>

#include "core/screen/AlphaThresholdSetter.h"
#include "core/screen/RichTextModifier.h"
#include "core/screen/SafeAreaRectTransformHandler.h"
#include "core/screen/ScreenUtils.h"
#include "core/screen/ScreenshotUtils.h"
#include "core/testing/TestLog.h"
#include "platform/device/Files.h"
#include "platform/scene/SceneServices.h"
#include "platform/testing/TestFolder.h"
#include "platform/testing/UiTest.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {
namespace {

constexpr Pixel kWhite = 0xffffffff, kBlack = 0xff000000;

class LeftSide : public IInterfaceSides {
    bool DrawInterfaceLeft() const override { return true; }
    bool DrawInterfaceRight() const override { return false; }
};

class Layout : public IManualLayout {
 public:
    void Recalculate() override { ++Count; }
    int Count = 0;
};

class ScreenTest : public UiTest, public EventListener {
 public:
    void CountTurn() { ++m_turns; }

 protected:
    RectTransform& AddRect() {
        RectTransform& rect = RectOf(SceneObject::Create("rect", &m_canvas.GetTransform()));
        rect.Fill();
        return rect;
    }
    /// A white box over the left half of the screen.
    void ShowBox() { Add<Image>({0, 0, 500, 500}); }

    int m_turns = 0;
    TestLog m_log;
};

TEST_F(ScreenTest, IsMeasuredInWholePixels) {
    m_screen.Resize(1001, 501);
    EXPECT_EQ(ScreenUtils::GetScreenCenter(), Point2I(500, 250));
    EXPECT_EQ(ScreenUtils::GetScreenRect(), RectI(0, 0, 1001, 501));
    m_screen.SafeArea = {100.6f, 20, 850, 450};
    EXPECT_EQ(SafeAreaUtils::GetLeftPadding(), 100);
    EXPECT_EQ(SafeAreaUtils::GetRightPadding(), 50);
    EXPECT_EQ(SafeAreaUtils::GetBottomPadding(), 51);
}

TEST_F(ScreenTest, ElementsStayInsideTheSafeArea) {
    m_screen.SafeArea = {100, 0, 850, 460};
    RectTransform &both = AddRect(), &left = AddRect(), &ignored = AddRect(), &custom = AddRect();
    auto& handler = SceneObject::Create("handler").AddComponent<SafeAreaRectTransformHandler>();
    handler.ResizingRectTransforms = {{10, {&both.Object()}}, {0, {&left.Object()}, SideToRecalculate::Left}};
    handler.RectsForCustomBottomPadding = {&custom.Object()};
    m_loop.RunFrame();
    EXPECT_EQ(both.OffsetMin(), Vector2(110, 0));
    EXPECT_EQ(both.OffsetMax(), Vector2(-60, 0));
    EXPECT_EQ(left.OffsetMin(), Vector2(100, 0));
    EXPECT_EQ(left.OffsetMax(), Vector2(0, 0));
    EXPECT_EQ(custom.OffsetMin(), Vector2(0, 40));

    // The elements that are ignored reach as far as before.
    ignored.Object().GetTransform().SetParent(&both, false);
    handler.ResizingRectTransforms.pop_back();
    handler.IgnoredRects = {&ignored.Object()};
    handler.ConsidersSettings = handler.RecalculatesBottomPadding = true;
    handler.Construct(std::make_shared<LeftSide>());
    handler.RecalculateAllSafeAreas();
    EXPECT_EQ(both.OffsetMin(), Vector2(10, 40));
    EXPECT_EQ(ignored.Size().x, 1000);
}

TEST_F(ScreenTest, ATurnedPhoneIsNoticedOnceItIsNotPaused) {
    auto& handler = SceneObject::Create("handler").AddComponent<SafeAreaRectTransformHandler>();
    Layout& layout = SceneObject::Create("layout").AddComponent<Layout>();
    handler.ManualLayoutsToRecalculate = {&layout};
    handler.OnSafeAreaRecalculated.Add(static_cast<ScreenTest*>(this), &ScreenTest::CountTurn);
    m_screen.Orientation = ScreenOrientation::LandscapeLeft;
    m_loop.RunFrame();
    EXPECT_EQ(layout.Count, 1);
    m_scenes.SendPause(true);
    m_screen.Orientation = ScreenOrientation::LandscapeRight;
    m_loop.RunFrame();
    EXPECT_EQ(m_turns, 0);
    m_scenes.SendPause(false);
    m_loop.RunFrame();
    m_loop.RunFrame();
    EXPECT_EQ(m_turns, 1);
    EXPECT_EQ(layout.Count, 2);
}

TEST_F(ScreenTest, ATextIsModifiedWheneverItIsSet) {
    auto& text = Add<RichTextObservable>({0, 0, 10'000, 50});
    text.SetText("Ёлка a");
    auto& modifier = text.Object().AddComponent<RichTextModifier>();
    EXPECT_EQ(text.GetText(), "Ёлка a");
    modifier.Case = TextCase::Upper;
    modifier.AddCharsToStart = "<a>";
    modifier.AddCharsToEnd = "!";
    modifier.StringToRemove = "a";
    text.SetText("Ёлка a");
    EXPECT_EQ(text.GetText(), "<>ЁЛКА A!");
}

TEST_F(ScreenTest, ATextThatIsTooWideIsShortened) {
    auto& text = Add<RichTextObservable>({0, 0, 10'000, 50});
    text.Object().AddComponent<RichTextModifier>().IsNeedToCut = true;
    text.SetText("0123456789");
    EXPECT_EQ(text.GetText(), "0123456789");
    RectOf(text).SetSize({text.PreferredSize("0123456789").x - 1, 50});
    text.SetText("0123456789");
    EXPECT_EQ(text.GetText(), "012345...");
    RectOf(text).SetSize({text.PreferredSize("01234...").x, 50});
    text.SetText("0123456789");
    EXPECT_EQ(text.GetText(), "01234...");
    RectOf(text).SetSize({1, 50});
    text.SetText("0123456789");
    EXPECT_EQ(text.GetText(), "...");
}

TEST_F(ScreenTest, AQuarterOfTheScreenIsBlurred) {
    ShowBox();
    const std::shared_ptr<Picture> picture = ScreenshotUtils::MakeRenderTextureScreenshot();
    ASSERT_EQ(picture->Width(), 250);
    ASSERT_EQ(picture->Height(), 125);
    const auto at = [&](int x) { return picture->Row(60)[x]; };
    ScreenshotUtils::BlurScreenshotNonAlloc(*picture, {.Iterations = 0, .Overlay = 1});
    EXPECT_EQ(at(124), kWhite);
    EXPECT_EQ(at(125), kBlack);
    ScreenshotUtils::BlurScreenshotNonAlloc(*picture, {});
    EXPECT_GT(at(124), at(125));
    EXPECT_LT(at(124), kWhite);
    EXPECT_GT(at(125), kBlack);
    EXPECT_EQ(at(100), kWhite);
    ScreenshotUtils::BlurScreenshotNonAlloc(*picture, {.Overlay = 1, .Color = {1, 0, 0}});
    EXPECT_EQ(at(100), 0xffff0000);
}

TEST_F(ScreenTest, TheScreenIsSavedAtTheEndOfTheFrame) {
    const TestFolder folder;
    ShowBox();
    for (const auto& [name, extension] :
         {std::pair("screen.png", ScreenshotExt::Png), std::pair("screen.jpg", ScreenshotExt::Jpg)}) {
        ScreenCapture::CaptureScreenshot(folder.Path / name, extension);
        EXPECT_FALSE(std::filesystem::exists(folder.Path / name));
        m_loop.RunFrame();
        const auto picture = Picture::Decode(ReadFile(folder.Path / name).value_or(""));
        ASSERT_TRUE(picture) << name;
        EXPECT_EQ(picture->Width(), 1000);
        EXPECT_EQ(picture->Row(100)[100], kWhite);
        EXPECT_EQ(picture->Row(100)[900], kBlack);
    }
    ScreenCapture::CaptureScreenshot("/dev/null/screen.png", ScreenshotExt::Png);
    m_loop.RunFrame();
    EXPECT_THAT(m_log.Entries.back(), testing::StartsWith("E "));
}

TEST_F(ScreenTest, UncompressedScreenshotsEndWithTheLastLineOfPixels) {
    const TestFolder folder;
    ShowBox();
    ScreenCapture::CaptureScreenshot(folder.Path / "screen.tga", ScreenshotExt::Tga);
    ScreenCapture::CaptureScreenshot(folder.Path / "screen.exr", ScreenshotExt::Exr);
    m_loop.RunFrame();
    const std::size_t height = Screen::Current().Height();

    const std::string tga = ReadFile(folder.Path / "screen.tga").value();
    ASSERT_EQ(tga.size(), 18 + 4 * 1000 * height);
    EXPECT_EQ(tga.substr(18 + 4 * (100 * 1000 + 100), 4), "\xFF\xFF\xFF\xFF");

    const std::string exr = ReadFile(folder.Path / "screen.exr").value();
    const std::size_t lineSize = 8 + 12 * 1000, firstLine = exr.size() - height * lineSize;
    std::uint64_t place = 0;
    std::memcpy(&place, &exr[firstLine - 8 * height + 8 * 100], sizeof(place));
    ASSERT_EQ(place, firstLine + 100 * lineSize);
    float blue = 0;
    std::memcpy(&blue, &exr[place + 8 + 4 * 100], sizeof(blue));
    EXPECT_EQ(blue, 1);
}

TEST_F(ScreenTest, TheAlphaThresholdReachesTheImageWhenItsObjectComesToLife) {
    SceneObject& object = SceneObject::Create<RectTransform>("icon");
    object.SetActive(false);
    const Image& image = object.AddComponent<Image>();
    object.AddComponent<AlphaThresholdSetter>().ThresholdOnAwake = 0.5f;
    object.SetActive(true);
    EXPECT_EQ(image.MinimumAlphaForHits, 0.5f);
}

}  // namespace
}  // namespace zarn
