/*
 * Keeps the players at a table in two containers that share the same objects: an ordered list, and
 * a hash map from the key of a bare JID for lookups. seat() adds to both and remove() erases from
 * both, because they must stay in step. Updates during a game find the shared objects through the
 * map and change them in place. A player marked STATUS_LEFT can stay in the list until
 * removePlayersWhoLeft() runs.
 */
#include "table/table_players.h"

#include <algorithm>
#include <unordered_set>

#include "platform/text/read_number.h"
#include "table/bare_jid.h"

namespace {

std::unordered_set<std::string> collectJidKeys(const auto& entries, auto id) {
    std::unordered_set<std::string> keys;
    for (const auto& entry : entries) keys.insert(bareJidKey(entry.*id));
    // Otherwise an entry with an empty key would match a player whose key is empty too.
    keys.erase("");
    return keys;
}

}  // namespace

TablePlayers::Player TablePlayers::find(const std::string& playerId) const {
    const auto found = playersByJid_.find(bareJidKey(playerId));
    return found == playersByJid_.end() ? nullptr : found->second;
}

TablePlayers::Player TablePlayers::findByPartOfId(const std::string& partOfId) const {
    if (Player player = find(partOfId)) return player;
    // An empty `partOfId` is contained in any id, so this search then yields the first player in
    // the list.
    const auto found = std::ranges::find_if(
        players_, [&](const Player& player) { return player->playerId.find(partOfId) != std::string::npos; });
    return found == players_.end() ? nullptr : *found;
}

TablePlayers::Player TablePlayers::seat(Player player, const std::string& ownId) {
    // A repeated arrival must not create a second object, because callers may still hold the
    // seated one.
    if (const Player seated = find(player->playerId)) {
        seated->setStatusAndPenaltyLetters(
            player->status, player->yarvelLetters.empty() ? seated->yarvelLetters : player->yarvelLetters);
        return seated;
    }
    const bool resemblesOwn = !ownId.empty() && player->playerId.find(ownId) != std::string::npos;
    const bool own = isSameBareJid(player->playerId, ownId) || (resemblesOwn && !find(ownId));
    // The map copies the pointer before the next line moves it into the list. A player with an
    // empty id goes into the list alone.
    if (!player->playerId.empty()) playersByJid_.emplace(bareJidKey(player->playerId), player);
    return *players_.insert(own ? players_.begin() : players_.end(), std::move(player));
}

void TablePlayers::startGame(const std::vector<YarvelBootToPlayerStruct>& joined) {
    const auto payers = collectJidKeys(joined, &YarvelBootToPlayerStruct::playerId);
    for (const Player& player : players_) {
        const bool hasPaid = payers.contains(bareJidKey(player->playerId));
        player->yarvelLetters.clear();
        player->isPlayingFlag = true;
        player->status = hasPaid ? STATUS_PLAYING : STATUS_LEFT;
    }
}

void TablePlayers::updateYarvelStatus(const std::vector<YarvelRoundResult>& results) {
    for (const YarvelRoundResult& result : results) {
        if (const Player player = find(result.player.id))
            player->setStatusAndPenaltyLetters(player->status, result.yarvel);
    }
}

void TablePlayers::updateMoney(const std::vector<YarvelOtherPlayer>& otherPlayers) {
    for (const YarvelOtherPlayer& other : otherPlayers) {
        // An empty amount leaves the player's chips as they are, instead of being read as a
        // number.
        const Player player = other.updatedMoney.empty() ? nullptr : find(other.id);
        if (player) player->setChipsForPurchases(quobi::readInt64(other.updatedMoney));
    }
}

void TablePlayers::filterPlayersOnResult(const YarvelGameResult& result, const std::string& ownId) {
    // If the local player's JID is unknown, this function could remove the local player by mistake.
    if (ownId.empty()) return;
    auto listedPlayers = collectJidKeys(result.otherPlayers, &YarvelOtherPlayer::id);
    listedPlayers.insert(bareJidKey(ownId));
    // Removes players who are missing from the result, until only `expectedCount` players are left. Removes at least
    // one of the missing players, even if the number of players is already correct.
    const std::size_t expectedCount = result.otherPlayers.size() + 1;
    // With 6 players and 3 others in the result, 4 are expected and `surplus` is 2. With 4 players
    // it starts at 1.
    std::size_t surplus = players_.size() > expectedCount ? players_.size() - expectedCount : 1;
    remove([&](const Player& player) {
        const bool isRemoved = surplus > 0 && !listedPlayers.contains(bareJidKey(player->playerId));
        // The bool counts as 1 or 0. Once `surplus` is 0, the remaining players stay, even
        // unlisted ones.
        surplus -= isRemoved;
        return isRemoved;
    });
}

void TablePlayers::removePlayersWhoLeft() {
    remove([](const Player& player) { return player->status == STATUS_LEFT; });
}

void TablePlayers::remove(const std::function<bool(const Player&)>& shouldRemove) {
    std::erase_if(players_, [&](const Player& player) {
        if (!shouldRemove(player)) return false;
        playersByJid_.erase(bareJidKey(player->playerId));
        return true;
    });
}

std::string TablePlayers::penaltyLettersForLatecomer(const YarvelPlayer& latecomer) const {
    std::string mostLetters = latecomer.yarvelLetters;
    for (const Player& player : players_) {
        // Compares the number of letters. If the latecomer has "Y", an active player "YA" and a
        // player who left "YAR", the result is "YA".
        if (player->status == STATUS_PLAYING && player->yarvelLetters.size() > mostLetters.size()) {
            mostLetters = player->yarvelLetters;
        }
    }
    return mostLetters;
}
