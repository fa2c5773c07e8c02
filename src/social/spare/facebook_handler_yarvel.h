#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

class CFriend;

// Signs the player in to Facebook and out again, and fetches the friends who can be invited, page by page. No screen
// offers it so far. Main thread only.
class FacebookHandlerYarvel {
public:
    using Friends = std::vector<std::shared_ptr<CFriend>>;
    using WhenFetched = std::function<void(Friends)>;

    static FacebookHandlerYarvel* sharedInstance();

    // The controller is told how it has ended.
    void doLogin();
    void checkForDirectFBLogin() { doLogin(); }
    void doLogOut();

    // Calls back once, with all pages up to the last or the first that fails; never while nobody is signed in. A new
    // fetch takes the place of one that is under way.
    void fetchInvitableFriends(WhenFetched whenFetched);

private:
    FacebookHandlerYarvel() = default;

    void fetchInvitableFriends(const std::string& cursor);
    void onInvitableFriendsRetrieved(const std::string& reply);

    WhenFetched whenFetched_;
    Friends gathered_;
    unsigned latestFetch_ = 0;
};
