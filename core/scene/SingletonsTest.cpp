/*
 * Follows singleton components from creation through scene loads to their end, and checks the
 * routines, names and settings that build on the same scene objects. The test classes write each
 * hook call into one shared list, which the fixture empties before every test. Frames are run by
 * hand, because start hooks, scene changes and delayed destruction need them.
 */
#include "core/scene/Singletons.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/scene/Names.h"
#include "core/scene/SettingsAssetSingleton.h"
#include "core/testing/TestLog.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

using testing::ElementsAre;

std::vector<std::string> s_log;

template <class Base>
class Noting : public Base {
 protected:
    void OnSingletonAwake() override { s_log.push_back("awake"); }
    void OnSingletonStart() override { s_log.push_back("start"); }
    // The instance must still be there while this hook runs; "late" would show that it was cleared
    // too early.
    void OnSingletonDestroy() override { s_log.push_back(Base::Instance() ? "end" : "late"); }
};

class Player : public Noting<SceneComponentSingleton<Player>> {};

class Stage : public Noting<SceneComponentSceneSingleton<Stage>> {};

struct Motor {
    int Strength = 5;
};
// Motor is no base of this class, so the instance comes from CreateInstance. It is a member of the
// component and is gone together with it.
class MotorOwner : public SceneComponentSingleton<MotorOwner, Motor> {
 private:
    Motor* CreateInstance() override { return &m_motor; }
    Motor m_motor;
};

struct Palette {
    // Errors show the full name, while the asset is looked up under the short one, "Palette".
    static constexpr std::string_view ClassName = "Holmvik.Palette";
};

class SingletonsTest : public testing::Test {
 protected:
    SingletonsTest() {
        s_log.clear();
        m_scenes.Register("next", [](Scene&) {});
    }
    template <class T>
    static SceneObject& Make() {
        SceneObject& object = SceneObject::Create("object");
        object.AddComponent<T>();
        return object;
    }

    FrameLoop m_loop;
    Scenes m_scenes;
};

TEST_F(SingletonsTest, TheFirstOneOutlivesItsSceneAndLaterOnesGo) {
    Make<Player>();
    const Player* first = Player::Instance();
    ASSERT_TRUE(first);
    m_scenes.Load("next");
    m_loop.RunFrame();
    // The second Player asks for its own destruction as it is created, but its object lasts until
    // the frame ends. The Live reference can therefore be taken here and is empty after the frame.
    const Live<SceneObject> second(&Make<Player>());
    m_loop.RunFrame();
    EXPECT_EQ(Player::Instance(), first);
    EXPECT_FALSE(second);
    // The later Player adds nothing: its hooks are not called, as it never became the singleton.
    EXPECT_THAT(s_log, ElementsAre("awake", "start"));

    Player::Instance()->Object().DestroyNow();
    EXPECT_EQ(Player::Instance(), nullptr);
    EXPECT_EQ(s_log.back(), "end");
}

TEST_F(SingletonsTest, ASceneSingletonEndsWithItsScene) {
    Make<Stage>();
    m_loop.RunFrame();
    m_scenes.Load("next");
    m_loop.RunFrame();
    EXPECT_EQ(Stage::Instance(), nullptr);
    EXPECT_THAT(s_log, ElementsAre("awake", "start", "end"));
    // The end of the first Stage cleared the shared pointers, so a new one can take its place.
    Make<Stage>();
    EXPECT_TRUE(Stage::Instance());
}

TEST_F(SingletonsTest, TheInstanceMayBeAnObjectOfItsOwn) {
    EXPECT_EQ(MotorOwner::Instance(), nullptr);
    Make<MotorOwner>();
    EXPECT_EQ(MotorOwner::Instance()->Strength, 5);
}

TEST_F(SingletonsTest, RoutinesRunForOthers) {
    // No starter has been made yet.
    EXPECT_THROW(TimedRoutineStarterSingleton::Start([]() -> Routine { co_return; }()),
                 NullReferenceException);
    Make<TimedRoutineStarterSingleton>();
    int steps = 0;
    // The counter is passed as a parameter and not captured: the lambda is a temporary that is
    // gone after this statement, while the routine keeps its own copy of the reference.
    const RoutineHandle handle = TimedRoutineStarterSingleton::Start([](int& count) -> Routine {
        for (;; ++count) co_yield RoutineWait::NextFrame();
    }(steps));
    m_loop.RunFrame();
    m_loop.RunFrame();
    TimedRoutineStarterSingleton::Stop(handle);
    TimedRoutineStarterSingleton::Stop(nullptr);
    m_loop.RunFrame();
    // Start runs up to the first yield with the count at 0, and two frames raise it to 2. The
    // third comes after Stop and adds nothing.
    EXPECT_EQ(steps, 2);
}

TEST_F(SingletonsTest, ObjectsHaveNamesUntilTheyAreDestroyed) {
    const Live<SceneObject> object(&Make<Player>());
    const Live<Component> component(Player::Instance());
    EXPECT_EQ(ToEngineObjectNameNullable(object), "object");
    EXPECT_EQ(ToEngineSceneObjectNameNullable(component), "object");
    EXPECT_EQ(ToTypeNameNullable(component.Get()), "Player");
    EXPECT_EQ(Cast<Player>(component.Get()), Player::Instance());
    EXPECT_EQ(Cast<Stage>(nullptr), nullptr);
    // The object is a Player, so the cast to another class throws, while null above passes through
    // as null.
    EXPECT_THROW(Cast<Stage>(component.Get()), InvalidCastException);
    object->DestroyNow();
    EXPECT_EQ(ToEngineObjectNameNullable(object), "null");
    EXPECT_EQ(ToEngineSceneObjectNameNullable(component), "null");
    // The Live reference gives null after the destruction, so no dead object is asked for its
    // class.
    EXPECT_EQ(ToTypeNameNullable(component.Get()), "null");
}

TEST_F(SingletonsTest, SettingsComeWithTheApplication) {
    TestLog log;
    BuiltInResources resources;
    EXPECT_EQ(SettingsAssetSingleton<Palette>::Instance(), nullptr);
    EXPECT_THAT(log.Entries,
                ElementsAre("E Holmvik.Palette::SettingsAsset instance not found in Resources folder"));
    const auto registration = BuiltInResources::Asset("Palette", [] { return std::make_shared<Palette>(); });
    const auto palette = SettingsAssetSingleton<Palette>::Instance();
    EXPECT_TRUE(palette);
    // The maker would build a new Palette on each call, so equal pointers show that the second
    // load did not run it again.
    EXPECT_EQ(SettingsAssetSingleton<Palette>::Instance(), palette);
}

}  // namespace
}  // namespace zarn
