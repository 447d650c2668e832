/*
 * Sets up a loop, a screen, input, scenes and an event system, with one canvas that elements are
 * added to. The pointer helpers pass an input on and then run one frame, so a test can check the
 * outcome right after the call.
 */
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/input/UserInput.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/EventSystem.h"
#include "platform/window/Screen.h"

namespace zarn {

/// A screen of 1000 x 500 pixels with a canvas whose units are pixels.
class UiTest : public testing::Test {
 protected:
    UiTest() {
        m_canvas.ReferenceSize = {1000, 500};
        // ReferenceSize is a plain field, so the canvas must be fitted again. Screen and reference
        // are now equal, which makes one unit one pixel.
        m_canvas.Fit();
    }

    /// An element with its lower left corner at a point of the screen.
    template <class T>
    T& Add(const Rect& rect, Transform* parent = nullptr) {
        SceneObject& object = SceneObject::Create(std::string(Named::TypeNameOf<T>()),
                                                  parent ? parent : &m_canvas.GetTransform());
        RectTransform& transform = RectOf(object);
        // With anchors and pivot at the lower left, {10, 20, 100, 50} on the canvas covers x from
        // 10 to 110 and y from 20 to 70.
        transform.SetAnchors({0, 0});
        transform.SetPivot({0, 0});
        transform.SetAnchoredPosition({rect.X, rect.Y});
        transform.SetSizeDelta({rect.Width, rect.Height});
        return object.AddComponent<T>();
    }

    static constexpr int kMouse = -1;
    void Press(Vector2 point, int pointer = kMouse) {
        m_input.PointerDown(pointer, point);
        m_loop.RunFrame();
    }
    void Move(Vector2 point, int pointer = kMouse) {
        m_input.PointerMove(pointer, point);
        m_loop.RunFrame();
    }
    void Release(Vector2 point, int pointer = kMouse) {
        m_input.PointerUp(pointer, point);
        m_loop.RunFrame();
    }
    void Click(Vector2 point) {
        Press(point);
        Release(point);
    }

    FrameLoop m_loop;
    Screen m_screen{1000, 500};
    UserInput m_input;
    Scenes m_scenes;
    EventSystem m_events;
    // Declared last because members are made in this order, and a canvas asks for the current
    // screen as soon as it is enabled.
    Canvas& m_canvas = SceneObject::Create<RectTransform>("Canvas").AddComponent<Canvas>();
};

}  // namespace zarn
