/*
 * Carries out commands that a web page sends as a URL. `executeCommand` searches the table for the
 * first row whose keywords occur in the URL, checks whether the current page may use it, and runs
 * its function. Replies go back as script calls with the argument written as a literal, while
 * store and login commands hand an action to `runAndClosePage_`. A command that matches no row is
 * ignored.
 */
#include "widgets/web/page_bridge.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "controller/base/game_config.h"
#include "controller/base/game_pages.h"
#include "controller/base/own_player.h"
#include "controller/content/player_pictures.h"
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

bool contains(std::string_view text, std::string_view word) { return text.find(word) != std::string_view::npos; }

// Returns everything after the first marker, up to the end of the text: "?tid=42" gives "42".
// Without the marker, the result is empty.
std::string textAfter(std::string_view text, std::string_view marker) {
    const auto position = text.find(marker);
    return position == std::string_view::npos ? "" : std::string(text.substr(position + marker.size()));
}

// The first word found wins, so a command with both "energy" and "coin" opens the energy list.
// With none of the words, no list opens.
void openStore(std::string_view command) {
    if (contains(command, "energy")) return controller().store().getIAPListForEnergy();
    if (contains(command, "coin")) return controller().store().getIAPListForChips();
    if (contains(command, "powerup")) return controller().store().getIAPListForPowerUps();
}

// Starts the Google login directly only if the command contains both words, and otherwise opens
// the login dialog. In the direct case, nothing happens if the player is already logged in with
// Google.
void logIn(std::string_view command) {
    if (!contains(command, "google") || !contains(command, "direct"))
        return controller().dialogs().showloginDialog(false, "");
    if (!controller().me().isLoggedInViaGoogle()) controller().signIn().doGoogleLogin();
}

void downloadMedia(std::string url) {
    constexpr char kNoTournament[] = "xyz";
    if (url.empty()) return;
    // In a command such as "yarveltournamentinfo://media_file_url=http://host", browsers take the second colon for the
    // start of a port number and remove it. So the colon is inserted again here.
    for (const std::string_view scheme : {"http", "https"}) {
        // For "https//host", the colon goes in at index 5, the length of the scheme. A URL that
        // still has its colon does not match and stays unchanged.
        if (url.starts_with(std::string(scheme) + "//")) url.insert(scheme.size(), 1, ':');
    }
    controller().tournamentContent().OnContentDownloadReceived(
        ContentDownloadStruct{{{.url = url, .tid = kNoTournament, .ttl = lifetimes::kDay}}});
}

std::string tournamentIdIn(std::string_view command) { return textAfter(command, "?tid="); }

// For a player with a Google login, the URL contains the sign-in token, so it must not be logged.
std::string ownPictureUrl() {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "WebViewLayer", "facebook/googleinfoUrl = %s", "(withheld)");
    if (controller().me().isLoggedInViaGoogle()) return controller().me().getGoogleInfoForMainPlayer();
    return controller().me().isLoggedInViaFacebook() ? controller().playerPictures().getFbImageLinkForMainPlayer() : "";
}

}  // namespace

// Tells which pages may send a command. Commands that reveal who the players are, or that contain the URL of a file to
// download, are allowed only for the game's own pages.
enum class PageBridge::AllowedPages { OwnPages, AnyPage };

// One row of the command table. Narrower keywords must stand before wider ones: "vcard_me" also
// contains "vcard", so in the reverse order a request for the player's own card would run
// `requestVcards`.
struct PageBridge::Command {
    // A row with one keyword leaves the second view empty. An empty word is found in every text,
    // so it does not restrict the match.
    std::array<std::string_view, 2> keywords;  // at any position in the URL
    AllowedPages allowedPages;
    void (*execute)(PageBridge& page, const std::string& command);
};

// The first command whose keywords all occur in the URL is executed, so the order matters.
const PageBridge::Command PageBridge::kCommands[] = {
    {{"?tid=", "contentstatus"},
     AllowedPages::AnyPage,
     [](PageBridge& page, const std::string& command) {
         // Any page may ask for the progress, so this flag tells the content code whether the
         // asking page is the game's own.
         const bool withJid = page.isGamePage();
         page.callPageFunction(
             "notifyDownloadPercentage",
             controller().tournamentContent().getpercentageContentDownloaded(tournamentIdIn(command), withJid));
     }},
    {{"?tid=", "join"},
     AllowedPages::AnyPage,
     [](PageBridge&, const std::string& command) {
         controller().tournaments().notifyTournamentRegistration(tournamentIdIn(command));
     }},
    {{"vcard_me", "uid"},
     AllowedPages::OwnPages,
     [](PageBridge& page, const std::string&) { page.callPageFunction("getVcardForMe", ownPictureUrl()); }},
    {{"vcard", "uid"},
     AllowedPages::OwnPages,
     [](PageBridge& page, const std::string& command) { page.requestVcards(command); }},
    {{"userstatus"},
     AllowedPages::AnyPage,
     [](PageBridge& page, const std::string&) {
         page.callPageFunction("getUserStatus", controller().tournaments().getTournamentRegistrationInfoList());
     }},
    {{"?tid=", "is_registered"},
     AllowedPages::AnyPage,
     [](PageBridge& page, const std::string& command) {
         const bool isIn = controller().tournaments().getUserRegistartionStatus(tournamentIdIn(command));
         page.callPageFunction("getUserRegistration", isIn ? "registered" : "not_registered");
     }},
    {{"user_id"},
     AllowedPages::OwnPages,
     [](PageBridge& page, const std::string&) { page.callPageFunction("getUserId", controller().me().myJid()); }},
    {{"app_version"},
     AllowedPages::AnyPage,
     [](PageBridge& page, const std::string&) {
         // `callPageFunction` would send a string in every case. Here "1.2" arrives as a number,
         // while "1.2.3" is quoted.
         page.webView_.evaluate("getAppVersion(" +
                                versionToScriptLiteral(quobi::DeviceHelper::getInstance()->getAppVersion()) + ")");
     }},
    {{"store"},
     AllowedPages::AnyPage,
     [](PageBridge& page, const std::string& command) { page.runAndClosePage_([command] { openStore(command); }); }},
    {{"media_file_url"},
     AllowedPages::OwnPages,
     [](PageBridge& page, const std::string& command) {
         // The check of the allowed pages looks only at the URL of the web view, so foreign frames
         // inside a game page are ruled out here.
         if (!page.webView_.hasForeignFrames()) downloadMedia(textAfter(command, "media_file_url="));
     }},
    {{"login"},
     AllowedPages::AnyPage,
     [](PageBridge& page, const std::string& command) { page.runAndClosePage_([command] { logIn(command); }); }},
};

// The bridge keeps only a reference, so the web view must outlive it. Actions for
// `runAndClosePage` run in a later frame, so the functions in the table copy the command into
// them.
PageBridge::PageBridge(engine::WebView& webView, std::function<void(Callback)> runAndClosePage)
    : webView_(webView), runAndClosePage_(std::move(runAndClosePage)) {}

void PageBridge::executeCommand(const std::string& command) {
    const auto isInCommand = [&](std::string_view word) { return contains(command, word); };
    const auto matches = [&](const Command& candidate) { return std::ranges::all_of(candidate.keywords, isInCommand); };
    const Command* const found = std::ranges::find_if(kCommands, matches);
    if (found == std::end(kCommands)) return;
    if (found->allowedPages == AllowedPages::AnyPage || isGamePage()) return found->execute(*this, command);
    quobi::logLine("WebViewLayer", "A foreign page has asked for what is not its own");
}

// The literal keeps quotes and line breaks in the argument from ending the string. The function
// name is inserted unchanged, so it must be valid script.
void PageBridge::callPageFunction(std::string_view functionName, std::string_view argument) {
    webView_.evaluate(std::string(functionName) + "(" + toScriptLiteral(argument) + ")");
}

void PageBridge::callFunctionIfGamePage(std::string_view functionName, std::string_view argument) {
    if (isGamePage()) callPageFunction(functionName, argument);
}

// Reads the URL anew in each call, since the page can change. Without the leading `::`, the name
// would refer to this method instead of the free function.
bool PageBridge::isGamePage() const { return ::isGamePage(webView_.url(), controller().config().configValues()); }

// Collects the ids that follow the markers: "?uid=a?uid=b" gives "a" and "b".
void PageBridge::requestVcards(const std::string& command) {
    constexpr std::string_view kMarker = "?uid=";
    for (auto position = command.find(kMarker); position != std::string::npos;) {
        const auto start = position + kMarker.size();
        position = command.find(kMarker, start);
        // For the last id, `position` is npos, so the length exceeds the rest of the text and
        // `substr` stops at the end.
        requestedVcardIds_.push_back(command.substr(start, position - start));
    }
    controller().profiles().getVcardInfoForWeb(requestedVcardIds_);
}
