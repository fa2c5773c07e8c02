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

Ref<Sprite> putGround(Node& layer, const char* frame) {
    auto ground = put(layer, makeSprite(frame), {0, -30});
    ground->setAnchor({0, 0});
    ground->setScale(std::max(1.0f, visibleSize().width / ground->width()));
    return ground;
}

}  // namespace

Backdrop::Backdrop(Node& layer)
    : sky_(put(layer, makeSky())),
      farGround_(putGround(layer, "house_middle_layer_2.png")),
      nearGround_(putGround(layer, "house_middle_layer_1.png")),
      cloudsParallax_(put(layer, create<DriftingClouds>(kCloudDrift))),
      road_(put(layer, create<Road>(PlayLayout::mineProfileYOffset - 4, 9), {}, play_z::kPlayers)) {
    controller().screen().setBackgroundThemeApplied(false);
    controller().screen().setCloudsThemeApplied(false);
    if (!currentGame() || !isTournament()) return;
    if (const Ref<Node> picture = controller().tournaments().getThemeBackgroundImage())
        putInMiddle(*sky_, picture, kThemeZ);
}

void Backdrop::changeGameplayTheme(const TableTheme& theme) {
    loadSky(theme.backgroundUrl);
    loadGround(*nearGround_, theme.housing1Url);
    loadGround(*farGround_, theme.housing2Url);
    startClouds(theme.themeCloudUrl);
}

void Backdrop::loadSky(const std::string& url) {
    if (url.empty()) return;
    loads_.load(url, [this](Ref<Texture> texture) {
        auto picture = putInMiddle(*sky_, Sprite::fromTexture(std::move(texture)), kThemeZ);
        picture->setScale(sky_->width() / picture->width(), sky_->height() / picture->height());
        controller().screen().setBackgroundThemeApplied(true);
    });
}

void Backdrop::loadGround(Sprite& ground, const std::string& url) {
    if (url.empty()) return;
    loads_.load(url, [&ground](const Ref<Texture>& texture) {
        ground.setTexture(texture);
        ground.setTextureRect({{}, texture->size()});
    });
}

void Backdrop::startClouds(const std::string& url) {
    const std::optional<bool> downloaded =
        url.empty() ? std::nullopt : controller().tournamentContent().tournamentAssetReady(url);
    if (!downloaded) return cloudsParallax_->setDrifting(true);
    if (!*downloaded) return;
    const auto dress = [this](const Ref<Texture>& texture) {
        cloudsParallax_->setPicture(texture);
        cloudsParallax_->setDrifting(true);
        controller().screen().setCloudsThemeApplied(true);
    };
    loads_.load(url, dress, lifetimes::kTwoMonths);
}
