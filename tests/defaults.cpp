#include <cstdlib>

// What holds for every test program. A program with a Java VM has sanitizer options of its own
// (device/java_device.cpp), hence the weak ones.

// Tests that listen use an output of their own (SoundRecorder).
[[maybe_unused]] static const bool is_silent = setenv("ALSOFT_DRIVERS", "null", 0) == 0;

// The leak check cannot follow how fontconfig notes the places of what it keeps, and takes it all for lost.
extern "C" __attribute__((weak)) const char* __lsan_default_suppressions() { return "leak:libfontconfig\n"; }

// What threads keep for libraries that were loaded late is noted wrongly at times, and the leak check then crashes.
extern "C" __attribute__((weak)) const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

// The threads of the software renderer, the search for fonts, the sound library and SDL have their own ways of waiting
// for each other.
extern "C" const char* __tsan_default_suppressions() {
    return "race:swrast_dri.so\nrace:libfontconfig.so\nrace:libopenal.so\nrace:libSDL2-2.0.so\n";
}

// Drivers keep some memory to the end. Unloaded before it, they would look like leaks.
extern "C" int dlclose(void*) { return 0; }
