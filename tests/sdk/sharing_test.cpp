/*
 * Tests sharing of texts and pictures through the simulated phone. A text goes straight to the
 * share plug-in, while a picture takes two steps: the device helper first returns an external path
 * for it, and only then is the share call made with that path. The handler must therefore keep
 * each text together with its picture until the path arrives. The fixture listens to the handler
 * and records the outcomes as strings.
 */
#include "engine/device/device_clock.h"
#include "engine/device/links.h"
#include "sdk/share_via_handler.h"

#include <fstream>

#include "sdk_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class SharingTest : public SdkTest, protected ShareViaListener {
protected:
    SharingTest() { shareHandler.addListener(this); }

    void onShareCancel() override { recordEvent("cancelled"); }
    void onShareClosed() override { recordEvent("closed"); }
    void onShareError(ErrorCode code, std::string message) override {
        recordEvent("error " + std::to_string(int(code)) + " " + message);
    }

    static std::string makePicture(const std::string& name) {
        const std::string path = JavaDevice::dataFolder() + "/" + name;
        // The temporary stream closes at the end of this statement, so the file is complete before
        // its path is used.
        std::ofstream(path) << name;
        return path;
    }
    static std::string sharedPathOf(const std::string& name) { return JavaDevice::dataFolder() + "/shared/" + name; }

    ShareViaHandler shareHandler;
};

TEST_F(SharingTest, SharesTextsWithTheRequestedApplications) {
    const engine::LinkRecorder links;
    shareHandler.fillOnlyTextSharingApps({"messaging"});
    shareHandler.share("Quiz", "Come!", "");
    shareHandler.shareWithApplicationList(std::vector<std::string>{"mail", "sms", "chat"}, "Quiz", "Come!", "");
    shareHandler.shareViaWhatsApp("Come!");
    shareHandler.shareViaMail("help@quiz.test", "Help", "me");
    // Takes the calls directly, without processing the phone first: requests without a picture
    // reach the plug-in at once.
    EXPECT_THAT(phone_.takeCalls(),
                ElementsAre("ShareVia.fillOnlyTextSharingApps(messaging)", "ShareVia.share(Quiz, Come!, )",
                            "ShareVia.shareWithApplicationList(mail,sms,chat, Quiz, Come!, )",
                            "ShareVia.shareViaWhatsApp(Come!)", "ShareVia.shareViaMail(help@quiz.test, Help, me)"));
    EXPECT_THAT(takeEvents(), ElementsAre("closed", "closed", "closed", "closed"));
}

TEST_F(SharingTest, SharesEachPictureWithItsOwnText) {
    const std::string first = makePicture("first.png"), second = makePicture("second.png");
    shareHandler.share("1", "first", first);
    shareHandler.share("2", "second", second);
    // Both paths are requested before either picture is shared, so each reply has to be matched to
    // its own request.
    EXPECT_THAT(takeCalls(), ElementsAre("Helper.saveAndGetExternalImagePath(" + first + ")",
                                         "Helper.saveAndGetExternalImagePath(" + second + ")",
                                         "ShareVia.share(1, first, " + sharedPathOf("first.png") + ")",
                                         "ShareVia.share(2, second, " + sharedPathOf("second.png") + ")"));
    takeEvents();
    // An empty path means that the picture could not be stored. It is reported as an error, and
    // nothing is shared.
    phone_.setAnswer("Helper.saveAndGetExternalImagePath", "");
    shareHandler.share("1", "first", first);
    EXPECT_THAT(takeEvents(), ElementsAre("error 3 PermissionDenied"));
}

TEST_F(SharingTest, NewRequestReplacesOneWithoutAReplyAfterSomeTime) {
    engine::TestClock clock;
    const std::string first = makePicture("first.png"), second = makePicture("second.png");
    shareHandler.initShare();
    {
        // Without Java the path request gets no reply, so the first request stays pending.
        const WithoutJava withoutReply;
        shareHandler.share("1", "first", first);
    }
    // After 14 the pending request still blocks, and the second one is dropped. One more makes 15,
    // and from then on a new request may replace it.
    clock.advance(14);
    shareHandler.share("2", "too early", second);
    EXPECT_THAT(takeCalls(), IsEmpty());

    clock.advance(1);
    // The late reply to the first request arrives before the reply to the last one.
    quobi::DeviceHelper::getInstance()->onExternalPathReceived(true, sharedPathOf("first.png"));
    shareHandler.share("3", "second", second);
    // Neither "first" nor "too early" is ever shared, and the late path of the first picture is
    // not combined with the third text.
    EXPECT_THAT(takeCalls(), ElementsAre("Helper.saveAndGetExternalImagePath(" + second + ")",
                                         "ShareVia.share(3, second, " + sharedPathOf("second.png") + ")"));
}

TEST_F(SharingTest, ReportsCancelledClosedAndFailedSharingToItsListener) {
    // Each line is one reply, a code with an optional message. Codes 5 to 8 become errors 0 to 3,
    // so "8 full" gives "error 3 full". Codes 2, 3, 4 and 9 are ignored, which leaves six events
    // from ten replies.
    phone_.setAnswer("ShareVia.share", "0\n1\n2 x\n3\n4\n5 none\n6 mail\n7 odd\n8 full\n9");
    shareHandler.share("", "", "");
    EXPECT_THAT(takeEvents(),
                ElementsAre("cancelled", "closed", "error 0 none", "error 1 mail", "error 2 odd", "error 3 full"));
}

TEST_F(SharingTest, TriesToLoadAMissingPlugInAgainAtTheNextCall) {
    {
        const WithoutJava none;
        const FullLogRecorder log;
        shareHandler.share("", "", "");
        // Must be checked before the next call, which does log this line.
        EXPECT_FALSE(log.contains("Error in loading plugin"));
        shareHandler.shareViaWhatsApp("");
        EXPECT_TRUE(log.contains("Error in loading plugin"));
    }
    EXPECT_THAT(takeEvents(), IsEmpty());
    shareHandler.share("", "", "");
    EXPECT_THAT(takeEvents(), ElementsAre("closed"));
}

}  // namespace
