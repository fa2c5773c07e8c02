#include "controller/entry/deep_links.h"

#include <algorithm>
#include <iterator>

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

// The keys of a link that are also parked. Of the first three only one counts, in this order.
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

constexpr char kDeleteAccount[] = "delete_account_request";

constexpr char kStoreSource[] = "deep Link";

std::string valueOf(const Link& link, const char* key) {
    const auto found = link.find(key);
    return found == link.end() ? "" : found->second;
}

bool contains(const std::string& text, std::string_view part) { return text.find(part) != std::string::npos; }

void park(const char* key, const std::string& value) { engine::settings().setText(key, value); }

std::string takeParked(const char* key) {
    const std::string value = engine::settings().getText(key);
    if (!value.empty()) park(key, "");
    return value;
}

void parkTableRequest(const Link& link) {
    constexpr std::pair<const char*, const char*> kRequests[] = {{kPartyCode, keys::kParkedPartyCode},
                                                                 {kJoinTable, keys::kParkedPublicJoin},
                                                                 {kCreateParty, keys::kParkedCreateParty}};
    const auto request = std::ranges::find_if(kRequests, [&](const auto& each) { return link.contains(each.first); });
    if (request == std::end(kRequests)) return;
    const std::string& value = link.at(request->first);
    park(request->second, value.empty() && !link.contains(kPartyCode) ? "1" : value);
}

// What is parked as it stands in the link.
constexpr std::pair<const char*, const char*> kParkedAsTheyAre[] = {
    {kCoinStore, keys::kParkedCoinStore},       {kEnergyStore, keys::kParkedEnergyStore},
    {kPowerUpStore, keys::kParkedPowerUpStore}, {kEnergySku, keys::kParkedEnergySku},
    {kCoinSku, keys::kParkedCoinSku},           {kWindow, keys::kParkedWindow}};
// By the value of kLoginType, and by that of kOpenWeb, of which all others count as the last.
constexpr std::pair<const char*, const char*> kParkedLogins[] = {{"google", keys::kParkedGoogleLogin},
                                                                 {"fb", keys::kParkedFacebookLogin}};
constexpr std::pair<const char*, const char*> kParkedPages[] = {{"external", keys::kParkedExternalUrl},
                                                                {"internal", keys::kParkedInternalUrl}};

void parkRequests(const Link& link) {
    parkTableRequest(link);
    for (const auto& [key, place] : kParkedAsTheyAre) {
        if (!valueOf(link, key).empty()) park(place, link.at(key));
    }
    for (const auto& [login, place] : kParkedLogins) {
        if (valueOf(link, kLoginType) == login) park(place, login);
    }
    const std::string where = valueOf(link, kOpenWeb);
    const std::string url = valueOf(link, kUrl);
    if (!where.empty() && !url.empty()) park(kParkedPages[where == kParkedPages[0].first ? 0 : 1].second, url);
}

// Each request becomes a link again. Only a guest is offered a login; for others it stays parked.
std::vector<Link> takeParkedLinks(bool isGuest) {
    std::vector<Link> links;
    for (const auto& [key, place] : kParkedAsTheyAre) links.push_back({{key, takeParked(place)}});
    for (const auto& [login, place] : kParkedLogins) {
        if (isGuest) links.push_back({{kLoginType, takeParked(place)}});
    }
    for (const auto& [where, place] : kParkedPages) links.push_back({{kOpenWeb, where}, {kUrl, takeParked(place)}});
    std::erase_if(links, [](const Link& link) {
        return std::ranges::any_of(link, &std::string::empty, &Link::value_type::second);
    });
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
}

void DeepLinks::inNextFrame(Action action) {
    if (screen_.runningSplash()) return afterSplash(std::move(action));
    mainThread_.post(std::move(action));
}

// For the requests that cannot be parked.
void DeepLinks::afterSplash(Action action) {
    if (!screen_.runningSplash()) return action();
    waitingForLobby_.push_back(std::move(action));
}

bool DeepLinks::isDeepLinkOrFinishUrlString(const std::string& url) {
    const std::string finish = quobi::finishAddress();
    if (!finish.empty() && contains(url, finish)) return true;
    if (!GameHelper::getInstance()->isDeepLinkUrl(url)) return false;
    onDataFromDeepIntegrationReceived(quobi::DeviceHelper::getInstance()->getKeyValueFromUrl(url));
    return true;
}

// The server has asked the player already.
void DeepLinks::followDeletionButton(const std::string& url) {
    const bool isLink = GameHelper::getInstance()->isDeepLinkUrl(url);
    if (isLink && quobi::DeviceHelper::getInstance()->getKeyValueFromUrl(url).contains(kDeleteAccount)) {
        deletion_.sendDeleteAccountRequest(false);
    } else {
        isDeepLinkOrFinishUrlString(url);
    }
}

void DeepLinks::onDataFromDeepIntegrationReceived(const Link& link) {
    for (const char* key :
         {keys::kParkedPartyCode, keys::kParkedPublicJoin, keys::kParkedCoinStore, keys::kParkedEnergyStore}) {
        park(key, "");
    }
    if (!screen_.mainLayer() || !me_.isLoggedIn()) return parkRequests(link);

    // What was opened over the splash would go with it. Who sees nothing happen taps the link again, and must not pay
    // twice: it takes the place of the one before.
    if (screen_.runningSplash()) {
        waitingForLobby_.clear();
        takeUrgentRequest(link);
        takeTournamentRequests(link);
        return parkRequests(link);
    }

    if (!takeUrgentRequest(link)) {
        if (leadsToCurrentParty(link)) return;
        mainThread_.post([this, link] {
            parkTableRequest(link);
            takeTableRequest();
        });
    }
    takeTournamentRequests(link);
    takeStoreRequests(link);
    takeOpeningRequests(link);
}

// These are done at once. All others wait for the next frame: they may end the page or dialog that the link came from.
bool DeepLinks::takeUrgentRequest(const Link& link) {
    if (link.contains("app_quit")) {
        GameHelper::getInstance()->closeApplication();
    } else if (const auto subject = link.find("show_mail_composer"); subject != link.end()) {
        sharing_.shareViaMail(subject->second == "true" ? "" : subject->second);
    } else if (link.contains(kDeleteAccount)) {
        deletion_.askWhetherToDelete();
    } else if (link.contains("delete_account_request_cancel")) {
        afterSplash([this] { deletion_.sendDeleteAccountRequest(true); });
    } else {
        return false;
    }
    return true;
}

bool DeepLinks::leadsToCurrentParty(const Link& link) const {
    const YarvelGame* game = table_.currentGame();
    return game && !seat().isOnWay() && seat().isAt(game->getTableId()) && link.contains(kPartyCode) &&
           link.at(kPartyCode) == game->getPartyCode();
}

// It stays parked until the server has granted the seat or refused it, in case the line is cut before that. Nor does it
// take anybody from a table that they are coming back to.
void DeepLinks::takeTableRequest() {
    if (!me_.isLoggedIn()) return;
    joining_.followLink();
    if (seat().isReturning() || takeParked(keys::kParkedCreateParty).empty()) return;
    if (!seat().isTaken() && !seat().wish) party_.joinPartyDialog();
}

void DeepLinks::takeTournamentRequests(const Link& link) {
    if (const std::string start = valueOf(link, "tournament"); contains(start, "start")) {
        inNextFrame([this, start] { startTournament(start); });
    }
    const std::string purchase = valueOf(link, "tournament_sku");
    if (const std::size_t colon = purchase.find(':'); colon != std::string::npos && colon > 0) {
        inNextFrame([this, sku = purchase.substr(0, colon)] { store_.purchaseProductForSKU(sku); });
    }
    if (const std::string text = valueOf(link, "whatsapp"); !text.empty()) {
        mainThread_.post([this, text] { shareTournament(text); });
    }
}

void DeepLinks::takeStoreRequests(const Link& link) {
    if (link.contains(kCoinStore)) inNextFrame([this] { openCoinStore(); });
    if (link.contains(kEnergyStore)) inNextFrame([this] { openEnergyStore(); });
    if (link.contains(kPowerUpStore)) inNextFrame([this] { store_.getIAPListForPowerUps(); });
    const std::string sku = valueOf(link, valueOf(link, kEnergySku).empty() ? kCoinSku : kEnergySku);
    if (!sku.empty()) inNextFrame([this, sku] { buyIfOnSale(sku); });
}

void DeepLinks::takeOpeningRequests(const Link& link) {
    const std::string login = valueOf(link, kLoginType);
    if ((login == "fb" || login == "google") && me_.isLoggedInViaGuest()) {
        inNextFrame([this, facebook = login == "fb"] { dialogs_.showloginDialog(facebook, ""); });
    }
    if (const std::string url = valueOf(link, kUrl); !url.empty()) {
        const std::string where = valueOf(link, kOpenWeb);
        if (where == "external") mainThread_.post([url] { quobi::openOutside(url); });
        if (where == "internal") inNextFrame([this, url] { openPage(url); });
    }
    if (link.contains(kWindow)) inNextFrame([this, name = link.at(kWindow)] { openWindow(name); });
}

void DeepLinks::processDeeplinksIfAny() {
    mainThread_.post([this] {
        if (!screen_.runningLobby() || !me_.isLoggedIn()) return;
        takeTableRequest();
        for (const Link& link : takeParkedLinks(me_.isLoggedInViaGuest())) {
            takeStoreRequests(link);
            takeOpeningRequests(link);
        }
        for (const Action& action : std::exchange(waitingForLobby_, {})) action();
    });
}

// "start:" and the tournament's id.
void DeepLinks::startTournament(const std::string& value) {
    joining_.leaveTable(table_.currentTableId());
    if (screen_.runningLobby()) navigation_.goBackToGameSelection();  // its room would outlast a refusal
    const std::size_t colon = value.find(':');
    tournaments_.sendStartTournament(colon == std::string::npos ? value : value.substr(colon + 1));
}

// What is to be shared, then perhaps "&msg=" and a message.
void DeepLinks::shareTournament(const std::string& value) {
    constexpr std::string_view kSeparator = "&msg=";
    const std::size_t separator = value.find(kSeparator);
    const std::string message = separator == std::string::npos ? "" : value.substr(separator + kSeparator.size());
    sharing_.callShareViaWhatsApp("source_tournament", value.substr(0, separator), message);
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
    const bool asksWhoPlays = contains(url, "tid=") && !contains(url, "uid=");  // a tournament's page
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

// `open` is what the panel's button does, which closes an open one. In a game the panel would lie behind a result, and
// over a question. Once it is open it is no news any more: who goes on to another panel does not want it back.
void DeepLinks::openPanel(PanelKind kind, const Action& open) {
    if (panels_.isPanelOpen(kind)) return;
    if (screen_.getCurrentMenuOfParallax() != MenuType::None) return open();
    news_.tell("panel " + std::to_string(static_cast<int>(kind)), [this, open] { mainThread_.post(open); });
}

}  // namespace roles
