#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/input/UserInput.h"
#include "platform/window/Screen.h"

namespace zarn {

EXCEPTION(NoDisplayException, InvalidOperationException);

/// A window on the desktop. It hands what the user does to the input, follows the size of the screen, and
/// shows what is drawn.
class Window {
 public:
    /// Throws NoDisplayException where no window can be had.
    Window(const std::string& title, Screen& screen, UserInput& input);
    ~Window();
    Window(const Window&) = delete;

    /// Into the clipboard; says whether it could be put there.
    static bool CopyText(const std::string& text);

    /// How often the display shows a new picture in a second; 0 where it does not tell.
    int RefreshRate() const { return m_refreshRate; }
    /// Takes what has happened since the last call; false once the user has closed the window.
    bool TakeEvents();
    /// Draws the cameras and the user interface into the window; nothing while nobody can see it.
    void Draw();

    Event<bool> FocusChanged;
    Event<bool> Paused;  // the window is put away, or back

 private:
    struct Handles;
    /// Its place is a part of the screen from the upper left corner. A number is free while it has no id.
    struct Finger {
        std::optional<std::int64_t> Id;
        Vector2 Place{0};
    };

    /// For a display without OpenGL.
    void DrawPlain();
    void TakeKey(int key, bool isDown);
    /// What a letter does together with the control key; false where it does nothing.
    bool TakeShortcut(int key);
    void TakePointer(PointerInput::Kind what, int id, int x, int y);
    void TakeFinger(PointerInput::Kind what, std::int64_t id, Vector2 place);
    void LoseFingers();

    int m_refreshRate = 0;
    Screen& m_screen;
    UserInput& m_input;
    std::unique_ptr<Handles> m_handles;
    Vector2 m_mousePosition{0};     // of the latest event, which the input has not taken yet
    std::vector<Finger> m_fingers;  // by their numbers
};

}  // namespace zarn
