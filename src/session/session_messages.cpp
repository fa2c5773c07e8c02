/*
 * Carries the session's requests and pushes between the main thread and the XMPP thread. A request
 * is wrapped in a job that creates, fills in and starts its task on the XMPP thread, so the job
 * holds copies of its arguments. Replies and pushes come back through main_thread_ and end in
 * signals or singletons. The push handlers are registered once, in the constructor, while
 * StartListeners() creates new listener tasks at each login.
 */
#include "session/session_messages.h"

#include <utility>

#include "platform/device/device_helper.h"
#include "protocol/account/analytics_pushes.h"
#include "protocol/login_context.h"
#include "sdk/analytics_handler.h"
#include "session/push_token_request.h"
#include "session/request.h"

SessionMessages::SessionMessages(buzz::XmppClientSettings& settings) : settings_(settings) {
    push_handlers_.on<talk_common::ProcessDeeplinkTask>([](const DeeplinkData& push) {
        auto* device = quobi::DeviceHelper::getInstance();
        device->onMessageFromIntentRecieved(device->getKeyValueFromUrl(push.link));
    });
    push_handlers_.on<buzz::FriendsInfoTask>(
        [this](const FriendInfoStrct& push) { SignalFriendsList(push.friends, push.end); });
    // std::ref makes the handler emit the member itself, including slots connected later, and not
    // a copy made here.
    push_handlers_.on<talk_common::GameAdminMessageListenerTask>(std::ref(SignalAdminMessage));
    push_handlers_.on<buzz::GameFBPostListenerTask>(std::ref(SignalFBPostReceived));
    push_handlers_.on<talk_common::AnalyticsParameterTask>([](std::unique_ptr<AnalyticsParameter> push) {
        quobi::AnalyticsHandler::getInstance()->setParamsFromServer(std::move(push));
    });
}

buzz::XmppClient* SessionMessages::getXmppClient() { return buzz::login_context().client; }

void SessionMessages::SendMessageW(const buzz::Jid& to, const std::string& body) {
    // The bare address has no resource: "ann@host/phone" becomes "ann@host".
    StartNotifierTask([to = to.BareJid(), body] {
        auto* message = new buzz::MessageOutTask(getXmppClient());
        message->Send(to, body);
        message->Start();
    });
}

void SessionMessages::GetVcardInfo(VCardInfoStrt card) {
    StartNotifierTask(MakeRequestJob<buzz::GetVcardInfoTask>(
        [card = std::move(card)](auto& task, const buzz::Jid& game_server) { task.SendGetVcard(card, game_server); },
        main_thread_.bindToOwner([this](bool ok, std::unique_ptr<VCardInfoStrt> reply) { OnVCardReply(ok, *reply); })));
}

void SessionMessages::SetVCard(VCardInfoStrt card) {
    own_vcard_request_ = RequestUntilAccepted<buzz::GetVcardInfoTask>(
        [card = std::move(card)](auto& task, const buzz::Jid& game_server) { task.SendSetVcard(card, game_server); },
        [this](bool ok, VCardInfoStrt& reply) {
            OnVCardReply(ok, reply);
            return ok;
        });
}

void SessionMessages::SetPushToken(const std::string& token) {
    const bool sent = StartNotifierTask([this, token] {
        auto* request = new buzz::SetPushTokenTask;
        request->callback = main_thread_.bindToOwner([this](bool ok, auto) {
            if (ok) {
                OnSetPushTokenSuccess();
            } else {
                OnSetPushTokenError();
            }
        });
        // Without this flag, a missing reply would end the login.
        request->keeps_login_without_reply = true;
        // Must come before Start(), because it refuses a task that has left STATE_INIT.
        request->SendSetPushToken(token);
        request->Start();
    });
    // `sent` only tells that the job was accepted, not that the server has stored the token.
    if (sent) quobi::AnalyticsHandler::getInstance()->onPushTokenReceived(token);
}

void SessionMessages::StartListeners() {
    push_handlers_.StartListeners(main_thread_);
    auto* chat = new buzz::MessagePushTask(getXmppClient());
    // Connected before Start(), so that no message arrives without a slot.
    chat->SignalChatMessage.connect(this, &SessionMessages::OnMessageReceived);
    chat->Start();
}
