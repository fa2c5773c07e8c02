#pragma once

#include <functional>
#include <string>

#include "protocol/game/results.h"
#include "results/outcome.h"
#include "widgets/readouts/player_badge.h"

// The local player's picture on the result screen. Plays the sound for the outcome. If the player has reached one of
// the first three places, the trophy and the place appear one after the other. The node has no size; its position is
// its center.
class OwnCard : public engine::Node {
public:
    // `onTrophyShown` is called when the trophy appears. Only the first three places get a trophy.
    OwnCard(const YarvelGameResult& result, const YarvelOtherPlayer& own, std::function<void()> whenRewarded);

private:
    void presentPlace(Outcome outcome, const std::string& trophies);
    void presentWithoutPlace(Outcome outcome);
    void showTrophy(const std::string& trophies);
    void showPlaceBadge(Outcome outcome);

    engine::Ref<PlayerBadge> badge_;
    std::function<void()> whenRewarded_;
};
