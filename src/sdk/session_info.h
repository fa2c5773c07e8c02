#pragma once

#include <functional>
#include <string>

namespace quobi {

enum class LoginType { None, Guest, Facebook, Google };

const char* getLoginTypeValue(LoginType type);  // returns "none", "guest", "facebook" or "google"

// Information about the player's login for analytics and install reports. The session sets these functions in its
// constructor and resets them in its destructor. By default, no player is logged in. Main thread only.
struct SessionInfo {
    std::function<bool()> IsLoggedIn = [] { return false; };
    std::function<std::string()> getUserID = [] { return std::string(); };  // user name in the player's JID
    std::function<std::string()> getToken = [] { return std::string(); };   // password of the login
    std::function<LoginType()> getLoginType = [] { return LoginType::None; };
};

SessionInfo& sessionInfo();

}  // namespace quobi
