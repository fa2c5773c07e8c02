/*
 * Runs the server on one thread that polls the listening socket, a wakeup descriptor and the
 * clients' sockets. Received text becomes stanzas, a stanza goes to the handler with a matching
 * topic, and replies queue up as actions that the same thread carries out on the socket. Other
 * threads pass work to it through a task queue, or wait until a connection meets a condition.
 * Handlers are copied under the mutex but called after its release, so they can call functions
 * that lock it.
 */
#include "practice/server.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "practice/listening_socket.h"

namespace practice {
namespace {

const std::string certificates = PRACTICE_CERTIFICATES;

SSL_CTX* makeContext(Certificate certificate) {
    const auto file = certificates + (certificate == Certificate::Valid       ? "/localhost.pem"
                                      : certificate == Certificate::WrongHost ? "/wrong-host.pem"
                                                                              : "/unknown-root.pem");
    const auto context = SSL_CTX_new(TLS_server_method());
    if (SSL_CTX_use_certificate_file(context, file.c_str(), SSL_FILETYPE_PEM) != 1 ||
        SSL_CTX_use_PrivateKey_file(context, file.c_str(), SSL_FILETYPE_PEM) != 1) {
        throw std::runtime_error("cannot load the certificate " + file);
    }
    return context;
}

}  // namespace

std::string testCaCertificatePath() { return certificates + "/root.pem"; }

Server::Server(ServerOptions options)
    : options_(std::move(options)),
      tls_context_(makeContext(options_.certificate), SSL_CTX_free),
      thread_sync_(options_.wait_timeout) {
    setLoginHandler([](ClientConnection& connection) { connection.acceptLogin(); });
    on("google:relay", "");
    listening_socket_ = bindSocket(options_.address, options_.port);
    // Asks the socket, because options_.port can be 0 and the system then picks the number.
    port_ = portOf(listening_socket_);
    startListening(listening_socket_);
    // Starts last, because the loop uses the socket, the handlers and the TLS context at once.
    event_loop_thread_ = std::thread([this] { runEventLoop(); });
}

Server::~Server() {
    // The task wakes the loop from a poll() without a timeout, and keeps is_stopping_ on the
    // server's thread. The socket is closed only after join(), when the loop can no longer poll
    // it.
    runOnServerThread([this] { is_stopping_ = true; });
    event_loop_thread_.join();
    close(listening_socket_);
}

ClientConnection& Server::waitForLogin() {
    return waitForClient("a player to log in",
                         [](const ClientConnection& connection) { return connection.is_logged_in_; });
}

ClientConnection& Server::waitForConnection() {
    return waitForClient("a client to connect", [](const ClientConnection&) { return true; });
}

// Hands out each connection once: the claim hides it from later searches, so two calls return two
// different clients. Among several matches, the one that connected first wins.
ClientConnection& Server::waitForClient(std::string_view description,
                                        const std::function<bool(const ClientConnection&)>& condition) {
    ThreadSync::Lock lock(thread_sync_.mutex());
    const auto find = [&] {
        return std::ranges::find_if(
            connections_, [&](auto& connection) { return !connection->is_claimed_by_test_ && condition(*connection); });
    };
    thread_sync_.waitUntil(
        lock, [&] { return find() != connections_.end(); },
        [&] {
            std::string message = "waited for " + std::string(description);
            for (const auto& connection : connections_) {
                if (!connection->is_claimed_by_test_)
                    message += "; a client connected" + connection->describeReceivedStanzas();
            }
            return message;
        });
    const auto found = find();
    (*found)->is_claimed_by_test_ = true;
    return **found;
}

void Server::setNewConnectionHandler(ConnectionHandler handler) {
    const std::lock_guard lock(thread_sync_.mutex());
    new_connection_handler_ = std::move(handler);
}

void Server::setLoginHandler(ConnectionHandler handler) {
    // A login is an ordinary stanza with this topic, so a later on() for the topic replaces the
    // handler. With an empty handler the entry still matches, which keeps the login away from the
    // unhandled request handler.
    on("quobiauth", [handler = std::move(handler)](ClientConnection& connection, const Element&) {
        if (handler) handler(connection);
    });
}

void Server::on(std::string_view topic, StanzaHandler handler) {
    const std::lock_guard lock(thread_sync_.mutex());
    stanza_handlers_.insert_or_assign(std::string(topic), std::move(handler));
}

void Server::on(std::string_view topic, std::string payload) {
    on(topic, [payload = std::move(payload)](ClientConnection& connection, const Element& request) {
        connection.answer(request, payload);
    });
}

void Server::setUnhandledRequestHandler(StanzaHandler handler) {
    const std::lock_guard lock(thread_sync_.mutex());
    unhandled_request_handler_ = std::move(handler);
}

void Server::setInvalidXmlHandler(ConnectionHandler handler) {
    const std::lock_guard lock(thread_sync_.mutex());
    invalid_xml_handler_ = std::move(handler);
}

void Server::refuseConnections() {
    runOnServerThread([this] {
        if (!std::exchange(accepts_connections_, false)) return;
        // Binds the replacement before closing the old socket, so the port stays taken throughout.
        // The replacement does not listen until acceptConnections() is called, and meanwhile the
        // system refuses connection attempts.
        const int next = bindSocket(options_.address, port_, true);
        close(std::exchange(listening_socket_, next));
    });
}

void Server::acceptConnections() {
    runOnServerThread([this] {
        if (!std::exchange(accepts_connections_, true)) startListening(listening_socket_);
    });
}

void Server::setReceiving(bool receiving) {
    runOnServerThread([&] { is_receiving_ = receiving; });
}

void Server::deleteClosedConnections() {
    // On the server's thread, no connection can disappear while serveClient() is using it.
    // References that a test still holds to a closed connection become invalid.
    runOnServerThread([this] {
        const std::lock_guard lock(thread_sync_.mutex());
        std::erase_if(connections_, [](const auto& connection) { return connection->is_disconnected_; });
    });
}

void Server::runOnServerThread(const std::function<void()>& task) {
    // A handler or task already runs on the server's thread and would wait forever for a queued
    // task, so the new one runs at once.
    if (thread_sync_.isOnServerThread()) return task();
    std::packaged_task<void()> pending_task(task);
    auto done = pending_task.get_future();
    {
        const std::lock_guard lock(thread_sync_.mutex());
        tasks_.push_back(std::move(pending_task));
    }
    thread_sync_.wakeServerThread();
    done.get();
}

// The following functions run on the server's thread.
void Server::runEventLoop() {
    thread_sync_.setServerThread(std::this_thread::get_id());
    while (!is_stopping_) {
        // From index 2 on, the entries follow the order of clients_, so new clients may be added
        // only after the existing ones are served. poll() ignores the negative descriptor used
        // while connections are refused.
        std::vector<pollfd> sockets{{thread_sync_.wakeupDescriptor(), POLLIN, 0},
                                    {accepts_connections_ ? listening_socket_ : -1, POLLIN, 0}};
        for (const auto& client : clients_) {
            const short events = (is_receiving_ ? POLLIN : 0) | (client.socket.hasPendingOutput() ? POLLOUT : 0);
            sockets.push_back({client.socket.descriptor(), events, 0});
        }
        poll(sockets.data(), sockets.size(), -1);

        if (sockets[0].revents) thread_sync_.clearWakeupSignal();
        auto socket = sockets.begin() + 2;
        // Serves clients without events too, because another thread can queue actions while the
        // socket is idle. Any event except POLLOUT counts as readable, including POLLHUP and
        // POLLERR, which poll() reports even if no events were requested.
        for (auto& client : clients_) serveClient(client, socket++->revents & ~POLLOUT);
        clients_.remove_if([](const Client& client) { return client.socket.isClosed(); });
        if (sockets[1].revents) acceptNewClients();
        for (auto& task : dequeueTasks()) task();
    }
    clients_.clear();
}

std::vector<std::packaged_task<void()>> Server::dequeueTasks() {
    const std::lock_guard lock(thread_sync_.mutex());
    // Empties the queue under the lock, but the caller runs the tasks without it, because a task
    // such as that of deleteClosedConnections() locks the mutex itself.
    return std::exchange(tasks_, {});
}

void Server::acceptNewClients() {
    int socket;
    // One event can stand for several waiting clients, so this accepts until accept4() fails.
    while ((socket = accept4(listening_socket_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0) {
        const int yes = 1;
        setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
        ConnectionHandler handler;
        {
            const std::lock_guard lock(thread_sync_.mutex());
            auto& connection = *connections_.emplace_back(std::make_unique<ClientConnection>(thread_sync_));
            clients_.emplace_back(connection, socket, *tls_context_, std::to_string(++accepted_client_count_));
            handler = new_connection_handler_;
        }
        thread_sync_.notifyWaiters();
        log(clients_.back(), "connected");
        if (handler) handler(clients_.back().connection);
        serveClient(clients_.back(), false);
    }
}

// Reads and handles the client's stanzas. Then sends what handlers and the test have queued for the client.
void Server::serveClient(Client& client, bool is_readable) {
    auto& [connection, socket, name] = client;
    // A client that closes right after being accepted stays in clients_ until the next pass. That
    // pass must not report it again or touch its connection, which may be deleted by then.
    if (socket.isClosed()) return;
    if (is_readable) {
        const auto text = socket.read();
        for (const auto& stanza : connection.parseReceivedText(text, socket.isEncrypted()))
            handleStanza(client, stanza);
        // Follows the stanza loop, so that replies to the client's last stanzas come before the
        // end of the stream.
        if (connection.hasClientEndedStream()) connection.endStream();
        if (const auto handler = findInvalidXmlHandler(connection)) handler(connection);
    }
    for (const auto& action : connection.dequeueActions()) action(socket);
    socket.flush();
    if (socket.isClosed()) {
        connection.markAsDisconnected();
        log(client, "disconnected");
    }
}

void Server::handleStanza(Client& client, const Element& stanza) {
    log(client, describeForLog(stanza));
    if (const auto handler = findStanzaHandler(stanza)) handler(client.connection, stanza);
}

Server::StanzaHandler Server::findStanzaHandler(const Element& stanza) {
    const std::lock_guard lock(thread_sync_.mutex());
    // Tries the topics in turn, because hasTopic() decides the match rather than key equality. If
    // several fit, the first in the map's sorted order wins: of "a" and "b", the handler for "a".
    const auto found =
        std::ranges::find_if(stanza_handlers_, [&](const auto& entry) { return stanza.hasTopic(entry.first); });
    if (found != stanza_handlers_.end()) return found->second;
    return stanza.isRequest() ? unhandled_request_handler_ : nullptr;
}

Server::ConnectionHandler Server::findInvalidXmlHandler(const ClientConnection& connection) {
    const std::lock_guard lock(thread_sync_.mutex());
    return connection.stream_reader_.error().empty() ? nullptr : invalid_xml_handler_;
}

void Server::log(const Client& client, std::string_view message) const {
    if (options_.log) options_.log(client.name + ": " + std::string(message));
}

}  // namespace practice
