#include "lobby/flow/lobby_pages.h"

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/economy/inventory.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "lobby/lobby_kit.h"
#include "results/result_layer.h"
#include "widgets/errands/reports.h"
#include "widgets/players/yarvel_page_view.h"

using namespace engine;

namespace lobby {
namespace {

const char* waitingTitle() {
    if (isParty()) return "FINDING FRIENDS";
    if (isTournament()) return "TOURNAMENT";
    if (isRelearning()) return "RELEARNING MODE";
    return "FINDING PLAYERS";
}

// Returns null for games that show a waiting page instead of a notice.
const char* joiningNotice() {
    if (isTournament()) return "JOINING TOURNAMENT";
    if (isRelearning()) return "JOINING RELEARNING GAME";
    return nullptr;
}

}  // namespace

LobbyPages::LobbyPages(Components& components, Travel& travel) : parts_(components), travel_(travel) {}
LobbyPages::~LobbyPages() = default;

void LobbyPages::scrollToMenu(MenuType page) {
    if (page == travel_.currentMenu) return;
    parts_.ownSeat.hideLabels();
    hideAllMenus();
    travel_.currentMenu = page;
    travel_.isScrolling = true;
}

void LobbyPages::startScroll() {
    hideAllMenus();
    travel_.isScrolling = true;
    travel_.showMenuOnScroll = false;
}

void LobbyPages::scrollToBiddingMenuWithDelay() {
    controller().screen().setGlobalState(YarvelGlobalState::ScrollingToBidding);
    placePlayersAtBottom();
    startScroll();
    scrollToMenu(MenuType::Bidding);
}

void LobbyPages::travel(float seconds) {
    if (!travel_.isScrolling) return;
    parts_.world.travel(seconds);
    if (std::exchange(travel_.showMenuOnScroll, false)) showMenuFor(travel_.currentMenu);
}

void LobbyPages::showMenuFor(MenuType page) {
    hideAllMenus();
    travel_.currentMenu = page;
    travel_.isScrolling = false;
    if (page == MenuType::GameSelection) {
        parts_.header.hide();
        showGameSelection();
        return welcomeToGameSelection();
    }
    if (page == MenuType::MatchMaking) showMatchMaking();
    if (page == MenuType::Bidding) showBidding();
    parts_.header.slideHeaderIn(true);
    controller().panels().hideAnyOpenLayers();
}

void LobbyPages::hideAllMenus() {
    removeResult();
    parts_.header.slideHeaderIn(false);
    parts_.header.setStatus("RUMBLING ON");
    parts_.selection.hide();
    parts_.seats.hide();
    parts_.party.hide();
    parts_.bidding.hide();
}

void LobbyPages::resetData() {
    parts_.selection.takeDown();
    parts_.seats.takeDown();
    parts_.party.takeDown();
    removePageView();
    parts_.ownSeat.initPlayerHolder();
    refreshPlayerAvatar();
}

void LobbyPages::showGameSelection() {
    controller().screen().setGlobalState(YarvelGlobalState::GameSelection);
    showOrRemoveJoiningNotice();
    parts_.selection.showGameSelection();
    parts_.ownSeat.showOnGameSelection();
    refreshPlayerAvatar();
}

void LobbyPages::showOrRemoveJoiningNotice() {
    const bool isAtSelection = travel_.currentMenu == MenuType::GameSelection;
    const bool isAwaited = currentGame() && isTournament() && tableState() < TABLE_BID_ON_CATEGORY;
    removeJoiningNotice();
    if (!isAtSelection || !isAwaited) return;
    joiningNotice_ = controller().dialogs().showMessageDialog(POPUP_TYPE::Connecting, "JOINING TOURNAMENT");
}

void LobbyPages::welcomeToGameSelection() {
    controller().inventory().askForNextEnergy();
    controller().panels().hideAnyOpenLayers();
    SelectionPage::askNewGuestForName();
}

void LobbyPages::resetBackToGameSelection() {
    // The game selection is also shown while the player waits for a tournament, so the current game is checked, too.
    if (parts_.selection.isShown() && !currentGame()) return SelectionPage::askNewGuestForName();
    removeNoticesOfWaiting();
    reportRoundComplete();
    controller().table().clearCurrentGame();

    travel_ = {.currentMenu = MenuType::GameSelection};
    takeDownTable();

    if (parts_.selection.isBuilt()) {
        controller().screen().setGlobalState(YarvelGlobalState::GameSelection);
        parts_.selection.showAgain();
    } else {
        showGameSelection();
    }
    controller().dialogs().removeInfoDialog();
    parts_.ownSeat.setShown(true);
    refreshPlayerAvatar();
    welcomeToGameSelection();
}

// Removes the notice that the player is joining a game. Also removes a message with a time limit, such as "Starting
// Party", because the player cannot close it.
void LobbyPages::removeNoticesOfWaiting() {
    removeJoiningNotice();
    const auto* notice = controller().dialogs().findDialog<MessageDialog>(DialogSlot::TimedMessage);
    if (notice && notice->getPopUpType() == POPUP_TYPE::Message) {
        controller().dialogs().removeMessageDialogWithTimeout();
    }
}

void LobbyPages::takeDownTable() {
    cancelDelays();
    parts_.header.slideHeaderIn(false);
    parts_.header.resetProgress();
    parts_.header.hidePartyInfoBtn(true);
    parts_.seats.takeDown();
    parts_.party.takeDown();
    parts_.party.setPartyTimeLeft(0);
    parts_.bidding.resetBidding();
    removePageView();
    removeResult();
}

void LobbyPages::cancelDelays() {
    parts_.layer.stopActions();
    parts_.world.clearClouds();
}

void LobbyPages::initMatchMaking() {
    if (parts_.seats.isBuilt()) resetData();
    parts_.party.takeDown();
    removePageView();
    if (const char* notice = joiningNotice()) {
        joiningNotice_ = controller().dialogs().showMessageDialog(POPUP_TYPE::Message, notice);
        return;
    }

    parts_.ownSeat.refreshName();
    pageView_ = put(parts_.layer, YarvelPageView::createYarvelPageView(), {}, z::kOnRoad);
    pageView_->setVisible(false);
    pageView_->setShowPlayerProfileNotifierCallback([this](bool shown) { parts_.ownSeat.setShown(shown); });

    if (isPartyOrPrivate()) {
        parts_.party.initParty(parts_.world.road(), pageView_->getTotalPlayerCount());
    } else {
        parts_.seats.build();
    }
}

void LobbyPages::showMatchMaking() {
    controller().screen().setGlobalState(YarvelGlobalState::MatchMaking);
    controller().panels().removeAllLayerPtrs();
    parts_.selection.stopHTHButtonsAvatars();
    if (!pageView_) {
        quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "MATCHMAKING",
                                            "showMatchMaking FROM PARALLAX::initMATCHMAKING");
        initMatchMaking();
    }

    parts_.header.show(waitingTitle());
    if (pageView_) pageView_->setVisible(true);
    parts_.ownSeat.showOnMatchMaking();
    if (isPublicGame()) return parts_.seats.show();
    parts_.ownSeat.showTrophies(false);
    if (tableState() != TABLE_GAME_INFO) parts_.party.showPartyMatchMaking();
}

void LobbyPages::showBidding() {
    controller().panels().removeAllLayerPtrs();
    controller().inventory().askForNextEnergy();
    controller().dialogs().removeInfoDialog();
    controller().screen().setGlobalState(YarvelGlobalState::Bidding);
    removeNoticesOfWaiting();

    parts_.header.show("BID NOW");
    if (!isPublicGame()) parts_.header.addPartyInfoButton();
    parts_.bidding.showBidding();
    placePlayersAtBottom();
    parts_.party.hidePlayerCounter(true);
    parts_.ownSeat.setShown(true);
    parts_.ownSeat.setMainPlayerHolderPosition(true);
}

void LobbyPages::placePlayersAtBottom() {
    if (!pageView_ && !joiningNotice()) initMatchMaking();
    parts_.seats.hide();
    if (!pageView_) return;
    pageView_->setVisible(true);
    pageView_->animatePlayers(false);
}

void LobbyPages::animatePlayersToBottom() {
    if (pageView_) {
        pageView_->animatePlayers(true);
        pageView_->setVisible(true);
    }
    parts_.seats.animatePlayersToBottom();
}

void LobbyPages::updateUIWithPlayer(const YarvelPlayer& player) {
    if (!controller().me().getMineInfo()) return;
    if (controller().me().isMe(player.playerId)) return parts_.ownSeat.sitDown(player.playerId);

    if (isPublicGame()) parts_.seats.seatPlayer(player);
    if (!pageView_) return;

    // In public games and tournaments, the player buttons on the road stay hidden until the game begins. In a party,
    // they are visible from the start.
    const bool waitsAbove = (isPublicGame() || isTournament()) && tableState() < TABLE_BIDDING;
    if (waitsAbove) return pageView_->addNewPlayer(player);
    pageView_->addAndAnimatePlayer(player);
    updatePlayerCountLabel();
}

void LobbyPages::updatePlayerCountLabel() {
    if (pageView_) parts_.party.updatePlayerCountLabel(pageView_->getTotalPlayerCount());
}

std::vector<std::string> LobbyPages::getVectorOfPageViewPlayerIDs() const {
    return pageView_ ? pageView_->getVectorOfPlayerIDs() : std::vector<std::string>{};
}

void LobbyPages::removePageView() {
    if (pageView_) pageView_->ErasePageViewDataAndCLeanUp(true);
    discard(pageView_);
}

void LobbyPages::reshuffleUIAndShowPotValue() {
    if (parts_.bidding.isBuilt()) parts_.header.setStatus("SELECTED CATEGORIES");
}

void LobbyPages::showWinner(const YarvelGameResult& result) {
    hideAllMenus();
    cancelDelays();
    travel_ = {};
    removeJoiningNotice();
    controller().dialogs().removePartyInfoDialog();
    controller().dialogs().removeInfoDialog();
    parts_.bidding.resetBidding();
    parts_.ownSeat.setMainPlayerHolderPosition(false);
    parts_.ownSeat.setShown(false);  // otherwise the result would cover half of the portrait
    parts_.header.resetProgress();

    result_ = put(parts_.layer, ResultLayer::createResult(), {}, z::kOverPage);
    result_->setResultList(result);
}

void LobbyPages::removeResult() { discard(result_); }

void LobbyPages::refreshPlayerAvatar() {
    if (!parts_.selection.wasEverBuilt()) return;
    parts_.ownSeat.refreshPlayerAvatar(travel_.currentMenu);
    updateChips();
}

void LobbyPages::updateChips() {
    parts_.ownSeat.refreshTrophies();
    // In a party, the number of players is shown instead of the trophies.
    const bool isInParty = currentGame() && isParty() && travel_.currentMenu != MenuType::GameSelection;
    if (isInParty) parts_.ownSeat.showTrophies(false);
    parts_.bidding.updateChips();
    parts_.selection.updateChips();
    if (result_) result_->updateChips();
}

}  // namespace lobby
