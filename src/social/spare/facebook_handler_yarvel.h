#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

class CFriend;

// Handles the login to Facebook and the logout, and downloads the list of friends who can be invited. Unused so far,
// but kept for later features. Main thread only.
class FacebookHandlerYarvel {
public:
    using Friends = std::vector<std::shared_ptr<CFriend>>;
    using FriendsHandler = std::function<void(Friends)>;

    static FacebookHandlerYarvel* sharedInstance();

    // Opens the Facebook login and reports the result to the controller.
    void doLogin();
    void checkForDirectFBLogin() { doLogin(); }
    void doLogOut();

    // Downloads the list page by page, until the last page or until a request fails. Then calls `onFetched` once, with
    // all friends received so far. Does nothing if the player is not logged in. A new call cancels the previous one.
    void fetchInvitableFriends(FriendsHandler onFetched);

private:
    FacebookHandlerYarvel() = default;

    void fetchInvitableFriends(const std::string& cursor);
    void onInvitableFriendsRetrieved(const std::string& reply);

    FriendsHandler onFetched_;
    Friends fetchedFriends_;
    unsigned latestFetchNumber_ = 0;
};
