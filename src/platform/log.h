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
//     quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "Lobby", "joined table %s", table.c_str());
class Log {
public:
    using LOGLEVEL = std::uint32_t;
    // Bits of the mask. At first only Error is written at all, and always to the day's file too: so it also carries
    // the lines that must be found there.
    enum : LOGLEVEL {
        Error = 1,
        Warning = 2,
        Debug = 4,
        Info = 8,
        Notice = 16,      // to the device the same as Info
        DeviceOnly = 32,  // debug that never reaches a file
    };

    static Log* getInstance();
    static void Destruct();  // back to the state of the first start

    // The compiler checks the format, so texts from outside can only be values ("%s").
    [[gnu::format(printf, 4, 5)]] void writeLog(LOGLEVEL level, const char* tag, const char* format, ...);
    void WriteLog(LOGLEVEL level, const char* tag, const std::string& format, std::va_list arguments);
    void writeToFile(const std::string& line);

    std::string getLogFileName() const;  // the full path
    static std::string getTimeStamp();   // local time, "2024-03-05 17:08:09"

private:
    Log() = default;

    std::atomic<std::uint32_t> logMask_ = Error;
    std::atomic<bool> fileWrite_ = false;
    mutable std::mutex mutex_;  // guards the name
    std::string logFileName_;

public:  // Spare: nothing calls these.
    // Lets every level but DeviceOnly reach the file, and tells the Java side. An empty name returns to files named by
    // the day.
    void setFileWrite(bool enable, const std::string& fileName);
    void setLogMask(std::uint32_t mask) { logMask_ = mask; }
    std::uint32_t getLogMask() const { return logMask_; }
};

}  // namespace quobi

// Switches the file log of the Java side only.
extern "C" void setFileWriteJNI(bool enable);
