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

// Links into the game, from the device, the server or a web page: keys with values that say what to open, join or buy.
// What comes before the player is logged in is parked in the settings, and carried out in the lobby; what needs a
// screen waits for the lobby as long as the splash runs. Main thread only.
class DeepLinks : private Role {
public:
    using Link = std::map<std::string, std::string>;

    DeepLinks(const Basics& basics, Navigation& navigation, AccountDeletion& deletion, Joining& joining, Party& party,
              Tournaments& tournaments, Store& store, Achievements& achievements, AdminMessages& adminMessages,
              Leaderboards& leaderboards, Sharing& sharing);

    void onDataFromDeepIntegrationReceived(Link link);
    // A web view is to close rather than load the address: it is the end of a page's flow, or a link into the game.
    static bool leadsBackToGame(const std::string& url);
    // The same, but takes such a link at once.
    bool isDeepLinkOrFinishUrlString(const std::string& url);
    // Carries out what is parked, in the next frame, if the lobby runs then and the player is logged in.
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
    Link waitingForLobby_;  // for its requests that are never parked
};

}  // namespace roles
