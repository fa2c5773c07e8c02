#pragma once

#include "engine/scene/color_layer.h"
#include "play/play_layout.h"
#include "protocol/game/results.h"
#include "widgets/kit/quobi_label.h"

class YarvelGame;

// The strip on the road that replaces the other players in games that do not show them. In a relearning game, it shows
// a banner with the text "RELEARNING". In a tournament, it shows the player's rank and score, and a banner whose text
// the server can change. In all other games, it is empty.
class GameModeStrip {
public:
    GameModeStrip(engine::Node& layer, const PlayLayout& layout);

    void showAndAnimateBanner();
    void showRankAndScore(const YarvelGame& game);
    void UpdateTournamentData(const YarvelTournamentRoundResult& result);
    void hide() { strip_->setVisible(false); }

private:
    void initTournamentGameplay();
    void addBanner(const char* text, float height);
    void setBannerText(const std::string& text);

    const PlayLayout& layout_;
    engine::Ref<engine::Node> strip_;
    engine::Ref<engine::ColorLayer> modeBanner_;
    engine::Ref<QuobiLabel> modeBannerLabel_;
    engine::Ref<engine::Label> tournamentRankLabel_;
    engine::Ref<engine::Label> tournamentScoreLabel_;
};
