#include "widgets/web/page_bridge.h"

#include <algorithm>

#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/content/pictures.h"
#include "controller/content/tournament_content.h"
#include "controller/economy/store.h"
#include "controller/entry/connection.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/profiles.h"
#include "controller/play/tournaments.h"
#include "engine/device/settings.h"
#include "platform/deployment.h"
#include "platform/device/device_helper.h"
#include "platform/log.h"
#include "platform/settings_keys.h"
#include "platform/web/lifetimes.h"
#include "protocol/account/content.h"
#include "widgets/web/web_texts.h"

namespace {

bool has(std::string_view text, std::string_view word) { return text.find(word) != std::string_view::npos; }

std::string after(std::string_view text, std::string_view marker) {
    const auto place = text.find(marker);
    return place == std::string_view::npos ? "" : std::string(text.substr(place + marker.size()));
}

// Those of the installation and of the server's configuration; links and invitations can lead anywhere else.
std::vector<std::string> ownPages() {
    const ConfigValues& config = controller().config().configValues();
    std::vector<std::string> pages{config.tournamentUrl, config.tournamentPromoButtonGotoUrl, config.helpSupportUrl,
                                   quobi::deployment().text("pages", "home"),
                                   quobi::deployment().text("pages", "tournaments")};
    for (const char* key : {keys::kFaqUrl, keys::kTutorialUrl, keys::kConditionsUrl, keys::kTermsUrl}) {
        pages.push_back(engine::settings().getText(key));
    }
    return pages;
}

void openStore(std::string_view command) {
    if (has(command, "energy")) return controller().store().getIAPListForEnergy();
    if (has(command, "coin")) return controller().store().getIAPListForChips();
    if (has(command, "powerup")) return controller().store().getIAPListForPowerUps();
}

void logIn(std::string_view command) {
    if (!has(command, "google") || !has(command, "direct")) return controller().dialogs().showloginDialog(false, "");
    if (!controller().me().isLoggedInViaGoogle()) controller().connection().doGoogleLogin();
}

void downloadMedia(const std::string& address) {
    constexpr char kNoTournament[] = "xyz";
    if (address.empty()) return;
    controller().tournamentContent().OnContentDownloadReceived(
        ContentDownloadStruct{{{.url = address, .tid = kNoTournament, .ttl = lifetimes::kDay}}});
}

}  // namespace

PageBridge::PageBridge(engine::WebView& page, std::function<void(Errand)> leaveFor)
    : page_(page), leaveFor_(std::move(leaveFor)) {}

// Pages rely on this order: the words count wherever they stand, and the first command that fits is the one.
void PageBridge::obey(const std::string& command) {
    const auto says = [&](auto... words) { return (has(command, words) && ...); };
    const std::string tournament = after(command, "?tid=");

    if (says("?tid=", "contentstatus")) {
        answer("notifyDownloadPercentage",
               controller().tournamentContent().getpercentageContentDownloaded(tournament, true));
    } else if (says("?tid=", "join")) {
        controller().tournaments().notifyTournamentRegistration(tournament);
    } else if (says("vcard_me", "uid")) {
        answer("getVcardForMe", ownPicture());
    } else if (says("vcard", "uid")) {
        askForCards(command);
    } else if (says("userstatus")) {
        answer("getUserStatus", controller().tournaments().getTournamentRegistrationInfoList());
    } else if (says("?tid=", "is_registered")) {
        answer("getUserRegistration",
               controller().tournaments().getUserRegistartionStatus(tournament) ? "registered" : "not_registered");
    } else if (says("user_id")) {
        answer("getUserId", ownId());
    } else if (says("app_version")) {
        page_.evaluate("getAppVersion(" + quobi::DeviceHelper::getInstance()->getAppVersion() + ")");
    } else if (says("store")) {
        leaveFor_([command] { openStore(command); });
    } else if (says("media_file_url")) {
        downloadMedia(after(command, "media_file_url="));
    } else if (says("login")) {
        leaveFor_([command] { logIn(command); });
    }
}

void PageBridge::answer(std::string_view function, std::string_view text) {
    page_.evaluate(std::string(function) + "(" + scriptLiteral(text) + ")");
}

// Google's address carries the sign-in token.
std::string PageBridge::ownPicture() const {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "WebViewLayer", "facebook/googleinfoUrl = %s", "(withheld)");
    if (!isOwnPage()) return "";
    if (controller().me().isLoggedInViaGoogle()) return controller().me().getGoogleInfoForMainPlayer();
    return controller().me().isLoggedInViaFacebook() ? controller().pictures().getFbImageLinkForMainPlayer() : "";
}

std::string PageBridge::ownId() const { return isOwnPage() ? controller().me().myJid() : ""; }

bool PageBridge::isOwnPage() const {
    const std::string host = secureHostOf(page_.address());
    const std::vector<std::string> pages = ownPages();
    const auto isThere = [&](const std::string& page) { return secureHostOf(page) == host; };
    return !host.empty() && std::any_of(pages.begin(), pages.end(), isThere);
}

void PageBridge::askForCards(const std::string& command) {
    constexpr std::string_view kMarker = "?uid=";
    for (auto place = command.find(kMarker); place != std::string::npos;) {
        const auto start = place + kMarker.size();
        place = command.find(kMarker, start);
        requestedVcardIds_.push_back(command.substr(start, place - start));
    }
    controller().profiles().getVcardInfoForWeb(requestedVcardIds_);
}
