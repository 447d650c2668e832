#include "platform/window/Window.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <utility>

namespace zarn {
namespace {

constexpr std::int64_t kNoFinger = -1;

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
                                                 {SDLK_F8, Key::F8}};

int PointerOfButton(int button) {
    return button == SDL_BUTTON_LEFT ? -1 : button == SDL_BUTTON_RIGHT ? -2 : -3;
}

}  // namespace

struct Window::Handles {
    SDL_Window* Window = nullptr;
    SDL_Renderer* Renderer = nullptr;
    SDL_Texture* Texture = nullptr;
    int Width = 0, Height = 0;  // of the texture

    ~Handles() {
        if (Texture) SDL_DestroyTexture(Texture);
        if (Renderer) SDL_DestroyRenderer(Renderer);
        if (Window) SDL_DestroyWindow(Window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
};

Window::Window(const std::string& title, Screen& screen, UserInput& input)
    : m_screen(screen), m_input(input) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a finger is no mouse as well
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        throw NoDisplayException(std::string("There is no display: ") + SDL_GetError());
    }
    m_handles = std::make_unique<Handles>();
    // Where there is no display SDL offers a driver that nobody sees.
    if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) {
        throw NoDisplayException("There is no display");
    }
    m_handles->Window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                         screen.Width(), screen.Height(), SDL_WINDOW_RESIZABLE);
    if (m_handles->Window)
        m_handles->Renderer = SDL_CreateRenderer(m_handles->Window, -1, SDL_RENDERER_PRESENTVSYNC);
    if (m_handles->Window && !m_handles->Renderer) {
        m_handles->Renderer = SDL_CreateRenderer(m_handles->Window, -1, SDL_RENDERER_SOFTWARE);
    }
    if (!m_handles->Renderer) {
        throw NoDisplayException(std::string("The window cannot be opened: ") + SDL_GetError());
    }
    float density = 0;
    const int display = SDL_GetWindowDisplayIndex(m_handles->Window);
    if (SDL_GetDisplayDPI(display, &density, nullptr, nullptr) == 0) screen.Density = density;
    SDL_StartTextInput();
}

Window::~Window() = default;

void Window::TakePointer(PointerInput::Kind what, int id, int x, int y) {
    const Vector2 point{x, m_screen.Height() - 1 - y};
    if (id < 0) m_mousePosition = point;
    if (what == PointerInput::Kind::Down) m_input.PointerDown(id, point);
    if (what == PointerInput::Kind::Move) m_input.PointerMove(id, point);
    if (what == PointerInput::Kind::Up) m_input.PointerUp(id, point);
}

void Window::TakeKey(int key, bool isDown) {
    if (isDown && key == SDLK_v && (SDL_GetModState() & KMOD_CTRL)) {
        if (char* text = SDL_GetClipboardText()) {
            m_input.Type(text);
            SDL_free(text);
        }
        return;
    }
    const auto found = std::ranges::find(kKeys, key, &std::pair<SDL_Keycode, Key>::first);
    if (found == std::end(kKeys)) return;
    isDown ? m_input.KeyDown(found->second) : m_input.KeyUp(found->second);
}

int Window::TouchOf(std::int64_t finger) {
    auto place = std::ranges::find(m_fingers, finger);
    if (place == m_fingers.end()) place = std::ranges::find(m_fingers, kNoFinger);
    if (place == m_fingers.end()) place = m_fingers.insert(place, finger);
    *place = finger;
    return static_cast<int>(place - m_fingers.begin());
}

bool Window::TakeEvents() {
    SDL_Event event;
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
            case SDL_FINGERUP: {
                const int touch = TouchOf(event.tfinger.fingerId);
                const auto what = event.type == SDL_FINGERDOWN     ? PointerInput::Kind::Down
                                  : event.type == SDL_FINGERMOTION ? PointerInput::Kind::Move
                                                                   : PointerInput::Kind::Up;
                TakePointer(what, touch,
                            static_cast<int>(event.tfinger.x * static_cast<float>(m_screen.Width())),
                            static_cast<int>(event.tfinger.y * static_cast<float>(m_screen.Height())));
                if (event.type == SDL_FINGERUP) m_fingers[touch] = kNoFinger;
                break;
            }
            case SDL_KEYDOWN:
            case SDL_KEYUP:
                TakeKey(event.key.keysym.sym, event.type == SDL_KEYDOWN);
                break;
            case SDL_TEXTINPUT:
                m_input.Type(event.text.text);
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

void Window::Show(const Picture& picture) {
    Handles& handles = *m_handles;
    if (picture.Width() != handles.Width || picture.Height() != handles.Height) {
        if (handles.Texture) SDL_DestroyTexture(handles.Texture);
        handles.Texture = SDL_CreateTexture(handles.Renderer, SDL_PIXELFORMAT_ARGB8888,
                                            SDL_TEXTUREACCESS_STREAMING, picture.Width(), picture.Height());
        handles.Width = picture.Width();
        handles.Height = picture.Height();
    }
    if (!handles.Texture) return;
    SDL_UpdateTexture(handles.Texture, nullptr, picture.Row(0),
                      picture.Width() * static_cast<int>(sizeof(Pixel)));
    SDL_RenderCopy(handles.Renderer, handles.Texture, nullptr, nullptr);
    SDL_RenderPresent(handles.Renderer);
}

}  // namespace zarn
