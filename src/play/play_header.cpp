#include "play/play_header.h"

#include <algorithm>

#include "play/play_layout.h"
#include "widgets/kit.h"
#include "widgets/players/current_game.h"

using namespace engine;

namespace {

enum Z { kPanelZ = 4, kPartyInfoZ = 5, kToggleZ = 10 };

constexpr float kSettingLargeOffset = 200;
constexpr float kSettingBtBackOffset = 5;
constexpr float kSettingBtSoundOffset = 75;

}  // namespace

PlayHeader::PlayHeader(Node& layer)
    : strip_(put(layer, create<TitleBar>("LOADING.."), TitleBar::topOfScreen(), play_z::kHeader)) {
    counter_ = put(*strip_, makeLabel("50/100", fonts::kBold, 25, colors::yellow), strip_->at(1, 0.5f) - Vec2{15, 0});
    counter_->setAnchor({1, 0.5f});
    hideCounter();
    if (isPartyOrPrivate()) addPartyInfoButton();
    addSettingsPanel();
}

void PlayHeader::addPartyInfoButton() {
    auto button = makeButton("pc_infoicon.png", [this] { partyInfoTapped(); });
    putButton(*strip_, button, strip_->at(1, 0.5f) - Vec2{button->width() / 2, 0}, kPartyInfoZ);
    counter_->setX(strip_->width() - button->width());
}

void PlayHeader::addSettingsPanel() {
    settingsPanel_ = makeNineSlice("gpsettingbg.png");
    settingsPanel_->setContentSize({settingsPanel_->width(), settingsPanel_->height() + kSettingLargeOffset});
    settingsPanel_->setAnchor({0.5f, 0});
    const Vec2 togglePlace{settingsPanel_->width() / 2, strip_->height() / 2};
    put(*strip_, settingsPanel_, togglePlace - Vec2{0, kSettingLargeOffset}, kPanelZ);

    const Vec2 middle = settingsPanel_->at(0.5f, 0.5f);
    const auto back = makeButton("backbutton.png", [this] {
        showMiniSettings();
        backTapped();
    });
    putButton(*settingsPanel_, back, middle - Vec2{0, kSettingBtBackOffset});
    soundMenuItem_ = makeButton("soundbtn.png", [this] { soundTapped(); });
    putButton(*settingsPanel_, soundMenuItem_, middle - Vec2{0, kSettingBtSoundOffset});
    showMiniSettings();

    // The title bar is behind the panel's buttons, so its listener receives only touches that these buttons do not
    // handle.
    auto toggle = put(*strip_, makeSprite("backtolobbybtn.png"), togglePlace, kToggleZ);
    auto touches = create<TouchListener>();
    touches->began = [this, toggle = toggle.get()](Touch& touch) {
        if (toggle->covers(touch.location())) {
            showLagreSettings();
        } else {
            showMiniSettings();
        }
        return true;
    };
    strip_->addListener(touches);
}

void PlayHeader::showLagreSettings() {
    playTapSound();
    refreshSoundPicture();
    settingsPanel_->setVisible(!settingsPanel_->isVisible());
}

void PlayHeader::setTitle(const std::string& title) {
    constexpr float kGap = 10;
    const float counterRoom = strip_->width() - counter_->bounds().x + kGap;
    strip_->setTitle(title, counter_->isVisible() ? std::max(counterRoom, TitleBar::kHeight) : TitleBar::kHeight);
}

void PlayHeader::showCounter(const std::string& text) {
    counter_->setString(text);
    counter_->setVisible(true);
}

void PlayHeader::refreshSoundPicture() {
    const bool silent = effectsVolume() < 1 && musicVolume() < 0.8f;
    soundMenuItem_->setNormalPicture(makeSprite(silent ? "mutebtn.png" : "soundbtn.png"));
}
