#include "platform/device/device_helper.h"

#include <fstream>

#include "engine/device/files.h"
#include "engine/device/language.h"
#include "phone_test.h"

using engine::TextMap;
using quobi::DeviceHelper;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

class DeviceHelperTest : public PhoneTest {
protected:
    // Returns a callback that records its result.
    auto makeRecorder(const std::string& label) {
        return [this, label](bool success, const std::string& text) {
            results_.push_back(label + (success ? " yes " : " no ") + text);
        };
    }

    std::vector<std::string> results_;
};

TEST_F(DeviceHelperTest, ReturnsThePropertiesOfTheDevice) {
    DeviceHelper& device = *device_;
    const struct {
        const char* method;
        std::string (DeviceHelper::*ask)() const;
    } facts[] = {
        {"Helper.getApplicationName", &DeviceHelper::getAppName},
        {"Helper.getAppVersionName", &DeviceHelper::getAppVersion},
        {"Helper.getInstallerStoreName", &DeviceHelper::getInstallerStoreName},
        {"Helper.getDeviceModel", &DeviceHelper::getDeviceModel},
        {"Helper.getDeviceOSVersion", &DeviceHelper::getDeviceOsVer},
        {"Helper.getNetworkType", &DeviceHelper::getNetworkType},
        {"Helper.getCurrencyCode", &DeviceHelper::getCurrencyCode},
        {"Helper.getAllowedPermissions", &DeviceHelper::getAllowedPermissions},
    };
    for (const auto& [method, ask] : facts) {
        for (const std::string answer : {"first", "later 🎉"}) {
            phone_.setAnswer(method, answer);
            EXPECT_EQ((device.*ask)(), answer) << method;
        }
    }

    const struct {
        const char* method;
        std::string (DeviceHelper::*ask)();
    } kept[] = {
        {"Helper.getAndroidId", &DeviceHelper::getAndroidId},
        {"Helper.getOperator", &DeviceHelper::getOperator},
        {"Helper.getDeviceOEM", &DeviceHelper::getDeviceOEM},
    };
    for (const auto& [method, ask] : kept) {
        phone_.setAnswer(method, "");
        EXPECT_EQ((device.*ask)(), "") << method;
        phone_.setAnswer(method, "known");
        EXPECT_EQ((device.*ask)(), "known") << method;
        phone_.setAnswer(method, "other");
        EXPECT_EQ((device.*ask)(), "known") << method;
    }

    EXPECT_THAT(device_->getKeyValueFromUrl("game://open?screen=shop&who=Zo%C3%AB#top"),
                ElementsAre(Pair("screen", "shop"), Pair("who", "Zoë")));
}

TEST_F(DeviceHelperTest, ReturnsTheNameOfTheCurrentLanguage) {
    const engine::Language before = engine::currentLanguage();
    const std::pair<int, const char*> names[] = {{0, "ENGLISH"}, {9, "JAPANESE"}, {18, "BULGARIAN"}, {19, "ENGLISH"}};
    for (const auto& [language, name] : names) {
        engine::setLanguage(static_cast<engine::Language>(language));
        EXPECT_EQ(device_->getLocaleLanguage(), name);
    }
    engine::setLanguage(before);
}

TEST_F(DeviceHelperTest, ReportsNetworkChangesToListenersInTheNextFrame) {
    EXPECT_TRUE(device_->IsNetworkAvailable());
    std::vector<std::string> reports;
    const auto listen = [&](const char* label) {
        device_->SetNetworkChangeListener(
            [&, label](bool online) { reports.push_back(label + std::to_string(online)); });
    };
    listen("session ");
    device_->SetNetworkChangeListener(nullptr);
    listen("splash ");

    phone_.setAnswer("Helper.isNetworkAvailable", "false");
    phone_.waitUntilIdle();
    EXPECT_FALSE(device_->IsNetworkAvailable());
    EXPECT_THAT(reports, IsEmpty());
    listen("late ");
    phone_.processUntilIdle();
    EXPECT_THAT(reports, ElementsAre("session 0", "splash 0"));
}

TEST_F(DeviceHelperTest, RequestsTheDeviceIdOnlyOnce) {
    phone_.setAnswer("Helper.getDeviceId", "");
    EXPECT_EQ(device_->getUniqueIdentifier(true, makeRecorder("first")), "");
    phone_.processUntilIdle();
    EXPECT_THAT(results_, IsEmpty());
    EXPECT_THAT(phone_.takeCalls(), ElementsAre("Helper.getDeviceId(true)"));

    // A callback that requests the device ID again must not disturb the callbacks after it.
    device_->getUniqueIdentifier(false, [this](bool, const std::string&) {
        results_.push_back("again");
        for (int i = 0; i < 20; ++i) device_->getUniqueIdentifier(false, makeRecorder("nested"));
    });
    device_->getUniqueIdentifier(false, makeRecorder("third"));
    phone_.callNative("Helper.deviceIdCb", {"true", "d-1"});
    phone_.processUntilIdle();
    ASSERT_EQ(results_.size(), 23u);
    results_.resize(4);
    EXPECT_THAT(results_, ElementsAre("first yes d-1", "again", "third yes d-1", "nested yes d-1"));

    phone_.takeCalls();
    DeviceHelper::destruct();  // simulates a restart of the game
    device_ = DeviceHelper::getInstance();
    results_.clear();
    EXPECT_EQ(device_->getUniqueIdentifier(false, makeRecorder("next day")), "d-1");
    EXPECT_THAT(results_, IsEmpty());
    phone_.processUntilIdle();
    EXPECT_THAT(results_, ElementsAre("next day yes d-1"));
    EXPECT_THAT(phone_.takeCalls(), Not(testing::Contains(testing::HasSubstr("getDeviceId"))));
}

TEST_F(DeviceHelperTest, ReportsAFailedDeviceIdRequestWithoutSavingAnId) {
    phone_.setAnswer("Helper.getDeviceId", "");
    device_->getUniqueIdentifier(false, makeRecorder("asked"));
    phone_.callNative("Helper.deviceIdCb", {"false", ""});
    phone_.processUntilIdle();
    EXPECT_THAT(results_, ElementsAre("asked no "));
    phone_.setAnswer("Helper.getDeviceId", "d-2");
    EXPECT_EQ(device_->getNormalizedDeviceId(), "d-2");
    EXPECT_EQ(engine::settings().getText("unique_identifier"), "d-2");
}

TEST_F(DeviceHelperTest, ReceivesTheAdvertisingIdInALaterFrame) {
    phone_.setAnswer("Helper.getAdvertisingId", "ad-1");
    phone_.callNative("Helper.advertisingIdReceived", {""});
    phone_.processUntilIdle();
    EXPECT_EQ(device_->getAdvertisingId(), "");
    phone_.processUntilIdle();
    EXPECT_EQ(device_->getAdvertisingId(), "ad-1");
}

TEST_F(DeviceHelperTest, StartsEvenIfTheDeviceReportsTheAdvertisingIdImmediately) {
    phone_.setAnswer("Helper.getAdvertisingId", "now ad-1");
    DeviceHelper::destruct();
    device_ = DeviceHelper::getInstance();
    phone_.processUntilIdle();
    EXPECT_EQ(device_->getAdvertisingId(), "ad-1");
}

TEST_F(DeviceHelperTest, EachRequestToCopyAnImageReceivesThePathOfTheCopy) {
    const std::string image = engine::writableFolder() + "frame.png";
    ASSERT_TRUE(engine::writeFile(image, "pixels"));
    device_->saveAndGetImagePathInExternalStorage(image, makeRecorder("first"));
    device_->saveAndGetImagePathInExternalStorage(image, makeRecorder("second"));
    phone_.processUntilIdle();
    const std::string copy = JavaDevice::dataFolder() + "/shared/frame.png";
    EXPECT_THAT(results_, ElementsAre("first yes " + copy, "second yes " + copy));
    EXPECT_EQ(engine::readFile(copy), "pixels");

    device_->saveAndGetImagePathInExternalStorage("/no/such.png", makeRecorder("third"));
    phone_.processUntilIdle();
    EXPECT_EQ(results_.back(), "third no ");
}

TEST_F(DeviceHelperTest, PassesDeepLinksAndAttributionDataToTheirListeners) {
    phone_.callNative("Helper.deepIntegratedMessageRecieved", {"?too=early"});
    phone_.callNative("Helper.attributionTrack", {"source=poster"});
    phone_.processUntilIdle();
    std::vector<TextMap> messages;
    std::vector<std::string> attributions;
    device_->m_deepIntegrationCallback = [&](const TextMap& message) { messages.push_back(message); };
    device_->SetAttributionListener([&](const std::string& data) { attributions.push_back(data); });
    phone_.callNative("Helper.deepIntegratedMessageRecieved", {"?table=7&name=Zo%C3%AB"});
    phone_.callNative("Helper.deepIntegratedMessageRecieved", {""});
    phone_.callNative("Helper.attributionTrack", {"network=friends"});
    EXPECT_THAT(messages, IsEmpty());
    phone_.processUntilIdle();
    EXPECT_THAT(messages, ElementsAre(TextMap{{"name", "Zoë"}, {"table", "7"}}, TextMap{}));
    EXPECT_THAT(attributions, ElementsAre("source=poster", "network=friends"));
}

}  // namespace
