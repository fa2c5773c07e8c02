/*
 * Answers the XMPP requests and chats of players, and the web requests for downloads and pages. A
 * request has its recipient checked, is recorded, is matched to an account, and may be consumed by
 * a one-time rule. Otherwise it goes to `moods`, which holds answer() as its callback. Web
 * callbacks arrive on another thread and enter the shared state through server.perform(). After
 * work that may change tables or accounts, tidyUp() sweeps the hall and saves.
 */
#include "practice/works.h"

#include <algorithm>

#include "practice/desks/notices.h"
#include "practice/desks/people.h"
#include "practice/desks/reception.h"
#include "practice/desks/shop.h"
#include "practice/house/achievements.h"
#include "practice/web/downloads.h"
#include "practice/web/pages.h"
#include "practice/web/stand_ins.h"

namespace practice {
namespace {

// The error with which an XMPP server answers requests to an unknown domain.
constexpr char no_such_domain[] =
    "<error type='cancel'><remote-server-not-found xmlns='urn:ietf:params:xml:ns:xmpp-stanzas'/></error>";

bool isTable(std::string_view jid) { return jid.ends_with("@" + game_domain); }

// Rejects the JIDs of robots and tables, and JIDs with characters that could damage the accounts file.
bool isFitForPerson(const std::string& id) {
    // The range leaves out spaces, control characters and non-ASCII bytes, whether char is signed
    // or not. An empty id passes this test but fails the next one, as it has no '@'.
    const bool printable = std::ranges::all_of(id, [](char letter) { return letter > ' ' && letter <= '~'; });
    return printable && id.find('@') != id.npos && !isTable(id) && !id.ends_with("@" + robot_domain);
}

// A request without a recipient is for the server itself.
bool isHere(std::string_view jid) { return jid.empty() || jid == game_domain || isTable(jid); }

}  // namespace

bool namesTopic(const std::string& space, std::string_view topic) {
    // The colon makes the match cover a whole last part: "bid" matches "yarvel:iq:bid" but not
    // "yarvel:iq:overbid".
    return space == topic || space.ends_with(":" + std::string(topic));
}

bool concerns(const Element& stanza, std::string_view topic) {
    return stanza.name == topic || namesTopic(stanza["query"].space, topic);
}

Works::Works(Server* lent, GameOptions options)
    : own_server(lent ? nullptr : std::make_unique<Server>()),
      server(lent ? *lent : *own_server),
      house(std::move(options)),
      hall(house),
      moods(house, hall, std::bind_front(&Works::answer, this)) {
    // Runs in the body, when the members that open() binds and fills exist. `own_server` is
    // declared before `server`, because `server` may refer to it.
    server.perform([this] { open(); });
}

Works::~Works() {
    // The web server goes first, because its callbacks use this object and call server.perform()
    // from their own thread.
    web_.reset();
    server.perform([this] { close(); });
}

void Works::open() {
    web_ = std::make_unique<WebServer>(
        std::bind_front(&Works::serve, this),
        [this](const WebRequest& request, Download::Fate fate) { noteEndOfDownload(request.path, fate); });
    web_->advanceTo(house.agenda.now());
    house.site = "http://127.0.0.1:" + std::to_string(web_->port());
    routeReception(house, routes_);
    routeShop(house, routes_);
    routePeople(house, routes_);
    routeNotices(house, routes_);
    routeAchievements(house, routes_);
    hall.route(routes_);
    server.onOtherRequests(std::bind_front(&Works::hearRequest, this));
    server.on("message", std::bind_front(&Works::hearChat, this));
    server.onGibberish([](Player& line) { line.endWithError("xml-not-well-formed"); });
}

void Works::close() {
    // A lent server can outlive this object, so the handlers bound to `this` are replaced by empty
    // ones. The handler for gibberish captures nothing and can stay.
    server.onOtherRequests({});
    server.on("message", Server::Rule());
    hall.abandon();
    house.accounts.save();
}

void Works::change(std::string_view who, const std::function<void(Account&)>& deed) {
    server.perform([&] {
        deed(person(who));
        tidyUp();
    });
}

void Works::advanceTo(Millis time) {
    if (house.agenda.advanceTo(time)) tidyUp();
    web_->advanceTo(house.agenda.now());
}

void Works::setPace(int bytes_per_second) { web_->setPace(bytes_per_second); }

void Works::forget() {
    heard_.clear();
    // Afterwards the next request for a path counts as its first again, which matters to serve().
    downloads_.clear();
    house.post.forget();
    house.ledger.forget();
    house.seatings.clear();
    moods.forget();
}

Account& Works::person(std::string_view who) {
    // An empty name means the person who connected last. `latest_` is null until somebody has
    // connected, and the call then throws.
    const auto account = who.empty() ? latest_ : house.accounts.findUser(who);
    if (!account) throw Unheard("nobody like \"" + std::string(who) + "\" has asked the game for anything");
    return *account;
}

Account* Works::personAt(Player& line) {
    const auto jid = line.jid();
    // Cuts off the resource: "a@host/phone" becomes "a@host". Without a slash, find() returns npos
    // and the whole JID remains.
    const auto id = jid.substr(0, jid.find('/'));
    if (!isFitForPerson(id)) return nullptr;
    auto& account = house.accounts.open(id);
    if (house.post.connect(account, line)) {
        latest_ = &account;
        welcome(house, account);
    }
    return &account;
}

void Works::hearRequest(Player& line, const Element& stanza) {
    if (!isHere(stanza.attribute("to"))) return line.refuse(stanza, no_such_domain);
    // Recorded before the login check, so heard() also contains requests that are refused for lack
    // of an account, but not those for a foreign domain.
    heard_.push_back(stanza);
    const auto person = personAt(line);
    if (!person) return line.refuse(stanza, refusal(stanza["query"].space, "Please log in first."));
    if (!isOverruled(line, stanza)) moods.hear(line, Request(house.post, line, stanza, *person));
    tidyUp();
}

bool Works::isOverruled(Player& line, const Element& stanza) {
    const auto found = std::ranges::find_if(overrulings_, [&](auto& entry) { return concerns(stanza, entry.first); });
    if (found == overrulings_.end()) return false;
    // Takes the rule out of the list before calling it, so that it applies once. An empty rule
    // leaves the request without an answer.
    const auto rule = std::move(found->second);
    overrulings_.erase(found);
    if (rule) rule(line, stanza);
    return true;
}

void Works::answer(const Request& request) {
    // A registered topic takes precedence, even if the request is addressed to a table.
    if (const auto route = routes_.find(request.topic()); route != routes_.end()) {
        route->second(request);
    } else if (isTable(request.addressee())) {
        hall.passToTable(request);
    } else {
        request.grant();
    }
    // This request shows that the client has opened the lobby after a login. A client does not send it when it returns
    // to the lobby from a game.
    if (request.topic() == "yarvel:iq:invitations") considerDailyBonus(house, request.person());
}

void Works::hearChat(Player& line, const Element& message) {
    heard_.push_back(message);
    if (const auto person = personAt(line)) hall.passChat(*person, message.attribute("to"), message["body"].text);
}

// Called on the web server's thread.
WebAnswer Works::serve(const WebRequest& request) {
    return look([&] {
        // Must be determined before the next line adds this request, which would otherwise find
        // itself.
        const bool is_first = std::ranges::find(downloads_, request.path, &Download::path) == downloads_.end();
        downloads_.push_back({house.agenda.now() / 1000.0, request.path});
        if (request.path == stand_ins_path) {
            const auto answer = hearStandIn(house, request);
            tidyUp();
            return answer;
        }
        auto file = download(house, request);
        if (!file) return page(house, hall, request);
        file->is_cut_short = cuts_short_ && is_first;
        return *file;
    });
}

// Called on the web server's thread.
void Works::noteEndOfDownload(const std::string& path, Download::Fate fate) {
    using enum Download::Fate;
    server.perform([&] {
        const auto isIt = [&](const Download& download) { return download.path == path && download.fate == UnderWay; };
        // Marks the earliest matching download that is still under way. After forget() there may
        // be none, and the report is dropped.
        const auto found = std::ranges::find_if(downloads_, isIt);
        if (found != downloads_.end()) found->fate = fate;
    });
}

void Works::tidyUp() {
    hall.sweep();
    house.accounts.save();
}

}  // namespace practice
