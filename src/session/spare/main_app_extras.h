#pragma once

#include <functional>
#include <string>

// More services of the application, beside those of CMainApp.
std::string GetRandomID();  // 36 characters: hexadecimal digits in five groups

// Main thread only. The function runs in a later frame.
void runOnMainThread(const std::function<void()>& function);

// Nothing is known of these here.
inline std::string GetAppFolderPath() { return {}; }
inline std::string GetFilePath() { return {}; }
inline double GetUTCTimeIntervalSinceCurrent(double) { return 0; }
