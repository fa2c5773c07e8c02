/*
 * Builds a wide button with a caption and an energy badge, and fills the badge with the cost from
 * the configuration. The kind passed to the constructor selects both the pictures and the cost
 * that is read. refreshFromGameConfig() can be repeated when the configuration changes, since it
 * sets text, color and positions anew.
 */
#include "lobby/selection/play_button.h"

#include "controller/base/game_config.h"
#include "lobby/lobby_kit.h"

using namespace engine;

namespace lobby {
namespace {

constexpr Color kFreeText{161, 26, 200};

struct Pictures {
    const char* button;
    const char* caption;
    const char* badge;
};

constexpr Pictures picturesOf(PlayButton::GameKind kind) {
    if (kind == PlayButton::GameKind::Public) {
        return {"yq_ui_main_energycount_playbtn.png", "yq_ui_main_playnow_text.png",
                "yq_ui_main_energycount_playnow.png"};
    }
    return {"yq_ui_main_energycount_partybtn.png", "yq_ui_main_playparty_text.png",
            "yq_ui_main_energycount_playparty.png"};
}

}  // namespace

PlayButton::PlayButton(GameKind kind, Handler onTapped)
    : MenuItem(makeNineSlice(picturesOf(kind).button, {0.75f * visibleSize().width, 0}), std::move(onTapped)),
      gameKind_(kind) {
    put(*this, makeSprite(picturesOf(kind).caption), at(0.35f, 0.5f));
    energyBadge_ = makeNineSlice(picturesOf(kind).badge);
    put(*this, energyBadge_, {width() - energyBadge_->width() / 2 - 15, height() / 2 + 5});
    energyLabel_ = put(*energyBadge_, makeLabel("", fonts::kBold, 25));
    energyIcon_ = put(*energyBadge_, makeSprite("yq_ui_main_energy.png"));
    // Has to come last, because it uses the badge, the label and the icon created above.
    refreshFromGameConfig();
}

void PlayButton::refreshFromGameConfig() {
    const int cost = gameKind_ == GameKind::Public ? controller().config().getEnergyForPublic()
                                                   : controller().config().getEnergyForParty();
    // Only a party game can be free: a party cost of 0 shows "FREE", a public cost of 0 shows "0".
    const bool isFree = gameKind_ == GameKind::Party && cost < 1;
    energyLabel_->setString(isFree ? "FREE" : std::to_string(cost));
    energyLabel_->setColor(isFree ? kFreeText : palette::kEnergyText);
    // Moves a number 14 to the left to make room for the icon. "FREE" has no icon and stays
    // centered.
    energyLabel_->setPosition(energyBadge_->at(0.5f, 0.5f) - Vec2{isFree ? 0.0f : 14.0f, 0});
    energyIcon_->setVisible(!isFree);
    moveBeside(*energyLabel_, *energyIcon_, Side::Right, 4);
}

}  // namespace lobby
