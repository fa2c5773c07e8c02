/*
 * Checks what the game's dialogs show and do: login, party, guest name, promotion, profile and
 * asking friends for energy. A dialog is opened through a controller such as game().dialogs() or
 * game().party(), then tapped and typed into through world, as a player would do. The result is
 * read on two sides: the texts, pictures and open slots on the screen, and the requests and
 * personal data that house() holds. Buttons, downloads and answers take effect in later frames, so
 * run(), settle() or until() often stands between an action and its check. The last test needs no
 * stage and works on a FriendSelection alone.
 */
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "controller/social/nearby.h"
#include "dialogs/dialog_test.h"
#include "dialogs/energy/friend_selection.h"
#include "dialogs/spare/unbound_actions.h"
#include "platform/settings_keys.h"
#include "protocol/account/config_parts.h"
#include "protocol/social/players.h"
#include "session/main_app.h"
#include "widgets/kit.h"
#include "widgets/panels/nearby_row.h"
#include "widgets/pictures/picture_loads.h"

using namespace engine;
using namespace testing;

using Login = DialogTest;

TEST_F(Login, AGuestIsOfferedGoogleOnceHoweverOftenItOpens) {
    game().dialogs().showloginDialog(false, "");
    look("login");
    // The counts are taken with one dialog open. Equal counts after the second call prove that it
    // has not stacked another dialog on the first.
    const sight::Counts once = world.counts();
    game().dialogs().showloginDialog(false, "");
    EXPECT_EQ(world.counts(), once);
    EXPECT_THAT(world.texts(), IsSupersetOf({"LOGIN", "Increase energy capacity by +20", "Get"}));
    EXPECT_FALSE(world.shows("Facebook"));
    EXPECT_FALSE(world.shows("yq_ui_login_share.png"));

    // The tap on the Google button is judged by its effect: the guest's session must log out
    // within the time limit.
    bool loggedOut = false;
    game().me().SignalLoggedOut.connect([&] { loggedOut = true; });
    world.tap("Login With Google");
    EXPECT_TRUE(world.runUntil([&] { return loggedOut; }, 5));
}

TEST_F(Login, AFeatureThatNeedsALoginOnlySaysSo) {
    game().dialogs().showloginDialog(false, "");
    // The guest's offer is still open here. The exact match on two texts below therefore also
    // proves that the offer has made way for the plain message.
    game().dialogs().showloginDialog(true, "Login to get LeaderBoard");
    look("login-tells");
    EXPECT_THAT(world.texts(), UnorderedElementsAre("LOGIN", "Login to get LeaderBoard"));
    world.tap("cross_btn.png");
    EXPECT_FALSE(isOpen(DialogSlot::Login));
}

class PartyDialogs : public DialogTest {
protected:
    // Leaves the code in the box without sending it, so that a test can choose between the JOIN
    // button and the return key.
    void typeCode(const std::string& code) {
        world.tap("party_joineditbox.png");
        world.type(code);
    }
    // Taps a button, and runs the next frame, in which the button takes effect.
    void press(const char* what) {
        world.tap(what);
        world.run(0.1f);
    }
    // Needs at least one "jointable" request, because back() on an empty list is undefined. Check
    // the number of requests with an ASSERT first.
    std::string lastJoin() { return house().heard("jointable").back().source; }
};

TEST_F(PartyDialogs, ATypedCodeIsSentAndTheBoxEmptied) {
    game().party().joinPartyDialog();
    look("join-party");
    const sight::Counts once = world.counts();
    game().party().joinPartyDialog();
    world.run(0.5f);
    EXPECT_EQ(world.counts(), once);

    // The box is still empty. The button must answer with a message and send nothing. The space at
    // the end belongs to the label.
    press("JOIN ");
    EXPECT_TRUE(isOpen(DialogSlot::TimedMessage));
    EXPECT_THAT(house().heard("jointable"), IsEmpty());
    world.run(3.1f);

    // 23 digits are typed, and the first 20 must be sent. The > and < in the check below enclose
    // the whole text of the element, so a longer or shorter code would not match.
    typeCode("12345678901234567890123");
    press("JOIN ");
    ASSERT_THAT(house().heard("jointable"), SizeIs(1));
    EXPECT_THAT(lastJoin(), HasSubstr(">12345678901234567890<"));
    // The join is still under way at this point. In the next test the same flag is down again once
    // the request has been settled.
    EXPECT_TRUE(game().party().getJoinPartyStatus());
    EXPECT_FALSE(world.shows("12345"));
}

TEST_F(PartyDialogs, TheReturnKeyJoinsToo) {
    game().party().joinPartyDialog();
    typeCode("1111");
    // Goes around the JOIN button: the key goes straight to the stage while the box still has the
    // typed code.
    world.stage().pressReturn();
    world.settle();
    EXPECT_EQ(house().person().party_code, "1111");
    EXPECT_FALSE(game().party().getJoinPartyStatus());
}

TEST_F(PartyDialogs, ACopiedInvitationStandsForItsCode) {
    game().party().joinPartyDialog();
    // The pasted text is an ordinary sentence, a line break and a link. The code is the value of
    // "message" in the link, here 1111.
    typeCode("Come to my quiz party!\n" + house().address("/help?message=1111"));
    look("invitation-pasted");
    // Checked before JOIN is pressed, because the box itself must already show the code and not
    // just the request.
    EXPECT_TRUE(world.shows("1111"));
    press("JOIN ");
    world.settle();
    EXPECT_EQ(house().person().party_code, "1111");
}

TEST_F(PartyDialogs, ACardWhoseDialogGoesBeforeItActsDoesNothing) {
    game().party().joinPartyDialog();
    // Taps the stage directly instead of using press(), which would run a frame and let the button
    // act. The dialog is removed between the tap and that frame, and the pending action must then
    // send no request.
    world.stage().tap(Stage::middleOf(*sight::find("NEW PARTY")));
    game().dialogs().removePartyDialog();
    world.run(0.2f);
    EXPECT_THAT(house().heard("jointable"), IsEmpty());
}

TEST_F(PartyDialogs, WithoutALineEveryCardAsksForOne) {
    goOffline();
    game().party().joinPartyDialog();
    for (const char* card : {"JOIN ", "NEW PARTY", "SEARCH "}) {
        press(card);
        EXPECT_TRUE(world.shows(kOffline)) << card;
        // Removes the message before the next card is pressed. Otherwise the message of the
        // previous card would satisfy the next check.
        game().dialogs().removeInputDialog();
    }
    EXPECT_TRUE(isOpen(DialogSlot::Party));
    EXPECT_EQ(world.timesPlayed("ButtonTap"), 0);
}

TEST_F(PartyDialogs, TheSearchRestsUntilTheControllerAllowsIt) {
    game().party().joinPartyDialog();
    // Here false disables the button and true enables it. The tap sound serves as the sign that a
    // press was accepted, so its count goes from 0 to 1.
    game().nearby().disableOrEnableSearchNearbyBtn(false);
    press("SEARCH ");
    EXPECT_EQ(world.timesPlayed("ButtonTap"), 0);
    game().nearby().disableOrEnableSearchNearbyBtn(true);
    press("SEARCH ");
    EXPECT_EQ(world.timesPlayed("ButtonTap"), 1);
}

TEST_F(PartyDialogs, ANewPartyShowsItsNameAndCode) {
    game().party().joinPartyDialog();
    press("NEW PARTY");
    EXPECT_FALSE(isOpen(DialogSlot::Party));
    // The party's table arrives later. Without this wait, currentTableId() below would be asked
    // before there is a current game.
    ASSERT_TRUE(world.runUntil([&] { return game().table().currentGame() != nullptr; }, 5));
    // The name starts with a small letter on purpose. The dialog must show it as "Night owls",
    // with the rest unchanged, including the letter Å.
    game().party().setPartyName(game().table().currentTableId(), "night owls of Ålesund and beyond");
    world.run(1);

    game().party().partyInfoDialog();
    look("party-info");
    EXPECT_THAT(world.texts(),
                IsSupersetOf({std::string("Night owls of Ålesund and beyond"), house().person().party_code}));
    EXPECT_THAT(world.texts(), Contains("SHARE").Times(1));

    world.tap("party_checkbox.png");
    EXPECT_FALSE(sight::findNode<NearbyRow>()->isChecked());
    // Despite the name of the function, true ticks the box again. The tap before it has shown that
    // the box starts ticked.
    game().nearby().deselectParallaxCheckBox(true);
    EXPECT_TRUE(sight::findNode<NearbyRow>()->isChecked());

    game().dialogs().removeMessageDialogWithTimeout();
    world.tap("pc_crossbtb.png");
    EXPECT_FALSE(isOpen(DialogSlot::PartyInfo));
}

class GuestName : public DialogTest {
protected:
    // Does not confirm the name. The tests confirm it with the button or a tap outside, or discard
    // it with the back key.
    void openAndType(const std::string& name) {
        game().dialogs().showEditGuestNameDialog();
        world.tap("ENTER NEW NAME");
        world.type(name);
    }
    // Both arrows use the same picture, so their order on the screen tells them apart: after
    // sorting by x, index 0 is the left one. A negative direction goes left, any other value goes
    // right. at() throws if there are fewer than two arrows.
    void step(int direction) {
        auto arrows = sight::findPictures("yq_ui_guest_arrowbtn.png");
        std::ranges::sort(arrows, {}, [](const Node* arrow) { return Stage::middleOf(*arrow).x; });
        world.tap(*arrows.at(direction < 0 ? 0 : 1));
    }
    // Returns the picture data of the cards that were published, in the order in which house()
    // lists the requests. Requests of other types are skipped, because "vcards" also covers those
    // that publish nothing.
    std::vector<std::string> publishedPhotos() {
        std::vector<std::string> photos;
        for (const auto& request : house().heard("vcards")) {
            if (request.attribute("type") != "set") continue;
            photos.push_back(request.children.at(0)["vcard"]["PHOTO"]["BINVAL"].text);
        }
        return photos;
    }
};

TEST_F(GuestName, TheArrowsGoRoundAndTheChoiceIsPublished) {
    game().dialogs().showEditGuestNameDialog();
    look("guest-name");
    // The pictures form a ring of 20. One step back from the first leads to number 20, and two
    // steps forward then lead over number 1 to number 2.
    step(-1);
    EXPECT_TRUE(world.shows("avtar_20.png"));
    step(1);
    step(1);
    EXPECT_TRUE(world.shows("avtar_2.png"));
    world.tap("ENTER NEW NAME");
    world.type("Zoë Ångström");
    look("guest-name-typed");
    world.tap("LET'S PLAY ");

    EXPECT_FALSE(isOpen(DialogSlot::EditGuestName));
    EXPECT_EQ(house().person().name, "Zoë Ångström");
    EXPECT_EQ(settings().getText(keys::kGuestAvatar), "avtar_2.png");

    // A change of the name alone keeps the picture.
    openAndType("Zoe");
    // A tap outside the dialog confirms the name just like the button does.
    world.tapAt(kOutside);
    EXPECT_EQ(house().person().name, "Zoe");
    const auto photos = publishedPhotos();
    // Stops the test if there are fewer than two photos, because size() - 2 below would otherwise
    // wrap around to a huge index.
    ASSERT_THAT(photos, SizeIs(Ge(2)));
    // The card with the new name must carry the picture again, and it must be the same one as
    // before. An empty picture would also be equal to an empty predecessor, so that case is
    // excluded.
    EXPECT_THAT(photos.back(), AllOf(Not(IsEmpty()), Eq(photos[photos.size() - 2])));
}

TEST_F(GuestName, ACardThatComesLateBringsThePortraitUnlessAnotherWasChosen) {
    constexpr char kGrey[] = "defaultplayericon.png";
    game().dialogs().showEditGuestNameDialog();
    ASSERT_TRUE(world.shows(kGrey));
    // The dialog opens with the grey placeholder. The own portrait replaces it when the card
    // arrives, while the dialog stays open.
    EXPECT_TRUE(world.until([&] { return !world.shows(kGrey); }));

    step(1);
    // This card comes after the player has chosen another picture. Its name is taken over, but the
    // choice, avtar_2.png, must not jump to avtar_9.png.
    game().me().setVcard("Anna", "avtar_9.png");
    world.settle();
    EXPECT_EQ(game().me().getMyName(), "Anna");
    EXPECT_TRUE(world.shows("avtar_2.png"));
}

TEST_F(GuestName, BlanksAndTheBackKeyPublishNothing) {
    // Compares with the number at the start, so that cards published before this test's own
    // actions do not count.
    const auto before = publishedPhotos().size();
    openAndType("   ");
    world.tap("LET'S PLAY ");
    EXPECT_TRUE(world.shows("Enter a valid user name"));
    world.run(2.1f);
    // With blanks in the box, the button refuses with a message, while a tap outside closes the
    // dialog. Neither may publish a card.
    world.tapAt(kOutside);
    EXPECT_FALSE(isOpen(DialogSlot::EditGuestName));

    openAndType("Anna");
    step(1);
    world.pressBack();
    EXPECT_FALSE(isOpen(DialogSlot::EditGuestName));
    EXPECT_THAT(publishedPhotos(), SizeIs(before));
}

TEST_F(GuestName, ANameThatCannotBeSentYetIsKept) {
    openAndType("Anna");
    goOffline();
    // Tries both ways to confirm. They are wrapped in std::function because two lambdas have
    // different types and could not share one list.
    for (const auto& confirm :
         {std::function([this] { world.tap("LET'S PLAY "); }), std::function([this] { world.tapAt(kOutside); })}) {
        confirm();
        EXPECT_TRUE(world.shows(kOffline));
        EXPECT_TRUE(isOpen(DialogSlot::EditGuestName));
        game().dialogs().removeInputDialog();
    }
    world.setNetwork(true);
    ASSERT_TRUE(world.until([this] { return game().me().isOnline(); }));
    world.settle();
    // Nothing is typed again after the line has returned. The name that arrives must be the one
    // that the dialog has kept through both failed attempts.
    world.tap("LET'S PLAY ");
    EXPECT_FALSE(isOpen(DialogSlot::EditGuestName));
    EXPECT_EQ(house().person().name, "Anna");
}

TEST_F(GuestName, OneThatIsLostWithTheLineIsSentAtTheNextLogin) {
    openAndType("Anna");
    // The replacement handler ignores the card, and the line is cut right after it was sent. So
    // the name has to be sent once more after the next login to reach house().
    house().overrule("vcards", [](auto&, const auto&) {});
    world.tap("LET'S PLAY ");
    house().cutLine();
    EXPECT_TRUE(world.runUntil([this] { return game().me().getMyName() == "Anna"; }, 20));
    EXPECT_EQ(house().person().name, "Anna");
}

TEST_F(GuestName, TheDailyBonusWaitsBehindIt) {
    openAndType("Ann");
    // The bonus arrives while the dialog is open and must not appear over it. The player can go on
    // typing: "a" is added to "Ann" and gives "Anna". The bonus follows once the name is
    // confirmed.
    house().send(practice::Surprise::DailyBonus);
    world.run(1);
    EXPECT_FALSE(world.shows(" DAY 7"));
    world.type("a");
    world.tap("LET'S PLAY ");
    EXPECT_EQ(house().person().name, "Anna");
    EXPECT_TRUE(world.waitFor(" DAY 7", 1));
}

TEST_F(GuestName, DoesNotOpenBeforeThePlayerIsKnown) {
    // Takes away the own player's data. The call below must then do nothing instead of opening a
    // dialog without a player.
    game().me().setMineInfo(nullptr);
    game().dialogs().showEditGuestNameDialog();
    EXPECT_FALSE(isOpen(DialogSlot::EditGuestName));
}

using Promotion = DialogTest;

TEST_F(Promotion, ItsPictureOpensTheLink) {
    game().dialogs().showPromotionDialog(art("promotion.png"), "https://quiz.example/offer");
    ASSERT_TRUE(world.until([] { return downloadedPictures().size() == 1; }));
    look("promotion");
    world.tapAt(visibleSize().at(0.5f, 0.5f));
    EXPECT_THAT(world.links.opened(), ElementsAre("https://quiz.example/offer"));

    // A file address must not be opened. The list of opened links keeps its one entry from the
    // first promotion.
    game().dialogs().showPromotionDialog(art("promotion.png"), "file:///etc/passwd");
    ASSERT_TRUE(world.until([] { return downloadedPictures().size() == 1; }));
    world.tapAt(visibleSize().at(0.5f, 0.5f));
    EXPECT_THAT(world.links.opened(), SizeIs(1));
    world.pressBack();
    EXPECT_FALSE(isOpen(DialogSlot::Promotions));
}

TEST_F(Promotion, ANewOneTakesThePlaceOfOneWhosePictureHasYetToCome) {
    for (const char* link : {"https://quiz.example/old", "https://quiz.example/new"}) {
        game().dialogs().showPromotionDialog(art("promotion.png"), link);
    }
    ASSERT_TRUE(world.until([] { return !downloadedPictures().empty(); }));
    // Gives the picture of the first promotion time to arrive as well. If it were still wanted,
    // there would be two pictures, and the tap might open the old link.
    world.settle();
    EXPECT_THAT(downloadedPictures(), SizeIs(1));
    world.run(0.5f);
    world.tapAt(visibleSize().at(0.5f, 0.5f));
    EXPECT_THAT(world.links.opened(), ElementsAre("https://quiz.example/new"));
}

TEST_F(Promotion, APictureThatComesLateFindsNobody) {
    const sight::Counts before = world.counts();
    game().dialogs().showPromotionDialog(art("promotion.png"), "");
    game().dialogs().removePromotionsDialog();

    // With the dialog gone, nothing on the screen tells when its download has ended. A second load
    // of the same picture, started later, shows how long to wait. The counts must then be the same
    // as before the dialog was opened.
    PictureLoads later;
    bool arrived = false;
    later.load(art("promotion.png"), [&](const auto&) { arrived = true; });
    ASSERT_TRUE(world.until([&] { return arrived; }));
    EXPECT_EQ(world.counts(), before);
}

class Profile : public DialogTest {
protected:
    // Opens the empty card first and then asks for the player's data, with empty arguments for the
    // own player. The final run gives the card time to slide in.
    void openOwn() {
        game().profiles().showInfoDialog();
        game().profiles().getPlayerInfo("", "");
        world.settle();
        world.run(0.4f);
    }
};

TEST_F(Profile, TheOwnCardHasEnergyAndAchievementsThatTellTheirNames) {
    house().send(practice::Surprise::Achievement);
    house().setExperience(150);
    world.run(1);
    // Clears away popups that the achievement or the new experience may have opened, so that they
    // do not cover the card.
    game().dialogs().removePopupDialogsIfAny();
    openOwn();
    EXPECT_TRUE(world.shows(inCapitals(house().person().name)));
    EXPECT_TRUE(world.shows("10/"));

    // Looks up the box anew at each call, because its position can change between two attempts.
    // The box wanted here is the last one that the search returns.
    const auto firstBox = [] { return Stage::middleOf(*sight::findPictures("acheivementsbox.png").back()); };
    // Repeats the tap until the name of the achievement appears, since an early tap may have no
    // effect.
    ASSERT_TRUE(world.until([&] {
        world.stage().tap(firstBox());
        return world.shows("Win a game");
    }));
    look("profile");
    world.run(1.5f);
    EXPECT_FALSE(world.shows("Win a game"));
    world.tapAt(firstBox() + Vec2{76, 0});
    EXPECT_FALSE(world.shows("tooltipbg.png"));
}

TEST_F(Profile, AnotherPlayersCardHasTheirCoinsAndNoEnergy) {
    // Opens the card without asking for data, so it stays empty until the test supplies another
    // player's data itself.
    game().profiles().showInfoDialog();
    look("profile-empty");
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
    ASSERT_TRUE(world.until([] { return downloadedPictures().size() >= 6; }));
    look("profile-other");
    // The long name is cut to 18 characters and two dots. Characters count, not bytes: the
    // Cyrillic letters take two bytes each in UTF-8. Capitals must work for them, too.
    EXPECT_THAT(world.texts(), IsSupersetOf({"ПЁТР THE MAGNIFICE..", "123456789", "10432", "17", "1204", "128"}));
    EXPECT_FALSE(world.shows("energy_bar_base.png"));
}

TEST_F(Profile, ANewCardOutlivesTheOneThatIsSlidingOut) {
    const sight::Counts before = world.counts();
    openOwn();
    world.tapAt(kOutside);
    // The old card is closing but still visible. Opening a new one now must neither be refused nor
    // be undone when the old one finishes.
    EXPECT_TRUE(world.shows("YOUR SCORE"));
    openOwn();
    EXPECT_TRUE(isOpen(DialogSlot::Info));
    EXPECT_THAT(world.texts(), Contains("YOUR SCORE").Times(1));
    world.pressBack();
    world.run(0.4f);
    // Both cards must be gone completely. A leftover of the one that was sliding out would show up
    // in the counts.
    EXPECT_EQ(world.counts(), before);
}

class AskingFriends : public DialogTest {
protected:
    // Announces the friends through the session's signal. The ids are made from the names, so
    // "Ada" becomes "id-Ada", which a test can recognize in the request.
    void hearOfFriends(const std::vector<std::string>& names) {
        std::vector<FriendInfo> friends;
        for (const std::string& name : names) friends.push_back({.name = name, .fb_id = "id-" + name});
        world.session().SignalFriendsList(friends, true);
    }
    void ask() {
        world.tap("Ask Friends");
        world.run(0.1f);
    }
};

TEST_F(AskingFriends, ThoseWhoAreTickedAreAsked) {
    hearOfFriends({"Ada", "Bartholomew Featherstone", "Cléo", "मीरा"});
    game().dialogs().showGetEnergyByInviteLayer();
    // Friends start out ticked, so the first tap removes Ada and leaves 3 of 4.
    world.tap("Ada");
    look("energy");
    EXPECT_TRUE(world.shows("3 SELECTED OUT OF 4"));

    world.tap("yq_ui_invite_selectall_checkbox.png");
    EXPECT_TRUE(world.shows("4 SELECTED OUT OF 4"));
    // With everybody selected, the same control is found by its checkmark. This tap clears the
    // whole selection.
    world.tap("yq_ui_invite_selectall_checkmark.png");
    EXPECT_FALSE(world.shows("yq_ui_invite_checkmark.png"));
    ask();
    EXPECT_TRUE(world.shows("Select At Least One Player To Get Free Energy"));
    world.run(2.1f);

    // Picks the row of Ada, as the request below confirms with "id-Ada" as its single child.
    world.tap(*sight::findPictures("yq_ui_invite_checkbox.png").back());
    ask();
    EXPECT_FALSE(isOpen(DialogSlot::EnergyByInvite));
    ASSERT_THAT(house().heard("shareviachips"), SizeIs(1));
    const practice::Element request = house().heard("shareviachips")[0]["query"];
    EXPECT_THAT(request.children, ElementsAre(Field(&practice::Element::text, "id-Ada")));
}

TEST_F(AskingFriends, TheRowsOutliveTheFriendsAndFollowTheNextList) {
    hearOfFriends({"Ada"});
    game().dialogs().setInvitesLoading(true);
    game().dialogs().showGetEnergyByInviteLayer();
    look("energy-loading");
    EXPECT_TRUE(world.shows("LOADING"));
    // Empties the store while the row is still on the screen. The row must work without its entry
    // there. Two taps untick and tick it again.
    g_mainApp->GetFriendStore().ClearStore();
    world.tap("Ada");
    world.tap("Ada");

    hearOfFriends({"Bo", "Cy"});
    // The new list replaces the old row, starts fully ticked and ends the loading state, although
    // nobody has called setInvitesLoading(false).
    EXPECT_THAT(world.texts(), IsSupersetOf({"Bo", "Cy", "2 SELECTED OUT OF 2"}));
    EXPECT_FALSE(world.shows("Ada"));
    EXPECT_FALSE(world.shows("LOADING"));
}

TEST(FriendSelection, OneWhoIsListedTwiceIsSelectedOnce) {
    FriendSelection selection;
    // Three entries but two different ids: "a@x" is listed at index 0 and again at index 2. The
    // entry with the flag set, "7", comes back without its name and link, and its id also appears
    // in selectedLocalIds().
    selection.setFriends({{"a@x", "Ada", "link"}, {"7", "Bo", "link", true}, {"a@x", "Ada", "link"}});
    selection.selectAll(true);
    EXPECT_THAT(selection.selectedFriends(), ElementsAre(FieldsAre("a@x", "Ada", "link"), FieldsAre("7", "", "")));
    EXPECT_THAT(dialogs::selectedLocalIds(selection), ElementsAre("7"));
    // The selection goes by id and not by row. Unticking the duplicate at index 2 therefore
    // unticks index 0 as well.
    selection.toggle(2);
    EXPECT_FALSE(selection.isSelected(0));
    EXPECT_FALSE(selection.areAllSelected());
}
