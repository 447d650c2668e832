/*
 * Compares the layer with a picture painted from scratch while random strokes and the picture they
 * draw from change between frames, and measures how much gets repainted. A Stroke derives the
 * painter's state and its own shape from stored numbers, so it paints the same whenever the layer
 * asks. The fixture hands each stroke to the layer as a piece of its own.
 */
#include "platform/draw/KeptLayer.h"

#include <gtest/gtest.h>

#include <random>

namespace zarn {
namespace {

constexpr int kWidth = 203, kHeight = 117;  // no whole number of tiles

/// Any stroke in any state of the painter, by a row of numbers from 0 to 1.
struct Stroke {
    static constexpr int kKinds = 9;
    int Kind = 0;
    std::array<float, 22> Numbers{};

    void Paint(Painter& painter, const Picture& picture) const {
        // Hands out the numbers in turn, so the order of the calls fixes what each one means.
        // Twenty are taken before the switch and one more by text, which the 22 have room for.
        auto next = [at = Numbers.begin()](float most = 1) mutable { return *at++ * most; };
        const Rect rect{next(kWidth) - 20, next(kHeight) - 20, 4 + next(70), 4 + next(50)};
        const Color color{next(), next(), 0.5f, 0.3f + next(0.7f)};
        const float slant = next(), size = 1 + next(20), width = 1 + next(4);
        // Slants only for numbers above 0.7, so about three strokes in ten leave the painter's
        // upright paths.
        painter.Place = {.Right = {1, std::max(slant - 0.7f, 0.0f)}};
        painter.Alpha = 0.5f + next(0.5f);
        painter.SetClip({next(60), next(40), 100 + next(120), 60 + next(70)});
        // Assigning the whole of Effects also drops the grey that the stroke before may have set.
        painter.Effects = {.Light = std::max(next() - 0.7f, 0.0f), .SoftTop = std::max(next(90) - 60, 0.0f)};
        if (const float grey = next(); grey > 0.7f) painter.Effects.Grey = Color{grey, 1, 1};
        if (const float shade = next(); shade > 0.6f) painter.Shade({{shade, 1, 1}, {0, 0, 1}}, rect);

        const Vector2 corner{rect.X, rect.Y};
        const Vector2 triangle[] = {corner, corner + Vector2(rect.Width, size),
                                    corner + Vector2(size, rect.Height)};
        // Starts at a whole number from 0 to 7, so its 30 by 20 pixels stay within the picture of
        // 40 by 24.
        const Rect part{std::floor(next(8)), 0, 30, 20};
        switch (Kind) {
            case 0:
                return painter.FillRect(rect, color);
            case 1:
                return painter.FillRoundedRect(rect, size, color);
            case 2:
                return painter.DrawBorder(rect, size, width, color);
            case 3:
                return painter.FillPolygon(triangle, color);
            case 4:
                return painter.DrawText(next() < 0.5f ? "Zarn 18" : "Zarn 19", corner, 8 + size, color);
            case 5:
                return painter.DrawPart(picture, part, rect, color);
            case 6:
                return painter.DrawPart(picture, part, rect, color, triangle);
            case 7:
                return painter.DrawPart(picture, part, {rect.X, rect.Y, part.Width, part.Height});
            default:
                return painter.DrawLine(triangle[0], triangle[1], width, color);
        }
    }
};

int PixelsIn(std::span<const PixelArea> areas) {
    int pixels = 0;
    for (const PixelArea& area : areas) pixels += area.Width() * area.Height();
    return pixels;
}

void Copy(const Picture& from, std::span<const PixelArea> areas, Picture& to) {
    for (const PixelArea& area : areas) {
        for (int y = area.Top; y < area.Bottom; ++y)
            std::copy_n(from.Row(y) + area.Left, area.Width(), to.Row(y) + area.Left);
    }
}

bool operator==(const Picture& one, const Picture& other) {
    return std::ranges::equal(std::span(one.Row(0), one.Width() * one.Height()),
                              std::span(other.Row(0), other.Width() * other.Height()));
}

class KeptLayerTest : public testing::Test {
 protected:
    void Paint(int width = kWidth) {
        m_layer.Paint(width, kHeight, static_cast<int>(m_strokes.size()),
                      [this](Painter& painter, int piece) {
                          ++m_timesAsked;
                          m_strokes[piece].Paint(painter, *m_picture);
                      });
    }

    float Any() { return static_cast<float>(m_random() % 1000) / 1000; }

    void AddStroke() {
        Stroke stroke{.Kind = static_cast<int>(m_random() % Stroke::kKinds)};
        std::ranges::generate(stroke.Numbers, [this] { return Any(); });
        // There is one position more than there are strokes, so the new one may also come last, on
        // top.
        m_strokes.insert(m_strokes.begin() + m_random() % (m_strokes.size() + 1), stroke);
    }

    /// At the address of the one before, and written just as often.
    void ReplacePicture() {
        m_picture.emplace(40, 24);
        std::generate_n(m_picture->Row(0), 40 * 24, [this] { return ToPixel({Any(), Any(), Any(), Any()}); });
    }

    void ChangeSomething() {
        const auto one = m_strokes.begin() + m_random() % m_strokes.size();
        switch (m_random() % 16) {
            case 0:
                return std::iter_swap(one, m_strokes.begin());
            case 1:
                m_strokes.erase(one);
                return AddStroke();
            case 2:
                return ReplacePicture();
            case 3:
                return void(std::fill_n(m_picture->Row(m_random() % 24), 40, ToPixel({Any(), 0, 0})));
            case 4:
                return void(one->Kind = (one->Kind + 1) % Stroke::kKinds);
            // Eleven cases in sixteen change one number, perhaps one that this kind does not read.
            // A frame in which nothing visible changes has to come out right as well.
            default:
                one->Numbers[m_random() % one->Numbers.size()] = Any();
        }
    }

    // Starts from the same seed in each run, so the frame number in a failure can be found again.
    std::minstd_rand m_random;
    std::vector<Stroke> m_strokes;
    std::optional<Picture> m_picture;
    KeptLayer m_layer;
    int m_timesAsked = 0;
};

TEST_F(KeptLayerTest, EqualsAWholeRepaintWhateverChanges) {
    ReplacePicture();
    for (int i = 0; i < 12; ++i) AddStroke();
    // Lives through all frames and takes in Changed() alone, so a changed tile that went
    // unreported would leave it behind.
    Picture ofChanges(kWidth, kHeight, 1);
    for (int frame = 0; frame < 1200; ++frame) {
        Paint();
        // In contrast, ofCovered starts anew in each frame, so it matches only if the rest of the
        // whole picture is clear.
        Picture whole(kWidth, kHeight), ofCovered(kWidth, kHeight);
        Painter painter(whole);
        for (const Stroke& stroke : m_strokes) stroke.Paint(painter, *m_picture);
        Copy(m_layer.Pixels(), m_layer.Changed(), ofChanges);
        Copy(m_layer.Pixels(), m_layer.Covered(), ofCovered);
        ASSERT_TRUE(m_layer.Pixels() == whole) << frame;
        ASSERT_TRUE(ofChanges == whole) << frame;
        ASSERT_TRUE(ofCovered == whole) << frame;
        ChangeSomething();
    }
}

TEST_F(KeptLayerTest, TellsCopiesApartThatWereWrittenJustAsOften) {
    const Picture original(40, 24);
    m_strokes = {{.Kind = 5, .Numbers = {0.5f, 0.5f, 0.5f, 0.5f}}};
    for (const float green : {0.0f, 1.0f}) {
        m_picture.emplace(original);
        std::fill_n(m_picture->Row(0), 40 * 24, ToPixel({1, green, 0}));
        // The first frame is new and changes anyway. It is the second, where just the green
        // differs, that puts the picture's fingerprint to the test.
        Paint();
        EXPECT_GT(PixelsIn(m_layer.Changed()), 0) << green;
    }
}

TEST_F(KeptLayerTest, PaintsOnlyWhatHasChanged) {
    ReplacePicture();
    m_strokes = {{.Numbers = {0.15f, 0.3f}}, {.Numbers = {0.5f, 0.6f}}};  // two dots
    Paint();
    EXPECT_EQ(PixelsIn(m_layer.Changed()), kWidth * kHeight);
    // Numbers left at 0 make dots of 4 by 4 pixels. Such a dot touches at most four tiles of 128
    // pixels, so two of them cover at most 1024.
    EXPECT_LT(PixelsIn(m_layer.Covered()), 1100);

    m_timesAsked = 0;
    Paint();
    EXPECT_EQ(PixelsIn(m_layer.Changed()), 0);
    // Both pieces are asked to note their strokes, and neither to paint.
    EXPECT_EQ(m_timesAsked, 2);

    m_strokes[0].Numbers[0] += 0.01f;
    Paint();
    EXPECT_GT(PixelsIn(m_layer.Changed()), 0);
    EXPECT_LT(PixelsIn(m_layer.Changed()), 550);
    // Both are noted again and the moved one is painted; the other reaches no changed tile.
    EXPECT_EQ(m_timesAsked, 2 + 3);

    Paint(kWidth + 1);
    EXPECT_EQ(PixelsIn(m_layer.Changed()), (kWidth + 1) * kHeight);
}

}  // namespace
}  // namespace zarn
