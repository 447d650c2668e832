#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "platform/math/Math.h"
#include "platform/reactive/Event.h"
#include "platform/values/Ambient.h"

namespace zarn {

/// The keys that do something. Characters arrive as text.
enum class Key {
    Escape,
    Enter,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    Tab,
    F8,
    Shift,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Count
};

/// A finger or a mouse button did something. Touches have the numbers 0 and up; the buttons of the mouse are
/// -1 (left), -2 (right) and -3 (middle), and its plain movement is that of -1.
struct PointerInput {
    enum class Kind { Down, Move, Up, Lost, Scroll } What;
    int PointerId;
    Vector2 Position;   // in pixels from the lower left corner of the screen
    Vector2 Scroll{0};  // notches of the wheel, upwards and to the right
};

struct KeyInput {
    zarn::Key Key;
    bool IsDown;
};

struct TextInput {
    std::string Text;
};

/// What the user does. The window hands it in, and so may a test; it takes effect at the start of the next
/// frame. On a phone, the back key is Escape.
class UserInput : public Ambient<UserInput> {
 public:
    static constexpr const char* AmbientName = "input";

    UserInput();

    void PointerDown(int id, Vector2 position) { Add(PointerInput{PointerInput::Kind::Down, id, position}); }
    void PointerMove(int id, Vector2 position) { Add(PointerInput{PointerInput::Kind::Move, id, position}); }
    void PointerUp(int id, Vector2 position) { Add(PointerInput{PointerInput::Kind::Up, id, position}); }
    /// The player has left the game with it down. What it held ends, and nothing counts as pressed.
    void PointerLost(int id, Vector2 position) { Add(PointerInput{PointerInput::Kind::Lost, id, position}); }
    /// The pointer leaves the screen, so that the next press does not count as the second of two.
    void PointerAway(int id) { PointerMove(id, {-1000, -1000}); }
    void Scroll(Vector2 position, Vector2 amount) {
        Add(PointerInput{PointerInput::Kind::Scroll, -1, position, amount});
    }
    void KeyDown(Key key) { Add(KeyInput{key, true}); }
    void KeyUp(Key key) { Add(KeyInput{key, false}); }
    void Type(std::string_view text) { Add(TextInput{std::string(text)}); }

    /// Whether the key was pressed in this frame.
    bool WentDown(Key key) const { return m_wentDown[static_cast<int>(key)]; }
    bool IsDown(Key key) const { return m_isDown[static_cast<int>(key)]; }
    /// Whether any key, button or finger went down in this frame.
    bool AnythingWentDown() const { return m_pointerWentDown || m_wentDown != Keys{}; }
    /// Whether what changes now may be the user's own doing, which the screen shows in the next frame at the
    /// latest.
    bool IsActing() const;
    /// What he has done before takes effect only now, such as a tap that might have become a double one.
    void ActNow();
    /// Where a finger or the mouse was last.
    Vector2 PointerPosition() const { return m_pointerPosition; }
    /// Whether that was the mouse.
    bool IsMouse() const { return m_isMouse; }

    /// Raised one after another at the start of a frame.
    Event<const PointerInput&> Pointer;
    Event<const KeyInput&> KeyChanged;
    Event<const TextInput&> Typed;

 private:
    using Something = std::variant<PointerInput, KeyInput, TextInput>;
    using Keys = std::array<bool, static_cast<int>(Key::Count)>;

    void Add(Something something) { m_waiting.push_back(std::move(something)); }
    void RunFrame();
    void Take(const PointerInput& input);
    void Take(const KeyInput& input);
    void Take(const TextInput& input) { Typed.RaiseGuarded("A handler of typed text failed", input); }

    std::vector<Something> m_waiting, m_taken;
    Keys m_wentDown{}, m_isDown{};
    Vector2 m_pointerPosition{0};
    bool m_isMouse = false;
    bool m_pointerWentDown = false;
    int m_actingFrame = -2;
    Subscription m_everyFrame;
};

}  // namespace zarn
