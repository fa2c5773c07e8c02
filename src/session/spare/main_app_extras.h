#pragma once

#include <functional>
#include <string>

// Functions that are unused so far, but kept for later features.

std::string GetRandomID();  // 36 characters: hexadecimal digits in five groups

// Runs the function on the main thread, in a later frame.
void runOnMainThread(const std::function<void()>& function);

// These functions always return an empty text or 0.
inline std::string GetAppFolderPath() { return {}; }
inline std::string GetFilePath() { return {}; }
inline double GetUTCTimeIntervalSinceCurrent(double) { return 0; }
