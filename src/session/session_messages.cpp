#include "session/session_messages.h"

#include <utility>

#include "platform/device/device_helper.h"
#include "protocol/task_session.h"
#include "sdk/analytics_handler.h"
#include "session/push_token_request.h"
#include "session/request.h"

buzz::XmppClient* SessionMessages::getXmppClient() { return buzz::task_session().client; }

void SessionMessages::SendMessageW(const buzz::Jid& to, const std::string& body) {
    StartNotifierTask([to = to.BareJid(), body] {
        auto* message = new buzz::MessageOutTask(getXmppClient());
        message->Send(to, body);
        message->Start();
    });
}

void SessionMessages::GetVcardInfo(VCardInfoStrt card) {
    StartNotifierTask(MakeRequest<buzz::GetVcardInfoTask>(
        [card = std::move(card)](auto& task, const buzz::Jid& game_server) { task.SendGetVcard(card, game_server); },
        main_thread_.guard([this](bool ok, std::unique_ptr<VCardInfoStrt> answer) { OnCard(ok, *answer); })));
}

void SessionMessages::SetVCard(VCardInfoStrt card) {
    own_card_ = Insist<buzz::GetVcardInfoTask>(
        [card = std::move(card)](auto& task, const buzz::Jid& game_server) { task.SendSetVcard(card, game_server); },
        [this](bool ok, VCardInfoStrt& answer) {
            OnCard(ok, answer);
            return ok;
        });
}

void SessionMessages::SetPushToken(const std::string& token) {
    const bool sent = StartNotifierTask([this, token] {
        auto* request = new buzz::SetPushTokenTask;
        request->callback =
            main_thread_.guard([this](bool ok, auto) { ok ? OnSetPushTokenSuccess() : OnSetPushTokenError(); });
        request->is_asked_again = true;  // by each login
        request->SendSetPushToken(token);
        request->Start();
    });
    if (sent) quobi::AnalyticsHandler::getInstance()->onPushTokenReceived(token);
}

void SessionMessages::StartListeners() {
    auto* links = new talk_common::ProcessDeeplinkTask;
    links->callback = [](std::unique_ptr<DeeplinkData> push) {
        auto* device = quobi::DeviceHelper::getInstance();
        device->onMessageFromIntentRecieved(device->getKeyValueFromUrl(push->link));
    };
    links->Start();

    auto* friends = new buzz::FriendsInfoTask;
    friends->callback = main_thread_.guard(
        [this](std::unique_ptr<FriendInfoStrct> push) { SignalFriendsList(push->friends, push->end); });
    friends->Start();

    auto* admin = new talk_common::GameAdminMessageListenerTask;
    admin->callback = main_thread_.guard([this](std::unique_ptr<AdminMessageInfo> push) { SignalAdminMessage(*push); });
    admin->Start();

    auto* posts = new buzz::GameFBPostListenerTask;
    posts->callback = main_thread_.guard([this](std::unique_ptr<std::string> push) { SignalFBPostReceived(*push); });
    posts->Start();

    auto* chat = new buzz::MessagePushTask(getXmppClient());
    chat->SignalChatMessage.connect(this, &SessionMessages::OnMessageReceived);
    chat->Start();
}
