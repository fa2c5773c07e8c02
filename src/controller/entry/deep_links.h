#pragma once

#include <functional>
#include <map>
#include <string>

#include "controller/role.h"

enum class PanelKind;

namespace roles {

class AccountDeletion;
class Achievements;
class AdminMessages;
class SeatManager;
class Leaderboards;
class Navigation;
class Party;
class Sharing;
class Store;
class Tournaments;

// Executes links into the game, which come from the device, the server or a web page. A link consists of keys and
// values that say what to open, join or buy. Before the player is logged in, most requests are saved in the settings,
// and the lobby executes them later. During the splash screen, most requests wait for the lobby, too. Main thread only.
class DeepLinks : private Role {
public:
    using Link = std::map<std::string, std::string>;

    DeepLinks(const CommonRoles& commonRoles, Navigation& navigation, AccountDeletion& accountDeletion,
              SeatManager& seatManager, Party& party, Tournaments& tournaments, Store& store,
              Achievements& achievements, AdminMessages& adminMessages, Leaderboards& leaderboards, Sharing& sharing);

    void onDataFromDeepIntegrationReceived(Link link);
    // Returns whether a web view must close instead of loading the URL. This is the case for a link into the game, and
    // for the URL by which a page asks to be closed.
    static bool shouldCloseWebView(const std::string& url);
    // Returns the same as shouldCloseWebView, and also executes a link into the game.
    bool isDeepLinkOrFinishUrlString(const std::string& url);
    // In the next frame, follows the saved link to a table, and executes the other saved requests and the link that
    // waits for the lobby. Does nothing unless the lobby is running and the player is logged in by then. While the
    // player is at a table or waits for one, the other saved requests and the purchase for a tournament continue to
    // wait.
    void processDeeplinksIfAny();

private:
    bool isLinkToCurrentParty(const Link& link) const;
    bool tryExecuteUrgentRequest(const Link& link);
    void executeUnsavedRequests(const Link& link);
    void executeSavedRequests(const Link& link);

    void startTournament(const std::string& linkValue);
    void shareTournament(const std::string& linkValue);
    void openPartyDialog();
    void openCoinStore();
    void openEnergyStore();
    void purchaseProductIfAvailable(const std::string& sku);
    void openWebPage(std::string url) const;
    void openWindow(const std::string& name);
    void openPanel(PanelKind kind, const std::function<void()>& togglePanel);
    void executeLinkOfDeletionDialog(const std::string& url);

    Navigation& navigation_;
    AccountDeletion& accountDeletion_;
    SeatManager& seatManager_;
    Party& party_;
    Tournaments& tournaments_;
    Store& store_;
    Achievements& achievements_;
    AdminMessages& adminMessages_;
    Leaderboards& leaderboards_;
    Sharing& sharing_;
    Link linkWaitingForLobby_;  // a link that arrived during the splash screen
};

}  // namespace roles
