#pragma once

#include <deque>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "java/java_values.h"

// Signs the player in to Facebook and calls its Graph API. There is no real service here: the login fails and all
// replies are empty, unless a test sets other results. Main thread only. Results are delivered in a later frame.
namespace engine {

class FacebookAgent {
public:
    // `code` is 0 for success. `text` is the reply to callGraph(), and empty after login().
    using Result = std::function<void(int code, const std::string& text)>;

    struct Account {
        std::string access_token;
        std::string user_id;
    };

    struct Request {
        std::string path;
        std::string method;
        TextMap parameters;
    };

    static FacebookAgent& instance();

    // `permissions` is a list that is separated by commas.
    void login(const std::string& permissions, Result result);
    void logout() { account_ = {}; }
    bool isLoggedIn() const { return !account_.access_token.empty(); }
    const std::string& accessToken() const { return account_.access_token; }
    const std::string& userId() const { return account_.user_id; }
    void callGraph(Request request, Result result);

    // These functions are for tests. They set the account for later logins, set the replies to the next requests, and
    // return the requests that were sent. Each login is included as a request whose path contains the permissions.
    void setAccount(Account account) { known_account_ = std::move(account); }
    void setReplies(std::deque<std::string> replies) { replies_ = std::move(replies); }
    std::vector<Request> takeRequests() { return std::exchange(requests_, {}); }

private:
    Account known_account_;
    Account account_;
    std::deque<std::string> replies_;
    std::vector<Request> requests_;
};

}  // namespace engine
