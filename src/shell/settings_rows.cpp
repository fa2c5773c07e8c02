/*
 * Defines the rows of the settings list and what a tap on each one does. makeSettingsRows() first
 * adds the fixed rows, then those that depend on the login. Every handler receives the label of
 * its row: switches use it as the key of their setting, web pages as their title, and the others
 * ignore it. The rows are a snapshot, so the caller has to build them again after the login or the
 * sound group changes.
 */
#include "shell/settings_rows.h"

#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/economy/admin_messages.h"
#include "controller/entry/launch_settings.h"
#include "controller/flow/sign_in.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/social/sharing.h"
#include "engine/device/settings.h"
#include "engine/sound/audio.h"
#include "platform/deployment_config.h"
#include "platform/settings_keys.h"
#include "widgets/kit/style.h"
#include "widgets/web/web_view_layer.h"

using engine::settings;

namespace {

using enum SettingsRow::Kind;

void toggleSetting(const std::string& key) { settings().setBool(key, !settings().getBool(key)); }

void toggleMusic(const std::string& key) {
    // The new value has to be stored first, because applyMusicSetting() is not given it.
    toggleSetting(key);
    applyMusicSetting();
    engine::playEffect(sounds::kSwitchTap);
}

void toggleEffects(const std::string& key) {
    toggleSetting(key);
    applyEffectsSetting();
    // Played last, so that the new setting already applies to this sound.
    engine::playEffect(sounds::kSwitchTap);
}

void showWebView(const std::string& url, const std::string& title) { openWebView(urlOrHomePage(url), title); }

void showTutorial(const std::string& title) { showWebView(settings().getText(keys::kTutorialUrl), title); }
void showFaq(const std::string& title) { showWebView(settings().getText(keys::kFaqUrl), title); }
void showPrivacy(const std::string& title) { showWebView(settings().getText(keys::kConditionsUrl), title); }

void showTerms(const std::string& title) {
    showWebView(settings().getText(keys::kTermsUrl, quobi::deploymentConfig().text("pages", "terms")), title);
}

void openHelp(const std::string&) {
    const std::string& page = controller().config().getHelpSupportUrl();
    // Without a help page, the player can write a mail instead.
    if (page.empty()) return controller().sharing().shareViaMail("");
    controller().adminMessages().executeInternalWebViewRequest(page);
}

void askForRating(const std::string&) { controller().adminMessages().showRateUsLayer("", ""); }

void changeName(const std::string&) {
    // Set before the dialog opens, so it stays set even if the player does not change the name.
    settings().setBool(keys::kSetNameClicked, true);
    controller().dialogs().showEditGuestNameDialog();
}

void logInOrOut(const std::string&) {
    // Checked at the time of the tap. Only a Google login is logged out here, and everyone else
    // gets the login dialog.
    if (controller().me().isLoggedInViaGoogle()) return controller().signIn().logoutFromGoogle();
    controller().dialogs().showloginDialog(false, "");
}

void pushLabelNames(std::vector<SettingsRow>& rows, bool isSoundGroupOpen) {
    // Has no handler, so the caller must deal with a Group row before it calls `onTapped`.
    rows.push_back({"SOUND SETTINGS", Group});
    if (isSoundGroupOpen) {
        // The two rows directly follow their group and shift all later ones: vibration has index 1
        // while the group is closed and 3 while it is open.
        rows.push_back({keys::kMusic, Switch, toggleMusic, true});
        rows.push_back({keys::kEffect, Switch, toggleEffects, true});
    }
    rows.push_back({keys::kVibration, Switch, toggleSetting});
    rows.push_back({"HOW TO PLAY", Link, showTutorial});
    rows.push_back({"FAQ", Link, showFaq});
    rows.push_back({"LEGAL/PRIVACY", Link, showPrivacy});
    rows.push_back({"TERMS & CONDITIONS", Link, showTerms});
    rows.push_back({"HELP & SUPPORT", Link, openHelp});
    rows.push_back({"RATE US", Link, askForRating});
}

void updateIfGuestLogin(std::vector<SettingsRow>& rows) {
    if (controller().me().isLoggedInViaGuest()) rows.push_back({"CHANGE USER NAME", Link, changeName});
    rows.push_back({controller().me().hasSocialLogin() ? "LOGOUT" : "LOGIN", Link, logInOrOut});
}

}  // namespace

// Returns nine rows while the group is closed, one more for a guest, and two more while the group
// is open.
std::vector<SettingsRow> makeSettingsRows(bool isSoundGroupOpen) {
    std::vector<SettingsRow> rows;
    pushLabelNames(rows, isSoundGroupOpen);
    updateIfGuestLogin(rows);
    return rows;
}
