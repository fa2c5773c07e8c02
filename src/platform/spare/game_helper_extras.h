#pragma once

#include <functional>
#include <string>
#include <string_view>

// Further helper functions for screens. The screens use QuobiLabel::checkIfUTF() instead of this checkIfUTF().
bool checkIfUTF(std::string_view text);  // despite its name, returns true if the text is plain ASCII
void captureScreenshot(std::function<void(bool saved, const std::string& path)> callback, const std::string& fileName);
inline float getSystemVersion() { return 10.0f; }
