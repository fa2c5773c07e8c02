/*
 * Drives the dialogs for login, parties, guest names, promotions, profiles and energy requests
 * through a simulated screen. Results are checked in several places: the texts and pictures on
 * screen, the requests that reached the practice server, and whether a dialog still occupies its
 * slot. A typical test opens a dialog through game(), taps or types, lets frames or network
 * traffic run, and only then checks, because many effects come in a later frame or with a server
 * reply. The fixtures build on DialogTest, which starts a new ScreenWorld for each test. The last
 * test needs no screen and works on a FriendSelection alone.
 */
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "controller/social/nearby_party_discovery.h"
#include "dialogs/dialog_test.h"
#include "dialogs/energy/friend_selection.h"
#include "dialogs/spare/unbound_actions.h"
#include "platform/settings_keys.h"
#include "protocol/account/config_parts.h"
#include "protocol/social/players.h"
#include "session/main_app.h"
#include "widgets/kit.h"
#include "widgets/panels/publish_nearby_check_box.h"
#include "widgets/pictures/picture_downloads.h"

using namespace engine;
using namespace testing;

using Login = DialogTest;

TEST_F(Login, DialogOffersAGoogleLoginAndOpensOnlyOnce) {
    game().dialogs().showloginDialog(false, "");
    waitAndSavePicture("login");
    // The objects are counted once the opening animation has ended. A second dialog lying exactly
    // over the first would look the same, but it would change the count.
    const on_screen::ObjectCounts countsOfOneDialog = world.countObjects();
    game().dialogs().showloginDialog(false, "");
    EXPECT_EQ(world.countObjects(), countsOfOneDialog);
    EXPECT_THAT(world.texts(), IsSupersetOf({"LOGIN", "Increase energy capacity by +20", "Get"}));
    EXPECT_FALSE(world.shows("Facebook"));
    EXPECT_FALSE(world.shows("yq_ui_login_share.png"));

    // The button is judged by the logout of the guest, which does not happen within the tap
    // itself, so the flag is polled while frames run.
    bool loggedOut = false;
    game().me().SignalLoggedOut.connect([&] { loggedOut = true; });
    world.tap("Login With Google");
    EXPECT_TRUE(world.runUntil([&] { return loggedOut; }, 5));
}

TEST_F(Login, DialogShowsOnlyTheReasonWhenAFeatureNeedsALogin) {
    game().dialogs().showloginDialog(false, "");
    // The reason is requested while the plain login dialog is still open. The exact list of texts
    // below therefore also shows that the plain dialog was replaced and not covered.
    game().dialogs().showloginDialog(true, "Login to get LeaderBoard");
    waitAndSavePicture("login-reason");
    EXPECT_THAT(world.texts(), UnorderedElementsAre("LOGIN", "Login to get LeaderBoard"));
    world.tap("cross_btn.png");
    EXPECT_FALSE(isOpen(DialogSlot::Login));
}

class PartyDialogs : public DialogTest {
protected:
    // The tap has to come first, because type() names no target and writes into the text box that
    // has the focus.
    void typeCode(const std::string& code) {
        world.tap("party_joineditbox.png");
        world.type(code);
    }
    // Taps a button, and runs the next frame, in which the button takes effect.
    void tapAndRunFrame(const char* target) {
        world.tap(target);
        world.run(0.1f);
    }
    // Returns the raw XML of the newest join request, so that a test can check the code together
    // with the tags around it. At least one request must have been received, since back() on an
    // empty list is undefined.
    std::string lastJoinRequest() { return gameServer().receivedStanzas("jointable").back().source; }
};

TEST_F(PartyDialogs, JoinButtonSendsTheTypedPartyCodeAndClearsTheTextBox) {
    game().party().joinPartyDialog();
    waitAndSavePicture("join-party");
    const on_screen::ObjectCounts countsOfOneDialog = world.countObjects();
    game().party().joinPartyDialog();
    world.run(0.5f);
    EXPECT_EQ(world.countObjects(), countsOfOneDialog);

    // An empty code and a code of blanks are treated alike: the player gets a timed message and
    // nothing is sent.
    for (const char* code : {"", "  "}) {
        typeCode(code);
        tapAndRunFrame("JOIN ");
        EXPECT_TRUE(isOpen(DialogSlot::TimedMessage));
        EXPECT_THAT(gameServer().receivedStanzas("jointable"), IsEmpty()) << "a request without a code creates a party";
        // Outlasts the timed message, so that the check in the next round cannot succeed because
        // of the message of this round.
        world.run(3.1f);
    }

    // Of the 23 typed digits only the first 20 are sent. The brackets in the expected text prove
    // the exact length, because 12345678901234567890 must stand directly between two tags.
    typeCode("12345678901234567890123");
    tapAndRunFrame("JOIN ");
    ASSERT_THAT(gameServer().receivedStanzas("jointable"), SizeIs(1));
    EXPECT_THAT(lastJoinRequest(), HasSubstr(">12345678901234567890<"));
    // No reply has been processed yet, so the join still counts as pending. The next test sees the
    // status fall back to false after the server has answered.
    EXPECT_TRUE(game().party().getJoinPartyStatus());
    EXPECT_FALSE(world.shows("12345"));
}

TEST_F(PartyDialogs, ReturnKeyJoinsThePartyOfTheTypedCode) {
    game().party().joinPartyDialog();
    // The leading blank and the line break are there on purpose: the server must receive the bare
    // code 1111.
    typeCode(" 1111\n");
    world.stage().pressReturn();
    world.processUntilIdle();
    EXPECT_EQ(gameServer().playerInfo().party_code, "1111");
    EXPECT_FALSE(game().party().getJoinPartyStatus());
}

TEST_F(PartyDialogs, PastedInvitationIsReducedToItsPartyCode) {
    game().party().joinPartyDialog();
    // The code is the message parameter of a link that follows a line of ordinary text. The text
    // box is checked before JOIN is tapped, and the server's record of the party code afterwards.
    typeCode("Come to my quiz party!\n" + gameServer().url("/help?message=1111"));
    waitAndSavePicture("invitation-pasted");
    EXPECT_TRUE(world.shows("1111"));
    tapAndRunFrame("JOIN ");
    world.processUntilIdle();
    EXPECT_EQ(gameServer().playerInfo().party_code, "1111");
}

TEST_F(PartyDialogs, NewPartyButtonCreatesNoPartyWhenTheDialogClosesInTheSameFrame) {
    game().party().joinPartyDialog();
    world.stage().tap(TestStage::centerOf(*on_screen::find("NEW PARTY")));
    // The button takes effect in a later frame, so its action is still pending when the dialog is
    // removed here. The frames that run next would send the request if the action outlived the
    // dialog.
    game().dialogs().removePartyDialog();
    world.run(0.2f);
    EXPECT_THAT(gameServer().receivedStanzas("jointable"), IsEmpty());
}

TEST_F(PartyDialogs, ButtonsShowAnErrorWhenOffline) {
    goOffline();
    game().party().joinPartyDialog();
    for (const char* card : {"JOIN ", "NEW PARTY", "SEARCH "}) {
        tapAndRunFrame(card);
        EXPECT_TRUE(world.shows(kOffline)) << card;
        // Closes the error of this button, so that the next button is judged by an error of its
        // own.
        game().dialogs().removeInputDialog();
    }
    EXPECT_TRUE(isOpen(DialogSlot::Party));
    // A refused tap makes no button sound, and the party dialog stays open behind the errors.
    EXPECT_EQ(world.playCount("ButtonTap"), 0);
}

TEST_F(PartyDialogs, SearchButtonForNearbyPartiesIgnoresTapsWhileDisabled) {
    game().party().joinPartyDialog();
    game().nearbyPartyDiscovery().disableOrEnableSearchNearbyBtn(false);
    tapAndRunFrame("SEARCH ");
    // The sound count tells whether the button accepted a tap: it stays at 0 while the button is
    // disabled and becomes 1 with the first tap after it was enabled.
    EXPECT_EQ(world.playCount("ButtonTap"), 0);
    game().nearbyPartyDiscovery().disableOrEnableSearchNearbyBtn(true);
    tapAndRunFrame("SEARCH ");
    EXPECT_EQ(world.playCount("ButtonTap"), 1);
}

TEST_F(PartyDialogs, PartyInformationShowsTheNameAndTheCode) {
    game().party().joinPartyDialog();
    tapAndRunFrame("NEW PARTY");
    EXPECT_FALSE(isOpen(DialogSlot::Party));
    // The game at the table exists only after the server has replied. The next line needs the id
    // of that table, so a failure has to end the test here.
    ASSERT_TRUE(world.runUntil([&] { return game().table().currentGame() != nullptr; }, 5));
    // The name is set with a small first letter and expected with a capital one, while the rest,
    // including the Å, must stay as it is.
    game().party().setPartyName(game().table().currentTableId(), "night owls of Ålesund and beyond");
    world.run(1);

    game().party().partyInfoDialog();
    waitAndSavePicture("party-info");
    EXPECT_THAT(world.texts(),
                IsSupersetOf({std::string("Night owls of Ålesund and beyond"), gameServer().playerInfo().party_code}));
    EXPECT_THAT(world.texts(), Contains("SHARE").Times(1));

    // The check box starts out checked, so a single tap clears it. In spite of its name,
    // deselectParallaxCheckBox(true) then leaves it checked.
    world.tap("party_checkbox.png");
    EXPECT_FALSE(on_screen::findNode<PublishNearbyCheckBox>()->isChecked());
    game().nearbyPartyDiscovery().deselectParallaxCheckBox(true);
    EXPECT_TRUE(on_screen::findNode<PublishNearbyCheckBox>()->isChecked());

    game().dialogs().removeMessageDialogWithTimeout();
    world.tap("pc_crossbtb.png");
    EXPECT_FALSE(isOpen(DialogSlot::PartyInfo));
}

class GuestName : public DialogTest {
protected:
    // Leaves the dialog open with the name typed but not confirmed. Each test decides how it ends:
    // by the button, by a tap outside or by the back key.
    void openAndType(const std::string& name) {
        game().dialogs().showEditGuestNameDialog();
        world.tap("ENTER NEW NAME");
        world.type(name);
    }
    // Both arrows use the same picture, so they are told apart by position. After sorting from
    // left to right, a negative direction takes index 0 and any other direction takes index 1. If
    // an arrow is missing, at() throws.
    void tapArrow(int direction) {
        auto arrows = on_screen::findPictures("yq_ui_guest_arrowbtn.png");
        std::ranges::sort(arrows, {}, [](const Node* arrow) { return TestStage::centerOf(*arrow).x; });
        world.tap(*arrows.at(direction < 0 ? 0 : 1));
    }
    // Collects the picture data of the vcards that the client has published, in the order of their
    // arrival. Requests of another type than "set" do not publish anything and are skipped, so the
    // size of the result is the number of publications.
    std::vector<std::string> publishedPhotos() {
        std::vector<std::string> photos;
        for (const auto& request : gameServer().receivedStanzas("vcards")) {
            if (request.attribute("type") != "set") continue;
            photos.push_back(request.children.at(0)["vcard"]["PHOTO"]["BINVAL"].text);
        }
        return photos;
    }
};

TEST_F(GuestName, ChosenNameAndPictureAreSentToTheServer) {
    game().dialogs().showEditGuestNameDialog();
    waitAndSavePicture("guest-name");
    const Vec2 portrait = TestStage::centerOf(*on_screen::find("yq_ui_guest_profile_border.png"));
    // A tap outside confirms and closes this dialog. The point 50 units from the centre of the
    // portrait must therefore count as inside.
    world.tapAt(portrait + Vec2{0, 50});
    ASSERT_TRUE(isOpen(DialogSlot::EditGuestName)) << "the portrait belongs to the dialog";
    // The pictures form a ring. One step to the left wraps round to avtar_20, and two steps to the
    // right from there pass the starting picture and reach avtar_2.
    tapArrow(-1);
    EXPECT_TRUE(world.shows("avtar_20.png"));
    tapArrow(1);
    tapArrow(1);
    EXPECT_TRUE(world.shows("avtar_2.png"));
    world.tap("ENTER NEW NAME");
    world.type("Zoë Ångström");
    waitAndSavePicture("guest-name-typed");
    world.tap("LET'S PLAY ");

    EXPECT_FALSE(isOpen(DialogSlot::EditGuestName));
    EXPECT_EQ(gameServer().playerInfo().name, "Zoë Ångström");
    EXPECT_EQ(settings().getText(keys::kGuestAvatar), "avtar_2.png");

    // A change of the name alone keeps the picture.
    openAndType("Zoe");
    // A tap outside confirms the typed name just as the button does.
    world.tapAt(kOutside);
    EXPECT_EQ(gameServer().playerInfo().name, "Zoe");
    const auto photos = publishedPhotos();
    ASSERT_THAT(photos, SizeIs(Ge(2)));
    // The last two publications are the one with the chosen picture and the one with only a new
    // name. They must carry the same picture data, and the data must not be empty, or the change
    // of the name would have erased the picture.
    EXPECT_THAT(photos.back(), AllOf(Not(IsEmpty()), Eq(photos[photos.size() - 2])));
}

TEST_F(GuestName, LateVcardDoesNotReplaceAChosenPicture) {
    constexpr char kGrey[] = "defaultplayericon.png";
    game().dialogs().showEditGuestNameDialog();
    ASSERT_TRUE(world.shows(kGrey));
    // The grey picture is a placeholder. Waiting until it has gone makes sure that the first
    // picture has been set before the arrow is tapped, so it cannot disturb the check at the end.
    EXPECT_TRUE(world.waitUntil([&] { return !world.shows(kGrey); }));

    tapArrow(1);
    // This vcard brings another name and another picture after the player has chosen one. The name
    // is taken over, while the dialog keeps avtar_2.
    game().me().setVcard("Anna", "avtar_9.png");
    world.processUntilIdle();
    EXPECT_EQ(game().me().getMyName(), "Anna");
    EXPECT_TRUE(world.shows("avtar_2.png"));
}

TEST_F(GuestName, BlankNameAndBackKeyDoNotChangeTheProfileOnTheServer) {
    // Vcards published before this point are counted, so that only an additional one makes the
    // comparison at the end fail.
    const auto before = publishedPhotos().size();
    openAndType("   ");
    world.tap("LET'S PLAY ");
    EXPECT_TRUE(world.shows("Enter a valid user name"));
    world.run(2.1f);
    // With a blank name, a tap outside closes the dialog without publishing anything, whereas the
    // button above refuses the name with a message.
    world.tapAt(kOutside);
    EXPECT_FALSE(isOpen(DialogSlot::EditGuestName));

    openAndType("Anna");
    tapArrow(1);
    // The back key discards both the typed name and the chosen picture, unlike a tap outside.
    world.pressBack();
    EXPECT_FALSE(isOpen(DialogSlot::EditGuestName));
    EXPECT_THAT(publishedPhotos(), SizeIs(before));
}

TEST_F(GuestName, DialogStaysOpenWithTheTypedNameWhenOffline) {
    openAndType("Anna");
    goOffline();
    // Tries both ways of confirming. The lambdas have different types, so they are wrapped in
    // std::function to fit into one list.
    for (const auto& confirm :
         {std::function([this] { world.tap("LET'S PLAY "); }), std::function([this] { world.tapAt(kOutside); })}) {
        confirm();
        EXPECT_TRUE(world.shows(kOffline));
        EXPECT_TRUE(isOpen(DialogSlot::EditGuestName));
        game().dialogs().removeInputDialog();
    }
    world.setNetwork(true);
    // Waits for isOnline() and not for isLoggedIn(), because goOffline() has already seen
    // isLoggedIn() return true without a network.
    ASSERT_TRUE(world.waitUntil([this] { return game().me().isOnline(); }));
    world.processUntilIdle();
    // The dialog has stayed open all the time, so the name typed before the loss is still in the
    // text box and one tap is enough to send it.
    world.tap("LET'S PLAY ");
    EXPECT_FALSE(isOpen(DialogSlot::EditGuestName));
    EXPECT_EQ(gameServer().playerInfo().name, "Anna");
}

TEST_F(GuestName, IsSentAgainAfterALostConnection) {
    openAndType("Anna");
    // The empty handler swallows the next vcard request, so the server neither stores the name nor
    // replies. After the disconnection the name can only arrive if the client sends it again.
    gameServer().interceptOnce("vcards", [](auto&, const auto&) {});
    world.tap("LET'S PLAY ");
    gameServer().disconnect();
    EXPECT_TRUE(world.runUntil([this] { return game().me().getMyName() == "Anna"; }, 20));
    EXPECT_EQ(gameServer().playerInfo().name, "Anna");
}

TEST_F(GuestName, DailyBonusWaitsUntilTheNameDialogCloses) {
    openAndType("Ann");
    // The event comes in the middle of typing. The "a" typed afterwards must still reach the same
    // text box and complete "Ann" to "Anna", and the bonus may appear only after the dialog has
    // closed.
    gameServer().triggerEvent(practice::ServerEvent::DailyBonus);
    world.run(1);
    EXPECT_FALSE(world.shows(" DAY 7"));
    world.type("a");
    world.tap("LET'S PLAY ");
    EXPECT_EQ(gameServer().playerInfo().name, "Anna");
    EXPECT_TRUE(world.waitFor(" DAY 7", 1));
}

TEST_F(GuestName, DialogDoesNotOpenBeforeThePlayersDataHasArrived) {
    // A null record puts the game into the state before the player's data has arrived. The request
    // to open the dialog is then dropped.
    game().me().setPlayerRecord(nullptr);
    game().dialogs().showEditGuestNameDialog();
    EXPECT_FALSE(isOpen(DialogSlot::EditGuestName));
}

using Promotion = DialogTest;

TEST_F(Promotion, TapOnThePictureOpensOnlyWebLinks) {
    game().dialogs().showPromotionDialog(artUrl("promotion.png"), "https://quiz.example/offer");
    ASSERT_TRUE(world.waitUntil([] { return downloadedPictures().size() == 1; }));
    waitAndSavePicture("promotion");
    world.tapAt(visibleSize().at(0.5f, 0.5f));
    EXPECT_THAT(world.links.openedLinks(), ElementsAre("https://quiz.example/offer"));

    game().dialogs().showPromotionDialog(artUrl("promotion.png"), "file:///etc/passwd");
    ASSERT_TRUE(world.waitUntil([] { return downloadedPictures().size() == 1; }));
    world.tapAt(visibleSize().at(0.5f, 0.5f));
    // The tap on the picture with the file link must leave the count at the one link that was
    // opened before.
    EXPECT_THAT(world.links.openedLinks(), SizeIs(1));
    world.pressBack();
    EXPECT_FALSE(isOpen(DialogSlot::Promotions));
}

TEST_F(Promotion, NewPromotionReplacesAPromotionThatIsStillLoading) {
    for (const char* link : {"https://quiz.example/old", "https://quiz.example/new"}) {
        // No frame runs between the two calls, so the first promotion is still loading when the
        // second one replaces it.
        game().dialogs().showPromotionDialog(artUrl("promotion.png"), link);
    }
    ASSERT_TRUE(world.waitUntil([] { return !downloadedPictures().empty(); }));
    world.processUntilIdle();
    // Both downloads have had time to finish, so a second picture would mean that the first dialog
    // has survived. The picture is the same in both, and only the link opened below tells which
    // promotion is left.
    EXPECT_THAT(downloadedPictures(), SizeIs(1));
    world.run(0.5f);
    world.tapAt(visibleSize().at(0.5f, 0.5f));
    EXPECT_THAT(world.links.openedLinks(), ElementsAre("https://quiz.example/new"));
}

TEST_F(Promotion, LatePictureIsIgnoredWhenTheDialogHasClosed) {
    const on_screen::ObjectCounts before = world.countObjects();
    game().dialogs().showPromotionDialog(artUrl("promotion.png"), "");
    game().dialogs().removePromotionsDialog();

    // A picture that is ignored leaves nothing to wait for. A second download of the same picture,
    // started later, therefore serves as a clock: when it arrives, the dialog's own download has
    // had time to finish as well.
    PictureDownloads later;
    bool arrived = false;
    later.load(artUrl("promotion.png"), [&](const auto&) { arrived = true; });
    ASSERT_TRUE(world.waitUntil([&] { return arrived; }));
    EXPECT_EQ(world.countObjects(), before);
}

class Profile : public DialogTest {
protected:
    // The dialog opens empty, and the reply to getPlayerInfo() fills it. That is why the network
    // has to become idle before the time for the animation is added.
    void openOwn() {
        game().profiles().showInfoDialog();
        game().profiles().getPlayerInfo("", "");
        world.processUntilIdle();
        world.run(0.4f);
    }
};

TEST_F(Profile, OwnProfileShowsTheEnergyAndTheNameOfATappedAchievement) {
    gameServer().triggerEvent(practice::ServerEvent::Achievement);
    gameServer().setExperience(150);
    world.run(1);
    // Clears the popups that the achievement and the experience may have brought up, so that
    // nothing covers the profile.
    game().dialogs().removePopupDialogsIfAny();
    openOwn();
    EXPECT_TRUE(world.shows(toUpperCase(gameServer().playerInfo().name)));
    EXPECT_TRUE(world.shows("10/"));

    const auto firstBox = [] { return TestStage::centerOf(*on_screen::findPictures("acheivementsbox.png").back()); };
    // A tap may come before the box can respond, so it is repeated until the tooltip with the name
    // appears.
    ASSERT_TRUE(world.waitUntil([&] {
        world.stage().tap(firstBox());
        return world.shows("Win a game");
    }));
    waitAndSavePicture("profile");
    // The tooltip disappears by itself within this time. The tap that follows, 76 units further to
    // the right, must not bring up another one.
    world.run(1.5f);
    EXPECT_FALSE(world.shows("Win a game"));
    world.tapAt(firstBox() + Vec2{76, 0});
    EXPECT_FALSE(world.shows("tooltipbg.png"));
}

TEST_F(Profile, OtherPlayersProfileShowsCoinsButNoEnergy) {
    game().profiles().showInfoDialog();
    waitAndSavePicture("profile-empty");
    EXPECT_FALSE(world.shows("energy_bar_base.png"));
    game().profiles().updatePlayerInfoDialogForPlayerInfo({.playerId = "other@guest.quiz.example",
                                                           .name = "Пётр the magnificent quizzer",
                                                           .level = "128",
                                                           .money = "123456789",
                                                           .nextXp = "70",
                                                           .favGenre = "Wissenschaft und Technik",
                                                           .statistics = {.totalWins = "10432", .winStreak = "17"},
                                                           .title = "ज्ञान का महासागर",
                                                           .maxChips = "987654321",
                                                           .trophy = "1204",
                                                           .achievements = std::vector<std::string>(8, "regular")});
    ASSERT_TRUE(world.waitUntil([] { return downloadedPictures().size() >= 6; }));
    waitAndSavePicture("profile-other");
    // The name is put in capitals and cut to 18 characters plus two dots, 20 in all. Characters
    // are counted and not bytes, since each Cyrillic letter takes two bytes in UTF-8.
    EXPECT_THAT(world.texts(), IsSupersetOf({"ПЁТР THE MAGNIFICE..", "123456789", "10432", "17", "1204", "128"}));
    EXPECT_FALSE(world.shows("energy_bar_base.png"));
}

TEST_F(Profile, CanBeOpenedAgainDuringItsClosingAnimation) {
    const on_screen::ObjectCounts before = world.countObjects();
    openOwn();
    world.tapAt(kOutside);
    // The dialog is still visible here because its closing animation is running. Opening it again
    // at this moment must leave exactly one dialog, and the count at the end shows that neither of
    // the two left objects behind.
    EXPECT_TRUE(world.shows("YOUR SCORE"));
    openOwn();
    EXPECT_TRUE(isOpen(DialogSlot::Info));
    EXPECT_THAT(world.texts(), Contains("YOUR SCORE").Times(1));
    world.pressBack();
    world.run(0.4f);
    EXPECT_EQ(world.countObjects(), before);
}

class EnergyRequest : public DialogTest {
protected:
    // Delivers the friends through the signal of the session. The ids are made from the names, so
    // "id-Ada" in a request can be traced back to Ada.
    void receiveFriendList(const std::vector<std::string>& names) {
        std::vector<FriendInfo> friends;
        for (const std::string& name : names) friends.push_back({.name = name, .fb_id = "id-" + name});
        world.session().SignalFriendsList(friends, true);
    }
    void tapAskFriends() {
        world.tap("Ask Friends");
        world.run(0.1f);
    }
};

TEST_F(EnergyRequest, IsSentOnlyToTheSelectedFriends) {
    receiveFriendList({"Ada", "Bartholomew Featherstone", "Cléo", "मीरा"});
    game().dialogs().showGetEnergyByInviteLayer();
    // All friends are selected at first, so this tap deselects Ada and leaves 3 of 4.
    world.tap("Ada");
    waitAndSavePicture("energy");
    EXPECT_TRUE(world.shows("3 SELECTED OUT OF 4"));

    world.tap("yq_ui_invite_selectall_checkbox.png");
    EXPECT_TRUE(world.shows("4 SELECTED OUT OF 4"));
    // The checkmark is shown once everyone is selected, and a tap on it deselects them all. The
    // request that follows must then be refused with a message.
    world.tap("yq_ui_invite_selectall_checkmark.png");
    EXPECT_FALSE(world.shows("yq_ui_invite_checkmark.png"));
    tapAskFriends();
    EXPECT_TRUE(world.shows("Select At Least One Player To Get Free Energy"));
    world.run(2.1f);

    // The last check box found belongs to Ada, the first friend in the list, as the id in the
    // request below confirms.
    world.tap(*on_screen::findPictures("yq_ui_invite_checkbox.png").back());
    tapAskFriends();
    EXPECT_FALSE(isOpen(DialogSlot::EnergyByInvite));
    ASSERT_THAT(gameServer().receivedStanzas("shareviachips"), SizeIs(1));
    const practice::Element request = gameServer().receivedStanzas("shareviachips")[0]["query"];
    EXPECT_THAT(request.children, ElementsAre(Field(&practice::Element::text, "id-Ada")));
}

TEST_F(EnergyRequest, DialogListsTheNewFriendsWhenTheFriendListChanges) {
    receiveFriendList({"Ada"});
    game().dialogs().setFriendListLoading(true);
    game().dialogs().showGetEnergyByInviteLayer();
    waitAndSavePicture("energy-loading");
    EXPECT_TRUE(world.shows("LOADING"));
    // Empties the store while the dialog still shows Ada. Her row must remain usable without the
    // store's entry, and the second tap undoes the first.
    g_mainApp->GetFriendStore().ClearStore();
    world.tap("Ada");
    world.tap("Ada");

    // The new list replaces the old one in the open dialog, ends the loading state and starts with
    // everyone selected again.
    receiveFriendList({"Bo", "Cy"});
    EXPECT_THAT(world.texts(), IsSupersetOf({"Bo", "Cy", "2 SELECTED OUT OF 2"}));
    EXPECT_FALSE(world.shows("Ada"));
    EXPECT_FALSE(world.shows("LOADING"));
}

TEST(FriendSelection, SelectsADuplicateFriendOnlyOnce) {
    FriendSelection selection;
    // The id a@x occurs at index 0 and index 2 and may be returned only once. The friend with the
    // fourth field set comes back with the id alone, and is the only one in selectedLocalIds().
    selection.setFriends({{"a@x", "Ada", "link"}, {"7", "Bo", "link", true}, {"a@x", "Ada", "link"}});
    selection.setAllSelected(true);
    EXPECT_THAT(selection.selectedFriends(), ElementsAre(FieldsAre("a@x", "Ada", "link"), FieldsAre("7", "", "")));
    EXPECT_THAT(dialogs::selectedLocalIds(selection), ElementsAre("7"));
    // Entries with the same id share one selection, so toggling index 2 also deselects index 0.
    selection.toggleFriend(2);
    EXPECT_FALSE(selection.isSelected(0));
    EXPECT_FALSE(selection.areAllSelected());
}
