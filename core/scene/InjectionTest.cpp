/*
 * Binds services to copies of a template and checks when the copy is made, where it is placed and
 * that each way of resolving it gives the same object. The last test follows a pool of such copies
 * through spawn and despawn with handlers that note their calls or throw.
 */
#include <gtest/gtest.h>

#include "core/pools/GoPoolWithParentTransform.h"
#include "core/scene/InjectionBindExtensions.h"
#include "core/testing/TestLog.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

class IRadio {
 public:
    virtual ~IRadio() = default;
};

class Radio : public Component, public IRadio {
 public:
    using Interfaces = Types<IRadio>;
};

class InjectionTest : public testing::Test {
 protected:
    InjectionTest() { m_template.AddComponent<Radio>(); }

    FrameLoop m_loop;
    Scenes m_scenes;
    SceneObject& m_template = SceneObject::Create("Radio");
    SceneObject& m_room = SceneObject::Create("room");
    // Taken from the room, so it has to be declared after it.
    Transform& m_place = m_room.GetTransform();
    Container m_container;
};

TEST_F(InjectionTest, ATemplateIsCopiedWhenItsServiceIsFirstNeeded) {
    int made = 0;
    BindFromNewTemplateAsSingle<IRadio, Radio>(m_container, m_template, m_place, [&](Radio&) { ++made; });
    // Binding alone copies nothing; the first Resolve does, and the second gets the same copy.
    EXPECT_EQ(m_place.ChildCount(), 0);
    const auto radio = m_container.Resolve<IRadio>();
    EXPECT_EQ(m_container.Resolve<IRadio>(), radio);
    EXPECT_EQ(m_place.ChildCount(), 1);
    EXPECT_EQ(made, 1);
}

TEST_F(InjectionTest, ATemplateIsCopiedAtOnce) {
    Radio& radio = BindInstantiateTemplateAsSingle<IRadio, Radio>(m_container, m_template, m_place);
    EXPECT_EQ(&radio.Object(), &m_place.Child(0).Object());
    EXPECT_EQ(m_container.Resolve<IRadio>().get(), &radio);

    // A container of its own, since the first one has IRadio bound already.
    Container other;
    Radio& second = BindInterfacesAndSelfToInstantiateTemplateAsSingle<Radio>(other, m_template, m_place);
    EXPECT_EQ(other.Resolve<IRadio>().get(), &second);
    EXPECT_EQ(other.Resolve<Radio>().get(), &second);
}

TEST_F(InjectionTest, OwnersFollowTheirPoolAndMayFail) {
    using Pool = GoPoolWithParentTransform<Radio>;
    TestLog log;
    BindComponentPool<Pool>(m_container, {.Template = m_template});
    const auto pool = m_container.Resolve<Pool>();
    std::string steps;
    pool->OnSpawnHandler = [&] { steps += "spawn "; };
    // The exception is logged, and the item handler is called all the same.
    pool->OnDespawnHandler = [&] { throw InvalidOperationException("broken"); };
    pool->OnDespawnItemHandler = [&](Radio& radio) {
        // Writes "despawn" only if the object is already inactive when the handler is called.
        steps += radio.Object().IsActive() ? "late" : "despawn";
    };

    Radio& radio = pool->Spawn(m_place);
    EXPECT_EQ(radio.GetTransform().Parent(), &m_place);
    // Adds neither a step nor a log entry.
    pool->Despawn(nullptr);
    pool->Despawn(&radio);
    EXPECT_EQ(steps, "spawn despawn");
    EXPECT_EQ(log.Entries.size(), 1u);
}

}  // namespace
}  // namespace zarn
