#include "shell/application_rating_manager.h"

#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "engine/device/device_clock.h"
#include "engine/device/settings.h"
#include "engine/scene/director.h"
#include "platform/deployment_config.h"
#include "platform/device/device_helper.h"
#include "platform/web/external_urls.h"

using engine::settings;

namespace {

constexpr char kLaunchCountKey[] = "kARMAppLaunchesCount";
constexpr char kVersionKey[] = "kARMCurrentAppVersion";
constexpr char kIsRatedKey[] = "kARMRatedCurrentVersion";
constexpr char kIsConfiguredKey[] = "kARMApplicationConfigured";
constexpr char kNextPromptTimeKey[] = "kARMNextPromptTime";
constexpr char kLastPromptTimeKey[] = "kARMLastPromptTime";

constexpr int kLaunchesBetweenPrompts = 10;
constexpr double kSecondsBetweenPrompts = 5 * 86400;

double readTimeOr(const char* key, double defaultTime) {
    const double time = settings().getDouble(key);
    return time > 0 ? time : defaultTime;
}

}  // namespace

ApplicationRatingManager* ApplicationRatingManager::getInstance() {
    static ApplicationRatingManager instance;
    return &instance;
}

void ApplicationRatingManager::userTapOnRateButton(const std::string& message, const std::string& /*detail*/) {
    ratingMessage_ = message;
    openRatingDialog();
}

void ApplicationRatingManager::userAgreeToRate() { settings().setBool(kIsRatedKey, true); }

void ApplicationRatingManager::openRatingDialog() {
    const std::string storeUrl = quobi::deploymentConfig().text("pages", "store");
    if (storeUrl.empty() || !engine::mainLayer()) return;
    constructDialog(storeUrl);
    incrementAndUpdateValues();
}

void ApplicationRatingManager::constructDialog(const std::string& storeUrl) {
    const auto onAnswer = [this, storeUrl](bool rateNow) {
        if (!rateNow) return;
        userAgreeToRate();
        quobi::openExternally(storeUrl);
    };
    controller().dialogs().askForConfirmation(POPUP_TYPE::RateUs, ratingMessage_, "Rate Now", "Rate Later", onAnswer);
}

void ApplicationRatingManager::incrementAndUpdateValues() {
    const double due = readTimeOr(kNextPromptTimeKey, engine::unixTime());
    settings().setDouble(kLastPromptTimeKey, due);
    settings().setDouble(kNextPromptTimeKey, due + kSecondsBetweenPrompts);
    settings().setInt(kLaunchCountKey, 0);
}

void ApplicationRatingManager::applicationLaunched() {
    settings().setInt(kLaunchCountKey, settings().getInt(kLaunchCountKey) + 1);
    const std::string version = quobi::DeviceHelper::getInstance()->getAppVersion();
    const std::string savedVersion = settings().getText(kVersionKey);
    if (savedVersion.empty() || savedVersion != version) {
        settings().setText(kVersionKey, version);
        settings().setBool(kIsRatedKey, false);
    }
    performCalculations();
}

void ApplicationRatingManager::performCalculations() {
    if (!settings().getBool(kIsConfiguredKey)) {
        settings().setDouble(kNextPromptTimeKey, engine::unixTime());
        settings().setInt(kLaunchCountKey, 0);
        settings().setBool(kIsConfiguredKey, true);
    } else if (canRate()) {
        openRatingDialog();
    }
}

bool ApplicationRatingManager::canRate() const {
    return !userAlreadyRatedCurrentVersion() && (canRateOnTheBasisOfTime() || canRateOnTheBasisOfNumberOfLaunches());
}

bool ApplicationRatingManager::userAlreadyRatedCurrentVersion() const { return settings().getBool(kIsRatedKey); }

bool ApplicationRatingManager::canRateOnTheBasisOfTime() const {
    const double now = engine::unixTime();
    return readTimeOr(kNextPromptTimeKey, now) <= readTimeOr(kLastPromptTimeKey, now);
}

bool ApplicationRatingManager::canRateOnTheBasisOfNumberOfLaunches() const {
    return settings().getInt(kLaunchCountKey) >= kLaunchesBetweenPrompts;
}
