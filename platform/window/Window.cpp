#include "platform/window/Window.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "platform/draw/KeptLayer.h"
#include "platform/render/Graphics.h"
#include "platform/ui/UiTree.h"
#include "platform/ui/controls/InputField.h"

namespace zarn {
namespace {

constexpr std::pair<SDL_Keycode, Key> kKeys[] = {{SDLK_ESCAPE, Key::Escape},
                                                 {SDLK_AC_BACK, Key::Escape},
                                                 {SDLK_RETURN, Key::Enter},
                                                 {SDLK_KP_ENTER, Key::Enter},
                                                 {SDLK_DELETE, Key::Delete},
                                                 {SDLK_LEFT, Key::Left},
                                                 {SDLK_BACKSPACE, Key::Backspace},
                                                 {SDLK_RIGHT, Key::Right},
                                                 {SDLK_UP, Key::Up},
                                                 {SDLK_DOWN, Key::Down},
                                                 {SDLK_HOME, Key::Home},
                                                 {SDLK_END, Key::End},
                                                 {SDLK_TAB, Key::Tab},
                                                 {SDLK_F8, Key::F8},
                                                 {SDLK_LSHIFT, Key::Shift},
                                                 {SDLK_RSHIFT, Key::Shift},
                                                 {SDLK_1, Key::Digit1},
                                                 {SDLK_2, Key::Digit2},
                                                 {SDLK_3, Key::Digit3},
                                                 {SDLK_4, Key::Digit4},
                                                 {SDLK_KP_1, Key::Digit1},
                                                 {SDLK_KP_2, Key::Digit2},
                                                 {SDLK_KP_3, Key::Digit3},
                                                 {SDLK_KP_4, Key::Digit4}};

/// What a key does together with Control. Where its letter is not Latin, that of an American keyboard counts.
SDL_Keycode ShortcutOf(const SDL_Keysym& key) {
    constexpr SDL_Keycode kFirstGreekLetter = 0x370;
    const bool isLetter = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
    return isLetter && key.sym >= kFirstGreekLetter ? SDLK_a + (key.scancode - SDL_SCANCODE_A) : key.sym;
}

int PointerOfButton(int button) {
    return button == SDL_BUTTON_LEFT ? -1 : button == SDL_BUTTON_RIGHT ? -2 : -3;
}

}  // namespace

struct Window::Handles {
    SDL_Window* Window = nullptr;
    SDL_GLContext Context = nullptr;
    Subscription UseOfContext;
    KeptLayer Layer;

    void Open(const std::string& title, const Screen& screen, Uint32 flags) {
        Window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                  screen.Width(), screen.Height(), SDL_WINDOW_RESIZABLE | flags);
    }

    bool OpenWithGraphics(const std::string& title, const Screen& screen) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);  // a camera may draw straight into the window
        Open(title, screen, SDL_WINDOW_OPENGL);
        Context = Window ? SDL_GL_CreateContext(Window) : nullptr;
        if (!Context) {
            if (Window) SDL_DestroyWindow(std::exchange(Window, nullptr));
            return false;
        }
        SDL_GL_SetSwapInterval(1);
        UseOfContext = Graphics::UseCurrentContext();
        Graphics::ClearWindow();  // there is nothing to draw at first
        SDL_GL_SwapWindow(Window);
        return true;
    }

    ~Handles() {
        UseOfContext.Dispose();
        if (Context) SDL_GL_DeleteContext(Context);
        if (Window) SDL_DestroyWindow(Window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
};

Window::Window(const std::string& title, Screen& screen, UserInput& input)
    : m_screen(screen), m_input(input) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");   // a finger is no mouse as well
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");   // nor the other way round, as phones have it
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");  // as without a display
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        throw NoDisplayException(std::string("There is no display: ") + SDL_GetError());
    }
    m_handles = std::make_unique<Handles>();
    // Where there is no display SDL offers a driver that nobody sees.
    if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) {
        throw NoDisplayException("There is no display");
    }
    if (!m_handles->OpenWithGraphics(title, screen)) {
        // Old graphics cards, and those of many virtual machines, know only older versions. Without the card,
        // Mesa draws on the processor.
        setenv("LIBGL_ALWAYS_SOFTWARE", "1", true);
        if (!m_handles->OpenWithGraphics(title, screen)) m_handles->Open(title, screen, 0);
    }
    if (!m_handles->Window) {
        throw NoDisplayException(std::string("The window cannot be opened: ") + SDL_GetError());
    }
    constexpr float kUsualDensity = 96;  // of a monitor, where it does not tell
    const int display = SDL_GetWindowDisplayIndex(m_handles->Window);
    const bool isKnown = SDL_GetDisplayDPI(display, &screen.Density, nullptr, nullptr) == 0;
    if (!isKnown || screen.Density <= 0) screen.Density = kUsualDensity;
    SDL_DisplayMode mode;
    if (SDL_GetCurrentDisplayMode(display, &mode) == 0) m_refreshRate = mode.refresh_rate;
    SDL_StartTextInput();
}

Window::~Window() = default;

void Window::TakePointer(PointerInput::Kind what, int id, int x, int y) {
    const Vector2 point{x, m_screen.Height() - 1 - y};
    if (id < 0) m_mousePosition = point;
    if (what == PointerInput::Kind::Down) m_input.PointerDown(id, point);
    if (what == PointerInput::Kind::Move) m_input.PointerMove(id, point);
    if (what == PointerInput::Kind::Up) m_input.PointerUp(id, point);
    if (what == PointerInput::Kind::Lost) m_input.PointerLost(id, point);
}

bool Window::CopyText(const std::string& text) { return SDL_SetClipboardText(text.c_str()) == 0; }

bool Window::TakeShortcut(int key) {
    InputField* const field = InputField::Focused();
    switch (key) {
        case SDLK_a:
            if (field) field->SelectAll();
            return true;
        case SDLK_c:
        case SDLK_x:
            if (!field || !field->IsSelected()) return true;
            CopyText(field->GetText());
            if (key == SDLK_x) field->OnKey(Key::Delete);
            return true;
        case SDLK_v:
            if (char* text = SDL_GetClipboardText()) {
                m_input.Type(text);
                SDL_free(text);
            }
            return true;
        default:
            return false;
    }
}

void Window::TakeKey(int key, bool isDown) {
    const auto found = std::ranges::find(kKeys, key, &std::pair<SDL_Keycode, Key>::first);
    if (found == std::end(kKeys)) return;
    isDown ? m_input.KeyDown(found->second) : m_input.KeyUp(found->second);
}

void Window::TakeFinger(PointerInput::Kind what, std::int64_t id, Vector2 place) {
    auto finger = std::ranges::find(m_fingers, id, &Finger::Id);
    if (finger == m_fingers.end()) {
        if (what != PointerInput::Kind::Down) return;  // it was lifted when the game was left
        finger = std::ranges::find_if(m_fingers, [](const Finger& one) { return !one.Id; });
        if (finger == m_fingers.end()) finger = m_fingers.insert(finger, Finger());
    }
    *finger = {id, place};
    TakePointer(what, static_cast<int>(finger - m_fingers.begin()),
                static_cast<int>(place.x * static_cast<float>(m_screen.Width())),
                static_cast<int>(place.y * static_cast<float>(m_screen.Height())));
    if (what == PointerInput::Kind::Up || what == PointerInput::Kind::Lost) finger->Id.reset();
}

/// Whoever leaves the game with a finger on it may lift that elsewhere, where nobody tells of it.
void Window::LoseFingers() {
    for (const Finger& finger : std::vector(m_fingers)) {
        if (finger.Id) TakeFinger(PointerInput::Kind::Lost, *finger.Id, finger.Place);
    }
}

bool Window::TakeEvents() {
    SDL_Event event;
    bool isWithControl = false;  // the latest key; letters that are not Latin come as text all the same
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
            case SDL_QUIT:
                return false;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                TakePointer(
                    event.type == SDL_MOUSEBUTTONDOWN ? PointerInput::Kind::Down : PointerInput::Kind::Up,
                    PointerOfButton(event.button.button), event.button.x, event.button.y);
                break;
            case SDL_MOUSEMOTION:
                TakePointer(PointerInput::Kind::Move, -1, event.motion.x, event.motion.y);
                for (const int button : {SDL_BUTTON_RIGHT, SDL_BUTTON_MIDDLE}) {
                    if (!(event.motion.state & SDL_BUTTON(button))) continue;
                    TakePointer(PointerInput::Kind::Move, PointerOfButton(button), event.motion.x,
                                event.motion.y);
                }
                break;
            case SDL_MOUSEWHEEL:
                m_input.Scroll(m_mousePosition, {event.wheel.x, event.wheel.y});
                break;
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP:
                TakeFinger(event.type == SDL_FINGERDOWN     ? PointerInput::Kind::Down
                           : event.type == SDL_FINGERMOTION ? PointerInput::Kind::Move
                                                            : PointerInput::Kind::Up,
                           event.tfinger.fingerId, {event.tfinger.x, event.tfinger.y});
                break;
            case SDL_KEYDOWN:
                // Both together may be what another system has for AltGr.
                isWithControl = (event.key.keysym.mod & KMOD_CTRL) && !(event.key.keysym.mod & KMOD_ALT);
                if (isWithControl && TakeShortcut(ShortcutOf(event.key.keysym))) break;
                TakeKey(event.key.keysym.sym, true);
                break;
            case SDL_KEYUP:
                TakeKey(event.key.keysym.sym, false);
                break;
            case SDL_TEXTINPUT:
                if (!isWithControl) m_input.Type(event.text.text);
                break;
            case SDL_WINDOWEVENT:
                switch (event.window.event) {
                    case SDL_WINDOWEVENT_SIZE_CHANGED:
                        m_screen.Resize(event.window.data1, event.window.data2);
                        break;
                    case SDL_WINDOWEVENT_FOCUS_GAINED:
                        FocusChanged.Raise(true);
                        break;
                    case SDL_WINDOWEVENT_FOCUS_LOST:
                        LoseFingers();
                        FocusChanged.Raise(false);
                        break;
                    case SDL_WINDOWEVENT_MINIMIZED:
                        Paused.Raise(true);
                        break;
                    case SDL_WINDOWEVENT_RESTORED:
                        Paused.Raise(false);
                        break;
                }
                break;
        }
    }
    return true;
}

// Between two scenes the last picture stays, instead of a black one.
void Window::Draw() {
    if (SDL_GetWindowFlags(m_handles->Window) & SDL_WINDOW_HIDDEN) return;  // also minimised
    if (!m_handles->Context) return DrawPlain();
    if (DrawScreenIntoWindow(m_handles->Layer)) SDL_GL_SwapWindow(m_handles->Window);
}

void Window::DrawPlain() {
    if (!HasAnythingToDraw()) return;
    Picture picture(m_screen.Width(), m_screen.Height());
    Painter painter(picture);
    DrawScreen(painter);
    SDL_Surface* const surface = SDL_GetWindowSurface(m_handles->Window);
    if (!surface) return;
    SDL_ConvertPixels(std::min(picture.Width(), surface->w), std::min(picture.Height(), surface->h),
                      SDL_PIXELFORMAT_ARGB8888, picture.Row(0),
                      picture.Width() * static_cast<int>(sizeof(Pixel)), surface->format->format,
                      surface->pixels, surface->pitch);
    SDL_UpdateWindowSurface(m_handles->Window);
}

}  // namespace zarn
