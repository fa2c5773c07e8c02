#include "play/answer_flow.h"

#include <algorithm>

#include "controller/base/current_table.h"
#include "controller/content/native_ads.h"
#include "controller/economy/inventory.h"
#include "controller/entry/configuring.h"
#include "controller/game_controller.h"
#include "controller/play/questions.h"
#include "controller/social/chat.h"
#include "engine/sound/audio.h"
#include "play/notices.h"
#include "play/table_facts.h"

using namespace engine;

namespace {

constexpr float kRelearningPause = 2;

}  // namespace

AnswerFlow::AnswerFlow(PlayParts& parts, const PlayStatus& status) : parts_(parts), status_(status) {
    parts.options.pressed = [this](std::size_t slot) { optionPressed(slot); };
    parts.options.turnedGreen = [this] { return !notAnswered_ || countMiss(); };
    parts.options.slideDue = [this] {
        if (!earlyAnswerStatusShown_) parts_.options.slideOutAnswerAndBoard();
    };
    parts.timer.barFull = [this] { disableOptionInput(); };
    parts.timer.timeUp = [this] {
        updateAnswerStatusEarly();
        stopTimer();
    };
    parts.powerUpLayer->setNotifierCallback([this](const std::string& name) { powerUpClicked(name); });
    parts.players.mayNotAnswer = [this] { parts_.options.setEnabled(false); };
    parts.players.activated = [this] { parts_.options.enableEveryOption(); };
}

bool AnswerFlow::isInTheGame() const { return myStatus() == STATUS_PLAYING && !parts_.players.isOwnPlayerOut(); }

bool AnswerFlow::mayUsePowerUps() const { return isInTheGame() && !isExtraQuestion(status_.question); }

void AnswerFlow::beginQuestion() {
    secondChanceActive_ = false;
    answerResponseState_.clear();
    earlyPowerUps_.clear();
}

void AnswerFlow::offerPowerUps() {
    parts_.powerUpLayer->setVisible(true);
    parts_.powerUpLayer->resetPowerUpUsedMap();
    if (!mayUsePowerUps()) parts_.powerUpLayer->disablePowerUps();
}

void AnswerFlow::showOptions(const std::vector<YarvelOption>& options) {
    parts_.options.sayWatching(myStatus() != STATUS_YARVEL && !parts_.players.isOwnPlayerOut());
    parts_.options.animateOptions(options, isExtraQuestion(status_.question) || isInTheGame());
    if (!mayUsePowerUps()) parts_.powerUpLayer->disablePowerUps();
    for (const std::string& name : std::exchange(earlyPowerUps_, {})) applyPowerUp(name);

    // The question is shown again, after a cut line for instance.
    const StoredPress press = StoredPress::load();
    if (press.questionId.empty() || press.questionId != status_.question.questionId) return;
    const auto pressed = std::ranges::find(options, press.text, &YarvelOption::text);
    if (pressed != options.end()) optionPressed(pressed - options.begin());
}

void AnswerFlow::optionPressed(std::size_t slot) {
    const TableQuestion& question = status_.question;
    const std::string text = parts_.options.texts()[slot];
    recordPress(text);
    disableOptionInput();
    if (!currentGame()) return;
    reportAdClick(text);
    if (question.extraQuestionType == "false" && !isInTheGame()) return;

    forgetEarlyReveal();
    kickOutCountdown_ = kKickOutCounter;
    secondChanceActive_ = false;
    playEffect("sounds/YQ_SD_Questionnaire_AnswerButton_Tap_v3.mp3");
    parts_.timer.markAnswer();
    parts_.options.markPressed(slot);
    parts_.powerUpLayer->optionpressed();
    controller().questions().selectAnswer(text, question.questionId);
    if (isRelearning()) continueRelearning();
}

void AnswerFlow::recordPress(const std::string& text) {
    const std::string& questionId = status_.question.questionId;
    StoredPress{text, questionId}.store();
    if (std::ranges::count(offlineAnswers_, questionId, &YarvelSelectAnswerInfoStruct::questionId) == 0) {
        offlineAnswers_.push_back({text, questionId});
    }
}

void AnswerFlow::sendOfflineAnswers() {
    if (offlineAnswers_.empty()) return;
    controller().table().sendOfflineAnswerList(controller().table().currentTableId(),
                                               std::exchange(offlineAnswers_, {}));
}

void AnswerFlow::reportAdClick(const std::string& text) {
    const auto ad = readyAdvertisement(status_.question);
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
    secondChanceActive_ = false;
    controller().configuring().syncServerTime();
    parts_.timer.stop();
    parts_.board.dropAwaitedAudio();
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
    // Everybody has answered, but who has taken their answer back gets the rest of the time.
    if (!secondChanceActive_) stopTimer();
}

void AnswerFlow::handleRoundResult(const YarvelRoundResults& rows) {
    Verdict verdict = Verdict::NotAnswered;
    for (const YarvelRoundResult& row : rows) {
        parts_.players.showRoundResult(row);
        if (!isOwnPlayer(row.player.id)) continue;
        verdict = readVerdict(row.answerCorrect);
        if (myStatus() == STATUS_PLAYING && completesPenaltyWord(row.yarvel)) currentGame()->setMyStatus(STATUS_YARVEL);
    }
    updateAnswerStatus(verdict);
    parts_.powerUpLayer->disablePowerUps();
    stopTimer();
}

void AnswerFlow::handleTournamentRoundResult(const YarvelTournamentRoundResult& result) {
    parts_.modeStrip.UpdateTournamentData(result);
    if (isTournament() && !result.timeLeft.empty()) parts_.header.setTitle(result.timeLeft);
    if (result.miniLeaderboard) parts_.miniLeaderboard->setList(*result.miniLeaderboard);
    if (parts_.board.node().isVisible()) updateTournamentAnswerStatus(result);
    parts_.powerUpLayer->disablePowerUps();
}

void AnswerFlow::updateAnswerStatusEarly() {
    const std::string& correctAnswer = status_.question.correctAnswer;
    earlyAnswerStatusShown_ = true;
    parts_.powerUpLayer->disablePowerUps();  // there is no second chance once the answer is known
    reveal(judgeAnswer(parts_.options.pressedText(), correctAnswer), correctAnswer);
}

// After an early reveal this only lets its options slide out, if their moment has not passed.
void AnswerFlow::updateAnswerStatus(Verdict verdict) {
    if (!std::exchange(earlyAnswerStatusShown_, false)) reveal(verdict, status_.question.correctAnswer);
    playerIsYarvel_ = parts_.players.isOwnPlayerOut();
}

void AnswerFlow::updateTournamentAnswerStatus(const YarvelTournamentRoundResult& result) {
    if (std::exchange(earlyAnswerStatusShown_, false)) return parts_.options.slideOutAnswerAndBoard();
    const Verdict verdict = result.playerResult ? readVerdict(result.playerResult->answerCorrect)
                                                : judgeAnswer(parts_.options.pressedText(), result.correctAnswer);
    reveal(verdict, result.correctAnswer);
}

void AnswerFlow::reveal(Verdict verdict, const std::string& correctAnswer) {
    notAnswered_ = verdict == Verdict::NotAnswered;
    if (!playerIsYarvel_) parts_.options.recolourOthers(correctAnswer);
    parts_.options.animateAnswerFeedback(verdict, correctAnswer);
}

// False for somebody of whom no answer was expected.
bool AnswerFlow::countMiss() {
    if (!isInTheGame()) return false;
    parts_.board.setTimedOut(true);
    if (--kickOutCountdown_ == 0) {
        warnPlayer("You will be kicked out if you do not answer the question next time");
    }
    return true;
}

void AnswerFlow::powerUpClicked(const std::string& name) {
    if (parts_.options.texts().empty()) {
        earlyPowerUps_.push_back(name);
    } else {
        applyPowerUp(name);
    }
    if (const auto* game = currentGame()) {
        controller().inventory().notifyPowerUpUsed(game->getTableId(), name);
        controller().chat().sendGameMessage(ownAddress(), "//" + name, game->getTableId());
    }
}

void AnswerFlow::applyPowerUp(const std::string& name) {
    if (name == kFiftyFifty) fiftyfiftyClicked();
    if (name == kSecondChance) secondChanceClicked();
    if (name == kPublicPoll) publicPollClicked();
}

void AnswerFlow::fiftyfiftyClicked() {
    for (const std::size_t slot : drawFiftyFifty(parts_.options.texts(), status_.question.correctAnswer)) {
        parts_.options.dim(slot);
    }
}

void AnswerFlow::secondChanceClicked() {
    secondChanceActive_ = true;
    parts_.options.takePressBack();
}

void AnswerFlow::publicPollClicked() { parts_.options.markPolled(status_.question.polledAnswer); }
