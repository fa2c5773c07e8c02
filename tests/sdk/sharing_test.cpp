#include "engine/device/links.h"
#include "sdk/share_via_handler.h"

#include <fstream>

#include "world.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class SharingTest : public BridgeTest, protected ShareViaListener {
protected:
    SharingTest() { bridge.addListener(this); }

    void onShareCancel() override { note("cancelled"); }
    void onShareClosed() override { note("closed"); }
    void onShareError(ErrorCode code, std::string message) override {
        note("error " + std::to_string(int(code)) + " " + message);
    }

    static std::string picture(const std::string& name) {
        const std::string path = JavaDevice::folder() + "/" + name;
        std::ofstream(path) << name;
        return path;
    }
    static std::string shared(const std::string& name) { return JavaDevice::folder() + "/shared/" + name; }

    ShareViaHandler bridge;
};

TEST_F(SharingTest, TextsGoOutAtOnce) {
    const engine::LinkRecorder links;
    bridge.fillOnlyTextSharingApps({"messaging"});
    bridge.share("Quiz", "Come!", "");
    bridge.shareWithApplicationList(std::vector<std::string>{"mail", "sms", "chat"}, "Quiz", "Come!", "");
    bridge.shareViaWhatsApp("Come!");
    bridge.shareViaMail("help@quiz.test", "Help", "me");
    EXPECT_THAT(phone_.takeCalls(),
                ElementsAre("ShareVia.fillOnlyTextSharingApps(messaging)", "ShareVia.share(Quiz, Come!, )",
                            "ShareVia.shareWithApplicationList(mail,sms,chat, Quiz, Come!, )",
                            "ShareVia.shareViaWhatsApp(Come!)", "ShareVia.shareViaMail(help@quiz.test, Help, me)"));
    EXPECT_THAT(heard(), ElementsAre("closed", "closed", "closed", "closed"));
}

TEST_F(SharingTest, EachPictureGoesWithItsOwnText) {
    const std::string first = picture("first.png"), second = picture("second.png");
    bridge.share("1", "first", first);
    bridge.share("2", "second", second);
    EXPECT_THAT(calls(), ElementsAre("Helper.saveAndGetExternalImagePath(" + first + ")",
                                     "Helper.saveAndGetExternalImagePath(" + second + ")",
                                     "ShareVia.share(1, first, " + shared("first.png") + ")",
                                     "ShareVia.share(2, second, " + shared("second.png") + ")"));
    heard();
    phone_.setAnswer("Helper.saveAndGetExternalImagePath", "");
    bridge.share("1", "first", first);
    EXPECT_THAT(heard(), ElementsAre("error 3 PermissionDenied"));
}

TEST_F(SharingTest, ResultsReachTheListeners) {
    phone_.setAnswer("ShareVia.share", "0\n1\n2 x\n3\n4\n5 none\n6 mail\n7 odd\n8 full\n9");
    bridge.share("", "", "");
    EXPECT_THAT(heard(),
                ElementsAre("cancelled", "closed", "error 0 none", "error 1 mail", "error 2 odd", "error 3 full"));
}

TEST_F(SharingTest, AMissingPlugInIsLookedForAgain) {
    {
        const WithoutJava none;
        const WholeLog log;
        bridge.share("", "", "");
        EXPECT_FALSE(log.contains("Error in loading plugin"));
        bridge.shareViaWhatsApp("");
        EXPECT_TRUE(log.contains("Error in loading plugin"));
    }
    EXPECT_THAT(heard(), IsEmpty());
    bridge.share("", "", "");
    EXPECT_THAT(heard(), ElementsAre("closed"));
}

}  // namespace
