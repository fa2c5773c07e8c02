/*
 * Checks the list of nearby parties by giving found and lost messages to the discovery controller,
 * or whole lists directly to the panel. A message is the text form of a party, and the same text
 * is used to report it as found and as lost. The tests then look at the rows, the pictures and the
 * join requests sent to the server.
 */
#include "controller/social/nearby_party_discovery.h"
#include "social/nearby_layer.h"
#include "social_test.h"

using testing::SizeIs;

namespace {

constexpr char kSearching[] = "Searching For Nearby Parties";

// Without a real device, the test itself reports the nearby parties to the controller.
class NearbyPartyList : public SocialTest {
protected:
    void openPanel() {
        game().nearbyPartyDiscovery().showNearbyLayer();
        waitForAnimation();
    }
    // Uses the code as the table ID too, so a test needs to give only one value to identify a
    // party.
    static std::string makePartyText(const std::string& name, const std::string& code,
                                     const std::string& admin = "pixel@bot.quiz.example") {
        return NearbyPartyInfoStruct{.partyAdmin = admin, .partyName = name, .partyCode = code, .tableId = code}
            .toMessage();
    }
    static NearbyLayer& panel() { return *on_screen::findNode<NearbyLayer>(); }
};

TEST_F(NearbyPartyList, TapOnAFoundPartyJoinsThatParty) {
    openPanel();
    savePicture("nearby-empty");
    EXPECT_TRUE(world.shows(kSearching) && world.shows("loadingicon.png"));

    game().nearbyPartyDiscovery().nearbyMessageRecvd(makePartyText("Passing by", "9999"));
    EXPECT_FALSE(world.shows(kSearching) || world.shows("loadingicon.png"));
    game().nearbyPartyDiscovery().nearbyMessageLost(makePartyText("Passing by", "9999"));
    EXPECT_TRUE(world.shows(kSearching) && !world.shows("Passing by"));

    game().nearbyPartyDiscovery().nearbyMessageRecvd(makePartyText("Bolt's bash", "2222", "bolt@bot.quiz.example"));
    // The name contains the character that separates the fields of a message. It is shown as a
    // space, which is why the test taps "Fish Chips".
    game().nearbyPartyDiscovery().nearbyMessageRecvd(makePartyText("Fish|Chips", "1111"));
    world.processUntilIdle();
    savePicture("nearby-few");
    EXPECT_FALSE(findInRow("Bolt's bash", "defaultplayericon.png")) << "the picture of the admin's vcard must be shown";
    world.tap("Fish Chips");
    // Two parties are listed, so the code shows that the tapped row was joined and not simply the
    // first one.
    EXPECT_EQ(gameServer().playerInfo().party_code, "1111");
    EXPECT_TRUE(world.waitFor("chatbtn.png"));
    EXPECT_FALSE(isOpen(PanelKind::Nearby));
}

TEST_F(NearbyPartyList, IgnoresInvalidMessagesFromNearbyDevices) {
    openPanel();
    // An empty text, a text with too few fields, and an admin that is not a JID but looks like a
    // file path. The last one still gets a row, but only with the default picture.
    std::vector<std::string> texts{"", "admin|Too short", makePartyText("Climber", "1", "../../settings")};
    for (int number = 0; number < 1000; ++number) texts.push_back(makePartyText(nameOf(number), "4711", jidOf(number)));
    panel().setList(texts);
    savePicture("nearby-many");
    EXPECT_FALSE(world.shows("Too short"));
    EXPECT_TRUE(findInRow("Climber", "defaultplayericon.png"));
    const engine::Node* wide = on_screen::scrollTo("WWW");
    ASSERT_TRUE(wide);
    // Even a very wide name must end to the left of the button in its row.
    EXPECT_LT(wide->bounds().right(), findInRow("WWW", "Nearby_joinbtn.png")->bounds().x);
}

TEST_F(NearbyPartyList, ClosingTheListDuringATouchJoinsNoParty) {
    openPanel();
    game().nearbyPartyDiscovery().nearbyMessageRecvd(makePartyText("Quiz night", "1111"));
    const engine::Vec2 row = engine::TestStage::centerOf(*on_screen::findText("Quiz night"));
    // The touch begins on the row, the panel closes, and the touch ends at the same place. This
    // must not count as a tap on the party.
    world.stage().touch(row);
    world.pressBack();
    world.stage().endTouch(row);
    waitForAnimation();
    EXPECT_THAT(gameServer().receivedStanzas("jointable"), SizeIs(0));

    openPanel();
    // The party was never reported as lost, yet the reopened panel must begin with an empty list.
    EXPECT_TRUE(world.shows(kSearching) && !world.shows("Quiz night"));
}

TEST_F(NearbyPartyList, NewPictureOfAPlayerChangesOnlyThatPlayersRow) {
    openPanel();
    panel().setList({makePartyText("First", "1", jidOf(1)), makePartyText("Second", "2", jidOf(2))});
    panel().updatePlayerAvatars(jidOf(2), portraitUrl(2));
    EXPECT_TRUE(world.waitUntil([] { return !findInRow("Second", "defaultplayericon.png"); }));
    // The rows are told apart by the admin's JID, so the picture for the second player must leave
    // the first row as it was.
    EXPECT_TRUE(findInRow("First", "defaultplayericon.png"));
}

}  // namespace
