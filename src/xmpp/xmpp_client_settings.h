#pragma once

#include <string>
#include <string_view>

#include "platform/device/location.h"
#include "talk/crypt_string.h"
#include "talk/socket_address.h"

namespace buzz {

// The account that logs in.
struct XmppUserSettings {
    std::string user;  // the node of its JID
    std::string host;  // the domain of its JID
    talk_base::CryptString password;
    std::string resource;
    bool use_tls = false;
    bool allow_plain = false;

public:  // Spare: nothing calls these.
    // The user name becomes the MD5 digest of the text.
    void set_user_MD5(std::string_view text);
    std::string auth_cookie;  // of a pre-authenticator
};

// Everything about a login. The session fills it in between logins; while one runs, the XMPP thread reads it.
struct XmppClientSettings : XmppUserSettings {
    talk_base::SocketAddress server;
    std::string game_server;  // the domain that game requests are addressed to

    std::string app_version;
    std::string platform;
    std::string language = "english";
    std::string store_key;  // the store's public key, which verifies purchases

    std::string app_name;

public:  // Spare: nothing reads these.
    std::string notify_url;
    std::string network_type;
    LocationStruct location;
};

}  // namespace buzz
