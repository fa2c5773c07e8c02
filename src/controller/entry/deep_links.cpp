#include "controller/entry/deep_links.h"

#include <algorithm>

#include "controller/base/game_pages.h"
#include "controller/economy/achievements.h"
#include "controller/economy/admin_messages.h"
#include "controller/economy/store.h"
#include "controller/entry/account_deletion.h"
#include "controller/flow/navigation.h"
#include "controller/play/party.h"
#include "controller/play/seat_manager.h"
#include "controller/play/tournaments.h"
#include "controller/role_includes.h"
#include "controller/social/leaderboards.h"
#include "controller/social/sharing.h"
#include "platform/device/device_helper.h"
#include "platform/device/game_helper.h"
#include "platform/web/external_urls.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

using Link = DeepLinks::Link;

// If a link contains several of the next three keys, only the first one of them is used.
constexpr char kPartyCode[] = "message";
constexpr char kJoinTable[] = "join_table";
constexpr char kCreateParty[] = "create_party";
constexpr char kCoinStore[] = "open_product_store";
constexpr char kEnergyStore[] = "open_energy_store";
constexpr char kPowerUpStore[] = "open_powerup_store";
constexpr char kEnergySku[] = "energy_sku";
constexpr char kCoinSku[] = "coin_sku";
constexpr char kLoginType[] = "logintype";
constexpr char kOpenWeb[] = "openweb";
constexpr char kUrl[] = "url";
constexpr char kWindow[] = "open_window";

constexpr char kTournament[] = "tournament";
constexpr char kTournamentSku[] = "tournament_sku";
constexpr char kDeleteAccount[] = "delete_account_request";
constexpr char kKeepAccount[] = "delete_account_request_cancel";

constexpr char kStoreSource[] = "deep Link";

std::string valueOf(const Link& link, const char* key) {
    const auto found = link.find(key);
    return found == link.end() ? "" : found->second;
}

bool contains(const std::string& text, std::string_view part) { return text.find(part) != std::string::npos; }

bool isFinishUrl(const std::string& url) {
    const std::string finishUrl = quobi::urlThatClosesPage();
    return !finishUrl.empty() && contains(url, finishUrl);
}

void saveRequest(const char* key, const std::string& value) { engine::settings().setText(key, value); }

// Saves the request for a table. It stays saved until the request has succeeded or ended, because the connection may be
// lost before that.
void saveTableRequest(const Link& link) {
    if (link.contains(kPartyCode)) return saveRequest(keys::kPendingPartyCode, link.at(kPartyCode));
    if (link.contains(kJoinTable)) saveRequest(keys::kPendingPublicJoin, "1");
}

// A type of request that can be saved until the lobby executes it. Requests for a table are not included: see
// saveTableRequest(). The value of `linkKey` is saved if the link also contains all of `requiredPairs`.
struct SavedRequestType {
    const char* settingsKey;
    const char* linkKey;
    Link requiredPairs = {};
};
const SavedRequestType kSavedRequestTypes[] = {
    {keys::kPendingCoinStore, kCoinStore},
    {keys::kPendingEnergyStore, kEnergyStore},
    {keys::kPendingPowerUpStore, kPowerUpStore},
    {keys::kPendingCreateParty, kCreateParty},
    {keys::kPendingEnergySku, kEnergySku},
    {keys::kPendingCoinSku, kCoinSku},
    {keys::kPendingGoogleLogin, kLoginType, {{kLoginType, "google"}}},
    {keys::kPendingFacebookLogin, kLoginType, {{kLoginType, "fb"}}},
    {keys::kPendingExternalUrl, kUrl, {{kOpenWeb, "external"}}},
    {keys::kPendingInternalUrl, kUrl, {{kOpenWeb, "internal"}}},
    {keys::kPendingWindow, kWindow},
};

void saveRequests(Link link) {
    saveTableRequest(link);
    if (!valueOf(link, kOpenWeb).empty() && link[kOpenWeb] != "external") link[kOpenWeb] = "internal";
    for (const auto& [settingsKey, linkKey, requiredPairs] : kSavedRequestTypes) {
        const std::string value = valueOf(link, linkKey);
        if (!value.empty() && std::ranges::includes(link, requiredPairs)) saveRequest(settingsKey, value);
    }
}

// Removes the saved requests and returns each of them as a separate link. A request to log in with Google or Facebook
// is only removed and returned if the player is a guest.
std::vector<Link> consumeSavedLinks(bool isGuest) {
    std::vector<Link> links;
    for (const auto& [settingsKey, linkKey, requiredPairs] : kSavedRequestTypes) {
        const std::string value = engine::settings().getText(settingsKey);
        if (value.empty() || (requiredPairs.contains(kLoginType) && !isGuest)) continue;
        saveRequest(settingsKey, "");
        links.push_back(requiredPairs);
        links.back()[linkKey] = value;
    }
    return links;
}

}  // namespace

DeepLinks::DeepLinks(const CommonRoles& commonRoles, Navigation& navigation, AccountDeletion& accountDeletion,
                     SeatManager& seatManager, Party& party, Tournaments& tournaments, Store& store,
                     Achievements& achievements, AdminMessages& adminMessages, Leaderboards& leaderboards,
                     Sharing& sharing)
    : Role(commonRoles),
      navigation_(navigation),
      accountDeletion_(accountDeletion),
      seatManager_(seatManager),
      party_(party),
      tournaments_(tournaments),
      store_(store),
      achievements_(achievements),
      adminMessages_(adminMessages),
      leaderboards_(leaderboards),
      sharing_(sharing) {
    accountDeletion_.setLinkHandler([this](const std::string& url) { executeLinkOfDeletionDialog(url); });
    me_.SignalAccountChanged.connect([this] { linkWaitingForLobby_.clear(); });
    seatManager_.SignalNoKnownSeat.connect([this] { processDeeplinksIfAny(); });
    table_.SignalTableLeft.connect([this] { processDeeplinksIfAny(); });
}

bool DeepLinks::shouldCloseWebView(const std::string& url) {
    return isFinishUrl(url) || GameHelper::getInstance()->isDeepLinkUrl(url);
}

bool DeepLinks::isDeepLinkOrFinishUrlString(const std::string& url) {
    const bool shouldClose = shouldCloseWebView(url);
    if (shouldClose && !isFinishUrl(url)) {
        onDataFromDeepIntegrationReceived(quobi::DeviceHelper::getInstance()->getKeyValueFromUrl(url));
    }
    return shouldClose;
}

// Executes the link of a button in the dialogs about the account deletion. Does not ask for confirmation again, because
// those dialogs have already asked.
void DeepLinks::executeLinkOfDeletionDialog(const std::string& url) {
    const bool isLink = GameHelper::getInstance()->isDeepLinkUrl(url);
    if (isLink && quobi::DeviceHelper::getInstance()->getKeyValueFromUrl(url).contains(kDeleteAccount)) {
        accountDeletion_.sendDeleteAccountRequest(false);
    } else {
        isDeepLinkOrFinishUrlString(url);
    }
}

void DeepLinks::onDataFromDeepIntegrationReceived(Link link) {
    if (link.empty()) return;  // The player has returned to the game without a link, so the saved requests stay valid.
    for (const char* key :
         {keys::kPendingPartyCode, keys::kPendingPublicJoin, keys::kPendingCoinStore, keys::kPendingEnergyStore}) {
        saveRequest(key, "");
    }
    const bool requestsTable = link.contains(kPartyCode) || link.contains(kJoinTable);
    if (link.erase(kCreateParty) > 0 && !requestsTable) link[kCreateParty] = "1";
    if (!screen_.mainLayer() || !me_.isLoggedIn()) return saveRequests(link);

    if (tryExecuteUrgentRequest(link)) {
        for (const char* key : {kPartyCode, kJoinTable, kCreateParty}) link.erase(key);
    }
    // The link waits for the lobby, because the end of the splash screen would close any dialog that the link opens. If
    // the player taps a purchase link twice, only one purchase waits.
    if (screen_.runningSplash()) {
        saveRequests(link);
        linkWaitingForLobby_ = std::move(link);
        return;
    }
    if (isLinkToCurrentParty(link)) return;
    mainThread_.post([this, link] {
        saveTableRequest(link);
        if (me_.isLoggedIn()) seatManager_.followSavedLink();
        executeUnsavedRequests(link);
        executeSavedRequests(link);
    });
}

// Executes a request to quit the app, to write a mail to the support or to delete the account. All other requests are
// executed later, because they may close the page or dialog that contains the link. Returns true if the link contains
// one of these three requests or a request to keep the account. The caller then ignores any request for a table in it.
bool DeepLinks::tryExecuteUrgentRequest(const Link& link) {
    if (link.contains("app_quit")) {
        GameHelper::getInstance()->closeApplication();
    } else if (const auto subject = link.find("show_mail_composer"); subject != link.end()) {
        sharing_.shareViaMail(subject->second == "true" ? "" : subject->second);
    } else if (link.contains(kDeleteAccount)) {
        accountDeletion_.askWhetherToDeleteAccount();
    } else {
        return link.contains(kKeepAccount);
    }
    return true;
}

bool DeepLinks::isLinkToCurrentParty(const Link& link) const {
    const YarvelGame* game = table_.currentGame();
    return game && !seatState().isJoiningOrReturningToTable() && seatState().hasSeatAt(game->getTableId()) &&
           link.contains(kPartyCode) && link.at(kPartyCode) == game->getPartyCode();
}

// Executes requests that are never saved in the settings.
void DeepLinks::executeUnsavedRequests(const Link& link) {
    if (link.contains(kKeepAccount)) accountDeletion_.sendDeleteAccountRequest(true);
    if (const std::string tournament = valueOf(link, kTournament); contains(tournament, "start"))
        startTournament(tournament);
    const std::string purchase = valueOf(link, kTournamentSku);
    if (const std::size_t colon = purchase.find(':'); colon != std::string::npos && colon > 0) {
        store_.purchaseProductForSKU(purchase.substr(0, colon));
    }
    if (const std::string text = valueOf(link, "whatsapp"); !text.empty()) shareTournament(text);
}

void DeepLinks::executeSavedRequests(const Link& link) {
    if (link.contains(kCoinStore)) openCoinStore();
    if (link.contains(kEnergyStore)) openEnergyStore();
    if (link.contains(kPowerUpStore)) store_.getIAPListForPowerUps();
    if (link.contains(kCreateParty)) openPartyDialog();
    purchaseProductIfAvailable(valueOf(link, valueOf(link, kEnergySku).empty() ? kCoinSku : kEnergySku));
    const std::string loginType = valueOf(link, kLoginType);
    if ((loginType == "fb" || loginType == "google") && me_.isLoggedInViaGuest())
        dialogs_.showloginDialog(loginType == "fb", "");
    const std::string url = valueOf(link, kUrl);
    const std::string browser = valueOf(link, kOpenWeb);
    if (browser == "external" && !url.empty()) quobi::openExternally(url);
    if (browser == "internal" && !url.empty()) openWebPage(url);
    if (link.contains(kWindow)) openWindow(link.at(kWindow));
}

void DeepLinks::processDeeplinksIfAny() {
    mainThread_.post([this] {
        // If the player already has a seat, the link must not start a tournament, not even after the game.
        if (seatState().hasSeat()) linkWaitingForLobby_.erase(kTournament);
        if (!screen_.runningLobby() || !me_.isLoggedIn()) return;
        seatManager_.followSavedLink();
        Link waitingLink = std::exchange(linkWaitingForLobby_, {});
        // A page, a store or a payment must not cover a game. So the saved requests and the purchase for a tournament
        // continue to wait until the player has left the table.
        if (table_.currentGame() || seatState().isJoiningOrReturningToTable()) {
            linkWaitingForLobby_.insert(waitingLink.extract(kTournamentSku));
        } else {
            for (const Link& link : consumeSavedLinks(me_.isLoggedInViaGuest())) executeSavedRequests(link);
        }
        executeUnsavedRequests(waitingLink);
    });
}

// `linkValue` is "start:" followed by the tournament's id.
void DeepLinks::startTournament(const std::string& linkValue) {
    seatManager_.leaveTable(table_.currentTableId());
    // Closes the page of the old table. Otherwise the lobby would still show it if the server rejects the tournament.
    if (screen_.runningLobby()) navigation_.goBackToGameSelection();
    const std::size_t colon = linkValue.find(':');
    tournaments_.sendStartTournament(colon == std::string::npos ? linkValue : linkValue.substr(colon + 1));
}

// `linkValue` is the tournament's link, optionally followed by "&msg=" and a message.
void DeepLinks::shareTournament(const std::string& linkValue) {
    constexpr std::string_view kSeparator = "&msg=";
    const std::size_t separator = linkValue.find(kSeparator);
    const std::string message = separator == std::string::npos ? "" : linkValue.substr(separator + kSeparator.size());
    sharing_.callShareViaWhatsApp("source_tournament", linkValue.substr(0, separator), message);
}

// Opens the dialog for joining or creating a party. If the player has a seat or is joining a table, saves the request
// instead, and the lobby executes it later. The closed table of a relearning game still counts as the player's seat, so
// a seat without a table on the screen only matters if a game may have started there.
void DeepLinks::openPartyDialog() {
    const bool mayBePlaying = table_.currentGame() || seatState().mayHaveMissedGameStart();
    if ((seatState().hasSeat() && mayBePlaying) || seatState().isJoiningOrReturningToTable()) {
        saveRequest(keys::kPendingCreateParty, "1");
    } else {
        party_.joinPartyDialog();
    }
}

void DeepLinks::openCoinStore() {
    store_.setCoinStoreSource(kStoreSource);
    store_.getIAPListForChips();
}

void DeepLinks::openEnergyStore() {
    store_.setEnergyStoreSource(kStoreSource);
    store_.getIAPListForEnergy();
}

void DeepLinks::purchaseProductIfAvailable(const std::string& sku) {
    if (!sku.empty() && store_.hasProducts()) store_.purchaseProductForSKU(sku);
}

void DeepLinks::openWebPage(std::string url) const {
    if (!quobi::isWebUrl(url)) return;
    // The parameter "tid" marks the page of a tournament.
    const bool needsPlayerId = contains(url, "tid=") && !contains(url, "uid=");
    if (needsPlayerId && isGamePage(url, config_.configValues())) url += "&uid=" + me_.myJid();
    screen_.factory().openWebView(url);
}

void DeepLinks::openWindow(const std::string& name) {
    const bool isFacebookPlayer = me_.isLoggedInViaFacebook();
    if (name == "leaderboard") {
        if (!isFacebookPlayer) return dialogs_.showloginDialog(true, "Login to get Leaderboard");
        openPanel(PanelKind::LeaderBoard, [this] { leaderboards_.getLeaderBoard(true); });
    } else if (name == "invite") {
        if (!isFacebookPlayer) return dialogs_.showloginDialog(true, "Login to invite your Friends");
        store_.setFreeEnergyPopupSource("deeplink");
        dialogs_.showGetEnergyByInviteLayer();
    } else if (name == "achievement") {
        openPanel(PanelKind::Achievements, [this] { achievements_.getAllAchievements(true); });
    } else if (name == "alert") {
        openPanel(PanelKind::Alerts, [this] { adminMessages_.showAlertLayer(); });
    }
}

// Opens a panel. `togglePanel` does the same as the panel's button, so it would close a panel that is already open.
// Outside the lobby, or while a result is shown, the panel waits until the player is back at the game selection.
void DeepLinks::openPanel(PanelKind kind, const std::function<void()>& togglePanel) {
    if (panels_.isPanelOpen(kind)) return;
    if (screen_.getCurrentMenuOfParallax() != MenuType::None) return togglePanel();
    // PopUpQueue opens a pop-up again after another panel has closed it. To prevent this, the panel opens one frame
    // later, so that PopUpQueue does not treat the panel as a pop-up.
    popUpQueue_.openWhenPlayerIsFree("panel " + std::to_string(static_cast<int>(kind)),
                                     [this, togglePanel] { mainThread_.post(togglePanel); });
}

}  // namespace roles
