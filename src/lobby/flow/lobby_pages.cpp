/*
 * Switches between the pages of the lobby and builds or removes the widgets that belong to a
 * table. A normal change hides all pages, notes the target in scrollState_ and lets the background
 * scroll; updateScroll shows the target once shouldStopInNextFrame is set.
 * resetBackToGameSelection and showWinner skip the scrolling and replace that state at once. The
 * row of players, the joining notice and the result layer exist only at times, so the code tests
 * the row and the result for null before using them.
 */
#include "lobby/flow/lobby_pages.h"

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/economy/inventory.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "lobby/lobby_kit.h"
#include "results/result_layer.h"
#include "widgets/actions/reports.h"
#include "widgets/players/yarvel_page_view.h"
#include "widgets/web/web_view_layer.h"

using namespace engine;

namespace lobby {
namespace {

const char* waitingTitle() {
    if (isPartyGame()) return "FINDING FRIENDS";
    if (isTournament()) return "TOURNAMENT";
    if (isRelearningGame()) return "RELEARNING MODE";
    return "FINDING PLAYERS";
}

// Returns null for games that show a waiting page instead of a notice.
const char* joiningNoticeText() {
    // These texts also decide what is built: with a text, initMatchMaking creates neither the row
    // of players nor a waiting page.
    if (isTournament()) return "JOINING TOURNAMENT";
    if (isRelearningGame()) return "JOINING RELEARNING GAME";
    return nullptr;
}

}  // namespace

// Both arguments are kept by reference and must outlive this object.
LobbyPages::LobbyPages(LobbyWidgets& lobbyWidgets, ScrollState& scrollState)
    : lobbyWidgets_(lobbyWidgets), scrollState_(scrollState) {}
LobbyPages::~LobbyPages() = default;

void LobbyPages::scrollToMenu(MenuType page) {
    // currentMenu changes when the scrolling starts, not when the page appears. A second request
    // for the same target is therefore ignored while the background still moves.
    if (page == scrollState_.currentMenu) return;
    lobbyWidgets_.ownPortrait.hideLabels();
    hideAllMenus();
    scrollState_.currentMenu = page;
    scrollState_.isScrolling = true;
}

void LobbyPages::startScroll() {
    hideAllMenus();
    scrollState_.isScrolling = true;
    // Drops a stop that was requested earlier, which would otherwise end the new scrolling in the
    // next frame.
    scrollState_.shouldStopInNextFrame = false;
}

void LobbyPages::scrollToBiddingMenuWithDelay() {
    controller().screen().setGlobalState(YarvelGlobalState::ScrollingToBidding);
    placePlayersAtBottom();
    // scrollToMenu does nothing if the bidding is already the current page. Calling startScroll
    // first makes the background move in that case, too.
    startScroll();
    scrollToMenu(MenuType::Bidding);
}

void LobbyPages::updateScroll(float elapsedSeconds) {
    if (!scrollState_.isScrolling) return;
    lobbyWidgets_.scenery.scroll(elapsedSeconds);
    // The exchange clears the request as it is read, so the page is shown once for each request.
    if (std::exchange(scrollState_.shouldStopInNextFrame, false)) showMenuFor(scrollState_.currentMenu);
}

void LobbyPages::showMenuFor(MenuType page) {
    hideAllMenus();
    scrollState_.currentMenu = page;
    scrollState_.isScrolling = false;
    // The game selection returns early because it has no header, while the other pages slide
    // theirs in below.
    if (page == MenuType::GameSelection) {
        lobbyWidgets_.header.hide();
        showGameSelection();
        return onGameSelectionShown();
    }
    if (page == MenuType::MatchMaking) showMatchMaking();
    if (page == MenuType::Bidding) showBidding();
    lobbyWidgets_.header.slideHeaderIn(true);
    controller().panels().hideAnyOpenLayers();
}

// Pages are only hidden here and keep their nodes, but the result layer is removed. The portrait
// and the row of players are left alone, so callers must handle them.
void LobbyPages::hideAllMenus() {
    removeResultLayer();
    lobbyWidgets_.header.slideHeaderIn(false);
    lobbyWidgets_.header.setStatus("RUMBLING ON");
    lobbyWidgets_.selection.hide();
    lobbyWidgets_.opponentSearch.hide();
    lobbyWidgets_.party.hide();
    lobbyWidgets_.bidding.hide();
}

void LobbyPages::resetData() {
    lobbyWidgets_.selection.removeNodes();
    lobbyWidgets_.opponentSearch.removeSlots();
    lobbyWidgets_.party.removeNodes();
    removePlayersPageView();
    // The new portrait is hidden and has no table id yet. The refresh after it fills in the data
    // and can show it.
    lobbyWidgets_.ownPortrait.initPlayerHolder();
    refreshPlayerAvatar();
}

void LobbyPages::showGameSelection() {
    controller().screen().setGlobalState(YarvelGlobalState::GameSelection);
    updateJoiningNotice();
    lobbyWidgets_.selection.showGameSelection();
    lobbyWidgets_.ownPortrait.showOnGameSelectionPage();
    // Has to follow the building of the selection, because refreshPlayerAvatar does nothing until
    // the selection has been built once.
    refreshPlayerAvatar();
}

void LobbyPages::updateJoiningNotice() {
    const bool isAwaited = currentGame() && isTournament() && tableState() < TABLE_BID_ON_CATEGORY;
    // The old notice goes first in every case, so a repeated call replaces it instead of adding a
    // second one.
    removeJoiningNotice();
    if (!isAwaited) return;
    joiningNotice_ = controller().dialogs().showMessageDialog(POPUP_TYPE::Connecting, "JOINING TOURNAMENT");
}

// The steps that both ways to the game selection share: the end of a scroll in showMenuFor, and
// the direct return in resetBackToGameSelection.
void LobbyPages::onGameSelectionShown() {
    controller().inventory().askForNextEnergy();
    controller().panels().hideAnyOpenLayers();
    GameSelectionPage::askNewGuestForName();
}

void LobbyPages::resetBackToGameSelection() {
    // The game selection is also shown while the player waits for a tournament, so the current game is checked, too.
    if (lobbyWidgets_.selection.isShown() && !currentGame()) return GameSelectionPage::askNewGuestForName();
    removeWaitingNotices();
    reportRoundComplete();
    // Must happen before showGameSelection. With a tournament still current, updateJoiningNotice
    // could put up the notice for the very table that the player is leaving.
    controller().table().clearCurrentGame();

    // The fields not named here return to their defaults, so no scroll target of the table
    // survives. The portrait refresh below reads currentMenu and needs the new value.
    scrollState_ = {.currentMenu = MenuType::GameSelection};
    removeTableWidgets();

    // A selection that still has its nodes is only shown again. Otherwise it is built, and
    // showGameSelection sets the global state itself.
    if (lobbyWidgets_.selection.isBuilt()) {
        controller().screen().setGlobalState(YarvelGlobalState::GameSelection);
        lobbyWidgets_.selection.showAgain();
    } else {
        showGameSelection();
    }
    controller().dialogs().removeInfoDialog();
    // A profile or a result may have hidden the portrait, and a refresh alone would not bring it
    // back.
    lobbyWidgets_.ownPortrait.setVisible(true);
    refreshPlayerAvatar();
    onGameSelectionShown();
}

// Removes the notice that the player is joining a game. Also removes a timed notice of the type Message, such as
// "Starting Party".
void LobbyPages::removeWaitingNotices() {
    removeJoiningNotice();
    const auto* notice = controller().dialogs().findDialog<MessageDialog>(DialogSlot::TimedMessage);
    if (notice && notice->getPopUpType() == POPUP_TYPE::Message) {
        controller().dialogs().removeMessageDialogWithTimeout();
    }
}

void LobbyPages::removeTableWidgets() {
    // Stops what the old table had scheduled on the layer, so that it does not take effect on the
    // game selection.
    cancelPendingActions();
    lobbyWidgets_.header.slideHeaderIn(false);
    lobbyWidgets_.header.resetProgressBar();
    lobbyWidgets_.header.hidePartyInfoBtn(true);
    lobbyWidgets_.opponentSearch.removeSlots();
    lobbyWidgets_.party.removeNodes();
    lobbyWidgets_.party.setSecondsUntilStart(0);
    lobbyWidgets_.bidding.resetBidding();
    removePlayersPageView();
    removeResultLayer();
}

void LobbyPages::cancelPendingActions() {
    lobbyWidgets_.layer.stopActions();
    lobbyWidgets_.scenery.removeClouds();
}

void LobbyPages::initMatchMaking() {
    // Slots that still exist belong to an earlier search. In that case the portrait is rebuilt as
    // well, which also drops the old table id.
    if (lobbyWidgets_.opponentSearch.hasSlots()) resetData();
    lobbyWidgets_.party.removeNodes();
    removePlayersPageView();
    if (const char* notice = joiningNoticeText()) {
        // Tournaments and relearning games end here with playersPageView_ still null. Callers must
        // test it again after this method.
        joiningNotice_ = controller().dialogs().showMessageDialog(POPUP_TYPE::Message, notice);
        return;
    }

    lobbyWidgets_.ownPortrait.refreshName();
    playersPageView_ = put(lobbyWidgets_.layer, YarvelPageView::createYarvelPageView(), {}, z::kOnRoad);
    // Stays hidden until showMatchMaking, placePlayersAtBottom or animatePlayersToBottom shows it.
    playersPageView_->setVisible(false);
    // The callback captures this object, so the view must not outlive it. The portrait follows the
    // value that the view reports.
    playersPageView_->setShowPlayerProfileNotifierCallback(
        [this](bool shown) { lobbyWidgets_.ownPortrait.setVisible(shown); });

    if (isPartyOrPrivateGame()) {
        lobbyWidgets_.party.initParty(lobbyWidgets_.scenery.road(), playersPageView_->getTotalPlayerCount());
    } else {
        lobbyWidgets_.opponentSearch.createSlots();
    }
}

void LobbyPages::showMatchMaking() {
    controller().screen().setGlobalState(YarvelGlobalState::MatchMaking);
    controller().panels().removeAllLayerPtrs();
    lobbyWidgets_.selection.stopFriendSlideshow();
    // The row is missing if the page is reached without an earlier initMatchMaking, so it is built
    // now.
    if (!playersPageView_) {
        quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "MATCHMAKING",
                                            "showMatchMaking FROM PARALLAX::initMATCHMAKING");
        initMatchMaking();
    }

    lobbyWidgets_.header.show(waitingTitle());
    if (playersPageView_) playersPageView_->setVisible(true);
    lobbyWidgets_.ownPortrait.showOnMatchMakingPage();
    // Only a public game has the search page and keeps the trophies. The other games hide them
    // after the portrait is shown, because showing it for this page can turn them on.
    if (isPublicGame()) return lobbyWidgets_.opponentSearch.show();
    lobbyWidgets_.ownPortrait.setTrophiesVisible(false);
    if (tableState() != TABLE_GAME_INFO) lobbyWidgets_.party.showPartyMatchMaking();
}

void LobbyPages::showBidding() {
    controller().panels().removeAllLayerPtrs();
    if (WebViewLayer* page = WebViewLayer::current()) page->closeWebView();
    controller().inventory().askForNextEnergy();
    controller().dialogs().removeInfoDialog();
    controller().screen().setGlobalState(YarvelGlobalState::Bidding);
    removeWaitingNotices();

    lobbyWidgets_.header.show("BID NOW");
    if (!isPublicGame()) lobbyWidgets_.header.addPartyInfoButton();
    lobbyWidgets_.bidding.showBidding();
    placePlayersAtBottom();
    lobbyWidgets_.party.hidePlayerCounter(true);
    // Shown first, in case a profile had hidden it. The next call then lowers it and hides the
    // trophies.
    lobbyWidgets_.ownPortrait.setVisible(true);
    lobbyWidgets_.ownPortrait.setMainPlayerHolderPosition(true);
}

void LobbyPages::placePlayersAtBottom() {
    // Games with a joining notice are left out, because initMatchMaking would only put up that
    // notice and create no row.
    if (!playersPageView_ && !joiningNoticeText()) initMatchMaking();
    lobbyWidgets_.opponentSearch.hide();
    if (!playersPageView_) return;
    playersPageView_->setVisible(true);
    playersPageView_->animatePlayers(false);
}

void LobbyPages::animatePlayersToBottom() {
    if (playersPageView_) {
        playersPageView_->animatePlayers(true);
        playersPageView_->setVisible(true);
    }
    lobbyWidgets_.opponentSearch.animatePlayersToBottom();
}

void LobbyPages::updateUIWithPlayer(const YarvelPlayer& player) {
    // Without the player's own data, the local player could not be told from the others, so the
    // update is dropped.
    if (!controller().me().getMineInfo()) return;
    // The local player gets no slot and no button in the row; the portrait only takes over the id
    // used by the table.
    if (controller().me().isMe(player.playerId)) return lobbyWidgets_.ownPortrait.setPlayerId(player.playerId);

    // In a public game, the player is added to the search slots as well as to the row.
    if (isPublicGame()) lobbyWidgets_.opponentSearch.addPlayer(player);
    if (!playersPageView_) return;

    // While the player waits for a public game or a tournament, the button of a new player on the road stays hidden
    // until animatePlayers() shows it. Otherwise, it appears immediately.
    const bool waitsAbove = (isPublicGame() || isTournament()) && tableState() < TABLE_BIDDING;
    // Returns before the count is updated. In a party, by contrast, the player appears at once and
    // the number in the party room changes with it.
    if (waitsAbove) return playersPageView_->addNewPlayer(player);
    playersPageView_->addAndAnimatePlayer(player);
    updatePlayerCountLabel();
}

void LobbyPages::updatePlayerCountLabel() {
    if (playersPageView_) lobbyWidgets_.party.updatePlayerCountLabel(playersPageView_->getTotalPlayerCount());
}

std::vector<std::string> LobbyPages::getVectorOfPageViewPlayerIDs() const {
    return playersPageView_ ? playersPageView_->getVectorOfPlayerIDs() : std::vector<std::string>{};
}

void LobbyPages::removePlayersPageView() {
    // The view clears its own data while it still exists. Afterwards the reference must be null,
    // since the other methods take that to mean that there is no row.
    if (playersPageView_) playersPageView_->ErasePageViewDataAndCLeanUp(true);
    discard(playersPageView_);
}

void LobbyPages::reshuffleUIAndShowPotValue() {
    if (lobbyWidgets_.bidding.isBuilt()) lobbyWidgets_.header.setStatus("SELECTED CATEGORIES");
}

void LobbyPages::showWinner(const YarvelGameResult& result) {
    hideAllMenus();
    cancelPendingActions();
    // No page is current while the result is shown, so a later scrollToMenu to any page is carried
    // out.
    scrollState_ = {};
    removeJoiningNotice();
    controller().dialogs().removePartyInfoDialog();
    controller().dialogs().removeInfoDialog();
    lobbyWidgets_.bidding.resetBidding();
    // Brings the portrait back to its normal height before it is hidden, so that it is in the
    // right place when it returns.
    lobbyWidgets_.ownPortrait.setMainPlayerHolderPosition(false);
    lobbyWidgets_.ownPortrait.setVisible(false);  // otherwise the result would cover half of the portrait
    lobbyWidgets_.header.resetProgressBar();

    // hideAllMenus has already removed an earlier result, so there is at most one layer.
    resultLayer_ = put(lobbyWidgets_.layer, ResultLayer::createResult(), {}, z::kOverPage);
    resultLayer_->setResultList(result);
}

void LobbyPages::removeResultLayer() { discard(resultLayer_); }

void LobbyPages::refreshPlayerAvatar() {
    if (!lobbyWidgets_.selection.wasEverBuilt()) return;
    lobbyWidgets_.ownPortrait.refreshPlayerAvatar(scrollState_.currentMenu);
    updateChips();
}

void LobbyPages::updateChips() {
    // Updates the number wherever it is displayed: on the portrait, the bidding page, the game
    // selection and an open result.
    lobbyWidgets_.ownPortrait.refreshTrophies();
    // The party room shows the number of players instead of the trophies.
    const bool isInParty = currentGame() && isPartyGame() && scrollState_.currentMenu != MenuType::GameSelection;
    // Has to come after the portrait's own refresh, which may have shown the trophies again.
    if (isInParty) lobbyWidgets_.ownPortrait.setTrophiesVisible(false);
    lobbyWidgets_.bidding.updateChips();
    lobbyWidgets_.selection.updateChips();
    if (resultLayer_) resultLayer_->updateChips();
}

}  // namespace lobby
