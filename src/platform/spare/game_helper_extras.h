#pragma once

#include <functional>
#include <string>
#include <string_view>

// More small services, of which QuobiLabel has its own checkIfUTF.
bool checkIfUTF(std::string_view text);  // plain ASCII
void captureScreenshot(std::function<void(bool saved, const std::string& path)> callback, const std::string& fileName);
inline float getSystemVersion() { return 10.0f; }
