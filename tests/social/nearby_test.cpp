#include "controller/social/nearby.h"
#include "social/nearby_layer.h"
#include "social_test.h"

using testing::SizeIs;

namespace {

constexpr char kSearching[] = "Searching For Nearby Parties";

// Without a real device, the test itself reports the nearby parties to the controller.
class Nearby : public SocialTest {
protected:
    void open() {
        game().nearby().showNearbyLayer();
        letItSlide();
    }
    static std::string party(const std::string& name, const std::string& code,
                             const std::string& admin = "pixel@bot.quiz.example") {
        return NearbyPartyInfoStruct{.partyAdmin = admin, .partyName = name, .partyCode = code, .tableId = code}.text();
    }
    static NearbyLayer& panel() { return *sight::findNode<NearbyLayer>(); }
};

TEST_F(Nearby, APartyThatIsHeardIsJoinedByATap) {
    open();
    savePicture("nearby-empty");
    EXPECT_TRUE(world.shows(kSearching) && world.shows("loadingicon.png"));

    game().nearby().nearbyMessageRecvd(party("Passing by", "9999"));
    EXPECT_FALSE(world.shows(kSearching) || world.shows("loadingicon.png"));
    game().nearby().nearbyMessageLost(party("Passing by", "9999"));
    EXPECT_TRUE(world.shows(kSearching) && !world.shows("Passing by"));

    game().nearby().nearbyMessageRecvd(party("Bolt's bash", "2222", "bolt@bot.quiz.example"));
    game().nearby().nearbyMessageRecvd(party("Fish|Chips", "1111"));
    world.settle();
    savePicture("nearby-few");
    EXPECT_FALSE(inRow("Bolt's bash", "defaultplayericon.png")) << "the picture on the admin's card";
    world.tap("Fish Chips");
    EXPECT_EQ(house().person().party_code, "1111");
    EXPECT_TRUE(world.waitFor("chatbtn.png"));
    EXPECT_FALSE(isOpen(PanelKind::Nearby));
}

TEST_F(Nearby, WhatStrangersSendCannotBreakTheList) {
    open();
    std::vector<std::string> texts{"", "admin|Too short", party("Climber", "1", "../../settings")};
    for (int number = 0; number < 1000; ++number) texts.push_back(party(nameOf(number), "4711", jidOf(number)));
    panel().setList(texts);
    savePicture("nearby-many");
    EXPECT_FALSE(world.shows("Too short"));
    EXPECT_TRUE(inRow("Climber", "defaultplayericon.png"));
    const engine::Node* wide = sight::scrollTo("WWW");
    ASSERT_TRUE(wide);
    EXPECT_LT(wide->bounds().right(), inRow("WWW", "Nearby_joinbtn.png")->bounds().x);
}

TEST_F(Nearby, AListThatIsHiddenUnderTheFingerJoinsNothingAndOpensEmpty) {
    open();
    game().nearby().nearbyMessageRecvd(party("Quiz night", "1111"));
    const engine::Vec2 row = engine::Stage::middleOf(*sight::findText("Quiz night"));
    world.stage().touch(row);
    world.pressBack();
    world.stage().lift(row);
    letItSlide();
    EXPECT_THAT(house().heard("jointable"), SizeIs(0));

    open();
    EXPECT_TRUE(world.shows(kSearching) && !world.shows("Quiz night"));
}

TEST_F(Nearby, ANewPictureReachesOnlyItsAdminsRow) {
    open();
    panel().setList({party("First", "1", jidOf(1)), party("Second", "2", jidOf(2))});
    panel().updatePlayerAvatars(jidOf(2), portrait(2));
    EXPECT_TRUE(world.until([] { return !inRow("Second", "defaultplayericon.png"); }));
    EXPECT_TRUE(inRow("First", "defaultplayericon.png"));
}

}  // namespace
