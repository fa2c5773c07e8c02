/*
 * Decides which lobby page fits the joined table, and hands over to the play scene when the
 * questions begin. startGame prepares the lobby, and applyAnimatedMoves then handles the events
 * one by one. When the complete model is available, showTable adapts what is already on the
 * screen, while reSyncGame discards the strip of players and builds it again. Both sort the states
 * of the table with isWaitingForGame first. The scroll state decides how long the background moves
 * before a page appears, so the flow changes it together with its requests to the pages.
 */
#include "lobby/flow/lobby_table_flow.h"

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/economy/store.h"
#include "controller/entry/config_loader.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "lobby/lobby_kit.h"
#include "table/yarvel_animations.h"
#include "widgets/players/yarvel_page_view.h"

using namespace engine;

namespace lobby {
namespace {

// The opponent slots stay visible for this many seconds after the server has announced the game.
constexpr float kSecondsBeforeSlotsLeave = 1.5f;
constexpr float kSecondsToCloseClouds = 1;
constexpr int kNoticeSeconds = 3;

// Returns true if the table has no game in progress. This includes unknown states and a table that is closing, because
// the player can leave the waiting room at any time.
bool isWaitingForGame(TableState state) { return state <= TABLE_GAME_INFO || state > TABLE_GAME_RESULT; }
// Includes both ends of the range and relies on the order of the values in TableState.
bool isAskingQuestions(TableState state) { return state >= TABLE_ASK_QUESTION && state <= TABLE_ROUND_RESULT; }

// Converts a time from the table's model. Returns 0 if the value is too large for a time.
std::int64_t wholeSeconds(double seconds) {
    // Keeps the cast within the range of a 64-bit integer, which ends at about 9.2e18. NaN fails
    // both comparisons and gives 0. Fractions are cut off, so 90.8 becomes 90.
    constexpr double kFarthest = 1e15;
    return seconds > -kFarthest && seconds < kFarthest ? static_cast<std::int64_t>(seconds) : 0;
}

// Announces the start of a game, unless the table is closing.
void showStartNotice(const char* text) {
    if (tableState() == TABLE_DESTROYED) return;
    controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Message, text, kNoticeSeconds);
}

}  // namespace

void LobbyTableFlow::startGame(bool showNow) {
    if (!controller().me().isLoggedIn()) return;
    // Comes first, so that a delayed action of the previous game cannot change the page that is
    // prepared here.
    pages_.cancelPendingActions();
    controller().panels().hideAnyOpenLayers();
    quobi::logLine("MATCHMAKING", "startgame() FROM PARALLAX::initMATCHMAKING");
    lobbyWidgets_.bidding.resetBidding();
    lobbyWidgets_.header.hidePartyInfoBtn(true);
    pages_.initMatchMaking();
    if (!showNow) return pages_.startScroll();

    // While this is false, a frame does not end the scrolling. A game that is not public can
    // therefore scroll until showTable finds a waiting table and sets the flag again.
    scrollState_.shouldStopInNextFrame = false;
    controller().table().validatePlayers();
    if (isPublicGame()) {
        pages_.showMenuFor(MenuType::MatchMaking);
        // The strip has just been created, so the players that the model already knows are added
        // now. Without a current game there is nobody to add yet.
        if (currentGame()) showPlayersOf(*currentGame());
    } else {
        pages_.startScroll();
        pages_.scrollToMenu(MenuType::MatchMaking);
    }
}

void LobbyTableFlow::applyAnimatedMoves(const YarvelAnimations& event) {
    const TableEventPayload& payload = event.payload;
    switch (event.eventCode) {
        case UiEvent::TableShown:
            if (currentGame()) showTable(*currentGame());
            break;
        case UiEvent::PlayerJoined:
            if (const auto player = payload.as<YarvelPlayer>()) pages_.updateUIWithPlayer(*player);
            break;
        case UiEvent::PlayerLeft:
            if (const auto leave = payload.as<CPPLeaveTableReceived>()) handlePlayerLeft(leave->leave);
            // Does not depend on the payload, because the new admin is read from the model.
            handleNewAdmin();
            break;
        case UiEvent::GameInfo:
            onGameInfoReceived();
            break;
        case UiEvent::BiddingCategories:
            if (const auto offer = payload.as<YarvelBiddingCategory>()) onBiddingCategoriesReceived(*offer);
            break;
        case UiEvent::FinalCategories:
            if (const auto finals = payload.as<YarvelFinalCategories>()) onFinalCategoriesReceived(*finals);
            break;
        case UiEvent::Question:
            showGamePlayScene();
            break;
        case UiEvent::GameResult:
            if (const auto result = payload.as<YarvelGameResult>()) pages_.showWinner(*result);
            break;
        default:
            break;
    }
}

// Shows the complete state of the table, for example after the player has joined it.
void LobbyTableFlow::showTable(const YarvelGame& game) {
    const TableState state = game.getGameState();
    if (isWaitingForGame(state)) {
        showWaitingTable(game);
    } else if (state == TABLE_BID_ON_CATEGORY) {
        pages_.scrollToBiddingMenuWithDelay();
    } else if (state == TABLE_BIDDING) {
        resumeBidding(game);
    } else if (state == TABLE_FINAL_CATEGORIES) {
        showChosenCategories(game);
        // Follows showChosenCategories, which first gives the bidding page the categories that
        // these final values belong to.
        lobbyWidgets_.bidding.updateWithFinalCategories(game.bidding().finalCategories,
                                                        game.bidding().finalCategoriesTotal);
    } else if (isAskingQuestions(state)) {
        showGamePlayScene();
    }
    pages_.updateJoiningNotice();

    // Keeps an existing strip, so that the players on it are compared with the model below instead
    // of being created again.
    if (hasOpponents() && !pages_.pageView()) pages_.initMatchMaking();
    removePlayersMissingFrom(game);
    showPlayersOf(game);
    // Checks the strip again, because initMatchMaking() creates none for a tournament or a
    // relearning game.
    if (pages_.pageView() && isPublicGame() && state != TABLE_WAITING) {
        pages_.pageView()->animatePlayers(true);
    }

    // Lets the scrolling end, since the waiting page needs no more data. TABLE_BID_ON_CATEGORY is
    // left out on purpose: its scrolling has to last until the categories arrive.
    if (isWaitingForGame(state)) scrollState_.shouldStopInNextFrame = true;
    // Catches up on the GameInfo event for a player who sees the table only now. It runs last
    // because it moves the players that were added above.
    if (state == TABLE_GAME_INFO) onGameInfoReceived();
}

void LobbyTableFlow::showWaitingTable(const YarvelGame& game) {
    lobbyWidgets_.bidding.resetBidding();
    if (isPartyGame()) {
        // Also updates a party room that is already shown. It may have missed a new name or admin.
        updateTimeUntilPartyStart(game);
        pages_.scrollToMenu(MenuType::MatchMaking);
    } else if (isTournament()) {
        // The player can also wait on the game selection page.
        if (scrollState_.currentMenu != MenuType::GameSelection) pages_.scrollToMenu(MenuType::MatchMaking);
        showStartNotice("STARTING TOURNAMENT");
    } else if (isRelearningGame()) {
        if (game.getGameState() == TABLE_RESULTS) return controller().store().askForRelearningData(true, true);
        showStartNotice("STARTING RELEARNING GAME ");
    } else if (game.getPlayers().size() < 2) {
        pages_.scrollToMenu(MenuType::MatchMaking);
    } else {
        pages_.showMenuFor(MenuType::MatchMaking);
    }
}

void LobbyTableFlow::reSyncGame() {
    if (!currentGame()) return;
    const YarvelGame& game = *currentGame();
    const TableState state = game.getGameState();
    setYarvelGame(game);
    // Needed even after the reset in setYarvelGame, because resetData() keeps the bidding page.
    pages_.hideAllMenus();
    // Stops the countdown of an earlier bidding. Otherwise the countdown would continue and send the old bids.
    if (state != TABLE_BIDDING) lobbyWidgets_.bidding.resetBidding();

    if (isWaitingForGame(state)) {
        if (isPartyGame()) updateTimeUntilPartyStart(game);
        pages_.showMenuFor(MenuType::MatchMaking);
    } else if (state == TABLE_BID_ON_CATEGORY) {
        pages_.scrollToBiddingMenuWithDelay();
    } else if (state == TABLE_BIDDING) {
        resumeBidding(game);
    } else if (state == TABLE_FINAL_CATEGORIES) {
        showChosenCategories(game);
    } else {
        showGamePlayScene();
    }
}

// Stops the scrolling directly, then replaces the strip. The players come last, because
// resetData() would remove them together with the old strip.
void LobbyTableFlow::setYarvelGame(const YarvelGame& game) {
    scrollState_.isScrolling = false;
    scrollState_.shouldStopInNextFrame = true;
    pages_.resetData();
    quobi::logLine("MATCHMAKING", "SET YARVEL GAME FROM PARALLAX::initMATCHMAKING");
    pages_.initMatchMaking();
    showPlayersOf(game);
}

void LobbyTableFlow::showPlayersOf(const YarvelGame& game) {
    for (const auto& player : game.getPlayers()) pages_.updateUIWithPlayer(*player);
}

// Handles players who are no longer at the table. They may have left while the connection was lost.
void LobbyTableFlow::removePlayersMissingFrom(const YarvelGame& game) {
    // Works on a copy of the ids, so the strip may lose players during the loop.
    for (const std::string& playerId : pages_.getVectorOfPageViewPlayerIDs()) {
        if (!game.getPlayerInfoForId(playerId)) handlePlayerLeft(playerId);
    }
}

void LobbyTableFlow::updateTimeUntilPartyStart(const YarvelGame& game) {
    // The room expects the remaining seconds, not a point in time. A start at 5000.7 and a clock
    // at 4880 give 5000 - 4880 = 120. The result is negative once the start has passed.
    lobbyWidgets_.party.updatePartyStartTime(wholeSeconds(game.getBeginGameWaitTime()) - monotonicSeconds());
}

void LobbyTableFlow::resumeBidding(const YarvelGame& game) {
    const TableBidding& bidding = game.bidding();
    // Passes the timeout as the model holds it, without subtracting the current time as
    // updateTimeUntilPartyStart does.
    lobbyWidgets_.bidding.resumeBidding({bidding.biddingCategories, bidding.categoryListLength},
                                        wholeSeconds(game.getPhaseTimeoutSeconds()));
    pages_.showMenuFor(MenuType::Bidding);
}

void LobbyTableFlow::showChosenCategories(const YarvelGame& game) {
    const TableBidding& bidding = game.bidding();
    const int finalCount = static_cast<int>(bidding.finalCategories.size());
    CategoryBids chosen(bidding.biddingCategories, static_cast<int>(bidding.biddingCategories.size()));
    // Removes categories until only as many as the final ones are left, for example from six to
    // three. Stops early if a call removes nothing, because the size would then never change. If
    // the model has no final categories yet, the whole offer stays.
    while (finalCount > 0 && chosen.size() > finalCount) {
        if (!chosen.checkAndRemoveCategory(bidding.finalCategories)) break;
    }
    lobbyWidgets_.bidding.setChosenCategories(std::move(chosen));
    pages_.showMenuFor(MenuType::Bidding);
    controller().screen().setGlobalState(YarvelGlobalState::BiddingAfterResync);
    pages_.reshuffleUIAndShowPotValue();
}

void LobbyTableFlow::handlePlayerLeft(const std::string& playerId) {
    // Comes before the check of the strip, so the opponent slots are updated even if there is no
    // strip.
    lobbyWidgets_.opponentSearch.removePlayerFromPlayerHolderFor(playerId);

    YarvelPageView* strip = pages_.pageView();
    if (!strip) return;
    // Only a public table that is still waiting removes the player completely. Otherwise the
    // player remains visible as disabled.
    if (tableState() == TABLE_WAITING && isPublicGame()) {
        strip->removePlayer(playerId);
    } else {
        strip->disablePlayer(playerId);
    }
    pages_.updatePlayerCountLabel();
}

void LobbyTableFlow::handleNewAdmin() {
    if (tableState() != TABLE_WAITING || !isPartyGame()) return;
    // The local player can become the admin when another player leaves. The party room is then
    // shown again for the new role.
    if (currentGame()->isPartyAdmin()) lobbyWidgets_.party.showPartyMatchMaking();
}

void LobbyTableFlow::onGameInfoReceived() {
    // Measures the delay of the connection, because the countdown of the bidding depends on it.
    controller().configLoader().syncServerTime();
    pages_.removeJoiningNotice();
    lobbyWidgets_.party.hide();
    controller().panels().hideAnyOpenLayers();
    // The callback holds a pointer to this object, so the object must outlive the wait. Stopping
    // the actions of the layer also cancels the callback.
    lobbyWidgets_.layer.run(
        sequence(wait(kSecondsBeforeSlotsLeave), call([this] { pages_.animatePlayersToBottom(); })));
    quobi::logLine("YARVELQUIZ", "The game information was updated");
}

void LobbyTableFlow::onBiddingCategoriesReceived(const YarvelBiddingCategory& offeredCategories) {
    controller().panels().hideAnyOpenLayers();
    // Takes the time from the current game and not from the event, so the model has to be updated
    // before the event arrives here.
    lobbyWidgets_.bidding.startBidding({offeredCategories.categories, offeredCategories.categoryCount},
                                       wholeSeconds(currentGame()->getPhaseTimeoutSeconds()));
    pages_.showMenuFor(MenuType::Bidding);
}

void LobbyTableFlow::onFinalCategoriesReceived(const YarvelFinalCategories& finalCategories) {
    lobbyWidgets_.bidding.closeTutorial();
    controller().screen().setGlobalState(YarvelGlobalState::FinalCategories);
    pages_.reshuffleUIAndShowPotValue();
    lobbyWidgets_.bidding.updateWithFinalCategories(finalCategories.categories, finalCategories.totalBidAmount);
}

void LobbyTableFlow::showGamePlayScene() {
    quobi::logLine("YARVELQUIZ", "Will show gameplay scene");
    // Drops a pending move of the players, and also the wait of an earlier call, so that only one
    // change of scene is pending. It has to precede the run() below, which would otherwise be
    // stopped as well.
    lobbyWidgets_.layer.stopActions();
    lobbyWidgets_.scenery.animateInTransitionalClouds();
    lobbyWidgets_.layer.run(
        sequence(wait(kSecondsToCloseClouds), call([] { controller().navigation().showGamePlayScene(); })));
}

}  // namespace lobby
