#pragma once

#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "platform/main_thread_link.h"
#include "session/chat_tasks.h"
#include "session/session_pushes.h"
#include "session/vcard_request.h"
#include "talk/sigslot.h"

// What the session itself asks of the server and hears from it, beside the game's own messages: chat, players' cards,
// friends, the push token. The part of CJabber that says what may be asked and who hears of it.
//
// All calls and signals are on the main thread; signals come in a later frame. Without a login a call does nothing, and
// no signal follows.
class SessionMessages : public sigslot::has_slots<> {
public:
    void SendMessageW(const buzz::Jid& to, const std::string& body);
    void GetVcardInfo(VCardInfoStrt card);
    void SetVCard(VCardInfoStrt card);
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
    // Runs the job on the XMPP thread. False when nobody is logged in: the job is dropped.
    virtual bool StartNotifierTask(std::function<void()> job) = 0;
    virtual buzz::Jid getGameServer() const = 0;

    // For each login, on the XMPP thread.
    void StartListeners();

    const quobi::MainThreadLink main_thread_;

private:
    using SendCard = buzz::XmppResult (buzz::GetVcardInfoTask::*)(VCardInfoStrt card, const buzz::Jid& to);
    void AskForCard(SendCard send, VCardInfoStrt card);

    void OnMessageReceived(const buzz::Jid& from, const std::string& text, MessageReceivedType type, bool delayed) {
        Relay(SignalMessageReceived, from, text, type, delayed);
    }
    void OnSetPushTokenSuccess() { Relay(SignalPushTokenSet); }
    void OnSetPushTokenError() { Relay(SignalPushTokenError); }
    void OnFriendsList(const FriendInfoStrct& push);

    // Emits the signal on the main thread.
    template <class... Arguments>
    void Relay(const sigslot::signal<Arguments...>& signal,
               std::type_identity_t<std::decay_t<Arguments>>... arguments) const {
        main_thread_.post([&signal, ... arguments = std::move(arguments)] { signal(arguments...); });
    }
};
