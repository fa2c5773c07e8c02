#include "platform/log.h"

#include <gtest/gtest.h>

#include <ctime>
#include <stdexcept>

#include "engine/device/device_clock.h"
#include "engine/device/device_log.h"
#include "platform/threads/worker.h"
#include "world.h"

namespace {

using engine::LogPriority;

class LogTest : public testing::Test {
protected:
    LogTest() { quobi::Log::Destruct(); }
    ~LogTest() override { quobi::Log::Destruct(); }

    World world_;
    engine::LogRecorder device_;
    quobi::Log* log_ = quobi::Log::getInstance();
};

double localTime(int year, int month, int day, int hour, int minute, int second) {
    std::tm time{};
    time.tm_year = year - 1900;
    time.tm_mon = month - 1;
    time.tm_mday = day;
    time.tm_hour = hour;
    time.tm_min = minute;
    time.tm_sec = second;
    time.tm_isdst = -1;
    return static_cast<double>(std::mktime(&time));
}

TEST_F(LogTest, WritesOnlyErrorsByDefaultAndOneFilePerDay) {
    engine::TestClock clock(localTime(2024, 3, 5, 23, 59, 59));
    log_->writeLog(quobi::Log::Debug, "Lobby", "not seen");
    log_->writeLog(quobi::Log::Error, "Lobby", "%d%% of %s", 50, "coins");
    clock.advance(1);
    log_->writeLog(quobi::Log::Error, "Lobby", "next day");

    const auto lines = device_.lines();
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_EQ(lines[0].priority, LogPriority::Error);
    EXPECT_EQ(lines[0].tag, "Lobby");
    EXPECT_EQ(lines[0].text, "50% of coins\n");
    EXPECT_EQ(world_.content("2024-03-05.log.txt"), "50% of coins\n");
    EXPECT_EQ(world_.content("2024-03-06.log.txt"), "next day\n");
    EXPECT_EQ(log_->getTimeStamp(), "2024-03-06 00:00:00");
}

TEST_F(LogTest, LogLevelDeterminesThePriorityAndWhetherTheFileIsWritten) {
    log_->setLogMask(63);
    log_->setFileWrite(true, "all.txt");
    for (const unsigned level : {1, 2, 3, 4, 8, 16, 32}) log_->writeLog(level, "T", "%u", level);
    EXPECT_EQ(world_.content("all.txt"), "1\n2\n3\n4\n8\n16\n");

    std::vector<LogPriority> priorities;
    for (const auto& line : device_.lines()) priorities.push_back(line.priority);
    EXPECT_EQ(priorities, (std::vector{LogPriority::Error, LogPriority::Warning, LogPriority::Error, LogPriority::Debug,
                                       LogPriority::Info, LogPriority::Info, LogPriority::Debug}));

    log_->setFileWrite(false, "");
    log_->writeLog(3, "T", "combined levels are no errors");
    EXPECT_EQ(world_.fileCount(), 1u);
}

TEST_F(LogTest, UsesTheTagAsFormatWhenTheFormatIsATab) {
    const char* tab = "\t";
    log_->writeLog(quobi::Log::Error, "round %d", tab, 5);
    ASSERT_EQ(device_.lines().size(), 1u);
    EXPECT_EQ(device_.lines()[0].tag, "\t");
    EXPECT_EQ(device_.lines()[0].text, "round 5\n");
}

TEST_F(LogTest, ExceptionsOfWorkerThreadsAreWrittenToTheLogFile) {
    quobi::Worker().post([] { throw std::runtime_error("100% wrong"); });
    EXPECT_EQ(engine::readFile(log_->getLogFileName()), " Known Exception caught : 100% wrong\n");
}

TEST_F(LogTest, TruncatesLongLinesAndReportsAMissingLogFolder) {
    log_->setFileWrite(false, "log.txt");
    log_->writeLog(quobi::Log::Error, "T", "%s", std::string(70000, 'x').c_str());
    EXPECT_EQ(world_.content("log.txt"), std::string(65535, 'x'));

    log_->setFileWrite(false, "no such folder/log.txt");
    log_->writeLog(quobi::Log::Error, "T", "kept");
    EXPECT_TRUE(device_.contains("kept"));
    EXPECT_TRUE(device_.contains("Can't Open " + world_.path("no such folder/log.txt") + " Log File"));
}

}  // namespace
