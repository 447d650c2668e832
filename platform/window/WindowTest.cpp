#include "platform/window/Window.h"

#include <SDL2/SDL.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstring>

#include "platform/reactive/Event.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {
namespace {

class WindowTest : public testing::Test, public EventListener {
 protected:
    WindowTest() {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
        m_input.Pointer.Add(this, &WindowTest::Note);
    }
    void Note(const PointerInput& input) { m_log.push_back(input); }
    void Push(SDL_Event event) { SDL_PushEvent(&event); }
    void PushFinger(Uint32 type, SDL_FingerID finger, float x) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = finger;
        event.tfinger.x = x;
        Push(event);
    }

    FrameLoop m_loop;
    Scenes m_scenes;
    Screen m_screen{400, 200};
    UserInput m_input;
    std::vector<PointerInput> m_log;
};

TEST_F(WindowTest, HandsOnWhatTheUserDoes) {
    Window window("Test", m_screen, m_input);
    SDL_Event event{};
    event.type = SDL_MOUSEBUTTONDOWN;
    event.button.button = SDL_BUTTON_RIGHT;
    event.button.x = 10;
    event.button.y = 0;
    Push(event);
    PushFinger(SDL_FINGERDOWN, 77, 0.5f);
    PushFinger(SDL_FINGERDOWN, 78, 0.5f);
    PushFinger(SDL_FINGERUP, 77, 0.5f);
    PushFinger(SDL_FINGERDOWN, 79, 0.25f);
    event = {};
    event.type = SDL_KEYDOWN;
    event.key.keysym.sym = SDLK_AC_BACK;
    Push(event);

    EXPECT_TRUE(window.TakeEvents());
    EXPECT_TRUE(m_log.empty());  // it comes with the next frame
    m_loop.RunFrame();
    ASSERT_EQ(m_log.size(), 5u);
    EXPECT_EQ(m_log[0].PointerId, -2);
    EXPECT_EQ(m_log[0].Position, Vector2(10, 199));
    EXPECT_EQ(m_log[1].PointerId, 0);
    EXPECT_EQ(m_log[2].PointerId, 1);
    EXPECT_EQ(m_log[3].PointerId, 0);
    EXPECT_EQ(m_log[4].PointerId, 0);
    EXPECT_EQ(m_log[4].Position.x, 100);
    EXPECT_TRUE(m_input.WentDown(Key::Escape));
    m_loop.RunFrame();
    EXPECT_FALSE(m_input.WentDown(Key::Escape));

    window.Draw();
    event = {};
    event.type = SDL_QUIT;
    Push(event);
    EXPECT_FALSE(window.TakeEvents());
}

TEST_F(WindowTest, WhoLeavesTheGameHasNoFingerOnItAfterwards) {
    Window window("Test", m_screen, m_input);
    for (const SDL_FingerID finger : {77, 78}) PushFinger(SDL_FINGERDOWN, finger, 0.25f);
    PushFinger(SDL_FINGERMOTION, 78, 0.5f);
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    Push(event);
    PushFinger(SDL_FINGERUP, 77, 0.75f);  // the other one is lifted elsewhere
    PushFinger(SDL_FINGERDOWN, 79, 0);
    window.TakeEvents();
    m_loop.RunFrame();

    using enum PointerInput::Kind;
    std::vector<std::tuple<PointerInput::Kind, int, float>> seen;
    for (const PointerInput& input : m_log) seen.emplace_back(input.What, input.PointerId, input.Position.x);
    EXPECT_THAT(seen, testing::ElementsAre(std::tuple(Down, 0, 100), std::tuple(Down, 1, 100),
                                           std::tuple(Move, 1, 200), std::tuple(Lost, 0, 100),
                                           std::tuple(Lost, 1, 200), std::tuple(Down, 0, 0)));
}

class CountingGraphic final : public Graphic {
 public:
    void Draw(Painter&) override { ++Count; }
    int Count = 0;
};

TEST_F(WindowTest, DrawsNothingWhileItIsPutAway) {
    Window window("Test", m_screen, m_input);
    SceneObject& canvas = SceneObject::Create<RectTransform>("Canvas");
    canvas.AddComponent<Canvas>();
    const auto& graphic =
        SceneObject::Create<RectTransform>("Graphic", &canvas.GetTransform()).AddComponent<CountingGraphic>();
    SDL_Window* handle = nullptr;
    for (Uint32 id = 1; !handle; ++id) handle = SDL_GetWindowFromID(id);
    const auto isDrawnAfter = [&](void (*change)(SDL_Window*)) {
        change(handle);
        const int before = graphic.Count;
        window.Draw();
        return graphic.Count > before;
    };
    EXPECT_FALSE(isDrawnAfter(&SDL_HideWindow));
    EXPECT_TRUE(isDrawnAfter(&SDL_ShowWindow));
}

TEST_F(WindowTest, TheWheelTurnsWhereTheMouseHasJustMoved) {
    Window window("Test", m_screen, m_input);
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    event.motion.x = 30;
    Push(event);
    event = {};
    event.type = SDL_MOUSEWHEEL;
    Push(event);
    window.TakeEvents();
    m_loop.RunFrame();
    EXPECT_EQ(m_log.back().Position, Vector2(30, 199));
}

TEST_F(WindowTest, ASelectedTextIsCopiedCutAndPasted) {
    Window window("Test", m_screen, m_input);
    EventSystem events;
    SceneObject& canvas = SceneObject::Create<RectTransform>("Canvas");
    canvas.AddComponent<Canvas>();
    InputField& field =
        SceneObject::Create<RectTransform>("Field", &canvas.GetTransform()).AddComponent<InputField>();
    field.MakePlain();
    const auto press = [&](std::string_view letters, bool isRussian = false) {
        for (const char letter : letters) {
            SDL_Event event{};
            event.type = SDL_KEYDOWN;
            event.key.keysym.mod = KMOD_LCTRL;
            event.key.keysym.scancode = static_cast<SDL_Scancode>(SDL_SCANCODE_A + letter - 'a');
            event.key.keysym.sym = isRussian ? 0x43c : letter;
            Push(event);
            if (!isRussian) continue;
            event = {};
            event.type = SDL_TEXTINPUT;
            std::strcpy(event.text.text, "м");
            Push(event);
        }
        window.TakeEvents();
        m_loop.RunFrame();
        return field.GetText();
    };
    const std::string text = "Grüße, 太郎";
    field.SetText(text);
    field.Activate();
    SDL_SetClipboardText("older");
    EXPECT_EQ(press("acv"), text);
    EXPECT_EQ(press("v"), text + text);
    EXPECT_EQ(press("ax"), "");
    EXPECT_EQ(press("cxv"), text + text);  // nothing is selected
    EXPECT_EQ(press("axvv", true), text + text + text + text);
}

TEST_F(WindowTest, KeepsItsPictureWhileThereIsNothingToDraw) {
    Window window("Test", m_screen, m_input);
    SceneObject& canvas = SceneObject::Create<RectTransform>("Canvas");
    canvas.AddComponent<Canvas>();
    SceneObject& image = SceneObject::Create<RectTransform>("Image", &canvas.GetTransform());
    RectOf(image).Fill();
    image.AddComponent<Image>().Color = {1, 1, 1, 1};
    const auto middleOfWindow = [] {
        SDL_Window* shown = nullptr;
        for (Uint32 id = 1; !shown; ++id) shown = SDL_GetWindowFromID(id);
        const SDL_Surface* const surface = SDL_GetWindowSurface(shown);
        const auto* row = static_cast<const Uint8*>(surface->pixels) + surface->h / 2 * surface->pitch;
        return static_cast<int>(row[surface->w / 2 * surface->format->BytesPerPixel]);
    };
    window.Draw();
    EXPECT_EQ(middleOfWindow(), 255);
    canvas.SetActive(false);
    window.Draw();
    EXPECT_EQ(middleOfWindow(), 255);
}

}  // namespace
}  // namespace zarn
