#pragma once

#include <string>
#include <string_view>
#include <vector>

// The device's own log, here standard error. Callable from every thread.
namespace engine {

enum class LogPriority { Debug = 3, Info = 4, Warning = 5, Error = 6 };

// A text over 65,535 characters, its trailing line break included, is cut there.
void writeDeviceLog(LogPriority priority, std::string_view tag, std::string_view text);

// One line of priority debug. The compiler checks the format, so texts from outside can only be values.
[[gnu::format(printf, 1, 2)]] void debugLine(const char* format, ...);

struct LogLine {
    LogPriority priority;
    std::string tag;
    std::string text;
};

// While one lives, the log's lines are kept here instead of being printed. For tests; one at a time.
class LogRecorder {
public:
    LogRecorder();
    ~LogRecorder();
    LogRecorder(const LogRecorder&) = delete;
    LogRecorder& operator=(const LogRecorder&) = delete;

    std::vector<LogLine> lines() const;
    bool contains(std::string_view text) const;
};

}  // namespace engine
