/*
 * Runs the game's window on SDL and turns SDL's events into the few that the game knows. The video
 * part starts with whichever comes first: a question about the screen, a window or an error box.
 * nextEvent reports a caught end signal before it polls SDL, then drops events until translate
 * accepts one. Sizes pass through inPixels, which relies on `theWindow`; the constructor sets it
 * and the destructor clears it, so before a window exists primaryScreen answers in the desktop's
 * units.
 */
#include "platform/window.h"

#include <SDL.h>
#include <SDL_vulkan.h>

#include <cmath>
#include <stdexcept>
#include <string_view>

#include "platform/system.h"

namespace {

SDL_Window* sdl(void* handle) { return static_cast<SDL_Window*>(handle); }

// SDL's video part, started on first use and left running: the screen is asked for before the window.
bool startVideo() {
    // Runs once, so a failure is remembered as well: later calls return false without another try.
    static const bool started = [] {
        SDL_SetMainReady();
        // SDL would otherwise catch SIGINT and SIGTERM itself, and endAsked would depend on who
        // came last.
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        // Keeps a full-screen window in place when another one gets the focus.
        SDL_SetHint(SDL_HINT_VIDEO_MINIMIZE_ON_FOCUS_LOSS, "0");
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
        SDL_StopTextInput();
        return true;
    }();
    return started;
}

struct NamedKey {
    SDL_Scancode place;
    int key;
};
// Read in both directions: gameKey goes from place to code, twinStillDown from code to its other
// places. A further place for a known code needs only an entry here.
constexpr NamedKey NamedKeys[] = {
    {SDL_SCANCODE_RETURN, Key::Enter}, {SDL_SCANCODE_KP_ENTER, Key::Enter}, {SDL_SCANCODE_ESCAPE, Key::Esc},
    {SDL_SCANCODE_SPACE, Key::Space},  {SDL_SCANCODE_LSHIFT, Key::Shift},   {SDL_SCANCODE_RSHIFT, Key::Shift},
    {SDL_SCANCODE_LCTRL, Key::Ctrl},   {SDL_SCANCODE_RCTRL, Key::Ctrl},     {SDL_SCANCODE_LEFT, Key::Left},
    {SDL_SCANCODE_UP, Key::Up},        {SDL_SCANCODE_RIGHT, Key::Right},    {SDL_SCANCODE_DOWN, Key::Down},
};

// The game's code of a key, 0 for a key that the game does not know.
int gameKey(const SDL_Keysym& pressed) {
    for (const NamedKey& named : NamedKeys) {
        if (named.place == pressed.scancode) return named.key;
    }
    // SDL numbers F1 to F12 in a row, and the sum needs the game's codes to do the same: F5 is
    // Key::F1 + 4.
    if (pressed.scancode >= SDL_SCANCODE_F1 && pressed.scancode <= SDL_SCANCODE_F12) {
        return Key::F1 + (pressed.scancode - SDL_SCANCODE_F1);
    }
    // Letters go by their place on a US keyboard, not by their label: the key left of W there is
    // 'Q' in every layout. printedOn finds the label.
    if (pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z) {
        return 'A' + (pressed.scancode - SDL_SCANCODE_A);
    }
    // Digits go by the symbol that the layout gives the key. Those of the number pad have symbols
    // outside this range and yield 0.
    return pressed.sym >= '0' && pressed.sym <= '9' ? pressed.sym : 0;
}

// Shift, Ctrl and Enter have two keys for one code: it is up when both are.
bool twinStillDown(const SDL_Keysym& released, int key) {
    const Uint8* down = SDL_GetKeyboardState(nullptr);
    for (const NamedKey& named : NamedKeys) {
        // With both Shift keys down, letting go of the left one reports nothing; letting go of the
        // right one after it reports KeyUp.
        if (named.key == key && named.place != released.scancode && down[named.place]) return true;
    }
    return false;
}

bool translateKey(const SDL_KeyboardEvent& from, WindowEvent& to) {
    const int key = gameKey(from.keysym);
    if (key == 0) return false;
    if (from.type == SDL_KEYUP) {
        if (twinStillDown(from.keysym, key)) return false;
        to = {.kind = WindowEventKind::KeyUp, .key = key};
        return true;
    }
    // Only presses are dropped while the left Alt is held. Releases were handled above, so a key
    // that went down before Alt is still reported as up. Repeats by a held key pass as further
    // KeyDown events.
    if ((from.keysym.mod & KMOD_LALT) && key != Key::F10) return false;
    to = {.kind = WindowEventKind::KeyDown, .key = key};
    return true;
}

// False for events that the game does not know.
bool translate(const SDL_Event& from, WindowEvent& to) {
    switch (from.type) {
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            return translateKey(from.key, to);
        case SDL_MOUSEMOTION:
            // The distance since the last motion event, not a position.
            to = {.kind = WindowEventKind::MouseMove,
                  .moveX = static_cast<double>(from.motion.xrel),
                  .moveY = static_cast<double>(from.motion.yrel)};
            return true;
        case SDL_MOUSEBUTTONDOWN:
            // The comma fills `to` first and then returns true.
            if (from.button.button == SDL_BUTTON_LEFT) return to = {WindowEventKind::LeftDown}, true;
            if (from.button.button == SDL_BUTTON_RIGHT) return to = {WindowEventKind::RightDown}, true;
            return false;
        case SDL_MOUSEBUTTONUP:
            if (from.button.button == SDL_BUTTON_RIGHT) return to = {WindowEventKind::RightUp}, true;
            return false;
        case SDL_WINDOWEVENT:
            if (from.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) {
                return to = {WindowEventKind::FocusGained}, true;
            }
            if (from.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
                return to = {WindowEventKind::FocusLost}, true;
            return false;
        case SDL_QUIT:  // follows the closing of the last window, and a request from the session
            return to = {WindowEventKind::CloseRequested}, true;
        default:
            return false;
    }
}

// SDL falls back to drivers without any screen, and then complains about what those cannot do.
std::string whyNoWindow() {
    const char* driver = SDL_GetCurrentVideoDriver();
    const bool screen =
        driver && std::string_view(driver) != "offscreen" && std::string_view(driver) != "dummy";
    return screen ? SDL_GetError() : "there is no screen here";
}

struct Pixels {
    int width = 0, height = 0;
};
// Real pixels, which can be more than the window's size in desktop units.
Pixels pixelsOf(SDL_Window* window) {
    Pixels size;
    SDL_Vulkan_GetDrawableSize(window, &size.width, &size.height);
    return size;
}

// Some desktops count in larger units than pixels; the window knows, once it is shown.
SDL_Window* theWindow = nullptr;
int inPixels(int units) {
    int width = 0;
    if (theWindow) SDL_GetWindowSize(theWindow, &width, nullptr);
    // A window 1280 units wide that draws 1920 pixels turns 1080 units into 1620. The ratio of the
    // widths serves for heights, too. The leading 1.0 makes this floating point, so the product
    // cannot overflow an int.
    return width > 0 ? static_cast<int>(std::lround(1.0 * units * pixelsOf(theWindow).width / width)) : units;
}

std::string printable(const char* text) {
    std::string result(text ? text : "");
    for (char& letter : result) {
        // Bytes of UTF-8 beyond ASCII are negative or above 126, depending on the sign of char,
        // and are replaced either way. A letter of two bytes becomes two question marks.
        if (letter < 32 || letter > 126 || letter == '"') letter = '?';
    }
    return result;
}

}  // namespace

// Expects 'A' to 'Z', the codes that gameKey gives by place. On a French keyboard 'Q' returns 'A'.
// A label outside printable ASCII gives back the letter itself.
char printedOn(char letter) {
    const SDL_Keycode symbol =
        SDL_GetKeyFromScancode(static_cast<SDL_Scancode>(SDL_SCANCODE_A + (letter - 'A')));
    if (symbol >= 'a' && symbol <= 'z') return static_cast<char>(symbol - 'a' + 'A');
    return symbol > ' ' && symbol <= '~' ? static_cast<char>(symbol) : letter;
}

Screen primaryScreen() {
    Screen screen;
    SDL_Rect bounds;
    SDL_DisplayMode mode;
    // The order counts: SDL can be asked about displays only after its video part has started.
    // When one step fails, the caller gets a Screen with its default values.
    if (!startVideo() || SDL_GetDisplayBounds(0, &bounds) != 0 || SDL_GetCurrentDisplayMode(0, &mode) != 0) {
        return screen;
    }
    screen.found = true;
    screen.width = inPixels(bounds.w);
    screen.height = inPixels(bounds.h);
    screen.signalWidth = inPixels(mode.w);
    screen.signalHeight = inPixels(mode.h);
    screen.refreshHz = mode.refresh_rate;
    float dotsPerInch = 96;
    if (SDL_GetDisplayDPI(0, &dotsPerInch, nullptr, nullptr) == 0 && dotsPerInch > 0) {
        // 96 dots per inch are 100 percent, so 144 give 150. Without a usable answer the 96 from
        // above stays.
        screen.scalePercent = static_cast<int>(dotsPerInch * 100 / 96);
    }
    screen.name = printable(SDL_GetDisplayName(0));
    return screen;
}

void whenScreenGoes(void (*leave)()) {
    // Xlib takes a plain function, which cannot capture anything, so the callback has to be
    // static. It is set before the handler can run.
    static void (*toLeave)() = nullptr;
    toLeave = leave;
    using Handler = int (*)(void* display);
    void* library = SDL_LoadObject("libX11.so.6");  // SDL loads it by name, too
    if (!library) return;
    const auto setHandler =
        reinterpret_cast<Handler (*)(Handler)>(SDL_LoadFunction(library, "XSetIOErrorHandler"));
    // Xlib ends the process when this handler returns, so `leave` is the last chance to do
    // anything.
    setHandler([](void*) {
        toLeave();
        return 0;
    });
}

Window::Window(const char* title, int width, int height) {
    // The window starts hidden and is first shown by fillScreen, once it has its place and size.
    constexpr Uint32 flags =
        SDL_WINDOW_HIDDEN | SDL_WINDOW_BORDERLESS | SDL_WINDOW_VULKAN | SDL_WINDOW_ALLOW_HIGHDPI;
    if (startVideo()) handle_ = SDL_CreateWindow(title, 0, 0, width, height, flags);
    // The destructor does not run after this throw, and `theWindow` has not been set yet.
    if (!handle_) throw std::runtime_error("Cannot open a window: " + whyNoWindow() + ".");
    theWindow = sdl(handle_);
}

Window::~Window() {
    // Cleared first, so that inPixels cannot ask a window that is gone.
    theWindow = nullptr;
    SDL_DestroyWindow(sdl(handle_));
}

bool Window::fillScreen(bool anew) {
    SDL_Rect bounds;
    if (SDL_GetDisplayBounds(0, &bounds) != 0) return false;
    // Leaving full screen first lets the new place and size take effect and makes the request at
    // the end a fresh one.
    if (anew) SDL_SetWindowFullscreen(sdl(handle_), 0);
    SDL_SetWindowPosition(sdl(handle_), bounds.x, bounds.y);
    SDL_SetWindowSize(sdl(handle_), bounds.w, bounds.h);
    SDL_ShowWindow(sdl(handle_));
    return requestFullscreenMark();
}

bool Window::nextEvent(WindowEvent& event) {
    // endAsked clears its flag, so one signal gives one CloseRequested and the next call goes on
    // with SDL's events.
    if (endAsked()) {
        event = {.kind = WindowEventKind::CloseRequested};
        return true;
    }
    SDL_Event next;
    while (SDL_PollEvent(&next)) {
        if (translate(next, event)) return true;
    }
    // Reached only when SDL's queue is empty, so a caller can loop until false to handle all that
    // has come in.
    return false;
}

int Window::width() const { return pixelsOf(sdl(handle_)).width; }
int Window::height() const { return pixelsOf(sdl(handle_)).height; }

bool Window::hasFocus() const { return SDL_GetKeyboardFocus() == sdl(handle_); }

bool Window::isVisible() const {
    // Judged by the window's flags alone: one that is merely covered by others counts as visible.
    return (SDL_GetWindowFlags(sdl(handle_)) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED)) == 0;
}

bool Window::isUnderCursor() const { return SDL_GetMouseFocus() == sdl(handle_); }

void Window::captureMouse(bool captured) { SDL_SetRelativeMouseMode(captured ? SDL_TRUE : SDL_FALSE); }

void Window::showCursor(bool shown) { SDL_ShowCursor(shown ? SDL_ENABLE : SDL_DISABLE); }

bool Window::requestForeground() {
    // Raising is a request that the desktop may ignore. The result tells whether the window is
    // visible, not whether it came to the front.
    SDL_RaiseWindow(sdl(handle_));
    return isVisible();
}

// The desktop's own resolution stays: this kind of full screen only asks for the panels to keep away.
bool Window::requestFullscreenMark() {
    return SDL_SetWindowFullscreen(sdl(handle_), SDL_WINDOW_FULLSCREEN_DESKTOP) == 0;
}

void Window::setTopmost(bool topmost) {
    SDL_SetWindowAlwaysOnTop(sdl(handle_), topmost ? SDL_TRUE : SDL_FALSE);
}

// Works before there is a window, or after opening one has failed, because it starts the video
// part itself and `owner` may be null.
bool showErrorBox(const char* title, const char* text, const Window* owner) {
    return startVideo() && SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title, text,
                                                    owner ? sdl(owner->nativeHandle()) : nullptr) == 0;
}
