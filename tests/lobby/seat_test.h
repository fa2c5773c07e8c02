#pragma once

#include <atomic>

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/entry/deep_links.h"
#include "controller/overlays/dialogs.h"
#include "lobby_world.h"

// Tests how the player gets a seat, from the request until the table is shown, and the events that can interrupt this.
class SeatTest : public testing::Test {
protected:
    static constexpr char kLateTable[] = "late@game.quiz.example";
    static constexpr char kPartyTable[] = "party@game.quiz.example";
    static constexpr char kRejoinFailedText[] = "Error Joining Active Game";
    static constexpr char kConnectionLostText[] = "The connection was lost. Please try again.";
    static constexpr char kHomeButton[] = "home.png";
    // How long a silent server can keep the player waiting in the lobby, including the change to the next page.
    static constexpr float kMaxWaitSeconds = roles::SeatManager::kTableWaitSeconds + 3;

    struct HeldRequest {
        practice::Element request;
        std::atomic<practice::ClientConnection*> connection = nullptr;  // set after `request`, on the server's thread
        void answer(const std::string& query) { connection.load()->answer(request, query); }
    };

    void followLink(const roles::DeepLinks::Link& link) {
        world.game().deepLinks().onDataFromDeepIntegrationReceived(link);
    }
    void followPartyLink() { followLink({{"message", "1111"}}); }
    void acceptInvitation();
    struct TableRequest {
        const char* name;
        roles::DeepLinks::Link link;  // empty for an invitation
    };
    void executeRequest(const TableRequest& call) { call.link.empty() ? acceptInvitation() : followLink(call.link); }

    void goToAQuestion();
    void goToAResult();
    void returnToLobby();
    void restartToLobby();
    // Restarts the game at a party. The player is then in the lobby, and the server has not answered the request to
    // rejoin the party yet.
    std::shared_ptr<HeldRequest> restartAtParty();
    // Restarts the game at the current table. The player can then use the lobby for some seconds, until `openTable`
    // tells the game where the player has a seat. `openTable` waits until the game shows this table.
    std::function<void()> restartWithLateTable();
    void quitTable();
    // The server rejects the request to leave the table, so the game asks for the current seat. The server's reply
    // names the old seat, but the player has already requested a new one by then.
    void quitWithRejectedLeave(const std::function<void()>& returnToTable);

    std::string assignedTable() { return world.gameServer().playerInfo().table; }
    bool isAt(const std::string& table) {
        return assignedTable() == table && world.game().table().isCurrentTable(table);
    }
    bool isAtAssignedTable() { return !assignedTable().empty() && isAt(assignedTable()); }
    bool isAtParty(const std::string& partyCode);
    bool isInGameScene() { return world.game().screen().runningPlay() != nullptr; }
    bool isNoticeShown() { return world.game().dialogs().findDialog(DialogSlot::Message) != nullptr; }
    float measureVisibleSeconds(const std::string& text, float maxSeconds);
    void expectPlayerAtTable();
    void expectIdleInLobby();

    void loseConnection();
    void restoreConnection();
    void reconnectWithLink(const roles::DeepLinks::Link& link);
    void tapWithoutConnection(const char* button);

    void enableFault(practice::Fault kind) { world.gameServer().setFaultMode({.probability = 1, .faults = {kind}}); }
    // The server accepts the next seat request, but never sends a description of the table.
    void acceptWithoutTableInfo() { world.gameServer().answerOnce("jointable", ""); }
    // Delays the reply to the next request with this topic, so that the player can do something else before it arrives.
    void delayReply(const std::string& topic);
    void rejectRequests(const char* topic, int times) {
        for (; times > 0; --times) world.gameServer().refuseOnce(topic, "Busy");
    }
    void rejectAllRequests(const std::string& topic);
    void pushWaitingTable(practice::ClientConnection& connection, const std::string& table);
    // Stores the next request with this topic, so that the test can answer it later.
    std::shared_ptr<HeldRequest> holdNextRequest(const char* topic);

    LobbyWorld world;
};

// The suites that use this environment. Several files contain tests of the same suite.
using SeatRequest = SeatTest;
using LeaveTableRequest = SeatTest;
using Rejoin = SeatTest;
using TableChange = SeatTest;
using Invitation = SeatTest;
using DeepLink = SeatTest;
using LateServerReply = SeatTest;
using ResultScreen = SeatTest;
using AutoReplay = SeatTest;
using GuestLogin = SeatTest;
using NetworkStatus = SeatTest;
