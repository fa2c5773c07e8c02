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
    takeDown();
    const Vec2 middle{visibleSize().width / 2, (roadLayerHeight + TitleBar::topOfScreen().y) / 2 + 16};
    panel_ = create<PartyPanel>();
    panel_->setPosition(middle);
    addBalloons(panel_->bounds());
    layer_.addChild(panel_, z::kPage);
    playerCounter_ = put(road, create<PlayerCountBadge>(playerCount), road.at(0.5f, 0));
    hidePlayerCounter(false);
    hide();
}

// The balloons are partly hidden behind the panel.
void PartyRoom::addBalloons(const Rect& panel) {
    const float width = visibleSize().width;
    balloons_ = put(layer_, create<Layer>(), {}, z::kPage);
    const auto dots = makeSprite("party_dots.png");
    dots->setScaleX(width / dots->width());
    put(*balloons_, dots, {width / 2, roadLayerHeight + roadYelloLayerHeight + dots->height() / 2});

    const auto add = [this](int number, Vec2 place, float lean) {
        put(*balloons_, makeSprite("party_balloon_" + std::to_string(number) + ".png"), place)->setRotation(lean);
    };
    add(1, {panel.x + 22, panel.top() - 30}, -20);
    add(2, {panel.x + 8, panel.middle().y}, -12);
    add(3, {panel.right() - 8, panel.y + 130}, 12);
    add(4, {panel.right() - 22, panel.top() - 40}, 18);
}

void PartyRoom::showPartyMatchMaking() {
    if (!panel_) return;
    balloons_->setVisible(true);
    panel_->setVisible(true);
    if (playerCounter_) playerCounter_->setVisible(true);
    panel_->refresh(partyTimeLeft_);
    restartCountdown();
}

void PartyRoom::hide() {
    if (!panel_) return;
    unschedulePartyTimer();
    balloons_->setVisible(false);
    panel_->setVisible(false);
    panel_->nameBox().showField(false);  // also closes the keyboard
}

void PartyRoom::takeDown() {
    discard(panel_);
    discard(balloons_);
    hidePlayerCounter(true);
}

void PartyRoom::updatePlayerCountLabel(int count) {
    if (playerCounter_) playerCounter_->setCount(count);
}

void PartyRoom::hidePlayerCounter(bool remove) {
    if (playerCounter_) playerCounter_->setVisible(false);
    if (remove) discard(playerCounter_);
}

void PartyRoom::setPartyTimeLeft(std::int64_t seconds) {
    partyTimeLeft_ = seconds;
    partyStartTime_ = steadySeconds() + seconds;
}

void PartyRoom::updatePartyStartTime(std::int64_t seconds) {
    setPartyTimeLeft(seconds);
    if (panel_ && panel_->isVisible()) showPartyMatchMaking();
}

void PartyRoom::restartCountdown() {
    unschedulePartyTimer();
    if (partyTimeLeft_ >= 1) panel_->schedule(&PartyRoom::decreaseTime, 1, {*this, &PartyRoom::decreaseTime});
}

void PartyRoom::unschedulePartyTimer() {
    if (panel_) panel_->unschedule(&PartyRoom::decreaseTime);
}

void PartyRoom::decreaseTime() {
    partyTimeLeft_ = partyStartTime_ - steadySeconds();
    panel_->showSeconds(partyTimeLeft_);
    if (partyTimeLeft_ > 0) return;

    unschedulePartyTimer();
    if (!currentGame()) return;
    const bool isReady = currentGame()->isPartyAdmin() && countActivePlayers_() > 1;
    if (isReady || isTournament()) PartyPanel::startPartySelector();
}

}  // namespace lobby
