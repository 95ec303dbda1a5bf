// Part of every program that is built with sanitizers: what their reports leave out.

// Kept by these libraries until the process ends, and not ours to free.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libdbus-1\nleak:libvulkan\nleak:libLLVM\n";
}

// Built without the sanitizer, so that their locks are invisible to it.
extern "C" const char* __tsan_default_suppressions() {
    return "called_from_lib:libvulkan\ncalled_from_lib:libLLVM\ncalled_from_lib:libSDL2\n"
           "called_from_lib:libpulse\ncalled_from_lib:libglib\ncalled_from_lib:libdbus-1\n";
}
