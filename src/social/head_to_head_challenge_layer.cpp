#include "social/head_to_head_challenge_layer.h"

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/game_config.h"
#include "controller/game_controller.h"
#include "controller/play/joining.h"
#include "controller/play/party.h"
#include "controller/screens/scenes.h"
#include "controller/social/head_to_head.h"
#include "social/head_to_head_row.h"
#include "social/head_to_head_rules.h"
#include "social/panel_look.h"

using namespace engine;
using namespace social_look;

namespace {

constexpr float kRefreshSeconds = 10;

void joinInAsButtonSelector(const head_to_head::Way& way) {
    controller().joining().joinPublicTable(way.tableType, way.code);
    controller().joining().setJoinPlayerStateHTH(true);
}

void watchGameButtonSelector(const head_to_head::Way& way) {
    controller().joining().joinPublicTable(way.tableType, way.code);
    controller().joining().setWatchingPlayerStateHTH(true);
}

Ref<ListRow> makeRow(const HeadToHeadLayerInfoStruct& info) {
    const bool isParty = info.tableType == game_type::kParty;
    const head_to_head::Way way = head_to_head::wayTo(info);
    const HeadToHeadRow::Buttons buttons{.energyToJoin = isParty ? controller().config().getEnergyForParty()
                                                                 : controller().config().getEnergyForPublic(),
                                         .join = [way] { joinInAsButtonSelector(way); },
                                         .watch = [way] { watchGameButtonSelector(way); }};
    return create<HeadToHeadRow>(info, buttons);
}

void inviteUnlessSeated(const HeadToHeadLayerInfoStruct& info) {
    if (!head_to_head::isSeated(info)) controller().party().sendPartyChallenge({info.playerId});
}

void giveLobbyItsButtonBack() {
    if (LobbyScreen* lobby = controller().screen().runningLobby()) lobby->disableEnableHTHButton(true);
}

}  // namespace

HeadToHeadChallengeLayer::HeadToHeadChallengeLayer() : SlidePanelOf(kSlidesSilently) {
    const auto box = putBoxUnderTitle(kBoxWidth, kYellow, safeAreaTop());
    putTitle(*box, "HEAD TO HEAD CHALLENGE");
    const RowList::Rows rows{.count = [this] { return static_cast<int>(rows_.size()); },
                             .height = [](int) { return HeadToHeadRow::kHeight; },
                             .make = [this](int index) { return makeRow(rows_[index]); },
                             .touched = [this](int index) { inviteUnlessSeated(rows_[index]); }};
    tableView_ = put(*box, create<RowList>(listSizeIn(*box), rows), {0, kFootHeight});
}

void HeadToHeadChallengeLayer::setList(std::vector<HeadToHeadLayerInfoStruct> rows) {
    rows_ = std::move(rows);
    tableView_->refresh();
}

void HeadToHeadChallengeLayer::showing(bool /*isReopened*/) {
    unscheduleAll();
    schedule(&HeadToHeadChallengeLayer::updateTableViewDataScheduler, kRefreshSeconds);
}

void HeadToHeadChallengeLayer::hiding() {
    unscheduleAll();
    setList({});
    giveLobbyItsButtonBack();
}

// Enables the panel's button in the lobby again if the controller removes the open panel without hiding it, for example
// after the connection was lost.
void HeadToHeadChallengeLayer::leave() {
    if (isOpen()) giveLobbyItsButtonBack();
    SlidePanel::leave();
}

void HeadToHeadChallengeLayer::updateTableViewDataScheduler() {
    controller().headToHead().sendHeadToHeadChallengeList(true);
}
