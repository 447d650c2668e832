/*
 * Draws on a small black picture and reads the pixels back. Shapes are checked by the area they
 * cover, edges and blending by single pixels, and extreme placements by running to the end. The
 * last test sends a picture through its file formats. Each test gets a new picture, while the
 * cases within one test share theirs.
 */
#include "platform/draw/Painter.h"

#include <gtest/gtest.h>

namespace zarn {
namespace {

constexpr Pixel kWhite = 0xffffffff, kBlack = 0xff000000;

class PainterTest : public testing::Test {
 protected:
    /// How much of the picture is white.
    double Covered() const {
        double sum = 0;
        for (int y = 0; y < m_picture.Height(); ++y) {
            // The blue byte is enough, as the shapes are white on black; a half covered pixel adds
            // about half.
            for (int x = 0; x < m_picture.Width(); ++x) sum += At(x, y) & 255;
        }
        return sum / 255;
    }
    // Rows count from the top, while the painter's y counts from the bottom: a height of 5 there
    // is rows 75 to 79 here.
    Pixel At(int x, int y) const { return m_picture.Row(y)[x]; }

    // Declared before the painter, which keeps a reference to it.
    Picture m_picture{100, 80, kBlack};
    Painter m_painter{m_picture};
};

TEST_F(PainterTest, CountsPointsFromTheLowerLeftCorner) {
    m_painter.FillRect({0, 0, 10, 5}, {});
    EXPECT_EQ(At(0, 79), kWhite);
    EXPECT_EQ(At(9, 75), kWhite);
    EXPECT_EQ(At(10, 79), kBlack);
    EXPECT_EQ(At(0, 74), kBlack);
}

TEST_F(PainterTest, ShapesCoverTheirArea) {
    const struct {
        const char* Name;
        std::function<void(Painter&)> Draw;
        double Area;
    } cases[] = {
        {"circle", [](Painter& p) { p.FillCircle({50, 40}, 20, {}); }, 1256.6},
        {"polygon",
         [](Painter& p) { p.FillPolygon(std::array<Vector2, 3>{{{10, 10}, {70, 10}, {10, 50}}}, {}); }, 1200},
        {"half outside",
         [](Painter& p) {
             // Only x from 0 to 50 lies in the picture, and 50 * 9.5 is 475: the row that 10.5
             // cuts counts half.
             p.FillPolygon(std::array<Vector2, 4>{{{-50, 10.5}, {50, 10.5}, {50, 20}, {-50, 20}}}, {});
         },
         475},
        {"line", [](Painter& p) { p.DrawLine({10, 10}, {40, 50}, 2, {}); }, 100},
        {"turned square",
         [](Painter& p) {
             // Both axes have length 1 (0.36 + 0.64) and stand at right angles, so the area stays
             // 30 * 30.
             p.Place = {{0.6f, 0.8f}, {-0.8f, 0.6f}, {50, 10}};
             p.FillRect({0, 0, 30, 30}, {});
         },
         900},
        {"turned picture",
         [](Painter& p) {
             p.Place = {{0.6f, 0.8f}, {-0.8f, 0.6f}, {50, 10}};
             p.DrawPicture(Picture(10, 10, kWhite), {0, 0, 30, 30});
         },
         900},
        {"clipped",
         [](Painter& p) {
             p.SetClip({10, 10, 20, 20});
             p.FillRect({0, 0, 100, 80}, {});
         },
         400},
    };
    for (const auto& shape : cases) {
        SCOPED_TRACE(shape.Name);
        Painter(m_picture).Clear({0, 0, 0});
        // A new painter for each case, since the one before may have changed its placement or
        // clip.
        Painter painter(m_picture);
        shape.Draw(painter);
        // The added 3 helps small shapes: the line's 100 may be off by 4.
        EXPECT_NEAR(Covered(), shape.Area, shape.Area * 0.01 + 3);
    }
}

TEST_F(PainterTest, BlendsByAlpha) {
    m_painter.Alpha = 0.5f;
    m_painter.FillRect({0, 0, 10, 10}, {1, 1, 1, 0.5f});
    // 0.5 * 0.5 * 255 is about 64.
    EXPECT_NEAR(At(5, 75) & 255, 64, 1);
    EXPECT_EQ(At(5, 75) >> 24, 255u);
}

TEST_F(PainterTest, PicturesKeepTheirPixelsAndStayInTheirPart) {
    Picture sheet(4, 2);
    for (int x = 0; x < 4; ++x) sheet.Row(0)[x] = sheet.Row(1)[x] = x < 2 ? kWhite : 0xffff0000;
    // Enlarged ten times, column 29 reads at 1.95, between the middles of columns 1 and 2 of the
    // sheet, and column 2 is red.
    m_painter.DrawPart(sheet, {0, 0, 2, 2}, {10, 10, 20, 20});
    m_painter.DrawPart(sheet, {0, 0, 4, 2}, {50, 10, 4, 2});
    EXPECT_EQ(At(29, 60), kWhite);  // nothing of its red neighbour
    EXPECT_EQ(At(51, 69), kWhite);
    EXPECT_EQ(At(52, 69), 0xffff0000);
}

TEST_F(PainterTest, NothingOutsideThePictureIsTouched) {
    const float far = 1e9f, none = std::numeric_limits<float>::quiet_NaN();
    for (const float place : {-far, far, none, 99.5f, -0.5f}) {
        // The second one slants, so IsUpright() is false and the ways for turned shapes run too.
        for (const Vector2 up : {Vector2{0, 1}, Vector2{0.5f, 1}}) {
            m_painter.Place = {{1, 0}, up, {place, place}};
            m_painter.FillRect({0, 0, far, 3}, {});
            m_painter.FillCircle({0, 0}, 10, {});
            m_painter.DrawLine({0, 0}, {far, far}, 2, {});
            m_painter.DrawText("Text", {0, 0}, 12, {});
            m_painter.DrawPicture(Picture(3, 3, kWhite), {0, 0, 5, 5});
            m_painter.DrawPart(Picture(3, 3, kWhite), {-9, -9, 99, 99}, {0, 0, 99, 99});
        }
    }
}

TEST_F(PainterTest, PngFilesKeepThePicture) {
    // Premultiplied full red at half alpha: the file holds red as 255, and reading makes it 128
    // again.
    Picture picture(3, 2, 0x80800000);
    picture.Row(1)[2] = kWhite;
    const std::shared_ptr<Picture> read = Picture::Decode(picture.EncodePng());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Width(), 3);
    EXPECT_EQ(read->Row(0)[0], 0x80800000);
    EXPECT_EQ(read->Row(1)[2], kWhite);
    // JPEG is lossy and has no alpha, so only success is asked for.
    EXPECT_TRUE(Picture::Decode(picture.EncodeJpeg()));
    EXPECT_FALSE(Picture::Decode(Picture(8200, 1).EncodePng())) << "who downloads it would wait long";
    EXPECT_FALSE(Picture::Decode("no picture"));
    EXPECT_FALSE(Picture::Decode(""));
}

}  // namespace
}  // namespace zarn
