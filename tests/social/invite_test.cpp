#include "controller/overlays/panels.h"
#include "session/friend.h"
#include "social_test.h"
#include "widgets/players/holder_item.h"
#include "widgets/players/yarvel_page_view.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr char kTick[] = "inviteplayerbg.png";
constexpr char kGo[] = "invitegobtn.png";
constexpr char kNoGo[] = "invitegobtn_disabled.png";

class Invite : public SocialTest {
protected:
    void open() {
        game().panels().showInviteLayer();
        letItSlide();
    }
    // Selects a friend by a tap on the picture above the name.
    void tick(const std::string& name) {
        const engine::Node* label = sight::scrollTo(name);
        ASSERT_TRUE(label) << name;
        world.tapAt(engine::Stage::middleOf(*label) + engine::Vec2{0, 30});
    }
    void addFriend(const std::string& name, const std::string& id, const std::string& jid, const std::string& picture) {
        g_mainApp->GetFriendStore()
            .AddFriend(std::make_shared<CFriend>(name, id, jid, "offline"))
            ->setImageLink(picture);
    }
    std::vector<std::string> invited() {
        std::vector<std::string> nodes;
        for (const auto& request : house().heard("invitefriend")) {
            for (const auto& user : request["query"].children) {
                if (user.name == "user") nodes.push_back(buzz::Jid(user["id"].text).node());
            }
        }
        return nodes;
    }
    static YarvelPageView& strip() { return *sight::findNode<YarvelPageView>(); }
};

TEST_F(Invite, WithoutATableTheTickedFriendsAreCalledToANewParty) {
    open();
    EXPECT_TRUE(world.shows(kNoGo));
    EXPECT_THAT(sight::findPictures("invite_overlay.png"), SizeIs(3)) << "the friends, and not the player";
    for (const char* name : {"SPROCKET", "BOLT", "PIXEL", "BOLT"}) tick(name);
    savePicture("invite-few");
    EXPECT_EQ(strip().getPlayerCount(), 2);

    world.tap(kGo);
    world.run(1);
    EXPECT_FALSE(house().person().party_code.empty());
    EXPECT_THAT(invited(), ElementsAre("sprocket", "pixel"));
    EXPECT_FALSE(isOpen(PanelKind::Invite));
}

TEST_F(Invite, AtATableTheyAreCalledThereAndOnlyOnce) {
    joinParty();
    open();
    tick("SPROCKET");
    const engine::Vec2 go = engine::Stage::middleOf(*sight::find(kGo));
    world.tapAt(go);
    world.tapAt(go);
    letItSlide();
    EXPECT_THAT(invited(), ElementsAre("sprocket"));
    EXPECT_EQ(house().person().party_code, "1111");
}

TEST_F(Invite, TheStripAnotherTabAndANewShowingEachTakeTheTickAway) {
    const std::function<void()> ways[] = {
        [this] { world.tap(*strip().getPlayerAtPageViewIdx(0)->menuItem); },
        [this] {
            world.tap("INVITE");
            EXPECT_TRUE(world.shows(kNoGo));
            world.tap("topbtn_deactive.png");
        },
        [this] {
            tapOutside();
            letItSlide();
            open();
        },
    };
    open();
    for (const auto& untick : ways) {
        tick("BOLT");
        world.tap("topbtn_active.png");
        ASSERT_TRUE(world.shows(kTick) && world.shows(kGo));
        untick();
        EXPECT_TRUE(world.shows("BOLT") && world.shows(kNoGo) && !world.shows(kTick));
        EXPECT_EQ(strip().getPlayerCount(), 0);
    }
}

TEST_F(Invite, EveryContactIsListedThoughNoneHasAnAddressAndNobodyIsTold) {
    addFriend("Aunt May", "c1", "", portrait(1));
    addFriend("Carl", "c2", "", "");
    addFriend("Dora", "c3", "", "");
    open();
    world.tap("INVITE");
    tick("CARL");
    savePicture("invite-contacts");
    EXPECT_TRUE(world.shows("AUNT MAY") && world.shows("DORA") && !world.shows("PIXEL"));
    EXPECT_THAT(sight::findPictures(kTick), SizeIs(1));
    EXPECT_FALSE(world.shows("invite_offline.png"));

    world.tap(kGo);
    letItSlide();
    EXPECT_FALSE(isOpen(PanelKind::Invite));
    EXPECT_THAT(invited(), IsEmpty());
    EXPECT_THAT(house().person().table, IsEmpty());
}

TEST_F(Invite, ASearchNarrowsTheTabsListAndKeepsTheTicks) {
    addFriend("Bolton", "c1", "", "");
    open();
    tick("PIXEL");
    world.tap("Search... ");
    world.type("oL");
    EXPECT_THAT(sight::findPictures("invite_overlay.png"), SizeIs(1));
    tick("BOLT");
    world.tap("searchbg_9.png");
    world.type("zzz");
    savePicture("invite-empty");
    EXPECT_FALSE(world.shows("invite_overlay.png"));

    world.tap(kGo);
    world.run(1);
    EXPECT_THAT(invited(), ElementsAre("pixel", "bolt"));
}

TEST_F(Invite, AThousandFriendsScrollFromAnyPictureAndKeepTheirTicks) {
    for (int number = 0; number < 1000; ++number) {
        addFriend(number < 7 ? " " + nameOf(number) : nameOf(number), jidOf(number), jidOf(number), portrait(number));
    }
    open();
    for (const char* name : {"PIXEL", "BOLT", "ANNA", "MAXIM..", "WWWWW.."}) tick(name);
    savePicture("invite-many");
    EXPECT_EQ(strip().getPlayerCount(), 5);

    ASSERT_TRUE(sight::scrollTo("PIXEL"));
    const engine::Vec2 picture = engine::Stage::middleOf(*sight::findText("PIXEL")) + engine::Vec2{0, 30};
    world.stage().drag(picture, picture + engine::Vec2{0, 900});
    EXPECT_FALSE(world.shows("PIXEL") || world.shows(kTick));
    ASSERT_TRUE(sight::scrollTo("PIXEL"));
    EXPECT_TRUE(inRow("PIXEL", kTick));
    EXPECT_EQ(strip().getPlayerCount(), 5) << "a drag is no tap";
}

}  // namespace
