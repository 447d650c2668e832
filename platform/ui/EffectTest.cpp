#include "platform/ui/Image.h"
#include "platform/ui/ShineEffect.h"
#include "platform/ui/UiParticles.h"
#include "platform/ui/UiTest.h"
#include "platform/ui/UiTree.h"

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
    EXPECT_FALSE(particles.IsAlive());

    particles.Play();
    m_loop.RunFrame(100ms);
    EXPECT_GT(Look(200, 100), 0);
    EXPECT_EQ(Look(230, 100), 0);
    EXPECT_TRUE(particles.IsAlive());
    for (int i = 0; i < 6; ++i) m_loop.RunFrame(100ms);
    EXPECT_FALSE(particles.IsAlive());
}

TEST_F(EffectTest, ABandOfLightCrossesTheElement) {
    ShineEffect& shine = Add<ShineEffect>({100, 100, 200, 100});
    EXPECT_EQ(Look(200, 150), 0);
    shine.Play();
    m_loop.RunFrame(500ms);
    EXPECT_GT(Look(200, 150), 0.8f);
    EXPECT_EQ(Look(102, 150), 0);
    EXPECT_EQ(Look(298, 150), 0);
    shine.EffectFactor = 1;
    EXPECT_EQ(Look(299, 150), 0);
}

}  // namespace
}  // namespace zarn
