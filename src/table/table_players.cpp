#include "table/table_players.h"

#include <algorithm>

#include "table/same_address.h"

TablePlayers::Player TablePlayers::find(const std::string& playerId) const {
    const auto found =
        std::ranges::find_if(players_, [&](const Player& player) { return sameAddress(player->playerId, playerId); });
    return found == players_.end() ? nullptr : *found;
}

TablePlayers::Player TablePlayers::findContaining(const std::string& text) const {
    if (Player player = find(text)) return player;
    const auto found = std::ranges::find_if(
        players_, [&](const Player& player) { return player->playerId.find(text) != std::string::npos; });
    return found == players_.end() ? nullptr : *found;
}

TablePlayers::Player TablePlayers::seat(Player player, const std::string& ownId) {
    if (const Player seated = find(player->playerId)) {
        seated->setStanding(player->status,
                            player->yarvelLetters.empty() ? seated->yarvelLetters : player->yarvelLetters);
        return seated;
    }
    const bool resemblesOwn = !ownId.empty() && player->playerId.find(ownId) != std::string::npos;
    const bool own = sameAddress(player->playerId, ownId) || (resemblesOwn && !find(ownId));
    return *players_.insert(own ? players_.begin() : players_.end(), std::move(player));
}

void TablePlayers::startGame(const std::vector<YarvelBootToPlayerStruct>& joined) {
    for (const Player& player : players_) {
        const bool hasPaid = std::ranges::any_of(
            joined, [&](const auto& entry) { return sameAddress(entry.playerId, player->playerId); });
        player->yarvelLetters.clear();
        player->isPlayingFlag = true;
        player->status = hasPaid ? STATUS_PLAYING : STATUS_LEFT;
    }
}

void TablePlayers::updateYarvelStatus(const std::vector<YarvelRoundResult>& results) {
    for (const YarvelRoundResult& result : results) {
        if (const Player player = find(result.player.id)) player->setStanding(player->status, result.yarvel);
    }
}

void TablePlayers::filterPlayersOnResult(const YarvelGameResult& result, const std::string& ownId) {
    if (ownId.empty()) return;  // any of them may be the own player
    const auto hasNoPart = [&](const Player& player) {
        const auto isPlayer = [&](const YarvelOtherPlayer& other) { return sameAddress(other.id, player->playerId); };
        return !sameAddress(player->playerId, ownId) && std::ranges::none_of(result.otherPlayers, isPlayer);
    };
    do {
        const auto found = std::ranges::find_if(players_, hasNoPart);
        if (found == players_.end()) return;
        players_.erase(found);
    } while (players_.size() > result.otherPlayers.size() + 1);
}

void TablePlayers::removeThoseWhoLeft() {
    std::erase_if(players_, [](const Player& player) { return player->status == STATUS_LEFT; });
}

std::string TablePlayers::worstLetters() const {
    std::string worst;
    for (const Player& player : players_) {
        if (player->status == STATUS_PLAYING && player->yarvelLetters.size() > worst.size()) {
            worst = player->yarvelLetters;
        }
    }
    return worst;
}
