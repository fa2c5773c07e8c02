/*
 * Builds the scenery from default pictures and later swaps in those of a table's theme. The
 * constructor places the nodes; changeGameplayTheme then starts up to four downloads, whose
 * callbacks change the nodes once a picture arrives. An empty address keeps the default picture.
 * The screen's two sponsor flags start as false, and each becomes true only after its theme
 * picture has loaded.
 */
#include "play/backdrop.h"

#include <algorithm>

#include "controller/base/current_screen.h"
#include "controller/content/tournament_content.h"
#include "controller/game_controller.h"
#include "controller/play/tournaments.h"
#include "play/play_layout.h"
#include "widgets/kit.h"
#include "widgets/players/current_game.h"

using namespace engine;

namespace {

constexpr float kCloudDrift = 3;
constexpr int kThemeZ = 1;

Ref<Sprite> putHouses(Node& layer, const char* frame) {
    auto houses = put(layer, makeSprite(frame), {0, -30});
    houses->setAnchor({0, 0});
    // Only enlarges: a picture 1000 wide gets the scale 1.28 on a screen of 1280, and keeps 1 on a
    // screen of 800.
    houses->setScale(std::max(1.0f, visibleSize().width / houses->width()));
    return houses;
}

}  // namespace

Backdrop::Backdrop(Node& layer)
    : sky_(put(layer, makeSky())),
      farHouses_(putHouses(layer, "house_middle_layer_2.png")),
      nearHouses_(putHouses(layer, "house_middle_layer_1.png")),
      clouds_(put(layer, create<DriftingClouds>(kCloudDrift))),
      road_(put(layer, create<Road>(PlayLayout::mineProfileYOffset - 4, 9), {}, play_z::kPlayers)) {
    controller().screen().setHasSponsorBackground(false);
    controller().screen().setHasSponsorClouds(false);
    if (!currentGame() || !isTournament()) return;
    if (const Ref<Node> picture = controller().tournaments().getThemeBackgroundImage())
        putInCenter(*sky_, picture, kThemeZ);
}

void Backdrop::changeGameplayTheme(const TableTheme& theme) {
    loadSky(theme.backgroundUrl);
    loadHouses(*nearHouses_, theme.housing1Url);
    loadHouses(*farHouses_, theme.housing2Url);
    startClouds(theme.themeCloudUrl);
}

void Backdrop::loadSky(const std::string& url) {
    if (url.empty()) return;
    downloads_.load(url, [this](Ref<Texture> texture) {
        auto picture = putInCenter(*sky_, Sprite::fromTexture(std::move(texture)), kThemeZ);
        // Stretches each axis on its own, so the picture fills the sky even if its proportions
        // differ.
        picture->setScale(sky_->width() / picture->width(), sky_->height() / picture->height());
        controller().screen().setHasSponsorBackground(true);
    });
}

void Backdrop::loadHouses(Sprite& houses, const std::string& url) {
    if (url.empty()) return;
    downloads_.load(url, [&houses](const Ref<Texture>& texture) {
        houses.setTexture(texture);
        // The theme's picture may differ in size from the default one, so the visible part is set
        // to the whole new texture.
        houses.setTextureRect({{}, texture->size()});
    });
}

void Backdrop::startClouds(const std::string& url) {
    const std::optional<bool> downloaded =
        url.empty() ? std::nullopt : controller().tournamentContent().tournamentAssetReady(url);
    // No value means that the default clouds drift at once. The value false leaves the clouds as
    // they are, without starting the drift.
    if (!downloaded) return clouds_->setDrifting(true);
    if (!*downloaded) return;
    const auto applyPicture = [this](const Ref<Texture>& texture) {
        clouds_->setPicture(texture);
        clouds_->setDrifting(true);
        controller().screen().setHasSponsorClouds(true);
    };
    downloads_.load(url, applyPicture, lifetimes::kTwoMonths);
}
