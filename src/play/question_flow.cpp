#include "play/question_flow.h"

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/content/fact_and_legend_files.h"
#include "controller/content/native_ads.h"
#include "controller/content/question_media.h"
#include "controller/economy/inventory.h"
#include "controller/game_controller.h"
#include "controller/play/questions.h"
#include "platform/device/game_helper.h"
#include "platform/log.h"
#include "platform/settings_keys.h"
#include "play/notices.h"
#include "widgets/actions/reports.h"
#include "widgets/kit.h"
#include "widgets/players/current_game.h"

using namespace engine;

namespace {

constexpr char kOptionsTimer[] = "showDelayedOptions";
constexpr float kOptionsDelay = 0.5f;
constexpr char kLiked[] = "1";

// TABLE_ASK_QUESTION and TABLE_QUESTION_FEEDBACK occur only if the player has joined the table, or returned to it,
// while no question was open. A player who has left the table gets no further question.
constexpr bool isBetweenQuestions(TableState state) {
    return state == TABLE_ASK_QUESTION || state == TABLE_QUESTION_FEEDBACK || state == TABLE_ROUND_RESULT ||
           state == TABLE_DESTROYED;
}

void reportThemeImpressions() {
    if (controller().screen().hasSponsorClouds()) reportImpression("cloudsTheme");
    if (controller().screen().hasSponsorBackground()) reportImpression("backGroundTheme");
}

// Returns the advertisement that replaces the question. Returns nullopt if the question is not an advertisement, or if
// the advertisement is not ready.
std::optional<quobi::FacebookNativeAd> readyAdvertisement(const TableQuestion& question) {
    if (question.extraQuestionType != "ad" || !currentGame()) return std::nullopt;
    const std::string key = controller().nativeAds().nativeAdPlacementId();
    quobi::FacebookNativeAd ad = controller().nativeAds().getNativeAdForKey(key);
    if (ad.error || !controller().nativeAds().isAdCoverDownloadedForKey(key)) return std::nullopt;
    return ad;
}

}  // namespace

QuestionFlow::QuestionFlow(PlaySceneWidgets& sceneWidgets, PlaySceneState& sceneState, AnswerFlow& answerFlow)
    : sceneWidgets_(sceneWidgets), sceneState_(sceneState), answerFlow_(answerFlow) {
    sceneWidgets.board.onAudioLoaded = [this](std::string_view bytes) { sceneWidgets_.sound.playQuestionAudio(bytes); };
    sceneWidgets.options.onSlidOut = [this] { askForRating(); };
    sceneWidgets.feedback.onLiked = [this] { sendLike(); };
    sceneWidgets.feedback.onShared = [this] { sendShare(); };
    sceneWidgets.feedback.onTimeOver = [] {
        if (!controller().me().isOnline()) controller().questions().feedNextQuestionInQueue();
    };
    sceneWidgets.feedback.onFadedOut = [this] { resetButtons(); };
}

void QuestionFlow::handleQuestionReceived(const YarvelQuestion& question) {
    ++questionCounter_;
    settings().setInt(keys::kQuestionsPerSession, settings().getInt(keys::kQuestionsPerSession) + questionCounter_);
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, kPlayLogTag, "Question %d: %s", question.questionNumber,
                                        question.question.c_str());
    startQuestion(makeTableQuestion(question), kOptionsDelay);
    controller().questions().erasefromQuestionQueue(question.question);
}

void QuestionFlow::resumeQuestion(const TableQuestion& question) {
    startQuestion(question, 0);
    // Notifies the server again about used power-ups that it has missed. This must happen before the options appear,
    // because the player's answer is sent again then. The server accepts a changed answer only if it knows that the
    // player has used the second chance.
    for (const std::string& used : sceneState_.playerActions.usedPowerUps())
        controller().inventory().resendMissedPowerUpUse(used);
}

void QuestionFlow::startQuestion(const TableQuestion& question, float optionsDelaySeconds) {
    setCurrentQuestion(question);
    showQuestion();
    if (sceneState_.resultLayer) return;
    sceneWidgets_.header.setTitle(toUpperCase(question.questionTopic));
    sceneWidgets_.timer.setDeadline(question.questionUtcTimeout, question.questionTotalTimeout);
    sceneWidgets_.layer.scheduleOnce(kOptionsTimer, optionsDelaySeconds, [this] { showDelayedOptions(); });
}

void QuestionFlow::setCurrentQuestion(const TableQuestion& question) {
    sceneState_.question = question;
    // If the advertisement is not ready now, the question is shown instead.
    sceneState_.advertisement = readyAdvertisement(question);
    if (question.questionId.empty() || question.questionId != sceneState_.questionDetails.questionId) {
        sceneState_.questionDetails = {.questionId = question.questionId};
        sceneWidgets_.board.stopMedia();
    }
    sceneState_.playerActions.loadForQuestion(question.questionId);
    // Keeps the known question number if `question` has none. The number can be missing when the player returns to an
    // open question.
    if (question.questionNumber > 0) sceneState_.questionDetails.number = question.questionNumber;
}

void QuestionFlow::resumeFeedback(const TableQuestion& question) {
    setCurrentQuestion(question);
    sceneState_.question.questionType = "text";  // does not load the question's picture, sound or video
    showQuestion();
    sceneWidgets_.timer.showExpired();
    askForRating();
}

void QuestionFlow::cancelDelayedOptions() { sceneWidgets_.layer.unschedule(kOptionsTimer); }

void QuestionFlow::showDelayedOptionsNow() {
    if (!sceneWidgets_.layer.isScheduled(kOptionsTimer)) return;
    cancelDelayedOptions();
    showDelayedOptions();
}

void QuestionFlow::showQuestion() {
    if (sceneState_.resultLayer) return;
    reportThemeImpressions();
    showQuestionNumber();

    if (auto* others = sceneWidgets_.players.playersPageView()) others->resetAllOverlays();
    sceneWidgets_.layer.stopActions();
    resetButtons();
    sceneWidgets_.sound.startQuestionMusic();
    GameHelper::getInstance()->playVibration();
    answerFlow_.showPowerUps();
    sceneWidgets_.board.hideWaitingText();
    sceneWidgets_.board.popIn();
    showQuestionContent();
}

void QuestionFlow::showQuestionNumber() {
    const std::int64_t number = sceneState_.questionDetails.number;
    const std::int64_t last = controller().table().getMaxNumberOfQuestionsInRound();
    const auto ofAll = [last](std::int64_t n) { return std::to_string(n) + "/" + std::to_string(last); };
    const bool isKnown = number > 0;
    nextQuestionLoadingText_ = isKnown && number < last ? "Loading..  " + ofAll(number + 1) : "Loading...";
    if (isKnown && !isTournament() && !isExtraQuestion(sceneState_.question)) {
        sceneWidgets_.header.showQuestionCounter(ofAll(number));
    } else {
        sceneWidgets_.header.hideQuestionCounter();
    }
}

void QuestionFlow::showQuestionContent() {
    const TableQuestion& question = sceneState_.question;
    if (const auto& ad = sceneState_.advertisement) {
        controller().nativeAds().logAdImpressionFor(*ad);
        return sceneWidgets_.board.showAdvertisement(*ad);
    }

    if (question.questionType == "image") {
        sceneWidgets_.board.showPicture(question.questionText, question.questionLink);
    } else if (question.questionType == "audio") {
        sceneWidgets_.board.showAudio(question.questionText, question.questionLink);
    } else if (question.questionType == "video") {
        sceneWidgets_.board.showVideoPreview(question.questionText, question.questionLink);
        playVideo();
    } else {
        sceneWidgets_.board.showText(question.questionText);
    }

    if (!question.questionClass.empty()) {
        const LegendStruct legend = controller().factAndLegendFiles().getLegendInfoFor(question.questionClass);
        if (legend.status.empty() && !legend.pictureUrl.empty()) sceneWidgets_.board.showLegend(legend.pictureUrl);
    }
    sceneWidgets_.gameModeStrip.showAndAnimateBanner();
}

// While the scene is open, does not play the same video twice in a row. When a question is shown again, its video may
// still be open.
void QuestionFlow::playVideo() {
    const std::string& video = sceneState_.question.questionVideoLink;
    if (settings().getText(keys::kVideoLoaded) == video || !controller().questionMedia().findVideoInMapAndStauts(video))
        return;
    sceneWidgets_.board.playVideo(video);
    settings().setText(keys::kVideoLoaded, video);
}

void QuestionFlow::showDelayedOptions() {
    if (!isRelearningGame()) sceneWidgets_.timer.startTimer();
    const TableQuestion& question = sceneState_.question;
    const auto& ad = sceneState_.advertisement;
    const auto options = ad ? makeAdvertisementOptions(ad->callToAction, question.alternateOptions) : question.options;
    if (options.empty()) return;
    // The order stays the same when the question is shown again. It may differ in other games, so that players do not
    // learn the position of the correct answer.
    const std::string key = controller().table().currentTableId() + question.questionId + question.questionText;
    const auto seed = static_cast<std::uint32_t>(std::hash<std::string>{}(key));
    answerFlow_.showOptions(arrangeOptions(options, {question.correctAnswer, question.polledAnswer}, seed));
}

void QuestionFlow::resetButtons() {
    if (sceneState_.resultLayer) return;
    cancelDelayedOptions();
    sceneWidgets_.board.showWaitingText(nextQuestionLoadingText_);
    sceneWidgets_.board.reset();
    sceneWidgets_.header.setTitle("LOADING ...");
    sceneWidgets_.miniLeaderboard->setVisible(false);
    // Hides the power-ups, because a tap would waste one while there is no question.
    sceneWidgets_.powerUpLayer->setVisible(false);
    sceneWidgets_.timer.reset();
    sceneWidgets_.sound.stopQuestionAudio();
    sceneWidgets_.options.reset();
    sceneWidgets_.feedback.reset();
    answerFlow_.resetForNextQuestion();
    if (const auto* game = currentGame(); game && isBetweenQuestions(game->getGameState())) sceneWidgets_.board.hide();
}

void QuestionFlow::askForRating() {
    if (answerFlow_.canMissAnotherQuestion() && !isTournament()) sceneWidgets_.header.setTitle("RATE THE QUESTION");
    showQuestionFeedBackUI();
}

void QuestionFlow::showQuestionFeedBackUI() {
    sceneState_.stage = QuestionStage::Feedback;
    sceneWidgets_.board.setTimedOut(false);
    sceneWidgets_.options.hideSpectatorNotice();
    sceneWidgets_.powerUpLayer->setVisible(false);
    if (isTournament()) return sceneWidgets_.miniLeaderboard->setVisible(true);

    sceneWidgets_.header.hideQuestionCounter();
    sceneWidgets_.feedback.show(controller().me().isLoggedInViaFacebook() &&
                                sceneState_.question.questionPostable == "true");
    showFastestPlayer();
}

void QuestionFlow::showFastestPlayer() {
    const std::string& playerId = sceneState_.questionDetails.fastestPlayerId;
    if (playerId.empty() || playerId == "false") return;
    const auto* game = currentGame();
    const auto fastest = game ? game->getPlayerInfoForId(playerId) : nullptr;
    sceneWidgets_.feedback.showFastestPlayer(playerId, fastest ? fastest->playerName : "");
}

void QuestionFlow::sendLike() const {
    const auto* game = currentGame();
    if (game) controller().table().sendFeedback(game->getTableId(), sceneState_.question.questionId, kLiked);
}

void QuestionFlow::sendShare() const {
    if (currentGame()) controller().table().sendScreenShotQuestionId(sceneState_.question.questionId);
}
