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

// A holder for each of the other seats at a table, on the scene itself. No game builds them: the strip shows those
// players, and has pages for more than four. They are laid out hidden. Their nodes end with this object.
class SeatHolders {
public:
    using Player = TablePlayers::Player;

    struct Holder {
        engine::Ref<engine::MenuItem> menuItem;
        engine::Ref<engine::Node> picture;  // null while there is none
        engine::Ref<AnswerMarks> answerMarks;
        engine::Ref<LetterRing> letterRing;  // null until letters are shown
        engine::Ref<engine::Label> nameLabel;
        std::string playerId;  // empty for a free seat
        std::string penaltyLetters;
    };

    SeatHolders(engine::Node& layer, const PlayLayout& layout) : layer_(layer), layout_(layout) {}
    ~SeatHolders() { resetPlayerHolder(); }

    std::function<void(int seat)> profilePressed;  // the own seat is number 0

    // For all seats but the own one, unless there are holders already.
    void showPlayerInfoHolder(int seatCount);
    void placePlayersAtBottom();
    void resetPlayerHolder();

    // The player gets the first free holder, if there is one.
    void handleNewPlayerJoined(Player player);
    void handlePlayerLeft(const std::string& playerId);
    void updateYarvelStatus(const std::string& playerId, const std::string& letters);
    // Everybody's picture anew, as the controller has it now.
    void updateWithDownloadedAvatar();

    // A look-up that finds nobody gives null.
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
