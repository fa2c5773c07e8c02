#include "platform/device/push_notification_helper.h"

#include "phone_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class PushNotificationHelperTest : public PhoneTest {};

TEST_F(PushNotificationHelperTest, SendsThePushTokenWhenEnabledAndAnEmptyTokenWhenDisabled) {
    auto* push = quobi::PushNotificationHelper::getInstance();
    push->EnablePushNotification();  // Java has no token yet
    phone_.callNative("GCMHelper.onPushTokenReceived", {"early"});
    phone_.processUntilIdle();
    EXPECT_THAT(phone_.takeCalls(), ElementsAre("GCMHelper.getPushToken()"));

    std::vector<std::string> sent;
    // The session sets this function when it begins.
    push->m_setPushToken = [&](const std::string& token) { sent.push_back(token); };
    push->EnablePushNotification();
    push->DisablePushNotification();
    push->EnablePushNotification();
    EXPECT_THAT(sent, ElementsAre("early", "", "early"));
    EXPECT_THAT(phone_.takeCalls(), IsEmpty());

    sent.clear();
    phone_.callNative("GCMHelper.onPushTokenReceived", {""});
    phone_.setAnswer("GCMHelper.getPushToken", "new");
    phone_.processUntilIdle();
    push->EnablePushNotification();
    EXPECT_THAT(sent, ElementsAre(""));
    phone_.processUntilIdle();
    EXPECT_THAT(sent, ElementsAre("", "new"));

    push->m_setPushToken = nullptr;
    push->OnPushTokenReceived("");
}

}  // namespace
