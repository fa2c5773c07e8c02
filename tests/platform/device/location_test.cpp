#include "phone_test.h"
#include "platform/device/location_manager.h"
#include "platform/spare/location_retriever.h"

using quobi::LocationManager;
using quobi::LocationRetriever;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class LocationTest : public PhoneTest {
protected:
    LocationTest() { locationManager_->updateLocation(false, "0.0", "0.0"); }

    auto makeRecorder(const std::string& label) {
        return [this, label](bool success, const std::string& latitude, const std::string& longitude) {
            results_.push_back(label + (success ? " yes " : " no ") + latitude + " " + longitude);
        };
    }

    LocationManager* locationManager_ = LocationManager::getInstance();
    std::vector<std::string> results_;
};

TEST_F(LocationTest, RequestsTheLocationFromTheDeviceUntilItIsKnown) {
    locationManager_->getLocation(makeRecorder("first"), false);
    EXPECT_EQ(locationManager_->getLocationSync(makeRecorder("second"), false).latitude, "0.0");
    EXPECT_THAT(results_, IsEmpty());
    phone_.processUntilIdle();
    EXPECT_THAT(results_, ElementsAre("first no 0.0 0.0", "second no 0.0 0.0"));
    EXPECT_THAT(phone_.takeCalls(), ElementsAre("Helper.getLocation()", "Helper.getLocation()"));

    results_.clear();
    phone_.setAnswer("Helper.getLocation", "38.72 -9.14");
    locationManager_->getLocation(nullptr, false);
    phone_.processUntilIdle();
    EXPECT_FALSE(locationManager_->needToUpdateLocation());
    EXPECT_EQ(locationManager_->getLocationSync(makeRecorder("known"), false).longitude, "-9.14");
    EXPECT_THAT(results_, ElementsAre("known yes 38.72 -9.14"));

    phone_.setAnswer("Helper.getLocation", "41.15 -8.61");
    locationManager_->getLocation(makeRecorder("forced"), true);
    EXPECT_EQ(results_.size(), 1u);
    phone_.processUntilIdle();
    EXPECT_EQ(results_.back(), "forced yes 41.15 -8.61");
}

TEST_F(LocationTest, LocationRequestFromACallbackWaitsForTheNextLocationUpdate) {
    locationManager_->getLocation(
        [this](bool, const std::string&, const std::string&) {
            for (int i = 0; i < 20; ++i) locationManager_->getLocation(makeRecorder("nested"), true);
        },
        false);
    locationManager_->getLocation(makeRecorder("behind"), false);
    locationManager_->updateLocation(true, "1.0", "2.0");
    EXPECT_THAT(results_, ElementsAre("behind yes 1.0 2.0"));
    phone_.processUntilIdle();
    EXPECT_EQ(results_.size(), 21u);
}

TEST_F(LocationTest, PluginReportsTheLocationInTheNextFrame) {
    LocationRetriever::getInstance()->getLocation(makeRecorder("plug-in"));
    EXPECT_THAT(results_, IsEmpty());
    phone_.processUntilIdle();
    EXPECT_THAT(results_, ElementsAre("plug-in no 0.0 0.0"));
    LocationRetriever::destruct();
    EXPECT_THAT(phone_.takeCalls(), ElementsAre("LocationRetriever.getLocation()"));
}

}  // namespace
