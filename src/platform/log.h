#pragma once

#include <atomic>
#include <cstdarg>
#include <cstdint>
#include <mutex>
#include <string>

namespace quobi {

// The system's one log: a line goes to the device's log and, when it matters, to the day's file in the
// writable folder. Callable from every thread.
//
//     quobi::Log::getInstance()->writeLog(4, "Lobby", "joined table %s", table.c_str());
class Log {
public:
    // One bit: 1 error, 2 warning, 4 debug, 8 and 16 info, 32 debug that never reaches a file.
    // Unless the mask says otherwise, only level 1 is written at all.
    using LOGLEVEL = std::uint32_t;

    static Log* getInstance();
    static void Destruct();  // back to the state of the first start

    // The compiler checks the format, so texts from outside can only be values ("%s").
    [[gnu::format(printf, 4, 5)]] void writeLog(LOGLEVEL level, const char* tag, const char* format, ...);
    void WriteLog(LOGLEVEL level, const char* tag, const std::string& format, std::va_list arguments);
    void writeToFile(const std::string& line);

    std::string getLogFileName() const;  // the full path
    static std::string getTimeStamp();   // local time, "2024-03-05 17:08:09"

    // Lets every level but 32 reach the file, and tells the Java side. An empty name returns to files named by the day.
    void setFileWrite(bool enable, const std::string& fileName);

private:
    Log() = default;

    std::atomic<std::uint32_t> logMask_ = 1;
    std::atomic<bool> fileWrite_ = false;
    mutable std::mutex mutex_;  // guards the name
    std::string logFileName_;

public:  // Spare: nothing calls these.
    void setLogMask(std::uint32_t mask) { logMask_ = mask; }
    std::uint32_t getLogMask() const { return logMask_; }
};

}  // namespace quobi

// Switches the file log of the Java side only.
extern "C" void setFileWriteJNI(bool enable);
