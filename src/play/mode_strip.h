#pragma once

#include "engine/scene/color_layer.h"
#include "engine/text/label.h"
#include "play/play_layout.h"
#include "protocol/game/results.h"

class YarvelGame;

// What stands on the road in place of other players: in relearning a banner that says so; in a tournament the player's
// rank and score, and a banner with the server's word. In other games it is empty.
class ModeStrip {
public:
    ModeStrip(engine::Node& layer, const PlayLayout& layout);

    void beginQuestion();
    void showStanding(const YarvelGame& game);  // as the table has described it
    void UpdateTournamentData(const YarvelTournamentRoundResult& result);
    void hide() { strip_->setVisible(false); }

private:
    void initTournamentGameplay();
    void addBanner(const char* text, float height);

    const PlayLayout& layout_;
    engine::Ref<engine::Node> strip_;
    engine::Ref<engine::ColorLayer> modeBanner_;
    engine::Ref<engine::Label> modeBannerLabel_;
    engine::Ref<engine::Label> tournamentRoundLabel_;
    engine::Ref<engine::Label> tournamentScoreLabel_;
};
