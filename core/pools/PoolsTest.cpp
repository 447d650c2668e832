/*
 * Tests the controller that pools whole objects, the pool whose idle components stay active, and
 * the pools of scratch collections. The components used here append a word to s_calls for each
 * call from a pool, so one string shows both the number and the order of the calls. Frames are run
 * by hand, because an object returned without the immediate flag becomes idle only in the late
 * update.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/pools/NotDeactivatedSceneComponentPool.h"
#include "core/pools/SceneObjectPoolController.h"
#include "core/testing/TestLog.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::Pair;

// Shared by Effect and Dot; the fixture clears it, as it would otherwise carry words from one test
// to the next.
std::string s_calls;

class Effect : public Component, public IReusable {
 public:
    // Writes "early" if the object is not active yet, so a "create" in an expected string also
    // shows that activation came first.
    void Create() override { s_calls += Object().IsActive() ? "create " : "early "; }
    void Destroy() override {
        s_calls += "destroy ";
        if (OnDestroy) OnDestroy();
    }
    // Lets a test act in the middle of a return, for example by returning another object or ending
    // the controller.
    std::function<void()> OnDestroy;
};

class Dot : public Component, public INotDeactivatedReusable {
 public:
    void PoolPrecreate() override { s_calls += "precreate "; }
    void PoolActivate() override { s_calls += "activate "; }
    void PoolDeactivate() override { s_calls += "deactivate "; }
};

class PoolsTest : public testing::Test {
 protected:
    PoolsTest() {
        s_calls.clear();
        m_templates.SetActive(false);
        // Differs from the default scale of 1, so that a test can see the template's scale being
        // restored.
        m_template.GetTransform().SetLocalScale(Vector3(2));
        m_template.AddComponent<Effect>();
    }
    SceneObject& Settings(std::vector<SceneObjectPool> pools) {
        SceneObject& settings = SceneObject::Create("settings", &m_templates.GetTransform());
        settings.AddComponent<SceneObjectPoolControllerSettings>().Pools = std::move(pools);
        return settings;
    }
    // Idle objects are parked as children of this parent, so its children are the idle ones of all
    // pools together.
    int Idle() { return m_pool.Parent().ChildCount(); }

    // Members are initialized in this order: the loop, the scenes and the log must exist before
    // the objects below are created.
    FrameLoop m_loop;
    Scenes m_scenes;
    TestLog m_log;
    SceneObject& m_templates = SceneObject::Create("templates");
    SceneObject& m_template = SceneObject::Create("Shot", &m_templates.GetTransform());
    SceneObject& m_world = SceneObject::Create("world");
    SceneObjectPoolController& m_pool =
        SceneObject::Create("ObjectPool").AddComponent<SceneObjectPoolController>();
};

TEST_F(PoolsTest, AnObjectIsReturnedInTheLateUpdateAndUsedAgain) {
    m_pool.Initiate();
    SceneObject& shot = *m_pool.Instantiate(m_template, {&m_world.GetTransform(), Vector3(1, 2, 3)});
    EXPECT_EQ(shot.Name, "Shot");
    EXPECT_EQ(shot.GetTransform().Position(), Vector3(1, 2, 3));
    shot.GetTransform().SetLocalScale(Vector3(7));

    m_pool.Destroy(shot);
    // The second return is ignored, since the first has already marked the object as not out;
    // hence a single "destroy" below.
    m_pool.Destroy(shot);
    EXPECT_FALSE(shot.IsActive());
    // The first object still waits for the late update, so another one has to be made.
    EXPECT_NE(m_pool.Instantiate(m_template, {}), &shot);
    m_loop.RunFrame();
    EXPECT_EQ(shot.Name, "Shot(Pool)");
    EXPECT_EQ(s_calls, "create create destroy ");

    EXPECT_EQ(m_pool.Instantiate(m_template, InstantiateLocation(&m_world.GetTransform())), &shot);
    EXPECT_EQ(shot.Name, "Shot(Unpooled)");
    EXPECT_TRUE(shot.IsActive());
    // Taking it again has replaced the 7 with the scale of the template.
    EXPECT_EQ(shot.GetTransform().LocalScale(), Vector3(2));
    EXPECT_EQ(s_calls, "create create destroy create ");
    EXPECT_THAT(m_pool.UsageStatistics(), ElementsAre(Pair("Shot", 2)));
    // In use 2, idle 0, at most 2 at a time, preload 0, taken 3 times. The arrow appears because 0
    // is less than 2.
    EXPECT_THAT(m_pool.Statistics(), testing::HasSubstr("Shot\t2\t0\t2\t0\t3 <<<<<"));
    EXPECT_TRUE(m_log.Entries.empty());
}

TEST_F(PoolsTest, SettingsLimitAndPreloadPools) {
    // The numbers are the limit in use, the idle ones kept, and the preload count. The entry
    // without a template is skipped, and the second one for the same template causes the one log
    // entry.
    SceneObject& settings = Settings({{&m_template, 2, 1, 3}, {nullptr, 1, 1, 1}, {&m_template, 9, 9, 9}});
    m_pool.Initiate(settings, 50);
    // Half of 3 is rounded up to 2, then cut to the pool size of 1.
    EXPECT_EQ(Idle(), 1);  // two are asked for, one is kept
    EXPECT_EQ(m_log.Entries.size(), 1u);
    EXPECT_THROW(m_pool.Initiate(settings, 50), ObjectPoolException);
    // Preloading tells the components nothing; they hear of it when the object is first taken.
    EXPECT_EQ(s_calls, "");

    // This takes the preloaded object and the next one is a new copy, which reaches the limit of
    // 2.
    SceneObject& first = m_pool.InstantiateStrictly(m_template, {});
    SceneObject& second = m_pool.InstantiateStrictly(m_template, {});
    EXPECT_EQ(m_pool.Instantiate(m_template, {}), nullptr);
    EXPECT_THROW(m_pool.InstantiateStrictly(m_template, {}), ObjectPoolException);

    const Live<SceneObject> surplus(&second);
    m_pool.Destroy(first, true);
    EXPECT_EQ(Idle(), 1);
    // The one idle place is taken by the first object, so this one is destroyed.
    m_pool.Destroy(second, true);
    m_loop.RunFrame();
    EXPECT_FALSE(surplus);
    EXPECT_EQ(Idle(), 1);
}

TEST_F(PoolsTest, OneFailureDoesNotStopTheOthers) {
    // A second Effect on the same object shows that it is still told after the first has thrown.
    m_template.AddComponent<Effect>();
    m_pool.Initiate();
    SceneObject& shot = *m_pool.Instantiate(m_template, {});
    SceneObject& other = *m_pool.Instantiate(m_template, {});
    // One that comes back while others do has its turn in the next frame.
    shot.GetComponent<Effect>()->OnDestroy = [&] {
        m_pool.Destroy(other);
        throw InvalidOperationException("broken");
    };
    s_calls.clear();
    m_pool.Destroy(shot);
    m_loop.RunFrame();
    EXPECT_EQ(s_calls, "destroy destroy ");
    EXPECT_EQ(Idle(), 1);
    // The warning about a return during the iteration and the exception.
    EXPECT_EQ(m_log.Entries.size(), 2u);
    m_loop.RunFrame();
    EXPECT_EQ(Idle(), 2);
}

TEST_F(PoolsTest, AnObjectThatIsDestroyedWhileItWaitsLeavesItsPlace) {
    m_pool.Initiate(Settings({{&m_template, 1}}), 100);
    SceneObject& shot = m_pool.InstantiateStrictly(m_template, {});
    m_pool.Destroy(shot);
    // The object vanishes between its return and the late update. It must still be taken off the
    // count, or the limit of 1 would block the pool for good.
    shot.DestroyNow();
    m_loop.RunFrame();
    EXPECT_NE(m_pool.Instantiate(m_template, {}), nullptr);
}

TEST_F(PoolsTest, TheControllerMayEndWhileObjectsComeBack) {
    m_pool.Initiate();
    const Live<SceneObject> first(m_pool.Instantiate(m_template, {}));
    const Live<SceneObject> second(m_pool.Instantiate(m_template, {}));
    // Ends the controller while it is telling the first object; the second is still in the list
    // being worked through and must be destroyed too.
    first->GetComponent<Effect>()->OnDestroy = [this] { m_pool.Dispose(); };
    m_pool.Destroy(*first);
    m_pool.Destroy(*second);
    m_loop.RunFrame();
    m_loop.RunFrame();
    EXPECT_FALSE(first || second);
}

TEST_F(PoolsTest, ObjectsFromElsewhereAreDestroyed) {
    const Live<SceneObject> stranger(&SceneObject::Create("stranger")), known(&SceneObject::Create("known"));
    // Meant for objects that may not come from a pool, so nothing is logged, unlike with Destroy
    // below.
    m_pool.DestroyUnknown(*known);
    EXPECT_TRUE(m_log.Entries.empty());
    m_pool.Destroy(*stranger);
    EXPECT_EQ(m_log.Entries.size(), 1u);
    m_loop.RunFrame();
    EXPECT_FALSE(stranger || known);
}

TEST_F(PoolsTest, WhatIsInUseAtTheEndIsDestroyedWhenItIsReturned) {
    const Live<SceneObject> shot(m_pool.Instantiate(m_template, {}));
    const Live<SceneObject> idle(m_pool.Instantiate(m_template, {}));
    m_pool.Destroy(*idle, true);
    // The idle object goes with the pool's parent, while the one in use stays until it is
    // returned.
    m_pool.Dispose();
    m_loop.RunFrame();
    EXPECT_TRUE(shot);
    EXPECT_FALSE(idle);
    m_pool.Destroy(*shot);
    m_loop.RunFrame();
    EXPECT_FALSE(shot);
    EXPECT_TRUE(m_log.Entries.empty());
}

TEST_F(PoolsTest, OtherThreadsAreRefused) {
    std::thread([this] { EXPECT_THROW(m_pool.State(), ObjectPoolException); }).join();
}

TEST_F(PoolsTest, IdleComponentsStayActive) {
    SceneObject& original = SceneObject::Create("Dot", &m_templates.GetTransform());
    original.AddComponent<Dot>();
    // Pop makes at least one component when none is left, so an extension of 0 is refused.
    EXPECT_THROW(NotDeactivatedSceneComponentPool<Dot>(0, 0, original, m_world.GetTransform()),
                 ArgumentOutOfRangeException);
    NotDeactivatedSceneComponentPool<Dot> pool(0, 3, original, m_world.GetTransform(), {.Position = kUp});
    Dot& dot = pool.Pop();
    // Three are made, but the one handed out at once is only activated; the two that wait are told
    // of their precreation.
    EXPECT_EQ(s_calls, "precreate precreate activate ");
    EXPECT_EQ(m_world.GetTransform().ChildCount(), 3);
    dot.GetTransform().SetLocalPosition(kRight);
    dot.GetTransform().SetLocalScale(Vector3(5));
    pool.Push(dot);
    EXPECT_TRUE(dot.Object().IsActive());
    EXPECT_EQ(dot.GetTransform().LocalPosition(), kUp);
    // Push resets the position alone.
    EXPECT_EQ(dot.GetTransform().LocalScale(), Vector3(5));
    EXPECT_EQ(&pool.Pop(), &dot);
}

TEST(ScratchPoolsTest, CollectionsComeBackEmptyWithTheirMemory) {
    ListParameterPool<int> lists(0, 8, 2);
    std::vector<int> list = lists.Pop();
    EXPECT_EQ(list.capacity(), 8u);
    list.assign(100, 1);
    const int* const memory = list.data();
    lists.Push(std::move(list));
    lists.Push({});
    lists.Push({});
    EXPECT_EQ(lists.Count(), 2);
    // Two of the three lists were kept. An empty one comes out here, and then the first, whose 100
    // ints leave room enough for 32 without new memory.
    lists.Pop();
    list = lists.Pop(32);
    EXPECT_TRUE(list.empty());
    EXPECT_EQ(list.data(), memory);
    EXPECT_EQ(lists.Pop(32).capacity(), 32u);

    HashSetParameterPool<int> sets(1);
    sets.Push({1, 2});
    EXPECT_TRUE(sets.Pop().empty());
}

}  // namespace
}  // namespace zarn
