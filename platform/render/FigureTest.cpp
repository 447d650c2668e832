/*
 * Checks that a figure's joints give the same heights whether they are kept as plain places or
 * have become scene objects, and that a copy goes its own way. FindNamed turns joints into
 * objects. Whether it runs before or after SceneObject::Copy therefore decides which kind the copy
 * starts with.
 */
#include "platform/render/Figure.h"

#include <gtest/gtest.h>

#include "platform/animation/Animation.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

/// A body that stands 1 above the ground, with an arm 1 further up, which a clip lifts by 2.
class FigureTest : public testing::Test {
 protected:
    FigureTest() {
        const auto build = std::make_shared<Figure::Build>(
            std::vector<Figure::Joint>{{"Body", -1, {.Position = kUp}}, {"Arm", 0, {.Position = kUp}}},
            std::make_shared<Mesh>(Mesh::MakeBox(Vector3(1))));
        // The whole box hangs on joint 1, the arm.
        build->Shape->Joints.assign(build->Shape->Vertices.size(), 1);
        SceneObject& model = SceneObject::Create("Model", &m_soldier.GetTransform());
        model.AddComponent<Figure>().SetBuild(build);
        const auto lift = std::make_shared<AnimationClip>("Lift", 1.0f);
        // The path counts from the soldier, which carries the Animation: Model is a real object,
        // the rest are joints. Height 3 above the body, itself at 1, makes 4.
        lift->Tracks.push_back({.Path = "Model/Body/Arm", .Y = AnimationCurve::Constant(3)});
        m_soldier.AddComponent<Animation>().AddClip(lift);
    }

    static std::vector<float> Heights(const SceneObject& soldier) {
        std::vector<float> heights;
        // The fourth column of a matrix holds its translation.
        for (const Matrix& place : soldier.GetComponentInChildren<Figure>()->JointsInWorld())
            heights.push_back(place[3].y);
        return heights;
    }
    static void Lift(const SceneObject& soldier) {
        soldier.GetComponent<Animation>()->Play("Lift");
        // Puts the pose on at once, without a frame having to pass.
        soldier.GetComponent<Animation>()->Sample();
    }

    FrameLoop m_loop;
    Scenes m_scenes;
    SceneObject& m_soldier = SceneObject::Create("Soldier");
};

TEST_F(FigureTest, AClipMovesAJointBeforeAndAfterItIsASceneObject) {
    const SceneObject &soldier = m_soldier, &other = SceneObject::Copy(m_soldier);
    EXPECT_EQ(Heights(m_soldier), (std::vector<float>{1, 2}));
    const SceneObject& arm = *FindNamed(m_soldier.GetTransform(), "Arm");
    EXPECT_EQ(arm.GetTransform().Parent()->Object().Name, "Body");
    // The first now moves by objects, the second still by plain places.
    for (const SceneObject* one : {&soldier, &other}) {
        Lift(*one);
        EXPECT_EQ(Heights(*one), (std::vector<float>{1, 4}));
    }
    EXPECT_EQ(arm.GetTransform().Position().y, 4);
    EXPECT_EQ(FindNamed(m_soldier.GetTransform(), "Arm"), &arm);
    EXPECT_EQ(FindNamed(m_soldier.GetTransform(), "Tail"), nullptr);
}

TEST_F(FigureTest, WhatHappensToAJointsObjectShowsInItsOwnFigure) {
    FindNamed(m_soldier.GetTransform(), "Arm");
    const SceneObject& copy = SceneObject::Copy(m_soldier);
    SceneObject& body = *FindNamed(copy.GetTransform(), "Body");
    body.GetTransform().SetLocalPosition(kUp * 5.0f);
    EXPECT_EQ(Heights(copy), (std::vector<float>{5, 6}));
    body.SetActive(false);
    // Hidden joints have a matrix of zeros, and the arm goes with the body.
    EXPECT_EQ(Heights(copy), (std::vector<float>{0, 0}));
    EXPECT_EQ(Heights(m_soldier), (std::vector<float>{1, 2}));
}

}  // namespace
}  // namespace zarn
