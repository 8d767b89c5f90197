#include "engine/draw/window.h"

#include <SDL.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif
#include <array>
#include <fmt/format.h>
#include <stdexcept>

#include "engine/draw/display.h"

namespace engine {

Fit Fit::For(int width, int height) {
    Fit fit;
    fit.width = std::max(1, width);
    fit.height = std::max(1, height);
    const float tall = DesignWidth * float(fit.height) / float(fit.width);
    fit.designHeight = std::clamp(tall, LowestDesignHeight, HighestDesignHeight);
    fit.scale = std::min(float(fit.width) / DesignWidth, float(fit.height) / fit.designHeight);
    fit.left = std::max(0.f, std::round((float(fit.width) - DesignWidth * fit.scale) / 2));
    fit.top = std::max(0.f, std::round((float(fit.height) - fit.designHeight * fit.scale) / 2));
    return fit;
}

Vec2 Fit::ToDesign(float pixelX, float pixelY) const { return {(pixelX - left) / scale, designHeight - (pixelY - top) / scale}; }

Rect Fit::WholeWindow() const { return Rect::FromCorners(ToDesign(0, float(height)), ToDesign(float(width), 0)); }

FramePace FramePace::For(int picturesInASecond) {
    const int rate = std::max(60, picturesInASecond);  // a slower display holds the game back by itself, while a frame is presented
    return {1.0 / rate, rate / 60};
}

double FramePace::Next(double began, double shown) const { return std::max(began + 0.96 * every * refresh, shown + (every - 1) * refresh); }

// The id that the mouse has among the fingers.
static constexpr SDL_FingerID kMouse = -1;

struct Window::Data {
    SDL_Window* window = nullptr;
    SDL_Renderer* renderer = nullptr;
    bool offscreen = false;
    bool typing = false;
    bool isCommand = false;  // a key is pressed together with Ctrl: the letter that it sends is no text
    bool paused = false;
    bool hasChanged = false;  // whether the window was resized, moved, shown or the like since the last Poll
    Fit fit;
    FramePace pace;
    std::vector<InputEvent> events;
    // The fingers on the screen, by the numbers that they have as InputEvent::pointerId. The pressed mouse counts as one of them.
    std::array<SDL_FingerID, 10> fingers{};
    std::array<bool, 10> down{};  // whether each finger touches the screen
    std::array<Vec2, 10> last{};  // where each finger was at its last event
    int deviceLosses = 0;

    ~Data() {
        if (renderer) SDL_DestroyRenderer(renderer);
        if (window) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    void Measure() {
        if (offscreen) return;  // there is no display to measure
        SDL_DisplayMode mode{};
        SDL_GetCurrentDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(window)), &mode);
        pace = FramePace::For(mode.refresh_rate);
        int w = 0, h = 0;
        if (SDL_GetRendererOutputSize(renderer, &w, &h) == 0 && w > 0 && h > 0) fit = Fit::For(w, h);
    }

    Vec2 FromWindow(int x, int y) const {
        int w = 0, h = 0;
        SDL_GetWindowSize(window, &w, &h);
        if (w <= 0 || h <= 0) return {};
        return fit.ToDesign(float(x) * float(fit.width) / float(w), float(y) * float(fit.height) / float(h));
    }

    InputEvent& Add(InputEvent::Kind kind) {
        InputEvent& event = events.emplace_back();
        event.kind = kind;
        return event;
    }

    // `place` is the number of the finger, or of the mouse, in `down` and `last`. Below 0 nothing is added.
    void AddPointerEvent(InputEvent::Kind kind, int place, Vec2 position) {
        if (place < 0) return;
        const bool ends = kind == InputEvent::Kind::Up || kind == InputEvent::Kind::Cancel;
        if (ends && !down[place]) return;
        if (kind == InputEvent::Kind::Down) down[place] = true;
        if (ends) down[place] = false;
        last[place] = position;
        InputEvent& event = Add(kind);
        event.pointerId = place;
        event.position = position;
    }

    // The finger's index in `fingers`; -1: none. A new finger gets a free index.
    int FingerNumber(SDL_FingerID id, bool isNew) {
        for (size_t i = 0; i < fingers.size(); ++i)
            if (down[i] && fingers[i] == id) return int(i);
        if (!isNew) return -1;
        for (size_t i = 0; i < fingers.size(); ++i)
            if (!down[i]) return fingers[i] = id, int(i);
        return -1;
    }

    void SetPaused(bool now) {
        if (paused == now) return;
        paused = now;
        for (int i = 0; now && i < int(down.size()); ++i)
            if (down[i]) AddPointerEvent(InputEvent::Kind::Cancel, i, last[i]);
        Add(now ? InputEvent::Kind::Pause : InputEvent::Kind::Resume);
    }

    void Key(const SDL_KeyboardEvent& key) {
        using enum InputEvent::Kind;
        const bool released = key.type == SDL_KEYUP;
        if (key.keysym.sym == SDLK_ESCAPE || key.keysym.sym == SDLK_AC_BACK) {
            if (released) Add(Back);  // once for each press, when the key comes up
            return;
        }
        isCommand = !released && key.keysym.mod & (KMOD_CTRL | KMOD_GUI);
        if (released) return;
        if (!typing) {
            if (!key.repeat) Add(Text);  // without a text: the event only shows that the player is there
            return;
        }
        SDL_Keycode sym = key.keysym.sym;
        if (sym > 127 && !(sym & SDLK_SCANCODE_MASK)) {  // the keyboard has no Latin letters, such as a Russian one: the key's place counts
            if (key.keysym.scancode == SDL_SCANCODE_A) sym = SDLK_a;
            if (key.keysym.scancode == SDL_SCANCODE_C) sym = SDLK_c;
            if (key.keysym.scancode == SDL_SCANCODE_V) sym = SDLK_v;
        }
        switch (sym) {
            case SDLK_BACKSPACE: Add(Erase); break;
            case SDLK_DELETE: Add(EraseForward); break;
            case SDLK_RETURN:
            case SDLK_KP_ENTER: Add(Enter); break;
            case SDLK_LEFT: Add(Left); break;
            case SDLK_RIGHT: Add(Right); break;
            case SDLK_HOME: Add(Home); break;
            case SDLK_END: Add(End); break;
            case SDLK_a:
                if (isCommand) Add(SelectAll);
                break;
            case SDLK_c:
                if (isCommand) Add(Copy);
                break;
            case SDLK_v:
                if (isCommand) Add(Paste);
                break;
            default: break;
        }
    }

    void Handle(const SDL_Event& event) {
        using enum InputEvent::Kind;
        switch (event.type) {
            case SDL_QUIT: Add(Quit); break;
            case SDL_APP_WILLENTERBACKGROUND: SetPaused(true); break;
            case SDL_APP_DIDENTERFOREGROUND: SetPaused(false); break;
            case SDL_RENDER_DEVICE_RESET: ++deviceLosses; break;
            case SDL_WINDOWEVENT:
                hasChanged = true;
                switch (event.window.event) {
                    case SDL_WINDOWEVENT_MINIMIZED:
                    case SDL_WINDOWEVENT_HIDDEN: SetPaused(true); break;
                    case SDL_WINDOWEVENT_RESTORED:
                    case SDL_WINDOWEVENT_MAXIMIZED:
                    case SDL_WINDOWEVENT_SHOWN: SetPaused(false); break;
                    case SDL_WINDOWEVENT_DISPLAY_CHANGED:
                    case SDL_WINDOWEVENT_SIZE_CHANGED: Measure(); break;
                    default: break;
                }
                break;
            case SDL_MOUSEBUTTONDOWN:
                if (event.button.button == SDL_BUTTON_LEFT)
                    AddPointerEvent(Down, FingerNumber(kMouse, true), FromWindow(event.button.x, event.button.y));
                break;
            case SDL_MOUSEBUTTONUP:
                if (event.button.button == SDL_BUTTON_LEFT)
                    AddPointerEvent(Up, FingerNumber(kMouse, false), FromWindow(event.button.x, event.button.y));
                break;
            case SDL_MOUSEMOTION: AddPointerEvent(Move, FingerNumber(kMouse, false), FromWindow(event.motion.x, event.motion.y)); break;
            case SDL_MOUSEWHEEL: {
                int x = 0, y = 0;
                SDL_GetMouseState(&x, &y);
                const float sign = event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1.f : 1.f;
                InputEvent& wheel = Add(Wheel);
                wheel.position = FromWindow(x, y);
                wheel.wheel = Vec2{event.wheel.preciseX, event.wheel.preciseY} * sign;
                break;
            }
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP: {
                const bool isNew = event.type == SDL_FINGERDOWN;
                const Vec2 position = fit.ToDesign(event.tfinger.x * float(fit.width), event.tfinger.y * float(fit.height));
                AddPointerEvent(isNew                        ? Down
                                : event.type == SDL_FINGERUP ? Up
                                                             : Move,
                    FingerNumber(event.tfinger.fingerId, isNew), position);
                break;
            }
            case SDL_KEYDOWN:
            case SDL_KEYUP: Key(event.key); break;
            case SDL_TEXTINPUT:
                if (typing && !isCommand) Add(Text).text = event.text.text;
                break;
            default: break;
        }
    }
};

Window::Window(const Options& options) {
#ifdef __GLIBC__
    mallopt(M_MMAP_THRESHOLD, 256 << 10);  // what pictures and textures took goes back to the system at once, and leaves no holes
    mallopt(M_TRIM_THRESHOLD, 2 << 20);    // up to 2 MB of other freed memory are kept, for the next frame
    mallopt(M_ARENA_MAX, 2);               // at most two heaps: otherwise each thread has its own, and keeps what is free there
#endif
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");  // input methods, as for Korean, show what is being composed
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // a click into the inactive window counts in the game at once
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    ConnectToDisplay(options.offscreen);
    _data = std::make_unique<Data>();
    _data->offscreen = std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen";

    int width = options.width, height = options.height;
    if (_data->offscreen) {
        if (width <= 0 || height <= 0) width = 1080, height = 1920;
        _data->fit = Fit::For(width, height);
        width = height = 16;
    } else if (width <= 0 || height <= 0) {
        SDL_Rect usable{0, 0, 1080, 1920};
        SDL_GetDisplayUsableBounds(0, &usable);
        height = usable.h - std::min(48, usable.h / 12);  // room for the frame and its title
        width = std::min(usable.w, height * 9 / 16);
    }
    // Hidden until it has its renderer: for OpenGL, SDL opens the window anew, and that would be seen.
    const uint32_t flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN;
    _data->window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
    if (!_data->window) throw std::runtime_error(fmt::format("The game's window cannot be opened ({}).", SDL_GetError()));
    const bool sync = options.verticalSync && !_data->offscreen;
    // SDL's own software renderer is left out: it lacks blend modes that the canvas needs, and large pictures crash it. Without a graphics card,
    // Mesa draws.
    const uint32_t kind = SDL_RENDERER_ACCELERATED | SDL_RENDERER_TARGETTEXTURE;
    _data->renderer = SDL_CreateRenderer(_data->window, -1, kind | (sync ? SDL_RENDERER_PRESENTVSYNC : 0));
    if (!_data->renderer) throw std::runtime_error(fmt::format("Nothing on this machine can draw the game ({}).", SDL_GetError()));
    if (!_data->offscreen) SDL_SetWindowMinimumSize(_data->window, 270, 480);
    SDL_ShowWindow(_data->window);
    SDL_StopTextInput();
    _data->Measure();
    Poll();  // drops the events of the window's opening: it may be hidden and shown once, which is no pause
    _data->events.clear();
}

Window::~Window() = default;

std::span<const InputEvent> Window::Poll(int waitMilliseconds) {
    _data->events.clear();
    _data->hasChanged = false;
    SDL_Event event;
    const uint64_t end = SDL_GetTicks64() + static_cast<uint64_t>(std::max(0, waitMilliseconds));
    for (uint64_t now = 0; _data->events.empty() && !_data->hasChanged && (now = SDL_GetTicks64()) < end;)
        if (SDL_WaitEventTimeout(&event, static_cast<int>(end - now))) _data->Handle(event);
    while (SDL_PollEvent(&event)) _data->Handle(event);
    return _data->events;
}

bool Window::IsHidden() const {
    return !_data->offscreen && (_data->paused || SDL_GetWindowFlags(_data->window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN));
}

bool Window::IsOffscreen() const { return _data->offscreen; }
const Fit& Window::GetFit() const { return _data->fit; }
const FramePace& Window::GetPace() const { return _data->pace; }
int Window::DeviceLosses() const { return _data->deviceLosses; }
void Window::SetVerticalSync(bool on) { SDL_RenderSetVSync(_data->renderer, on && !_data->offscreen); }

void Window::Resize(int width, int height) {
    if (_data->offscreen) {
        _data->fit = Fit::For(width, height);
    } else {
        SDL_SetWindowSize(_data->window, width, height);
        _data->Measure();
    }
}

void Window::StartTyping(const Rect& area) {
    const Fit& fit = _data->fit;
    int w = 0, h = 0;
    SDL_GetWindowSize(_data->window, &w, &h);
    const float points = float(w) / float(fit.width);
    const SDL_Rect place{int((fit.left + area.x * fit.scale) * points),
        int((fit.top + (fit.designHeight - area.Top()) * fit.scale) * points), int(area.w * fit.scale * points),
        int(area.h * fit.scale * points)};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
    _data->typing = true;
}

void Window::StopTyping() {
    SDL_StopTextInput();
    _data->typing = false;
}

std::string Window::Describe() const {
    SDL_RendererInfo info{};
    SDL_GetRendererInfo(_data->renderer, &info);
    return fmt::format(
        "{} on {}, {} x {} pixels", info.name ? info.name : "?", SDL_GetCurrentVideoDriver(), _data->fit.width, _data->fit.height);
}

SDL_Renderer* Window::Renderer() const { return _data->renderer; }

}  // namespace engine
