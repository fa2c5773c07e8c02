#include "platform/log.h"

#include "engine/device/files.h"
#include "phone_test.h"

namespace {

class LogTest : public PhoneTest {};

TEST_F(LogTest, JavaCodeUsesTheSameLogFileAsTheGame) {
    quobi::Log::getInstance()->setFileWrite(true, "play.log.txt");
    EXPECT_EQ(phone_.callNative("QbLog.getLogFileName"), engine::writableFolder() + "play.log.txt");
    EXPECT_THAT(phone_.callNative("QbLog.getTimeStamp"), testing::MatchesRegex("[0-9-]{10} [0-9:]{8}"));
    EXPECT_THAT(phone_.takeCalls(), testing::ElementsAre("QbLog.setFileWrite(true)"));
    quobi::Log::Destruct();
}

}  // namespace
