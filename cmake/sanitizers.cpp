// Part of every program that is built with sanitizers: what their reports leave out.

// Graphics drivers stay loaded, so that the reports can name them.
extern "C" int dlclose(void*) { return 0; }

// Kept by these libraries until the process ends, and not ours to free.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libdbus-1\nleak:libvulkan\nleak:libLLVM\nleak:libVkLayer\n";
}

// Built without the sanitizer, so that their locks are invisible to it.
extern "C" const char* __tsan_default_suppressions() {
    return "race:libfontconfig\nrace:libglib\nrace:libpulse\nrace:libdbus-1\nrace:libvulkan\n"
           "race:libLLVM\nrace:libVkLayer\nmutex:libvulkan\ndeadlock:libvulkan\n";
}
