#include "app/referee.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "app/trial.h"
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "controller/screens/dialog.h"
#include "controller/screens/scenes.h"
#include "engine/drawing/drawing.h"
#include "engine/text/bitmap_label.h"
#include "engine/text/label.h"
#include "lobby/bidding/category_row.h"
#include "platform/deployment.h"
#include "play/penalty_word_frame.h"
#include "results/auto_replay_panel.h"
#include "results/result_layer.h"
#include "table/yarvel_game.h"
#include "widgets/players/yarvel_page_view.h"
#include "widgets/readouts/coin_readout.h"
#include "widgets/readouts/energy_readout.h"
#include "widgets/web/web_view_layer.h"

using testing::AssertionFailure;
using testing::AssertionResult;
using testing::AssertionSuccess;

namespace {

constexpr std::int64_t kTicket = 100;
constexpr double kSecondsForAnEffect = 30;
constexpr double kSecondsUntilGrownEnergyIsShown = 65;
constexpr double kSecondsUntilASeatIsAskedForAgain = 10;  // The pauses between the requests may grow.
constexpr double kSecondsOfASilence = 35;
constexpr double kSecondsOfARudeDeed = 20;
constexpr double kSecondsUntilALateResult = 8;
constexpr double kSecondsOfANotice = 15;
constexpr double kSecondsForTheBackKey = 5;
constexpr double kSecondsOfAFrame = 3;
constexpr double kSecondsBetweenLooks = 5;
constexpr char kCoinsWhileBidding[] = "yq_ui_bidding_amount.png";

// Parses an amount such as "5,000". Returns nullopt for other texts, such as "1.5 Lakh".
std::optional<std::int64_t> numberIn(std::string text) {
    std::erase_if(text, [](char letter) { return letter == ',' || letter == ' '; });
    if (text.empty() || text.size() > 15 ||
        !std::ranges::all_of(text, [](char letter) { return std::isdigit(letter); }))
        return {};
    return std::stoll(text);
}

std::int64_t bidsShown() {
    std::int64_t sum = 0;
    const engine::DrawingOrder order(*engine::director().runningScene());
    for (const engine::Drawn& drawn : order.nodes()) {
        if (!engine::as<const lobby::CategoryRow>(drawn.node)) continue;
        const std::string text = textIn(*drawn.node);
        const std::size_t digits = text.find_first_of("0123456789");
        if (digits != text.npos) sum += numberIn(text.substr(digits)).value_or(0);
    }
    return sum;
}

std::string inQuotes(const std::string& text) { return "\"" + text + "\""; }

// Finds a dialog without buttons, which tells the player that something is in progress.
const engine::Node* findNotice() {
    const auto* dialog = engine::as<const engine::Node>(sight::findNode<Dialog>());
    return dialog && buttonsOf(*dialog).empty() ? dialog : nullptr;
}

// Finds a notice that stays until a reply arrives. Leaves out timed notices, because they disappear by themselves.
const engine::Node* findWait() {
    const engine::Node* notice = findNotice();
    const auto* message = engine::as<const MessageDialog>(notice);
    const bool isTimed = message && message == controller().dialogs().findDialog(DialogSlot::TimedMessage);
    return message && message->getPopUpType() == POPUP_TYPE::Message && !isTimed ? notice : nullptr;
}

// Removes the oldest valid permission. Returns false if there is none. Each permission allows one action.
bool wasAllowed(std::deque<double>& permissions, double time) {
    while (!permissions.empty() && permissions.front() < time - kSecondsForAnEffect) permissions.pop_front();
    if (permissions.empty()) return false;
    permissions.pop_front();
    return true;
}

}  // namespace

const Referee::Matter Referee::kMatters[] = {
    {"rule 1, login", 12, &Referee::lookAtLogin},
    {"rule 1, account", 4, &Referee::lookAtAccount},
    {"rule 1, button", 8, &Referee::lookAtLoginButton},
    {"rule 2, coins", 4, &Referee::lookAtCoins},
    {"rule 2, energy", 6, &Referee::lookAtEnergy},
    {"rule 3, table", 10, &Referee::lookAtTable},
    {"rule 3, kind", 3, &Referee::lookAtKind},
    {"rule 3, question", 9, &Referee::lookAtQuestion},
    {"rule 3, players", 8, &Referee::lookAtPlayers},
    {"rule 3, letters", 2, &Referee::lookAtLetters},
    {"rule 3, latecomer", 20, &Referee::lookAtLatecomer},
    {"rule 4, leaving", 5, &Referee::lookAtSeatLeft},
    {"rule 4, search", 4, &Referee::lookAtSearch, false},
    {"rule 5, wait", 21, &Referee::lookAtWait, false},  // The game waits 12 s, plus the time for messages in transit.
    {"rule 5, idle wait", 5, &Referee::lookAtIdleWait},
    {"rule 5, frame", 0, &Referee::lookAtFrames},
    {"rule 7, files", 60, &Referee::lookAtFiles},
    {"rule 7, picture", 1, &Referee::lookAtPicture},
    {"rule 8, owner", 3, &Referee::lookAtBelongings},
    {"rule 8, party", 1, &Referee::lookAtPartyDialog, false},
    {"rule 8, name", 6, &Referee::lookAtNames},
    {"rule 8, offer", 15, &Referee::lookAtOffer},
    // After five rejections, the game pauses for half a minute before it tries again.
    {"rule 9, purchase", 70, &Referee::lookAtPurchases},
};

Referee::Referee(ScreenWorld& world, Visitor& visitor) : world_(world), visitor_(visitor) {
    if (world_.house().online() == 0) return;
    rudeDeedsRead_ = world_.house().rudeDeeds().size();
    seatingsRead_ = world_.house().seatings().size();
    ledgerRead_ = world_.house().ledger().size();
    // The player may already have a seat to which the game has not returned yet. Its ticket will be paid later.
    if (const std::string table = world_.house().person().table; !table.empty()) ++ticketsDue_[table];
}

void Referee::playerAsksForSeat() {
    tableLeft_.clear();
    asked_.push_back(world_.house().now());
    playerLeaves();  // A new seat replaces the old one.
}

void Referee::playerFollowsPartyLink() {
    unseenTable_.clear();
    playerAsksForSeat();
}

// Keeps all permissions valid, because the actions that they allow may still have an effect.
void Referee::phoneIsAway() {
    if (!engine::director().runningScene()) {  // The program was restarted and has shown nothing yet.
        unseenTable_ = world_.house().person().table;
        isSearchTold_ = false;
        for (Leave& leave : left_) leave.unseenTable = unseenTable_;
    }
    since_.clear();
    tableLeft_.clear();  // After a restart, the game does not know that the player has left this table.
    obstacle_.clear();   // A notice may have been open during the interruption.
    onlooker_.forgetNews();
    atTableSince_ = world_.house().now();
    for (auto& [energy, time] : energyHad_) time = world_.house().now();
    std::ranges::fill(asked_, world_.house().now());
    for (Leave& leave : left_) leave.time = world_.house().now();
}

void Referee::newsComes(const News& news) {
    if (world_.house().person().online) onlooker_.expect(news);
}

void Referee::playerLeaves() { left_.push_back({world_.house().now(), unseenTable_}); }

void Referee::playerLeavesForGood() {
    playerLeaves();
    tableLeft_ = world_.house().person().table;
}

void Referee::playerChoosesAccount(const std::string& id) {
    account_ = id;
    playerGoesOnWithoutGame();  // The player leaves the running game together with the account.
}

void Referee::playerGoesOnWithoutGame() {
    unseenTable_.clear();
    for (Leave& leave : left_) leave.unseenTable.clear();
}

void Referee::playerAsksForDeletion() { belongings_.allowDeletion(); }

void Referee::playerPays(const std::string& buyer) { belongings_.expectPurchase(buyer); }

void Referee::watch() {
    if (!isContent() || engine::director().hasEnded()) return;
    const practice::Person before = std::exchange(person_, world_.house().person());
    if (person_.energy < before.energy || person_.id != before.id) energyHad_.clear();
    if (person_.id != before.id) {
        tableLeft_.clear();
        onlooker_.forgetNews();
    }
    energyHad_[person_.energy] = world_.house().now();
    if (person_.coins != before.coins) {
        const bool mayBeHeardAgain = person_.id == before.id && world_.house().postponed() > 0;
        coinsOvertaken_ = mayBeHeardAgain ? std::optional(before.coins) : std::nullopt;
    }
    if (person_.letters != before.letters) earlierLetters_ = {before.letters, world_.house().now()};
    noteRudeDeeds();
    readSeatings();
    noteWhatIsKnown();
    readAccounts();
    readLedger();
    const double now = world_.house().now();
    // Too much may have happened since the last check.
    if (now - std::exchange(lastLook_, now) > kSecondsBetweenLooks) since_.clear();
    const bool isWaiting = isServerInTheWay();
    for (const Matter& matter : kMatters) {
        const std::string fault = isWaiting && matter.awaitsServer ? "" : (this->*matter.look)();
        if (fault.empty()) {
            since_.erase(matter.name);
        } else if (now - since_.try_emplace(matter.name, now).first->second > matter.patience) {
            return complain(std::string(matter.name) + ": " + fault);
        }
    }
    fightObstacle(isWaiting ? "" : findObstacle());
    if (!onlooker_.complaint().empty()) complain("rule 6: " + onlooker_.complaint());
}

void Referee::forget() {
    world_.house().forget();
    rudeDeedsRead_ = seatingsRead_ = ledgerRead_ = 0;
    ticketsDue_.clear();
}

AssertionResult Referee::verdict() const { return isContent() ? AssertionSuccess() : AssertionFailure() << complaint_; }

bool Referee::isInPlay() const {
    return !person_.table.empty() && world_.game().screen().runningPlay() && !visitor_.seesTheEnd();
}

void Referee::complain(const std::string& what) {
    if (isContent()) complaint_ = what + visitor_.whereabouts();
}

void Referee::noteRudeDeeds() {
    using enum practice::Rudeness;
    static constexpr const char* kNames[practice::kinds_of_rudeness] = {"refuses",
                                                                        "answers late",
                                                                        "sends no table after",
                                                                        "ends the stream at",
                                                                        "ends the stream with an error at",
                                                                        "closes the table at",
                                                                        "pushes money at",
                                                                        "announces everybody again at",
                                                                        "delays the result after",
                                                                        "repeats the result after",
                                                                        "refuses and ignores",
                                                                        "refuses and does",
                                                                        "changes the table at once after",
                                                                        "describes the table and closes it at",
                                                                        "ignores"};
    const auto deeds = world_.house().rudeDeeds();
    for (; rudeDeedsRead_ < deeds.size(); ++rudeDeedsRead_) {
        const practice::RudeDeed& deed = deeds[rudeDeedsRead_];
        const bool isRefusal = deed.kind == JustRefuse || deed.kind == DoAndRefuse;
        const bool isAboutSeat = deed.is_about_seat || deed.topic == "game:iq:activetable";
        if (isAboutSeat && (isRefusal || deed.kind == Ignore)) noteTrouble(deed);
        // The server has given the player the seat in spite of its rejection, so the game may give it back.
        if (isAboutSeat && deed.kind == DoAndRefuse) playerLeaves();
        lastRudeAt_ = deed.time;
        if (deed.kind == DoAndRefuse && deed.topic == "rbz:iq:deletedata") belongings_.expectDeletionNotice();
        if (deed.topic == "yarvel:iq:answer" && !isRefusal) questionOfLostAnswer_ = question_;
        trial::note("(the server " + std::string(kNames[static_cast<int>(deed.kind)]) + " " + deed.topic + ")");
    }
}

// Extends the time in which the checks ignore errors about the seat. After each rejection, the game waits longer before
// it repeats a request. Without a reply, it waits until it considers the connection dead.
void Referee::noteTrouble(const practice::RudeDeed& deed) {
    if (deed.time > troubleLasts_) troubleBegan_ = deed.time;
    const double silence = deed.kind == practice::Rudeness::Ignore ? kSecondsOfASilence : 0;
    troubleLasts_ = deed.time + silence + kSecondsUntilASeatIsAskedForAgain + (deed.time - troubleBegan_);
}

bool Referee::isServerInTheWay() const {
    return world_.house().postponed() > 0 || world_.house().now() < troubleLasts_;
}

// --- Rules 1 and 2

std::string Referee::lookAtLogin() { return visitor_.isOnline() ? "" : "the player is not logged in"; }

std::string Referee::lookAtAccount() {
    if (!visitor_.isOnline()) return "";
    if (account_.empty()) account_ = person_.id;
    return person_.id == account_ ? "" : "the player is " + person_.id + " instead of " + account_;
}

// Only guests have a login button.
std::string Referee::lookAtLoginButton() {
    if (!visitor_.isHome()) return "";
    const bool isGuest = person_.id.ends_with("@" + quobi::deployment().text("domains", "guest"));
    if (isGuest == world_.shows("loginbtn.png")) return "";
    return isGuest ? "the guest has no login button" : person_.id + " is shown a login button";
}

std::string Referee::lookAtCoins() {
    const auto boards = sight::findPictures(kCoinsWhileBidding);
    const engine::Node* board = boards.empty() ? sight::findNode<CoinReadout>() : boards.front();
    const auto shown = board ? numberIn(textIn(*board)) : std::nullopt;
    // A result screen does not update its amounts.
    if (!shown || !visitor_.isOnline() || visitor_.seesTheEnd()) return "";
    const std::int64_t bids = person_.table_state == "broadcast_bid" ? bidsShown() : 0;
    if (coinsOvertaken_ && *shown == *coinsOvertaken_ - bids) return "";
    if (*shown == person_.coins - bids) {
        const std::int64_t ticket = person_.party_code.empty() ? kTicket : 0;
        const bool isTicketBid = bids > 0 && *shown < std::min(ticket, person_.coins);
        return isTicketBid ? "the bids leave " + std::to_string(*shown) + " coins for the ticket" : "";
    }
    return "the screen shows " + std::to_string(*shown) + " coins; the server has " + std::to_string(person_.coins) +
           ", and the bids are " + std::to_string(bids);
}

std::string Referee::lookAtEnergy() {
    const engine::Node* board = sight::findNode<EnergyReadout>();
    const std::string text = board ? textIn(*board) : "";
    const auto shown = numberIn(text.substr(0, text.find('/')));
    if (!shown || !visitor_.isOnline() || visitor_.seesTheEnd()) return "";
    const auto had = energyHad_.find(static_cast<int>(*shown));
    if (had != energyHad_.end() && world_.house().now() < had->second + kSecondsUntilGrownEnergyIsShown) return "";
    return "the screen shows the energy " + text + "; the server has " + std::to_string(person_.energy);
}

// --- Rule 3

std::string Referee::lookAtTable() {
    if (!visitor_.isOnline() || person_.table_state == "results" || findNotice()) return "";
    if (visitor_.seesTheEnd()) {
        if (person_.table.empty() || !sight::findNode<ResultLayer>()) return "";  // A page may cover a running game.
        return "the game shows how the last one ended; the server has begun the next at " + inQuotes(person_.table);
    }
    const YarvelGame* table = world_.game().table().currentGame();
    // Players wait for a tournament at the game selection.
    const bool isWaitingThere = person_.table.starts_with("tournament") && person_.table_state == "wait_for_players";
    const bool showsNone = !table || (visitor_.isAtGameSelection() && !isWaitingThere);
    if (!table && !world_.game().table().seat().isOnWay() && world_.game().screen().runningPlay())
        return "the game is empty, and waits for no table";
    const std::string shown = showsNone ? "" : table->getTableId();
    if (shown == person_.table) return "";
    const bool showsDeadGame = shown.empty() && world_.game().screen().runningPlay();
    return "the server seats the player at " + inQuotes(person_.table) + " in state " + person_.table_state +
           "; the game shows " + (showsDeadGame ? "the end of another" : inQuotes(shown));
}

std::string Referee::lookAtKind() {
    const bool asTournament = world_.shows("TOURNAMENT!!!!!") || world_.shows("YOUR RANK");
    const bool asRelearning = world_.shows("RELEARNING!!!!!");
    if (!asTournament && !asRelearning) return "";
    if (person_.table.empty() || person_.table.starts_with(asTournament ? "tournament" : "relearning")) return "";
    return "the game at " + inQuotes(person_.table) + " looks like " + (asTournament ? "a tournament" : "relearning");
}

std::string Referee::lookAtQuestion() {
    const auto question = world_.house().question();
    if (!question || !question->awaits_answer || !visitor_.isOnline() || !world_.game().screen().runningPlay())
        return "";
    if (WebViewLayer::current()) return "";  // The player has opened a page over the question.
    if (std::exchange(question_, question->id) != question->id || question->id == questionOfLostAnswer_) return "";
    return "the player taps the answers of question " + std::to_string(question->number) + " in vain";
}

std::string Referee::lookAtPlayers() {
    const auto* strip = sight::findNode<YarvelPageView>();
    if (!strip || !visitor_.isOnline() || !isInPlay()) return "";
    std::vector<std::string> shown;
    for (int index = 0; index < strip->getPlayerCount(); ++index) {
        const PlayerInfoHolderStruct* holder = strip->getPlayerAtPageViewIdx(index);
        if (holder->status != STATUS_LEFT) shown.push_back(holder->playerId);
    }
    std::ranges::sort(shown);
    std::ranges::sort(person_.others);
    if (shown == person_.others) return "";
    return "the game shows the players " + testing::PrintToString(shown) + "; at the table are " +
           testing::PrintToString(person_.others);
}

std::string Referee::lookAtLetters() {
    const auto* word = sight::findNode<PenaltyWordFrame>();
    if (!word || !visitor_.isOnline() || !isInPlay()) return "";
    std::string shown;
    for (const auto& child : word->ownChildren()) {
        const auto* letter = engine::as<const engine::BitmapLabel>(child.get());
        if (letter && letter->color() == engine::colors::white) shown += letter->string();
    }
    const auto& [earlier, until] = earlierLetters_;
    const bool isToldLate = shown == earlier && world_.house().now() < until + kSecondsUntilALateResult;
    if (shown == person_.letters || isToldLate) return "";
    return "the screen shows the letters " + inQuotes(shown) + "; the player has " + inQuotes(person_.letters);
}

std::string Referee::lookAtLatecomer() {
    const bool isAsked = sight::findNode<Dialog>() || person_.state != "not-playing";
    if (isAsked || !visitor_.isOnline() || !isInPlay()) return "";
    return "nobody asks the latecomer whether to play";
}

// --- Rule 4

std::string Referee::lookAtSeatLeft() {
    if (!visitor_.isOnline() || tableLeft_.empty() || person_.table != tableLeft_) return "";
    return "the player has left " + inQuotes(tableLeft_) + " and still sits there";
}

// Finds out whether the player knows at which table they sit. A notice about the search for the table counts only in
// the lobby, because the splash is closed by then.
void Referee::noteWhatIsKnown() {
    if (!world_.game().me().isLoggedIn() && isGameUnseen()) unseenTable_ = person_.table;
    if (unseenTable_.empty()) return;
    const bool isTold = world_.shows("Joining active game") || world_.shows("Fetching game information") ||
                        world_.shows("Error Joining Active Game") ||
                        (world_.game().table().isCurrentTable(unseenTable_) && !isGameUnseen());
    if (isTold || person_.table != unseenTable_) unseenTable_.clear();
    if (world_.game().screen().runningLobby() && findWait()) isSearchTold_ = true;
}

// Returns whether the game has begun, but the screen still shows the table's waiting room or the previous result.
bool Referee::isGameUnseen() const {
    if (!visitor_.isGameRunning()) return false;
    const YarvelGame* shown = world_.game().table().currentGame();
    return shown && shown->getTableId() == person_.table &&
           (shown->getGameState() < TABLE_GAME_INFO || shown->getGameState() >= TABLE_GAME_RESULT);
}

// Removes a permission to leave this table. Returns false if there is none. A permission does not count if the player
// had not seen the table at that time, unless they have answered the question about quitting it.
bool Referee::wasLeft(const practice::SeatEntry& entry) {
    std::erase_if(left_, [&](const Leave& leave) { return leave.time < entry.time - kSecondsForAnEffect; });
    const auto leave = std::ranges::find_if(left_, [&](const Leave& each) {
        return each.unseenTable != entry.table || entry.table == visitor_.tableQuit();
    });
    if (leave == left_.end()) return false;
    left_.erase(leave);
    return true;
}

std::string Referee::lookAtSearch() {
    if (isSearchTold_ || unseenTable_.empty() || !visitor_.isHome()) return "";
    return "nobody tells the player that a game is looked for, and they sit at " + inQuotes(unseenTable_);
}

void Referee::readSeatings() {
    using enum practice::SeatEntry::Event;
    if (const auto* replay = sight::findNode<AutoReplayPanel>()) staysForNextGame_ = replay->isOn();
    const auto seatings = world_.house().seatings();
    for (; seatingsRead_ < seatings.size(); ++seatingsRead_) {
        const practice::SeatEntry& entry = seatings[seatingsRead_];
        trial::note("(seat " + std::to_string(static_cast<int>(entry.event)) + " at " + entry.table + ")");
        if (entry.event != GaveUp) {
            ++ticketsDue_[entry.table];
            atTableSince_ = entry.time;
        }
        if (entry.event == SatDown && !wasAllowed(asked_, entry.time))
            complain("rule 4: nobody asked for a seat at " + entry.table);
        if (entry.event == GaveUp && !wasLeft(entry))
            complain("rule 4: nobody who has seen the table gave up the seat at " + entry.table);
        if (entry.event == PlaysAgain && !staysForNextGame_)
            complain("rule 4: the auto replay was off, but has cost energy at " + entry.table);
    }
}

void Referee::readLedger() {
    const auto ledger = world_.house().ledger();
    for (; ledgerRead_ < ledger.size(); ++ledgerRead_) {
        const practice::LedgerEntry& entry = ledger[ledgerRead_];
        if (const std::string fault = belongings_.readGain(entry); !fault.empty()) complain("rule 8: " + fault);
        if (entry.reason != "ticket" || entry.from != person_.id) continue;
        if (--ticketsDue_[entry.to] < 0) complain("rule 4: the ticket was taken twice at " + entry.to);
    }
}

// --- Rule 5

// Describes what keeps the player waiting: a notice, or a lobby page or an empty game scene that waits for a table
// although the player has no seat.
std::string Referee::findObstacle() const {
    if (const engine::Node* notice = findNotice()) return "the notice " + inQuotes(textIn(*notice));
    if (sight::findNode<Dialog>()) return "";
    const roles::CurrentScreen& screen = world_.game().screen();
    const bool isOnTheWay = screen.runningPlay() ? !world_.game().table().currentGame()
                                                 : screen.runningLobby() && !visitor_.isAtGameSelection();
    return isOnTheWay && person_.table.empty() && !visitor_.seesTheEnd() ? "the way to a table" : "";
}

void Referee::fightObstacle(const std::string& obstacle) {
    const double now = world_.house().now();
    if (std::exchange(obstacle_, obstacle) != obstacle) {
        obstacleSince_ = now;
        backKeyPressed_ = false;
    }
    if (obstacle.empty() || now - obstacleSince_ < kSecondsOfANotice) return;
    if (!std::exchange(backKeyPressed_, true)) {
        trial::note("back key against " + obstacle);
        playerLeaves();
        world_.pressBack();
        if (world_.shows("quit") && world_.shows("Yes")) visitor_.answerAboutQuitting();
    } else if (now - obstacleSince_ > kSecondsOfANotice + kSecondsForTheBackKey) {
        complain("rule 5: the back key does not end " + obstacle);
    }
}

std::string Referee::lookAtWait() {
    const engine::Node* wait = visitor_.isOnline() ? findWait() : nullptr;
    return wait ? "the screen is still covered by " + inQuotes(textIn(*wait)) : "";
}

// Reports a notice that waits although the server owes no reply. Ignores it for some time after a fault of the server,
// because the game may still have to find out what has happened.
std::string Referee::lookAtIdleWait() {
    if (world_.house().now() < lastRudeAt_ + kSecondsOfARudeDeed) return "";
    const std::string wait = lookAtWait();
    return wait.empty() ? "" : wait + ", and the server owes nothing";
}

std::string Referee::lookAtFrames() {
    const double longest = onlooker_.longestFrame();
    return longest < kSecondsOfAFrame ? "" : "a frame has taken " + std::to_string(longest) + " s of work";
}

// --- Rules 6 and 7

void Referee::tapUnawares(const std::vector<engine::Vec2>& buttons) {
    constexpr float kReach = 30;  // Every button is larger than this distance from its center.
    const engine::Weak<const engine::Node> newcomer = engine::as<const engine::Node>(sight::findNode<Dialog>());
    if (!newcomer) return;
    const std::string text = textIn(*newcomer);
    for (const engine::Vec2 answer : buttonsOf(*newcomer)) {
        const auto target = std::ranges::find_if(buttons, [&](engine::Vec2 button) {
            return std::abs(button.x - answer.x) < 3 * kReach && std::abs(button.y - answer.y) < kReach;
        });
        if (target == buttons.end()) continue;
        trial::note("tap what was there before");
        world_.tapAt(*target);
        if (newcomer && newcomer->isOnStage()) return;
        return complain("rule 6: a tap that was meant for what had been there has answered " + inQuotes(text));
    }
}

// Checks the files that belong to no screen: the facts, the legends and the archive of a tournament.
std::string Referee::lookAtFiles() {
    using enum practice::Download::Fate;
    std::map<std::string, practice::Download::Fate> latest;
    for (const practice::Download& download : world_.house().downloads()) latest[download.path] = download.fate;
    for (const char* path : {"/facts.txt", "/legends.txt", "/media.json", "/media.zip"}) {
        const auto found = latest.find(path);
        if (found != latest.end() && (found->second == BrokenOff || found->second == CutShort))
            return "the game has only a part of " + inQuotes(path) + " and does not ask for it again";
    }
    return "";
}

// Reports a cancelled download of the question's picture. The game would repeat it only when the question is already
// open.
std::string Referee::lookAtPicture() {
    const auto question = world_.house().question();
    if (!question || question->media.empty()) return "";
    const auto isBrokenOff = [&](const practice::Download& download) {
        return download.path == question->media && download.time > atTableSince_ &&
               download.fate == practice::Download::Fate::BrokenOff;
    };
    if (!std::ranges::any_of(world_.house().downloads(), isBrokenOff)) return "";
    return "the game has broken off the picture of question " + std::to_string(question->number) + " on its way";
}

// --- Rules 8 and 9

void Referee::readAccounts() {
    if (const std::string fault = belongings_.readAccounts(person_); !fault.empty()) complain("rule 8: " + fault);
}

std::string Referee::lookAtBelongings() { return visitor_.isOnline() ? belongings_.findStray() : ""; }

std::string Referee::lookAtPartyDialog() {
    if (!sight::findNode<PartyDialog>() || !visitor_.isAtTheServersTable()) return "";
    return "the player is offered a party over the game at " + inQuotes(person_.table);
}

std::string Referee::lookAtNames() { return belongings_.findSharedName(); }

// The server repeats the question about a guest's winnings at each login, so it must be open until the player answers
// it.
std::string Referee::lookAtOffer() {
    if (!person_.may_inherit || !visitor_.isHome()) return "";
    return "the question about the guest's winnings has gone without an answer";
}

std::string Referee::lookAtPurchases() { return visitor_.isOnline() ? belongings_.findDebt() : ""; }
