/*
 * Lets code on any thread control and inspect the game by turning calls into tasks for the
 * server's thread, which owns the game's state. Queries use callOnServerThread(), which hands back
 * a copy of what the task returned, so a caller never holds a reference into live state. Changes
 * to one person go through updateAccount(), and other changes go through runOnServerThread(). Most
 * setters for a person end by sending the new values to the client in the same task. Only
 * server(), deployment() and url() read the backend directly on the calling thread. Times are
 * seconds as doubles here and milliseconds in the scheduler, so they are converted at this
 * boundary.
 */
#include "practice/game_server.h"

#include <utility>

#include "practice/game_backend.h"
#include "practice/handlers/login.h"
#include "practice/handlers/server_events.h"
#include "practice/text.h"
#include "practice/web/simulated_sdks.h"

namespace practice {

GameServer::GameServer(GameOptions options) : backend_(std::make_unique<GameBackend>(nullptr, std::move(options))) {}

GameServer::GameServer(Server& server, GameOptions options)
    : backend_(std::make_unique<GameBackend>(&server, std::move(options))) {}

// Defined here because the destructor of the unique_ptr needs the complete GameBackend, which the
// header only declares.
GameServer::~GameServer() = default;

Server& GameServer::server() { return backend_->server; }

std::vector<DeploymentValue> GameServer::deployment() const {
    // The port is read from the running server, and the plain and the normal entry both get it
    // because one server handles both.
    const auto port = std::to_string(backend_->server.port());
    std::vector<DeploymentValue> values = {
        {"server", "host", "localhost"},
        {"server", "port", port},
        {"server", "plain_host", "localhost"},
        {"server", "plain_port", port},
        {"server", "extra_roots", testCaCertificatePath()},
        {"domains", "game", game_domain},
    };
    for (const auto host : {"content", "share", "analytics", "install", "facebook_pictures"}) {
        values.push_back({"hosts", host, ""});
    }
    values.push_back({"pages", "store", url("/store")});
    values.push_back({"keys", "offer_wall", url(simulated_sdks_path)});
    return values;
}

std::string GameServer::url(std::string_view path) const { return backend_->state.url(path); }

// Dividing by 1000.0 instead of 1000 keeps the fraction: 1500 ms become 1.5 seconds.
double GameServer::now() const {
    return backend_->callOnServerThread([&] { return backend_->state.scheduler.now() / 1000.0; });
}

// The parameter is not called `seconds` as in the header, because that name would hide the
// function seconds() that converts it. The current time is read in the same task that advances the
// clock, so no other task can move the clock in between.
void GameServer::advanceClock(double span) {
    backend_->server.runOnServerThread(
        [&] { backend_->advanceClockTo(backend_->state.scheduler.now() + seconds(span)); });
}

void GameServer::advanceClockTo(double time) {
    backend_->server.runOnServerThread([&] { backend_->advanceClockTo(seconds(time)); });
}

// A client that has read all messages may still be preparing a request. So this function returns only when no new
// request has arrived in two successive rounds of its loop.
void GameServer::waitUntilIdle() {
    // Counts requests of all topics, so any request from any client restarts the wait.
    const auto count_stanzas = [&] {
        return backend_->callOnServerThread([&] { return backend_->receivedStanzas().size(); });
    };
    // Counted before the first wait, so that requests which arrive during the first round are
    // noticed.
    auto stanza_count = count_stanzas();
    for (int idle_checks = 0; idle_checks < 2;) {
        // Only the list of connections is fetched on the server's thread. The waiting happens on
        // the calling thread, which leaves the server free to handle what the clients send
        // meanwhile.
        for (const auto connection :
             backend_->callOnServerThread([&] { return backend_->state.connections.activeConnections(); }))
            connection->waitUntilClientHasReadAllMessages();
        // exchange() stores the new count and returns the previous one. Example: with 7 requests
        // at first and 8 after round one, the counter stays 0. If rounds two and three also count
        // 8, it rises to 1 and then 2, and the loop ends.
        const auto before = std::exchange(stanza_count, count_stanzas());
        idle_checks = stanza_count == before ? idle_checks + 1 : 0;
    }
}

std::vector<Element> GameServer::receivedStanzas(std::string_view topic) const {
    return backend_->callOnServerThread([&] {
        std::vector<Element> found;
        for (const auto& stanza : backend_->receivedStanzas()) {
            if (stanzaHasTopic(stanza, topic)) found.push_back(stanza);
        }
        return found;
    });
}

std::vector<Element> GameServer::sentPushes(std::string_view topic) const {
    return backend_->callOnServerThread([&] {
        StreamReader reader;
        // Opens a root element that is never closed, so that the reader accepts the pushes one
        // after another as children of a single stream.
        reader.parseChunk("<pushes>");
        std::vector<Element> found;
        for (const auto& markup : backend_->state.connections.sentPushes()) {
            // A cheap filter that avoids parsing most of the history. It may let too much through,
            // for example a push that has "bid" only in its text, so the namespace is checked
            // again after parsing. An empty topic is found in any text and passes.
            if (markup.find(topic) == markup.npos) continue;
            for (auto& query : reader.parseChunk(markup)) {
                if (topic.empty() || namespaceHasTopic(query.namespace_uri, topic)) found.push_back(std::move(query));
            }
        }
        return found;
    });
}

void GameServer::clearHistory() {
    backend_->server.runOnServerThread([&] { backend_->clearHistory(); });
}

void GameServer::interceptOnce(std::string_view topic, std::function<void(ClientConnection&, const Element&)> handler) {
    // The topic is copied into the list of interceptors, so the caller's text need not outlive
    // this call.
    backend_->server.runOnServerThread([&] { backend_->interceptOnce(topic, std::move(handler)); });
}

void GameServer::answerOnce(std::string_view topic, std::string fields_xml) {
    // The handler runs long after this function has returned, so it must own the text instead of
    // referring to it.
    interceptOnce(topic, [fields_xml = std::move(fields_xml)](ClientConnection& connection, const Element& request) {
        // The reply takes its namespace from the request, because `topic` may be only the last
        // part of it.
        connection.answer(request, makeQuery(request["query"].namespace_uri).addMarkup(fields_xml).markup());
    });
}

void GameServer::refuseOnce(std::string_view topic, std::string error_message) {
    interceptOnce(topic,
                  [error_message = std::move(error_message)](ClientConnection& connection, const Element& request) {
                      connection.refuse(request, makeRefusalPayload(request["query"].namespace_uri, error_message));
                  });
}

void GameServer::setFaultMode(const FaultMode& mode) {
    backend_->server.runOnServerThread([&] { backend_->fault_injector.setMode(mode); });
}

std::vector<InjectedFault> GameServer::injectedFaults() const {
    return backend_->callOnServerThread([&] { return backend_->fault_injector.injectedFaults(); });
}

int GameServer::pendingMessageCount() const {
    // Both counts are read in one task, so that they describe the same moment: 2 delayed requests
    // and 3 delayed messages give 5.
    return backend_->callOnServerThread([&] {
        return backend_->fault_injector.delayedRequestCount() + backend_->state.connections.delayedMessageCount();
    });
}

void GameServer::setMessageDelays(double max_seconds, std::uint64_t seed) {
    backend_->server.runOnServerThread(
        [&] { backend_->state.connections.setMessageDelays(seconds(max_seconds), seed); });
}

void GameServer::setDownloadSpeed(int bytes_per_second) {
    backend_->server.runOnServerThread([&] { backend_->setDownloadSpeed(bytes_per_second); });
}

void GameServer::handleLogin(ClientConnection& connection) {
    // Without `practice::`, the name would mean this member function, which hides the free
    // function.
    backend_->server.runOnServerThread([&] { practice::handleLogin(backend_->state, connection); });
}

void GameServer::truncateFirstDownloads() {
    backend_->server.runOnServerThread([&] { backend_->truncateFirstDownloads(); });
}

std::vector<Download> GameServer::downloads() const {
    return backend_->callOnServerThread([&] { return backend_->downloads(); });
}

int GameServer::onlinePlayerCount() const {
    return backend_->callOnServerThread(
        [&] { return static_cast<int>(backend_->state.connections.activeConnections().size()); });
}

PlayerInfo GameServer::playerInfo(std::string_view user) const {
    return backend_->callOnServerThread([&] {
        auto& account = backend_->findAccount(user);
        // Brings the stored energy up to the current time first, because it grows as the clock
        // moves. So this query does modify the account, although the function is const.
        account.updateEnergy(backend_->state.scheduler.now());
        const auto table = backend_->tables.tableOf(account);
        const auto seat = table ? table->seatOf(account) : nullptr;
        // The initializers must stay in the order in which PlayerInfo declares its fields, or this
        // does not compile. Without a table or seat, the fields that depend on it become empty.
        return PlayerInfo{
            .id = account.id,
            .name = account.name,
            .online = backend_->state.connections.isOnline(account),
            .coins = account.coins,
            .energy = account.energy,
            .level = account.level(),
            .power_ups = account.power_ups,
            .is_deletion_scheduled = account.deletion_time != 0,
            .has_migration_offer = account.is_migration_decision_pending && account.has_migration_offer,
            .migration_target_id = account.migration_target_id,
            .table = table ? table->id() : "",
            .table_state = table ? table->stateName() : "",
            .party_code = table ? table->code() : "",
            .state = seat ? seat->stateName() : "",
            .penalty_letters = seat ? seat->penaltyLetters() : "",
            .other_player_ids = table ? table->otherPlayerIds(account) : std::vector<std::string>(),
        };
    });
}

void GameServer::setCoins(std::int64_t coins, std::string_view user) {
    backend_->updateAccount(user, [&](Account& person) {
        // Goes through the ledger, with "test" as the reason, instead of writing to the account
        // directly.
        backend_->state.ledger.setBalance(person, coins, "test");
        backend_->state.sendCoinsEnergyAndLevel(person);
    });
}

void GameServer::setEnergy(int energy, std::string_view user) {
    backend_->updateAccount(user, [&](Account& person) {
        person.energy = energy;
        // Restarts the growth period now, so that time which passed before this call does not add
        // to the new value.
        person.energy_growth_start = backend_->state.scheduler.now();
        backend_->state.sendCoinsEnergyAndLevel(person);
    });
}

void GameServer::setUnlimitedEnergy(bool unlimited, std::string_view user) {
    backend_->updateAccount(user, [&](Account& person) {
        person.has_unlimited_energy = unlimited;
        backend_->state.sendCoinsEnergyAndLevel(person);
    });
}

void GameServer::setPowerUps(std::string_view kind, int count, std::string_view user) {
    backend_->updateAccount(user, [&](Account& person) {
        // at() throws for an unknown kind instead of adding it, and then nothing is sent.
        person.power_ups.at(std::string(kind)) = count;
        backend_->state.sendPowerUps(person);
    });
}

void GameServer::setRobotPhotos(std::string_view picture_bytes) {
    // The picture is encoded once, while the lambda is created on the calling thread. The task
    // then only copies the text to the robots that have an account at this moment.
    backend_->server.runOnServerThread([&, photo = encodeBase64(picture_bytes)] {
        for (auto& [id, account] : backend_->state.accounts.all()) {
            if (account.isRobot()) account.photo = photo;
        }
    });
}

void GameServer::setExperience(int xp, std::string_view user) {
    backend_->updateAccount(user, [&](Account& person) {
        // Only the points are set, since the level follows from them: 350 points mean level 3.
        person.xp = xp;
        backend_->state.sendCoinsEnergyAndLevel(person);
    });
}

std::vector<LedgerEntry> GameServer::ledger() const {
    return backend_->callOnServerThread([&] { return backend_->state.ledger.entries(); });
}

std::vector<SeatEvent> GameServer::seatEvents() const {
    return backend_->callOnServerThread([&] { return backend_->state.seat_events; });
}

void GameServer::setGameplay(const GameplaySettings& settings) {
    // Replaces the whole structure, so fields that the caller leaves at their defaults are reset,
    // too.
    backend_->server.runOnServerThread([&] { backend_->state.options.gameplay = settings; });
}

std::optional<CurrentQuestion> GameServer::currentQuestion(std::string_view user) const {
    // The return type is spelled out because the empty result and the CurrentQuestion below would
    // not lead to one deduced type.
    return backend_->callOnServerThread([&]() -> std::optional<CurrentQuestion> {
        const auto& person = backend_->findAccount(user);
        const auto table = backend_->tables.tableOf(person);
        const auto round = table ? table->answerableRound() : nullptr;
        if (!round) return {};
        const auto& question = *round->question;
        // The path stays empty without a media file, and "owl.png" becomes "/art/owl.png". The
        // question must have at least one wrong answer, because front() needs an element.
        return CurrentQuestion{.id = round->id,
                               .number = round->number,
                               .kind = question.kind(),
                               .text = question.text,
                               .options = round->options,
                               .media_url_path = question.media_file.empty() ? "" : "/art/" + question.media_file,
                               .right_answer = question.right_answer,
                               .wrong_answer = question.wrong_answers.front(),
                               .player_needs_to_answer = table->seatOf(person)->needsToAnswer(*round)};
    });
}

void GameServer::triggerEvent(ServerEvent event, std::string_view user) {
    backend_->updateAccount(
        user, [&](Account& person) { triggerServerEvent(event, backend_->state, backend_->tables, person); });
}

void GameServer::push(std::string_view namespace_uri, std::string_view fields_xml, std::string_view user) {
    backend_->updateAccount(user, [&](Account& person) {
        const auto table = backend_->tables.tableOf(person);
        // The fields are inserted as markup, so special characters in their text must already be
        // escaped.
        backend_->state.connections.push(person, makeQuery(namespace_uri).addMarkup(fields_xml),
                                         table ? table->id() : game_domain);
    });
}

void GameServer::disconnect(std::string_view user) { triggerEvent(ServerEvent::ConnectionLost, user); }

}  // namespace practice
