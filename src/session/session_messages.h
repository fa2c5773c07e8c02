#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/threads/main_thread_link.h"
#include "session/chat_tasks.h"
#include "session/insistence.h"
#include "session/push_table.h"
#include "session/session_pushes.h"
#include "session/vcard_request.h"
#include "talk/sigslot.h"
#include "xmpp/xmpp_client_settings.h"

// What the session itself asks of the server and hears from it, beside the game's own messages: chat, players' cards,
// friends, the push token. The part of CJabber that says what may be asked and who hears of it.
//
// All calls and signals are on the main thread; signals come in a later frame. Without a login a call does nothing, and
// no signal follows.
class SessionMessages : public sigslot::has_slots<> {
public:
    // The parent of the tasks of this login. For the XMPP thread only.
    static buzz::XmppClient* getXmppClient();

    // The domain that speaks for the game.
    buzz::Jid getGameServer() const { return buzz::Jid(settings_.game_server); }
    // Holds the session's own lines from the start.
    PushTable& pushes() { return pushes_; }

    void SendMessageW(const buzz::Jid& to, const std::string& body);
    void GetVcardInfo(VCardInfoStrt card);
    void SetVCard(VCardInfoStrt card);            // the player's own, until the server has taken it
    void SetPushToken(const std::string& token);  // "" for no notifications
    // The server knows no way to block a player, so nothing happens.
    void performChatActionFor(const std::string& /*table*/, const std::string& /*player*/,
                              const std::string& /*"block" or "unblock"*/) {}

    sigslot::signal<const buzz::Jid& /*from*/, const std::string& /*text*/, MessageReceivedType, bool /*delayed*/>
        SignalMessageReceived;
    sigslot::signal<std::shared_ptr<VCardInfoStrt>> SignalVcardInfo;  // what was asked, with the answer
    sigslot::signal<> SignalVcardInfoError;
    sigslot::signal<> SignalPushTokenSet;
    sigslot::signal<> SignalPushTokenError;
    sigslot::signal<const std::vector<FriendInfo>&, bool /*end*/> SignalFriendsList;
    sigslot::signal<const AdminMessageInfo&> SignalAdminMessage;
    sigslot::signal<const std::string& /*text to post*/> SignalFBPostReceived;

protected:
    explicit SessionMessages(buzz::XmppClientSettings& settings);

    // Runs the job on the XMPP thread. False when nobody is logged in: the job is dropped.
    virtual bool StartNotifierTask(std::function<void()> job) = 0;
    // For each login, on the XMPP thread.
    void StartListeners();

    buzz::XmppClientSettings& settings_;
    const quobi::MainThreadLink main_thread_;

private:
    void OnMessageReceived(const buzz::Jid& from, const std::string& text, MessageReceivedType type, bool delayed) {
        main_thread_.emit(SignalMessageReceived, from, text, type, delayed);
    }
    void OnCard(bool ok, VCardInfoStrt& answer) {
        ok ? SignalVcardInfo(std::make_shared<VCardInfoStrt>(std::move(answer))) : SignalVcardInfoError();
    }
    void OnSetPushTokenSuccess() { main_thread_.emit(SignalPushTokenSet); }
    void OnSetPushTokenError() { main_thread_.emit(SignalPushTokenError); }

    PushTable pushes_;
    engine::Ref<Insistence> own_card_;
};
