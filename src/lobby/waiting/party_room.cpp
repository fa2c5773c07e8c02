#include "lobby/waiting/party_room.h"

#include "lobby/lobby_kit.h"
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
    addBalloons();
    const float middle = (roadLayerHeight + TitleBar::topOfScreen().y) / 2;
    panel_ = put(layer_, create<PartyPanel>(), {visibleSize().width / 2, middle + 4}, z::kPage);
    playerCounter_ = put(road, create<PlayerCountBadge>(playerCount), road.at(0.5f, 0));
    playerCounter_->setVisible(false);
    hide();
}

void PartyRoom::addBalloons() {
    const Size screen = visibleSize();
    balloons_ = put(layer_, create<Layer>(), {}, z::kPage);
    const auto dots = makeSprite("party_dots.png");
    dots->setScaleX(screen.width / dots->width());
    put(*balloons_, dots, {screen.width / 2, roadLayerHeight + roadYelloLayerHeight + dots->height() / 2});

    const auto add = [this](int number, float x, float top) {
        const auto balloon = makeSprite("party_balloon_" + std::to_string(number) + ".png");
        return put(*balloons_, balloon, {x, top - balloon->height() / 2});
    };
    add(1, 52, 0.55f * screen.height)->setRotation(-20);
    add(2, 57, 0.4f * screen.height);
    add(3, screen.width - 57, 0.4f * screen.height);
    add(4, 37, 0.9f * screen.height);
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
    balloons_->setVisible(false);
    panel_->setVisible(false);
}

void PartyRoom::takeDown() {
    discard(panel_);
    discard(balloons_);
    removePlayerCounter();
}

void PartyRoom::updatePlayerCountLabel(int count) {
    if (playerCounter_) playerCounter_->setCount(count);
}

void PartyRoom::removePlayerCounter() { discard(playerCounter_); }

void PartyRoom::setPartyTimeLeft(std::int64_t seconds) {
    partyTimeLeft_ = seconds;
    partyStartTime_ = utcSeconds() + seconds;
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
    partyTimeLeft_ = partyStartTime_ - utcSeconds();
    panel_->showSeconds(partyTimeLeft_);
    if (partyTimeLeft_ > 0) return;

    unschedulePartyTimer();
    if (!table()) return;
    const bool isReady = table()->isPartyAdmin() && countActivePlayers_() > 1;
    if (isReady || isGameType(game_type::kTournament)) PartyPanel::startPartySelector();
}

}  // namespace lobby
