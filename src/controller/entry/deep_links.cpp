#include "controller/entry/deep_links.h"

#include <algorithm>

#include "controller/base/own_pages.h"
#include "controller/economy/achievements.h"
#include "controller/economy/admin_messages.h"
#include "controller/economy/store.h"
#include "controller/entry/account_deletion.h"
#include "controller/flow/navigation.h"
#include "controller/play/joining.h"
#include "controller/play/party.h"
#include "controller/play/tournaments.h"
#include "controller/role_body.h"
#include "controller/social/leaderboards.h"
#include "controller/social/sharing.h"
#include "platform/device/device_helper.h"
#include "platform/device/game_helper.h"
#include "platform/web/web_address.h"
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
constexpr char kDeleteAccount[] = "delete_account_request";
constexpr char kKeepAccount[] = "delete_account_request_cancel";

constexpr char kStoreSource[] = "deep Link";

std::string valueOf(const Link& link, const char* key) {
    const auto found = link.find(key);
    return found == link.end() ? "" : found->second;
}

bool contains(const std::string& text, std::string_view part) { return text.find(part) != std::string::npos; }

bool isFinish(const std::string& url) {
    const std::string finish = quobi::finishAddress();
    return !finish.empty() && contains(url, finish);
}

void park(const char* key, const std::string& value) { engine::settings().setText(key, value); }

// Saves the request for a table. It stays saved until the server grants or rejects the seat, because the connection may
// be lost before that.
void parkTableRequest(const Link& link) {
    if (link.contains(kPartyCode)) return park(keys::kParkedPartyCode, link.at(kPartyCode));
    if (link.contains(kJoinTable)) park(keys::kParkedPublicJoin, "1");
}

// A type of request that can be saved until the player is logged in. Requests for a table are not included: see
// saveTableRequest(). The value of `linkKey` is saved if the link also contains all of `requiredPairs`.
struct Parked {
    const char* place;
    const char* key;
    Link others = {};
};
const Parked kParked[] = {
    {keys::kParkedCoinStore, kCoinStore},
    {keys::kParkedEnergyStore, kEnergyStore},
    {keys::kParkedPowerUpStore, kPowerUpStore},
    {keys::kParkedCreateParty, kCreateParty},
    {keys::kParkedEnergySku, kEnergySku},
    {keys::kParkedCoinSku, kCoinSku},
    {keys::kParkedGoogleLogin, kLoginType, {{kLoginType, "google"}}},
    {keys::kParkedFacebookLogin, kLoginType, {{kLoginType, "fb"}}},
    {keys::kParkedExternalUrl, kUrl, {{kOpenWeb, "external"}}},
    {keys::kParkedInternalUrl, kUrl, {{kOpenWeb, "internal"}}},
    {keys::kParkedWindow, kWindow},
};

void parkRequests(Link link) {
    parkTableRequest(link);
    if (!valueOf(link, kOpenWeb).empty() && link[kOpenWeb] != "external") link[kOpenWeb] = "internal";
    for (const auto& [place, key, others] : kParked) {
        const std::string value = valueOf(link, key);
        if (!value.empty() && std::ranges::includes(link, others)) park(place, value);
    }
}

// Removes the saved requests and returns each of them as a separate link. A request to log in with Google or Facebook
// is only removed and returned if the player is a guest.
std::vector<Link> takeParkedLinks(bool isGuest) {
    std::vector<Link> links;
    for (const auto& [place, key, others] : kParked) {
        const std::string value = engine::settings().getText(place);
        if (value.empty() || (others.contains(kLoginType) && !isGuest)) continue;
        park(place, "");
        links.push_back(others);
        links.back()[key] = value;
    }
    return links;
}

}  // namespace

DeepLinks::DeepLinks(const Basics& basics, Navigation& navigation, AccountDeletion& deletion, Joining& joining,
                     Party& party, Tournaments& tournaments, Store& store, Achievements& achievements,
                     AdminMessages& adminMessages, Leaderboards& leaderboards, Sharing& sharing)
    : Role(basics),
      navigation_(navigation),
      deletion_(deletion),
      joining_(joining),
      party_(party),
      tournaments_(tournaments),
      store_(store),
      achievements_(achievements),
      adminMessages_(adminMessages),
      leaderboards_(leaderboards),
      sharing_(sharing) {
    deletion_.followButtonLinksWith([this](const std::string& url) { followDeletionButton(url); });
    me_.SignalAccountChanged.connect([this] { waitingForLobby_.clear(); });
    joining_.SignalNoTable.connect([this] { processDeeplinksIfAny(); });
}

bool DeepLinks::leadsBackToGame(const std::string& url) {
    return isFinish(url) || GameHelper::getInstance()->isDeepLinkUrl(url);
}

bool DeepLinks::isDeepLinkOrFinishUrlString(const std::string& url) {
    const bool leadsBack = leadsBackToGame(url);
    if (leadsBack && !isFinish(url)) {
        onDataFromDeepIntegrationReceived(quobi::DeviceHelper::getInstance()->getKeyValueFromUrl(url));
    }
    return leadsBack;
}

// Executes the link of a button in the dialogs about the account deletion. Does not ask for confirmation again, because
// those dialogs have already asked.
void DeepLinks::followDeletionButton(const std::string& url) {
    const bool isLink = GameHelper::getInstance()->isDeepLinkUrl(url);
    if (isLink && quobi::DeviceHelper::getInstance()->getKeyValueFromUrl(url).contains(kDeleteAccount)) {
        deletion_.sendDeleteAccountRequest(false);
    } else {
        isDeepLinkOrFinishUrlString(url);
    }
}

void DeepLinks::onDataFromDeepIntegrationReceived(Link link) {
    for (const char* key :
         {keys::kParkedPartyCode, keys::kParkedPublicJoin, keys::kParkedCoinStore, keys::kParkedEnergyStore}) {
        park(key, "");
    }
    const bool leadsToATable = link.contains(kPartyCode) || link.contains(kJoinTable);
    if (link.erase(kCreateParty) > 0 && !leadsToATable) link[kCreateParty] = "1";
    if (!screen_.mainLayer() || !me_.isLoggedIn()) return parkRequests(link);

    if (takeUrgentRequest(link)) {
        for (const char* key : {kPartyCode, kJoinTable, kCreateParty}) link.erase(key);
    }
    // The link waits for the lobby, because the end of the splash screen would close any dialog that the link opens.
    // Only the latest link waits. Otherwise a player who taps a purchase link twice would pay twice.
    if (screen_.runningSplash()) {
        parkRequests(link);
        waitingForLobby_ = std::move(link);
        return;
    }
    if (leadsToCurrentParty(link)) return;
    mainThread_.post([this, link] {
        parkTableRequest(link);
        if (me_.isLoggedIn()) joining_.followLink();
        takePassingRequests(link);
        takeParkedRequests(link);
    });
}

// Executes a request that must not wait until the next frame. All other requests wait, because they may close the page
// or dialog that contains the link. Returns true if the link concerns the app or the account. The caller then ignores
// any request for a table in the same link.
bool DeepLinks::takeUrgentRequest(const Link& link) {
    if (link.contains("app_quit")) {
        GameHelper::getInstance()->closeApplication();
    } else if (const auto subject = link.find("show_mail_composer"); subject != link.end()) {
        sharing_.shareViaMail(subject->second == "true" ? "" : subject->second);
    } else if (link.contains(kDeleteAccount)) {
        deletion_.askWhetherToDelete();
    } else {
        return link.contains(kKeepAccount);
    }
    return true;
}

bool DeepLinks::leadsToCurrentParty(const Link& link) const {
    const YarvelGame* game = table_.currentGame();
    return game && !seat().isOnWay() && seat().isAt(game->getTableId()) && link.contains(kPartyCode) &&
           link.at(kPartyCode) == game->getPartyCode();
}

// Executes the requests that are never saved in the settings.
void DeepLinks::takePassingRequests(const Link& link) {
    if (link.contains(kKeepAccount)) deletion_.sendDeleteAccountRequest(true);
    if (const std::string start = valueOf(link, kTournament); contains(start, "start")) startTournament(start);
    const std::string purchase = valueOf(link, "tournament_sku");
    if (const std::size_t colon = purchase.find(':'); colon != std::string::npos && colon > 0) {
        store_.purchaseProductForSKU(purchase.substr(0, colon));
    }
    if (const std::string text = valueOf(link, "whatsapp"); !text.empty()) shareTournament(text);
}

void DeepLinks::takeParkedRequests(const Link& link) {
    if (link.contains(kCoinStore)) openCoinStore();
    if (link.contains(kEnergyStore)) openEnergyStore();
    if (link.contains(kPowerUpStore)) store_.getIAPListForPowerUps();
    if (link.contains(kCreateParty)) openPartyDialog();
    buyIfOnSale(valueOf(link, valueOf(link, kEnergySku).empty() ? kCoinSku : kEnergySku));
    const std::string login = valueOf(link, kLoginType);
    if ((login == "fb" || login == "google") && me_.isLoggedInViaGuest()) dialogs_.showloginDialog(login == "fb", "");
    const std::string url = valueOf(link, kUrl);
    const std::string where = valueOf(link, kOpenWeb);
    if (where == "external" && !url.empty()) quobi::openOutside(url);
    if (where == "internal" && !url.empty()) openPage(url);
    if (link.contains(kWindow)) openWindow(link.at(kWindow));
}

void DeepLinks::processDeeplinksIfAny() {
    mainThread_.post([this] {
        if (!screen_.runningLobby() || !me_.isLoggedIn()) return;
        joining_.followLink();
        for (const Link& link : takeParkedLinks(me_.isLoggedInViaGuest())) takeParkedRequests(link);
        Link waiting = std::exchange(waitingForLobby_, {});
        // If the player already has a seat, the link must not start a tournament.
        if (seat().isTaken()) waiting.erase(kTournament);
        takePassingRequests(waiting);
    });
}

// `linkValue` is "start:" followed by the tournament's id.
void DeepLinks::startTournament(const std::string& value) {
    joining_.leaveTable(table_.currentTableId());
    // Closes the page of the old table. Otherwise the lobby would still show it if the server rejects the tournament.
    if (screen_.runningLobby()) navigation_.goBackToGameSelection();
    const std::size_t colon = value.find(':');
    tournaments_.sendStartTournament(colon == std::string::npos ? value : value.substr(colon + 1));
}

// `linkValue` is the text to share, optionally followed by "&msg=" and a message.
void DeepLinks::shareTournament(const std::string& value) {
    constexpr std::string_view kSeparator = "&msg=";
    const std::size_t separator = value.find(kSeparator);
    const std::string message = separator == std::string::npos ? "" : value.substr(separator + kSeparator.size());
    sharing_.callShareViaWhatsApp("source_tournament", value.substr(0, separator), message);
}

// Opens the dialog for joining or creating a party. If the player has a seat or is joining a table, saves the request
// instead, and the lobby executes it later.
void DeepLinks::openPartyDialog() {
    if (seat().isTaken() || seat().isOnWay()) {
        park(keys::kParkedCreateParty, "1");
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

void DeepLinks::buyIfOnSale(const std::string& sku) {
    if (!sku.empty() && store_.hasProducts()) store_.purchaseProductForSKU(sku);
}

void DeepLinks::openPage(std::string url) const {
    if (!quobi::isWebAddress(url)) return;
    // The parameter "tid" marks the page of a tournament.
    const bool asksWhoPlays = contains(url, "tid=") && !contains(url, "uid=");
    if (asksWhoPlays && isOwnPage(url, config_.configValues())) url += "&uid=" + me_.myJid();
    screen_.factory().openWebView(url);
}

void DeepLinks::openWindow(const std::string& name) {
    const bool hasFriends = me_.isLoggedInViaFacebook();
    if (name == "leaderboard") {
        if (!hasFriends) return dialogs_.showloginDialog(true, "Login to get Leaderboard");
        openPanel(PanelKind::LeaderBoard, [this] { leaderboards_.getLeaderBoard(true); });
    } else if (name == "invite") {
        if (!hasFriends) return dialogs_.showloginDialog(true, "Login to invite your Friends");
        store_.setFreeEnergyPopupSource("deeplink");
        dialogs_.showGetEnergyByInviteLayer();
    } else if (name == "achievement") {
        openPanel(PanelKind::Achievements, [this] { achievements_.getAllAchievements(true); });
    } else if (name == "alert") {
        openPanel(PanelKind::Alerts, [this] { adminMessages_.showAlertLayer(); });
    }
}

// Opens a panel. `togglePanel` does the same as the panel's button, so it would close a panel that is already open.
// Outside the lobby, the panel waits until the player is back at the game selection.
void DeepLinks::openPanel(PanelKind kind, const std::function<void()>& open) {
    if (panels_.isPanelOpen(kind)) return;
    if (screen_.getCurrentMenuOfParallax() != MenuType::None) return open();
    // PopUpQueue opens a pop-up again after another panel has closed it. To prevent this, the panel opens one frame
    // later, so that PopUpQueue does not treat the panel as a pop-up.
    news_.tell("panel " + std::to_string(static_cast<int>(kind)), [this, open] { mainThread_.post(open); });
}

}  // namespace roles
