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

constexpr Pictures picturesOf(PlayButton::Kind kind) {
    if (kind == PlayButton::Kind::Public) {
        return {"yq_ui_main_energycount_playbtn.png", "yq_ui_main_playnow_text.png",
                "yq_ui_main_energycount_playnow.png"};
    }
    return {"yq_ui_main_energycount_partybtn.png", "yq_ui_main_playparty_text.png",
            "yq_ui_main_energycount_playparty.png"};
}

}  // namespace

PlayButton::PlayButton(Kind kind, Handler whenTapped)
    : MenuItem(makeNineSlice(picturesOf(kind).button, {0.75f * visibleSize().width, 0}), std::move(whenTapped)),
      kind_(kind) {
    put(*this, makeSprite(picturesOf(kind).caption), at(0.35f, 0.5f));
    badge_ = makeNineSlice(picturesOf(kind).badge);
    put(*this, badge_, {width() - badge_->width() / 2 - 15, height() / 2 + 5});
    energyLabel_ = put(*badge_, makeLabel("", fonts::kBold, 25));
    energyIcon_ = put(*badge_, makeSprite("yq_ui_main_energy.png"));
    refreshFromGameConfig();
}

void PlayButton::refreshFromGameConfig() {
    const int cost =
        kind_ == Kind::Public ? controller().config().getEnergyForPublic() : controller().config().getEnergyForParty();
    const bool isFree = kind_ == Kind::Party && cost < 1;
    energyLabel_->setString(isFree ? "FREE" : std::to_string(cost));
    energyLabel_->setColor(isFree ? kFreeText : palette::kEnergyText);
    energyLabel_->setPosition(badge_->at(0.5f, 0.5f) - Vec2{isFree ? 0.0f : 14.0f, 0});
    energyIcon_->setVisible(!isFree);
    placeBeside(*energyLabel_, *energyIcon_, Side::Right, 4);
}

}  // namespace lobby
