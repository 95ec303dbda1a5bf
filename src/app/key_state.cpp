/*
 * Gathers window events into the keys and mouse counts that a frame reads. pumpMessages passes the
 * waiting events to handleWindowEvent and then applies capture, cursor and topmost state to the
 * window once. keysOfFrame joins a person's keys with a script's. Pressed flags and mouse sums
 * pile up here until the main loop clears them, so each frame must read them before that.
 */
#include "app/key_state.h"

namespace {

void keyDown(KeyState& keys, int key, bool underCursor) {
    if (!keys.physical.held[key]) {  // the first event, not one of the repeats
        keys.physical.pressed.set(key);
        if (keys.windowFocus && !keys.mouseCaptured && underCursor && key != Key::Esc)
            keys.cursorHiddenByTyping = true;
    }
    keys.physical.held.set(key);
}

void mouseMoved(KeyState& keys, double x, double y) {
    if (!keys.mouseCaptured) {
        keys.cursorHiddenByTyping = false;
    } else if (keys.windowFocus) {
        // Added up, as several events may arrive within a frame: 3, 4 and -2 reach the controls as
        // 5.
        keys.mouseDxSum += x;
        keys.mouseDySum += y;
    }
}

// Nothing stays held while another window has the keyboard.
void focusLost(KeyState& keys) {
    const bool quitRequested = keys.quitRequested;
    // Clears the script's keys, the mouse sums, the capture and windowFocus as well. Only the wish
    // to quit is kept, or a close request followed by a loss of focus in the same batch would be
    // forgotten.
    keys = {};
    keys.quitRequested = quitRequested;
}

}  // namespace

KeySet keysOfFrame(const KeyState& keys) {
    return {keys.physical.held | keys.physical.pressed | keys.scripted.held,
            keys.physical.pressed | keys.scripted.pressed};
}

void handleWindowEvent(KeyState& keys, const WindowEvent& event, bool underCursor) {
    switch (event.kind) {
        case WindowEventKind::KeyDown:
            return keyDown(keys, event.key, underCursor);
        case WindowEventKind::KeyUp:
            keys.physical.held.reset(event.key);
            return;
        case WindowEventKind::LeftDown:
            keys.mouseCaptured = true;
            return;
        case WindowEventKind::RightDown:
            keys.mouseCaptured = true;
            keys.physical.held.set(Key::RightButton);
            return;
        case WindowEventKind::RightUp:
            keys.physical.held.reset(Key::RightButton);
            return;
        case WindowEventKind::MouseMove:
            return mouseMoved(keys, event.moveX, event.moveY);
        case WindowEventKind::FocusGained:
            keys.windowFocus = true;
            return;
        case WindowEventKind::FocusLost:
            return focusLost(keys);
        case WindowEventKind::CloseRequested:
            keys.quitRequested = true;
            return;
    }
}

void pumpMessages(KeyState& keys, Window& window) {
    WindowEvent event;
    while (window.nextEvent(event)) {
        handleWindowEvent(keys, event, window.isUnderCursor());
        // What follows F5 waits for the next frame: F9 loads what has been saved.
        if (event.kind == WindowEventKind::KeyDown && event.key == Key::F5 && keys.physical.pressed[Key::F5])
            break;
    }
    // Done even when no event came, and after the last one, so the window gets the final state and
    // not those in between.
    applyMouseState(keys, window);
    window.setTopmost(keys.windowFocus);
}

void applyMouseState(const KeyState& keys, Window& window) {
    window.captureMouse(keys.mouseCaptured);
    window.showCursor(!keys.mouseCaptured && !keys.cursorHiddenByTyping);
}
