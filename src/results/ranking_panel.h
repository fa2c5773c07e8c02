#pragma once

#include <vector>

#include "engine/widgets/list_view.h"
#include "protocol/game/results.h"

// "GAME STATS": a row for each player, in the server's order. It keeps its own copy of them, since the table may be
// given up while the list still scrolls. Placed by its middle.
class RankingPanel : public engine::Node, public engine::ListSource {
public:
    RankingPanel(engine::Size size, std::vector<YarvelOtherPlayer> players, int totalQuestions);

    int rowCount(engine::ListView&) override { return static_cast<int>(resultPlayers_.size()); }
    engine::Size rowSize(engine::ListView&, int) override;
    engine::Ref<engine::ListRow> makeRow(engine::ListView& list, int index) override;

private:
    // Gives its height.
    float addHeader();
    void addPlayer(engine::Node& row, const YarvelOtherPlayer& player) const;
    void addFigures(engine::Node& row, const YarvelOtherPlayer& player) const;

    std::vector<YarvelOtherPlayer> resultPlayers_;
    int totalQuestions_;
};
