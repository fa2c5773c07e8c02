/*
 * Connects the server, the web server, the tables and the fault injector with one shared state,
 * and routes what clients send. A request is recorded and matched to an account in
 * handleRequest(). Then a one-time interceptor takes it, or the fault injector passes it to
 * dispatchRequest() at once, later or not at all. Web requests arrive on another thread and move
 * to the server's thread before they touch the state. Work that may have changed accounts or
 * tables ends with removeClosedTablesAndSaveAccounts().
 */
#include "practice/game_backend.h"

#include <algorithm>

#include "practice/handlers/login.h"
#include "practice/handlers/notifications.h"
#include "practice/handlers/players.h"
#include "practice/handlers/shop.h"
#include "practice/state/achievements.h"
#include "practice/web/downloads.h"
#include "practice/web/pages.h"
#include "practice/web/simulated_sdks.h"

namespace practice {
namespace {

// The error with which an XMPP server answers requests to an unknown domain.
constexpr char no_such_domain[] =
    "<error type='cancel'><remote-server-not-found xmlns='urn:ietf:params:xml:ns:xmpp-stanzas'/></error>";

bool isTableJid(std::string_view jid) { return jid.ends_with("@" + game_domain); }

// Accepts only JIDs that can belong to a person. Control characters could damage the accounts file.
bool isValidPlayerJid(const std::string& id) {
    // The range also excludes the space and every byte outside ASCII, whether char is signed or
    // not.
    const bool printable = std::ranges::all_of(id, [](char letter) { return letter > ' ' && letter <= '~'; });
    return printable && id.find('@') != id.npos && !isTableJid(id) && !id.ends_with("@" + robot_domain);
}

// A request without a recipient is for the server itself.
bool isServedHere(std::string_view jid) { return jid.empty() || jid == game_domain || isTableJid(jid); }

}  // namespace

// Example: "yarvel:iq:jointable" has the topics "jointable" and "iq:jointable", but not "table",
// because a colon must come before the topic.
bool namespaceHasTopic(const std::string& namespace_uri, std::string_view topic) {
    return namespace_uri == topic || namespace_uri.ends_with(":" + std::string(topic));
}

bool stanzaHasTopic(const Element& stanza, std::string_view topic) {
    // The comparison with the name finds stanzas by their kind, such as "message" for chat.
    return stanza.name == topic || namespaceHasTopic(stanza["query"].namespace_uri, topic);
}

// Members are initialized in the order of their declaration, so `owned_server` must be declared
// before `server`, which may refer to it.
GameBackend::GameBackend(Server* external_server, GameOptions options)
    : owned_server(external_server ? nullptr : std::make_unique<Server>()),
      server(external_server ? *external_server : *owned_server),
      state(std::move(options)),
      tables(state),
      fault_injector(state, tables, std::bind_front(&GameBackend::dispatchRequest, this)) {
    server.runOnServerThread([this] { start(); });
}

GameBackend::~GameBackend() {
    // Goes first, while the state that its callbacks use still exists. This happens outside
    // stop(), because a web request in progress needs the server's thread to finish.
    web_server_.reset();
    server.runOnServerThread([this] { stop(); });
}

void GameBackend::start() {
    web_server_ = std::make_unique<WebServer>(
        std::bind_front(&GameBackend::handleWebRequest, this),
        [this](const WebRequest& request, Download::Status status) { recordDownloadStatus(request.path, status); });
    web_server_->setCurrentTime(state.scheduler.now());
    // The port is known only after the web server has been created.
    state.base_url = "http://127.0.0.1:" + std::to_string(web_server_->port());
    registerLoginHandlers(state, request_handlers_);
    registerShopHandlers(state, request_handlers_);
    registerPlayerHandlers(state, request_handlers_);
    registerNotificationHandlers(state, request_handlers_);
    registerAchievementHandlers(state, request_handlers_);
    tables.registerHandlers(request_handlers_);
    if (state.options.variant.expires_google_tokens) {
        server.setLoginHandler([this](ClientConnection& connection) { handleLogin(state, connection); });
    }
    server.setUnhandledRequestHandler(std::bind_front(&GameBackend::handleRequest, this));
    server.on("message", std::bind_front(&GameBackend::handleChatMessage, this));
    server.setInvalidXmlHandler(
        [](ClientConnection& connection) { connection.endStreamWithError("xml-not-well-formed"); });
}

void GameBackend::stop() {
    // An external server outlives this object, so it must not keep handlers that are bound to it.
    // The handler for invalid XML captures nothing and can stay.
    server.setUnhandledRequestHandler({});
    server.on("message", Server::StanzaHandler());
    // The same condition as in start(), so that a login handler is replaced only if this class has
    // set one.
    if (state.options.variant.expires_google_tokens) {
        server.setLoginHandler([](ClientConnection& connection) { connection.acceptLogin(); });
    }
    tables.closeAllTables();
    state.accounts.save();
}

void GameBackend::updateAccount(std::string_view user, const std::function<void(Account&)>& update) {
    server.runOnServerThread([&] {
        // If there is no such account, findAccount() throws before anything is changed or saved.
        update(findAccount(user));
        removeClosedTablesAndSaveAccounts();
    });
}

void GameBackend::advanceClockTo(Millis time) {
    if (state.scheduler.runTasksUntil(time)) removeClosedTablesAndSaveAccounts();
    web_server_->setCurrentTime(state.scheduler.now());
    if (state.options.keeps_history) return;
    clearHistory();
    // Closed connections leave this list before the server deletes them, so that the list does not
    // refer to deleted objects.
    state.connections.removeClosedConnections();
    server.deleteClosedConnections();
}

void GameBackend::setDownloadSpeed(int bytes_per_second) { web_server_->setDownloadSpeed(bytes_per_second); }

void GameBackend::clearHistory() {
    received_stanzas_.clear();
    downloads_.clear();
    state.connections.clearRecordedMessages();
    state.ledger.clearEntries();
    state.seat_events.clear();
    fault_injector.clearInjectedFaults();
}

Account& GameBackend::findAccount(std::string_view user) {
    // Null in two cases: the name is unknown, or it is empty and nobody has logged in yet.
    const auto account = user.empty() ? last_logged_in_account_ : state.accounts.findByUserName(user);
    if (!account)
        throw ExpectationFailure("no player \"" + std::string(user) + "\" has sent a request to the game server");
    return *account;
}

Account* GameBackend::findOrRegisterAccount(ClientConnection& connection) {
    const auto jid = connection.jid();
    // Cuts off the resource: "ann@host/phone" becomes "ann@host". Without a slash, find() returns
    // npos and the whole JID remains.
    const auto id = jid.substr(0, jid.find('/'));
    if (!isValidPlayerJid(id)) return nullptr;
    auto& account = state.accounts.findOrCreate(id);
    // Without this condition, each request would make its sender the last one who logged in and
    // would send the login data again.
    if (state.connections.registerConnection(account, connection)) {
        last_logged_in_account_ = &account;
        tables.handleLogin(account);
        sendLoginData(state, account);
    }
    return &account;
}

void GameBackend::handleRequest(ClientConnection& connection, const Element& stanza) {
    // Comes before the recording, so requests to other domains do not appear among the received
    // stanzas. Requests from invalid JIDs do.
    if (!isServedHere(stanza.attribute("to"))) return connection.refuse(stanza, no_such_domain);
    received_stanzas_.push_back(stanza);
    const auto person = findOrRegisterAccount(connection);
    if (!person)
        return connection.refuse(stanza, makeRefusalPayload(stanza["query"].namespace_uri, "Please log in first."));
    // The account was looked up before this, so even an intercepted request can log its person in.
    if (!interceptRequest(connection, stanza))
        fault_injector.handleRequest(connection, Request(state.connections, connection, stanza, *person));
    removeClosedTablesAndSaveAccounts();
}

bool GameBackend::interceptRequest(ClientConnection& connection, const Element& stanza) {
    const auto found =
        std::ranges::find_if(interceptors_, [&](auto& entry) { return stanzaHasTopic(stanza, entry.first); });
    if (found == interceptors_.end()) return false;
    // The handler is moved out and its entry erased before the call. So the handler may add
    // another interceptor, which could invalidate `found`, and it stays used up even if it throws.
    const auto handler = std::move(found->second);
    interceptors_.erase(found);
    // An empty function swallows the request: nobody replies, and the caller still regards it as
    // handled.
    if (handler) handler(connection, stanza);
    return true;
}

void GameBackend::dispatchRequest(const Request& request) {
    // A handler for the exact topic goes before the table, even if the request is addressed to
    // one. A request that neither of them takes is accepted without content.
    if (const auto found = request_handlers_.find(request.topic()); found != request_handlers_.end()) {
        found->second(request);
    } else if (isTableJid(request.recipient())) {
        tables.forwardToTable(request);
    } else {
        request.accept();
    }
    // A client sends this request each time it shows the lobby, and also after it has reconnected.
    if (request.topic() == "yarvel:iq:invitations" && state.options.sends_automatic_notifications)
        payDailyBonusIfDue(state, request.person());
}

void GameBackend::handleChatMessage(ClientConnection& connection, const Element& message) {
    received_stanzas_.push_back(message);
    if (const auto person = findOrRegisterAccount(connection))
        tables.forwardChatMessage(*person, message.attribute("to"), message["body"].text);
}

// Called on the web server's thread.
WebResponse GameBackend::handleWebRequest(const WebRequest& request) {
    return callOnServerThread([&] {
        // Must be found out before the next line adds this request, which would otherwise count as
        // an earlier one.
        const bool is_first = std::ranges::find(downloads_, request.path, &Download::path) == downloads_.end();
        downloads_.push_back({state.scheduler.now() / 1000.0, request.path});
        if (request.path == simulated_sdks_path) {
            const auto answer = handleSimulatedSdkEvent(state, request);
            removeClosedTablesAndSaveAccounts();
            return answer;
        }
        auto file = serveFile(state, request);
        if (!file) return servePage(state, tables, request);
        // Affects only files, and only the first request for a path, so a second attempt gets the
        // whole file. After clearHistory() the next request counts as the first again.
        file->is_truncated = truncates_first_downloads_ && is_first;
        return *file;
    });
}

// Called on the web server's thread.
void GameBackend::recordDownloadStatus(const std::string& path, Download::Status status) {
    using enum Download::Status;
    server.runOnServerThread([&] {
        const auto is_this_download = [&](const Download& download) {
            return download.path == path && download.status == InProgress;
        };
        // The same path may have been requested several times. The oldest download still in
        // progress gets the status. If the history has been cleared in the meantime, there is none
        // and the status is dropped.
        const auto found = std::ranges::find_if(downloads_, is_this_download);
        if (found != downloads_.end()) found->status = status;
    });
}

void GameBackend::removeClosedTablesAndSaveAccounts() {
    tables.removeClosedTables();
    state.accounts.save();
}

}  // namespace practice
