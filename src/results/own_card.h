#pragma once

#include <functional>
#include <string>

#include "protocol/game/results.h"
#include "results/outcome.h"
#include "widgets/readouts/player_badge.h"

// The player's own picture on the result screen, and how it greets the outcome: with its sound, and on the podium
// with the trophy and the place, one after the other. It has no size: its position is its middle.
class OwnCard : public engine::Node {
public:
    // `whenRewarded` is told as the trophy appears, so only on the podium.
    OwnCard(const YarvelGameResult& result, const YarvelOtherPlayer& own, std::function<void()> whenRewarded);

private:
    void presentPlace(Outcome outcome, const std::string& trophies);
    void presentWithoutPlace(Outcome outcome);
    void showTrophy(const std::string& trophies);
    void showPlaceBadge(Outcome outcome);

    engine::Ref<PlayerBadge> badge_;
    std::function<void()> whenRewarded_;
};
