#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "practice/game_records.h"
#include "practice/state/account.h"
#include "practice/state/random_source.h"
#include "practice/state/scheduler.h"
#include "practice/state/xml.h"

namespace practice {

class ClientConnection;

// Finds the current connection of a person, and sends messages over it. Messages to robots and to people who are
// offline are dropped.
class ConnectionRegistry {
public:
    ConnectionRegistry(Scheduler& scheduler, const ServerVariant& variant) : scheduler_(scheduler), variant_(variant) {}

    // Sets the person's connection, and closes the earlier one. Returns false if the person already uses this
    // connection.
    bool registerConnection(const Account& person, ClientConnection& connection);
    bool isOnline(const Account& account) const { return connectionOf(account) != nullptr; }
    void disconnect(const Account& person);
    // Ends the stream as if the person had logged in on another device.
    void endStreamWithConflictError(const Account& person);
    std::vector<ClientConnection*> activeConnections() const;
    void removeClosedConnections();  // Call this before Server deletes them.

    void push(const Account& to, const Xml& query, std::string_view from = game_domain);
    // `send_reply` sends a reply from the address `sender`.
    void sendReply(std::string_view sender, std::function<void()> send_reply);
    std::string markupOf(const Xml& query) const;  // as this server writes it
    void sendChatMessage(const Account& to, std::string_view from, std::string_view text);
    const std::vector<std::string>& sentPushes() const { return sent_pushes_; }
    // Deletes the record of pushes, and the stanzas that open connections have received, except the login stanza.
    void clearRecordedMessages();

    // Gives each sender a random delay of up to `max_delay`. The messages of one sender keep their order.
    void setMessageDelays(Millis max_delay, std::uint64_t seed);
    int delayedMessageCount() const { return delayed_message_count_; }

private:
    struct SenderDelay {
        Millis delay = 0;
        Millis last_delivery_time = 0;
    };

    ClientConnection* connectionOf(const Account& account) const;
    void sendAfterSenderDelay(std::string_view sender, std::function<void()> send_message);

    Scheduler& scheduler_;
    const ServerVariant& variant_;
    std::map<std::string, ClientConnection*> connections_;           // Server owns the connections.
    std::map<std::string, SenderDelay, std::less<>> sender_delays_;  // by sender; empty until delays are set
    Millis max_delay_ = 0;
    RandomSource random_{0};
    int delayed_message_count_ = 0;
    std::vector<std::string> sent_pushes_;
};

}  // namespace practice
