#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "table/table_payload.h"
#include "table/yarvel_player.h"

// The players at the table. The own player comes first, the others follow in the order in which they joined. `ownId` is
// the own player's JID, or empty before the login.
class TablePlayers {
public:
    using Player = std::shared_ptr<YarvelPlayer>;

    const std::vector<Player>& all() const { return players_; }
    Player find(const std::string& playerId) const;
    // Returns the player whose id is `partOfId`, or else the first player whose id contains it.
    Player findContaining(const std::string& text) const;

    // Adds the player and returns the stored record. If the player is at the table already, the existing record stays
    // and takes over the new status. Its penalty letters are replaced only if the new ones are not empty.
    Player seat(Player player, const std::string& ownId);
    // `joined` lists the players who have paid for the game. All others get the status STATUS_LEFT.
    void startGame(const std::vector<YarvelBootToPlayerStruct>& joined);
    void updateYarvelStatus(const std::vector<YarvelRoundResult>& results);
    void takeMoney(const std::vector<YarvelOtherPlayer>& others);
    void filterPlayersOnResult(const YarvelGameResult& result, const std::string& ownId);
    void removeThoseWhoLeft();

    // Returns the penalty letters with which a latecomer starts: as many as the worst active player has, or the
    // latecomer's own letters if they have more.
    std::string lettersFor(const YarvelPlayer& latecomer) const;

private:
    void remove(const std::function<bool(const Player&)>& isToGo);

    std::vector<Player> players_;
    // A hash map, because a table may have thousands of players.
    std::unordered_map<std::string, Player> byAddress_;
};
