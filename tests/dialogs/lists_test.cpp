/*
 * Checks two list panels from the player's side: the inbox of alerts and the list of achievements.
 * The tests put data in as a server message, as a surprise from the practice server, or straight
 * into the controller's success handler. Then they let the world run and tap on what is visible.
 * They compare what the screen shows with what the controllers, the settings, the wallet and the
 * practice server have recorded. Time matters throughout, because rows, countdowns and answers
 * change only while the world runs.
 */
#include "controller/economy/achievements.h"
#include "controller/economy/admin_messages.h"
#include "controller/economy/wallet.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "dialogs/dialog_test.h"
#include "platform/settings_keys.h"
#include "protocol/account/achievements.h"
#include "protocol/account/admin_messages.h"
#include "widgets/kit.h"
#include "widgets/pictures/round_picture.h"
#include "world/tell.h"

using namespace engine;
using namespace testing;

// Alerts pile up in the controller: a new message adds to the list and does not replace it, and
// closing the panel loses none of them. So hearOf() can change a panel that is already open, and
// open({}) shows it again with the alerts that were there before.
class Inbox : public DialogTest {
protected:
    void hearOf(const std::vector<AlertStruct>& alerts) {
        tell(YarvelAdminMessageInfo{.type = "alert", .alerts = alerts});
    }
    void open(const std::vector<AlertStruct>& alerts) {
        hearOf(alerts);
        game().adminMessages().showAlertLayer();
        world.run(0.5f);
    }
    // The practice server's alerts must have arrived before the panel opens, so the world settles
    // first. The empty list given to open() then adds none of its own.
    void openWithOneOfEachKind() {
        house().send(practice::Surprise::Alerts);
        world.settle();
        open({});
    }
    bool isInboxOpen() { return game().panels().isPanelOpen(PanelKind::Alerts); }
    static ListView& list() { return *sight::findNode<ListView>(); }

    // The id is category plus button text, so alerts that must be told apart need different
    // buttons: "CONSUMABLE" with "7" becomes "CONSUMABLE7". Tests also use such an id to look up
    // the seen mark in the settings.
    static AlertStruct alert(const std::string& category, const std::string& button, const std::string& action = "") {
        return {.head = "Head",
                .message = "Message",
                .category = category,
                .buttontext = button,
                .callto = action,
                .alertid = category + button};
    }
};

TEST_F(Inbox, ItIsEmptyUntilAlertsComeAndAfterTheLastIsClosed) {
    open({});
    look("inbox-empty");
    EXPECT_THAT(world.texts(), UnorderedElementsAre("ALERTS", "SORRY!", "Sorry no alerts!"));
    // The panel stays open here, so the new row has to replace the apology without a second call
    // of open().
    hearOf({alert("INTERNAL_REF", "Go")});
    EXPECT_FALSE(world.shows("SORRY!"));
    world.tap("yq_alert_close.png");
    EXPECT_TRUE(world.shows("SORRY!"));
    EXPECT_THAT(game().adminMessages().alertList(), IsEmpty());
}

TEST_F(Inbox, OnlyATouchOutsideOrTheBackKeyClosesIt) {
    open({alert("TEXT_ALERT", "")});
    // This kind of alert has no cross, which leaves the alert in the list for the second half of
    // the test.
    EXPECT_FALSE(world.shows("yq_alert_close.png"));
    world.tap("Message");
    world.tapAt({320, 200});
    world.run(0.3f);
    EXPECT_TRUE(isInboxOpen());
    world.tapAt(kOutside);
    world.run(0.3f);
    EXPECT_FALSE(isInboxOpen());
    // Nothing new is sent, so the message can only come from the alert that outlived the closed
    // panel.
    open({});
    EXPECT_TRUE(world.shows("Message"));
    world.pressBack();
    world.run(0.3f);
    EXPECT_FALSE(isInboxOpen());
}

TEST_F(Inbox, AFloodOfLongAlertsIsNotListedAllAtOnce) {
    std::vector<AlertStruct> flood(2000, {.head = std::string(5000, 'h'), .message = std::string(5000, 'm')});
    // Gives the 2000 copies the ids "0" to "1999", so that they count as different alerts.
    for (std::size_t i = 0; i < flood.size(); ++i) flood[i].alertid = std::to_string(i);
    open(flood);
    // If all were listed, 2000 rows in less than 50 list heights would mean over 40 rows in one
    // height, which texts of 5000 letters rule out.
    EXPECT_LT(list().innerSize().height, 50 * list().height());
}

// An alert is marked as seen under its id when it gets a row, so the settings tell how far the
// list goes. Of CONSUMABLE1 to CONSUMABLE60 the first 50 have rows. Closing one leaves 59 alerts
// and lets number 51 in, but not yet number 52.
TEST_F(Inbox, AlertsBeyondTheFiftiethFollowAsOthersGo) {
    std::vector<AlertStruct> alerts;
    for (int number = 1; number <= 60; ++number) {
        alerts.push_back(alert("CONSUMABLE", std::to_string(number)));
    }
    open(alerts);
    EXPECT_TRUE(settings().getBool("CONSUMABLE50"));
    EXPECT_FALSE(settings().getBool("CONSUMABLE51"));
    world.tap(*sight::findPictures("yq_alert_close.png").back());
    EXPECT_THAT(game().adminMessages().alertList(), SizeIs(59));
    EXPECT_TRUE(settings().getBool("CONSUMABLE51"));
    EXPECT_TRUE(sight::scrollTo("51"));
    EXPECT_FALSE(sight::scrollTo("52"));
}

// Seen marks share their store with the real settings, so an id that equals a settings key must
// not switch that setting on.
TEST_F(Inbox, AnIdMarksItsAlertAsSeenButOverwritesNoSetting) {
    settings().setBool(keys::kEffect, false);
    open({{.alertid = "news-1"}, {.alertid = keys::kEffect}, {.alertid = ""}});
    EXPECT_TRUE(settings().getBool("news-1"));
    // The fallback of true would show up if the key had been lost, so false proves that the stored
    // value is still there.
    EXPECT_FALSE(settings().getBool(keys::kEffect, true));
    EXPECT_FALSE(settings().getBool(""));
}

TEST_F(Inbox, AGiftIsAcceptedByItsButtonAndDeclinedByItsCross) {
    openWithOneOfEachKind();
    look("inbox");
    world.tap("Accept");
    EXPECT_GT(house().person().energy, 10);
    EXPECT_FALSE(world.shows("A gift!"));

    game().dialogs().removePopupDialogsIfAny();
    // Loops over a copy, because removeAlertFromList() changes the very list that is being read.
    for (const AlertStruct& old : std::vector(game().adminMessages().alertList()))
        game().adminMessages().removeAlertFromList(old.alertid);
    house().send(practice::Surprise::Alerts);
    world.run(0.4f);
    world.tap(*sight::findPictures("yq_alert_close.png").back());
    // The first request came from the accepted gift and the second from the cross. The check stops
    // the test before index 1 is read from a shorter list.
    ASSERT_THAT(house().heard("acceptsendenergy"), SizeIs(2));
    EXPECT_EQ(house().heard("acceptsendenergy")[1]["query"]["action"].text, "Decline");
    EXPECT_FALSE(world.shows("A gift!"));
}

// When the first gift goes, the second can move to the same point. The second tap follows at once
// and must not answer it, so one alert is left. After 0.4 seconds the same point works again and
// the list becomes empty.
TEST_F(Inbox, ADoubleTapAnswersOneGift) {
    open({alert("ACCEPT_DECLINE", "Accept", "consumable"), alert("ACCEPT_DECLINE", "Another", "consumable")});
    // The point is taken once, before any tap, so that all three touches hit the same spot
    // whatever row lies there.
    const Vec2 accept = Stage::middleOf(*sight::find("Accept"));
    world.tapAt(accept);
    world.tapAt(accept);
    EXPECT_THAT(game().adminMessages().alertList(), SizeIs(1));
    world.run(0.4f);
    world.tapAt(accept);
    EXPECT_THAT(game().adminMessages().alertList(), IsEmpty());
}

// The promotion below opens a link when tapped. It moves up while the touch on "Got it" is being
// handled, and that touch must not count for it too.
TEST_F(Inbox, ATapOnARowsButtonIsNotOneOnTheRowThatComesInItsPlace) {
    open({alert("CONSUMABLE", "Got it"), alert("PROMOTION_IMAGE", "", house().address("/help"))});
    world.tap("Got it");
    EXPECT_FALSE(world.shows("Got it"));
    EXPECT_THAT(world.links.opened(), IsEmpty());
}

// Without a connection the answer cannot be sent, so the gift has to stay in the list for another
// try.
TEST_F(Inbox, AGiftThatCannotBeAnsweredStays) {
    goOffline();
    open({alert("ACCEPT_DECLINE", "Accept", "consumable")});
    world.tap("Accept");
    EXPECT_TRUE(world.shows(kOffline));
    EXPECT_THAT(game().adminMessages().alertList(), SizeIs(1));
}

TEST_F(Inbox, LinksOpenAndTheirRowsStay) {
    openWithOneOfEachKind();
    world.tap("OWL-42");
    look("inbox-middle");
    list().setOffset(list().maxOffset());
    // The promotion's picture must be there before it can be tapped, and front() needs a list that
    // is not empty.
    ASSERT_TRUE(world.until([] { return downloadedPictures().size() == 1; }));
    look("inbox-end");
    world.tap(*downloadedPictures().front());
    // One link comes from the code's row and one from the picture. Both lead to the same address,
    // and the ten alerts are all still listed.
    EXPECT_THAT(world.links.opened(), AllOf(SizeIs(2), Each(house().address("/help"))));
    EXPECT_THAT(game().adminMessages().alertList(), SizeIs(10));
}

// Follows one row's height on the screen while another alert arrives and a different row is
// removed. The list has to correct its offset for both changes, or the player would lose their
// place.
TEST_F(Inbox, NeitherARemovedRowNorANewOneMovesTheList) {
    openWithOneOfEachKind();
    // Starts 200 units away from the end of the range, so that the list is not held in place by
    // its limit.
    list().setOffset(list().minOffset() + Vec2{0, 200});
    const float before = Stage::middleOf(*sight::find("New here?")).y;
    hearOf({alert("TEXT_ALERT", "")});
    EXPECT_NEAR(Stage::middleOf(*sight::find("New here?")).y, before, 0.1f);
    world.tap("Got it");
    EXPECT_FALSE(world.shows("A tip"));
    EXPECT_NEAR(Stage::middleOf(*sight::find("New here?")).y, before, 0.1f);
}

TEST_F(Inbox, ActionsLeadWhereTheySay) {
    // Pairs an action with a text that appears once it has run. The last action also begins with
    // "playparty" but has to start a purchase, so a check of the beginning alone would choose the
    // wrong case.
    const std::pair<std::string, std::string> cases[] = {
        {"playparty", "JOIN PARTY"},   {"leaderboard", "Login to get LeaderBoard"},
        {"achievements", "Hat Trick"}, {"energybyinvite", "GET MORE ENERGY"},
        {"profileinfo", "YOUR SCORE"}, {"playparty.com.quobi.coins", "Processing Your Request"},
    };
    for (const auto& [action, shown] : cases) {
        // Texts are found by a part of them, so the brackets keep "<playparty>" from matching the
        // button "<playparty.com.quobi.coins>".
        open({alert("INTERNAL_REF", "<" + action + ">", action)});
        world.tap("<" + action + ">");
        EXPECT_TRUE(world.waitFor(shown, 1)) << action;
        // Clears what the action has opened, so that the next case cannot pass because of a text
        // left over from this one.
        game().dialogs().removePopupDialogsIfAny();
        game().panels().removeAllLayerPtrs();
    }
}

TEST_F(Inbox, ATimedOfferIsBoughtByItsCountdown) {
    // For this kind of alert the button text holds the seconds to count down, and the button shows
    // the time left instead.
    open({alert("TIMER_CALLBACK", "60", "com.quobi.chips.500")});
    world.tap("0 days 0 hours");
    EXPECT_TRUE(world.shows("Processing Your Request"));
}

// The button would start a purchase if tapped. A touch that moves 200 units has to move the list
// by the same 200 and must no longer count as a tap when it ends.
TEST_F(Inbox, ADragThatBeginsOnAButtonRollsTheList) {
    open(std::vector(9, alert("TIMER_CALLBACK", "60", "com.quobi.chips.500")));
    const Vec2 start = list().offset();
    const Vec2 button = Stage::middleOf(*sight::find("0 days 0 hours"));
    world.stage().drag(button, button + Vec2{0, 200});
    EXPECT_EQ(list().offset(), start + Vec2(0, 200));
    world.settle();
    EXPECT_FALSE(world.shows("Processing Your Request"));
}

// The short countdown has 6 seconds, and 0.5 + 2 + 3.6 = 6.1 pass. Had the new list restarted it,
// only 3.6 would count and its row would still be there. The row above it goes first, so the
// countdown must find its row by more than its old position.
TEST_F(Inbox, ACountdownGoesOnThroughNewListsAndRemovesItsOwnRow) {
    AlertStruct happyHour = alert("TIME_BASED", "");
    happyHour.remainingSeconds = "3725";
    open({alert("CONSUMABLE", "Got it"), alert("TIMER_CALLBACK", "6"), happyHour});
    // 3725 seconds are 3600 + 120 + 5, and the first half second has not yet taken one off.
    EXPECT_TRUE(world.shows("0 days 1 hours  2 minutes 5 seconds"));
    world.run(2);
    world.tap("Got it");
    hearOf({alert("TEXT_ALERT", "")});
    world.run(3.6f);
    EXPECT_THAT(game().adminMessages().alertList(),
                ElementsAre(Field(&AlertStruct::category, "TIME_BASED"), Field(&AlertStruct::category, "TEXT_ALERT")));
    // A little over 6 seconds later about 3719 are left, which is 1 hour, 1 minute and 59 seconds.
    // The text stops after the 5, so that a second more or less does not matter.
    EXPECT_TRUE(world.shows("1 hours  1 minutes 5"));
}

// A missing time and a negative one are both shown as zero. Neither counts as a countdown that has
// run out, which would remove its row.
TEST_F(Inbox, ACountdownWithoutTimeShowsZerosAndStays) {
    open({alert("TIME_BASED", ""), alert("TIMER_CALLBACK", "-5")});
    world.run(3);
    EXPECT_THAT(world.texts(), Contains("0 days 0 hours  0 minutes 0 seconds").Times(2));
}

TEST_F(Inbox, ASendersPictureComesWhenItsLinkIsKnown) {
    AlertStruct news = alert("TEXT_ALERT", "");
    news.senderID = "ada";
    open({news, alert("INTERNAL_REF", "Go")});
    // An empty sender must match no alert, not even the second one, whose own sender is empty.
    game().panels().findPanel<AlertsPanel>(PanelKind::Alerts)->updatePicURL(art("promotion.png"), "");
    game().panels().findPanel<AlertsPanel>(PanelKind::Alerts)->updatePicURL(art("achievement_regular.png"), "ada");
    EXPECT_TRUE(world.until([&] { return sight::findPictures("yq_alert_invite.png").size() == 1; }));
    EXPECT_EQ(game().adminMessages().alertList()[0].imageurl, art("achievement_regular.png"));
    EXPECT_EQ(game().adminMessages().alertList()[1].imageurl, "") << "it has no sender";
}

TEST_F(Inbox, AGiftShowsItsSenderAsSoonAsTheirCardHasCome) {
    AlertStruct gift = alert("ACCEPT_DECLINE", "Accept");
    gift.senderID = "dynamo@bot.quiz.example";
    open({gift});
    // The default icon goes away once the sender's card has been fetched from the server and its
    // picture can be shown.
    EXPECT_TRUE(world.until([] { return sight::findPictures("defaultplayericon.png").empty(); }));
    EXPECT_THAT(house().heard("vcards"), Not(IsEmpty()));
}

TEST_F(Inbox, LongAndForeignTextsStayInTheirRowsAndClearOfTheButton) {
    AlertStruct wordy = alert("INTERNAL_REF", "Jetzt kostenlos abholen");
    wordy.head = "Wochenendsonderangebot für alle";
    wordy.message = "इस सप्ताहांत दोगुने सिक्के जीतें। Только в эти выходные: двойные монеты! 周末双倍金币";
    wordy.buttoncolor = {"0", "128", "255"};
    open({wordy, alert("SOMETHING_NEW", "Never")});
    look("inbox-foreign");

    const Node& message = *sight::find(wordy.message);
    const Node& button = *sight::find("al_whitebtn.png");
    EXPECT_EQ(button.color(), (Color{0, 128, 255}));
    EXPECT_GT(message.bounds().y, 0);
    // Heights grow upwards: the message must end above the row's lower edge, and the head must
    // begin below its upper edge.
    EXPECT_LT(sight::find(wordy.head)->bounds().top(), message.parent()->height());
    // Compares the message's right edge with the button's left edge, both in world coordinates
    // because the two may have different parents.
    EXPECT_LT(message.toWorld(message.at(1, 0)).x, button.toWorld({}).x);
    // A category that the inbox does not know gets no button, whatever text the alert brings for
    // it.
    EXPECT_FALSE(world.shows("Never"));
}

// unlockOne() works before or after open(): beforehand the list already arrives with something to
// claim, afterwards the open panel has to change.
class AchievementList : public DialogTest {
protected:
    void open() {
        game().achievements().getAllAchievements(true);
        world.settle();
        world.run(0.5f);
    }
    void unlockOne() {
        house().send(practice::Surprise::Achievement);
        world.settle();
    }
    // Returns the first node of this type, even if it is not visible.
    template <typename T>
    static T* findIn(Node& node) {
        T* found = as<T>(&node);
        // Goes depth first and keeps the first match, after which the remaining children are no
        // longer searched. The result is null if there is none.
        for (const auto& child : node.ownChildren()) found = found ? found : findIn<T>(*child);
        return found;
    }
    // The y axis points up, so a greater value means a row nearer the top of the list.
    static float heightOf(const char* text) { return Stage::middleOf(*sight::find(text)).y; }
};

TEST_F(AchievementList, AClaimPaysOnceAndAtOnce) {
    unlockOne();
    open();
    ASSERT_TRUE(world.until([] { return downloadedPictures().size() == 4; }));
    look("achievements");
    // The server takes the request but never answers it, so the coins below can only come from the
    // client itself: 5000 + 500.
    house().overrule("claimachievement", [](auto&, const auto&) {});
    world.tap("CLAIM");
    EXPECT_EQ(game().wallet().getMoneyInInt(), 5500);
    ASSERT_THAT(house().heard("claimachievement"), SizeIs(1));
    EXPECT_EQ(house().heard("claimachievement")[0]["query"]["achievementid"].text, "first_win");
    EXPECT_FALSE(world.shows("CLAIM"));
    EXPECT_TRUE(world.shows("check.png"));
    EXPECT_THAT(world.texts(), Not(Contains("500")));
    EXPECT_TRUE(game().panels().isPanelOpen(PanelKind::Achievements));
}

TEST_F(AchievementList, OneThatIsUnlockedBeforeThePlayersEyesCanBeClaimed) {
    open();
    ASSERT_FALSE(world.shows("CLAIM"));
    unlockOne();
    world.tap("CLAIM");
    EXPECT_EQ(game().wallet().getMoneyInInt(), 5500);
}

// The coins are added before the server answers, so a refusal has to take them off again, from
// 5500 back to 5000, and bring back the button.
TEST_F(AchievementList, ARefusedClaimIsTakenBack) {
    unlockOne();
    open();
    house().refuseOnce("claimachievement", "Not now");
    world.tap("CLAIM");
    world.settle();
    EXPECT_EQ(game().wallet().getMoneyInInt(), 5000);
    EXPECT_TRUE(world.shows("CLAIM"));
    EXPECT_TRUE(world.shows("Not now"));
}

TEST_F(AchievementList, AClaimWithoutALineChangesNothing) {
    goOffline();
    // There is no server to ask while offline, so the list goes directly into the handler that
    // would receive the answer.
    game().achievements().OnGetAchievementListSuccess({{{.money = "500", .lock = "unlocked", .id = "first_win"}}},
                                                      true);
    world.run(0.5f);
    const auto coins = game().wallet().getMoneyInInt();
    world.tap("CLAIM");
    EXPECT_TRUE(world.shows(kOffline));
    EXPECT_TRUE(world.shows("CLAIM"));
    EXPECT_EQ(game().wallet().getMoneyInInt(), coins);
}

TEST_F(AchievementList, WhatCanBeClaimedComesFirstAndWhatIsLockedLast) {
    // The rows arrive as locked, unlocked and claimed, so the expected order cannot come from the
    // order of arrival. The first has no lock value and counts as locked.
    game().achievements().OnGetAchievementListSuccess(
        {{{.name = "Play a game", .title = "Locked", .money = "100", .id = "1"},
          {.name = "Gewinne dreißig Spiele hintereinander, ohne einen einzigen Joker zu benutzen",
           .title = "Unbesiegbarer Großmeister",
           .money = "2500000",
           .lock = "unlocked"},
          {.name = "दस खेल जीतें", .title = "Claimed", .money = "300", .lock = "claimed"}}},
        true);
    look("achievements-foreign");
    EXPECT_GT(heightOf("Großmeister"), heightOf("Claimed"));
    EXPECT_GT(heightOf("Claimed"), heightOf("Locked"));

    world.tap("Locked");
    world.run(0.3f);
    EXPECT_TRUE(game().panels().isPanelOpen(PanelKind::Achievements));
    // The title counts as outside the list: a touch on it closes the panel, while one on a row
    // does not.
    world.tap("ACHIEVEMENTS");
    world.run(0.3f);
    EXPECT_FALSE(game().panels().isPanelOpen(PanelKind::Achievements));

    // News that achievement "1" has been won makes it claimable, so its row moves from the last
    // place to above the claimed one.
    tell(AchievementsInfoStruct{.id = "1"});
    open();
    EXPECT_GT(heightOf("Locked"), heightOf("Claimed"));
}

// A row that waits for a download must not be kept alive by it after its panel is gone.
TEST_F(AchievementList, ARowThatWaitsForItsPictureIsFreedWithThePanel) {
    const auto picture = art("achievement_regular.png");
    game().achievements().OnGetAchievementListSuccess({{{.title = "One", .url = picture}}}, true);
    Node& panel = game().panels().findPanel(PanelKind::Achievements)->node();
    // The weak pointer does not own the picture, so it becomes null as soon as the last owner lets
    // go.
    const Weak<Node> waiting = findIn<RoundPicture>(panel);
    ASSERT_TRUE(waiting);
    game().panels().removePanel(PanelKind::Achievements);
    EXPECT_TRUE(world.until([&] { return !waiting; }));
}
