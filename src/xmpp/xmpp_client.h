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

// One login's connection to the game server, and the parent of every task that talks over it. It belongs to its
// runner, works on the XMPP thread only, and is deleted soon after it has signalled STATE_CLOSED.
class XmppClient final : public talk_base::Task, public sigslot::has_slots<> {
public:
    static constexpr int kCode = 0x366C1E47;  // finds the client from any task below it, see Task::GetParent

    explicit XmppClient(talk_base::TaskParent* parent);
    ~XmppClient() override;

    // Prepares a login; starting the task begins it.
    XmppResult Connect(const XmppClientSettings& settings, const std::string& language,
                       std::unique_ptr<AsyncSocket> socket);
    XmppResult Disconnect();

    XmppEngine::State GetState() const;
    XmppEngine::Error GetError(int* subcode) const;
    const XmlElement* GetStreamError() const;
    Jid jid() const;  // as the server gave it; empty until then

    std::string NextId();
    XmppResult SendStanza(const XmlElement& stanza);
    XmppResult AddXmppTask(XmppTask* task, XmppEngine::HandlerLevel level);
    XmppResult RemoveXmppTask(XmppTask* task);
    XmppEngine* engine() const;

    talk_base::Task* GetParent(int code) override;

    // Every state of the engine; closed just once, also when there never was a connection.
    sigslot::signal<XmppEngine::State> SignalClientState;
    sigslot::signal<const char*, std::size_t> SignalLogInput;
    sigslot::signal<const char*, std::size_t> SignalLogOutput;  // holds the password when it is the login
    sigslot::signal<> SignalDisconnected;

protected:
    int ProcessStart() override;
    int ProcessResponse() override;

private:
    class Private;

    std::unique_ptr<Private> d_;

public:  // Spare: nothing calls these.
    XmppResult SendRaw(std::string_view text);
    // As the settings had them at Connect.
    const std::string& appName() const;
    const std::string& appVersion() const;
    const std::string& platform() const;
    XmppResult SendStanzaError(const XmlElement& stanza, XmppStanzaError condition, std::string_view text);
};

}  // namespace buzz
