/*
 * Creates and removes the page of the party room and runs its countdown. initParty() builds the
 * hidden page, showPartyMatchMaking() shows it and starts a timer on the panel, and hide() stops
 * that timer. Each tick of decreaseTime() works out the remaining time from a stored end time, and
 * the last one may start the party. The time is stored outside the page, so it can be set before
 * the page exists.
 */
#include "lobby/waiting/party_room.h"

#include "lobby/lobby_kit.h"
#include "lobby/waiting/party_name_box.h"
#include "lobby/waiting/party_panel.h"
#include "widgets/panels/title_bar.h"
#include "widgets/readouts/player_count_badge.h"

using namespace engine;

namespace lobby {

PartyRoom::PartyRoom(Node& layer, std::function<int()> countActivePlayers)
    : layer_(layer), countActivePlayers_(std::move(countActivePlayers)) {}

PartyRoom::~PartyRoom() = default;

void PartyRoom::initParty(Node& road, int playerCount) {
    removeNodes();
    const Vec2 middle{visibleSize().width / 2, (roadLayerHeight + TitleBar::positionAtTopOfScreen().y) / 2 + 16};
    panel_ = create<PartyPanel>();
    panel_->setPosition(middle);
    // Needs the panel's final position, so it follows setPosition(). It must also run before the
    // panel is added: both have the same z order, and the node added later is drawn in front.
    addBalloons(panel_->bounds());
    layer_.addChild(panel_, z::kPage);
    playerCountBadge_ = put(road, create<PlayerCountBadge>(playerCount), road.at(0.5f, 0));
    // hide() does not touch the badge, so it is hidden separately.
    hidePlayerCounter(false);
    hide();
}

// The balloons are partly hidden behind the panel.
void PartyRoom::addBalloons(const Rect& panelBounds) {
    const float width = visibleSize().width;
    balloons_ = put(layer_, create<Layer>(), {}, z::kPage);
    const auto dots = makeSprite("party_dots.png");
    dots->setScaleX(width / dots->width());
    put(*balloons_, dots, {width / 2, roadLayerHeight + roadYelloLayerHeight + dots->height() / 2});

    const auto add = [this](int number, Vec2 place, float lean) {
        put(*balloons_, makeSprite("party_balloon_" + std::to_string(number) + ".png"), place)->setRotation(lean);
    };
    add(1, {panelBounds.x + 22, panelBounds.top() - 30}, -20);
    add(2, {panelBounds.x + 8, panelBounds.center().y}, -12);
    add(3, {panelBounds.right() - 8, panelBounds.y + 130}, 12);
    add(4, {panelBounds.right() - 22, panelBounds.top() - 40}, 18);
}

void PartyRoom::showPartyMatchMaking() {
    if (!panel_) return;
    balloons_->setVisible(true);
    panel_->setVisible(true);
    // The badge can be missing while the panel exists, because hidePlayerCounter(true) removes it
    // alone.
    if (playerCountBadge_) playerCountBadge_->setVisible(true);
    panel_->refresh(secondsUntilStart_);
    restartCountdown();
}

void PartyRoom::hide() {
    if (!panel_) return;
    unschedulePartyTimer();
    balloons_->setVisible(false);
    panel_->setVisible(false);
    panel_->nameBox().setEditable(false);  // also closes the keyboard
}

void PartyRoom::removeNodes() {
    discard(panel_);
    discard(balloons_);
    hidePlayerCounter(true);
}

void PartyRoom::updatePlayerCountLabel(int count) {
    if (playerCountBadge_) playerCountBadge_->setCount(count);
}

void PartyRoom::hidePlayerCounter(bool remove) {
    if (playerCountBadge_) playerCountBadge_->setVisible(false);
    if (remove) discard(playerCountBadge_);
}

void PartyRoom::setSecondsUntilStart(std::int64_t seconds) {
    secondsUntilStart_ = seconds;
    // Storing the end time keeps late or skipped ticks from adding up to an error. If 90 seconds
    // are set at a clock value of 1000, the end is 1090, and a tick at 1031 shows 59.
    partyStartTimeSeconds_ = monotonicSeconds() + seconds;
}

void PartyRoom::updatePartyStartTime(std::int64_t seconds) {
    setSecondsUntilStart(seconds);
    // Showing the page again refreshes the labels and restarts the timer, which may have stopped
    // at the end of the previous countdown.
    if (panel_ && panel_->isVisible()) showPartyMatchMaking();
}

void PartyRoom::restartCountdown() {
    // Removes the old timer first, so that repeated calls leave one timer at most. With less than
    // one second left, none is started.
    unschedulePartyTimer();
    if (secondsUntilStart_ >= 1) panel_->schedule(&PartyRoom::decreaseTime, 1, {*this, &PartyRoom::decreaseTime});
}

void PartyRoom::unschedulePartyTimer() {
    if (panel_) panel_->unschedule(&PartyRoom::decreaseTime);
}

void PartyRoom::decreaseTime() {
    secondsUntilStart_ = partyStartTimeSeconds_ - monotonicSeconds();
    panel_->showSecondsUntilStart(secondsUntilStart_);
    if (secondsUntilStart_ > 0) return;
    // After "+1 MIN", waits for the new time. If the server rejects the request, the next tick starts the party.
    if (currentGame() && currentGame()->isExtensionPending()) return;

    // Stops the ticks before the start is requested, so that one countdown asks for it at most
    // once.
    unschedulePartyTimer();
    if (!currentGame()) return;
    // The player must be the admin, and at least two players must be active. If isTournament() is
    // true, the party is started without these two conditions.
    const bool isReady = currentGame()->isPartyAdmin() && countActivePlayers_() > 1;
    if (isReady || isTournament()) PartyPanel::startPartySelector();
}

}  // namespace lobby
