#pragma once

#include <deque>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "java/java_values.h"

// Signing in to Facebook and asking its Graph API. There is no service behind it here: nobody is signed in
// and every reply is empty, unless a test says otherwise. Main thread only; results come in a later frame.
namespace engine {

class FacebookAgent {
public:
    // A code, 0 for success, and a message or the reply.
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

    // Permissions are separated by commas.
    void login(const std::string& permissions, Result result);
    void logout() { account_ = {}; }
    bool isLoggedIn() const { return !account_.access_token.empty(); }
    const std::string& accessToken() const { return account_.access_token; }
    const std::string& userId() const { return account_.user_id; }
    void callGraph(Request request, Result result);

    // For tests: who signs in from now on, what the next requests get, and what was asked; a login is noted
    // as a request for its permissions.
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
