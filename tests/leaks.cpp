// The leak check cannot follow how fontconfig notes the places of what it keeps, and takes it all for lost.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig\n"; }
