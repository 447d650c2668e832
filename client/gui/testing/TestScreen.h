#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/app/testing/TestApp.h"
#include "client/gui/elements/UI.h"
#include "core/testing/TestLog.h"
#include "platform/ui/Canvas.h"

namespace zarn {

/// Fails where an active text or button lies outside the screen, or a text is too long for its place.
void ExpectAllInPlace();
/// Fails where something lies over a part of a text: another text, or a picture of the same screen.
void ExpectNothingWrittenOver();

/// GuiTest::LookAt, but for thumbs and covered texts, for a test with a client of its own: what hangs over a
/// battlefield goes below its panels. `expectMore` is called at each size.
void LookAtScreen(Platform& platform, std::string_view name,
                  const std::function<void()>& expectMore = nullptr);

/// A client with English texts and the game's look, and a scene with what InstallSceneGui gives it. A test
/// binds more into `Scene`, calls Start, and then acts as a player would. Nothing may log an error that it
/// does not take.
class GuiTest : public testing::Test {
 protected:
    GuiTest();
    ~GuiTest() override;

    void Start() { Scene.Start(); }
    template <class T>
    T& Get() {
        return *Scene.Resolve<T>();
    }
    /// A copy of the template, with its services.
    SceneObject& Make(std::string_view templateName, Transform& parent = UI::Root());
    /// A copy of a template that the test brings, with its services.
    SceneObject& MakeFrom(std::string_view json);
    template <class T>
    T& Make(std::string_view templateName) {
        return *Live(Make(templateName).GetComponent<T>());
    }

    void Wait(double seconds);
    /// The object of that name that can be seen; null for none.
    static SceneObject* Find(std::string_view name);
    static Vector2 MiddleOf(std::string_view name);
    void Press(Vector2 point, int pointer = 0);
    void Release(Vector2 point, int pointer = 0);
    void Tap(Vector2 point);
    void Tap(std::string_view name) { Tap(MiddleOf(name)); }
    void PressBack();
    /// Those of all active labels, without tags.
    static std::vector<std::string> ShownTexts();
    /// The errors that were logged since the last call.
    std::vector<std::string> TakeErrors();

    /// Has all in place at any of the usual sizes, and what can be pressed large enough for a thumb. Where
    /// the variable GUI_PICTURES names a folder, it also draws them there, as `<name>-<width>x<height>.png`.
    void LookAt(std::string_view name);

    TestLog Log;
    TestApp App{FrameLoop::RealTime::Frames};
    Container Scene{&App.Services};
};

}  // namespace zarn
