#pragma once

#include <functional>
#include <string>
#include <string_view>

// Further helper functions for screens. QuobiLabel has its own version of checkIfUTF().
bool checkIfUTF(std::string_view text);  // returns true for ASCII text
void captureScreenshot(std::function<void(bool saved, const std::string& path)> callback, const std::string& fileName);
inline float getSystemVersion() { return 10.0f; }
