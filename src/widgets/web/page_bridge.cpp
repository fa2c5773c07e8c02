#include "widgets/web/page_bridge.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "controller/base/game_config.h"
#include "controller/base/own_pages.h"
#include "controller/base/own_player.h"
#include "controller/content/pictures.h"
#include "controller/content/tournament_content.h"
#include "controller/economy/store.h"
#include "controller/flow/sign_in.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/profiles.h"
#include "controller/play/tournaments.h"
#include "platform/device/device_helper.h"
#include "platform/log.h"
#include "platform/log_line.h"
#include "platform/web/lifetimes.h"
#include "protocol/account/content.h"
#include "widgets/web/web_texts.h"

namespace {

bool has(std::string_view text, std::string_view word) { return text.find(word) != std::string_view::npos; }

std::string after(std::string_view text, std::string_view marker) {
    const auto place = text.find(marker);
    return place == std::string_view::npos ? "" : std::string(text.substr(place + marker.size()));
}

void openStore(std::string_view command) {
    if (has(command, "energy")) return controller().store().getIAPListForEnergy();
    if (has(command, "coin")) return controller().store().getIAPListForChips();
    if (has(command, "powerup")) return controller().store().getIAPListForPowerUps();
}

void logIn(std::string_view command) {
    if (!has(command, "google") || !has(command, "direct")) return controller().dialogs().showloginDialog(false, "");
    if (!controller().me().isLoggedInViaGoogle()) controller().signIn().doGoogleLogin();
}

void downloadMedia(std::string address) {
    constexpr char kNoTournament[] = "xyz";
    if (address.empty()) return;
    // In a command such as "yarveltournamentinfo://media_file_url=http://host", browsers take the second colon for the
    // start of a port number and remove it. So the colon is inserted again here.
    for (const std::string_view scheme : {"http", "https"}) {
        if (address.starts_with(std::string(scheme) + "//")) address.insert(scheme.size(), 1, ':');
    }
    controller().tournamentContent().OnContentDownloadReceived(
        ContentDownloadStruct{{{.url = address, .tid = kNoTournament, .ttl = lifetimes::kDay}}});
}

std::string tournamentIn(std::string_view command) { return after(command, "?tid="); }

// The URL of a Google picture contains the sign-in token, so it must not be logged.
std::string ownPicture() {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "WebViewLayer", "facebook/googleinfoUrl = %s", "(withheld)");
    if (controller().me().isLoggedInViaGoogle()) return controller().me().getGoogleInfoForMainPlayer();
    return controller().me().isLoggedInViaFacebook() ? controller().pictures().getFbImageLinkForMainPlayer() : "";
}

}  // namespace

// Tells which pages may send a command. Commands that reveal who the players are or make the game download files are
// allowed only for the game's own pages.
enum class PageBridge::MayUse { OwnPages, AnyPage };

struct PageBridge::Command {
    std::array<std::string_view, 2> words;  // at any position in the URL
    MayUse mayUse;
    void (*run)(PageBridge& page, const std::string& command);
};

// The first command whose keywords all occur in the URL is executed. Pages rely on this order.
const PageBridge::Command PageBridge::kCommands[] = {
    {{"?tid=", "contentstatus"},
     MayUse::OwnPages,
     [](PageBridge& page, const std::string& command) {
         page.answer("notifyDownloadPercentage",
                     controller().tournamentContent().getpercentageContentDownloaded(tournamentIn(command), true));
     }},
    {{"?tid=", "join"},
     MayUse::AnyPage,
     [](PageBridge&, const std::string& command) {
         controller().tournaments().notifyTournamentRegistration(tournamentIn(command));
     }},
    {{"vcard_me", "uid"},
     MayUse::OwnPages,
     [](PageBridge& page, const std::string&) { page.answer("getVcardForMe", ownPicture()); }},
    {{"vcard", "uid"},
     MayUse::OwnPages,
     [](PageBridge& page, const std::string& command) { page.askForCards(command); }},
    {{"userstatus"},
     MayUse::AnyPage,
     [](PageBridge& page, const std::string&) {
         page.answer("getUserStatus", controller().tournaments().getTournamentRegistrationInfoList());
     }},
    {{"?tid=", "is_registered"},
     MayUse::AnyPage,
     [](PageBridge& page, const std::string& command) {
         const bool isIn = controller().tournaments().getUserRegistartionStatus(tournamentIn(command));
         page.answer("getUserRegistration", isIn ? "registered" : "not_registered");
     }},
    {{"user_id"},
     MayUse::OwnPages,
     [](PageBridge& page, const std::string&) { page.answer("getUserId", controller().me().myJid()); }},
    {{"app_version"},
     MayUse::AnyPage,
     [](PageBridge& page, const std::string&) {
         page.page_.evaluate("getAppVersion(" + versionLiteral(quobi::DeviceHelper::getInstance()->getAppVersion()) +
                             ")");
     }},
    {{"store"},
     MayUse::AnyPage,
     [](PageBridge& page, const std::string& command) { page.leaveFor_([command] { openStore(command); }); }},
    {{"media_file_url"},
     MayUse::OwnPages,
     [](PageBridge& page, const std::string& command) {
         if (!page.page_.hasGuests()) downloadMedia(after(command, "media_file_url="));
     }},
    {{"login"},
     MayUse::AnyPage,
     [](PageBridge& page, const std::string& command) { page.leaveFor_([command] { logIn(command); }); }},
};

PageBridge::PageBridge(engine::WebView& page, std::function<void(Errand)> leaveFor)
    : page_(page), leaveFor_(std::move(leaveFor)) {}

void PageBridge::obey(const std::string& command) {
    const auto isIn = [&](std::string_view word) { return has(command, word); };
    const auto fits = [&](const Command& one) { return std::ranges::all_of(one.words, isIn); };
    const Command* const wanted = std::ranges::find_if(kCommands, fits);
    if (wanted == std::end(kCommands)) return;
    if (wanted->mayUse == MayUse::AnyPage || isOwnPage()) return wanted->run(*this, command);
    quobi::logLine("WebViewLayer", "A foreign page has asked for what is not its own");
}

void PageBridge::answer(std::string_view function, std::string_view text) {
    page_.evaluate(std::string(function) + "(" + scriptLiteral(text) + ")");
}

void PageBridge::answerOwnPage(std::string_view function, std::string_view text) {
    if (isOwnPage()) answer(function, text);
}

bool PageBridge::isOwnPage() const { return ::isOwnPage(page_.address(), controller().config().configValues()); }

void PageBridge::askForCards(const std::string& command) {
    constexpr std::string_view kMarker = "?uid=";
    for (auto place = command.find(kMarker); place != std::string::npos;) {
        const auto start = place + kMarker.size();
        place = command.find(kMarker, start);
        requestedVcardIds_.push_back(command.substr(start, place - start));
    }
    controller().profiles().getVcardInfoForWeb(requestedVcardIds_);
}
