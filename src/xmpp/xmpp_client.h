#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>

#include "talk/sigslot.h"
#include "talk/task.h"
#include "xmpp/async_socket.h"
#include "xmpp/xmpp_client_settings.h"
#include "xmpp/xmpp_engine.h"

namespace buzz {

class XmppTask;

// The connection of one login to the game server, and the parent of the tasks that use this connection. The task runner
// owns the client, and deletes it soon after the client has signalled STATE_CLOSED. Belongs to the XMPP thread, see
// XmppPump.
class XmppClient final : public talk_base::Task, public sigslot::has_slots<> {
public:
    static constexpr int kTaskCode = 0x366C1E47;  // Task::GetParent() finds the client by this code.

    explicit XmppClient(talk_base::TaskParent* parent);
    ~XmppClient() override;

    // Prepares a login. The login begins when this task is started.
    XmppResult Connect(const XmppClientSettings& settings, const std::string& language,
                       std::unique_ptr<AsyncSocket> socket);
    XmppResult Disconnect();

    XmppEngine::Error GetError(int* subcode) const;
    const XmlElement* GetStreamError() const;
    Jid jid() const;  // assigned by the server; empty before the login has succeeded

    std::string NextId();
    XmppResult SendStanza(const XmlElement& stanza);
    XmppResult AddXmppTask(XmppTask* task, XmppEngine::HandlerLevel level);
    XmppResult RemoveXmppTask(XmppTask* task);
    XmppEngine* engine() const;

    talk_base::Task* GetParent(int code) override;

    // Emitted when the state of the engine has changed. STATE_CLOSED is emitted only once, and also if the socket
    // cannot start to connect.
    sigslot::signal<XmppEngine::State> SignalClientState;
    sigslot::signal<const char*, std::size_t> SignalLogInput;
    sigslot::signal<const char*, std::size_t> SignalLogOutput;  // The output of a login contains the password.
    sigslot::signal<> SignalDisconnected;

protected:
    int ProcessStart() override;
    int ProcessResponse() override;

private:
    class Private;

    std::unique_ptr<Private> d_;

public:  // The rest of this class is unused so far, but kept for later features.
    XmppEngine::State GetState() const;
    XmppResult SendRaw(std::string_view text);
    // The following three functions return settings that were passed to Connect().
    const std::string& appName() const;
    const std::string& appVersion() const;
    const std::string& platform() const;
    XmppResult SendStanzaError(const XmlElement& stanza, XmppStanzaError condition, std::string_view text);
};

}  // namespace buzz
