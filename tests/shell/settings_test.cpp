/*
 * Opens the settings panel over an empty lobby and taps its rows, then checks saved settings,
 * volumes, opened pages and dialogs. The fixture has the panel open before each test starts, and
 * its helpers run half a second after an action so that the next tap finds the finished layout.
 * The rating tests share this fixture under a second name, which makes them a suite of their own.
 * They follow the rating question from the row in the panel and from repeated launches.
 */
#include <gmock/gmock.h>

#include "controller/entry/launch_settings.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "engine/engine.h"
#include "platform/deployment_config.h"
#include "platform/settings_keys.h"
#include "screens/screen_world.h"
#include "shell/application_rating_manager.h"
#include "widgets/kit/touches.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class SettingsPanel : public testing::Test {
protected:
    void SetUp() override {
        world.start();
        togglePanel();
    }

    // Also used to open the panel again after the back key has closed it.
    void togglePanel() {
        world.game().panels().showSettingsLayer();
        world.run(0.5f);
    }
    void tapItem(const std::string& text) {
        world.tap(text);
        world.run(0.5f);
    }

    ScreenWorld world{{.hasEmptyLobby = true}};
};

using ApplicationRating = SettingsPanel;

// Each switch must change its own value and leave the others alone.
TEST_F(SettingsPanel, SwitchesMusicSoundEffectsAndVibrationSeparately) {
    world.savePicture("settings");
    EXPECT_FALSE(world.shows("MUSIC"));
    tapItem("SOUND SETTINGS");
    tapItem("MUSIC");
    EXPECT_FALSE(settings().getBool(keys::kMusic, true));
    EXPECT_EQ(musicVolume(), 0);
    EXPECT_EQ(effectsVolume(), 1);
    // The picture marks a row that is switched off, so their number tells how many switches are
    // off.
    EXPECT_EQ(on_screen::findPictures("offeye_btn.png").size(), 1u);
    world.savePicture("settings-sound");

    tapItem("MUSIC");
    tapItem("EFFECT");
    tapItem("VIBRATION");
    EXPECT_GT(musicVolume(), 0);
    EXPECT_EQ(effectsVolume(), 0);
    EXPECT_FALSE(settings().getBool(keys::kVibration, true));
    // Four switches were tapped but only three sounds are counted; effects were already off at the
    // last tap.
    EXPECT_EQ(world.playCount("Switch_Tap"), 3);

    world.pressBack();
    world.run(0.5f);
    EXPECT_FALSE(world.shows("SETTINGS"));
    togglePanel();
    // VIBRATION is visible without opening SOUND SETTINGS, MUSIC is not. A reopened panel
    // therefore starts with the sound rows hidden again.
    EXPECT_TRUE(world.shows("VIBRATION"));
    EXPECT_FALSE(world.shows("MUSIC"));
}

TEST_F(SettingsPanel, OnlyVibrationIsOnWithoutASavedValue) {
    for (const char* key : {keys::kMusic, keys::kEffect, keys::kVibration}) settings().remove(key);
    // Applies the defaults again after the saved values are gone: music and effects fall silent,
    // so two rows are marked as off. Vibration is on, and tapping it gives the third mark.
    prepareSettingsForLaunch();
    EXPECT_EQ(musicVolume(), 0);
    EXPECT_EQ(effectsVolume(), 0);
    tapItem("SOUND SETTINGS");
    EXPECT_EQ(on_screen::findPictures("offeye_btn.png").size(), 2u);
    tapItem("VIBRATION");
    EXPECT_EQ(on_screen::findPictures("offeye_btn.png").size(), 3u);
}

TEST_F(SettingsPanel, LastVisibleRowIsCutOffToShowThatTheListScrolls) {
    // The origin of the list in world coordinates is its lower edge. The row's text starts below
    // that edge but is still found, whereas LOGIN lies too far down to be shown.
    const float edge = on_screen::findNode<ListView>()->toWorld({}).y;
    const Node* last = on_screen::find("CHANGE USER NAME");
    ASSERT_TRUE(last);
    EXPECT_LT(last->toWorld({}).y, edge);
    EXPECT_FALSE(world.shows("LOGIN"));
}

TEST_F(SettingsPanel, EachLinkOpensAWebPageAndTheBackKeyReturnsToTheSettings) {
    // The addresses differ only in what follows the question mark, which is enough to tell which
    // setting each row has used.
    const std::string pages = world.gameServer().url("/terms?");
    settings().setText(keys::kTutorialUrl, pages + "tutorial");
    settings().setText(keys::kFaqUrl, "");
    // FAQ is expected to open this home page from the deployment configuration.
    quobi::deploymentConfig().set("pages", "home", pages + "home");
    settings().setText(keys::kConditionsUrl, pages + "privacy");
    settings().setText(keys::kTermsUrl, pages + "terms");
    for (const auto& [row, address] : {std::pair{"HOW TO PLAY", pages + "tutorial"},
                                       {"FAQ", pages + "home"},
                                       {"LEGAL/PRIVACY", pages + "privacy"},
                                       {"TERMS & CONDITIONS", pages + "terms"}}) {
        tapItem(row);
        const auto* page = on_screen::findNode<WebView>();
        ASSERT_TRUE(page) << row;
        EXPECT_TRUE(world.waitUntil([&] { return page->url() == address; })) << page->url();
        // The key closes only the web page. The panel must stay open, as the next round taps a row
        // in it.
        world.pressBack();
        EXPECT_TRUE(world.game().panels().isPanelOpen(PanelKind::Settings));
    }
    // A tap beside the panel closes it.
    world.tapAt({5, 400});
    world.run(0.5f);
    EXPECT_FALSE(world.game().panels().isPanelOpen(PanelKind::Settings));
}

TEST_F(SettingsPanel, GuestCanChangeTheNameOrLogIn) {
    tapItem("CHANGE USER NAME");
    EXPECT_TRUE(settings().getBool(keys::kSetNameClicked));
    // The name dialog is taken away first so that the LOGIN row below can be tapped.
    world.game().dialogs().removeDialogAtOnce(DialogSlot::EditGuestName);
    tapItem("LOGIN");
    EXPECT_TRUE(world.game().dialogs().findDialog(DialogSlot::Login));
}

// "Rate Later" opens no link and does not count as a rating; "Rate Now" does both.
TEST_F(ApplicationRating, OpensTheAppStoreOnlyWhenThePlayerAgreesToRate) {
    const double first = unixTime();
    tapItem("RATE US");
    world.savePicture("rating");
    tapItem("Rate Later");
    EXPECT_THAT(world.links.openedLinks(), IsEmpty());
    EXPECT_FALSE(ApplicationRatingManager::getInstance()->userAlreadyRatedCurrentVersion());

    tapItem("RATE US");
    tapItem("Rate Now");
    EXPECT_THAT(world.links.openedLinks(), ElementsAre(quobi::deploymentConfig().text("pages", "store")));
    EXPECT_TRUE(ApplicationRatingManager::getInstance()->userAlreadyRatedCurrentVersion());
    // 432000 s are five days, so after the two answers the next prompt is due ten days after the
    // start of the test, give or take one second.
    EXPECT_NEAR(settings().getDouble("kARMNextPromptTime"), first + 2 * 432000, 1);
}

// A count of exactly 1 shows both that open dialogs keep the key to themselves and that closed
// ones no longer take it.
TEST_F(ApplicationRating, BackKeyReachesTheScreenAfterTheRatingDialogHasClosed) {
    int backKeysOfScreen = 0;
    addBackKeyListener(*mainLayer(), [&] { ++backKeysOfScreen; });
    tapItem("RATE US");
    // The first key closes the question, the second one the settings, and the third one reaches the screen.
    for (int depth = 0; depth < 3; ++depth) {
        world.pressBack();
        world.run(0.5f);
    }
    EXPECT_EQ(backKeysOfScreen, 1);
}

TEST_F(ApplicationRating, PlayerIsAskedAtTheSecondAndEveryTenthLaterLaunch) {
    std::vector<int> asking;
    for (int launch = 1; launch <= 30; ++launch) {
        ApplicationRatingManager::getInstance()->applicationLaunched();
        if (!world.game().dialogs().findDialog(DialogSlot::Input)) continue;
        asking.push_back(launch);
        world.run(0.5f);
        // The question has to be closed here, otherwise the following launches would find the same
        // dialog and be counted too.
        tapItem("Rate Later");
    }
    // The distance is ten launches after the first question, so 32 would be next, beyond the 30
    // tried here.
    EXPECT_THAT(asking, ElementsAre(2, 12, 22));
}

}  // namespace
