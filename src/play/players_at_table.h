#pragma once

#include <functional>
#include <string>
#include <vector>

#include "play/own_player_panel.h"
#include "play/rules/answers.h"
#include "protocol/game/results.h"
#include "widgets/players/yarvel_page_view.h"
#include "widgets/readouts/player_count_badge.h"

class YarvelGame;

// All players at the table: the local player in the middle of the road, and the others in a strip beside the local
// player. In a party or a private game, a badge shows the number of players. Tournaments and relearning games have no
// strip.
class PlayersAtTable {
public:
    PlayersAtTable(engine::Node& layer, engine::Node& road, const PlayLayout& layout);

    // Called each time the local player's record is shown, for example when the player joins or the table is described
    // again. Not called when a round result eliminates the player, or when the player leaves.
    std::function<void()> onOwnPlayerStatusChanged;
    // Returns whether the result of the game is shown.
    std::function<bool()> isResultShown = [] { return false; };

    // Updates the players from the data of `game`.
    void showPlayers(const YarvelGame& game);
    void handleNewPlayerJoined(const YarvelPlayer& player) { updateUIWithPlayer(player); }
    void handlePlayerLeft(const std::string& playerId);
    void activatePlayer(const std::string& playerId);
    // Updates the penalty letters, even for an earlier question. May also show the dialog for joining late.
    void showRoundResult(const std::vector<YarvelRoundResult>& results);
    void markAnswer(const std::string& playerId, Verdict verdict);

    // Hides the local player, and removes the strip of the other players until the table is shown again.
    void hidePlayersForResult();
    void showMainPlayerHolder();

    OwnPlayerPanel& ownPlayerPanel() { return ownPlayerPanel_; }
    YarvelPageView* playersPageView() const { return gamePlayPageView_.get(); }  // null while there is no strip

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
    OwnPlayerPanel ownPlayerPanel_;
    engine::Ref<YarvelPageView> gamePlayPageView_;
    engine::Ref<PlayerCountBadge> playerCountBadge_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Returns (0, 0) if the player is not in the strip.
    engine::Vec2 getCoordinatesOfPlayerInPageView(const std::string& playerId) const;
};
