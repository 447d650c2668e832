/*
 * Checks the weather in an offline battle by running frames of half a second and then looking at
 * the light, the current profile and the objects below the manager. Counting those objects shows
 * whether old profiles and particles were cleared away.
 */
#include <gmock/gmock.h>

#include "client/battle/map/ClientMapInstance.h"
#include "client/battle/stage/BattleStage.h"
#include "client/battle/testing/TestBattleClient.h"
#include "client/battle/weather/BattleWeatherManager.h"
#include "platform/render/Atmosphere.h"

namespace zarn::view {
namespace {

class WeatherTest : public testing::Test {
 protected:
    WeatherTest() {
        m_client.StartOffline("duel");  // nothing there holds the battle, and with it the weather
        m_manager = Map().Object().GetComponentInChildren<BattleWeatherManager>();
    }

    static ClientMapInstance& Map() { return *ClientMapInstance::Instance; }
    template <class T>
    std::size_t Count() const {
        return m_manager->Object().GetComponentsInChildren<T>().size();
    }
    void Pass(int seconds) { m_client.Platform.Loop.RunFrames(2 * seconds, Seconds(0.5)); }

    // Returns the copy that the manager has taken over, so a test can still change it; the
    // reference ends when the next weather replaces it.
    WeatherProfile& SwitchTo(const std::string& name, Seconds transition) {
        const SceneObject& original = *BuiltInResources::Current().LoadTemplate("Battle/Weather/" + name);
        WeatherProfile& profile =
            *SceneObject::Copy(original, {&m_manager->GetTransform()}).GetComponent<WeatherProfile>();
        m_manager->SwitchWeatherStrictly(profile, transition);
        return profile;
    }

    TestBattleClient m_client{100};
    BattleWeatherManager* m_manager;
};

TEST_F(WeatherTest, AShowerComesByDegreesAndGivesWayToOtherWeather) {
    const float sunny = SwitchTo("Fair", Seconds(0)).SunSettings.Intensity;
    Pass(3);
    WeatherProfile& shower = SwitchTo("Shower", Seconds(10));
    // In time even after the switch, because Cycle reads the duration when the transition is over.
    shower.Duration = Seconds(2);
    Pass(5);
    // Ten frames with a step of 0.5 / 10 = 0.05 bring the progress to about a half.
    EXPECT_NEAR(Map().Light->Intensity, (sunny + shower.SunSettings.Intensity) / 2, 0.03);
    Pass(6);
    EXPECT_EQ(m_manager->CurrentProfile(), &shower);
    EXPECT_EQ(Map().Light->ShadowStrength, shower.SunSettings.Intensity);
    EXPECT_EQ(Count<WeatherParticle>(), 1);

    Pass(32);
    EXPECT_NE(m_manager->CurrentProfile()->Name, "Shower");
    EXPECT_EQ(Count<WeatherParticle>(), 0);
    EXPECT_EQ(Count<WeatherProfile>(), 1);
    EXPECT_THAT(m_client.Errors(), testing::IsEmpty());
}

TEST_F(WeatherTest, WhoComesBackFindsTheWeatherThatTheOthersHave) {
    std::set<std::string> seen;
    for (const int seed : {1, 2, 3}) {
        m_manager->Begin(seed, Seconds(0));
        Pass(300);
        const std::string there = m_manager->CurrentProfile()->Name;
        m_manager->Begin(seed, Seconds(300));
        // Two frames are enough, as Begin switches without a transition.
        Pass(1);
        EXPECT_EQ(m_manager->CurrentProfile()->Name, there) << seed;
        seen.insert(there);
    }
    // Without this the test would also pass if every seed led to the same weather.
    EXPECT_GT(seen.size(), 1);
}

TEST_F(WeatherTest, AChangeThatIsBrokenOffLeavesNothingBehind) {
    SwitchTo("Shower", Seconds(10));
    Pass(2);
    SwitchTo("Breezy", Seconds(1));
    // Breezy has arrived after one second; the rest is for the last drops of the shower to die.
    Pass(5);
    EXPECT_EQ(Count<WeatherParticle>(), 0);
    EXPECT_EQ(Count<WeatherProfile>(), 1);
}

}  // namespace
}  // namespace zarn::view
