#pragma once

#include <vector>

#include "engine/widgets/list_view.h"
#include "protocol/game/results.h"

// The table "GAME STATS" with a row for each player, in the order that the server sends. It stores a copy of the
// players, because the game's data may be deleted while the list is still visible. Its anchor is its center.
class RankingPanel : public engine::Node, public engine::ListSource {
public:
    RankingPanel(engine::Size size, std::vector<YarvelOtherPlayer> players, int questionCount);

    int rowCount(engine::ListView&) override { return static_cast<int>(resultPlayers_.size()); }
    engine::Size rowSize(engine::ListView&, int) override;
    engine::Ref<engine::ListRow> makeRow(engine::ListView& list, int index) override;

private:
    float addHeaderAndGetHeight();
    void addPictureAndName(engine::Node& row, const YarvelOtherPlayer& player) const;
    void addStatistics(engine::Node& row, const YarvelOtherPlayer& player) const;

    std::vector<YarvelOtherPlayer> resultPlayers_;
    int questionCount_;
};
