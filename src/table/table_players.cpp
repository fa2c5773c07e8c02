#include "table/table_players.h"

#include <algorithm>
#include <unordered_set>

#include "platform/text/read_number.h"
#include "table/same_address.h"

namespace {

std::unordered_set<std::string> addressesOf(const auto& entries, auto id) {
    std::unordered_set<std::string> addresses;
    for (const auto& entry : entries) addresses.insert(addressKey(entry.*id));
    addresses.erase("");
    return addresses;
}

}  // namespace

TablePlayers::Player TablePlayers::find(const std::string& playerId) const {
    const auto found = byAddress_.find(addressKey(playerId));
    return found == byAddress_.end() ? nullptr : found->second;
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
    if (!player->playerId.empty()) byAddress_.emplace(addressKey(player->playerId), player);
    return *players_.insert(own ? players_.begin() : players_.end(), std::move(player));
}

void TablePlayers::startGame(const std::vector<YarvelBootToPlayerStruct>& joined) {
    const auto payers = addressesOf(joined, &YarvelBootToPlayerStruct::playerId);
    for (const Player& player : players_) {
        const bool hasPaid = payers.contains(addressKey(player->playerId));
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

void TablePlayers::takeMoney(const std::vector<YarvelOtherPlayer>& others) {
    for (const YarvelOtherPlayer& other : others) {
        const Player player = other.updatedMoney.empty() ? nullptr : find(other.id);
        if (player) player->setChipsForPurchases(quobi::readLongNumber(other.updatedMoney));
    }
}

void TablePlayers::filterPlayersOnResult(const YarvelGameResult& result, const std::string& ownId) {
    // If the local player's JID is unknown, this function could remove the local player by mistake.
    if (ownId.empty()) return;
    auto named = addressesOf(result.otherPlayers, &YarvelOtherPlayer::id);
    named.insert(addressKey(ownId));
    // Removes players who are missing from the result, until only `expectedCount` players are left. Removes at least
    // one of the missing players, even if the number of players is already correct.
    const std::size_t right = result.otherPlayers.size() + 1;
    std::size_t surplus = players_.size() > right ? players_.size() - right : 1;
    remove([&](const Player& player) {
        const bool goes = surplus > 0 && !named.contains(addressKey(player->playerId));
        surplus -= goes;
        return goes;
    });
}

void TablePlayers::removeThoseWhoLeft() {
    remove([](const Player& player) { return player->status == STATUS_LEFT; });
}

void TablePlayers::remove(const std::function<bool(const Player&)>& isToGo) {
    std::erase_if(players_, [&](const Player& player) {
        if (!isToGo(player)) return false;
        byAddress_.erase(addressKey(player->playerId));
        return true;
    });
}

std::string TablePlayers::lettersFor(const YarvelPlayer& latecomer) const {
    std::string worst = latecomer.yarvelLetters;
    for (const Player& player : players_) {
        if (player->status == STATUS_PLAYING && player->yarvelLetters.size() > worst.size()) {
            worst = player->yarvelLetters;
        }
    }
    return worst;
}
