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
#include "controller/play/joining.h"
#include "controller/play/party.h"
#include "controller/screens/main_layer_z.h"
#include "platform/device/device_helper.h"
#include "platform/settings_keys.h"
#include "platform/text/read_number.h"
#include "play/backdrop.h"
#include "play/notices.h"
#include "play/question_flow.h"
#include "results/result_layer.h"
#include "widgets/errands/reports.h"
#include "widgets/kit.h"
#include "widgets/panels/achievement_banner.h"
#include "widgets/players/current_game.h"
#include "widgets/scenery/cloud_curtain.h"
#include "widgets/web/web_view_layer.h"

using namespace engine;

namespace {

constexpr float kEventInterval = 0.1f;
constexpr std::uint64_t kQuestionHoldsEvents = 2000;  // in milliseconds; gives the options time to appear
constexpr int kLeaveMessageSeconds = 8;
constexpr float kLeaveAtTheLatest = 10;

void partyInfoCallback() {
    playTapSound();
    controller().party().partyInfoDialog();
}

}  // namespace

struct GamePlayScene::Play {
    explicit Play(GamePlayScene& scene)
        : parts(scene, scene.layout_, scene.backdrop_->road(), *scene.header_, *scene.sound_) {
        parts.players.isResultShown = [this] { return status.resultLayer != nullptr; };
    }

    PlayStatus status;
    PlayParts parts;
    AnswerFlow answers{parts, status};
    QuestionFlow questions{parts, status, answers};
};

Ref<Scene> GamePlayScene::createScene() { return create<Scene>(create<GamePlayScene>()); }

GamePlayScene::GamePlayScene() : layout_(visibleSize(), safeAreaTop()), backdrop_(std::make_unique<Backdrop>(*this)) {}

GamePlayScene::~GamePlayScene() = default;

void GamePlayScene::enter() {
    if (isOnStage()) return;
    Layer::enter();
    sound_ = std::make_unique<PlaySound>(*this);
    curtain_ = put(*this, create<CloudCurtain>(), {}, main_layer_z::kClouds);
    showHeaderElements();
    onBackKey(*this, [this] { backButton(); });
    if (controller().me().isLoggedIn()) {
        beginPlay();
    } else {
        // beginPlay() is called after the next login.
        controller().navigation().showBlockingNetworkPopup();
    }
}

void GamePlayScene::showHeaderElements() {
    header_ = std::make_unique<PlayHeader>(*this);
    header_->soundTapped = [this] { soundCallback(false); };
    header_->backTapped = [this] { backCallback(); };
    header_->partyInfoTapped = partyInfoCallback;
}

void GamePlayScene::beginPlay() {
    const YarvelGame* game = currentGame();
    if (game) controller().banners().remove(Banner::Kind::Tournament, game->getEntryKey());
    controller().banners().showPersistingNotifications();
    play_ = std::make_unique<Play>(*this);
    play_->parts.board.speakerTapped = [this] { soundCallback(true); };
    controller().screen().setHandler(this);
    sound_->startMusic();
    backdrop_->changeGameplayTheme(game ? game->theme() : TableTheme{});
    if (game) {
        play_->status.moves.sitDownAt(game->getTableId(), game->isResumed());
        setYarvelGame(*game);
    }
    addOfflineLayer();
    schedule(&GamePlayScene::scheduleGameUpdate, kEventInterval);
    // In the next frame, shows clouds that move away from the screen. If a question is already open, onPlaySceneReady()
    // shows the question first and cancels this action, so the clouds never appear.
    run(call([this] { animateOutTransitionalClouds(0.5); }));
    controller().navigation().onPlayReady();
    controller().nativeAds().getFacebookNativeAdForKey(controller().nativeAds().nativeAdPlacement());
}

void GamePlayScene::addOfflineLayer() {
    const Size size{width(), 125};
    offlineLayer_ = put(*this, create<ColorLayer>(colors::black, size), {0, height() - size.height}, play_z::kOffline);
    const float underNotch = size.height - safeAreaTop();
    put(*offlineLayer_, makeLabel("YOU ARE OFFLINE!!!!", fonts::kBold, 22), {width() / 2, underNotch / 2});
    offlineLayer_->setVisible(false);
}

void GamePlayScene::leave() {
    if (!isOnStage()) return;
    stopActions();
    unscheduleAll();
    stopMusic();
    stopAllEffects();
    controller().dialogs().resetPopUpWhenSwitchingScenes();
    controller().screen().setHandler(nullptr);
    controller().panels().removeAllLayerPtrs();

    removeAllChildren();
    play_.reset();
    settings().setText(keys::kVideoLoaded, "");
    controller().questionMedia().removeAllVideosFromMap();
    Layer::leave();
}

void GamePlayScene::soundCallback(bool fromSpeaker) {
    const bool on = sound_->soundCallback();
    // The speaker button is shown with audio questions. The music would cover the sound of the question.
    if (on && fromSpeaker) sound_->stopMusic();
    header_->refreshSoundPicture();
    if (play_) play_->parts.board.showSoundSwitchedOn(on);
}

void GamePlayScene::backCallback() {
    playTapSound();
    backButton();
}

void GamePlayScene::backButton() {
    const auto isPlaying = [scene = Weak<GamePlayScene>(this), isThere = controller().table().presence()] {
        return scene && !scene->showsResult() && isThere();
    };
    controller().dialogs().askToQuit([this] { quit(); }, isPlaying);
}

void GamePlayScene::quit() {
    playTapSound();
    // A player who is still waiting for a seat returns to the lobby immediately.
    const bool isAtTable = currentGame() != nullptr;
    controller().joining().leave();
    if (!isAtTable) return goToGameSelectionScheduler();
    scheduleOnce(&GamePlayScene::goToGameSelectionScheduler, kLeaveAtTheLatest);
    const std::string& message = controller().config().configValues().ingameLeaveMessage;
    controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Message, message, kLeaveMessageSeconds);
    reportRoundComplete();
}

void GamePlayScene::goToGameSelectionScheduler() { controller().navigation().goBackToGameSelection(); }

void GamePlayScene::updateGame() { controller().table().applyIncomingNetworkEvent(); }

void GamePlayScene::applyAnimatedMoves(const YarvelAnimations& event) {
    const TablePayload& payload = event.payload;
    PlayersAtTable& players = play_->parts.players;
    switch (event.eventCode) {
        case UiEvent::Question:
            controller().table().holdNews(kQuestionHoldsEvents);
            if (const auto question = payload.as<YarvelQuestion>()) play_->questions.handleQuestionReceived(*question);
            break;
        case UiEvent::Answer:
            if (const auto answer = payload.as<YarvelAnswer>()) play_->answers.handleAnswerResponseReceived(*answer);
            break;
        case UiEvent::TableShown:
            handleTableShown();
            break;
        case UiEvent::RoundResult:
            play_->questions.bringDelayedOptions();
            if (const auto result = payload.as<YarvelRoundResultStruct>()) play_->answers.handleRoundResult(*result);
            break;
        case UiEvent::TournamentRoundResult:
            play_->questions.bringDelayedOptions();
            if (const auto result = payload.as<YarvelTournamentRoundResult>()) {
                play_->answers.handleTournamentRoundResult(*result);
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
        // Ignores the events of the lobby. Also ignores new player pictures, because updateGamePlayPageView() handles
        // them.
        default:
            break;
    }
}

void GamePlayScene::handleTableShown() {
    const YarvelGame* game = currentGame();
    if (!game) return;
    const TableState state = game->getGameState();
    if (state <= TABLE_FINAL_CATEGORIES) return controller().navigation().showParallaxScene();
    if (state < TABLE_GAME_RESULT) removeResult();
    if (state == TABLE_QUESTION && !game->question().questionText.empty()) {
        return play_->questions.resumeQuestion(game->question());
    }
    play_->parts.board.endMedia();  // the question has ended while the player was away
    if (state == TABLE_QUESTION_FEEDBACK) play_->questions.resumeFeedback(game->question());
}

void GamePlayScene::reSyncGame() {
    const YarvelGame* game = currentGame();
    if (!game) return;
    const bool staysForNextGame = settings().getBool(keys::kAutoReplay);
    controller().table().standUpNextGame(game->getTableId(), staysForNextGame ? "online" : "offline",
                                         quobi::DeviceHelper::getInstance()->getAppVersion());
    setYarvelGame(*game);
}

void GamePlayScene::setYarvelGame(const YarvelGame& game) {
    // Cancels the change to the lobby, because the player may have quit and then returned to the table.
    unschedule(&GamePlayScene::goToGameSelectionScheduler);
    play_->questions.cancelDelayedOptions();
    play_->parts.players.seat(game);
    play_->parts.modeStrip.showStanding(game);
    createElementsIfMissing();

    const auto result = game.getGameResultStruct();
    if (game.getGameState() == TABLE_GAME_RESULT && result) {
        showWinner(*result);
    } else if (game.getGameState() != TABLE_FINAL_CATEGORIES) {
        handleTableShown();
    }
}

void GamePlayScene::createElementsIfMissing() {
    const YarvelGame* game = currentGame();
    if (play_ && game) play_->parts.powerUpLayer->setList(game->powerUps());
}

void GamePlayScene::showWinner(const YarvelGameResult& result) {
    PlayParts& parts = play_->parts;
    controller().dialogs().removeMessageDialogWithTimeout();
    unschedule(&GamePlayScene::goToGameSelectionScheduler);
    play_->answers.stopTimer();
    play_->questions.resetButtons();

    header_->setVisible(false);
    parts.board.hideWaiting();
    parts.board.node().setVisible(false);
    parts.options.hideNotice();
    parts.modeStrip.hide();
    sound_->stopMusic();
    endWarning();

    controller().dialogs().removePartyInfoDialog();
    controller().dialogs().removeInfoDialog();
    auto& layer = play_->status.resultLayer;
    if (layer) layer->removeFromParent();
    layer = put(*this, ResultLayer::createResult(), {}, play_z::kResult);
    parts.players.giveWayToResult();
    layer->setResultList(result);
}

// Removes the result screen and shows the game again.
void GamePlayScene::removeResult() {
    if (!showsResult()) return;
    std::exchange(play_->status.resultLayer, nullptr)->removeFromParent();
    header_->setVisible(true);
    play_->parts.board.node().setVisible(true);
    play_->parts.players.showMainPlayerHolder();
    if (const YarvelGame* game = currentGame()) play_->parts.players.seat(*game);
}

bool GamePlayScene::showsResult() const { return play_ && play_->status.resultLayer; }

void GamePlayScene::updateChips() {
    if (showsResult()) play_->status.resultLayer->updateChips();
}

void GamePlayScene::deselectResultMenuItems(int tag, bool pressed) {
    if (showsResult()) play_->status.resultLayer->deselectMenuItems(tag, pressed);
}

void GamePlayScene::onShareClosed() {
    if (showsResult()) play_->status.resultLayer->onShareClosed();
}

void GamePlayScene::showOrHideOffLineLayer(bool show) {
    if (!play_) {
        if (!show && isOnStage()) beginPlay();
        return;
    }
    offlineLayer_->setVisible(show);
    play_->parts.powerUpLayer->reloadPowerUpView();
    if (!show) play_->answers.sendOfflineAnswers();
}

int GamePlayScene::getCurrentMenu() const {
    constexpr int kQuestion = 1;
    constexpr int kFeedback = 2;
    constexpr int kWinner = 3;
    if (showsResult()) return kWinner;
    return play_ && play_->status.stage == QuestionStage::Rated ? kFeedback : kQuestion;
}

void GamePlayScene::resetButtons() {
    if (play_) play_->questions.resetButtons();
}

void GamePlayScene::animateInTransitionalClouds(double seconds) {
    curtain_->close(static_cast<float>(seconds), sounds::kCloudsEnd);
}

void GamePlayScene::animateOutTransitionalClouds(double seconds) { curtain_->open(static_cast<float>(seconds)); }

void GamePlayScene::showAchievementUnlocked(const AchievementsInfoStruct& achievement) {
    AchievementBanner::showOn(*this, achievement, "GamePlayScene::showAchievementUnlocked");
}

void GamePlayScene::showWebView(const std::string& url) { openWebView(url); }

void GamePlayScene::activatePlayer(const std::string& playerId) { play_->parts.players.activatePlayer(playerId); }

void GamePlayScene::showMainPlayerHolder() { play_->parts.players.showMainPlayerHolder(); }

void GamePlayScene::refreshPlayerAvatar() {
    if (play_) play_->parts.players.own().updateMyPicture();
}

YarvelPageView* GamePlayScene::getYarvelPageViewInstance() { return play_ ? play_->parts.players.pageView() : nullptr; }

void GamePlayScene::updateGamePlayPageView(const std::string& playerId, const std::string& picturePath,
                                           const std::string& pictureUrl) {
    if (auto* others = getYarvelPageViewInstance()) others->updatePlayerAvatars(playerId, picturePath, pictureUrl);
}

void GamePlayScene::addEmoticonChatToPageView(const std::string& playerId, const std::string& emoticon) {
    const auto type = static_cast<EMOTICONS_TYPE>(quobi::readNumber(emoticon));
    if (auto* others = getYarvelPageViewInstance()) others->addEmoticonToPlayerId(playerId, type);
}

void GamePlayScene::addPowerUpUsedToPageView(const std::string& playerId, const std::string& powerUp) {
    if (auto* others = getYarvelPageViewInstance()) others->addPowerUpToPlayerId(playerId, powerUp);
}
