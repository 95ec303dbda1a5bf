// What a person does with keys, mouse and window, gathered from the window's events between two frames.
#pragma once

#include <bitset>

#include "platform/window.h"

using KeyFlags = std::bitset<Key::Count>;  // by the codes of platform/window.h

struct KeySet {
    KeyFlags held;
    KeyFlags pressed;  // went down since the last frame
};

struct KeyState {
    KeySet physical;  // a person's keys; the right mouse button counts as one
    KeySet scripted;  // those of a script, which must not drop what a person holds (scripted_input.h)
    double mouseDxSum = 0, mouseDySum = 0;  // counts since the loop last read them, while captured
    bool windowFocus = false;
    bool quitRequested = false;         // the run ends after this frame
    bool mouseCaptured = false;         // a mouse button went down in the window: motion steers
    bool cursorHiddenByTyping = false;  // until the mouse moves again
};

// All keys together. A tap that begins and ends within one slow frame is held for that frame.
KeySet keysOfFrame(const KeyState& keys);

void handleWindowEvent(KeyState& keys, const WindowEvent& event, bool underCursor);

void pumpMessages(KeyState& keys, Window& window);  // handles the events that wait

void applyMouseState(const KeyState& keys, Window& window);  // capture and cursor, as the keys say
