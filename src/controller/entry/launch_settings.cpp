#include "controller/entry/launch_settings.h"

#include "engine/device/settings.h"
#include "engine/sound/audio.h"
#include "platform/log.h"
#include "platform/settings_keys.h"

using engine::settings;
using namespace keys;

namespace {

constexpr float kEffectsVolume = 1;
constexpr float kMusicVolume = 0.8f;

void writeDefaultSettings() {
    for (const char* key : {kHasLaunchedBefore, kAutoReplay, kFirstTimeUser, kVibration, kCleanExit,
                            kFirstTournamentClick, kMusic, kEffect}) {
        settings().setBool(key, true);
    }
    for (const char* key :
         {kGoogleReward, kFacebookReward, kPaidUser, kAppLaunch, kFirstClickLobby, kFirstClickSettings,
          kFirstClickStore, kCoinStoreClicked, kEnergyStoreClicked, kLoginClicked, kFreeEnergyClicked, kSetNameClicked,
          kFirstPurchase, kAppProfiler, kServerSwitch}) {
        settings().setBool(key, false);
    }
    for (const char* key : {kTableId, kVideoLoaded, kPurchaseWithinMonth}) settings().setText(key, "");
    for (const char* key : {kQuestionsPerSession, kGamesPerSession}) settings().setInt(key, 0);
    settings().setText(kEnergyRechargeTime, "0");
}

// Returns whether an entry is obsolete. An old settings file may contain many such entries.
bool isObsoletePictureTime(std::string_view key, std::string_view text) {
    return key.ends_with(kPictureTimeSuffix) && text == "-1";
}

void updateExistingSettings() {
    settings().removeIf(isObsoletePictureTime);
    // The phone vibrates if this value is missing, but the settings panel shows a missing value as off.
    if (settings().getBool(kVibration, true)) settings().setBool(kVibration, true);
    applyEffectsSetting();
    applyMusicSetting();
    settings().setText(kVideoLoaded, "");
    settings().setBool(kFirstTimeUser, false);
    settings().setBool(kAppLaunch, false);
    if (settings().getInt(kGamesPerSession) > 0) settings().setInt(kGamesPerSession, 0);
    if (!settings().getBool(kCleanExit))
        quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "track crash", "crashed");
}

}  // namespace

void prepareSettingsForLaunch() {
    if (settings().getBool(kHasLaunchedBefore)) {
        updateExistingSettings();
    } else {
        writeDefaultSettings();
    }
    settings().setBool(kPushNotification, true);
}

void applyMusicSetting() { engine::setMusicVolume(settings().getBool(kMusic) ? kMusicVolume : 0); }

void applyEffectsSetting() { engine::setEffectsVolume(settings().getBool(kEffect) ? kEffectsVolume : 0); }
