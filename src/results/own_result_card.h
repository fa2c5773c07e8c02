#pragma once

#include <functional>
#include <string>

#include "protocol/game/results.h"
#include "results/outcome.h"
#include "widgets/readouts/player_badge.h"

// The local player's picture on the result screen. Plays the sound for the outcome, unless the player has left the
// game. If the player has reached one of the first three places, the trophy and the place appear one after the other.
// The node has no size; its position is its center.
class OwnResultCard : public engine::Node {
public:
    // `onTrophyShown` is called when the trophy appears, which happens only for the first three places.
    OwnResultCard(const YarvelGameResult& result, const YarvelOtherPlayer& own, std::function<void()> onTrophyShown);

private:
    void showPodiumResult(Outcome outcome, const std::string& trophyCount);
    void showNonPodiumResult(Outcome outcome);
    void showTrophyCount(const std::string& trophyCount);
    void showPlaceBadge(Outcome outcome);

    engine::Ref<PlayerBadge> playerBadge_;
    std::function<void()> onTrophyShown_;
};
