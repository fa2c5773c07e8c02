#include "platform/device/game_helper.h"

#include <stdexcept>
#include <thread>

#include "engine/device/device_log.h"
#include "phone_test.h"

using testing::ElementsAre;

namespace {

class GameHelperTest : public PhoneTest {
protected:
    const GameHelper* helper_ = GameHelper::getInstance();
};

TEST_F(GameHelperTest, FormatsCoinAmountsWithTheJavaNumberFormatter) {
    EXPECT_EQ(helper_->getChipsInFormat(1234567), "12,34,567");
    EXPECT_EQ(helper_->getChipsInShortFormat(150000), "1.5 Lakh");
    phone_.setAnswer("NumberFormatter.getNumInLakhOrCrore", "US1.5 US");
    EXPECT_EQ(helper_->getChipsInShortFormat(150000), "1.5 US");
}

TEST_F(GameHelperTest, DoesNotVibrateWhenVibrationIsTurnedOff) {
    helper_->playVibration();
    helper_->printCrashlyticsLog("a trail");
    helper_->closeApplication();
    engine::settings().setBool("VIBRATION", false);
    helper_->playVibration();
    EXPECT_THAT(phone_.takeCalls(), ElementsAre("SoundUtil.vibrate()", "AppActivity.printCrashlyticsLog(a trail)",
                                                "AppActivity.closeApplication()"));
}

TEST_F(GameHelperTest, ReturnsTheDownloadProgressToAWebPageWithoutTheMainThread) {
    const char* const native = "MyJavascriptInterface.getTournamentContentDownloadInfo";
    EXPECT_EQ(phone_.callNative(native, {"cup"}), "0");
    std::thread::id thread;
    GameHelper::getInstance()->setDownloadProgressProvider([&](const std::string& content) {
        thread = std::this_thread::get_id();
        return "zoë@quiz:" + content + ":80";
    });
    EXPECT_EQ(phone_.callNative(native, {"cup 🏆"}), "zoë@quiz:cup 🏆:80");
    EXPECT_NE(thread, std::this_thread::get_id());

    const engine::LogRecorder log;
    GameHelper::getInstance()->setDownloadProgressProvider(
        [](const std::string&) -> std::string { throw std::runtime_error("no such cup"); });
    EXPECT_EQ(phone_.callNative(native, {"cup"}), "") << "an exception must not reach Java";
    EXPECT_TRUE(log.contains("no such cup"));
    GameHelper::getInstance()->setDownloadProgressProvider(nullptr);
}

}  // namespace
