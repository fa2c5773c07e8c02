/*
 * Plays the server's side of one client's conversation: it records the stanzas that the client
 * sends, and queues orders for its line. hear() stores what arrives, and the waiting functions
 * search that record until a stanza fits or the connection ends. In the other direction, tell()
 * queues orders, which the server's thread collects with takeOrders(). One mutex guards the state
 * that both sides share, so functions that lock it must not be called while it is held.
 */
#include "practice/player.h"

#include <algorithm>
#include <utility>

#include "practice/text.h"

namespace practice {
namespace {

const std::string sasl = "urn:ietf:params:xml:ns:xmpp-sasl";
const std::string login_element = "quobiauth";
const std::string catch_up_id = "catch-up";

Login readLogin(const Element& header, const Element& stanza) {
    // The credential consists of a zero byte, the user name, another zero byte and the password.
    const auto credential = decodeBase64(stanza["auth"].text);
    // Without a second zero byte, find() returns npos, and the limit turns this into the end of
    // the credential, so the password is empty. For a zero byte, "abc", a zero byte and "pw", the
    // position is 4, the user is the 3 characters from 1, and the password starts at 5.
    const auto second_zero = std::min(credential.find('\0', 1), credential.size());
    // The limits keep each start within the text, because substr() throws beyond the end. For an
    // empty credential, the length wraps around to the maximum, which substr() shortens to
    // nothing.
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
    return value.empty() ? "" : " " + std::string(name) + "='" + escape(value) + "'";
}

// The attributes are escaped, but the payload is inserted as it is and must already be markup.
std::string iq(std::string_view type, std::string_view id, std::string_view from, std::string_view to,
               std::string_view payload) {
    return "<iq" + attributeUnlessEmpty("type", type) + attributeUnlessEmpty("id", id) +
           attributeUnlessEmpty("from", from) + attributeUnlessEmpty("to", to) + ">" + std::string(payload) + "</iq>";
}

}  // namespace

// The source of a login contains the password, so the text for complaints lists the other fields
// instead. The empty header is enough, because the domain is not shown.
std::string describe(const Element& stanza) {
    if (stanza.name != login_element) return stanza.source;
    const auto login = readLogin({}, stanza);
    return "login of " + login.user + ", version " + login.version + ", platform " + login.platform + ", resource " +
           login.resource + ", language " + login.language;
}

// Does not mark the stanza as taken, so later calls return the same login again. acceptLogin()
// relies on this when the caller has already looked at the login.
Login Player::login() {
    Exchange::Lock lock(exchange_.mutex());
    const auto is_login = [](const Heard& heard) { return heard.stanza.name == login_element; };
    await(lock, "a login", [&] { return std::ranges::any_of(heard_, is_login); });
    return readLogin(reader_.header(), std::ranges::find_if(heard_, is_login)->stanza);
}

Element Player::expect(std::string_view topic) {
    return take(topic, [topic](const Element& stanza) { return stanza.isAbout(topic); });
}

Element Player::expectReply(std::string_view id) {
    return take("the reply to " + std::string(id),
                [id](const Element& stanza) { return stanza.isReply() && stanza.attribute("id") == id; });
}

// A refusal is also a reply, so expectReply() accepts it, and the type must be checked here.
void Player::expectAcknowledgement(std::string_view id) {
    const auto reply = expectReply(id);
    if (reply.attribute("type") != "result") throw Unheard("refused instead of acknowledged: " + reply.source);
}

void Player::expectGone() {
    Exchange::Lock lock(exchange_.mutex());
    await(lock, "the end of the connection", [this] { return gone_; });
}

// Pings the client with a request of an unknown type, and waits for the reply. A client reads messages in order, and
// also replies to unknown requests. So its reply means that it has read everything that was sent before the ping.
void Player::catchUp() {
    Exchange::Lock lock(exchange_.mutex());
    // Counts the ping before it is sent, so that hear() cannot subtract the reply first.
    ++catch_ups_open_;
    // send() locks the same mutex, so it must be free here.
    lock.unlock();
    send(iq("get", catch_up_id, "", "", "<query xmlns='practice:iq:catchup'/>"));
    lock.lock();
    // All pings share one id, so the count must drop to zero: two overlapping calls both wait for
    // two replies. A muted line would not deliver the ping, so silence ends the wait, and so does
    // the end of the connection.
    await(lock, "it to catch up", [this] { return gone_ || silent_ || catch_ups_open_ <= 0; });
}

void Player::forget() {
    const Exchange::Lock lock(exchange_.mutex());
    // Logins are kept, because login() may still need them.
    std::erase_if(heard_, [](const Heard& heard) { return heard.stanza.name != login_element; });
    reader_.forget();
}

// Hands out each recorded stanza at most once. Two calls for the same topic therefore need two
// stanzas, and get them in the order of arrival.
Element Player::take(std::string_view what, const std::function<bool(const Element&)>& wanted) {
    Exchange::Lock lock(exchange_.mutex());
    const auto find = [&] {
        return std::ranges::find_if(heard_, [&](const Heard& heard) { return !heard.taken && wanted(heard.stanza); });
    };
    await(lock, what, [&] { return find() != heard_.end(); });
    // Searches again, because the record may have grown during the wait, which would invalidate an
    // earlier iterator.
    const auto found = find();
    found->taken = true;
    return found->stanza;
}

void Player::await(Exchange::Lock& lock, std::string_view what, const std::function<bool()>& ready) {
    const auto complaint = [&] {
        return "waited for " + std::string(what) + (gone_ ? ", but the connection ended" : "") + transcript();
    };
    exchange_.await(
        lock, [&] { return gone_ || ready(); }, complaint);
    // The end of the connection also ends the wait, so the condition decides here. A stanza that
    // arrived before the end still counts.
    if (!ready()) throw Unheard(complaint());
}

// Reads the shared record without locking, so the caller must hold the mutex.
std::string Player::transcript() const {
    std::string lines = heard_.empty() ? "; not one stanza was heard" : "; heard:";
    for (const auto& heard : heard_) lines += "\n  " + describe(heard.stanza);
    if (!reader_.error().empty()) lines += "\n  and then what is no XML: " + reader_.error();
    return lines;
}

// Also returns stanzas that were already taken, and leaves their marks unchanged.
std::vector<Element> Player::heard(std::string_view topic) const {
    const std::lock_guard lock(exchange_.mutex());
    std::vector<Element> found;
    for (const auto& heard : heard_) {
        if (heard.stanza.isAbout(topic)) found.push_back(heard.stanza);
    }
    return found;
}

std::string Player::text() const {
    const std::lock_guard lock(exchange_.mutex());
    return reader_.text();
}

bool Player::encrypted() const {
    const std::lock_guard lock(exchange_.mutex());
    return encrypted_;
}

bool Player::gone() const {
    const std::lock_guard lock(exchange_.mutex());
    return gone_;
}

bool Player::saidGoodbye() const {
    const std::lock_guard lock(exchange_.mutex());
    return reader_.ended();
}

void Player::tell(Order order) {
    {
        const std::lock_guard lock(exchange_.mutex());
        // After the end, orders are dropped without notice, because no line is left to carry them
        // out.
        if (gone_) return;
        orders_.push_back(std::move(order));
    }
    // Rings after the lock is released, so that the server's thread does not have to wait for it.
    exchange_.ring();
}

void Player::send(std::string_view text) {
    // The order runs later, so it needs its own copy of the text.
    tell([text = std::string(text)](Line& line) { line.write(text); });
}

void Player::answer(const Element& request, std::string_view payload, std::string_view from) {
    reply(request, "result", payload, from);
}

void Player::refuse(const Element& request, std::string_view payload, std::string_view from) {
    reply(request, "error", payload, from);
}

void Player::reply(const Element& request, std::string_view type, std::string_view payload, std::string_view from) {
    // Swaps the addresses: unless told otherwise, the reply comes from the address to which the
    // request went. Before acceptLogin(), the client's address is empty and iq() omits it.
    send(iq(type, request.attribute("id"), from.empty() ? request.attribute("to") : from, jid(), payload));
}

// Numbers the requests "push-1", "push-2" and so on. The returned id can be passed to
// expectReply() or expectAcknowledgement().
std::string Player::push(std::string_view payload, std::string_view from) {
    const auto id = "push-" + std::to_string(++pushes_);
    send(iq("set", id, from, jid(), payload));
    return id;
}

std::string Player::jid() const {
    const std::lock_guard lock(exchange_.mutex());
    return jid_;
}

void Player::openStream(std::string_view header) {
    // Also set for a header of the caller's own, so that openUnlessOpen() does not send a second
    // one.
    stream_opened_ = true;
    send(!header.empty() ? header
                         : "<?xml version='1.0'?><stream:stream xmlns:stream='http://etherx.jabber.org/streams' "
                           "xmlns='jabber:client' version='1.0' id='practice'>");
}

void Player::openUnlessOpen() {
    if (!stream_opened_) openStream();
}

void Player::acceptLogin(std::optional<std::string> jid) {
    const auto who = login();
    if (!jid) jid = who.user + "@" + who.domain + "/" + (who.resource.empty() ? "practice" : who.resource);
    openUnlessOpen();
    send("<success xmlns='" + sasl + "'>" + (jid->empty() ? "" : "<jid>" + escape(*jid) + "</jid>") + "</success>");
    {
        const std::lock_guard lock(exchange_.mutex());
        jid_ = *jid;
        logged_in_ = true;
    }
    exchange_.recorded();
}

void Player::refuseLogin(std::string_view condition) {
    openUnlessOpen();
    const auto space = condition == "missing-username" ? " xmlns='google:auth'" : "";
    send("<failure xmlns='" + sasl + "'><" + std::string(condition) + space + "/></failure>");
}

void Player::endStream() {
    openUnlessOpen();
    send("</stream:stream>");
    // Orders keep their sequence, so the closing tag is written before the line ends.
    tell([](Line& line) { line.end(Line::End::Polite); });
}

void Player::endWithError(std::string_view condition, std::string_view text) {
    const std::string space = " xmlns='urn:ietf:params:xml:ns:xmpp-streams'";
    openUnlessOpen();
    send("<stream:error><" + std::string(condition) + space + "/>" +
         (text.empty() ? "" : "<text" + space + ">" + escape(text) + "</text>") + "</stream:error>");
    endStream();
}

void Player::drop() {
    tell([](Line& line) { line.end(Line::End::Cut); });
}

void Player::reset() {
    tell([](Line& line) { line.end(Line::End::Reset); });
}

void Player::dropAfter(std::size_t bytes) {
    tell([bytes](Line& line) { line.cutAfter(bytes); });
}

void Player::fallSilent() {
    // Travels through the same queue as the output, so text that was sent earlier is still
    // written.
    tell([](Line& line) { line.mute(); });
    const std::lock_guard lock(exchange_.mutex());
    silent_ = true;
}

// The following functions run on the server's thread.
std::vector<Element> Player::hear(std::string_view text, bool encrypted) {
    const std::lock_guard lock(exchange_.mutex());
    encrypted_ = encrypted;
    auto stanzas = reader_.feed(text);
    // Removes the replies to pings before anything is recorded, so that neither the record nor the
    // returned list shows them. The number removed lowers the count for which catchUp() waits.
    catch_ups_open_ -= std::erase_if(
        stanzas, [](const Element& stanza) { return stanza.isReply() && stanza.attribute("id") == catch_up_id; });
    for (const auto& stanza : stanzas) heard_.push_back({stanza});
    exchange_.recorded();
    return stanzas;
}

std::vector<Player::Order> Player::takeOrders() {
    const std::lock_guard lock(exchange_.mutex());
    // Leaves an empty queue behind, so each order is handed out once, and the caller can run the
    // orders without the mutex. This matters because an order may call functions that lock it.
    return std::exchange(orders_, {});
}

void Player::setGone() {
    const std::lock_guard lock(exchange_.mutex());
    gone_ = true;
    // Orders that were not collected yet can no longer be carried out, and tell() accepts no new
    // ones from here on.
    orders_.clear();
    exchange_.recorded();
}

}  // namespace practice
