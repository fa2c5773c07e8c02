/*
 * Plays the server's side of one connection, so that a test can check what a client sends and
 * decide what it gets back. Two threads share the object. The test's calls queue socket actions
 * and wake the server's thread, which takes them with dequeueActions. That thread passes incoming
 * text to parseReceivedText and reports the end with markAsDisconnected; both notify the waiting
 * test. One mutex guards the received stanzas, the queue and the connection's flags. A login
 * should be accepted before pushes and replies, because acceptLogin sets the address they go to.
 */
#include "practice/client_connection.h"

#include <algorithm>
#include <utility>

#include "practice/text.h"

namespace practice {
namespace {

const std::string sasl = "urn:ietf:params:xml:ns:xmpp-sasl";
const std::string login_element = "quobiauth";
const std::string ping_id = "catch-up";

Login readLogin(const Element& header, const Element& stanza) {
    // The credential consists of a zero byte, the user name, another zero byte and the password.
    const auto credential = decodeBase64(stanza["auth"].text);
    // The search starts at 1 to skip the leading zero byte. For a zero, "anna", a zero and "pw",
    // the second zero is at 5, the user is the 4 bytes from 1, and the password starts at 6.
    // Without a second zero, the rest is the user and the password is empty. The limits on the
    // start positions keep substr from throwing on short or empty credentials.
    const auto second_zero = std::min(credential.find('\0', 1), credential.size());
    return {
        .user = credential.substr(std::min<std::size_t>(1, credential.size()), second_zero - 1),
        .password = credential.substr(std::min(second_zero + 1, credential.size())),
        .domain = header.attribute("to"),
        .resource = stanza["resource"].text,
        .version = stanza["version"].text,
        .platform = stanza["platform"].text,
        .language = stanza["language"].text,
    };
}

std::string attributeUnlessEmpty(std::string_view name, std::string_view value) {
    // An empty value leaves out the whole attribute; a push without a sender, for example, has no
    // "from".
    return value.empty() ? "" : " " + std::string(name) + "='" + escapeXml(value) + "'";
}

// The attribute values are escaped, but the payload goes in as it is, so it must already be
// well-formed XML.
std::string iq(std::string_view type, std::string_view id, std::string_view from, std::string_view to,
               std::string_view payload) {
    return "<iq" + attributeUnlessEmpty("type", type) + attributeUnlessEmpty("id", id) +
           attributeUnlessEmpty("from", from) + attributeUnlessEmpty("to", to) + ">" + std::string(payload) + "</iq>";
}

}  // namespace

std::string describeForLog(const Element& stanza) {
    // The source of a login contains the password in Base64, so a login is described by its other
    // fields. The empty header only leaves the domain blank, which is not printed.
    if (stanza.name != login_element) return stanza.source;
    const auto login = readLogin({}, stanza);
    return "login of " + login.user + ", version " + login.version + ", platform " + login.platform + ", resource " +
           login.resource + ", language " + login.language;
}

// Does not mark the login as consumed, so a test can call this as well as acceptLogin, which calls
// it too. If there are several logins, the first one counts.
Login ClientConnection::login() {
    ThreadSync::Lock lock(thread_sync_.mutex());
    const auto is_login = [](const ReceivedStanza& received) { return received.stanza.name == login_element; };
    waitUntil(lock, "a login", [&] { return std::ranges::any_of(received_stanzas_, is_login); });
    return readLogin(stream_reader_.header(), std::ranges::find_if(received_stanzas_, is_login)->stanza);
}

// Each call consumes the stanza it returns, so a second call with the same topic waits for another
// one.
Element ClientConnection::expectStanza(std::string_view topic) {
    return waitForStanza(topic, [topic](const Element& stanza) { return stanza.hasTopic(topic); });
}

Element ClientConnection::expectReply(std::string_view push_id) {
    return waitForStanza("the reply to " + std::string(push_id), [push_id](const Element& stanza) {
        return stanza.isReply() && stanza.attribute("id") == push_id;
    });
}

// Waits for a reply of either type, so a rejection fails at once with the client's own text
// instead of as a missing reply.
void ClientConnection::expectAcknowledgement(std::string_view push_id) {
    const auto reply = expectReply(push_id);
    if (reply.attribute("type") != "result") throw ExpectationFailure("the client rejected the push: " + reply.source);
}

void ClientConnection::expectDisconnect() {
    ThreadSync::Lock lock(thread_sync_.mutex());
    waitUntil(lock, "the end of the connection", [this] { return is_disconnected_; });
}

// Pings the client with a request of an unknown type, and waits for the reply. A client reads messages in order, and
// also replies to unknown requests. So its reply means that it has read everything that was sent before the ping.
void ClientConnection::waitUntilClientHasReadAllMessages() {
    ThreadSync::Lock lock(thread_sync_.mutex());
    ++unanswered_ping_count_;
    // send() locks the same mutex in enqueueAction, so it must be free here.
    lock.unlock();
    send(iq("get", ping_id, "", "", "<query xmlns='practice:iq:catchup'/>"));
    lock.lock();
    // After a disconnect or stopSending() no reply can be expected, so both end the wait without a
    // failure.
    waitUntil(lock, "the client to read all messages",
              [this] { return is_disconnected_ || has_stopped_sending_ || unanswered_ping_count_ <= 0; });
}

void ClientConnection::clearReceivedStanzas() {
    const ThreadSync::Lock lock(thread_sync_.mutex());
    // The login stays, because login() and acceptLogin() may still need it after a test has
    // cleared the rest.
    std::erase_if(received_stanzas_,
                  [](const ReceivedStanza& received) { return received.stanza.name != login_element; });
    stream_reader_.discardCompleteStanzas();
}

// Takes the first matching stanza in order of arrival that no earlier call took. It is marked, not
// removed, so receivedStanzas() and the failure messages still show it. The lock is held from the
// end of the wait to the marking, so the second search finds the same stanza.
Element ClientConnection::waitForStanza(std::string_view description,
                                        const std::function<bool(const Element&)>& condition) {
    ThreadSync::Lock lock(thread_sync_.mutex());
    const auto find = [&] {
        return std::ranges::find_if(received_stanzas_, [&](const ReceivedStanza& received) {
            return !received.is_consumed_by_test && condition(received.stanza);
        });
    };
    waitUntil(lock, description, [&] { return find() != received_stanzas_.end(); });
    const auto found = find();
    found->is_consumed_by_test = true;
    return found->stanza;
}

// The caller must hold the lock. A disconnect also ends the wait, since nothing more can arrive.
// The condition is then checked once more: a stanza that came just before the end still counts,
// and otherwise the call throws. The description is a function, so that it shows the state at the
// time of the failure.
void ClientConnection::waitUntil(ThreadSync::Lock& lock, std::string_view description,
                                 const std::function<bool()>& condition) {
    const auto describe_failure = [&] {
        return "waited for " + std::string(description) + (is_disconnected_ ? ", but the connection ended" : "") +
               describeReceivedStanzas();
    };
    thread_sync_.waitUntil(
        lock, [&] { return is_disconnected_ || condition(); }, describe_failure);
    if (!condition()) throw ExpectationFailure(describe_failure());
}

// Reads the shared state without locking, so the caller must hold the mutex.
std::string ClientConnection::describeReceivedStanzas() const {
    std::string lines = received_stanzas_.empty() ? "; no stanza was received" : "; received stanzas:";
    for (const auto& received : received_stanzas_) lines += "\n  " + describeForLog(received.stanza);
    if (!stream_reader_.error().empty()) lines += "\n  invalid XML: " + stream_reader_.error();
    return lines;
}

// Also returns stanzas that an expect function has consumed. They are copies, so they stay valid
// after the lock is released.
std::vector<Element> ClientConnection::receivedStanzas(std::string_view topic) const {
    const std::lock_guard lock(thread_sync_.mutex());
    std::vector<Element> found;
    for (const auto& received : received_stanzas_) {
        if (received.stanza.hasTopic(topic)) found.push_back(received.stanza);
    }
    return found;
}

std::string ClientConnection::receivedText() const {
    const std::lock_guard lock(thread_sync_.mutex());
    return stream_reader_.receivedText();
}

bool ClientConnection::isEncrypted() const {
    const std::lock_guard lock(thread_sync_.mutex());
    return is_encrypted_;
}

bool ClientConnection::isDisconnected() const {
    const std::lock_guard lock(thread_sync_.mutex());
    return is_disconnected_;
}

bool ClientConnection::hasClientEndedStream() const {
    const std::lock_guard lock(thread_sync_.mutex());
    return stream_reader_.hasStreamEnded();
}

// After a disconnect the action is dropped silently. The inner block releases the mutex before the
// wake-up, so the server's thread can fetch the action without waiting for this one.
void ClientConnection::enqueueAction(SocketAction action) {
    {
        const std::lock_guard lock(thread_sync_.mutex());
        if (is_disconnected_) return;
        pending_actions_.push_back(std::move(action));
    }
    thread_sync_.wakeServerThread();
}

void ClientConnection::send(std::string_view text) {
    // The action runs later on the server's thread, when the viewed text may be gone, so it owns a
    // copy.
    enqueueAction([text = std::string(text)](ClientSocket& socket) { socket.write(text); });
}

void ClientConnection::answer(const Element& request, std::string_view payload, std::string_view from) {
    sendReply(request, "result", payload, from);
}

void ClientConnection::refuse(const Element& request, std::string_view payload, std::string_view from) {
    sendReply(request, "error", payload, from);
}

void ClientConnection::sendReply(const Element& request, std::string_view type, std::string_view payload,
                                 std::string_view from) {
    // Without an explicit sender, the reply comes from the address that the request was sent to.
    // The request's ID lets the client match the two.
    send(iq(type, request.attribute("id"), from.empty() ? request.attribute("to") : from, jid(), payload));
}

// Numbers the pushes from the connection's own count and returns the ID, which expectReply() and
// expectAcknowledgement() take to find the client's answer.
std::string ClientConnection::push(std::string_view payload, std::string_view from) {
    const auto id = "push-" + std::to_string(++sent_push_count_);
    send(iq("set", id, from, jid(), payload));
    return id;
}

std::string ClientConnection::jid() const {
    const std::lock_guard lock(thread_sync_.mutex());
    return jid_;
}

// A given header replaces the default one entirely. The flag is set in both cases, so
// openStreamIfNeeded() does not send a second header.
void ClientConnection::openStream(std::string_view header) {
    is_stream_open_ = true;
    send(!header.empty() ? header
                         : "<?xml version='1.0'?><stream:stream xmlns:stream='http://etherx.jabber.org/streams' "
                           "xmlns='jabber:client' version='1.0' id='practice'>");
}

void ClientConnection::openStreamIfNeeded() {
    if (!is_stream_open_) openStream();
}

void ClientConnection::acceptLogin(std::optional<std::string> jid) {
    const auto login_data = login();
    if (!jid)
        jid = login_data.user + "@" + login_data.domain + "/" +
              (login_data.resource.empty() ? "practice" : login_data.resource);
    openStreamIfNeeded();
    send("<success xmlns='" + sasl + "'>" + (jid->empty() ? "" : "<jid>" + escapeXml(*jid) + "</jid>") + "</success>");
    {
        const std::lock_guard lock(thread_sync_.mutex());
        jid_ = *jid;
        is_logged_in_ = true;
    }
    thread_sync_.notifyWaiters();
}

void ClientConnection::refuseLogin(std::string_view condition) {
    openStreamIfNeeded();
    // This one condition carries its own namespace; the others inherit that of the failure
    // element.
    const auto space = condition == "missing-username" ? " xmlns='google:auth'" : "";
    send("<failure xmlns='" + sasl + "'><" + std::string(condition) + space + "/></failure>");
}

void ClientConnection::limitOutput(std::size_t byte_count) {
    enqueueAction([byte_count](ClientSocket& socket) { socket.limitOutput(byte_count); });
}

void ClientConnection::endStream() {
    openStreamIfNeeded();
    send("</stream:stream>");
    // Actions are queued in order, so the closing tag is written before the socket is told to
    // close.
    enqueueAction([](ClientSocket& socket) { socket.closeWhenFlushed(ClientSocket::CloseMode::Orderly); });
}

void ClientConnection::endStreamWithError(std::string_view condition, std::string_view text) {
    const std::string space = " xmlns='urn:ietf:params:xml:ns:xmpp-streams'";
    openStreamIfNeeded();
    send("<stream:error><" + std::string(condition) + space + "/>" +
         (text.empty() ? "" : "<text" + space + ">" + escapeXml(text) + "</text>") + "</stream:error>");
    // Sends the closing tag after the error and then closes the connection in an orderly way.
    endStream();
}

void ClientConnection::disconnect() {
    enqueueAction([](ClientSocket& socket) { socket.closeWhenFlushed(ClientSocket::CloseMode::Abrupt); });
}

void ClientConnection::disconnectWithTcpReset() {
    enqueueAction([](ClientSocket& socket) { socket.closeWhenFlushed(ClientSocket::CloseMode::Reset); });
}

void ClientConnection::disconnectAfterBytes(std::size_t byte_count) {
    enqueueAction([byte_count](ClientSocket& socket) { socket.closeAfterBytes(byte_count); });
}

void ClientConnection::stopSending() {
    enqueueAction([](ClientSocket& socket) { socket.stopSending(); });
    const std::lock_guard lock(thread_sync_.mutex());
    // Lets waitUntilClientHasReadAllMessages() return instead of waiting for a reply to its ping.
    has_stopped_sending_ = true;
}

// The following functions run on the server's thread.
std::vector<Element> ClientConnection::parseReceivedText(std::string_view text, bool is_encrypted) {
    const std::lock_guard lock(thread_sync_.mutex());
    is_encrypted_ = is_encrypted;
    auto stanzas = stream_reader_.parseChunk(text);
    // Replies to pings are taken out before the stanzas are stored, so neither the test nor the
    // caller sees them. erase_if returns how many it removed, which lowers the count of open pings
    // by the same number.
    unanswered_ping_count_ -= std::erase_if(
        stanzas, [](const Element& stanza) { return stanza.isReply() && stanza.attribute("id") == ping_id; });
    for (const auto& stanza : stanzas) received_stanzas_.push_back({stanza});
    thread_sync_.notifyWaiters();
    return stanzas;
}

std::vector<ClientConnection::SocketAction> ClientConnection::dequeueActions() {
    const std::lock_guard lock(thread_sync_.mutex());
    // Empties the queue under the lock and hands over its content, so the caller can run the
    // actions without holding the mutex. Actions queued meanwhile wait for the next call.
    return std::exchange(pending_actions_, {});
}

void ClientConnection::markAsDisconnected() {
    const std::lock_guard lock(thread_sync_.mutex());
    // The flag and the clearing share one lock with the check in enqueueAction, so no action can
    // enter the queue after this. The notification ends the waits that would otherwise go on for a
    // closed connection.
    is_disconnected_ = true;
    pending_actions_.clear();
    thread_sync_.notifyWaiters();
}

}  // namespace practice
