#include "results/result_layer.h"

#include <algorithm>

#include "controller/base/current_table.h"
#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/economy/inventory.h"
#include "controller/economy/store.h"
#include "controller/economy/wallet.h"
#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/seat_manager.h"
#include "platform/device/device_helper.h"
#include "platform/device/game_helper.h"
#include "platform/log.h"
#include "platform/settings_keys.h"
#include "results/auto_replay_panel.h"
#include "results/outcome.h"
#include "results/own_result_card.h"
#include "results/ranking_panel.h"
#include "results/replay_bar.h"
#include "results/top_bar.h"
#include "results/treasure_animation.h"
#include "table/yarvel_game.h"
#include "widgets/actions/reports.h"
#include "widgets/kit.h"
#include "widgets/kit/touch_blocker.h"
#include "widgets/players/current_game.h"
#include "widgets/web/web_view_layer.h"

using namespace engine;

namespace {

// The treasure animation dims the ranking, but not the player's card, the counters and the buttons.
enum Z { kRankingZ, kTreasureZ, kCardZ, kTopBarZ, kReplayBarZ, kAutoReplayZ };

// Fills in missing names from the player data of the current game.
std::vector<YarvelOtherPlayer> fillInMissingNames(std::vector<YarvelOtherPlayer> players) {
    const YarvelGame* game = currentGame();
    for (YarvelOtherPlayer& player : players) {
        if (!game || !player.name.empty()) continue;
        if (const auto seated = game->getPlayerInfoForId(player.id)) player.name = seated->playerName;
    }
    return players;
}

void goHome() {
    controller().seatManager().leaveShownTableIfAny();
    controller().navigation().goBackToGameSelection();
}

}  // namespace

ResultLayer::ResultLayer() {
    // The result closes an open profile, for example. The player may have been about to close it.
    ignoreTapsTimer_ = TouchBlocker::blockFirstTaps(*this);
    const auto keys = create<KeyListener>();
    keys->released = [this](KeyEvent& key) { onKeyReleased(key); };
    addListener(keys);
}

ResultLayer::~ResultLayer() = default;

void ResultLayer::onEnterStage() {
    if (isOnStage()) return;
    Layer::onEnterStage();
    controller().inventory().askForNextEnergy();
    GameHelper::getInstance()->playVibration();
    settings().setInt(keys::kGamesPerSession, settings().getInt(keys::kGamesPerSession) + 1);
}

void ResultLayer::onLeaveStage() {
    if (!isOnStage()) return;
    Layer::onLeaveStage();
    controller().panels().removeAllLayerPtrs();
}

void ResultLayer::setResultList(const YarvelGameResult& result) {
    if (currentGame() && isTournament() && !result.resultPageUrl.empty()) {
        openWebView(result.resultPageUrl);
    } else if (currentGame() && isRelearningGame()) {
        if (controller().panels().findPanel(PanelKind::Relearning)) return;
        controller().store().askForRelearningData(true, result.isRelearningGameCompleted);
    } else {
        controller().panels().removeAllLayerPtrs();  // for example a store that a link has opened during the game
        showReplayLayer(result);
        showResultUI(result);
        if (result.timeout >= 1) addAutoReplayPanel(result);
    }
}

void ResultLayer::updateChips() {
    if (topBar_) topBar_->updateChips();
}

void ResultLayer::showReplayLayer(const YarvelGameResult& result) {
    const auto replayButtons = [this](ReplayBar::Button sender) {
        if (sender == ReplayBar::Button::PlayAgain) return playAgain();
        confirmAndLeave([] {
            goHome();
            reportRoundComplete();
        });
    };
    replayBar_ = put(*this, create<ReplayBar>(replayButtons), {}, kReplayBarZ);
    if (result.tableType == game_type::kPublic)
        replayBar_->addPlayAgainButton(controller().config().getEnergyForPublic());
}

void ResultLayer::showResultUI(const YarvelGameResult& result) {
    topBar_ = put(*this, create<TopBar>(), {}, kTopBarZ);
    const Size rankingSize{0.95f * width(), 0.45f * height()};
    const auto ranking =
        create<RankingPanel>(rankingSize, fillInMissingNames(result.otherPlayers), result.totalQuestions);
    put(*this, ranking, at(0.5f, 0.48f), kRankingZ);

    const auto own = std::find_if(result.otherPlayers.begin(), result.otherPlayers.end(),
                                  [](const YarvelOtherPlayer& player) { return controller().me().isMe(player.id); });
    if (own == result.otherPlayers.end()) return;
    // A server may pay only the winner, but also give trophies to the players in second and third place.
    isTreasurePending_ = result.amountWon > 0 && podiumPlace(parseOutcome(own->resultType)) > 0;
    const auto winnerAnimations = [this, amount = result.amountWon, target = topBar_->coinTarget()] {
        if (!isTreasurePending_) return;
        addChild(create<TreasureAnimation>(amount, target, [this] { isTreasurePending_ = false; }), kTreasureZ);
    };
    constexpr float kRibbonRise = 24;  // how far the ribbon extends above the ranking
    const float between = (ranking->bounds().top() + kRibbonRise + topBar_->bottomEdge()) / 2;
    put(*this, create<OwnResultCard>(result, *own, winnerAnimations), {width() / 2, between}, kCardZ);
}

void ResultLayer::addAutoReplayPanel(const YarvelGameResult& result) {
    AutoReplayPanel::Callbacks callbacks{.onSwitched = [this](bool on) { onAutoReplaySwitched(on); },
                                         .onCountdownEnded = [this] { schedulerCallBack(); }};
    autoReplayPanel_ = create<AutoReplayPanel>(static_cast<double>(result.autoReplayDeadlineUtc), std::move(callbacks));
    put(*this, autoReplayPanel_, replayBar_->at(0.5f, 1), kAutoReplayZ)->start();
    // A question about quitting may still be open from before the result. The next game must not begin behind it.
    if (autoReplayPanel_->isCountingDown()) controller().dialogs().closeDialog(DialogSlot::Quit);
}

void ResultLayer::onKeyReleased(KeyEvent& key) const {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "ResultLayer", "ResultLayer BACK");
    key.stop();
    if (key.code() != kBackKey || ignoreTapsTimer_.isRunning()) return;
    roles::Dialogs& dialogs = controller().dialogs();
    // The player probably wants to close the message, which has no button.
    if (dialogs.findDialog(DialogSlot::TimedMessage)) return dialogs.removeMessageDialogWithTimeout();
    confirmAndLeave(goHome);
}

// Asks the player first if the next game may already have begun at this table.
void ResultLayer::confirmAndLeave(std::function<void()> leave) const {
    const roles::CurrentTable& table = controller().table();
    const bool isBeforeNextGame = autoReplayPanel_ && autoReplayPanel_->isCountingDown();
    if (!currentGame() || isBeforeNextGame || !table.seatState().mayHaveMissedGameStart()) return leave();
    controller().dialogs().askToQuit(std::move(leave), table.makeSameTableCheck());
}

void ResultLayer::playAgain() {
    if (autoReplayPanel_ && autoReplayPanel_->isCountingDown()) {
        autoReplayPanel_->switchAutoReplayOn();
    } else if (!controller().wallet().hasEnergyForPublicGame()) {
        controller().store().getIAPListForEnergy();
    } else if (controller().navigation().checkOnlineOrShowRetryDialog()) {
        controller().seatManager().joinPublicTable(game_type::kPublic, "");
    }
}

void ResultLayer::onAutoReplaySwitched(bool isOn) {
    // Without a countdown, only the button "PLAY AGAIN" can start the next game, so it must stay enabled.
    replayBar_->setPlayAgainEnabled(!isOn || !autoReplayPanel_->isCountingDown());
    const std::string tableId = controller().table().currentTableId();
    if (tableId.empty()) return;
    controller().table().standUpNextGame(tableId, isOn ? "online" : "offline",
                                         quobi::DeviceHelper::getInstance()->getAppVersion());
}

void ResultLayer::schedulerCallBack() {
    replayBar_->setPlayAgainEnabled(true);
    if (!hasSeat()) return;
    // The next game would close an open web page, so the player leaves the table instead. At a party, the next game
    // begins all the same, because the player would lose the seat.
    const bool isPageKept = isPublicGame() && WebViewLayer::current();
    if (!autoReplayPanel_->isAutoReplayOn() || isPageKept) {
        controller().seatManager().leaveTable(controller().table().currentTableId());
        controller().table().clearCurrentGame();
    } else if (isPublicGame() && !controller().wallet().hasEnergyForPublicGame()) {
        controller().store().getIAPListForEnergy();
    } else {
        controller().navigation().goBackToGameSelectionAndPlayAgain();
    }
}
