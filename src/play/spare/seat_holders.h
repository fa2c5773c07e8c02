#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/text/label.h"
#include "engine/widgets/menu_item.h"
#include "play/play_layout.h"
#include "table/table_players.h"
#include "widgets/players/answer_marks.h"
#include "widgets/players/letter_ring.h"

// Shows the other players of a table directly on the scene, with one holder for each seat. The game does not use this
// class: it shows the players in a strip, which has pages for more than four players. All nodes are removed with this
// object.
class SeatHolders {
public:
    using Player = TablePlayers::Player;

    struct Holder {
        engine::Ref<engine::MenuItem> menuItem;
        engine::Ref<engine::Node> picture;  // null while the seat is free
        engine::Ref<AnswerMarks> answerMarks;
        engine::Ref<LetterRing> letterRing;  // null until a player takes the seat
        engine::Ref<engine::Label> nameLabel;
        std::string playerId;  // empty for a free seat
        std::string penaltyLetters;
    };

    SeatHolders(engine::Node& layer, const PlayLayout& layout) : layer_(layer), layout_(layout) {}
    ~SeatHolders() { resetPlayerHolder(); }

    std::function<void(int seat)> profilePressed;  // the local player has seat 0

    // Builds a holder for each seat except the own one, unless the holders exist already.
    void showPlayerInfoHolder(int seatCount);
    // Places the holders on the road and hides them.
    void placePlayersAtBottom();
    void resetPlayerHolder();

    // If the player has no holder yet, assigns the first free one, if any. Does not change whether it is visible.
    void handleNewPlayerJoined(Player player);
    void handlePlayerLeft(const std::string& playerId);
    void updateYarvelStatus(const std::string& playerId, const std::string& letters);
    // Shows the pictures that the controller has downloaded.
    void updateWithDownloadedAvatar();

    // The first two functions return null if they do not find the player.
    Holder* getPlayerHolderFor(const std::string& playerId);
    Player getPlayerInfoForId(const std::string& playerId) const { return players_.find(playerId); }
    std::vector<Player> getPlayers() const { return players_.all(); }
    std::string getMaxYarvelStringStatus() const;

private:
    Holder makeHolder(int seat);
    static void updatePlayerPicture(Holder& holder);
    static void resetPlayerHolderFor(Holder& holder);
    void removePlayerFromPlayerHolderFor(const std::string& playerId) { holdersByPlayerId_.erase(playerId); }

    engine::Node& layer_;
    const PlayLayout& layout_;
    std::vector<Holder> playerHolders_;
    std::map<std::string, Holder*> holdersByPlayerId_;
    TablePlayers players_;
};
