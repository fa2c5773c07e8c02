// The leak check cannot follow how fontconfig notes the places of what it keeps, and takes it all for lost. Weak,
// since tests with a Java VM have a longer list (device/java_device.cpp).
extern "C" __attribute__((weak)) const char* __lsan_default_suppressions() { return "leak:libfontconfig\n"; }

// What threads keep for libraries that were loaded late is noted wrongly at times, and the leak check then crashes.
// Weak for the same reason.
extern "C" __attribute__((weak)) const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

// Drivers keep some memory to the end. Unloaded before it, they would look like leaks.
extern "C" int dlclose(void*) { return 0; }
