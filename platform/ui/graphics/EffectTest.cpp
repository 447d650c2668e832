/*
 * Checks particles, the shining band, filled images and tweens on real elements. A test adds an
 * element at a place in screen units, runs the loop for frames of a fixed length where time
 * matters, and then looks at single points of a freshly drawn screen or at the element's values.
 * As the frames have known lengths, the expected numbers can be worked out by hand.
 */
#include "platform/testing/UiTest.h"
#include "platform/ui/UiTree.h"
#include "platform/ui/UiTweens.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/graphics/ShineEffect.h"
#include "platform/ui/graphics/UiParticles.h"

namespace zarn {
namespace {

using namespace std::chrono_literals;

class EffectTest : public UiTest {
 protected:
    /// How bright a point of the screen is.
    float Look(int x, int y) {
        Picture picture(1000, 500);
        Painter painter(picture);
        DrawUi(painter);
        // Picture rows count from the top and screen points from the bottom, so y = 0 is read from
        // row 499. Alpha serves as brightness because nothing lies behind the elements.
        return ToColor(picture.Row(499 - y)[x]).A;
    }
};

TEST_F(EffectTest, ParticlesAreShownByTheirElementUntilTheyRunOut) {
    UiParticles& particles = Add<UiParticles>({200, 100, 100, 100});
    ParticleSystem& system = particles.Object().AddComponent<ParticleSystem>();
    system.PlaysOnCreation = system.Loops = false;
    system.Duration = 0.1f;
    system.StartLifetime = 0.5f;
    system.Emission.Rate = 0;
    system.Emission.Bursts = {{0, 1}};
    system.StartSize = Vector3(20);
    system.ColorOverLifetime = {.Alphas = {{1, 0}, {0, 1}}};
    EXPECT_FALSE(particles.IsAlive());

    particles.Play();
    m_loop.RunFrame(100ms);
    const float fresh = Look(200, 100);
    // The particle is 20 wide and reaches 10 to each side, so a point 30 away stays empty.
    EXPECT_EQ(Look(230, 100), 0);
    m_loop.RunFrames(2, 100ms);
    EXPECT_GT(fresh, Look(200, 100));
    EXPECT_GT(Look(200, 100), 0);
    EXPECT_TRUE(particles.IsAlive());
    // Seven frames make 0.7 s, more than the lifetime of 0.5 s.
    m_loop.RunFrames(4, 100ms);
    EXPECT_FALSE(particles.IsAlive());
}

TEST_F(EffectTest, ABandOfLightCrossesTheElement) {
    ShineEffect& shine = Add<ShineEffect>({100, 100, 200, 100});
    EXPECT_EQ(Look(200, 150), 0);
    shine.Play();
    m_loop.RunFrame(500ms);
    // Half way, the band spans 175 to 225, and its stripe from 200 on has a strength of 0.875.
    EXPECT_GT(Look(200, 150), 0.8f);
    EXPECT_EQ(Look(102, 150), 0);
    EXPECT_EQ(Look(298, 150), 0);
    shine.EffectFactor = 1;
    EXPECT_EQ(Look(299, 150), 0);
}

TEST_F(EffectTest, AFilledImageShowsItsPartOfTheSprite) {
    Image& image = Add<Image>({100, 100, 100, 100});
    image.Type = ImageType::Filled;
    image.Fill = ImageFill::Radial;
    for (const bool hasSprite : {false, true}) {
        if (hasSprite) image.Sprite = std::make_shared<Sprite>(std::make_shared<Picture>(40, 40, 0xff00ff00));
        image.FillAmount = 0.3f;  // clockwise from the top
        // 0.3 of a turn is 108 degrees: this point lies at 45, the next two at 315 and 225.
        EXPECT_EQ(Look(180, 180), 1);
        EXPECT_EQ(Look(120, 180), 0);
        EXPECT_EQ(Look(120, 120), 0);
        image.FillAmount = 0.8f;
        EXPECT_EQ(Look(120, 120), 1);
        // At about 347 degrees, past the 288 that 0.8 of a turn reaches.
        EXPECT_EQ(Look(140, 195), 0);
    }
}

TEST_F(EffectTest, TweensMoveWhatAnElementIsSeenBy) {
    const Tweens tweens;
    Image& image = Add<Image>({100, 100, 40, 40});
    RectTransform& rect = RectOf(image);
    const TweenSettings even{.Ease = Ease::Linear};
    FadeTo(image, 0, 1s, even);
    MoveAnchoredTo(rect, Axis::X, 300, 1s, even);
    // Shares the position with the tween above, so both changes must add up: 200 across and 110 up
    // at half time.
    MoveAnchoredBy(rect, {0, 20}, 1s, even);
    ResizeTo(rect, {80, 80}, 1s, even);
    TweenValue(image, &Image::FillAmount, 0, 1s, even);
    m_loop.RunFrame(500ms);
    EXPECT_EQ(image.Color, (Color{1, 1, 1, 0.5f}));
    EXPECT_EQ(rect.AnchoredPosition(), Vector2(200, 110));
    EXPECT_EQ(rect.SizeDelta(), Vector2(60, 60));
    EXPECT_EQ(image.FillAmount, 0.5f);
}

}  // namespace
}  // namespace zarn
