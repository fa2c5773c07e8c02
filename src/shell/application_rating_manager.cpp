#include "shell/application_rating_manager.h"

#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "engine/device/device_clock.h"
#include "engine/device/settings.h"
#include "engine/scene/director.h"
#include "platform/deployment.h"
#include "platform/device/device_helper.h"
#include "platform/web/web_address.h"

using engine::settings;

namespace {

constexpr char kLaunches[] = "kARMAppLaunchesCount";
constexpr char kVersion[] = "kARMCurrentAppVersion";
constexpr char kRated[] = "kARMRatedCurrentVersion";
constexpr char kConfigured[] = "kARMApplicationConfigured";
constexpr char kNextPrompt[] = "kARMNextPromptTime";
constexpr char kLastPrompt[] = "kARMLastPromptTime";

constexpr int kLaunchesBetweenPrompts = 10;
constexpr double kSecondsBetweenPrompts = 5 * 86400;

double timeOr(const char* key, double now) {
    const double time = settings().getDouble(key);
    return time > 0 ? time : now;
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

void ApplicationRatingManager::userAgreeToRate() { settings().setBool(kRated, true); }

void ApplicationRatingManager::openRatingDialog() {
    const std::string storeUrl = quobi::deployment().text("pages", "store");
    if (storeUrl.empty() || !engine::mainLayer()) return;
    constructDialog(storeUrl);
    incrementAndUpdateValues();
}

void ApplicationRatingManager::constructDialog(const std::string& storeUrl) {
    const auto onAnswer = [this, storeUrl](bool rateNow) {
        if (!rateNow) return;
        userAgreeToRate();
        quobi::openOutside(storeUrl);
    };
    controller().dialogs().confirm(POPUP_TYPE::RateUs, ratingMessage_, "Rate Now", "Rate Later", onAnswer);
}

void ApplicationRatingManager::incrementAndUpdateValues() {
    const double due = timeOr(kNextPrompt, engine::currentTime());
    settings().setDouble(kLastPrompt, due);
    settings().setDouble(kNextPrompt, due + kSecondsBetweenPrompts);
    settings().setInt(kLaunches, 0);
}

void ApplicationRatingManager::applicationLaunched() {
    settings().setInt(kLaunches, settings().getInt(kLaunches) + 1);
    const std::string version = quobi::DeviceHelper::getInstance()->getAppVersion();
    const std::string known = settings().getText(kVersion);
    if (known.empty() || known != version) {
        settings().setText(kVersion, version);
        settings().setBool(kRated, false);
    }
    performCalculations();
}

void ApplicationRatingManager::performCalculations() {
    if (!settings().getBool(kConfigured)) {
        settings().setDouble(kNextPrompt, engine::currentTime());
        settings().setInt(kLaunches, 0);
        settings().setBool(kConfigured, true);
    } else if (canRate()) {
        openRatingDialog();
    }
}

bool ApplicationRatingManager::canRate() const {
    return !userAlreadyRatedCurrentVersion() && (canRateOnTheBasisOfTime() || canRateOnTheBasisOfNumberOfLaunches());
}

bool ApplicationRatingManager::userAlreadyRatedCurrentVersion() const { return settings().getBool(kRated); }

bool ApplicationRatingManager::canRateOnTheBasisOfTime() const {
    const double now = engine::currentTime();
    return timeOr(kNextPrompt, now) <= timeOr(kLastPrompt, now);
}

bool ApplicationRatingManager::canRateOnTheBasisOfNumberOfLaunches() const {
    return settings().getInt(kLaunches) >= kLaunchesBetweenPrompts;
}
