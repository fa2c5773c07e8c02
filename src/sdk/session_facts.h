#pragma once

#include <functional>
#include <string>

namespace quobi {

enum class LoginType { None, Guest, Facebook, Google };

const char* getLoginTypeValue(LoginType type);  // "none", "guest", ...

// What reports say about the player's login. The session fills it in, and takes its functions back when it ends;
// without a session nobody is logged in. Main thread only.
struct SessionFacts {
    std::function<bool()> IsLoggedIn = [] { return false; };
    std::function<std::string()> getUserID = [] { return std::string(); };  // the node of the own JID
    std::function<std::string()> getToken = [] { return std::string(); };   // the password of the login
    std::function<LoginType()> getLoginType = [] { return LoginType::None; };
};

SessionFacts& sessionFacts();

}  // namespace quobi
