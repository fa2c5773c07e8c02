#pragma once

#include <cstdint>
#include <functional>

#include "widgets/kit.h"

class PlayerCountBadge;

namespace lobby {

class PartyPanel;

// Where a party gathers: its panel among balloons, the number of players on the road, and the countdown at whose end
// the admin's game asks for the start. The time is kept also while no room is built.
class PartyRoom {
public:
    PartyRoom(engine::Node& layer, std::function<int()> countActivePlayers);
    ~PartyRoom();

    // Builds it anew, hidden.
    void initParty(engine::Node& road, int playerCount);
    // Also when it is shown already, for a new admin.
    void showPartyMatchMaking();
    void hide();
    void takeDown();
    // Null while no room is built.
    PartyPanel* panel() const { return panel_.get(); }

    void updatePlayerCountLabel(int count);
    void hidePlayerCounter(bool remove);

    std::int64_t partyTimeLeft() const { return partyTimeLeft_; }
    void setPartyTimeLeft(std::int64_t seconds);
    // The admin has put the start off.
    void updatePartyStartTime(std::int64_t seconds);
    void unschedulePartyTimer();

private:
    void addBalloons(const engine::Rect& panel);
    void restartCountdown();
    void decreaseTime();

    engine::Node& layer_;
    std::function<int()> countActivePlayers_;
    engine::Ref<engine::Node> balloons_;
    engine::Ref<PartyPanel> panel_;
    engine::Ref<PlayerCountBadge> playerCounter_;
    std::int64_t partyStartTime_ = 0;  // in seconds of talk_base::Time
    std::int64_t partyTimeLeft_ = 0;
};

}  // namespace lobby
