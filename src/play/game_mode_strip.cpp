#include "play/game_mode_strip.h"

#include "widgets/kit.h"
#include "widgets/kit/fitted_text.h"
#include "widgets/players/current_game.h"

using namespace engine;

namespace {

// The distance of the captions from the bottom of the screen. This distance must not depend on the screen's height.
// Otherwise the rank and the score would cover their captions on a tall phone.
constexpr float kCaptionY = 86;
// The y position of the banner's text. In a relearning game, the player's name is in the upper half of the banner, so
// the text is below the name.
constexpr float kBannerTextY = 25;
constexpr int kBannerFontSize = 20;

}  // namespace

GameModeStrip::GameModeStrip(Node& layer, const PlayLayout& layout)
    : layout_(layout), strip_(put(layer, create<Node>(), {}, play_z::kPlayers)) {
    if (isRelearningGame()) addBanner("RELEARNING!!!!!", 120);
    if (isTournament()) initTournamentGameplay();
}

void GameModeStrip::initTournamentGameplay() {
    const float width = layout_.visibleSize.width;
    put(*strip_, makeNineSlice("yq_tournament_status.png", {0.8f * width, 0}), layout_.ownPlayerPosition());
    const auto addColumn = [this](const char* caption, float x) {
        put(*strip_, makeLabel(caption, fonts::kBold, 22), {x, kCaptionY});
        return put(*strip_, makeLabel("0/0", fonts::kBlack, 26), {x, PlayLayout::mineProfileYOffset});
    };
    tournamentRankLabel_ = addColumn("YOUR RANK", 0.25f * width);
    tournamentScoreLabel_ = addColumn("RIGHT ANSWERS", 0.75f * width);
    if (const YarvelGame* game = currentGame()) showRankAndScore(*game);
    addBanner("TOURNAMENT!!!!!", 50);
    modeBanner_->setVisible(false);
}

void GameModeStrip::showRankAndScore(const YarvelGame& game) {
    if (!tournamentRankLabel_) return;
    const TableTournament& standing = game.tournament();
    tournamentRankLabel_->setString(standing.playerRank + "/" + std::to_string(game.getPlayersCount()));
    tournamentScoreLabel_->setString(standing.questionsCorrect + "/" + standing.questionsAsked);
}

void GameModeStrip::addBanner(const char* text, float height) {
    modeBanner_ = put(*strip_, create<ColorLayer>(colors::black, Size{layout_.visibleSize.width, height}));
    modeBannerLabel_ = put(*modeBanner_, makeParagraph(text, fonts::kBold, kBannerFontSize, colors::white, 0),
                           {layout_.centerX(), kBannerTextY});
}

void GameModeStrip::showAndAnimateBanner() {
    strip_->setVisible(true);
    if (!isTournament()) return;
    if (!tournamentRankLabel_) initTournamentGameplay();
    modeBanner_->setVisible(true);

    setBannerText(modeBannerLabel_->string());
    const float full = modeBannerLabel_->scale();
    modeBannerLabel_->setScale(0);
    modeBannerLabel_->run(
        sequence(wait(0.3f), scaleTo(0.1f, 1.1f * full), scaleTo(0.1f, 0.9f * full), scaleTo(0.1f, full)));
}

void GameModeStrip::UpdateTournamentData(const YarvelTournamentRoundResult& result) {
    if (!tournamentRankLabel_) return;
    if (const auto& figures = result.playerResult) {
        tournamentRankLabel_->setString(figures->yourRank + "/" + figures->totalPlayers);
        tournamentScoreLabel_->setString(figures->correctAnswers + "/" + figures->questionsAsked);
    }
    if (result.marquee.empty()) return;
    setBannerText(result.marquee);
}

void GameModeStrip::setBannerText(const std::string& text) {
    modeBannerLabel_->stopActions();
    setFittedText(*modeBannerLabel_, text, kBannerFontSize, modeBanner_->contentSize() * 0.95f);
}
