/*
 * Builds the title bar with its question counter and a settings panel that hangs from it, and
 * turns taps into calls of the owner's callbacks. The callbacks are looked up at the time of the
 * tap, so they can be assigned after construction, but must be set before the first tap, since
 * calling an empty std::function throws. Opening and closing the panel only switches its
 * visibility.
 */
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
    : titleBar_(put(layer, create<TitleBar>("LOADING.."), TitleBar::positionAtTopOfScreen(), play_z::kHeader)) {
    // Created before the party button, because addPartyInfoButton moves the counter aside.
    questionCounterLabel_ =
        put(*titleBar_, makeLabel("50/100", fonts::kBold, 25, colors::yellow), titleBar_->at(1, 0.5f) - Vec2{15, 0});
    questionCounterLabel_->setAnchor({1, 0.5f});
    hideQuestionCounter();
    if (isPartyOrPrivateGame()) addPartyInfoButton();
    addSettingsPanel();
}

void PlayHeader::addPartyInfoButton() {
    auto button = makeButton("pc_infoicon.png", [this] { onPartyInfoTapped(); });
    putButton(*titleBar_, button, titleBar_->at(1, 0.5f) - Vec2{button->width() / 2, 0}, kPartyInfoZ);
    // The button takes the right end of the bar. With a bar of 640 and a button of 60, the
    // counter, anchored at its right edge, now ends at 580.
    questionCounterLabel_->setX(titleBar_->width() - button->width());
}

void PlayHeader::addSettingsPanel() {
    settingsPanel_ = makeNineSlice("gpsettingbg.png");
    settingsPanel_->setContentSize({settingsPanel_->width(), settingsPanel_->height() + kSettingLargeOffset});
    settingsPanel_->setAnchor({0.5f, 0});
    const Vec2 togglePlace{settingsPanel_->width() / 2, titleBar_->height() / 2};
    // The panel was made 200 taller and is anchored at its bottom, so lowering it by 200 leaves
    // its top where the unstretched picture would have ended.
    put(*titleBar_, settingsPanel_, togglePlace - Vec2{0, kSettingLargeOffset}, kPanelZ);

    const Vec2 middle = settingsPanel_->at(0.5f, 0.5f);
    const auto back = makeButton("backbutton.png", [this] {
        showMiniSettings();
        onBackTapped();
    });
    putButton(*settingsPanel_, back, middle - Vec2{0, kSettingBtBackOffset});
    soundButton_ = makeButton("soundbtn.png", [this] { onSoundTapped(); });
    putButton(*settingsPanel_, soundButton_, middle - Vec2{0, kSettingBtSoundOffset});
    showMiniSettings();

    // The title bar is behind the panel's buttons, so its listener receives only touches that these buttons do not
    // handle.
    auto toggle = put(*titleBar_, makeSprite("backtolobbybtn.png"), togglePlace, kToggleZ);
    auto touches = create<TouchListener>();
    touches->began = [this, toggle = toggle.get()](Touch& touch) {
        if (toggle->containsPoint(touch.location())) {
            showLagreSettings();
        } else {
            showMiniSettings();
        }
        return true;
    };
    titleBar_->addListener(touches);
}

// Also closes the panel when it is open. The icon is refreshed first, because the volumes may have
// changed since it was last drawn.
void PlayHeader::showLagreSettings() {
    playTapSound();
    updateSoundIcon();
    settingsPanel_->setVisible(!settingsPanel_->isVisible());
}

void PlayHeader::setTitle(const std::string& title) {
    constexpr float kGap = 10;
    // Measured from the counter's left edge: with a bar of 640 and a counter starting at 540, the
    // room is 640 - 540 + 10 = 110. It depends on the counter's present text and visibility, so
    // update the counter before the title.
    const float counterRoom = titleBar_->width() - questionCounterLabel_->bounds().x + kGap;
    titleBar_->setTitle(
        title, questionCounterLabel_->isVisible() ? std::max(counterRoom, TitleBar::kHeight) : TitleBar::kHeight);
}

void PlayHeader::showQuestionCounter(const std::string& text) {
    questionCounterLabel_->setString(text);
    questionCounterLabel_->setVisible(true);
}

void PlayHeader::updateSoundIcon() {
    // Both volumes must be low: 0.5 and 0.5 give the mute icon, but effects at 1 with music at 0
    // do not.
    const bool silent = effectsVolume() < 1 && musicVolume() < 0.8f;
    soundButton_->setNormalPicture(makeSprite(silent ? "mutebtn.png" : "soundbtn.png"));
}
