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
#include "platform/deployment.h"
#include "platform/settings_keys.h"
#include "widgets/kit/style.h"
#include "widgets/web/web_view_layer.h"

using engine::settings;

namespace {

using enum SettingsRow::Kind;

void flip(const std::string& key) { settings().setBool(key, !settings().getBool(key)); }

void switchMusic(const std::string& key) {
    flip(key);
    applyMusicSetting();
    engine::playEffect(sounds::kSwitchTap);
}

void switchEffects(const std::string& key) {
    flip(key);
    applyEffectsSetting();
    engine::playEffect(sounds::kSwitchTap);
}

void showWebView(const std::string& url, const std::string& title) { openWebView(orDefaultWebAddress(url), title); }

void showTutorial(const std::string& title) { showWebView(settings().getText(keys::kTutorialUrl), title); }
void showQuestions(const std::string& title) { showWebView(settings().getText(keys::kFaqUrl), title); }
void showPrivacy(const std::string& title) { showWebView(settings().getText(keys::kConditionsUrl), title); }

void showTerms(const std::string& title) {
    showWebView(settings().getText(keys::kTermsUrl, quobi::deployment().text("pages", "terms")), title);
}

void askForHelp(const std::string&) {
    const std::string& page = controller().config().getHelpSupportUrl();
    if (page.empty()) return controller().sharing().shareViaMail("");
    controller().adminMessages().executeInternalWebViewRequest(page);
}

void rate(const std::string&) { controller().adminMessages().showRateUsLayer("", ""); }

void changeName(const std::string&) {
    if (controller().me().isLoggedInViaFacebook()) {
        return controller().dialogs().showMessageDialogWithTimeout(
            POPUP_TYPE::Message, "Please log out of Facebook/Google before trying to change your user name..", 3);
    }
    settings().setBool(keys::kSetNameClicked, true);
    controller().dialogs().showEditGuestNameDialog();
}

void logInOrOut(const std::string&) {
    if (controller().me().isLoggedInViaGoogle()) return controller().signIn().logoutFromGoogle();
    controller().dialogs().showloginDialog(false, "");
}

void pushLabelNames(std::vector<SettingsRow>& rows, bool soundGroupOpen) {
    rows.push_back({"SOUND SETTINGS", Group});
    if (soundGroupOpen) {
        rows.push_back({keys::kMusic, Switch, switchMusic, true});
        rows.push_back({keys::kEffect, Switch, switchEffects, true});
    }
    rows.push_back({keys::kVibration, Switch, flip});
    rows.push_back({"HOW TO PLAY", Link, showTutorial});
    rows.push_back({"FAQ", Link, showQuestions});
    rows.push_back({"LEGAL/PRIVACY", Link, showPrivacy});
    rows.push_back({"TERMS & CONDITIONS", Link, showTerms});
    rows.push_back({"HELP & SUPPORT", Link, askForHelp});
    rows.push_back({"RATE US", Link, rate});
}

void updateIfGuestLogin(std::vector<SettingsRow>& rows) {
    if (controller().me().isLoggedInViaGuest()) rows.push_back({"CHANGE USER NAME", Link, changeName});
    rows.push_back({controller().me().hasSocialLogin() ? "LOGOUT" : "LOGIN", Link, logInOrOut});
}

}  // namespace

std::vector<SettingsRow> settingsRows(bool soundGroupOpen) {
    std::vector<SettingsRow> rows;
    pushLabelNames(rows, soundGroupOpen);
    updateIfGuestLogin(rows);
    return rows;
}
