/*
 * Drives the answering of a question through sceneState_.stage. The constructor hooks the flow to
 * the widgets; from then on presses, timer events and server results come in at different moments,
 * and the stage decides what each of them may still do. A press moves it from Answerable to
 * Answered, a reveal to RevealedEarly or Revealed, and slideOptionsOut to SlidingOut.
 * resetForNextQuestion must run before the next options are shown, because it returns the stage to
 * AwaitingOptions and forgets who has answered.
 */
#include "play/answer_flow.h"

#include <algorithm>

#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/content/native_ads.h"
#include "controller/economy/inventory.h"
#include "controller/entry/config_loader.h"
#include "controller/game_controller.h"
#include "controller/play/questions.h"
#include "controller/social/chat.h"
#include "engine/sound/audio.h"
#include "play/notices.h"
#include "widgets/players/current_game.h"

using namespace engine;

namespace {

constexpr float kRelearningPause = 2;

}  // namespace

AnswerFlow::AnswerFlow(PlaySceneWidgets& sceneWidgets, PlaySceneState& sceneState)
    : sceneWidgets_(sceneWidgets), sceneState_(sceneState) {
    // The callbacks hold `this`, so the flow must stay at one address and outlive the widgets' use
    // of them.
    sceneWidgets.options.onOptionPressed = [this](std::size_t slot) { optionPressed(slot); };
    sceneWidgets.options.onTurnedGreen = [this](Verdict verdict) {
        return verdict != Verdict::NotAnswered || countMissedAnswerIfPlaying();
    };
    sceneWidgets.options.onRevealShown = [this] {
        // With the server's result at hand, the options leave now. After an early reveal they
        // stay, and in a tournament updateTournamentAnswerStatus slides them out when the result
        // arrives. slideOptionsOut sets SlidingOut, so the second check cannot match after the
        // first.
        if (sceneState_.stage == QuestionStage::Revealed) slideOptionsOut();
        if (sceneState_.stage == QuestionStage::RevealedEarly) sceneState_.stage = QuestionStage::EarlyRevealShown;
    };
    sceneWidgets.timer.onBarFull = [this] { disableOptionInput(); };
    sceneWidgets.timer.onTimeUp = [this] {
        updateAnswerStatusEarly();
        stopTimer();
    };
    sceneWidgets.powerUpLayer->setNotifierCallback([this](const std::string& name) { powerUpClicked(name); });
    sceneWidgets.players.onOwnPlayerStatusChanged = [this] { applyOwnPlayerStatus(); };
}

void AnswerFlow::resetForNextQuestion() {
    // In this stage powerUpClicked only records a power-up. showOptions applies the recorded ones
    // later, except the second chance.
    sceneState_.stage = QuestionStage::AwaitingOptions;
    answeredPlayerIds_.clear();
}

// Updates the power-ups for the current question. If the player cannot answer it, hides the power-ups. A notice takes
// their place when the options appear.
void AnswerFlow::showPowerUps() {
    sceneWidgets_.powerUpLayer->setVisible(canAnswer(myStatus(), sceneState_.question));
    sceneWidgets_.powerUpLayer->resetPowerUpUsedMap();
    for (const std::string& used : sceneState_.playerActions.usedPowerUps())
        sceneWidgets_.powerUpLayer->disablePowerUp(used);
    if (!hasPublicPollResult(sceneState_.question)) sceneWidgets_.powerUpLayer->disablePowerUp(kPublicPoll);
    if (!canUsePowerUps(myStatus(), sceneState_.question)) sceneWidgets_.powerUpLayer->disablePowerUps();
}

void AnswerFlow::showOptions(const std::vector<YarvelOption>& options) {
    const bool isOpen = canAnswer(myStatus(), sceneState_.question);
    // Must be set before the press is replayed below, as optionPressed submits an answer only in
    // the stage Answerable.
    sceneState_.stage = isOpen ? QuestionStage::Answerable : QuestionStage::ReadOnly;
    sceneWidgets_.options.updateSpectatorNotice(myStatus() != STATUS_YARVEL);
    sceneWidgets_.options.animateOptions(options, isOpen);
    // Updates the power-ups if the player has joined or left the game since the question arrived.
    if (sceneWidgets_.powerUpLayer->isVisible() != isOpen) showPowerUps();

    // Applies the power-ups that the player has already used for this question, for example before the connection was
    // lost. Does not apply the second chance again, because it would also withdraw the player's second answer.
    for (const std::string& used : sceneState_.playerActions.usedPowerUps()) {
        // Calls applyPowerUp and not powerUpClicked, which would report the use to the inventory
        // and the chat a second time.
        if (used != kSecondChance) applyPowerUp(used);
    }
    const std::string& pressed = sceneState_.playerActions.pressedOption();
    const auto option = std::ranges::find(options, pressed, &YarvelOption::text);
    // Replays the recorded press through the normal path. With the options "Rome" and "Paris" and
    // the recorded text "Paris", the slot is 1. A text that is not among the options is not
    // replayed.
    if (!pressed.empty() && option != options.end()) optionPressed(option - options.begin());
}

// Updates the options and power-ups when the player may have joined the game or dropped out of it.
void AnswerFlow::applyOwnPlayerStatus() {
    const bool isOpen = canAnswer(myStatus(), sceneState_.question);
    if (isOpen && sceneState_.stage == QuestionStage::ReadOnly) {
        sceneState_.stage = QuestionStage::Answerable;
        sceneWidgets_.options.enableAllOptions();
        showPowerUps();
    } else if (!isOpen) {
        sceneWidgets_.powerUpLayer->disablePowerUps();
        // Only a question that is still open gets closed. After an answer the stage stays as it
        // is, so the reveal can go on.
        if (sceneState_.stage != QuestionStage::Answerable) return;
        sceneState_.stage = QuestionStage::ReadOnly;
        sceneWidgets_.options.setEnabled(false);
    }
}

void AnswerFlow::optionPressed(std::size_t slot) {
    const TableQuestion& question = sceneState_.question;
    const std::string text = sceneWidgets_.options.shownOptions()[slot].text;
    // Handles a tap as well as the replay from showOptions. The text is recorded before the check
    // for a game, so it is kept even when there is no current one.
    sceneState_.playerActions.setPressedOption(text);
    offlineAnswers_.record(text, question.questionId);
    disableOptionInput();
    if (!currentGame()) return;
    reportAdClick(text);
    if (sceneState_.stage != QuestionStage::Answerable) return;

    sceneState_.stage = QuestionStage::Answered;
    // A submitted answer gives back all five misses.
    allowedMissesLeft_ = kMaxMissedAnswers;
    playEffect("sounds/YQ_SD_Questionnaire_AnswerButton_Tap_v3.mp3");
    sceneWidgets_.timer.markAnswerTime();
    sceneWidgets_.options.markPressedOption(slot);
    sceneWidgets_.powerUpLayer->optionpressed();
    controller().questions().selectAnswer(text, question.questionId);
    if (isRelearningGame()) continueRelearning();
}

void AnswerFlow::reportAdClick(const std::string& optionText) {
    const auto& ad = sceneState_.advertisement;
    // The flag is not reset between questions, so one AnswerFlow reports one click at most.
    if (!ad || isAdClickReported_ || optionText != ad->callToAction) return;
    isAdClickReported_ = true;
    controller().nativeAds().handleAdClickForKey(controller().nativeAds().nativeAdPlacementId());
}

// Reveals the answer without waiting for the timer or the server: the pressed option is judged
// against the question's own correct answer. The next question follows after two seconds.
void AnswerFlow::continueRelearning() {
    sceneWidgets_.options.markPreviousAnswer(sceneState_.question.previousAnswer);
    updateAnswerStatusEarly();
    sceneWidgets_.layer.run(
        sequence(wait(kRelearningPause), call([] { controller().questions().feedNextQuestionInQueue(); })));
}

void AnswerFlow::disableOptionInput() {
    sceneWidgets_.options.setEnabled(false);
    if (sceneWidgets_.board.isTimedOut()) sceneWidgets_.options.dimUnpressedOptions();
}

void AnswerFlow::stopTimer() {
    controller().configLoader().syncServerTime();
    sceneWidgets_.timer.stop();
    sceneWidgets_.board.stopMedia();
    sceneWidgets_.sound.stopQuestionAudio();
    disableOptionInput();
}

void AnswerFlow::handleAnswerResponseReceived(const YarvelAnswer& answer) {
    YarvelPageView* others = sceneWidgets_.players.playersPageView();
    if (!others) return;
    others->showPlayersOverlays(answer.player.id, ANSWER_OVERLAY_ANSWERED);
    // The set counts a repeated answer of one player once. In a game of four, the timer can stop
    // only when four different ids are in it.
    answeredPlayerIds_.insert(answer.player.id);
    const auto* game = currentGame();
    if (!game || game->getPlayers().size() != answeredPlayerIds_.size()) return;
    if (sceneState_.stage != QuestionStage::Answered) return;  // for example, the player has withdrawn the answer
    sceneState_.stage = QuestionStage::AllAnswered;
    stopTimer();
}

void AnswerFlow::handleRoundResult(const YarvelRoundResultStruct& result) {
    if (sceneState_.resultLayer || result.players.empty()) return;
    sceneWidgets_.players.showRoundResult(result.players);
    // A result of another question still updates the players, but must not reveal the answer to
    // the current one.
    if (!isResultOf(sceneState_.question, result)) return applyOwnPlayerStatus();
    Verdict verdict = Verdict::NotAnswered;
    for (const YarvelRoundResult& row : result.players) {
        const Verdict theirs = parseVerdict(row.answerCorrect);
        sceneWidgets_.players.markAnswer(row.player.id, theirs);
        if (controller().me().isMe(row.player.id)) verdict = theirs;
    }
    sceneState_.questionDetails.fastestPlayerId = result.players.front().fastest;
    updateAnswerStatus(verdict);
    sceneWidgets_.powerUpLayer->disablePowerUps();
    stopTimer();
}

void AnswerFlow::handleTournamentRoundResult(const YarvelTournamentRoundResult& result) {
    sceneWidgets_.gameModeStrip.UpdateTournamentData(result);
    if (isTournament() && !result.timeLeftText.empty()) sceneWidgets_.header.setTitle(result.timeLeftText);
    if (result.miniLeaderboard) sceneWidgets_.miniLeaderboard->setList(*result.miniLeaderboard);
    const auto* game = currentGame();
    // Each result refreshes the strip above, but only one for the current question may go on to
    // the reveal and the timer.
    if (!game || !game->isResultOfCurrentQuestion(result)) return;
    if (sceneWidgets_.board.node().isVisible()) updateTournamentAnswerStatus(result);
    sceneWidgets_.powerUpLayer->disablePowerUps();
    stopTimer();
}

void AnswerFlow::updateAnswerStatusEarly() {
    const std::string& correctAnswer = sceneState_.question.correctAnswer;
    // The player must not use the second chance after seeing the correct answer.
    sceneWidgets_.powerUpLayer->disablePowerUps();
    revealAnswer(QuestionStage::RevealedEarly, sceneWidgets_.options.judgePressedOption(correctAnswer), correctAnswer);
}

// Reveals the correct answer, unless it has already been revealed. Changes the stage RevealedEarly to Revealed.
void AnswerFlow::updateAnswerStatus(Verdict verdict) {
    if (sceneState_.stage == QuestionStage::RevealedEarly) {
        // The early reveal is still running. onRevealShown will find Revealed and slide the
        // options out.
        sceneState_.stage = QuestionStage::Revealed;
    } else if (sceneState_.stage < QuestionStage::RevealedEarly) {
        revealAnswer(QuestionStage::Revealed, verdict, sceneState_.question.correctAnswer);
    }
}

void AnswerFlow::updateTournamentAnswerStatus(const YarvelTournamentRoundResult& result) {
    // The early reveal has finished and left the options standing, so they leave now. If it is
    // still running, the change to Revealed below hands that step to onRevealShown.
    if (sceneState_.stage == QuestionStage::EarlyRevealShown) return slideOptionsOut();
    if (sceneState_.stage == QuestionStage::RevealedEarly) sceneState_.stage = QuestionStage::Revealed;
    // Relies on the order of the QuestionStage values, as updateAnswerStatus does. Reordering them
    // could repeat or skip a reveal.
    if (sceneState_.stage >= QuestionStage::Revealed) return;
    const Verdict verdict = result.playerResult ? parseVerdict(result.playerResult->answerCorrect)
                                                : sceneWidgets_.options.judgePressedOption(result.correctAnswer);
    revealAnswer(QuestionStage::Revealed, verdict, result.correctAnswer);
}

void AnswerFlow::revealAnswer(QuestionStage nextStage, Verdict verdict, const std::string& correctAnswer) {
    // Must be read before the stage is overwritten. For such a player the other options are not
    // recolored.
    const bool wasOut = sceneState_.stage == QuestionStage::ReadOnly && myStatus() == STATUS_YARVEL;
    sceneState_.stage = nextStage;
    if (!wasOut) sceneWidgets_.options.recolorOtherOptions(correctAnswer);
    const bool hasRightOne = sceneWidgets_.options.animateAnswerFeedback(verdict, correctAnswer);
    // Without a right option among those shown, the stage moves on here just as onRevealShown
    // would move it, so a tournament result can still slide the options out.
    if (!hasRightOne && nextStage == QuestionStage::RevealedEarly) sceneState_.stage = QuestionStage::EarlyRevealShown;
}

void AnswerFlow::slideOptionsOut() {
    sceneState_.stage = QuestionStage::SlidingOut;
    sceneWidgets_.options.slideOutAnswerAndBoard();
}

// Counts the missed answer, and shows that the time is over. Does nothing and returns false if the player does not take
// part in the game.
bool AnswerFlow::countMissedAnswerIfPlaying() {
    if (myStatus() != STATUS_PLAYING) return false;
    sceneWidgets_.board.setTimedOut(true);
    // Starting from five, the counter reaches 0 at the fifth miss without an answer in between,
    // and the warning appears. A sixth miss gives -1 and no second warning.
    // canMissAnotherQuestion() is false from the fifth on.
    if (--allowedMissesLeft_ == 0) {
        showWarning("You will be kicked out if you do not answer the question next time");
    }
    return true;
}

void AnswerFlow::powerUpClicked(const std::string& name) {
    sceneState_.playerActions.addUsedPowerUp(name);
    if (sceneState_.stage != QuestionStage::AwaitingOptions) applyPowerUp(name);
    if (const auto* game = currentGame()) {
        controller().inventory().notifyPowerUpUsed(game->getTableId(), name);
        controller().chat().sendGameMessage(controller().me().myBareJid(), "//" + name, game->getTableId());
    }
}

void AnswerFlow::applyPowerUp(const std::string& name) {
    if (name == kFiftyFifty) fiftyfiftyClicked();
    if (name == kSecondChance) secondChanceClicked();
    if (name == kPublicPoll) publicPollClicked();
}

void AnswerFlow::fiftyfiftyClicked() {
    const TableQuestion& question = sceneState_.question;
    for (const std::string& text :
         chooseFiftyFiftyOptions(sceneWidgets_.options.shownOptions(), question.correctAnswer, question.questionId)) {
        sceneWidgets_.options.dimOption(text);
    }
}

void AnswerFlow::secondChanceClicked() {
    const TableQuestion& question = sceneState_.question;
    // Only the step to AllAnswered has stopped the timer and the sound, so only then are they
    // started again. In the stage Answered the timer is still running.
    if (std::exchange(sceneState_.stage, QuestionStage::Answerable) == QuestionStage::AllAnswered) {
        sceneWidgets_.timer.startTimer();
        if (question.questionType == "audio")
            sceneWidgets_.board.showAudio(question.questionText, question.questionLink);
    }
    sceneWidgets_.options.clearPressedOption();
    // The withdrawn answer must also leave the records: a text left in playerActions would be
    // replayed by the next showOptions, and an offline answer could still be sent.
    sceneState_.playerActions.clearPressedOption();
    offlineAnswers_.remove(question.questionId);
    controller().questions().stopResendingAnswer();
}

void AnswerFlow::publicPollClicked() { sceneWidgets_.options.markPublicPollResult(sceneState_.question.polledAnswer); }
