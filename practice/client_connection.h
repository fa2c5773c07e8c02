#pragma once

#include <atomic>
#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "practice/client_socket.h"
#include "practice/element.h"
#include "practice/thread_sync.h"

namespace practice {

// The data that a client sends to log in.
struct Login {
    std::string user, password, domain, resource, version, platform, language;
};

// The connection to one client. Records the stanzas that the client sends, and sends replies and other messages in the
// order of the calls. The server keeps this object after the end of the connection, so a test can also examine a closed
// connection. All functions can be called on any thread. The expect functions wait, and throw ExpectationFailure if the
// expected event does not happen in time. A handler must not wait, because it runs on the server's thread.
class ClientConnection {
public:
    explicit ClientConnection(ThreadSync& thread_sync) : thread_sync_(thread_sync) {}

    // --- Messages from the client, and the state of the connection

    Login login();
    // Returns the oldest stanza with this topic that no expect function has returned yet. See Element::hasTopic().
    Element expectStanza(std::string_view topic);
    // Returns the client's reply to a push, either a result or an error.
    Element expectReply(std::string_view push_id);
    void expectAcknowledgement(std::string_view push_id);
    // Waits until the connection is closed, either by the client or by the server.
    void expectDisconnect();
    // Waits until the client has read everything that was sent to it. Stops waiting if the connection ends, and does
    // not wait after stopSending(). To find out what the client has read, pings it. The reply to the ping is not
    // recorded as a stanza.
    void waitUntilClientHasReadAllMessages();

    // Returns the stanzas received so far, without waiting. To check that the client has not sent a stanza, first push
    // something and wait for the acknowledgement. Everything that the client sent earlier has then arrived.
    std::vector<Element> receivedStanzas(std::string_view topic) const;
    std::string receivedText() const;  // decrypted; without the part that clearReceivedStanzas() has removed
    std::string jid() const;           // empty until the login is accepted
    bool isEncrypted() const;
    bool isDisconnected() const;
    bool hasClientEndedStream() const;
    void clearReceivedStanzas();  // Keeps the login stanza.

    // --- Messages to the client

    // answer() sends a reply of type "result", and refuse() a reply of type "error". If `from` is empty, the reply
    // comes from the address to which the client sent the request.
    void answer(const Element& request, std::string_view payload = "", std::string_view from = "");
    void refuse(const Element& request, std::string_view payload = "", std::string_view from = "");
    // Sends an iq of type "set" with this payload. Returns the id that expectAcknowledgement() needs.
    std::string push(std::string_view payload, std::string_view from = "");
    // Sends any text, even if it is not well-formed XML.
    void send(std::string_view text);

    // acceptLogin() and refuseLogin() call openStream() first if the stream is not open yet.
    void openStream(std::string_view header = "");  // An empty text means the standard header.
    // If `jid` is nullopt, creates a full JID from the login data. If `jid` is empty, the reply contains no JID.
    void acceptLogin(std::optional<std::string> jid = {});
    void refuseLogin(std::string_view condition = "not-authorized");

    // Simulates a slow connection: sends only this number of further bytes, until the next call. The rest of the output
    // waits. With TLS, this may be a part of a TLS record.
    void limitOutput(std::size_t byte_count);

    // --- Ending the connection, or only the server's output

    void endStream();
    void endStreamWithError(std::string_view condition, std::string_view text = "");
    void disconnect();  // Does not end the XMPP stream first.
    void disconnectWithTcpReset();
    // Closes the connection after the server has sent this number of further bytes, even within a message or a TLS
    // handshake.
    void disconnectAfterBytes(std::size_t byte_count);
    // Keeps the connection open and continues to read from the client, but sends nothing more.
    void stopSending();

private:
    friend class Server;
    using SocketAction = std::function<void(ClientSocket&)>;

    // Called on the server's thread.
    std::vector<Element> parseReceivedText(std::string_view text, bool is_encrypted);
    std::vector<SocketAction> dequeueActions();
    void markAsDisconnected();

    void enqueueAction(SocketAction action);
    void openStreamIfNeeded();
    void sendReply(const Element& request, std::string_view type, std::string_view payload, std::string_view from);
    // Waits until `condition` returns true. Throws ExpectationFailure after the timeout, or if the connection is closed
    // first.
    void waitUntil(ThreadSync::Lock& lock, std::string_view description, const std::function<bool()>& condition);
    Element waitForStanza(std::string_view description, const std::function<bool(const Element&)>& condition);
    std::string describeReceivedStanzas() const;

    struct ReceivedStanza {
        Element stanza;
        bool is_consumed_by_test = false;
    };

    ThreadSync& thread_sync_;
    std::atomic<int> sent_push_count_ = 0;
    std::atomic<bool> is_stream_open_ = false;

    // Protected by the mutex of `thread_sync_`.
    StreamReader stream_reader_;
    std::deque<ReceivedStanza> received_stanzas_;
    std::vector<SocketAction> pending_actions_;
    std::string jid_;
    int unanswered_ping_count_ = 0;
    bool has_stopped_sending_ = false;
    bool is_logged_in_ = false;
    bool is_encrypted_ = false;
    bool is_disconnected_ = false;
    bool is_claimed_by_test_ = false;
};

// Returns the XML text of a stanza. For a login, returns a description without the password.
std::string describeForLog(const Element& stanza);

}  // namespace practice
