#include "practice/server.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "practice/door.h"

namespace practice {
namespace {

const std::string certificates = PRACTICE_CERTIFICATES;

SSL_CTX* makeContext(Certificate certificate) {
    const auto file = certificates + (certificate == Certificate::Good        ? "/localhost.pem"
                                      : certificate == Certificate::WrongHost ? "/wrong-host.pem"
                                                                              : "/unknown-root.pem");
    const auto context = SSL_CTX_new(TLS_server_method());
    if (SSL_CTX_use_certificate_file(context, file.c_str(), SSL_FILETYPE_PEM) != 1 ||
        SSL_CTX_use_PrivateKey_file(context, file.c_str(), SSL_FILETYPE_PEM) != 1) {
        throw std::runtime_error("cannot use " + file);
    }
    return context;
}

}  // namespace

std::string testRoot() { return certificates + "/root.pem"; }

Server::Server(Options options)
    : options_(std::move(options)),
      tls_(makeContext(options_.certificate), SSL_CTX_free),
      exchange_(options_.patience) {
    onLogin([](Player& player) { player.acceptLogin(); });
    on("google:relay", "");
    door_ = bindSocket(options_.address, options_.port);
    port_ = portOf(door_);
    startListening(door_);
    thread_ = std::thread([this] { run(); });
}

Server::~Server() {
    perform([this] { stopping_ = true; });
    thread_.join();
    close(door_);
}

Player& Server::player() {
    return next("a player to log in", [](const Player& player) { return player.logged_in_; });
}

Player& Server::caller() {
    return next("a client to connect", [](const Player&) { return true; });
}

Player& Server::next(std::string_view what, const std::function<bool(const Player&)>& wanted) {
    Exchange::Lock lock(exchange_.mutex());
    const auto find = [&] {
        return std::ranges::find_if(players_, [&](auto& player) { return !player->handed_out_ && wanted(*player); });
    };
    exchange_.await(
        lock, [&] { return find() != players_.end(); },
        [&] {
            std::string complaint = "waited for " + std::string(what);
            for (const auto& player : players_) {
                if (!player->handed_out_) complaint += "; one connected" + player->transcript();
            }
            return complaint;
        });
    const auto found = find();
    (*found)->handed_out_ = true;
    return **found;
}

void Server::onConnect(Script script) {
    const std::lock_guard lock(exchange_.mutex());
    on_connect_ = std::move(script);
}

void Server::onLogin(Script script) {
    on("quobiauth", [script = std::move(script)](Player& player, const Element&) {
        if (script) script(player);
    });
}

void Server::on(std::string_view topic, Rule rule) {
    const std::lock_guard lock(exchange_.mutex());
    rules_.insert_or_assign(std::string(topic), std::move(rule));
}

void Server::on(std::string_view topic, std::string payload) {
    on(topic,
       [payload = std::move(payload)](Player& player, const Element& request) { player.answer(request, payload); });
}

void Server::onOtherRequests(Rule rule) {
    const std::lock_guard lock(exchange_.mutex());
    on_other_requests_ = std::move(rule);
}

void Server::onGibberish(Script script) {
    const std::lock_guard lock(exchange_.mutex());
    on_gibberish_ = std::move(script);
}

void Server::closeDoor() {
    perform([this] {
        if (!std::exchange(door_open_, false)) return;
        const int next = bindSocket(options_.address, port_, true);
        close(std::exchange(door_, next));
    });
}

void Server::openDoor() {
    perform([this] {
        if (!std::exchange(door_open_, true)) startListening(door_);
    });
}

void Server::setListening(bool listening) {
    perform([&] { listening_ = listening; });
}

void Server::perform(const std::function<void()>& task) {
    if (exchange_.onServerThread()) return task();
    std::packaged_task<void()> errand(task);
    auto done = errand.get_future();
    {
        const std::lock_guard lock(exchange_.mutex());
        tasks_.push_back(std::move(errand));
    }
    exchange_.ring();
    done.get();
}

// The following functions run on the server's thread.
void Server::run() {
    exchange_.setServerThread(std::this_thread::get_id());
    while (!stopping_) {
        std::vector<pollfd> sockets{{exchange_.bell(), POLLIN, 0}, {door_open_ ? door_ : -1, POLLIN, 0}};
        for (const auto& visit : visits_) {
            const short events = (listening_ ? POLLIN : 0) | (visit.line.hasMoreToWrite() ? POLLOUT : 0);
            sockets.push_back({visit.line.socket(), events, 0});
        }
        poll(sockets.data(), sockets.size(), -1);

        if (sockets[0].revents) exchange_.hearBell();
        auto socket = sockets.begin() + 2;
        for (auto& visit : visits_) attend(visit, socket++->revents & ~POLLOUT);
        visits_.remove_if([](const Visit& visit) { return visit.line.over(); });
        if (sockets[1].revents) welcome();
        for (auto& task : takeTasks()) task();
    }
    visits_.clear();
}

std::vector<std::packaged_task<void()>> Server::takeTasks() {
    const std::lock_guard lock(exchange_.mutex());
    return std::exchange(tasks_, {});
}

void Server::welcome() {
    int socket;
    while ((socket = accept4(door_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0) {
        const int yes = 1;
        setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
        Script script;
        {
            const std::lock_guard lock(exchange_.mutex());
            auto& player = *players_.emplace_back(std::make_unique<Player>(exchange_));
            visits_.emplace_back(player, socket, *tls_, std::to_string(players_.size()));
            script = on_connect_;
        }
        exchange_.recorded();
        log(visits_.back(), "connected");
        if (script) script(visits_.back().player);
        attend(visits_.back(), false);
    }
}

// Reads and handles the client's stanzas. Then sends everything that handlers and the test have queued for the client.
void Server::attend(Visit& visit, bool readable) {
    auto& [player, line, name] = visit;
    if (line.over()) return;
    if (readable) {
        const auto text = line.read();
        for (const auto& stanza : player.hear(text, line.encrypted())) heed(visit, stanza);
        if (player.saidGoodbye()) player.endStream();
        if (const auto script = scriptForGibberish(player)) script(player);
    }
    for (const auto& order : player.takeOrders()) order(line);
    line.flush();
    if (line.over()) {
        player.setGone();
        log(visit, "gone");
    }
}

void Server::heed(Visit& visit, const Element& stanza) {
    log(visit, describe(stanza));
    if (const auto rule = findRule(stanza)) rule(visit.player, stanza);
}

Server::Rule Server::findRule(const Element& stanza) {
    const std::lock_guard lock(exchange_.mutex());
    const auto found = std::ranges::find_if(rules_, [&](const auto& rule) { return stanza.isAbout(rule.first); });
    if (found != rules_.end()) return found->second;
    return stanza.isRequest() ? on_other_requests_ : nullptr;
}

Server::Script Server::scriptForGibberish(const Player& player) {
    const std::lock_guard lock(exchange_.mutex());
    return player.reader_.error().empty() ? nullptr : on_gibberish_;
}

void Server::log(const Visit& visit, std::string_view what) const {
    if (options_.log) options_.log(visit.name + ": " + std::string(what));
}

}  // namespace practice
