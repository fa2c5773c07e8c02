#pragma once

#include <functional>
#include <string>
#include <vector>

#include "play/own_panel.h"
#include "play/rules/answers.h"
#include "protocol/game/results.h"
#include "widgets/players/yarvel_page_view.h"
#include "widgets/readouts/player_count_badge.h"

class YarvelGame;

// Everybody at the table: the own player's panel in the middle of the road, the others in a strip on either side, and
// in a party their number. Tournaments and relearning have no strip.
class PlayersAtTable {
public:
    PlayersAtTable(engine::Node& layer, engine::Node& road, const PlayLayout& layout);

    // The own player may have been let into the game, or have gone out of it.
    std::function<void()> standingChanged;
    // The game's result lies over the table.
    std::function<bool()> isResultShown = [] { return false; };

    // Makes what is shown agree with the model.
    void seat(const YarvelGame& game);
    void handleNewPlayerJoined(const YarvelPlayer& player) { updateUIWithPlayer(player); }
    void handlePlayerLeft(const std::string& playerId);
    void activatePlayer(const std::string& playerId);
    // The letters, whichever question has brought them.
    void showRoundResult(const std::vector<YarvelRoundResult>& rows);
    void markAnswer(const std::string& playerId, Verdict verdict);  // to the question on the board

    // The others come back with the next `seat`.
    void giveWayToResult();
    void showMainPlayerHolder();

    OwnPanel& own() { return own_; }
    YarvelPageView* pageView() const { return gamePlayPageView_.get(); }  // null while there is none

private:
    void showTotalPlayerCount(engine::Node& road);
    void showPlayerInfoHolder();
    std::vector<std::string> getVectorOfPageViewPlayerIDs() const;
    void updateUIWithPlayer(const YarvelPlayer& player);
    void activateMainPlayer(const YarvelPlayer& me);
    void updateYarvel(const std::string& letters);
    void offerLateJoin();
    void updatePlayerCountLabel();

    engine::Node& layer_;
    OwnPanel own_;
    engine::Ref<YarvelPageView> gamePlayPageView_;
    engine::Ref<PlayerCountBadge> countBadge_;

public:  // Spare: nothing calls these.
    // (0, 0) for somebody who is not in the strip.
    engine::Vec2 getCoordinatesOfPlayerInPageView(const std::string& playerId) const;
};
