#include "xmpp/presence_out_task.h"

#include <ctime>
#include <utility>

#include "xmpp/constants.h"

namespace buzz {

namespace {

// Identifies the client software for other clients that query its capabilities.
constexpr std::string_view kCapabilitiesNode = "http://quiz.example/caps";

std::unique_ptr<XmlElement> MakePresence(const Jid& to, std::string_view type) {
    auto presence = std::make_unique<XmlElement>(QN_PRESENCE);
    if (to.IsValid()) presence->SetAttr(QN_TO, to.Str());
    if (!type.empty()) presence->SetAttr(QN_TYPE, type);
    return presence;
}

std::string_view ShowText(Status::Show show) {
    switch (show) {
        case Status::SHOW_XA:
            return STR_SHOW_XA;
        case Status::SHOW_DND:
            return STR_SHOW_DND;
        case Status::SHOW_CHAT:
            return STR_SHOW_CHAT;
        default:
            return STR_SHOW_AWAY;
    }
}

void AddCapabilities(XmlElement& presence, const Status& status) {
    std::string extensions;
    if (status.has_voice_capability) extensions += "voice-v1";
    if (status.has_private_chat_room_capability) extensions += " pmuc-v1";
    if (status.has_video_capability) extensions += " video-v1";
    if (status.has_camera_capability) extensions += " camera-v1";
    XmlElement& capabilities = presence.AddElement(QN_CAPS_C).DeclareNamespace();
    capabilities.SetAttr(QN_NODE, kCapabilitiesNode);
    capabilities.SetAttr(QN_VER, status.version);
    capabilities.SetAttr(QN_EXT, extensions);
}

std::string TimeStamp() {
    const std::time_t now = std::time(nullptr);
    std::tm utc{};
    gmtime_r(&now, &utc);
    char text[32];
    std::strftime(text, sizeof(text), "%Y%m%dT%H:%M:%S", &utc);
    return text;
}

std::unique_ptr<XmlElement> TranslateStatus(const Status& status, const Jid& to = JID_EMPTY) {
    auto presence = MakePresence(to, status.is_available ? std::string_view() : STR_UNAVAILABLE);
    if (!status.is_available) return presence;
    if (status.show != Status::SHOW_OFFLINE && status.show != Status::SHOW_ONLINE) {
        presence->AddElement(QN_SHOW, ShowText(status.show));
    }
    presence->AddElement(QN_STATUS, status.status);
    if (!status.nick.empty()) presence->AddElement(QN_NICK, status.nick);
    presence->AddElement(QN_PRIORITY, std::to_string(status.priority));
    if (status.are_capabilities_known && status.is_google_client) AddCapabilities(*presence, status);
    presence->AddElement(kQnDelayX).DeclareNamespace().SetAttr(kQnStamp, TimeStamp());
    return presence;
}

}  // namespace

XmppResult PresenceOutTask::Send(const Status& status) { return SetStanza(TranslateStatus(status), STATE_START); }

XmppResult PresenceOutTask::SendDirected(const Jid& jid, const Status& status) {
    return SetStanza(TranslateStatus(status, jid), STATE_START);
}

XmppResult PresenceOutTask::SendProbe(const Jid& jid) { return SetStanza(MakePresence(jid, "probe"), STATE_START); }

XmppResult PresenceOutTask::SendHash(const std::string& avatar_hash, const Status& status) {
    auto presence = TranslateStatus(status);
    presence->AddElement(kQnVCardX).DeclareNamespace().AddElement(kQnVCardPhoto, avatar_hash);
    return SetStanza(std::move(presence));
}

XmppResult PresenceOutTask::SendSubscribe(const Jid& jid, bool subscribe) {
    return SetStanza(MakePresence(jid, subscribe ? STR_SUBSCRIBE : STR_UNSUBSCRIBE));
}

XmppResult PresenceOutTask::SendSubscribed(const Jid& jid, bool subscribed) {
    return SetStanza(MakePresence(jid.BareJid(), subscribed ? STR_SUBSCRIBED : STR_UNSUBSCRIBED));
}

XmppResult PresenceOutTask::SendJoinRoom(const Jid& room) {
    auto presence = MakePresence(room, {});
    presence->AddElement(QN_MUC_X);
    return SetStanza(std::move(presence));
}

XmppResult PresenceOutTask::SendRejoinRoom(const Jid& room, const std::string& seconds) {
    auto presence = MakePresence(room, {});
    presence->AddElement(QN_MUC_X).AddElement(QN_HISTORY).SetAttr(QN_SECONDS, seconds);
    return SetStanza(std::move(presence));
}

XmppResult PresenceOutTask::SendLeaveRoom(const Jid& room) { return SetStanza(MakePresence(room, STR_UNAVAILABLE)); }

}  // namespace buzz
