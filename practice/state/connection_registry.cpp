/*
 * Maps each person to one connection and sends pushes, replies and chat messages through a queue
 * for each sender. A message is sent at once or handed to the scheduler, depending on the delay of
 * its sender. The variant can also hold back replies so that pushes overtake them. Connections are
 * held as plain pointers, so closed ones must be removed here before their owner deletes them.
 */
#include "practice/state/connection_registry.h"

#include <algorithm>
#include <utility>

#include "practice/client_connection.h"

namespace practice {
namespace {

// The delay of replies that follow the pushes.
constexpr Millis reply_delay = seconds(0.1);

}  // namespace

bool ConnectionRegistry::registerConnection(const Account& person, ClientConnection& connection) {
    // Without this check, a repeated registration would end the very stream that it came from.
    if (const auto known = connections_.find(person.id); known != connections_.end() && known->second == &connection)
        return false;
    // Must come before the new entry is stored, since the lookup would otherwise find the new
    // connection and end that one.
    endStreamWithConflictError(person);
    connections_[person.id] = &connection;
    return true;
}

void ConnectionRegistry::endStreamWithConflictError(const Account& person) {
    if (const auto connection = connectionOf(person)) connection->endStreamWithError("conflict");
}

void ConnectionRegistry::disconnect(const Account& person) {
    if (const auto connection = connectionOf(person)) connection->disconnect();
}

std::vector<ClientConnection*> ConnectionRegistry::activeConnections() const {
    std::vector<ClientConnection*> active;
    for (const auto& [id, connection] : connections_) {
        if (!connection->isDisconnected()) active.push_back(connection);
    }
    return active;
}

void ConnectionRegistry::removeClosedConnections() {
    // Asks each connection for its state, so the connections must still exist at this point.
    std::erase_if(connections_, [](const auto& entry) { return entry.second->isDisconnected(); });
}

void ConnectionRegistry::push(const Account& to, const Xml& query, std::string_view from) {
    const auto connection = connectionOf(to);
    if (!connection) return;
    // The push is recorded now and not on delivery, so the record follows the order of the calls
    // even if senders have different delays. The lambda keeps its own copy of the markup, because
    // the record can be cleared earlier.
    sendAfterSenderDelay(from, [connection, markup = sent_pushes_.emplace_back(markupOf(query)),
                                from = std::string(from)] { connection->push(markup, from); });
}

void ConnectionRegistry::sendReply(std::string_view sender, std::function<void()> send_reply) {
    if (!variant_.replies_after_pushes) return sendAfterSenderDelay(sender, std::move(send_reply));
    // The reply joins the sender's queue only after this wait, so pushes that the same sender
    // issues in the meantime go first.
    scheduler_.runAfter(reply_delay, [this, sender = std::string(sender), send_reply = std::move(send_reply)] {
        sendAfterSenderDelay(sender, send_reply);
    });
}

std::string ConnectionRegistry::markupOf(const Xml& query) const {
    return variant_.omits_empty_elements ? removeEmptyElements(query.markup()) : query.markup();
}

void ConnectionRegistry::sendChatMessage(const Account& to, std::string_view from, std::string_view text) {
    const auto connection = connectionOf(to);
    if (!connection) return;
    const auto message =
        makeElement("message", {{"body", text}}).set("type", "chat").set("from", from).set("to", to.id);
    // Drops the part after the slash, so "table@host/ann" and "table@host/bob" share the queue of
    // "table@host" and their messages keep their order.
    sendAfterSenderDelay(from.substr(0, from.find('/')),
                         [connection, markup = message.markup()] { connection->send(markup); });
}

void ConnectionRegistry::clearRecordedMessages() {
    sent_pushes_.clear();
    for (const auto connection : activeConnections()) connection->clearReceivedStanzas();
}

void ConnectionRegistry::setMessageDelays(Millis max_delay, std::uint64_t seed) {
    max_delay_ = max_delay;
    random_ = RandomSource(seed);
    // Senders that are already known get a new delay but keep their last delivery time, so later
    // messages cannot overtake waiting ones. Other senders get a delay with their first message.
    for (auto& [sender, sender_delay] : sender_delays_) sender_delay.delay = random_.between(0, max_delay);
}

void ConnectionRegistry::sendAfterSenderDelay(std::string_view sender, std::function<void()> send_message) {
    auto found = sender_delays_.find(sender);
    if (found == sender_delays_.end()) {
        if (max_delay_ == 0) return send_message();
        found = sender_delays_.emplace(sender, SenderDelay{random_.between(0, max_delay_)}).first;
    }
    auto& sender_delay = found->second;
    const auto now = scheduler_.now();
    // If the last delivery time equals `now`, a message may still be waiting for this very moment,
    // so the new one must queue behind it.
    if (sender_delay.delay == 0 && sender_delay.last_delivery_time < now) return send_message();
    // Never earlier than the previous message. If one is due at 1300 and the delay then drops to
    // 50, a message sent at 1100 is also due at 1300, not at 1150. The scheduler must then run
    // tasks of equal time in the order they were added.
    sender_delay.last_delivery_time = std::max(sender_delay.last_delivery_time, now + sender_delay.delay);
    ++delayed_message_count_;
    scheduler_.runAfter(sender_delay.last_delivery_time - now, [this, send_message = std::move(send_message)] {
        --delayed_message_count_;
        send_message();
    });
}

ClientConnection* ConnectionRegistry::connectionOf(const Account& account) const {
    const auto found = connections_.find(account.id);
    // A closed connection can stay in the map until removeClosedConnections() runs, so it is
    // treated like a missing one.
    return found == connections_.end() || found->second->isDisconnected() ? nullptr : found->second;
}

}  // namespace practice
