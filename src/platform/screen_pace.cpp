/*
 * Uses Wayland's frame callbacks to learn whether the desktop has taken up the last picture.
 * expectPicture asks for a callback before the picture is presented, its arrival clears `awaited`,
 * and lastPictureTaken reads the connection until that happens or the time is up. The answers have
 * an event queue of their own, so that waiting here dispatches none of SDL's events. Without a
 * Wayland window `in` stays null and the answer is true at once.
 */
#include "platform/screen_pace.h"

#include <SDL.h>
#include <SDL_syswm.h>

#include "platform/system.h"

#ifdef SDL_VIDEO_DRIVER_WAYLAND
#include <poll.h>
#include <wayland-client.h>

#include <algorithm>

struct ScreenPace::Inside {
    wl_display* display;
    wl_event_queue* queue;
    wl_surface* surface;  // the window's, with answers in our own queue
    wl_callback* awaited = nullptr;

    void forget() {
        if (awaited) wl_callback_destroy(awaited);
        awaited = nullptr;
    }
};

ScreenPace::ScreenPace(void* window) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(static_cast<SDL_Window*>(window), &info) || info.subsystem != SDL_SYSWM_WAYLAND)
        return;
    wl_display* display = info.info.wl.display;
    wl_event_queue* queue = wl_display_create_queue(display);
    auto* surface = static_cast<wl_surface*>(wl_proxy_create_wrapper(info.info.wl.surface));
    // Only the wrapper moves to our queue: callbacks made through it inherit that queue, while
    // SDL's surface keeps its own.
    wl_proxy_set_queue(reinterpret_cast<wl_proxy*>(surface), queue);
    in = std::make_unique<Inside>(Inside{display, queue, surface});
}

ScreenPace::~ScreenPace() {
    if (!in) return;
    in->forget();
    wl_proxy_wrapper_destroy(in->surface);
    wl_event_queue_destroy(in->queue);
}

void ScreenPace::expectPicture() {
    if (!in) return;
    static constexpr wl_callback_listener listener = {
        [](void* inside, wl_callback*, std::uint32_t) { static_cast<Inside*>(inside)->forget(); }};
    // At most one callback is outstanding, so a late answer for an earlier picture cannot pass for
    // this one.
    in->forget();
    in->awaited = wl_surface_frame(in->surface);
    wl_callback_add_listener(in->awaited, &listener, in.get());
}

void ScreenPace::forgetPicture() {
    if (in) in->forget();
}

bool ScreenPace::lastPictureTaken(double seconds) {
    if (!in) return true;
    const double end = nowSeconds() + seconds;
    while (in->awaited) {
        // Nonzero means that events already wait in the queue; they must be dispatched before a
        // read can be prepared.
        if (wl_display_prepare_read_queue(in->display, in->queue) != 0) {
            wl_display_dispatch_queue_pending(in->display, in->queue);
            continue;
        }
        wl_display_flush(in->display);
        pollfd answer{wl_display_get_fd(in->display), POLLIN, 0};
        // The added 1 keeps a remainder below a millisecond from becoming a poll that does not
        // wait.
        const int left = static_cast<int>(std::max(end - nowSeconds(), 0.0) * 1000 + 1);
        if (poll(&answer, 1, left) <= 0) {
            // A prepared read has to end in a read or a cancel, or other threads that read this
            // connection would hang.
            wl_display_cancel_read(in->display);
            return false;
        }
        if (wl_display_read_events(in->display) < 0) return true;  // the driver will tell why
        wl_display_dispatch_queue_pending(in->display, in->queue);
        // Events for other queues wake the poll too, so the time is checked again here.
        if (in->awaited && nowSeconds() > end) return false;
    }
    return true;
}
#else
struct ScreenPace::Inside {};
ScreenPace::ScreenPace(void*) {}
ScreenPace::~ScreenPace() = default;
void ScreenPace::expectPicture() {}
void ScreenPace::forgetPicture() {}
bool ScreenPace::lastPictureTaken(double) { return true; }
#endif
