/*
 * Keeps the lobby in step with the joined table, using single events and the stored model of the
 * current game. Events enter through applyAnimatedMoves, which unpacks each payload and passes it
 * to a handler. A TableShown event and reSyncGame read the whole model instead and choose a page
 * by the state of the table. In both cases the strip of players has to be in place before the
 * players are put on it. The last step is showGamePlayScene, which stops the delayed actions of
 * the layer and leaves for the play scene behind the clouds.
 */
#include "lobby/flow/lobby_table.h"

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/economy/store.h"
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
constexpr float kSecondsToLookAround = 1.5f;
constexpr float kSecondsToCloseClouds = 1;
constexpr int kNoticeSeconds = 3;

// Depends on the order of TableState: both ends of the range count, and a state inserted between
// them would be treated as part of the questions too.
bool isAskingQuestions(TableState state) { return state >= TABLE_ASK_QUESTION && state <= TABLE_ROUND_RESULT; }

// Converts a time from the server. Returns 0 if the value is so large that it cannot be a time.
std::int64_t wholeSeconds(double seconds) {
    // Far below the largest 64-bit integer (about 9.2e18), so the cast cannot overflow. The cast
    // drops the fraction: 1700.9 becomes 1700, while 1e20 gives 0. NaN also gives 0, because it
    // fails both comparisons.
    constexpr double kFarthest = 1e15;
    return seconds > -kFarthest && seconds < kFarthest ? static_cast<std::int64_t>(seconds) : 0;
}

void announce(const char* text) {
    controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Message, text, kNoticeSeconds);
}

}  // namespace

// Clears what the previous game left behind before it shows anything. The delayed actions are
// cancelled first, so that none of them runs on the new page. Does nothing if the player is not
// logged in.
void LobbyTable::startGame(bool showNow) {
    if (!controller().me().isLoggedIn()) return;
    pages_.cancelDelays();
    controller().panels().hideAnyOpenLayers();
    quobi::logLine("MATCHMAKING", "startgame() FROM PARALLAX::initMATCHMAKING");
    parts_.bidding.resetBidding();
    parts_.header.hidePartyInfoBtn(true);
    pages_.initMatchMaking();
    if (!showNow) return pages_.startScroll();

    // Stays false until the state of the table is known. showTable and setYarvelGame set it again.
    travel_.showMenuOnScroll = false;
    controller().table().validatePlayers();
    if (isPublicGame()) {
        pages_.showMenuFor(MenuType::MatchMaking);
        if (currentGame()) seatPlayersOf(*currentGame());
    } else {
        pages_.startScroll();
        pages_.scrollToMenu(MenuType::MatchMaking);
    }
}

void LobbyTable::applyAnimatedMoves(const YarvelAnimations& event) {
    const TablePayload& payload = event.payload;
    switch (event.eventCode) {
        case UiEvent::TableShown:
            if (currentGame()) showTable(*currentGame());
            break;
        case UiEvent::PlayerJoined:
            if (const auto player = payload.as<YarvelPlayer>()) pages_.updateUIWithPlayer(*player);
            break;
        case UiEvent::PlayerLeft:
            if (const auto leave = payload.as<CPPLeaveTableReceived>()) handlePlayerLeft(leave->leave);
            // Runs even if the payload could not be read, because the admin is taken from the
            // model and not from the event.
            handleNewAdmin();
            break;
        case UiEvent::GameInfo:
            onGameInfoReceived();
            break;
        case UiEvent::BiddingCategories:
            if (const auto offer = payload.as<YarvelBiddingCategory>()) onBiddingOffer(*offer);
            break;
        case UiEvent::FinalCategories:
            if (const auto finals = payload.as<YarvelFinalCategories>()) onFinalCategories(*finals);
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

// Called when the server has sent the complete state of the table, after the player has joined it or logged in again.
void LobbyTable::showTable(const YarvelGame& game) {
    const TableState state = game.getGameState();
    // A table in TABLE_RESULTS is handled like one that still gathers players. showGatheringTable
    // makes an exception for a relearning game.
    if (state == TABLE_WAITING || state == TABLE_GAME_INFO || state == TABLE_RESULTS) {
        showGatheringTable(game);
    } else if (state == TABLE_BID_ON_CATEGORY) {
        pages_.scrollToBiddingMenuWithDelay();
    } else if (state == TABLE_BIDDING) {
        resumeBidding(game);
    } else if (state == TABLE_FINAL_CATEGORIES) {
        showChosenCategories(game);
        parts_.bidding.updateWithFinalCategories(game.bidding().finalCategories, game.bidding().finalCategoriesTotal);
    } else if (isAskingQuestions(state)) {
        showGamePlayScene();
    }
    pages_.showOrRemoveJoiningNotice();

    if (hasOpponents() && !pages_.pageView()) pages_.initMatchMaking();
    // Compares the strip with the model in both directions. If the strip shows A, B and C and the
    // model holds A, C and D, B is handled as a player who left, and then A, C and D are passed on
    // to be shown.
    unseatThoseMissingFrom(game);
    seatPlayersOf(game);
    // The strip can still be null here, because initMatchMaking() shows a notice instead of a
    // strip for a tournament or a relearning game.
    if (pages_.pageView() && isPublicGame() && state != TABLE_WAITING) {
        pages_.pageView()->animatePlayers(true);
    }

    if (state <= TABLE_GAME_INFO) travel_.showMenuOnScroll = true;
    if (state == TABLE_GAME_INFO) onGameInfoReceived();
}

void LobbyTable::showGatheringTable(const YarvelGame& game) {
    parts_.bidding.resetBidding();
    if (isParty()) {
        takePartyTime(game);
        pages_.scrollToMenu(MenuType::MatchMaking);
        // Updates a party room that is already shown. It may have missed a new name, admin or start time.
        parts_.party.updatePartyStartTime(parts_.party.partyTimeLeft());
    } else if (isTournament()) {
        // Replaces a page that belongs to an earlier table.
        if (travel_.currentMenu != MenuType::GameSelection) pages_.scrollToMenu(MenuType::MatchMaking);
        announce("STARTING TOURNAMENT");
    } else if (isRelearning()) {
        // Returns from this method only. showTable still updates the joining notice and the
        // players afterwards.
        if (game.getGameState() == TABLE_RESULTS) return controller().store().askForRelearningData(true, true);
        announce("STARTING RELEARNING GAME ");
    } else if (game.getPlayers().size() < 2) {
        pages_.scrollToMenu(MenuType::MatchMaking);
    } else {
        pages_.showMenuFor(MenuType::MatchMaking);
    }
}

void LobbyTable::reSyncGame() {
    if (!currentGame()) return;
    const YarvelGame& game = *currentGame();
    const TableState state = game.getGameState();
    setYarvelGame(game);
    pages_.hideAllMenus();
    // Stops the countdown of an earlier bidding. Otherwise the countdown would continue and send the old bids.
    if (state != TABLE_BIDDING) parts_.bidding.resetBidding();

    if (state == TABLE_WAITING || state == TABLE_GAME_INFO) {
        if (isParty()) takePartyTime(game);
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

// Builds the strip again from the model. The order matters: resetData() removes the old strip,
// initMatchMaking() creates the new one, and only then can the players be added.
void LobbyTable::setYarvelGame(const YarvelGame& game) {
    travel_.isScrolling = false;
    travel_.showMenuOnScroll = true;
    pages_.resetData();
    quobi::logLine("MATCHMAKING", "SET YARVEL GAME FROM PARALLAX::initMATCHMAKING");
    pages_.initMatchMaking();
    seatPlayersOf(game);
}

void LobbyTable::seatPlayersOf(const YarvelGame& game) {
    for (const auto& player : game.getPlayers()) pages_.updateUIWithPlayer(*player);
}

// Removes players who left while the connection was lost, because the server does not report them again.
void LobbyTable::unseatThoseMissingFrom(const YarvelGame& game) {
    // The ids are returned by value, so handlePlayerLeft can change the strip during the loop.
    for (const std::string& playerId : pages_.getVectorOfPageViewPlayerIDs()) {
        if (!game.getPlayerInfoForId(playerId)) handlePlayerLeft(playerId);
    }
}

// Turns the moment when the party begins into the seconds that remain. With a start at 5000 and a
// clock at 4880, the room gets 120. A start in the past gives a negative number.
void LobbyTable::takePartyTime(const YarvelGame& game) {
    parts_.party.setPartyTimeLeft(wholeSeconds(game.getBeginGameWaitTime()) - steadySeconds());
}

void LobbyTable::resumeBidding(const YarvelGame& game) {
    const TableBidding& bidding = game.bidding();
    parts_.bidding.resumeOffer({bidding.biddingCategories, bidding.categoryListLength},
                               wholeSeconds(game.getPhaseTimeout()));
    pages_.showMenuFor(MenuType::Bidding);
}

void LobbyTable::showChosenCategories(const YarvelGame& game) {
    const TableBidding& bidding = game.bidding();
    const int finals = static_cast<int>(bidding.finalCategories.size());
    CategoryBids chosen(bidding.biddingCategories, static_cast<int>(bidding.biddingCategories.size()));
    // Reduces the full offer to the chosen categories. With six offered and three final ones, the
    // loop ends when three are left. The break prevents an endless loop if a call cannot remove
    // anything. Without final categories, the whole offer is kept.
    while (finals > 0 && chosen.size() > finals) {
        if (!chosen.checkAndRemoveCategory(bidding.finalCategories)) break;
    }
    parts_.bidding.takeClosedOffer(std::move(chosen));
    pages_.showMenuFor(MenuType::Bidding);
    controller().screen().setGlobalState(YarvelGlobalState::BiddingAfterResync);
    pages_.reshuffleUIAndShowPotValue();
}

void LobbyTable::handlePlayerLeft(const std::string& playerId) {
    parts_.seats.removePlayerFromPlayerHolderFor(playerId);

    YarvelPageView* strip = pages_.pageView();
    if (!strip) return;
    // Before a public game begins, the player disappears from the strip. In other cases the player
    // stays there, but disabled.
    if (tableState() == TABLE_WAITING && isPublicGame()) {
        strip->removePlayer(playerId);
    } else {
        strip->disablePlayer(playerId);
    }
    pages_.updatePlayerCountLabel();
}

void LobbyTable::handleNewAdmin() {
    if (tableState() != TABLE_WAITING || !isParty()) return;
    if (currentGame()->isPartyAdmin()) parts_.party.showPartyMatchMaking();
}

void LobbyTable::onGameInfoReceived() {
    pages_.removeJoiningNotice();
    parts_.party.hide();
    controller().panels().hideAnyOpenLayers();
    // The action uses this object after the wait, so the object must still exist then.
    // showGamePlayScene stops the action if it is still waiting.
    parts_.layer.run(sequence(wait(kSecondsToLookAround), call([this] { pages_.animatePlayersToBottom(); })));
    quobi::logLine("YARVELQUIZ", "The game information was updated");
}

void LobbyTable::onBiddingOffer(const YarvelBiddingCategory& offer) {
    controller().panels().hideAnyOpenLayers();
    // The event brings the categories, but the end of the phase comes from the model. The model
    // must therefore be up to date before this event is handled.
    parts_.bidding.takeOffer({offer.categories, offer.listLength}, wholeSeconds(currentGame()->getPhaseTimeout()));
    pages_.showMenuFor(MenuType::Bidding);
}

void LobbyTable::onFinalCategories(const YarvelFinalCategories& finals) {
    parts_.bidding.closeTutorial();
    controller().screen().setGlobalState(YarvelGlobalState::FinalCategories);
    pages_.reshuffleUIAndShowPotValue();
    parts_.bidding.updateWithFinalCategories(finals.categories, finals.totalValue);
}

void LobbyTable::showGamePlayScene() {
    quobi::logLine("YARVELQUIZ", "Will show gameplay scene");
    // Must come before the new wait is started, or it would stop that one too. It also removes the
    // wait of an earlier call: if a second call follows after 0.4 seconds, the scene opens 1.4
    // seconds after the first.
    parts_.layer.stopActions();
    parts_.world.animateInTransitionalClouds();
    parts_.layer.run(
        sequence(wait(kSecondsToCloseClouds), call([] { controller().navigation().showGamePlayScene(); })));
}

}  // namespace lobby
