#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/threads/main_thread_dispatcher.h"
#include "session/chat_tasks.h"
#include "session/persistent_request.h"
#include "session/push_handlers.h"
#include "session/session_pushes.h"
#include "session/vcard_request.h"
#include "talk/sigslot.h"
#include "xmpp/xmpp_client_settings.h"

// The requests and pushes of the session itself, such as chat messages, the cards of players, and the push token. Base
// class of CJabber. The other messages of the game are not part of this class.
//
// The functions are called on the main thread, unless a comment says otherwise. The signals are emitted on the main
// thread too, in a later frame. If no player is logged in, requests are dropped, except the request of SetVCard(),
// which is sent after the next login.
class SessionMessages : public sigslot::has_slots<> {
public:
    // Returns the client of the current login, which is the parent of all its tasks. XMPP thread only.
    static buzz::XmppClient* getXmppClient();

    // Returns the domain of the game server.
    buzz::Jid getGameServer() const { return buzz::Jid(settings_.game_server); }
    // Returns the handlers of all pushes, including the handlers that the session itself has registered.
    PushHandlers& push_handlers() { return push_handlers_; }

    void SendMessageW(const buzz::Jid& to, const std::string& body);
    void GetVcardInfo(VCardInfoStrt card);
    // Saves the player's own card on the server. Repeats the request until the server accepts it.
    void SetVCard(VCardInfoStrt card);
    void SetPushToken(const std::string& token);  // An empty token turns notifications off.
    // Does nothing so far.
    void performChatActionFor(const std::string& /*table*/, const std::string& /*player*/,
                              const std::string& /*"block" or "unblock"*/) {}

    sigslot::signal<const buzz::Jid& /*from*/, const std::string& /*text*/, MessageReceivedType, bool /*delayed*/>
        SignalMessageReceived;
    // Emitted after GetVcardInfo() or SetVCard() has succeeded.
    sigslot::signal<std::shared_ptr<VCardInfoStrt>> SignalVcardInfo;
    sigslot::signal<> SignalVcardInfoError;
    sigslot::signal<> SignalPushTokenSet;
    sigslot::signal<> SignalPushTokenError;
    sigslot::signal<const std::vector<FriendInfo>&, bool /*end*/> SignalFriendsList;
    sigslot::signal<const AdminMessageInfo&> SignalAdminMessage;
    sigslot::signal<const std::string& /*text to post*/> SignalFBPostReceived;

protected:
    explicit SessionMessages(buzz::XmppClientSettings& settings);

    // Runs the job on the XMPP thread. Returns false and drops the job if no player is logged in.
    virtual bool StartNotifierTask(std::function<void()> job) = 0;
    // Starts the listeners for pushes and chat messages. Called on the XMPP thread at each login.
    void StartListeners();

    buzz::XmppClientSettings& settings_;
    const quobi::MainThreadDispatcher main_thread_;

private:
    void OnMessageReceived(const buzz::Jid& from, const std::string& text, MessageReceivedType type, bool delayed) {
        main_thread_.emit(SignalMessageReceived, from, text, type, delayed);
    }
    void OnVCardReply(bool ok, VCardInfoStrt& reply) {
        if (ok) {
            SignalVcardInfo(std::make_shared<VCardInfoStrt>(std::move(reply)));
        } else {
            SignalVcardInfoError();
        }
    }
    void OnSetPushTokenSuccess() { main_thread_.emit(SignalPushTokenSet); }
    void OnSetPushTokenError() { main_thread_.emit(SignalPushTokenError); }

    PushHandlers push_handlers_;
    engine::Ref<PersistentRequest> own_vcard_request_;
};
