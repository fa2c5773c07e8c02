#pragma once

#include <string>
#include <string_view>

#include "platform/device/location.h"
#include "talk/crypt_string.h"
#include "talk/socket_address.h"

namespace buzz {

// The settings of the account that logs in.
struct XmppUserSettings {
    std::string user;  // the node of the JID
    std::string host;  // the domain of the JID
    talk_base::CryptString password;
    std::string resource;
    bool use_tls = false;
    bool allow_unencrypted_login = false;

public:  // The rest of this class is unused so far, but kept for later features.
    // Sets the user name to the MD5 digest of the text.
    void set_user_MD5(std::string_view text);
    std::string auth_cookie;  // issued by a pre-authenticator
};

// All settings of a login. During the login, the XMPP thread uses its own copy.
struct XmppClientSettings : XmppUserSettings {
    talk_base::SocketAddress server;
    std::string game_server;  // the domain that handles most requests

    std::string app_version;
    std::string platform;
    std::string language = "english";
    std::string store_public_key;  // verifies purchases

    std::string app_name;

public:  // The rest of this class is unused so far, but kept for later features.
    std::string notify_url;
    std::string network_type;
    LocationStruct location;
};

}  // namespace buzz
