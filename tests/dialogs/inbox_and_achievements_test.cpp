/*
 * Tests two panels above the lobby: the inbox of alerts and the list of achievements. Alerts
 * arrive as a simulated push or through an event of the practice server, and they are kept in
 * adminMessages() whether the inbox is open or not. The tests then tap in the list and compare the
 * screen with alertList() and with the requests that the server has received. Achievements come
 * from the server or are handed directly to OnGetAchievementListSuccess(), and the claims are
 * followed through the wallet. Time matters in many tests, because rows move, countdowns run and
 * taps are briefly ignored after a row has gone.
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
#include "world/simulate_push.h"

using namespace engine;
using namespace testing;

class Inbox : public DialogTest {
protected:
    void receiveAlerts(const std::vector<AlertStruct>& alerts) {
        simulatePush(YarvelAdminMessageInfo{.type = "alert", .alerts = alerts});
    }
    // The alerts are delivered before the inbox opens. An empty list adds nothing, so
    // openWithAlerts({}) shows whatever has been received earlier.
    void openWithAlerts(const std::vector<AlertStruct>& alerts) {
        receiveAlerts(alerts);
        game().adminMessages().showAlertLayer();
        world.run(0.5f);
    }
    void openWithOneOfEachKind() {
        // The server sends these alerts over the connection, so the traffic has to end before the
        // inbox is opened.
        gameServer().triggerEvent(practice::ServerEvent::Alerts);
        world.processUntilIdle();
        openWithAlerts({});
    }
    bool isInboxOpen() { return game().panels().isPanelOpen(PanelKind::Alerts); }
    // Needs an open inbox, because the result of the search is dereferenced without a check.
    static ListView& list() { return *on_screen::findNode<ListView>(); }

    // The id is the category followed by the button text, for example "CONSUMABLEGot it". A test
    // that repeats an alert with another button text must change the field after this call, since
    // a second call would create a different id.
    static AlertStruct makeAlert(const std::string& category, const std::string& button,
                                 const std::string& action = "") {
        return {.head = "Head",
                .message = "Message",
                .category = category,
                .buttontext = button,
                .callto = action,
                .alertid = category + button};
    }
};

TEST_F(Inbox, ShowsAMessageWhenThereAreNoAlerts) {
    openWithAlerts({});
    waitAndSavePicture("inbox-empty");
    EXPECT_THAT(world.texts(), UnorderedElementsAre("ALERTS", "SORRY!", "Sorry no alerts!"));
    // An alert that arrives while the inbox is open takes the place of the empty message, and
    // closing this only alert brings the message back.
    receiveAlerts({makeAlert("INTERNAL_REF", "Go")});
    EXPECT_FALSE(world.shows("SORRY!"));
    world.tap("yq_alert_close.png");
    EXPECT_TRUE(world.shows("SORRY!"));
    EXPECT_THAT(game().adminMessages().alertList(), IsEmpty());
}

TEST_F(Inbox, ClosesOnlyOnATouchOutsideOrTheBackKey) {
    openWithAlerts({makeAlert("TEXT_ALERT", "")});
    EXPECT_FALSE(world.shows("yq_alert_close.png"));
    // Neither a tap on the alert nor one elsewhere inside the panel may close the inbox.
    world.tap("Message");
    world.tapAt({320, 200});
    world.run(0.3f);
    EXPECT_TRUE(isInboxOpen());
    world.tapAt(kOutside);
    world.run(0.3f);
    EXPECT_FALSE(isInboxOpen());
    // Nothing new is sent here. The old message is shown because closing the inbox does not remove
    // its alerts.
    openWithAlerts({});
    EXPECT_TRUE(world.shows("Message"));
    world.pressBack();
    world.run(0.3f);
    EXPECT_FALSE(isInboxOpen());
}

TEST_F(Inbox, ListsAllAlertsWithTheirWholeTextInTheOrderOfTheServer) {
    std::vector<AlertStruct> alerts;
    for (int number = 1; number <= 60; ++number) {
        // The number is used as the button text, which gives each of the 60 alerts an id of its
        // own.
        alerts.push_back(makeAlert(number % 2 == 1 ? "TEXT_ALERT" : "CONSUMABLE", std::to_string(number)));
        alerts.back().head = "Alert " + std::to_string(number);
    }
    // Makes the last row much higher than the others. The end of the list can show the whole text
    // only if the scroll range includes this extra height.
    alerts.back().message = std::string(400, 'i');
    openWithAlerts(alerts);
    EXPECT_THAT(world.texts(), IsSupersetOf({"Alert 1", "Alert 2"}));
    list().setOffset(list().maxOffset());
    EXPECT_THAT(world.texts(), IsSupersetOf({"Alert 59", "Alert 60", alerts.back().message.c_str()}));
    EXPECT_TRUE(settings().getBool(alerts.back().alertid));
}

TEST_F(Inbox, AlertIdCannotOverwriteASetting) {
    settings().setBool(keys::kEffect, false);
    // Shown alerts leave a flag in the settings under their id. The second id equals the key of a
    // real setting, which must keep its value, and the empty id must not be stored at all.
    openWithAlerts({{.alertid = "news-1"}, {.alertid = keys::kEffect}, {.alertid = ""}});
    EXPECT_TRUE(settings().getBool("news-1"));
    // The default passed here is true, so a result of false proves that the entry still exists and
    // has not been changed.
    EXPECT_FALSE(settings().getBool(keys::kEffect, true));
    EXPECT_FALSE(settings().getBool(""));
}

TEST_F(Inbox, GiftIsAcceptedByItsButtonAndDeclinedByItsCross) {
    openWithOneOfEachKind();
    waitAndSavePicture("inbox");
    world.tap("Accept");
    EXPECT_GT(gameServer().playerInfo().energy, 10);
    EXPECT_FALSE(world.shows("A gift!"));

    game().dialogs().removePopupDialogsIfAny();
    // Runs over a copy, because each removal changes the list itself. The list is emptied so that
    // the second event starts from the same state as the first.
    for (const AlertStruct& old : std::vector(game().adminMessages().alertList()))
        game().adminMessages().removeAlertFromList(old.alertid);
    gameServer().triggerEvent(practice::ServerEvent::Alerts);
    world.run(0.4f);
    // The last cross found belongs to the gift, as the Decline request below confirms. That
    // request is at index 1, after the one for the accepted gift.
    world.tap(*on_screen::findPictures("yq_alert_close.png").back());
    ASSERT_THAT(gameServer().receivedStanzas("acceptsendenergy"), SizeIs(2));
    EXPECT_EQ(gameServer().receivedStanzas("acceptsendenergy")[1]["query"]["action"].text, "Decline");
    EXPECT_FALSE(world.shows("A gift!"));
}

TEST_F(Inbox, DoubleTapAcceptsOnlyOneGift) {
    openWithAlerts(
        {makeAlert("ACCEPT_DECLINE", "Accept", "consumable"), makeAlert("ACCEPT_DECLINE", "Another", "consumable")});
    // The position is stored once, because after the first tap the second gift moves to the place
    // of the first. The second tap hits the same point and must be ignored.
    const Vec2 accept = TestStage::centerOf(*on_screen::find("Accept"));
    world.tapAt(accept);
    world.tapAt(accept);
    EXPECT_THAT(game().adminMessages().alertList(), SizeIs(1));
    // The protection is short: after 0.4 seconds a tap on the same point accepts the remaining
    // gift.
    world.run(0.4f);
    world.tapAt(accept);
    EXPECT_THAT(game().adminMessages().alertList(), IsEmpty());
}

TEST_F(Inbox, TapThatClosesAnAlertDoesNotReachTheNextAlert) {
    // When the first alert goes, the promotion moves up towards the point of the tap. An opened
    // link would show that the same tap had reached it too.
    openWithAlerts({makeAlert("CONSUMABLE", "Got it"), makeAlert("PROMOTION_IMAGE", "", gameServer().url("/help"))});
    world.tap("Got it");
    EXPECT_FALSE(world.shows("Got it"));
    EXPECT_THAT(world.links.openedLinks(), IsEmpty());
}

TEST_F(Inbox, GiftStaysInTheListWhenAcceptedOffline) {
    goOffline();
    openWithAlerts({makeAlert("ACCEPT_DECLINE", "Accept", "consumable")});
    world.tap("Accept");
    EXPECT_TRUE(world.shows(kOffline));
    // The gift was not accepted on the server, so it has to stay available for another attempt.
    EXPECT_THAT(game().adminMessages().alertList(), SizeIs(1));
}

TEST_F(Inbox, AlertStaysInTheListAfterItsLinkWasOpened) {
    openWithOneOfEachKind();
    world.tap("OWL-42");
    waitAndSavePicture("inbox-middle");
    list().setOffset(list().maxOffset());
    ASSERT_TRUE(world.waitUntil([] { return downloadedPictures().size() == 1; }));
    waitAndSavePicture("inbox-end");
    world.tap(*downloadedPictures().front());
    // One link was opened by the tap on OWL-42 and the other by the tap on the picture. The count
    // of ten alerts below shows that neither tap removed its alert.
    EXPECT_THAT(world.links.openedLinks(), AllOf(SizeIs(2), Each(gameServer().url("/help"))));
    EXPECT_THAT(game().adminMessages().alertList(), SizeIs(10));
}

TEST_F(Inbox, AddingOrRemovingAnAlertDoesNotScrollTheList) {
    openWithOneOfEachKind();
    list().setOffset(list().minOffset() + Vec2{0, 200});
    // The height of one visible row serves as the fixed point. Neither the added nor the removed
    // alert may move it by more than 0.1 units, although both change the length of the list.
    const float before = TestStage::centerOf(*on_screen::find("New here?")).y;
    receiveAlerts({makeAlert("TEXT_ALERT", "")});
    EXPECT_NEAR(TestStage::centerOf(*on_screen::find("New here?")).y, before, 0.1f);
    world.tap("Got it");
    EXPECT_FALSE(world.shows("A tip"));
    EXPECT_NEAR(TestStage::centerOf(*on_screen::find("New here?")).y, before, 0.1f);
}

TEST_F(Inbox, AlertButtonsOpenTheirScreens) {
    const std::pair<std::string, std::string> cases[] = {
        {"playparty", "JOIN PARTY"},   {"leaderboard", "Login to get LeaderBoard"},
        {"achievements", "Hat Trick"}, {"energybyinvite", "GET MORE ENERGY"},
        {"profileinfo", "YOUR SCORE"}, {"playparty.com.quobi.coins", "Processing Your Request"},
    };
    for (const auto& [action, shown] : cases) {
        // The brackets keep similar labels apart: "playparty" is contained in
        // "playparty.com.quobi.coins", but "<playparty>" is not contained in
        // "<playparty.com.quobi.coins>".
        openWithAlerts({makeAlert("INTERNAL_REF", "<" + action + ">", action)});
        world.tap("<" + action + ">");
        EXPECT_TRUE(world.waitFor(shown, 1)) << action;
        // Closes the opened screen and the panels, so that the text expected in the next round
        // cannot come from this one.
        game().dialogs().removePopupDialogsIfAny();
        game().panels().removeAllLayerPtrs();
    }
}

TEST_F(Inbox, TapOnTheCountdownBuysTheTimedOffer) {
    // For this category the button text is the time in seconds and the action names the offer. The
    // row shows a countdown, and its text begins with the words that are tapped below.
    openWithAlerts({makeAlert("TIMER_CALLBACK", "60", "com.quobi.chips.500")});
    world.tap("0 days 0 hours");
    EXPECT_TRUE(world.shows("Processing Your Request"));
}

TEST_F(Inbox, DraggingAButtonScrollsTheList) {
    openWithAlerts(std::vector(9, makeAlert("TIMER_CALLBACK", "60", "com.quobi.chips.500")));
    const Vec2 start = list().offset();
    const Vec2 button = TestStage::centerOf(*on_screen::find("0 days 0 hours"));
    // The drag starts on a button. It must move the list by exactly the dragged 200 units and must
    // not count as a tap, which would start a purchase.
    world.stage().drag(button, button + Vec2{0, 200});
    EXPECT_EQ(list().offset(), start + Vec2(0, 200));
    world.processUntilIdle();
    EXPECT_FALSE(world.shows("Processing Your Request"));
}

TEST_F(Inbox, CountdownOfAnAlertContinuesWhenOtherAlertsAreAddedOrRemoved) {
    AlertStruct happyHour = makeAlert("TIME_BASED", "");
    // This category takes its time from remainingSeconds, not from the button text. 3725 seconds
    // are 1 hour, 2 minutes and 5 seconds.
    happyHour.remainingSeconds = "3725";
    openWithAlerts({makeAlert("CONSUMABLE", "Got it"), makeAlert("TIMER_CALLBACK", "6"), happyHour});
    EXPECT_TRUE(world.shows("0 days 1 hours  2 minutes 5 seconds"));
    world.run(2);
    world.tap("Got it");
    receiveAlerts({makeAlert("TEXT_ALERT", "")});
    world.run(3.6f);
    // The offer of 6 seconds has ended although one alert was removed and another added meanwhile.
    // If either had restarted its countdown, the offer would still be in the list.
    EXPECT_THAT(game().adminMessages().alertList(),
                ElementsAre(Field(&AlertStruct::category, "TIME_BASED"), Field(&AlertStruct::category, "TEXT_ALERT")));
    // About 6 seconds have passed, so 3725 has become about 3719, which is 1 hour, 1 minute and 59
    // seconds. The text stops after the digit 5 and so accepts 50 to 59 seconds.
    EXPECT_TRUE(world.shows("1 hours  1 minutes 5"));
}

TEST_F(Inbox, RemovesAnOfferThatEndedWhileTheInboxWasClosed) {
    receiveAlerts({makeAlert("TIMER_CALLBACK", "10", "com.quobi.chips.500")});
    // The countdown runs from the arrival of the offer and not from the opening of the inbox, so
    // the 10 seconds are over before anything is shown.
    world.run(10);
    openWithAlerts({});
    EXPECT_THAT(game().adminMessages().alertList(), IsEmpty());
    EXPECT_TRUE(world.shows("Sorry no alerts!"));
}

TEST_F(Inbox, RepeatedOfferRestartsARunningCountdownOnlyWithANewTime) {
    AlertStruct offer = makeAlert("TIMER_CALLBACK", "3600");
    openWithAlerts({offer});
    // The id still contains 3600, so the next push counts as a repetition with a new time. It
    // restarts the countdown at 100 seconds, shown as 1 minute 40. The second round sends 100
    // again, and the countdown goes on at 1 minute 30.
    offer.buttontext = "100";
    for (const char* shown : {"1 minutes 40 seconds", "1 minutes 30 seconds"}) {
        receiveAlerts({offer});
        EXPECT_TRUE(world.shows(shown));
        world.run(10);
    }
}

TEST_F(Inbox, ShowsAnOfferThatIsSentAgainAfterItsEnd) {
    receiveAlerts({makeAlert("TIMER_CALLBACK", "10")});
    world.run(11);
    // The id is the same as before, but the first countdown has ended. The offer therefore counts
    // as new and starts with its full 10 seconds, unlike a repetition during a running countdown.
    openWithAlerts({makeAlert("TIMER_CALLBACK", "10")});
    EXPECT_TRUE(world.shows("0 minutes 10 seconds"));
}

TEST_F(Inbox, RepeatedAlertKeepsTheButtonTextThatBelongsToItsAction) {
    AlertStruct alert = makeAlert("INTERNAL_REF", "Coins", "coinstore");
    openWithAlerts({alert});
    // The repetition keeps its id but brings another label and another action. The row must go on
    // showing the label that belongs to the action it already has.
    alert.buttontext = "Energy";
    alert.callto = "energystore";
    receiveAlerts({alert});
    EXPECT_TRUE(world.shows("Coins"));
}

TEST_F(Inbox, InvalidCountdownOfAnAlertStaysAtZero) {
    // One alert has no time at all and the other a negative one. Both must show zero after 3
    // seconds, neither counting below it nor disappearing like an offer that has ended.
    openWithAlerts({makeAlert("TIME_BASED", ""), makeAlert("TIMER_CALLBACK", "-5")});
    world.run(3);
    EXPECT_THAT(world.texts(), Contains("0 days 0 hours  0 minutes 0 seconds").Times(2));
}

TEST_F(Inbox, SenderPictureAppearsWhenItsUrlIsReceived) {
    AlertStruct news = makeAlert("TEXT_ALERT", "");
    news.senderID = "ada";
    openWithAlerts({news, makeAlert("INTERNAL_REF", "Go")});
    // This URL comes without a sender. It must not be assigned to the second alert, which has no
    // sender either.
    game().panels().findPanel<AlertsPanel>(PanelKind::Alerts)->updatePicURL(artUrl("promotion.png"), "");
    game().panels().findPanel<AlertsPanel>(PanelKind::Alerts)->updatePicURL(artUrl("achievement_regular.png"), "ada");
    // One placeholder remains, that of the alert without a sender, once the picture of ada has
    // replaced the other.
    EXPECT_TRUE(world.waitUntil([&] { return on_screen::findPictures("yq_alert_invite.png").size() == 1; }));
    EXPECT_EQ(game().adminMessages().alertList()[0].imageurl, artUrl("achievement_regular.png"));
    EXPECT_EQ(game().adminMessages().alertList()[1].imageurl, "") << "an alert without a sender has no picture";
}

TEST_F(Inbox, GiftShowsTheSendersPictureFromTheVcard) {
    AlertStruct gift = makeAlert("ACCEPT_DECLINE", "Accept");
    gift.senderID = "dynamo@bot.quiz.example";
    openWithAlerts({gift});
    // No picture URL is handed over here. The client has to request the sender's vcard itself, and
    // the default icon disappears when the picture has been set.
    EXPECT_TRUE(world.waitUntil([] { return on_screen::findPictures("defaultplayericon.png").empty(); }));
    EXPECT_THAT(gameServer().receivedStanzas("vcards"), Not(IsEmpty()));
}

TEST_F(Inbox, LongTextsFitIntoTheirRowsWithoutCoveringTheButton) {
    AlertStruct longAlert = makeAlert("INTERNAL_REF", "Jetzt kostenlos abholen");
    longAlert.head = "Wochenendsonderangebot für alle";
    longAlert.message = "इस सप्ताहांत दोगुने सिक्के जीतें। Только в эти выходные: двойные монеты! 周末双倍金币";
    longAlert.buttoncolor = {"0", "128", "255"};
    // The second alert has a category that the inbox does not know, so its button must not be
    // shown.
    openWithAlerts({longAlert, makeAlert("SOMETHING_NEW", "Never")});
    waitAndSavePicture("inbox-foreign");

    const Node& message = *on_screen::find(longAlert.message);
    const Node& button = *on_screen::find("al_whitebtn.png");
    EXPECT_EQ(button.color(), (Color{0, 128, 255}));
    // Heights are measured upwards from the bottom of the row. The message must end above 0 and
    // the headline below the height of the row, while the right edge of the message must lie to
    // the left of the button.
    EXPECT_GT(message.bounds().y, 0);
    EXPECT_LT(on_screen::find(longAlert.head)->bounds().top(), message.parent()->height());
    EXPECT_LT(message.toWorld(message.at(1, 0)).x, button.toWorld({}).x);
    EXPECT_FALSE(world.shows("Never"));
}

class AchievementList : public DialogTest {
protected:
    void openPanel() {
        // Opening the panel depends on a reply from the server, so the traffic has to end before
        // the time for the animation is added.
        game().achievements().getAllAchievements(true);
        world.processUntilIdle();
        world.run(0.5f);
    }
    void unlockAchievement() {
        gameServer().triggerEvent(practice::ServerEvent::Achievement);
        world.processUntilIdle();
    }
    // Returns the first node of this type, even if it is not visible.
    template <typename T>
    static T* findIn(Node& node) {
        // Checks the node itself and then its children, depth first. Once something is found, the
        // remaining children are passed over, so the first match is returned, or null if there is
        // none.
        T* found = as<T>(&node);
        for (const auto& child : node.directChildren()) found = found ? found : findIn<T>(*child);
        return found;
    }
    // A greater value means a higher place on the screen. The text has to be visible, because the
    // result of the search is dereferenced.
    static float heightOf(const char* text) { return TestStage::centerOf(*on_screen::find(text)).y; }
};

TEST_F(AchievementList, ClaimingPaysTheRewardBeforeTheServerReplies) {
    unlockAchievement();
    openPanel();
    ASSERT_TRUE(world.waitUntil([] { return downloadedPictures().size() == 4; }));
    waitAndSavePicture("achievements");
    // The claim is swallowed and never answered, so the changes checked below are made by the
    // client alone. The reward of 500 raises the coins from 5000 to 5500 at once.
    gameServer().interceptOnce("claimachievement", [](auto&, const auto&) {});
    world.tap("CLAIM");
    EXPECT_EQ(game().wallet().getMoneyInInt(), 5500);
    ASSERT_THAT(gameServer().receivedStanzas("claimachievement"), SizeIs(1));
    EXPECT_EQ(gameServer().receivedStanzas("claimachievement")[0]["query"]["achievementid"].text, "first_win");
    EXPECT_FALSE(world.shows("CLAIM"));
    EXPECT_TRUE(world.shows("check.png"));
    EXPECT_THAT(world.texts(), Not(Contains("500")));
    EXPECT_TRUE(game().panels().isPanelOpen(PanelKind::Achievements));
}

TEST_F(AchievementList, AchievementUnlockedWhileTheListIsOpenCanBeClaimed) {
    openPanel();
    ASSERT_FALSE(world.shows("CLAIM"));
    // Nothing opens the panel again here. The open list itself has to turn the row into one with a
    // CLAIM button.
    unlockAchievement();
    world.tap("CLAIM");
    EXPECT_EQ(game().wallet().getMoneyInInt(), 5500);
}

TEST_F(AchievementList, RewardIsDeductedAgainWhenTheServerRejectsTheClaim) {
    unlockAchievement();
    openPanel();
    gameServer().refuseOnce("claimachievement", "Not now");
    world.tap("CLAIM");
    world.processUntilIdle();
    // The reward was added when the button was tapped and is taken back after the refusal, which
    // leads from 5000 to 5500 and back. The button returns so that the player can try again.
    EXPECT_EQ(game().wallet().getMoneyInInt(), 5000);
    EXPECT_TRUE(world.shows("CLAIM"));
    EXPECT_TRUE(world.shows("Not now"));
}

TEST_F(AchievementList, RewardCannotBeClaimedOffline) {
    goOffline();
    // The list is handed over directly, because no server can deliver it now.
    game().achievements().OnGetAchievementListSuccess({{{.money = "500", .lock = "unlocked", .id = "first_win"}}},
                                                      true);
    world.run(0.5f);
    const auto coins = game().wallet().getMoneyInInt();
    world.tap("CLAIM");
    EXPECT_TRUE(world.shows(kOffline));
    EXPECT_TRUE(world.shows("CLAIM"));
    EXPECT_EQ(game().wallet().getMoneyInInt(), coins);
}

TEST_F(AchievementList, ClaimableAchievementsComeFirstAndLockedAchievementsLast) {
    // The entries come in the order locked, claimable, claimed, while the panel has to show
    // claimable, claimed, locked. The first entry has no lock value and counts as locked.
    game().achievements().OnGetAchievementListSuccess(
        {{{.name = "Play a game", .title = "Locked", .money = "100", .id = "1"},
          {.name = "Gewinne dreißig Spiele hintereinander, ohne einen einzigen Joker zu benutzen",
           .title = "Unbesiegbarer Großmeister",
           .money = "2500000",
           .lock = "unlocked"},
          {.name = "दस खेल जीतें", .title = "Claimed", .money = "300", .lock = "claimed"}}},
        true);
    waitAndSavePicture("achievements-foreign");
    EXPECT_GT(heightOf("Großmeister"), heightOf("Claimed"));
    EXPECT_GT(heightOf("Claimed"), heightOf("Locked"));

    // A tap on a row leaves the panel open, whereas a tap on its title closes it.
    world.tap("Locked");
    world.run(0.3f);
    EXPECT_TRUE(game().panels().isPanelOpen(PanelKind::Achievements));
    world.tap("ACHIEVEMENTS");
    world.run(0.3f);
    EXPECT_FALSE(game().panels().isPanelOpen(PanelKind::Achievements));

    // The push unlocks the achievement with id 1. Its title is still "Locked", but as a claimable
    // achievement it must now stand above the claimed one.
    simulatePush(AchievementsInfoStruct{.id = "1"});
    openPanel();
    EXPECT_GT(heightOf("Locked"), heightOf("Claimed"));
}

TEST_F(AchievementList, AchievementsKeepTheirPlacesWhenThePanelIsOpenedAgain) {
    AchievementsStruct list;
    for (const char* title : {"One", "Two", "Three", "Four"})
        list.achievements.push_back({.title = title, .lock = "unlocked", .id = title});
    game().achievements().OnGetAchievementListSuccess(list, true);
    world.run(0.5f);
    // All four entries start out equal, and the claim makes one of them different. The heights are
    // recorded after it, so opening the panel again must not sort the claimed row to another
    // place.
    world.tap("CLAIM");
    const auto heights = [] {
        return std::vector{heightOf("One"), heightOf("Two"), heightOf("Three"), heightOf("Four")};
    };
    const std::vector<float> before = heights();
    world.pressBack();
    world.run(0.5f);
    openPanel();
    EXPECT_EQ(heights(), before);
}

TEST_F(AchievementList, ClosingThePanelFreesARowWhosePictureIsStillLoading) {
    const auto picture = artUrl("achievement_regular.png");
    game().achievements().OnGetAchievementListSuccess({{{.title = "One", .url = picture}}}, true);
    Node& panel = game().panels().findPanel(PanelKind::Achievements)->node();
    // The weak reference does not keep the picture alive and becomes empty when the picture is
    // freed. findIn() is used because it also finds nodes that are not visible.
    const Weak<Node> waiting = findIn<RoundPicture>(panel);
    ASSERT_TRUE(waiting);
    // Removes the panel while the download is still running. If the pending download kept the row
    // alive for good, the reference would never become empty and the wait below would fail.
    game().panels().removePanel(PanelKind::Achievements);
    EXPECT_TRUE(world.waitUntil([&] { return !waiting; }));
}
