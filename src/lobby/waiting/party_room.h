#pragma once

#include <cstdint>
#include <functional>

#include "widgets/kit.h"

class PlayerCountBadge;

namespace lobby {

class PartyPanel;

// The page on which a party waits for its players: a panel between balloons, the number of players, and the countdown
// to the start. If at least two players are there when the countdown ends, the admin's app asks the server to start the
// party. The remaining time is kept even while the page does not exist.
class PartyRoom {
public:
    PartyRoom(engine::Node& layer, std::function<int()> countActivePlayers);
    ~PartyRoom();

    // Creates the page anew. It is hidden at first.
    void initParty(engine::Node& road, int playerCount);
    // Shows the page and updates its content.
    void showPartyMatchMaking();
    void hide();
    void removeNodes();
    // Returns null while the page does not exist.
    PartyPanel* panel() const { return panel_.get(); }

    void updatePlayerCountLabel(int count);
    void hidePlayerCounter(bool remove);

    void setSecondsUntilStart(std::int64_t seconds);
    // Sets the time until the start, and updates the page if it is shown.
    void updatePartyStartTime(std::int64_t seconds);
    void unschedulePartyTimer();

private:
    void addBalloons(const engine::Rect& panelBounds);
    void restartCountdown();
    void decreaseTime();

    engine::Node& layer_;
    std::function<int()> countActivePlayers_;
    engine::Ref<engine::Node> balloons_;
    engine::Ref<PartyPanel> panel_;
    engine::Ref<PlayerCountBadge> playerCountBadge_;
    std::int64_t partyStartTimeSeconds_ = 0;  // as measured by monotonicSeconds()
    std::int64_t secondsUntilStart_ = 0;
};

}  // namespace lobby
