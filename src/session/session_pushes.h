#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "protocol/xmpp_listener_task.h"

// Pushes from the server that the session itself handles. The session starts all these listeners at each login.

struct DeeplinkData {
    std::string link;
};

struct FriendInfo {
    std::string name;
    std::string fb_id;  // the player's id
    std::string jabber_id;
    std::string vcard;
    std::string status;
    std::string money;
    bool has_no_vcard = false;
};

struct FriendInfoStrct {
    std::vector<FriendInfo> friends;
    bool end = false;  // true in the last part of the list
};

struct AdminMessageInfo {
    std::string type;
    std::string heading;
    std::string subheading;
    std::string positivebtn;
    std::string negativebtn;
    std::string message;
    std::string offer;
    std::string action_url;
    int today = 0;  // the current day of the loyalty bonus
    std::int64_t time_left = 0;
    std::map<int, std::int64_t> loyalty_bonus;  // amounts by day
};

namespace talk_common {

class ProcessDeeplinkTask : public buzz::XmppListenerTask<DeeplinkData> {
public:
    ProcessDeeplinkTask() : XmppListenerTask("quobi:game:deeplink") {}

private:
    DeeplinkData ExtractFromPacket(const buzz::XmlElement& iq) override;
};

class GameAdminMessageListenerTask : public buzz::XmppListenerTask<AdminMessageInfo> {
public:
    GameAdminMessageListenerTask() : XmppListenerTask("quobi:game:adminmessage1") {}

private:
    AdminMessageInfo ExtractFromPacket(const buzz::XmlElement& iq) override;
};

}  // namespace talk_common

namespace buzz {

class FriendsInfoTask : public XmppListenerTask<FriendInfoStrct> {
public:
    FriendsInfoTask() : XmppListenerTask(NS_QUOBI_FRIENDS) {}

private:
    FriendInfoStrct ExtractFromPacket(const XmlElement& iq) override;
};

// Receives a text that the player should post on Facebook.
class GameFBPostListenerTask : public XmppListenerTask<std::string> {
public:
    GameFBPostListenerTask() : XmppListenerTask("game:iq:fbpost") {}

private:
    std::string ExtractFromPacket(const XmlElement& iq) override;
};

}  // namespace buzz
