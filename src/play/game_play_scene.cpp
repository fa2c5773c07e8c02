/*
 * Runs the screen on which a game is played, from entering the stage to the result and the way
 * back to the lobby. onEnterStage() builds the sound, the clouds and the header, and beginPlay()
 * then adds RunningGame, which holds the flows, the widgets and the state they share. Single
 * events reach applyAnimatedMoves(), which passes them on, while setYarvelGame() and
 * showCurrentTableState() rebuild the view from the state of the whole table. Both paths can end
 * in showWinner(). Its result layer tells the other methods that the result is shown.
 */
#include "play/game_play_scene.h"

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/content/native_ads.h"
#include "controller/content/question_media.h"
#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "controller/overlays/banners.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/party.h"
#include "controller/play/seat_manager.h"
#include "controller/screens/main_layer_z.h"
#include "platform/device/device_helper.h"
#include "platform/settings_keys.h"
#include "platform/text/read_number.h"
#include "play/backdrop.h"
#include "play/notices.h"
#include "play/question_flow.h"
#include "results/result_layer.h"
#include "widgets/actions/reports.h"
#include "widgets/kit.h"
#include "widgets/panels/achievement_banner.h"
#include "widgets/players/current_game.h"
#include "widgets/scenery/cloud_curtain.h"
#include "widgets/web/web_view_layer.h"

using namespace engine;

namespace {

// The table is asked for events about ten times a second.
constexpr float kEventInterval = 0.1f;
constexpr std::uint64_t kEventDelayAfterQuestion = 2000;  // in milliseconds; gives the options time to appear
constexpr int kLeaveMessageSeconds = 8;
// Longer than the 8 seconds of the message, so the message can run out before the lobby opens.
constexpr float kLongestLeaveSeconds = 10;
// If a game is over when the server describes its table, the players of this game receive the result within this time.
constexpr float kMaxSecondsUntilResult = 1;

void partyInfoCallback() {
    playTapSound();
    controller().party().partyInfoDialog();
}

}  // namespace

// Everything that exists only while a game can be played. The order of the members matters: the
// widgets and the state come first because both flows are built from them, and the question flow
// also needs the answer flow. The scene's sound_ and header_ must exist before this is built,
// because the constructor dereferences them.
struct GamePlayScene::RunningGame {
    explicit RunningGame(GamePlayScene& scene)
        : sceneWidgets(scene, scene.layout_, scene.backdrop_->road(), *scene.header_, *scene.sound_) {
        // The callback keeps the address of this object, so a RunningGame must not be copied or
        // moved. The scene holds it through a pointer for its whole life.
        sceneWidgets.players.isResultShown = [this] { return sceneState.resultLayer != nullptr; };
    }

    PlaySceneState sceneState;
    PlaySceneWidgets sceneWidgets;
    AnswerFlow answerFlow{sceneWidgets, sceneState};
    QuestionFlow questionFlow{sceneWidgets, sceneState, answerFlow};
};

Ref<Scene> GamePlayScene::createScene() { return create<Scene>(create<GamePlayScene>()); }

// The screen is measured once, here. layout_ is const, so the positions derived from it stay the
// same for the life of the scene.
GamePlayScene::GamePlayScene()
    : layout_(visibleSize(), safeAreaTopInset()), backdrop_(std::make_unique<Backdrop>(*this)) {}

// Defined here and not in the header, because the unique_ptr members can only be destroyed where
// their types are complete.
GamePlayScene::~GamePlayScene() = default;

// Prepares the stage in a fixed order: sound and header must exist before beginPlay(), which hands
// them to the widgets, and so must the clouds, which beginPlay() opens.
void GamePlayScene::onEnterStage() {
    // A repeated call would build a second sound, header and set of clouds.
    if (isOnStage()) return;
    Layer::onEnterStage();
    sound_ = std::make_unique<GameSound>(*this);
    cloudCurtain_ = put(*this, create<CloudCurtain>(), {}, main_layer_z::kClouds);
    showHeaderElements();
    addBackKeyListener(*this, [this] { backButton(); });
    if (controller().me().isLoggedIn()) {
        beginPlay();
    } else {
        // beginPlay() is called after the next login.
        controller().navigation().showNetworkRetryDialog();
    }
}

void GamePlayScene::showHeaderElements() {
    header_ = std::make_unique<PlayHeader>(*this);
    header_->onSoundTapped = [this] { soundCallback(false); };
    header_->onBackTapped = [this] { backCallback(); };
    header_->onPartyInfoTapped = partyInfoCallback;
}

// Builds the running game and connects it to the controller. It also works without a current game:
// the scene then gets the default theme and shows no table until events arrive.
void GamePlayScene::beginPlay() {
    const YarvelGame* game = currentGame();
    // The player is already at this table, so the tournament banner with its entry key is removed
    // before the remaining banners are shown.
    if (game) controller().banners().remove(Banner::Kind::Tournament, game->getEntryKey());
    controller().banners().showPersistingNotifications();
    runningGame_ = std::make_unique<RunningGame>(*this);
    runningGame_->sceneWidgets.board.onSpeakerTapped = [this] { soundCallback(true); };
    controller().screen().setHandler(this);
    sound_->startMusic();
    backdrop_->changeGameplayTheme(game ? game->theme() : TableTheme{});
    if (game) {
        // The player's actions are matched to this table before setYarvelGame() shows its state.
        runningGame_->sceneState.playerActions.resetUnlessSameGame(game->getTableId(), game->hasJoinedRunningGame());
        setYarvelGame(*game);
    }
    addOfflineLayer();
    // The timer starts after the current state has been shown, so later events are applied on top
    // of it.
    schedule(&GamePlayScene::scheduleGameUpdate, kEventInterval);
    // Shows clouds that move off the screen. The action runs later in this frame. If onPlaySceneReady() shows a
    // question that is already open, this cancels the action, and the clouds do not appear.
    run(call([this] { animateOutTransitionalClouds(0.5); }));
    controller().navigation().onPlaySceneReady();
    controller().nativeAds().getFacebookNativeAdForKey(controller().nativeAds().nativeAdPlacementId());
}

// Adds a hidden bar at the top edge, which showOrHideOffLineLayer() switches on and off. The text
// is centred in the part below the notch: with an inset of 45, 80 of the 125 units remain and the
// text is at y = 40.
void GamePlayScene::addOfflineLayer() {
    const Size size{width(), 125};
    offlineLayer_ = put(*this, create<ColorLayer>(colors::black, size), {0, height() - size.height}, play_z::kOffline);
    const float underNotch = size.height - safeAreaTopInset();
    put(*offlineLayer_, makeLabel("YOU ARE OFFLINE!!!!", fonts::kBold, 22), {width() / 2, underNotch / 2});
    offlineLayer_->setVisible(false);
}

// Ends the game on screen. Actions and timers stop first, so that none of them runs after
// runningGame_ has become null. sound_ and header_ stay until the next onEnterStage() replaces
// them.
void GamePlayScene::onLeaveStage() {
    if (!isOnStage()) return;
    stopActions();
    unscheduleAll();
    stopMusic();
    // This is what silences the game's music, because GameSound plays it as an effect.
    stopAllEffects();
    controller().dialogs().resetPopUpWhenSwitchingScenes();
    controller().screen().setHandler(nullptr);
    controller().panels().removeAllLayerPtrs();

    // The nodes leave the scene while the widgets and flows still exist. Only then are those
    // destroyed.
    removeAllChildren();
    runningGame_.reset();
    settings().setText(keys::kVideoLoaded, "");
    controller().questionMedia().removeAllVideosFromMap();
    Layer::onLeaveStage();
}

// Handles both sound buttons. Each tap switches all sound, so the header's icon and the speaker on
// the board are both updated, whichever was tapped.
void GamePlayScene::soundCallback(bool fromSpeaker) {
    const bool on = sound_->soundCallback();
    // The speaker button is shown with audio questions. The music would cover the sound of the question.
    if (on && fromSpeaker) sound_->stopMusic();
    header_->updateSoundIcon();
    if (runningGame_) runningGame_->sceneWidgets.board.showSoundState(on);
}

// The header's button gives a tap sound. The back key calls backButton() directly and stays
// silent.
void GamePlayScene::backCallback() {
    playTapSound();
    backButton();
}

// Asks before quitting, except while leaveTable() is waiting for the result. A second press then
// opens the lobby at once, by scheduling the waiting change again with a delay of 0.
void GamePlayScene::backButton() {
    // A player who has already quit does not have to wait for the result.
    if (isScheduled(&GamePlayScene::goToGameSelectionScheduler))
        return scheduleOnce(&GamePlayScene::goToGameSelectionScheduler, 0);
    // Evaluated later, when the scene may be gone or another table may be shown. The weak pointer
    // is tested first, so the other two checks run only with a living scene.
    const auto isPlaying = [scene = Weak<GamePlayScene>(this), isThere = controller().table().makeSameTableCheck()] {
        return scene && !scene->isResultShown() && isThere();
    };
    controller().dialogs().askToQuit([this] { leaveTable(); }, isPlaying);
}

// Leaves the table but stays on this screen for up to 10 seconds, so that a result can still be
// shown. showWinner() and setYarvelGame() cancel the change to the lobby.
void GamePlayScene::leaveTable() {
    playTapSound();
    // If there is no table to leave, the lobby opens immediately.
    const bool isAtTable = currentGame() != nullptr;
    // isAtTable is read before this call, so it does not depend on what leaving does to the
    // current game.
    controller().seatManager().leaveShownTableIfAny();
    if (!isAtTable) return goToGameSelectionScheduler();
    scheduleOnce(&GamePlayScene::goToGameSelectionScheduler, kLongestLeaveSeconds);
    const std::string& message = controller().config().configValues().ingameLeaveMessage;
    controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Message, message, kLeaveMessageSeconds);
    reportRoundComplete();
}

void GamePlayScene::goToGameSelectionScheduler() { controller().navigation().goBackToGameSelection(); }

void GamePlayScene::updateGame() { controller().table().applyIncomingNetworkEvent(); }

// Passes one event to the part of the scene that shows it. It needs runningGame_, which is why
// beginPlay() sets this scene as the handler only after creating it. Where a case uses the
// payload, a payload of another type is skipped.
void GamePlayScene::applyAnimatedMoves(const YarvelAnimations& event) {
    const TableEventPayload& payload = event.payload;
    PlayersAtTable& players = runningGame_->sceneWidgets.players;
    switch (event.eventCode) {
        case UiEvent::Question:
            // Holds back the events that follow, for example a quick answer, until the options can
            // be seen. 2000 ms are about 20 ticks of the event timer.
            controller().table().delayIncomingEvents(kEventDelayAfterQuestion);
            if (const auto question = payload.as<YarvelQuestion>())
                runningGame_->questionFlow.handleQuestionReceived(*question);
            break;
        case UiEvent::Answer:
            if (const auto answer = payload.as<YarvelAnswer>())
                runningGame_->answerFlow.handleAnswerResponseReceived(*answer);
            break;
        case UiEvent::TableShown:
            showCurrentTableState();
            break;
        case UiEvent::RoundResult:
            // The result can arrive while the options are still held back. They are shown first,
            // so that the result has options to refer to.
            runningGame_->questionFlow.showDelayedOptionsNow();
            if (const auto result = payload.as<YarvelRoundResultStruct>())
                runningGame_->answerFlow.handleRoundResult(*result);
            break;
        case UiEvent::TournamentRoundResult:
            runningGame_->questionFlow.showDelayedOptionsNow();
            if (const auto result = payload.as<YarvelTournamentRoundResult>()) {
                runningGame_->answerFlow.handleTournamentRoundResult(*result);
            }
            break;
        case UiEvent::GameResult:
            if (const auto result = payload.as<YarvelGameResult>()) showWinner(*result);
            break;
        case UiEvent::GameInfo:
            controller().navigation().goBackToGameSelectionAndPlayAgain();
            break;
        case UiEvent::PlayerJoined:
            if (const auto player = payload.as<YarvelPlayer>()) players.handleNewPlayerJoined(*player);
            break;
        case UiEvent::PlayerLeft:
            if (const auto leave = payload.as<CPPLeaveTableReceived>()) players.handlePlayerLeft(leave->leave);
            break;
        // Ignores the events of the lobby.
        default:
            break;
    }
}

// Rebuilds the view from the state of the table alone, without the events that led to it. The
// comparisons with <= and < rely on the order of the TableState values, so a new state must be
// placed where both give the right answer.
void GamePlayScene::showCurrentTableState() {
    const YarvelGame* game = currentGame();
    if (!game) return;
    const TableState state = game->getGameState();
    if (state <= TABLE_FINAL_CATEGORIES) return controller().navigation().showParallaxScene();
    if (state < TABLE_GAME_RESULT) removeResultLayer();
    // A question without text counts as not open. The code then goes on as if between two
    // questions and stops the media.
    if (state == TABLE_QUESTION && !game->question().questionText.empty()) {
        return runningGame_->questionFlow.resumeQuestion(game->question());
    }
    runningGame_->sceneWidgets.board.stopMedia();  // no question is open
    if (state == TABLE_QUESTION_FEEDBACK) runningGame_->questionFlow.resumeFeedback(game->question());
    // A tournament or a relearning game is followed by no other game, so the player waits here for the result.
    if (state == TABLE_RESULTS && hasOpponents())
        scheduleOnce(&GamePlayScene::showLobbyUnlessResultShown, kMaxSecondsUntilResult);
}

// Between two games, the table sends a result only to the players of the previous game. All others wait in the lobby.
void GamePlayScene::showLobbyUnlessResultShown() {
    // Up to a second has passed since this was scheduled, so the state and the result are checked
    // again.
    if (tableState() == TABLE_RESULTS && !isResultShown()) controller().navigation().showParallaxScene();
}

void GamePlayScene::reSyncGame() {
    const YarvelGame* game = currentGame();
    if (!game) return;
    const bool staysForNextGame = settings().getBool(keys::kAutoReplay);
    // The table takes the player's choice as text: "online" to stay for the next game, "offline"
    // otherwise.
    controller().table().standUpNextGame(game->getTableId(), staysForNextGame ? "online" : "offline",
                                         quobi::DeviceHelper::getInstance()->getAppVersion());
    setYarvelGame(*game);
}

// Shows a whole game from its current data, when play begins and when reSyncGame() is called.
// Players, rank and power-ups are set first, then the state decides between the result and the
// question.
void GamePlayScene::setYarvelGame(const YarvelGame& game) {
    // Cancels the change to the lobby, because the player may have quit and then returned to the table.
    unschedule(&GamePlayScene::goToGameSelectionScheduler);
    // Options still waiting belong to the earlier view and would otherwise appear on top of the
    // new one.
    runningGame_->questionFlow.cancelDelayedOptions();
    runningGame_->sceneWidgets.players.showPlayers(game);
    runningGame_->sceneWidgets.gameModeStrip.showRankAndScore(game);
    createElementsIfMissing();

    const auto result = game.getGameResultStruct();
    // Both conditions are needed: the state can say that the game is over while the result itself
    // is not there yet.
    if (game.getGameState() == TABLE_GAME_RESULT && result) {
        showWinner(*result);
    } else if (game.getGameState() != TABLE_FINAL_CATEGORIES) {
        // For TABLE_FINAL_CATEGORIES, this call would leave for the parallax scene, so that state
        // is left out above.
        showCurrentTableState();
    }
}

void GamePlayScene::createElementsIfMissing() {
    const YarvelGame* game = currentGame();
    // Does nothing before the login or without a table.
    if (runningGame_ && game) runningGame_->sceneWidgets.powerUpLayer->setList(game->powerUps());
}

// Replaces the view of the game with the result. removeResultLayer() brings the header, the board
// and the players back when the table moves on.
void GamePlayScene::showWinner(const YarvelGameResult& result) {
    PlaySceneWidgets& sceneWidgets = runningGame_->sceneWidgets;
    // The result is what a player who has quit was waiting for, so the message and the pending
    // change to the lobby both go.
    controller().dialogs().removeMessageDialogWithTimeout();
    unschedule(&GamePlayScene::goToGameSelectionScheduler);
    runningGame_->answerFlow.stopTimer();
    runningGame_->questionFlow.resetButtons();

    header_->setVisible(false);
    sceneWidgets.board.hideWaitingText();
    sceneWidgets.board.node().setVisible(false);
    sceneWidgets.options.hideSpectatorNotice();
    sceneWidgets.gameModeStrip.hide();
    sound_->stopMusic();
    removeWarning();

    controller().dialogs().removePartyInfoDialog();
    controller().dialogs().removeInfoDialog();
    auto& layer = runningGame_->sceneState.resultLayer;
    // A second result replaces the first, so two result layers are never stacked.
    if (layer) layer->removeFromParent();
    // layer refers to the shared state, so isResultShown() is already true when the players are
    // hidden below.
    layer = put(*this, ResultLayer::createResult(), {}, play_z::kResult);
    sceneWidgets.players.hidePlayersForResult();
    layer->setResultList(result);
}

// If the result screen is shown, removes it and shows the game again.
void GamePlayScene::removeResultLayer() {
    if (!isResultShown()) return;
    // The pointer is cleared first, so isResultShown() is already false when the players are shown
    // again.
    std::exchange(runningGame_->sceneState.resultLayer, nullptr)->removeFromParent();
    header_->setVisible(true);
    runningGame_->sceneWidgets.board.node().setVisible(true);
    runningGame_->sceneWidgets.players.showMainPlayerHolder();
    if (const YarvelGame* game = currentGame()) runningGame_->sceneWidgets.players.showPlayers(*game);
    runningGame_->questionFlow.resetButtons();
}

bool GamePlayScene::isResultShown() const { return runningGame_ && runningGame_->sceneState.resultLayer; }

bool GamePlayScene::isRankingVisible() const {
    return isResultShown() && runningGame_->sceneState.resultLayer->isRankingVisible();
}

void GamePlayScene::updateChips() {
    if (isResultShown()) runningGame_->sceneState.resultLayer->updateChips();
}

void GamePlayScene::deselectResultMenuItems(int tag, bool pressed) {
    if (isResultShown()) runningGame_->sceneState.resultLayer->deselectMenuItems(tag, pressed);
}

void GamePlayScene::onShareClosed() {
    if (isResultShown()) runningGame_->sceneState.resultLayer->onShareClosed();
}

// Reacts to a lost or restored connection. If the login was missing on entering the stage, there
// is no running game yet, and the restored connection starts it. The check of isOnStage() prevents
// this after the scene has been left, when runningGame_ is null too.
void GamePlayScene::showOrHideOffLineLayer(bool show) {
    if (!runningGame_) {
        if (!show && isOnStage()) beginPlay();
        return;
    }
    offlineLayer_->setVisible(show);
    runningGame_->sceneWidgets.powerUpLayer->reloadPowerUpView();
    // Answers given while offline are sent as soon as the connection is back.
    if (!show) runningGame_->answerFlow.sendOfflineAnswers();
}

// Returns 3 for the result, 2 for feedback and 1 for everything else, including the time before
// the login. The result is tested first, because the stage may still be Feedback beneath it.
int GamePlayScene::getCurrentMenu() const {
    constexpr int kQuestion = 1;
    constexpr int kFeedback = 2;
    constexpr int kWinner = 3;
    if (isResultShown()) return kWinner;
    return runningGame_ && runningGame_->sceneState.stage == QuestionStage::Feedback ? kFeedback : kQuestion;
}

void GamePlayScene::resetButtons() {
    if (runningGame_) runningGame_->questionFlow.resetButtons();
}

void GamePlayScene::animateInTransitionalClouds(double seconds) {
    cloudCurtain_->close(static_cast<float>(seconds), sounds::kCloudsEnd);
}

void GamePlayScene::animateOutTransitionalClouds(double seconds) { cloudCurtain_->open(static_cast<float>(seconds)); }

void GamePlayScene::showAchievementUnlocked(const AchievementsInfoStruct& achievement) {
    AchievementBanner::showOn(*this, achievement, "GamePlayScene::showAchievementUnlocked");
}

void GamePlayScene::showWebView(const std::string& url) { openWebView(url); }

void GamePlayScene::activatePlayer(const std::string& playerId) {
    runningGame_->sceneWidgets.players.activatePlayer(playerId);
}

void GamePlayScene::showMainPlayerHolder() { runningGame_->sceneWidgets.players.showMainPlayerHolder(); }

void GamePlayScene::refreshPlayerAvatar() {
    if (runningGame_) runningGame_->sceneWidgets.players.ownPlayerPanel().updateMyPicture();
}

// Null while no game is running. The three methods below then ignore their update.
YarvelPageView* GamePlayScene::getYarvelPageViewInstance() {
    return runningGame_ ? runningGame_->sceneWidgets.players.playersPageView() : nullptr;
}

void GamePlayScene::updateGamePlayPageView(const std::string& playerId, const std::string& picturePath,
                                           const std::string& pictureUrl) {
    if (auto* others = getYarvelPageViewInstance()) others->updatePlayerAvatars(playerId, picturePath, pictureUrl);
}

void GamePlayScene::addEmoticonChatToPageView(const std::string& playerId, const std::string& emoticon) {
    // The type arrives as a number in text form: "3" becomes the EMOTICONS_TYPE with the value 3.
    const auto type = static_cast<EMOTICONS_TYPE>(quobi::readNumber(emoticon));
    if (auto* others = getYarvelPageViewInstance()) others->addEmoticonToPlayerId(playerId, type);
}

void GamePlayScene::addPowerUpUsedToPageView(const std::string& playerId, const std::string& powerUp) {
    if (auto* others = getYarvelPageViewInstance()) others->addPowerUpToPlayerId(playerId, powerUp);
}
