#pragma once

#include "engine/scene/color_layer.h"
#include "engine/text/label.h"
#include "play/play_layout.h"
#include "protocol/game/results.h"

class YarvelGame;

// Fills the place of the other players on the road in games that do not show them. Relearning has a banner with its
// name. A tournament has the player's rank and score, and a banner with text from the server. In other games the strip
// is empty.
class ModeStrip {
public:
    ModeStrip(engine::Node& layer, const PlayLayout& layout);

    void beginQuestion();
    void showStanding(const YarvelGame& game);  // as stored in the table's model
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
