#include <cstdlib>

// Default settings of all test programs. Programs with a Java VM define their own sanitizer options in
// device/java_device.cpp. Those replace the weak definitions here.

// Plays no sound during tests. Tests that check sounds record them with a SoundRecorder.
[[maybe_unused]] static const bool is_silent = setenv("ALSOFT_DRIVERS", "null", 0) == 0;

// LeakSanitizer cannot follow the way in which fontconfig stores its pointers, and reports all of its memory as leaked.
extern "C" __attribute__((weak)) const char* __lsan_default_suppressions() { return "leak:libfontconfig\n"; }

// LeakSanitizer sometimes crashes because it records wrong addresses for the thread-local storage of libraries that
// were loaded at run time. This option turns that recording off.
extern "C" __attribute__((weak)) const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

// ThreadSanitizer does not understand how the threads of these libraries synchronize, and reports false data races.
extern "C" const char* __tsan_default_suppressions() {
    return "race:swrast_dri.so\nrace:libfontconfig.so\nrace:libopenal.so\nrace:libSDL2-2.0.so\n";
}

// Keeps libraries loaded until the program ends. Drivers hold some memory until then, and LeakSanitizer would report it
// as leaked if their library had been unloaded.
extern "C" int dlclose(void*) { return 0; }
