#include "play/question_flow.h"

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/content/content_files.h"
#include "controller/content/native_ads.h"
#include "controller/content/question_media.h"
#include "controller/economy/inventory.h"
#include "controller/game_controller.h"
#include "controller/play/questions.h"
#include "platform/device/game_helper.h"
#include "platform/log.h"
#include "platform/settings_keys.h"
#include "play/notices.h"
#include "widgets/errands/reports.h"
#include "widgets/kit.h"
#include "widgets/players/current_game.h"

using namespace engine;

namespace {

constexpr char kOptionsTimer[] = "showDelayedOptions";
constexpr float kOptionsDelay = 0.5f;
constexpr char kLiked[] = "1";

void reportThemeImpressions() {
    if (controller().screen().isCloudsThemeApplied()) reportImpression("cloudsTheme");
    if (controller().screen().isBackgroundThemeApplied()) reportImpression("backGroundTheme");
}

// Returns the advertisement that replaces the question. Returns nullopt if this is an ordinary question or the
// advertisement is not ready.
std::optional<quobi::FacebookNativeAd> readyAdvertisement(const TableQuestion& question) {
    if (question.extraQuestionType != "ad" || !currentGame()) return std::nullopt;
    const std::string key = controller().nativeAds().nativeAdPlacement();
    quobi::FacebookNativeAd ad = controller().nativeAds().getNativeAdForKey(key);
    if (ad.error || !controller().nativeAds().isAdCoverDownloadedForKey(key)) return std::nullopt;
    return ad;
}

}  // namespace

QuestionFlow::QuestionFlow(PlayParts& parts, PlayStatus& status, AnswerFlow& answers)
    : parts_(parts), status_(status), answers_(answers) {
    parts.board.audioCame = [this](std::string_view bytes) { parts_.sound.playQuestionAudio(bytes); };
    parts.options.slidOut = [this] { askForRating(); };
    parts.feedback.liked = [this] { sendLike(); };
    parts.feedback.shared = [this] { sendShare(); };
    parts.feedback.timeOver = [] {
        if (!controller().me().isOnline()) controller().questions().feedNextQuestionInQueue();
    };
    parts.feedback.fadedOut = [this] { resetButtons(); };
}

void QuestionFlow::handleQuestionReceived(const YarvelQuestion& question) {
    ++questionCounter_;
    settings().setInt(keys::kQuestionsPerSession, settings().getInt(keys::kQuestionsPerSession) + questionCounter_);
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, kPlayLogTag, "Question %d: %s", question.questionNumber,
                                        question.question.c_str());
    ask(asTableQuestion(question), kOptionsDelay);
    controller().questions().erasefromQuestionQueue(question.question);
}

void QuestionFlow::resumeQuestion(const TableQuestion& question) {
    ask(question, 0);
    // Notifies the server again about used power-ups that it has missed. This must happen before the options appear in
    // the next frame, because the player's answer is sent again then. The server accepts a changed answer only if it
    // knows that the player has used the second chance.
    for (const std::string& used : status_.moves.powerUps()) controller().inventory().repeatUseIfMissed(used);
}

void QuestionFlow::ask(const TableQuestion& question, float optionsDelay) {
    take(question);
    showQuestion();
    if (status_.resultLayer) return;
    parts_.header.setTitle(inCapitals(question.questionTopic));
    parts_.timer.setDeadline(question.questionUtcTimeout, question.questionTotalTimeout);
    parts_.layer.scheduleOnce(kOptionsTimer, optionsDelay, [this] { showDelayedOptions(); });
}

void QuestionFlow::take(const TableQuestion& question) {
    status_.question = question;
    // If the advertisement is not ready now, the question is shown instead.
    status_.advertisement = readyAdvertisement(question);
    if (question.questionId.empty() || question.questionId != status_.notes.questionId) {
        status_.notes = {.questionId = question.questionId};
        parts_.board.endMedia();
    }
    status_.moves.turnTo(question.questionId);
    // Keeps the known question number if `question` has none. The number can be missing when the player returns to an
    // open question.
    if (question.questionNumber > 0) status_.notes.number = question.questionNumber;
}

void QuestionFlow::resumeFeedback(const TableQuestion& question) {
    take(question);
    status_.question.questionType = "text";  // the picture or sound must not start again
    showQuestion();
    askForRating();
}

void QuestionFlow::cancelDelayedOptions() { parts_.layer.unschedule(kOptionsTimer); }

void QuestionFlow::bringDelayedOptions() {
    if (!parts_.layer.isScheduled(kOptionsTimer)) return;
    cancelDelayedOptions();
    showDelayedOptions();
}

void QuestionFlow::showQuestion() {
    if (status_.resultLayer) return;
    reportThemeImpressions();
    showQuestionNumber();

    if (auto* others = parts_.players.pageView()) others->resetAllOverlays();
    parts_.layer.stopActions();
    resetButtons();
    parts_.sound.beginQuestion();
    GameHelper::getInstance()->playVibration();
    answers_.offerPowerUps();
    parts_.board.hideWaiting();
    parts_.board.popIn();
    showContent();
}

void QuestionFlow::showQuestionNumber() {
    const std::int64_t number = status_.notes.number;
    const std::int64_t last = controller().table().getMaxNumberOfQuestionsInRound();
    const auto ofAll = [last](std::int64_t n) { return std::to_string(n) + "/" + std::to_string(last); };
    const bool isKnown = number > 0;
    nextQuestionLoadingText_ = isKnown && number < last ? "Loading..  " + ofAll(number + 1) : "Loading...";
    if (isKnown && !isTournament() && !isExtraQuestion(status_.question)) {
        parts_.header.showCounter(ofAll(number));
    } else {
        parts_.header.hideCounter();
    }
}

void QuestionFlow::showContent() {
    const TableQuestion& question = status_.question;
    if (const auto& ad = status_.advertisement) {
        controller().nativeAds().logAdImpressionFor(*ad);
        return parts_.board.showAdvertisement(*ad);
    }

    if (question.questionType == "image") {
        parts_.board.showPicture(question.questionText, question.questionLink);
    } else if (question.questionType == "audio") {
        parts_.board.showAudio(question.questionText, question.questionLink);
    } else if (question.questionType == "video") {
        parts_.board.showVideoStill(question.questionText, question.questionLink);
        playVideo();
    } else {
        parts_.board.showText(question.questionText);
    }

    if (!question.questionClass.empty()) {
        const LegendStruct legend = controller().contentFiles().getLegendInfoFor(question.questionClass);
        if (legend.status.empty() && !legend.pictureUrl.empty()) parts_.board.showLegend(legend.pictureUrl);
    }
    parts_.modeStrip.beginQuestion();
}

// Plays the video only once. When the question is shown again, the first playback may still be open.
void QuestionFlow::playVideo() {
    const std::string& video = status_.question.questionVideoLink;
    if (settings().getText(keys::kVideoLoaded) == video || !controller().questionMedia().findVideoInMapAndStauts(video))
        return;
    parts_.board.playVideo(video);
    settings().setText(keys::kVideoLoaded, video);
}

void QuestionFlow::showDelayedOptions() {
    if (!isRelearning()) parts_.timer.startTimer();
    const TableQuestion& question = status_.question;
    const auto& ad = status_.advertisement;
    const auto options = ad ? advertisementOptions(ad->callToAction, question.alternateOptions) : question.options;
    if (options.empty()) return;
    answers_.showOptions(arrangeOptions(options, {question.correctAnswer, question.polledAnswer},
                                        static_cast<std::uint32_t>(controller().config().secondsNow())));
}

void QuestionFlow::resetButtons() {
    if (status_.resultLayer) return;
    cancelDelayedOptions();
    parts_.board.showWaiting(nextQuestionLoadingText_);
    parts_.board.reset();
    parts_.header.setTitle("LOADING ...");
    parts_.miniLeaderboard->setVisible(false);
    // Hides the power-ups, because a tap would waste one while there is no question.
    parts_.powerUpLayer->setVisible(false);
    parts_.timer.reset();
    parts_.sound.stopQuestionAudio();
    parts_.options.reset();
    parts_.feedback.reset();
    answers_.beginQuestion();
    const auto* game = currentGame();
    if (game && game->getGameState() == TABLE_ROUND_RESULT) parts_.board.vanish();
}

void QuestionFlow::askForRating() {
    if (answers_.hasMissesLeft() && !isTournament()) parts_.header.setTitle("RATE THE QUESTION");
    showQuestionFeedBackUI();
}

void QuestionFlow::showQuestionFeedBackUI() {
    status_.stage = QuestionStage::Rated;
    parts_.board.setTimedOut(false);
    parts_.options.hideNotice();
    parts_.powerUpLayer->setVisible(false);
    if (isTournament()) return parts_.miniLeaderboard->setVisible(true);

    parts_.header.hideCounter();
    parts_.feedback.show(controller().me().isLoggedInViaFacebook() && status_.question.questionPostable == "true");
    showFastestPlayer();
}

void QuestionFlow::showFastestPlayer() {
    const std::string& playerId = status_.notes.fastestPlayer;
    if (playerId.empty() || playerId == "false") return;
    const auto* game = currentGame();
    const auto fastest = game ? game->getPlayerInfoForId(playerId) : nullptr;
    parts_.feedback.showFastestPlayer(playerId, fastest ? fastest->playerName : "");
}

void QuestionFlow::sendLike() const {
    const auto* game = currentGame();
    if (game) controller().table().sendFeedback(game->getTableId(), status_.question.questionId, kLiked);
}

void QuestionFlow::sendShare() const {
    if (currentGame()) controller().table().sendScreenShotQuestionId(status_.question.questionId);
}
