#include "play/answer_flow.h"

#include <algorithm>

#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/content/native_ads.h"
#include "controller/economy/inventory.h"
#include "controller/entry/configuring.h"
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

AnswerFlow::AnswerFlow(PlayParts& parts, PlayStatus& status) : parts_(parts), status_(status) {
    parts.options.pressed = [this](std::size_t slot) { optionPressed(slot); };
    parts.options.turnedGreen = [this](Verdict verdict) { return verdict != Verdict::NotAnswered || countMiss(); };
    parts.options.slideDue = [this] {
        if (status_.stage == QuestionStage::Revealed) slideOut();
        if (status_.stage == QuestionStage::RevealedEarly) status_.stage = QuestionStage::SeenEarly;
    };
    parts.timer.barFull = [this] { disableOptionInput(); };
    parts.timer.timeUp = [this] {
        updateAnswerStatusEarly();
        stopTimer();
    };
    parts.powerUpLayer->setNotifierCallback([this](const std::string& name) { powerUpClicked(name); });
    parts.players.standingChanged = [this] { followStanding(); };
}

void AnswerFlow::beginQuestion() {
    status_.stage = QuestionStage::Asked;
    answerResponseState_.clear();
}

// Updates the power-ups for the current question. If the player cannot answer it, hides the power-ups. A notice takes
// their place when the options appear.
void AnswerFlow::offerPowerUps() {
    parts_.powerUpLayer->setVisible(mayAnswer(myStatus(), status_.question));
    parts_.powerUpLayer->resetPowerUpUsedMap();
    for (const std::string& used : status_.moves.powerUps()) parts_.powerUpLayer->withhold(used);
    if (!hasPoll(status_.question)) parts_.powerUpLayer->withhold(kPublicPoll);
    if (!mayUsePowerUps(myStatus(), status_.question)) parts_.powerUpLayer->disablePowerUps();
}

void AnswerFlow::showOptions(const std::vector<YarvelOption>& options) {
    const bool isOpen = mayAnswer(myStatus(), status_.question);
    status_.stage = isOpen ? QuestionStage::Open : QuestionStage::Barred;
    parts_.options.sayWatching(myStatus() != STATUS_YARVEL);
    parts_.options.animateOptions(options, isOpen);
    // Updates the power-ups if the player has joined or left the game since the question arrived.
    if (parts_.powerUpLayer->isVisible() != isOpen) offerPowerUps();

    // Applies the power-ups that the player has already used for this question, for example before the connection was
    // lost. Does not apply the second chance again, because it would also withdraw the player's second answer.
    for (const std::string& used : status_.moves.powerUps()) {
        if (used != kSecondChance) applyPowerUp(used);
    }
    const std::string& pressed = status_.moves.pressed();
    const auto option = std::ranges::find(options, pressed, &YarvelOption::text);
    if (!pressed.empty() && option != options.end()) optionPressed(option - options.begin());
}

// Updates the options and power-ups when the player has joined the game or dropped out of it.
void AnswerFlow::followStanding() {
    const bool isOpen = mayAnswer(myStatus(), status_.question);
    if (isOpen && status_.stage == QuestionStage::Barred) {
        status_.stage = QuestionStage::Open;
        parts_.options.enableEveryOption();
        offerPowerUps();
    } else if (!isOpen) {
        parts_.powerUpLayer->disablePowerUps();
        if (status_.stage != QuestionStage::Open) return;
        status_.stage = QuestionStage::Barred;
        parts_.options.setEnabled(false);
    }
}

void AnswerFlow::optionPressed(std::size_t slot) {
    const TableQuestion& question = status_.question;
    const std::string text = parts_.options.shown()[slot].text;
    status_.moves.press(text);
    offlineAnswers_.record(text, question.questionId);
    disableOptionInput();
    if (!currentGame()) return;
    reportAdClick(text);
    if (status_.stage != QuestionStage::Open) return;

    status_.stage = QuestionStage::Pressed;
    kickOutCountdown_ = kKickOutCounter;
    playEffect("sounds/YQ_SD_Questionnaire_AnswerButton_Tap_v3.mp3");
    parts_.timer.markAnswer();
    parts_.options.markPressed(slot);
    parts_.powerUpLayer->optionpressed();
    controller().questions().selectAnswer(text, question.questionId);
    if (isRelearning()) continueRelearning();
}

void AnswerFlow::reportAdClick(const std::string& text) {
    const auto& ad = status_.advertisement;
    if (!ad || adCoverShown_ || text != ad->callToAction) return;
    adCoverShown_ = true;
    controller().nativeAds().handleAdClickForKey(controller().nativeAds().nativeAdPlacement());
}

void AnswerFlow::continueRelearning() {
    parts_.options.markPreviousAnswer(status_.question.previousAnswer);
    updateAnswerStatusEarly();
    parts_.layer.run(
        sequence(wait(kRelearningPause), call([] { controller().questions().feedNextQuestionInQueue(); })));
}

void AnswerFlow::disableOptionInput() {
    parts_.options.setEnabled(false);
    if (parts_.board.isTimedOut()) parts_.options.dimUnpressed();
}

void AnswerFlow::stopTimer() {
    controller().configuring().syncServerTime();
    parts_.timer.stop();
    parts_.board.endMedia();
    parts_.sound.stopQuestionAudio();
    disableOptionInput();
}

void AnswerFlow::handleAnswerResponseReceived(const YarvelAnswer& answer) {
    YarvelPageView* others = parts_.players.pageView();
    if (!others) return;
    others->showPlayersOverlays(answer.player.id, ANSWER_OVERLAY_ANSWERED);
    answerResponseState_.insert(answer.player.id);
    const auto* game = currentGame();
    if (!game || game->getPlayers().size() != answerResponseState_.size()) return;
    if (status_.stage != QuestionStage::Pressed) return;  // the player has withdrawn the answer
    status_.stage = QuestionStage::AllAnswered;
    stopTimer();
}

void AnswerFlow::handleRoundResult(const YarvelRoundResultStruct& result) {
    if (status_.resultLayer || result.players.empty()) return;
    parts_.players.showRoundResult(result.players);
    if (!isResultOf(status_.question, result)) return followStanding();
    Verdict verdict = Verdict::NotAnswered;
    for (const YarvelRoundResult& row : result.players) {
        const Verdict theirs = readVerdict(row.answerCorrect);
        parts_.players.markAnswer(row.player.id, theirs);
        if (controller().me().isMe(row.player.id)) verdict = theirs;
    }
    status_.notes.fastestPlayer = result.players.front().fastest;
    updateAnswerStatus(verdict);
    parts_.powerUpLayer->disablePowerUps();
    stopTimer();
}

void AnswerFlow::handleTournamentRoundResult(const YarvelTournamentRoundResult& result) {
    parts_.modeStrip.UpdateTournamentData(result);
    if (isTournament() && !result.timeLeft.empty()) parts_.header.setTitle(result.timeLeft);
    if (result.miniLeaderboard) parts_.miniLeaderboard->setList(*result.miniLeaderboard);
    const auto* game = currentGame();
    if (!game || !isResultOf(status_.question, result, game->questionsMissed())) return;
    if (parts_.board.node().isVisible()) updateTournamentAnswerStatus(result);
    parts_.powerUpLayer->disablePowerUps();
    stopTimer();
}

void AnswerFlow::updateAnswerStatusEarly() {
    const std::string& correctAnswer = status_.question.correctAnswer;
    // The player must not use the second chance after seeing the correct answer.
    parts_.powerUpLayer->disablePowerUps();
    reveal(QuestionStage::RevealedEarly, parts_.options.judgePress(correctAnswer), correctAnswer);
}

// Reveals the correct answer, unless it has already been revealed because the time was up.
void AnswerFlow::updateAnswerStatus(Verdict verdict) {
    if (status_.stage == QuestionStage::RevealedEarly) {
        status_.stage = QuestionStage::Revealed;
    } else if (status_.stage < QuestionStage::RevealedEarly) {
        reveal(QuestionStage::Revealed, verdict, status_.question.correctAnswer);
    }
}

void AnswerFlow::updateTournamentAnswerStatus(const YarvelTournamentRoundResult& result) {
    if (status_.stage == QuestionStage::SeenEarly) return slideOut();
    if (status_.stage == QuestionStage::RevealedEarly) status_.stage = QuestionStage::Revealed;
    if (status_.stage >= QuestionStage::Revealed) return;
    const Verdict verdict = result.playerResult ? readVerdict(result.playerResult->answerCorrect)
                                                : parts_.options.judgePress(result.correctAnswer);
    reveal(QuestionStage::Revealed, verdict, result.correctAnswer);
}

void AnswerFlow::reveal(QuestionStage next, Verdict verdict, const std::string& correctAnswer) {
    const bool wasOut = status_.stage == QuestionStage::Barred && myStatus() == STATUS_YARVEL;
    status_.stage = next;
    if (!wasOut) parts_.options.recolourOthers(correctAnswer);
    const bool hasRightOne = parts_.options.animateAnswerFeedback(verdict, correctAnswer);
    if (!hasRightOne && next == QuestionStage::RevealedEarly) status_.stage = QuestionStage::SeenEarly;
}

void AnswerFlow::slideOut() {
    status_.stage = QuestionStage::SlidingOut;
    parts_.options.slideOutAnswerAndBoard();
}

// Counts the missed answer, and shows that the time is over. Does nothing and returns false if the player does not take
// part in the game.
bool AnswerFlow::countMiss() {
    if (myStatus() != STATUS_PLAYING) return false;
    parts_.board.setTimedOut(true);
    if (--kickOutCountdown_ == 0) {
        warnPlayer("You will be kicked out if you do not answer the question next time");
    }
    return true;
}

void AnswerFlow::powerUpClicked(const std::string& name) {
    status_.moves.use(name);
    if (status_.stage != QuestionStage::Asked) applyPowerUp(name);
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
    const TableQuestion& question = status_.question;
    for (const std::string& text :
         drawFiftyFifty(parts_.options.shown(), question.correctAnswer, question.questionId)) {
        parts_.options.dim(text);
    }
}

void AnswerFlow::secondChanceClicked() {
    const TableQuestion& question = status_.question;
    if (std::exchange(status_.stage, QuestionStage::Open) == QuestionStage::AllAnswered) {
        parts_.timer.startTimer();
        if (question.questionType == "audio") parts_.board.showAudio(question.questionText, question.questionLink);
    }
    parts_.options.takePressBack();
    status_.moves.takePressBack();
    offlineAnswers_.takeBack(question.questionId);
    controller().questions().takeAnswerBack();
}

void AnswerFlow::publicPollClicked() { parts_.options.markPolled(status_.question.polledAnswer); }
