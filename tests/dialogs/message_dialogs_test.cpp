/*
 * Checks what closes a dialog, what it lets through to the screen behind it, and how it fits its
 * text. The tests open dialogs through the game's controllers, send touches and back keys, and
 * then look at the open slots, the visible texts and two counters on a screen behind. Plain
 * messages live as long as the notice that the caller holds, whereas the others close by a button,
 * a touch, a key or a timer. Many steps run the world for a while first, because a dialog ignores
 * taps directly after it has opened.
 */
#include "controller/base/current_screen.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "dialogs/dialog_test.h"
#include "widgets/kit.h"

using namespace engine;
using namespace testing;

// A counter that stays at zero proves that the dialogs kept the input to themselves. The test
// framework builds a new fixture for each test, so both counters start at zero.
class Dialogs : public DialogTest {
protected:
    // Adds a screen behind the dialogs, and counts the keys and touches that reach it.
    Dialogs() {
        const auto screen = world.add(create<Layer>());
        addBackKeyListener(*screen, [this] { ++keyCountBehind; });
        swallowTouches(*screen)->ended = [this](Touch&) { ++touchCountBehind; };
    }

    // Needs an open dialog with this background, since the picture that is found is used directly.
    static Size panelSize() { return on_screen::find("popopbg.png")->contentSize(); }

    int keyCountBehind = 0;
    int touchCountBehind = 0;
};

TEST_F(Dialogs, MessageBlocksTouchesButNotTheBackKey) {
    roles::Notice notice = game().dialogs().showMessageDialog(POPUP_TYPE::Message, "Loading");
    waitAndSavePicture("message");
    world.tapAt(kOutside);
    world.tap("Loading");
    world.pressBack();
    EXPECT_TRUE(world.shows("Loading"));
    EXPECT_EQ(touchCountBehind, 0);
    EXPECT_EQ(keyCountBehind, 1);

    // Letting go of the notice closes its message. The world has to process that before a touch
    // can reach the screen behind.
    notice = nullptr;
    world.processUntilIdle();
    world.tapAt(kOutside);
    EXPECT_EQ(touchCountBehind, 1);
}

// The back key neither closes this dialog nor counts as a yes, and it is not passed on. Other
// confirmations do let it through to the screen behind.
TEST_F(Dialogs, BackKeyDoesNotReachTheScreenBehindTheQuitConfirmation) {
    game().dialogs().askToQuit([] { ADD_FAILURE(); });
    world.pressBack();
    EXPECT_TRUE(isOpen(DialogSlot::Quit));
    EXPECT_EQ(keyCountBehind, 0);
}

// Two key presses without a pause must not close two messages. The second message is still there
// after both, and goes with a third press one second later.
TEST_F(Dialogs, PressingBackTwiceQuicklyClosesOnlyOneMessage) {
    game().dialogs().showOkMessage("First");
    game().dialogs().showOkMessage("Second");
    world.run(1);
    for (int presses = 0; presses < 2; ++presses) {
        world.stage().releaseKey(kBackKey);
        world.processUntilIdle();
    }
    EXPECT_TRUE(world.shows("Second"));
    world.run(1);
    world.stage().releaseKey(kBackKey);
    world.processUntilIdle();
    EXPECT_FALSE(world.shows("Second"));
    EXPECT_EQ(keyCountBehind, 0);
}

TEST_F(Dialogs, LongMessageIsShortenedToFitItsPanel) {
    roles::Notice notice = game().dialogs().showMessageDialog(POPUP_TYPE::Message, "Hi");
    EXPECT_NEAR(panelSize().width, 0.47f * visibleSize().width, 1);

    // 150 letters are cut to 98 plus two dots, which makes 100 characters in all.
    notice = game().dialogs().showMessageDialog(POPUP_TYPE::Error, std::string(150, 'W'));
    const Node* label = on_screen::findText(std::string(98, 'W') + "..");
    ASSERT_TRUE(label);
    EXPECT_GT(panelSize().width, label->width());
    EXPECT_GT(panelSize().height, label->height());
    EXPECT_LT(panelSize().width, visibleSize().width);

    // Closes the old message before the next one opens, so that the picture shows a panel made for
    // the new text alone.
    notice = nullptr;
    world.processUntilIdle();
    notice = game().dialogs().showMessageDialog(
        POPUP_TYPE::Error, "सर्वर का रखरखाव चल रहा है। Сервер на обслуживании, зайдите позже. 服务器维护中");
    waitAndSavePicture("message-foreign");
}

// The message holds the word "time" as a place for the countdown: 3725 seconds become "01h 02m
// 05s". The 40 words make 480 characters, far more than an error message may keep, and here none
// may be cut.
TEST_F(Dialogs, NoticeAboutAPendingAccountDeletionShowsItsWholeText) {
    std::string text;
    for (int words = 0; words < 40; ++words) text += "Nutzerkonto ";
    gameServer().push("rbz:iq:accountdeletion", "<message>" + text + "time</message><time>3725</time>" +
                                                    "<button2><buttontext>Later</buttontext></button2>");
    world.processUntilIdle();
    const Node* label = on_screen::findText(text + "01h 02m 05s");
    ASSERT_TRUE(label);
    waitAndSavePicture("deletion-long");
    EXPECT_LT(label->bounds().top(), panelSize().height);
    // The text must end above the upper edge of the button, so that a long notice does not cover
    // it.
    EXPECT_GT(label->bounds().y, on_screen::find("green_btn.png")->parent()->bounds().top());
    EXPECT_LT(panelSize().height, visibleSize().height);
    world.run(0.5f);
    // The countdown goes on in the open dialog, and one second less turns 05 into 04.
    EXPECT_TRUE(world.shows("01h 02m 04s"));
}

// 36 short lines stay far below 100 characters, so here it is the height that has to be limited.
// The tap then proves that the button can still be reached.
TEST_F(Dialogs, ButtonsStayVisibleUnderAMessageOfManyLines) {
    std::string lines = "1";
    for (int line = 2; line <= 36; ++line) lines += "\n" + std::to_string(line);
    int answers = 0;
    game().dialogs().askForConfirmation(POPUP_TYPE::Confirm, lines, "Yes", "No", [&] { ++answers; });
    waitAndSavePicture("question-lines");
    EXPECT_LT(panelSize().height, visibleSize().height);
    world.tap("Yes");
    EXPECT_EQ(answers, 1);
}

TEST_F(Dialogs, OnlyTheConnectingMessageShowsASpinner) {
    roles::Notice notice = game().dialogs().showMessageDialog(POPUP_TYPE::Connecting, "Connecting");
    // The new message is made before the assignment lets go of the old one, so for a moment there
    // are two notices. Still there may be only one spinner.
    notice = game().dialogs().showMessageDialog(POPUP_TYPE::Connecting, "Connecting");
    waitAndSavePicture("connecting");
    EXPECT_THAT(on_screen::findPictures("loadingicon.png"), SizeIs(1));
    notice = game().dialogs().showMessageDialog(POPUP_TYPE::Message, "Joining");
    EXPECT_FALSE(world.shows("loadingicon.png"));
}

// "First" would end at 2 seconds, but "Second" replaces it at 1.5 and lasts until 4.5. At 4.3 it
// must still be there, so the old timer may not close it. At 4.7 it is gone, and the plain
// message, whose notice is still held, shows again.
TEST_F(Dialogs, TimedMessageCoversAPlainMessageUntilItsTimeIsUp) {
    const auto notice = game().dialogs().showMessageDialog(POPUP_TYPE::Message, "Plain");
    game().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Error, "First", 2);
    world.run(1.5f);
    game().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Error, "Second", 3);
    world.run(2.8f);
    EXPECT_THAT(world.texts(), ElementsAre("Second"));
    world.run(0.4f);
    EXPECT_THAT(world.texts(), ElementsAre("Plain"));
}

// Both rounds touch outside and press back before they tap a button. The key reaches the screen
// behind, once in each round, but gives no answer.
TEST_F(Dialogs, OnlyTheButtonsCloseAConfirmationDialog) {
    const on_screen::ObjectCounts before = world.countObjects();
    std::vector<bool> answers;
    for (const char* button : {"Leave", "Stay"}) {
        game().dialogs().askForConfirmation(POPUP_TYPE::Confirm, "Do you really want to leave the table?", "Leave",
                                            "Stay", [&](bool yes) { answers.push_back(yes); });
        waitAndSavePicture("question");
        world.tapAt(kOutside);
        world.pressBack();
        world.tap(button);
    }
    EXPECT_THAT(answers, ElementsAre(true, false));
    EXPECT_EQ(keyCountBehind, 2);
    // The counts must match those from before the first dialog, so a closed dialog may leave no
    // object behind.
    EXPECT_EQ(world.countObjects(), before);
}

// A player may still be tapping when the question appears, so early taps must neither answer it
// nor fall through to the screen behind. The sum of both counters is zero only if neither
// happened.
TEST_F(Dialogs, ConfirmationDialogIgnoresTapsDirectlyAfterOpening) {
    int answers = 0;
    game().dialogs().askForConfirmation(POPUP_TYPE::Confirm, "Leave?", "Yes", "No", [&] { ++answers; });
    world.step();
    for (const Vec2 point : {TestStage::centerOf(*on_screen::find("Yes")), kOutside}) world.stage().tap(point);
    world.processUntilIdle();
    EXPECT_EQ(answers + touchCountBehind, 0);
    world.tap("Yes");
    EXPECT_EQ(answers, 1);
}

// The answer runs while the first dialog is being closed, and closing it must not take the new one
// along.
TEST_F(Dialogs, AnsweringAConfirmationCanOpenAnotherConfirmation) {
    game().dialogs().askForConfirmation(POPUP_TYPE::BuyCoins, "First?", "Yes", "No", [this] {
        game().dialogs().askForConfirmation(POPUP_TYPE::LateJoin, "Second?", "Fine", "");
    });
    world.tap("Yes");
    waitAndSavePicture("question-one-answer");
    EXPECT_THAT(world.texts(), UnorderedElementsAre("Second?", "Fine"));
    EXPECT_FALSE(world.shows("red_btn.png"));
    const Node& button = *on_screen::find("green_btn.png");
    // Turns the button's lower edge into the panel's coordinates. If less than one button height
    // is left below it, the panel has kept no room for a second one.
    const float below = on_screen::find("popopbg.png")->toNode(button.toWorld({})).y;
    EXPECT_LT(below, button.height()) << "no space for a second button";
}

// Unlike other questions, this one can be left with the back key. That must not count as a yes,
// and the key stops here.
TEST_F(Dialogs, BackKeyClosesTheDialogThatAsksForARating) {
    game().dialogs().askForConfirmation(POPUP_TYPE::RateUs, "Like it?", "Yes", "No", [] { ADD_FAILURE(); });
    world.tapAt(kOutside);
    EXPECT_TRUE(isOpen(DialogSlot::Input));
    world.pressBack();
    EXPECT_FALSE(isOpen(DialogSlot::Input));
    EXPECT_EQ(keyCountBehind, 0);
}

TEST_F(Dialogs, NoticeRunsItsActionOnlyWhenItsButtonIsTapped) {
    int pressed = 0;
    const std::function<void()> actions[] = {[&] { world.tapAt(kOutside); }, [&] { world.pressBack(); },
                                             [&] { world.tap("OK"); }};
    for (const auto& close : actions) {
        // Holds at the start of each round, so neither the touch outside nor the back key has run
        // the action. The tap on "OK" comes last and makes it 1.
        EXPECT_EQ(pressed, 0);
        game().dialogs().showOkMessage("Your account stays. Welcome back!", [&] { ++pressed; });
        waitAndSavePicture("notice");
        close();
        EXPECT_FALSE(isOpen(DialogSlot::OneButton));
    }
    EXPECT_EQ(pressed, 1);
    EXPECT_EQ(keyCountBehind + touchCountBehind, 0);

    world.run(0.5f);
    // The picture's name replaces the button that says "OK", and a tap on the picture runs the
    // action in the same way.
    game().dialogs().showOkMessage(
        "Take it", [&] { ++pressed; }, "claimbtn.png");
    EXPECT_FALSE(world.shows("OK"));
    world.tap("claimbtn.png");
    EXPECT_EQ(pressed, 2);
}

TEST_F(Dialogs, ConnectionDialogHasNoRetryButtonWhenOffline) {
    goOffline();
    game().navigation().showNetworkRetryDialog();
    waitAndSavePicture("retrying");
    // Contains() compares whole texts, so "Retrying To Connect" does not count as a "Retry"
    // button.
    EXPECT_THAT(world.texts(), AllOf(Contains("Retrying To Connect"), Not(Contains("Retry"))));
    world.tap("Cancel");
    EXPECT_FALSE(isOpen(DialogSlot::Input));
}

// Opens each dialog anew for each of the three events and collects the names of those that closed
// it. A dialog that closes too easily or not easily enough gives a different string from the one
// in its row.
TEST_F(Dialogs, OutsideTouchAndBackKeyCloseOnlyDismissibleDialogs) {
    auto& dialogs = game().dialogs();
    struct Event {
        const char* name;
        std::function<void()> trigger;
    };
    const Event touch{"a touch outside", [this] { world.tapAt(kOutside); }};
    const Event backKey{"the back key", [this] { world.pressBack(); }};
    // Stands for a panel that opens and goes away again, after which some dialogs are closed and
    // others are not.
    const Event panel{"a panel", [this] {
                          game().panels().showSettingsLayer();
                          game().panels().removePanel(PanelKind::Settings);
                      }};
    // Lives outside the cases, because a message would close at once if its notice ended with the
    // function that opened it.
    roles::Notice notice;
    struct Case {
        DialogSlot slot;
        std::function<void()> open;
        std::string closedBy;
    };
    // Names are in the order in which the events are tried, and each ends with a comma and a
    // space, just as the loop puts them together.
    const std::string all = "a touch outside, the back key, a panel, ";
    const std::string player = "a touch outside, the back key, ";
    const Case cases[] = {
        {DialogSlot::Message, [&] { notice = dialogs.showMessageDialog(POPUP_TYPE::Message, "Loading"); }, ""},
        {DialogSlot::TimedMessage, [&] { dialogs.showError("Wrong", 100); }, ""},
        {DialogSlot::Input, [&] { dialogs.askForConfirmation(POPUP_TYPE::Confirm, "Leave?", "Yes", "No"); }, ""},
        {DialogSlot::Input, [&] { dialogs.askForConfirmation(POPUP_TYPE::RateUs, "Like it?", "Yes", "No"); },
         "the back key, "},
        {DialogSlot::OneButton, [&] { dialogs.showOkMessage("Hello"); }, all},
        {DialogSlot::Info, [this] { game().profiles().showInfoDialog(); }, all},
        {DialogSlot::Login, [&] { dialogs.showloginDialog(false, ""); }, all},
        {DialogSlot::Party, [this] { game().party().joinPartyDialog(); }, all},
        {DialogSlot::PartyInfo, [this] { game().party().partyInfoDialog(); }, player},
        {DialogSlot::EnergyByInvite, [&] { dialogs.showGetEnergyByInviteLayer(); }, all},
        {DialogSlot::EditGuestName, [&] { dialogs.showEditGuestNameDialog(); }, player},
        {DialogSlot::Promotions, [&] { dialogs.showPromotionDialog(artUrl("promotion.png"), ""); }, player},
    };
    for (const Case& expected : cases) {
        std::string closedBy;
        for (const Event& event : {touch, backKey, panel}) {
            expected.open();
            // A dialog ignores taps directly after opening, so without this pause an outside touch
            // would seem to close nothing.
            world.run(0.4f);
            ASSERT_TRUE(isOpen(expected.slot)) << static_cast<int>(expected.slot);
            event.trigger();
            if (!isOpen(expected.slot)) closedBy += event.name + std::string(", ");
            // An event may have left the dialog open, and the next one has to start with a fresh
            // one.
            dialogs.removePopupDialogsIfAny();
        }
        EXPECT_EQ(closedBy, expected.closedBy) << "DialogSlot " << static_cast<int>(expected.slot);
    }
}

// One touch or key may close the upper dialog only. The pause before the second one lets the
// dialog behind it take input again.
TEST_F(Dialogs, ClosingADialogKeepsTheDialogBehindItOpen) {
    const std::function<void()> actions[] = {[this] { world.tapAt(kOutside); }, [this] { world.pressBack(); }};
    for (const auto& close : actions) {
        game().dialogs().showloginDialog(false, "");
        game().dialogs().showOkMessage("Hello");
        world.run(0.5f);
        close();
        EXPECT_FALSE(isOpen(DialogSlot::OneButton));
        EXPECT_TRUE(isOpen(DialogSlot::Login));
        world.run(0.5f);
        close();
        EXPECT_FALSE(isOpen(DialogSlot::Login));
    }
    EXPECT_EQ(keyCountBehind + touchCountBehind, 0);
    // With no dialog left the key does arrive, so the zeros above were not due to a screen that
    // hears nothing.
    world.pressBack();
    EXPECT_EQ(keyCountBehind, 1);
}

TEST_F(Dialogs, SceneChangeClosesAllDialogs) {
    game().profiles().showInfoDialog();
    game().party().joinPartyDialog();
    game().dialogs().showloginDialog(false, "");
    game().dialogs().showGetEnergyByInviteLayer();
    game().dialogs().showPromotionDialog(artUrl("promotion.png"), "");
    game().dialogs().showEditGuestNameDialog();
    world.tap("ENTER NEW NAME");
    game().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Message, "Soon", 1);

    game().navigation().showGamePlayScene();
    // Two seconds outlast the timed message, so its timer also runs out after the scene has
    // changed.
    world.run(2);
    // Goes through all slots, so it also finds a dialog that the change of scene itself might
    // open.
    for (int slot = 0; slot < kDialogSlotCount; ++slot) EXPECT_FALSE(isOpen(static_cast<DialogSlot>(slot))) << slot;
    EXPECT_EQ(game().screen().getCurrentRunningScene(), RunningScene::Play);
}
