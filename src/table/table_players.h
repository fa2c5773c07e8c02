#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "table/table_event_payload.h"
#include "table/yarvel_player.h"

// The players at the table. The local player comes first, the others follow in the order in which they were added.
// `ownId` is the JID of the local player, or "" if it is unknown.
class TablePlayers {
public:
    using Player = std::shared_ptr<YarvelPlayer>;

    const std::vector<Player>& all() const { return players_; }
    Player find(const std::string& playerId) const;
    // Returns the player whose id is `partOfId`, or else the first player whose id contains it.
    Player findByPartOfId(const std::string& partOfId) const;

    // Adds the player and returns the stored object. If the player is already at the table, updates the existing object
    // instead: sets its status, and sets its penalty letters if the new ones are not empty.
    Player seat(Player player, const std::string& ownId);
    // `joined` lists the players who have paid for the game. All others get the status STATUS_LEFT.
    void startGame(const std::vector<YarvelBootToPlayerStruct>& joined);
    void updateYarvelStatus(const std::vector<YarvelRoundResult>& results);
    void updateMoney(const std::vector<YarvelOtherPlayer>& otherPlayers);
    void filterPlayersOnResult(const YarvelGameResult& result, const std::string& ownId);
    void removePlayersWhoLeft();

    // Returns the penalty letters with which a latecomer starts: the letters of the active player who has the most. If
    // the latecomer already has more letters, returns the latecomer's own letters.
    std::string penaltyLettersForLatecomer(const YarvelPlayer& latecomer) const;

private:
    void remove(const std::function<bool(const Player&)>& shouldRemove);

    std::vector<Player> players_;
    // A hash map, because a table may have thousands of players.
    std::unordered_map<std::string, Player> playersByJid_;
};
