/*
 * Gets the device and the assets ready for play. It connects the device's network state to the
 * controller's navigation, and passes fixed lists of sprite sheets and sounds to the asset manager
 * and the audio engine. The functions share no state, so the caller decides when each group is
 * loaded.
 */
#include "shell/preloading.h"

#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "engine/sound/audio.h"
#include "platform/device/device_helper.h"
#include "widgets/kit/asset_manager.h"
#include "widgets/kit/style.h"

namespace {

constexpr const char* kSplashSheets[] = {
    "spritesheets/Yarvel_Clouds_Title.plist",
    "spritesheets/Yarvel_Parallax_Items.plist",
};

// No sheet is in both lists, so the two loading functions do not repeat each other's work.
constexpr const char* kGameSheets[] = {
    "spritesheets/Yarvel_GamePlay_Items.plist", "spritesheets/Yarvel_Party_Items.plist",
    "spritesheets/Yarvel_Energy_Items.plist",   "spritesheets/Yarvel_Lobby_Screen.plist",
    "spritesheets/Yarvel_LevelUp_Items.plist",  "spritesheets/Emoji_Animations.plist",
    "spritesheets/Treasure_Chest.plist",
};

constexpr const char* kSounds[] = {
    "sounds/YQ_SD_Yarvel_Squeal_v3.mp3",
    "sounds/YQ_SD_PlayButton_Tap_v3.mp3",
    "sounds/YQ_SD_Party_PlayButton_Tap_v4.mp3",
    sounds::kButtonTap,
    "sounds/YQ_SD_Title_Entry_v3.mp3",
    "sounds/YQ_SD_UI_Matchmaking_v3.mp3",
    sounds::kSettle,
    "sounds/YQ_SD_UI_Collecting_Boot_v3.mp3",
    "sounds/YQ_SD_UI_CategorySelection_Timer_v3.mp3",
    "sounds/YQ_SD_UI_CategorySelection_ButtonTap_v3.mp3",
    "sounds/YQ_SD_UI_CategorySelection_Collapse_withCoin_Lvl_1_v3.mp3",
    "sounds/YQ_SD_UI_CategorySelection_Collapse_withCoin_Lvl_2_v3.mp3",
    "sounds/YQ_SD_UI_CategorySelection_Erase_v3.mp3",
    "sounds/YQ_SD_Questionnaire_Option_Pop_v3.mp3",
    "sounds/YQ_SD_Questionnaire_OtherPlayer_Answer_Done_v3.mp3",
    "sounds/YQ_SD_Questionnaire_AnswerButton_Tap_v3.mp3",
    "sounds/YQ_SD_Questionnaire_Clock_v3.mp3",
    "sounds/YQ_SD_Questionnaire_CorrectAnswer_v3.mp3",
    "sounds/YQ_SD_Questionnaire_WrongAnswer_v3.mp3",
    "sounds/YQ_SD_Questionnaire_Like_v3.mp3",
    "sounds/YQ_SD_Questionnaire_Dislike_v3.mp3",
    "sounds/YQ_SD_UI_XP_Bar_Fill_v3.mp3",
    "sounds/YQ_SD_UI_LevelUp_v3.mp3",
    "sounds/YQ_SD_UI_Loose_v3.mp3",
    "sounds/YQ_SD_UI_Win_v3.mp3",
    sounds::kMusic,
};

// Serves as the listener and for the first report. It captures nothing and looks up the navigation
// on each call, so it can stay registered without holding on to an object.
void reportNetworkState(bool online) { controller().navigation().OnNetworkConnectivityChanged(online); }

}  // namespace

void startReportingNetworkState() {
    auto* device = quobi::DeviceHelper::getInstance();
    // The listener is set before the current state is read. In the reverse order, a change between
    // the two calls would go unreported. In this order, the worst case is that the controller
    // hears the same state twice.
    device->SetNetworkChangeListener(reportNetworkState);
    reportNetworkState(device->IsNetworkAvailable());
}

void loadSplashSpriteSheets() {
    for (const char* sheet : kSplashSheets) AssetManager::getInstance()->loadAssets(sheet);
}

void loadGameSpriteSheets() {
    for (const char* sheet : kGameSheets) AssetManager::getInstance()->loadAssets(sheet);
}

void preloadSounds() {
    for (const char* sound : kSounds) engine::preloadEffect(sound);
}
