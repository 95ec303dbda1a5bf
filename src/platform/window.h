// The game's one window: borderless over the primary screen, with keys and mouse by the game's own codes.
// Sizes are pixels. Everything here belongs to the main thread.
#pragma once

#include <string>

// Letters are the capital ones of an English keyboard, whatever another has in their places: 'W' is always
// above 'S'. Digits are their ASCII characters.
namespace Key {
inline constexpr int RightButton = 2, Enter = 13, Shift = 16, Ctrl = 17, Esc = 27, Space = 32;
inline constexpr int Left = 37, Up = 38, Right = 39, Down = 40;
inline constexpr int F1 = 112, F2 = 113, F3 = 114, F4 = 115, F5 = 116, F6 = 117;
inline constexpr int F7 = 118, F8 = 119, F9 = 120, F10 = 121, F11 = 122, F12 = 123;
inline constexpr int Count = 256;
}  // namespace Key

// What stands on a letter's key: 'Z' for 'W' on a French keyboard. Those without Latin letters have both.
char printedOn(char letter);

enum class WindowEventKind {
    KeyDown,  // also sent while the key repeats; keys pressed with Alt belong to the window manager
    KeyUp,
    LeftDown,
    RightDown,
    RightUp,
    MouseMove,
    FocusGained,
    FocusLost,
    CloseRequested,
};

struct WindowEvent {
    WindowEventKind kind;
    int key = 0;                  // KeyDown, KeyUp
    double moveX = 0, moveY = 0;  // MouseMove: counts, right and down
};

// The screen that the window fills.
struct Screen {
    bool found = false;
    int width = 0, height = 0;              // of the desktop on this screen
    int signalWidth = 0, signalHeight = 0;  // of what the cable carries
    int refreshHz = 0;                      // 0 when unknown
    int scalePercent = 100;                 // 100 at 96 dots an inch
    std::string name;                       // printable, may be empty
};

// Without a screen or a display server `found` is false and nothing else happens.
Screen primaryScreen();

// An X server that goes would end the process by exit(), under its threads: `leave` ends it before that.
// To be called before the first window. On Wayland a close request or an error of the graphics comes instead.
void whenScreenGoes(void (*leave)());

class Window {
  public:
    // Hidden until fillScreen. Throws std::runtime_error when no window can be made.
    Window(const char* title, int width, int height);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // Covers the primary screen at that screen's own origin and shows the window; the desktop mode stays.
    // Not while the window may be on another workspace: SDL waits until the player is back there.
    // `anew`: the desktop may have made the window smaller, which SDL overlooks.
    bool fillScreen(bool anew = false);

    // False when no event waits.
    bool nextEvent(WindowEvent& event);

    int width() const;
    int height() const;
    bool hasFocus() const;
    bool isVisible() const;      // neither hidden nor minimised
    bool isUnderCursor() const;  // the cursor is over this window

    // While captured the cursor is hidden and MouseMove has no edge to stop at.
    void captureMouse(bool captured);
    void showCursor(bool shown);

    // Requests to the window manager, which may decline.
    bool requestForeground();
    bool requestFullscreenMark();
    void setTopmost(bool topmost);

    // An SDL_Window*, for the code that makes the Vulkan surface.
    void* nativeHandle() const { return handle_; }

  private:
    void* handle_ = nullptr;
};

// A box with one button. False when none can be shown; the caller also writes the text to standard error.
bool showErrorBox(const char* title, const char* text, const Window* owner = nullptr);
