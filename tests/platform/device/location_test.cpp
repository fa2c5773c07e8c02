#include "platform/device/location_manager.h"
#include "platform/spare/location_retriever.h"
#include "world.h"

using quobi::LocationManager;
using quobi::LocationRetriever;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class LocationTest : public PhoneTest {
protected:
    LocationTest() { places_->updateLocation(false, "0.0", "0.0"); }

    auto note(const std::string& who) {
        return [this, who](bool success, const std::string& latitude, const std::string& longitude) {
            heard_.push_back(who + (success ? " yes " : " no ") + latitude + " " + longitude);
        };
    }

    LocationManager* places_ = LocationManager::getInstance();
    std::vector<std::string> heard_;
};

TEST_F(LocationTest, TheDeviceIsAskedUntilThePlaceIsKnown) {
    places_->getLocation(note("first"), false);
    EXPECT_EQ(places_->getLocationSync(note("second"), false).latitude, "0.0");
    EXPECT_THAT(heard_, IsEmpty());
    phone_.settle();
    EXPECT_THAT(heard_, ElementsAre("first no 0.0 0.0", "second no 0.0 0.0"));
    EXPECT_THAT(phone_.takeCalls(), ElementsAre("Helper.getLocation()", "Helper.getLocation()"));

    heard_.clear();
    phone_.setAnswer("Helper.getLocation", "38.72 -9.14");
    places_->getLocation(nullptr, false);
    phone_.settle();
    EXPECT_FALSE(places_->needToUpdateLocation());
    EXPECT_EQ(places_->getLocationSync(note("known"), false).longitude, "-9.14");
    EXPECT_THAT(heard_, ElementsAre("known yes 38.72 -9.14"));

    phone_.setAnswer("Helper.getLocation", "41.15 -8.61");
    places_->getLocation(note("forced"), true);
    EXPECT_EQ(heard_.size(), 1u);
    phone_.settle();
    EXPECT_EQ(heard_.back(), "forced yes 41.15 -8.61");
}

TEST_F(LocationTest, WhoAsksAgainFromItsCallbackWaitsForTheNextAnswer) {
    places_->getLocation(
        [this](bool, const std::string&, const std::string&) {
            for (int i = 0; i < 20; ++i) places_->getLocation(note("nested"), true);
        },
        false);
    places_->getLocation(note("behind"), false);
    places_->updateLocation(true, "1.0", "2.0");
    EXPECT_THAT(heard_, ElementsAre("behind yes 1.0 2.0"));
    phone_.settle();
    EXPECT_EQ(heard_.size(), 21u);
}

TEST_F(LocationTest, ThePluginAnswersToo) {
    LocationRetriever::getInstance()->getLocation(note("plug-in"));
    EXPECT_THAT(heard_, IsEmpty());
    phone_.settle();
    EXPECT_THAT(heard_, ElementsAre("plug-in no 0.0 0.0"));
    LocationRetriever::destruct();
    EXPECT_THAT(phone_.takeCalls(), ElementsAre("LocationRetriever.getLocation()"));
}

}  // namespace
