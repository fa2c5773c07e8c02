#include "shell/settings_rows.h"

#include "controller/game_controller.h"
#include "engine/device/settings.h"
#include "engine/sound/audio.h"
#include "platform/deployment.h"
#include "platform/settings_keys.h"
#include "widgets/kit/style.h"
#include "widgets/web/web_view_layer.h"

using engine::settings;

namespace {

constexpr float kMusicVolume = 0.8f;

void flip(const std::string& key) { settings().setBool(key, !settings().getBool(key)); }

void switchMusic(const std::string& key) {
    flip(key);
    engine::setMusicVolume(settings().getBool(key) ? kMusicVolume : 0);
    engine::playEffect(sounds::kSwitchTap);
}

void switchEffects(const std::string& key) {
    flip(key);
    engine::setEffectsVolume(settings().getBool(key) ? 1 : 0);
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
    const std::string& page = controller().getHelpSupportUrl();
    if (page.empty()) return controller().shareViaMail("");
    controller().executeInternalWebViewRequest(page);
}

void rate(const std::string&) { controller().showRateUsLayer("", ""); }

void changeName(const std::string&) {
    if (controller().isLoggedInViaFacebook()) {
        return controller().showMessageDialogWithTimeout(
            POPUP_TYPE::Message, "Please log out of Facebook/Google before trying to change your user name..", 3);
    }
    settings().setBool(keys::kSetNameClicked, true);
    controller().showEditGuestNameDialog();
}

void logInOrOut(const std::string&) {
    if (controller().isLoggedInViaGoogle()) return controller().logoutFromGoogle();
    controller().showloginDialog(false, "");
}

}  // namespace

std::vector<SettingsRow> settingsRows(bool soundGroupOpen) {
    using enum SettingsRow::Kind;
    std::vector<SettingsRow> rows{{"SOUND SETTINGS", Group}};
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
    if (controller().isLoggedInViaGuest()) rows.push_back({"CHANGE USER NAME", Link, changeName});
    rows.push_back({controller().hasSocialLogin() ? "LOGOUT" : "LOGIN", Link, logInOrOut});
    return rows;
}
