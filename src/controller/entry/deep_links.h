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
class Joining;
class Leaderboards;
class Navigation;
class Party;
class Sharing;
class Store;
class Tournaments;

// Executes links into the game, which come from the device, the server or a web page. A link consists of keys and
// values that say what to open, join or buy. Before the player is logged in, requests are saved in the settings, and
// the lobby executes them later. During the splash screen, requests that need a screen wait for the lobby. Main thread
// only.
class DeepLinks : private Role {
public:
    using Link = std::map<std::string, std::string>;

    DeepLinks(const Basics& basics, Navigation& navigation, AccountDeletion& deletion, Joining& joining, Party& party,
              Tournaments& tournaments, Store& store, Achievements& achievements, AdminMessages& adminMessages,
              Leaderboards& leaderboards, Sharing& sharing);

    void onDataFromDeepIntegrationReceived(Link link);
    // Returns whether a web view must close instead of loading the URL. This is the case for a link into the game, and
    // for the URL by which a page asks to be closed.
    static bool leadsBackToGame(const std::string& url);
    // Returns the same as shouldCloseWebView, and also executes a link into the game.
    bool isDeepLinkOrFinishUrlString(const std::string& url);
    // Executes the saved requests in the next frame, if the lobby is running and the player is logged in by then.
    void processDeeplinksIfAny();

private:
    bool leadsToCurrentParty(const Link& link) const;
    bool takeUrgentRequest(const Link& link);
    void takePassingRequests(const Link& link);
    void takeParkedRequests(const Link& link);

    void startTournament(const std::string& value);
    void shareTournament(const std::string& value);
    void openPartyDialog();
    void openCoinStore();
    void openEnergyStore();
    void buyIfOnSale(const std::string& sku);
    void openPage(std::string url) const;
    void openWindow(const std::string& name);
    void openPanel(PanelKind kind, const std::function<void()>& open);
    void followDeletionButton(const std::string& url);

    Navigation& navigation_;
    AccountDeletion& deletion_;
    Joining& joining_;
    Party& party_;
    Tournaments& tournaments_;
    Store& store_;
    Achievements& achievements_;
    AdminMessages& adminMessages_;
    Leaderboards& leaderboards_;
    Sharing& sharing_;
    Link waitingForLobby_;  // a link that arrived during the splash screen
};

}  // namespace roles
