/*
 * Checks how friends are selected in the invitation panel and who is invited in the end. Tests tap
 * pictures in the list, count the selected players in the strip, and read the invitations that the
 * server received. Selections must survive searching and scrolling, but not a change of tab or
 * closing the panel. Friends with an empty JID are contacts without an account: they can be
 * selected but receive no invitation through the server.
 */
#include "controller/overlays/panels.h"
#include "session/friend.h"
#include "social_test.h"
#include "widgets/players/player_button.h"
#include "widgets/players/yarvel_page_view.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr char kSelectedMark[] = "inviteplayerbg.png";
constexpr char kInviteButton[] = "invitegobtn.png";
constexpr char kDisabledInviteButton[] = "invitegobtn_disabled.png";

class InviteFriendsPanel : public SocialTest {
protected:
    void openPanel() {
        game().panels().showInviteLayer();
        waitForAnimation();
    }
    // Selects a friend by a tap on the picture above the name.
    void selectFriend(const std::string& name) {
        const engine::Node* label = on_screen::scrollTo(name);
        ASSERT_TRUE(label) << name;
        world.tapAt(engine::TestStage::centerOf(*label) + engine::Vec2{0, 30});
    }
    void addFriend(const std::string& name, const std::string& id, const std::string& jid, const std::string& picture) {
        g_mainApp->GetFriendStore()
            .AddFriend(std::make_shared<CFriend>(name, id, jid, "offline"))
            ->setImageLink(picture);
    }
    // One request can name several users, so this goes through all requests and all their users.
    // It returns the part of each JID before the "@", in the order in which the server received
    // them.
    std::vector<std::string> invitedPlayers() {
        std::vector<std::string> nodes;
        for (const auto& request : gameServer().receivedStanzas("invitefriend")) {
            for (const auto& user : request["query"].children) {
                if (user.name == "user") nodes.push_back(buzz::Jid(user["id"].text).node());
            }
        }
        return nodes;
    }
    // Searches the screen anew on each call, because the strip may be another object after the
    // panel was reopened. The panel must be open.
    static YarvelPageView& strip() { return *on_screen::findNode<YarvelPageView>(); }
};

TEST_F(InviteFriendsPanel, SelectedFriendsAreInvitedToANewParty) {
    openPanel();
    EXPECT_TRUE(world.shows(kDisabledInviteButton));
    EXPECT_THAT(on_screen::findPictures("invite_overlay.png"), SizeIs(3)) << "all friends, but not the player";
    // The second tap on BOLT deselects him again, so two of the four taps remain: Sprocket and
    // Pixel, in the order of selection.
    for (const char* name : {"SPROCKET", "BOLT", "PIXEL", "BOLT"}) selectFriend(name);
    savePicture("invite-few");
    EXPECT_EQ(strip().getPlayerCount(), 2);

    world.tap(kInviteButton);
    world.run(1);
    // The test has joined no party, so a code here means that the button created one.
    EXPECT_FALSE(gameServer().playerInfo().party_code.empty());
    EXPECT_THAT(invitedPlayers(), ElementsAre("sprocket", "pixel"));
    EXPECT_FALSE(isOpen(PanelKind::Invite));
}

TEST_F(InviteFriendsPanel, DoubleTapInvitesFriendsOnlyOnceToTheCurrentParty) {
    joinParty();
    openPanel();
    selectFriend("SPROCKET");
    // The position is taken before the first tap, because the button may be gone or changed
    // afterwards. The second tap then hits the same place with no time in between.
    const engine::Vec2 go = engine::TestStage::centerOf(*on_screen::find(kInviteButton));
    world.tapAt(go);
    world.tapAt(go);
    waitForAnimation();
    EXPECT_THAT(invitedPlayers(), ElementsAre("sprocket"));
    EXPECT_EQ(gameServer().playerInfo().party_code, "1111");
}

TEST_F(InviteFriendsPanel, ChangingTheTabOrReopeningThePanelDeselectsFriends) {
    // A tap on the player in the strip, a change to the other tab and back, and closing and
    // reopening the panel. Each way must leave the panel open on the friends' tab, because the
    // next turn continues from there.
    const std::function<void()> ways[] = {
        [this] { world.tap(*strip().getPlayerAtPageViewIdx(0)->menuItem); },
        [this] {
            world.tap("INVITE");
            EXPECT_TRUE(world.shows(kDisabledInviteButton));
            world.tap("topbtn_deactive.png");
        },
        [this] {
            tapOutside();
            waitForAnimation();
            openPanel();
        },
    };
    openPanel();
    for (const auto& untick : ways) {
        selectFriend("BOLT");
        // A tap on the tab that is already active must not deselect anyone. The next line checks
        // this before the real way is tried.
        world.tap("topbtn_active.png");
        ASSERT_TRUE(world.shows(kSelectedMark) && world.shows(kInviteButton));
        untick();
        EXPECT_TRUE(world.shows("BOLT") && world.shows(kDisabledInviteButton) && !world.shows(kSelectedMark));
        EXPECT_EQ(strip().getPlayerCount(), 0);
    }
}

TEST_F(InviteFriendsPanel, ContactsWithoutAnAccountAreListedButNotInvited) {
    addFriend("Aunt May", "c1", "", portraitUrl(1));
    addFriend("Carl", "c2", "", "");
    addFriend("Dora", "c3", "", "");
    openPanel();
    world.tap("INVITE");
    selectFriend("CARL");
    savePicture("invite-contacts");
    EXPECT_TRUE(world.shows("AUNT MAY") && world.shows("DORA") && !world.shows("PIXEL"));
    EXPECT_THAT(on_screen::findPictures(kSelectedMark), SizeIs(1));
    EXPECT_FALSE(world.shows("invite_offline.png"));

    world.tap(kInviteButton);
    waitForAnimation();
    EXPECT_FALSE(isOpen(PanelKind::Invite));
    EXPECT_THAT(invitedPlayers(), IsEmpty());
    // Inviting only contacts must not create a table either.
    EXPECT_THAT(gameServer().playerInfo().table, IsEmpty());
}

TEST_F(InviteFriendsPanel, SearchFiltersTheListAndKeepsFriendsSelected) {
    addFriend("Bolton", "c1", "", "");
    openPanel();
    selectFriend("PIXEL");
    world.tap("Search... ");
    world.type("oL");
    // Upper and lower case do not matter in the search. "Bolton" would match as well, but he has
    // no account and is therefore not in this tab.
    EXPECT_THAT(on_screen::findPictures("invite_overlay.png"), SizeIs(1));
    selectFriend("BOLT");
    world.tap("searchbg_9.png");
    // No friend matches, whether this text replaces the earlier one or is added to it.
    world.type("zzz");
    savePicture("invite-empty");
    EXPECT_FALSE(world.shows("invite_overlay.png"));

    world.tap(kInviteButton);
    world.run(1);
    // Neither friend is in the filtered list when the button is tapped, so the selection must be
    // kept apart from the visible entries.
    EXPECT_THAT(invitedPlayers(), ElementsAre("pixel", "bolt"));
}

TEST_F(InviteFriendsPanel, ScrollingALongListKeepsFriendsSelected) {
    for (int number = 0; number < 1000; ++number) {
        addFriend(number < 7 ? " " + nameOf(number) : nameOf(number), jidOf(number), jidOf(number),
                  portraitUrl(number));
    }
    openPanel();
    // Names are shown in capitals, and long ones are cut and end with two dots, so the test must
    // look for the shortened text.
    for (const char* name : {"PIXEL", "BOLT", "ANNA", "MAXIM..", "WWWWW.."}) selectFriend(name);
    savePicture("invite-many");
    EXPECT_EQ(strip().getPlayerCount(), 5);

    ASSERT_TRUE(on_screen::scrollTo("PIXEL"));
    const engine::Vec2 picture = engine::TestStage::centerOf(*on_screen::findText("PIXEL")) + engine::Vec2{0, 30};
    // The drag starts on the picture, where a tap would deselect Pixel. It is long enough to move
    // all selected friends out of view, so the mark found later must have been restored from the
    // stored selection.
    world.stage().drag(picture, picture + engine::Vec2{0, 900});
    EXPECT_FALSE(world.shows("PIXEL") || world.shows(kSelectedMark));
    ASSERT_TRUE(on_screen::scrollTo("PIXEL"));
    EXPECT_TRUE(findInRow("PIXEL", kSelectedMark));
    EXPECT_EQ(strip().getPlayerCount(), 5) << "a drag must not select a friend";
}

}  // namespace
