#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "table/table_payload.h"
#include "table/yarvel_player.h"

// The players at the table, in order: the own one first, the others as they came. `ownId` is the own player's JID, or
// empty while there is none.
class TablePlayers {
public:
    using Player = std::shared_ptr<YarvelPlayer>;

    const std::vector<Player>& all() const { return players_; }
    Player find(const std::string& playerId) const;
    Player findContaining(const std::string& text) const;  // a whole id goes before a part of one

    // Gives the record that now sits there. If the player sat there already, that is the old one with the new status,
    // and with the new letters if there are any.
    Player seat(Player player, const std::string& ownId);
    void startGame(const std::vector<YarvelBootToPlayerStruct>& joined);  // a player who has not paid has left
    void updateYarvelStatus(const std::vector<YarvelRoundResult>& results);
    void takeMoney(const std::vector<YarvelOtherPlayer>& others);
    void filterPlayersOnResult(const YarvelGameResult& result, const std::string& ownId);
    void removeThoseWhoLeft();

    // A latecomer begins with the most letters that anybody holds who is still in the game, or with more of their own.
    std::string lettersFor(const YarvelPlayer& latecomer) const;

private:
    void remove(const std::function<bool(const Player&)>& isToGo);

    std::vector<Player> players_;
    std::unordered_map<std::string, Player> byAddress_;  // a table may have thousands
};
