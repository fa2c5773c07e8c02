#include "platform/device/device_helper.h"

#include <gtest/gtest.h>

#include <thread>

#include "platform/device/game_helper.h"
#include "platform/device/location_manager.h"
#include "platform/device/push_notification_helper.h"
#include "platform/spare/device_extras.h"
#include "platform/spare/mail_sender.h"
#include "world.h"

namespace {

using quobi::DeviceHelper;

TEST(DeviceHelper, ReturnsDefaultValuesWhenJavaIsNotAvailable) {
    const World world;
    DeviceHelper* device = DeviceHelper::getInstance();
    EXPECT_FALSE(device->IsNetworkAvailable());
    EXPECT_FALSE(quobi::isAppOnForeground());
    for (const std::string& text :
         {device->getNormalizedDeviceId(), device->getAndroidId(), device->getAdvertisingId(), device->getAppVersion(),
          quobi::getInstalledApplications(), quobi::getNumberInFormat(5)}) {
        EXPECT_EQ(text, "");
    }
    EXPECT_EQ(quobi::getNumberInShortFormat(-1'500'000'000'000), "-1500000000000");
    EXPECT_TRUE(device->getKeyValueFromUrl("game://x?a=b").empty());

    const GameHelper* game = GameHelper::getInstance();
    EXPECT_EQ(game->getChipsInShortFormat(150000), "0");
    game->playVibration();
    game->closeApplication();
    quobi::PushNotificationHelper::getInstance()->EnablePushNotification();
    quobi::MailSenderAndr().WriteEmailTo("to", "subject", "text", {});
    EXPECT_EQ(quobi::LocationManager::getInstance()->getLocationSync(nullptr, true).latitude, "0.0");
}

// With the thread sanitizer, this test also finds unsynchronized access to the stored texts.
TEST(DeviceHelper, OtherThreadsCanReadDeviceIdsWhileTheIdsChange) {
    const World world;
    DeviceHelper* device = DeviceHelper::getInstance();
    std::thread session([device] {
        const std::string last = "id 99";
        while (device->getNormalizedDeviceId() != last || device->getAdvertisingId() != last) std::this_thread::yield();
    });
    for (int i = 0; i < 100; ++i) {
        const std::string id = "id " + std::to_string(i);
        device->onDeviceIdRcvd(true, id);
        device->onAdvertisingIdReceived(id);
        World::step();
    }
    session.join();
    EXPECT_EQ(device->getNormalizedDeviceId(), "id 99");
}

}  // namespace
