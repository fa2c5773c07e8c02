/*
 * Checks the dialogs, notices, panels and banners that lie over the game's scenes, and with them
 * guest names, saved downloads, reserved settings keys and analytics labels. The fixture starts a
 * simulated world; a test then calls the game's controllers directly and reads the outcome from
 * the recording screens, the settings or the practice server. Many effects appear only after the
 * stage steps or simulated time passes, so a test advances the world between an action and its
 * check. The last two tests need no world and call plain functions.
 */
#include <thread>

#include "controller/base/analytics.h"
#include "controller/base/current_screen.h"
#include "controller/base/downloads.h"
#include "controller/base/own_player.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/banners.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panel_sounds.h"
#include "controller/overlays/panels.h"
#include "controller/play/profiles.h"
#include "controller/social/chat.h"
#include "controller/spare/reports.h"
#include "controller_test.h"
#include "engine/device/files.h"
#include "engine/sound/audio.h"
#include "session/main_app.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

namespace {

// The aliases below share this one class and its SetUp, but give the tests separate suite names in
// the report.
class OverlaysTest : public ControllerTest {
protected:
    void SetUp() override {
        world.start();
        // Whatever start-up recorded has to go, because the banner test reads the very first
        // recorded call and expects an exact number of banners.
        screens().clearRecords();
        screens().banners.clear();
    }
};

using Dialogs = OverlaysTest;
using LoadingNotice = OverlaysTest;
using GuestName = OverlaysTest;
using Panels = OverlaysTest;
using SceneChange = OverlaysTest;
using Banners = OverlaysTest;
using DownloadedFile = OverlaysTest;

TEST_F(Dialogs, SplashScreenShowsConfirmationDialogsButNoMessages) {
    // A restart with just one step after it keeps the game on the splash screen.
    world.restart();
    world.stage().step();
    // The handle stays alive until the end of the test. Without it the notice could close by
    // itself, and the empty text below would prove nothing.
    const auto notice = game().dialogs().showMessageDialog(POPUP_TYPE::Message, "Hello");
    game().dialogs().showError("Trouble");
    game().dialogs().askForConfirmation(POPUP_TYPE::Confirm, "Sure?", "Yes", "No");
    // The sum is empty only if both the lasting and the timed message are empty.
    EXPECT_EQ(messageText() + timedMessageText(), "");
    EXPECT_EQ(dialogQuestion(), "Sure?");
}

TEST_F(LoadingNotice, RemainsOpenUntilItsLastHandleIsDestroyed) {
    roles::Notice first = game().dialogs().showMessageDialog(POPUP_TYPE::Message, "First");
    roles::Notice second = game().dialogs().showMessageDialog(POPUP_TYPE::Message, "Second");
    // This copy inside the function object keeps the first message alive after `first` is reset,
    // so the message ends only when the function object is cleared too.
    std::function<void()> alsoHoldsTheFirst = [first] {};
    EXPECT_EQ(messageText(), "Second");
    first = nullptr;
    // Closing becomes visible on a step of the stage. Without the step, a message that closed too
    // early would go unnoticed here.
    world.stage().step();
    EXPECT_EQ(messageText(), "Second");
    // The last handle of the second message goes away on another thread, so releasing a handle
    // must work outside the main thread. The join makes sure that the release has happened before
    // the next step. The older message then shows again because a copy of its handle still exists.
    std::thread([&] { second = nullptr; }).join();
    world.stage().step();
    EXPECT_EQ(messageText(), "First");
    alsoHoldsTheFirst = nullptr;
    world.stage().step();
    EXPECT_EQ(messageText(), "");
}

TEST_F(LoadingNotice, ClosesWhenTheServerDoesNotReply) {
    gameServer().interceptOnce("playerinfo", nullptr);
    game().profiles().showInfoDialog();
    game().profiles().getPlayerInfo("", "");
    world.processUntilIdle();
    // Being idle is not enough to end the notice. Only the 40 simulated seconds that follow do,
    // and the test leaves open which text, if any, comes next.
    EXPECT_EQ(messageText(), "Loading");
    world.run(40);
    EXPECT_NE(messageText(), "Loading");
}

TEST_F(Dialogs, TimedMessageHidesTheLoadingNoticeUntilItCloses) {
    const auto first = game().dialogs().showMessageDialog(POPUP_TYPE::Message, "Loading");
    game().dialogs().showError("Trouble");
    const auto second = game().dialogs().showMessageDialog(POPUP_TYPE::Message, "Still loading");
    // A newly requested notice must stay hidden as well while the timed message is up. Both
    // handles are held, so the newer text is the one that appears afterwards.
    EXPECT_FALSE(game().dialogs().findVisibleDialog(DialogSlot::Message));
    // These 3.2 seconds outlast the timed message.
    world.run(3.2f);
    EXPECT_EQ(timedMessageText(), "");
    EXPECT_TRUE(game().dialogs().findVisibleDialog(DialogSlot::Message));
    EXPECT_EQ(messageText(), "Still loading");
    // One child means that both notices share a single dialog and that the timed message has left
    // nothing behind.
    EXPECT_EQ(game().screen().mainLayer()->children().size(), 1u);
}

TEST_F(Dialogs, ErrorMessageDoesNotCoverAnOpenQuizQuestion) {
    playUntilFirstQuestion();
    const std::string error = "Unfortunately the purchase-confirmation is late";
    game().dialogs().showError(error);
    EXPECT_TRUE(game().panels().getOpenLayers().empty()) << "a dialog would block the tap on the answer";
    ASSERT_FALSE(screens().banners.empty());
    EXPECT_EQ(screens().banners.back().text, error);

    // With the result on display there is no answer to block, so the same call now gives a timed
    // message instead of a banner.
    screens().isResultShown = true;
    game().dialogs().showError("Trouble");
    EXPECT_EQ(timedMessageText(), "Trouble");
}

TEST_F(Dialogs, HandlerOfAnAnsweredDialogCanOpenAnotherDialog) {
    game().dialogs().askForConfirmation(POPUP_TYPE::Confirm, "Quit?", "Yes", "No", [&](bool yes) {
        // The answered dialog must be gone before its handler runs. Otherwise the dialog opened in
        // the handler would meet the old one or be removed along with it.
        EXPECT_EQ(dialogQuestion(), "");
        game().dialogs().askForConfirmation(POPUP_TYPE::BuyCoins, yes ? "Really?" : "Good", "Yes", "No");
    });
    screens().answerQuestion(true);
    EXPECT_EQ(dialogQuestion(), "Really?");
    // Removal by type spares a dialog of another type: the open one is BuyCoins. The call without
    // a type below removes it.
    game().dialogs().removeInputDialog(POPUP_TYPE::NetworkRetry);
    EXPECT_EQ(dialogQuestion(), "Really?");
    game().dialogs().removeInputDialog();
    EXPECT_TRUE(game().screen().mainLayer()->children().empty());
}

// A latecomer at a party is asked again after each round. The button then shows one more penalty letter.
TEST_F(Dialogs, AskingAgainUpdatesTheButtonsOfAnOpenDialog) {
    std::string answered;
    // The second request has the same type and question, so it changes the open dialog instead of
    // queuing another. Its handler replaces the first one too: a single answer adds "YAR", whereas
    // two handlers would give "YAYAR".
    for (const std::string letters : {"YA", "YAR"}) {
        game().dialogs().askForConfirmation(POPUP_TYPE::LateJoin, "You are late", "Start with " + letters, "Watch",
                                            [&answered, letters](bool) { answered += letters; });
        EXPECT_EQ(screens().questionButtons(), "Start with " + letters + "|Watch");
    }
    screens().answerQuestion(true);
    world.processUntilIdle();
    // The question is part of the sum, so a second dialog left waiting would also fail the test.
    EXPECT_EQ(answered + dialogQuestion(), "YAR");
}

TEST_F(Dialogs, ConfirmationDialogsAppearOneAfterAnother) {
    auto& dialogs = game().dialogs();
    std::vector<std::string> seen;
    // Records what is visible after one step. The two texts are joined, so a question and an OK
    // message shown together would match none of the expected entries.
    const auto see = [&] {
        world.stage().step();
        seen.push_back(dialogQuestion() + screens().dialogText(DialogSlot::OneButton));
    };
    bool isAtTable = true;
    dialogs.askForConfirmation(POPUP_TYPE::Confirm, "Keep it?", "Yes", "No");
    dialogs.showOkMessage("A gift");
    // The condition is true now but false by the time this dialog's turn comes, so "Play?" is
    // skipped and never seen.
    dialogs.askForConfirmation(POPUP_TYPE::LateJoin, "Play?", "Yes", "No", nullptr, [&] { return isAtTable; });
    // Three equal requests leave one waiting dialog. "Keep it?" and "Last?" also share a type, but
    // their questions differ, so both appear.
    for (int change = 0; change < 3; ++change)
        dialogs.askForConfirmation(POPUP_TYPE::NetworkRetry, "Network?", "Retry", "Cancel");
    dialogs.askForConfirmation(POPUP_TYPE::BuyCoins, "Buy?", "Yes", "No");
    dialogs.askForConfirmation(POPUP_TYPE::Confirm, "Last?", "Yes", "No");
    see();
    // The quit dialog has a slot of its own and can open over the queue. While it is open nothing
    // moves up: "Keep it?" is answered, yet the second entry in `seen` is empty. Declining must
    // not run the handler, which would fail the test.
    dialogs.askToQuit([] { ADD_FAILURE(); });
    screens().answerQuestion(true);
    see();
    screens().answerQuestion(false, DialogSlot::Quit);
    see();
    isAtTable = false;
    screens().pressOk();
    see();
    screens().answerQuestion(true);
    see();
    // Removing the open dialog lets the next one appear, just as an answer does.
    dialogs.removeInputDialog(POPUP_TYPE::BuyCoins);
    see();
    EXPECT_THAT(seen, ElementsAre("Keep it?", "", "A gift", "Network?", "Buy?", "Last?"));

    dialogs.askForConfirmation(POPUP_TYPE::BuyCoins, "Buy?", "Yes", "No");
    // "Last?" is still open here, so this takes "Buy?" out of the queue before it was ever shown.
    // After the answer nothing is left to open.
    dialogs.removeInputDialog(POPUP_TYPE::BuyCoins);
    screens().answerQuestion(true);
    see();
    EXPECT_EQ(seen.back(), "");
}

TEST_F(Dialogs, MessageOpensANewDialogWhenThePreviousOneWasRemoved) {
    const auto one = game().dialogs().showMessageDialog(POPUP_TYPE::Message, "One");
    // The reference keeps the node alive after it leaves the stage. The dialog then still exists
    // but is invisible, and merely changing its text would show the player nothing.
    const engine::Ref<engine::Node> first = &game().dialogs().findDialog(DialogSlot::Message)->node();
    first->removeFromParent();
    const auto two = game().dialogs().showMessageDialog(POPUP_TYPE::Message, "Two");
    EXPECT_TRUE(game().dialogs().findDialog(DialogSlot::Message)->node().isOnStage());
}

TEST_F(GuestName, IsSentToTheServerWhenItsDialogCloses) {
    const std::string picture = engine::writableFolder() + "avtar_7.png";
    ASSERT_TRUE(engine::writeFile(picture, "face"));
    // No name dialog is open, so the call must store neither the name nor the picture.
    game().dialogs().removeEditGuestNameDialog("Nobody", picture);
    EXPECT_EQ(settings().getText("GuestAvatarImageKey"), "");

    game().dialogs().showEditGuestNameDialog();
    game().dialogs().removeEditGuestNameDialog("Anna", picture);
    world.processUntilIdle();
    EXPECT_FALSE(game().dialogs().findDialog(DialogSlot::EditGuestName));
    // Only the file name is stored, without the folder that was passed in.
    EXPECT_EQ(settings().getText("GuestAvatarImageKey"), "avtar_7.png");
    EXPECT_EQ(gameServer().playerInfo().name, "Anna");
}

TEST_F(GuestName, IsSentAgainAfterATemporaryRejection) {
    gameServer().refuseOnce("vcards", "The server is busy");
    game().dialogs().showEditGuestNameDialog();
    game().dialogs().removeEditGuestNameDialog("Anna");
    world.processUntilIdle();
    // The first attempt was refused. The name must then arrive within five seconds without the
    // player submitting it again.
    EXPECT_NE(gameServer().playerInfo().name, "Anna");
    EXPECT_TRUE(world.runUntil([this] { return gameServer().playerInfo().name == "Anna"; }, 5));
}

TEST_F(GuestName, IsSentAgainWithoutANewLoginWhenTheServerDoesNotReply) {
    // This handler does nothing, so the request is left without an answer.
    gameServer().interceptOnce("vcards", [](practice::ClientConnection&, const practice::Element&) {});
    game().dialogs().showEditGuestNameDialog();
    game().dialogs().removeEditGuestNameDialog("Anna");
    world.processUntilIdle();
    // Logins are counted before the long wait, so an equal count afterwards shows that the name
    // was sent again over the existing login.
    const std::size_t logins = gameServer().receivedStanzas("activetable").size();
    world.run(80);
    EXPECT_GT(gameServer().receivedStanzas("vcards").size(), 1u);
    EXPECT_EQ(gameServer().receivedStanzas("activetable").size(), logins);
    gameServer().interceptOnce("vcards", nullptr);
    EXPECT_TRUE(world.runUntil([this] { return gameServer().playerInfo().name == "Anna"; }, 40));
}

TEST_F(GuestName, UnconfirmedNameIsReplacedOnlyByANewName) {
    const auto submit = [this](const std::string& name, const std::string& picture = "") {
        game().dialogs().showEditGuestNameDialog();
        game().dialogs().removeEditGuestNameDialog(name, picture);
    };
    const std::string confirmedName = game().me().getMyName();
    // Without a reply "Anna" stays unconfirmed, which is the state the next two submissions meet.
    gameServer().interceptOnce("vcards", [](practice::ClientConnection&, const practice::Element&) {});
    submit("Anna");
    // A change of picture alone comes with an empty name, which must not overwrite the name still
    // waiting.
    submit("", engine::fullPath("avtar_7.png"));
    EXPECT_EQ(settings().getText("GuestNickNameKey"), "Anna");
    // Going back to the confirmed name counts as a new name. If it were ignored as unchanged,
    // "Anna" would still be sent later.
    submit(confirmedName);
    EXPECT_EQ(settings().getText("GuestNickNameKey"), confirmedName);
    world.processUntilIdle();
    EXPECT_EQ(gameServer().playerInfo().name, confirmedName);
}

TEST_F(GuestName, DoesNotContainThePassword) {
    // With neither a player record nor a stored nickname, getMyName has to fall back on something
    // else. That must not contain the device id, which this test treats as the password.
    game().me().setPlayerRecord(nullptr);
    settings().setText("GuestNickNameKey", "");
    EXPECT_THAT(game().me().getMyName(), Not(HasSubstr(g_mainApp->GetDeviceId())));
}

TEST_F(Panels, OpeningAPanelClosesThePreviousOne) {
    const engine::SoundRecorder sound;
    game().panels().showSettingsLayer();
    // The pointer is compared later: reopening the settings must give the same panel object, so
    // closing does not replace it.
    const Panel* settingsPanel = game().panels().findPanel(PanelKind::Settings);
    game().dialogs().showloginDialog(true, "");
    game().panels().showInviteLayer();
    EXPECT_FALSE(game().panels().isPanelOpen(PanelKind::Settings));
    EXPECT_FALSE(game().dialogs().findDialog(DialogSlot::Login));
    EXPECT_TRUE(game().panels().isPanelOpen(PanelKind::Invite));

    game().panels().showSettingsLayer();
    EXPECT_EQ(game().panels().findOpenPanel(PanelKind::Settings), settingsPanel);
    EXPECT_FALSE(game().panels().isPanelOpen(PanelKind::Invite));
    // The same call on an open settings panel closes it.
    game().panels().showSettingsLayer();
    EXPECT_FALSE(game().panels().isPanelOpen(PanelKind::Settings));
    // Panels are opened three times in this test, yet exactly one sound may play.
    ASSERT_EQ(sound.playedSounds().size(), 1u);
    EXPECT_EQ(sound.playedSounds()[0].file, kPanelOpenSound);
}

TEST_F(SceneChange, ClosesAllPanelsAndDialogs) {
    game().chat().showChatLayer();
    game().dialogs().showPromotionDialog("https://pictures.test/offer.png", "");
    game().navigation().showGamePlayScene();
    world.stage().step();
    EXPECT_TRUE(screens().wasCalled("Chat.closeKeyboard()"));
    // findPanel must return nothing, so the panel has to be gone and not merely closed.
    EXPECT_FALSE(game().panels().findPanel(PanelKind::Chat));
    EXPECT_FALSE(game().dialogs().findDialog(DialogSlot::Promotions));
}

TEST_F(Banners, HideFriendPresenceDuringAGameAndShortenOnlyLongWords) {
    // The crowd has 1,100 characters but no word longer than 10 letters. The other name is a
    // single word of 17 letters, which is cut to its first 10 and two dots. The length of a word
    // therefore decides, not that of the text.
    std::string crowd;
    for (int names = 0; names < 100; ++names) crowd += "Maximilian ";
    for (const std::string& who : {std::string("Maximilianissimus"), crowd}) {
        game().banners().showNotificationMessage(who + " has joined", 2, false);
        ASSERT_EQ(screens().banners.size(), 1u);
        EXPECT_THAT(screens().banners[0].text, EndsWith(" has joined"));
        // The caller passes the full text although the banner may show a shortened one, so removal
        // must still find it.
        game().banners().removeNotificationWithMessage(who + " has joined");
        EXPECT_TRUE(screens().banners.empty());
    }
    EXPECT_EQ(screens().calls.front(), "banners.show(Maximilian.. has joined)");

    game().navigation().showGamePlayScene();
    world.stage().step();
    game().banners().show({.kind = Banner::Kind::Presence, .text = "Anna has joined"});
    EXPECT_TRUE(screens().banners.empty());
    // This text speaks of going offline but is not about a friend. It must appear during a game,
    // unlike the presence banner above.
    game().banners().showNotificationMessage("5 minutes left, then we go offline", 2, false);
    EXPECT_EQ(screens().banners.size(), 1u);
}

TEST_F(DownloadedFile, IsNeverSavedOutsideTheDataFolderOrOverTheGamesFiles) {
    EXPECT_TRUE(roles::Downloads::saveFileToDisk("question.mp3", "sound"));
    EXPECT_EQ(engine::readFile(engine::writableFolder() + "question.mp3"), "sound");
    // An empty name, a way out of the folder, a subfolder and a file of the game's own must each
    // be refused.
    for (const char* name : {"", "../outside", "folder/file", "webcache.data"}) {
        EXPECT_FALSE(roles::Downloads::saveFileToDisk(name, "x")) << name;
    }
}

TEST(SettingsKeys, RecognizesReservedKeysThatAlertIdsMustNotUse) {
    // The keys differ in form and case, and the last one has a variable-looking part in front of
    // its ending.
    for (const char* key : {"LoginKey", "PartyCode", "sharevia_url", "kARMUseCount", "a@b_update_time_key"}) {
        EXPECT_TRUE(keys::isReservedKey(key)) << key;
    }
    EXPECT_FALSE(keys::isReservedKey("alert-17"));
}

TEST(Analytics, ReportsEachCountAsALabelledRange) {
    using roles::Analytics;
    // Trailing spaces belong to the labels, so trimming one breaks a match. A limit belongs to the
    // lower range: 10 games give "7-10 " and 11 give "10-20 ".
    const std::pair<std::string, const char*> cases[] = {
        {Analytics::getrRangeForGamesPerSession(0), "More Than 100 "},
        {Analytics::getrRangeForGamesPerSession(10), "7-10 "},
        {Analytics::getrRangeForGamesPerSession(11), "10-20 "},
        {roles::getRangeForEnergy(-1), "51+"},
        {roles::getRangeForChips(0), "0-1000"},
        {roles::getRangeForChips(5'000'000'000), "More Than 10000000"},
        {roles::getRangeForBidding(-1), ""},
        {roles::getRangeForBidding(20'001), "More Than 20001"},
        {roles::getRangeForQuestions(5), "More Than 14 "},
        {roles::getRangeForQuestions(11), "11-14"},
    };
    for (const auto& [label, expected] : cases) EXPECT_EQ(label, expected);
}

}  // namespace
