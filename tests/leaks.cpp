// The leak check cannot follow how fontconfig notes the places of what it keeps, and takes it all for lost. Weak,
// since tests with a Java VM have a longer list (device/java_device.cpp).
extern "C" __attribute__((weak)) const char* __lsan_default_suppressions() { return "leak:libfontconfig\n"; }
