/*
 * Displays the online friends and requests a new list on a timer while the panel is open. Each
 * answer arrives through setList(), which replaces friends_ and reloads the rows from it. The
 * buttons of a row join or watch the friend's table, while a tap on the row sends an invitation.
 * Hiding the panel stops the timer, empties the list and enables the lobby's button again.
 */
#include "social/head_to_head_challenge_layer.h"

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/game_config.h"
#include "controller/game_controller.h"
#include "controller/play/party.h"
#include "controller/play/seat_manager.h"
#include "controller/screens/scenes.h"
#include "controller/social/head_to_head.h"
#include "social/head_to_head_row.h"
#include "social/head_to_head_rules.h"
#include "social/panel_style.h"

using namespace engine;
using namespace social_style;

namespace {

constexpr float kRefreshSeconds = 10;

void joinInAsButtonSelector(const head_to_head::JoinTableRequest& request) {
    controller().seatManager().joinPublicTable(request.tableType, request.code);
    controller().seatManager().setJoinPlayerStateHTH(true);
}

// Makes the same join call as joinInAsButtonSelector(). Only the state that is set afterwards
// differs.
void watchGameButtonSelector(const head_to_head::JoinTableRequest& request) {
    controller().seatManager().joinPublicTable(request.tableType, request.code);
    controller().seatManager().setWatchingPlayerStateHTH(true);
}

Ref<ListRow> makeRow(const HeadToHeadLayerInfoStruct& info) {
    const bool isParty = info.tableType == game_type::kParty;
    // The buttons capture a copy of the request, not the entry, because setList() may replace
    // friends_ while the row still exists.
    const head_to_head::JoinTableRequest request = head_to_head::joinRequestFor(info);
    const HeadToHeadRow::ButtonSettings buttons{
        .energyCost = isParty ? controller().config().getEnergyForParty() : controller().config().getEnergyForPublic(),
        .onJoin = [request] { joinInAsButtonSelector(request); },
        .onWatch = [request] { watchGameButtonSelector(request); }};
    return create<HeadToHeadRow>(info, buttons);
}

void inviteIfNotAtTable(const HeadToHeadLayerInfoStruct& info) {
    // A tap on a friend who is already at a table does nothing. That friend can be joined or
    // watched with the buttons.
    if (!head_to_head::isAtTable(info)) controller().party().sendPartyChallenge({info.playerId});
}

void enableLobbyButton() {
    // The result is null if the lobby is not the running screen, and then there is no button to
    // enable.
    if (LobbyScreen* lobby = controller().screen().runningLobby()) lobby->disableEnableHTHButton(true);
}

}  // namespace

HeadToHeadChallengeLayer::HeadToHeadChallengeLayer() : SlidePanelOf(kSilentSlideOptions) {
    const auto box = addBoxBelowTitle(kBoxWidth, kYellow, safeAreaTopInset());
    putTitleBar(*box, "HEAD TO HEAD CHALLENGE");
    const RowList::Callbacks callbacks{.rowCount = [this] { return static_cast<int>(friends_.size()); },
                                       .rowHeight = [](int) { return HeadToHeadRow::kHeight; },
                                       .makeRow = [this](int index) { return makeRow(friends_[index]); },
                                       .onRowTapped = [this](int index) { inviteIfNotAtTable(friends_[index]); }};
    friendList_ = put(*box, create<RowList>(listSizeAboveFooter(*box), callbacks), {0, kFooterHeight});
}

void HeadToHeadChallengeLayer::setList(std::vector<HeadToHeadLayerInfoStruct> friends) {
    friends_ = std::move(friends);
    // The list is replaced every few seconds, so jumping back to the top would interrupt a player
    // who is scrolling.
    friendList_->reloadKeepingScrollPosition();
}

void HeadToHeadChallengeLayer::onShow(bool /*isReopened*/) {
    // Stops an earlier timer first, so that reopening the panel does not leave two of them
    // running.
    unscheduleAll();
    schedule(&HeadToHeadChallengeLayer::updateTableViewDataScheduler, kRefreshSeconds);
}

void HeadToHeadChallengeLayer::onHide() {
    unscheduleAll();
    setList({});
    enableLobbyButton();
}

// Enables the panel's button in the lobby again if the controller removes the open panel without hiding it.
void HeadToHeadChallengeLayer::onLeaveStage() {
    // After a normal hide, onHide() has already enabled the button. The check comes before the
    // base class handles the removal.
    if (isOpen()) enableLobbyButton();
    SlidePanel::onLeaveStage();
}

void HeadToHeadChallengeLayer::updateTableViewDataScheduler() {
    controller().headToHead().sendHeadToHeadChallengeList(true);
}
