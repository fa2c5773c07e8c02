#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "controller/base/notice.h"
#include "controller/base/seat_state.h"
#include "controller/base/signal.h"
#include "controller/role.h"

namespace roles {

class Navigation;
class Store;

// Joins and leaves tables for the player. Events such as a tap, a reply, a message from a table or a login change the
// SeatState. From this state, advanceTowardSeatGoal() decides what to request from the server next, and
// updateWaitingNotice() decides which notice the player sees. This class waits for only one reply about the seat at a
// time, because several replies could be mixed up. Main thread only.
class SeatManager : private Role {
public:
    // How long the game waits for a silent server. docs/architecture.md tells what happens after each wait.
    static constexpr float kSeatCheckWaitSeconds = 5;  // for the player's current seat, after a login
    static constexpr float kSearchWaitSeconds = 5;     // for the player's current seat, before a search
    static constexpr float kTableWaitSeconds = 12;     // for the table at which the player has a seat
    static constexpr float kFurtherWaitSeconds = 3;    // after the first wait, without a notice
    static constexpr float kTableDescriptionWaitSeconds = 10;

    SeatManager(const CommonRoles& commonRoles, Navigation& navigation, Store& store);

    // Requests a seat. `type` is "public", "party", "tournament" or "relearning". `code` is the code of a party or
    // tournament, or the id of a table. If `code` is empty, requests any table of this type, or a new party.
    void joinPublicTable(const std::string& type, const std::string& code);
    // Set whether the player wants to play or only to watch at the table that they are joining.
    void setWatchingPlayerStateHTH(bool watching) { setWantsToPlay(!watching); }
    void setJoinPlayerStateHTH(bool joining) { setWantsToPlay(joining); }
    // If a link that requests a seat is saved, leaves the current table and requests that seat. Does nothing if that
    // seat is already requested, or while the player waits to return to a running game.
    void followSavedLink();

    // Joins a table again whose game may have continued without the player.
    void joinActiveTable(const std::string& tableId);

    // Makes the player leave the table that the screen shows. If a notice covers the screen because the player is
    // joining a table, also cancels that request. Keeps all other seats and requests. Returns false if the screen shows
    // neither a table nor such a notice.
    bool leaveShownTableIfAny();
    // Makes the player leave this table if it is the current one. Does not remove the table's model, because the table
    // may still send a result.
    void leaveTable(const std::string& tableId);

    // Calls `handlePush`, which handles a push from a table. `describedTableId` is empty unless the push describes a
    // table.
    //
    // A table may describe itself before the server has replied to the request for a seat there. The description, and
    // all pushes after it, are then handled in the same order when the reply has arrived.
    void handleTablePush(std::function<void()> handlePush, const std::string& describedTableId = {});

private:
    friend class SessionEvents;
    void askForActiveTable();  // called after each login

    friend class DeepLinks;
    Signal SignalNoSeat;  // emitted when the player has no seat, and no request for one is open

    friend class Invitations;
    friend class Party;
    // Requests a seat. Returns false if no new request was made: nobody is logged in, the same seat is already
    // requested, or the player must first return to a running game.
    bool requestSeat(SeatState::RequestedSeat requestedSeat);
    // Called when an invitation to this table has become invalid.
    void onInvitationWithdrawn(const std::string& tableId);

    friend class TableEvents;
    void leaveGame();                                // called by the current table's model when the player leaves
    void onTableJoined(const std::string& tableId);  // called when the table's model is ready
    // Called when a table that is not the current one has started a game, or has sent a description that the screen
    // cannot show. Also called when a table that the player has quit starts its next game.
    void onMessageFromOtherTable(const std::string& tableId);
    void onSeatLost(const std::string& tableId);
    void recheckSeat();
    // Leaves the current table, even if the player has just returned to it, and joins the table of the saved link.
    void leaveAndFollowSavedLink();
    void reportFailedJoin(const std::string& reason, int displaySeconds = 3);

    // Called after a change of the seat state. Stops waiting for a pending reply that the change may have made
    // outdated, and then calls advanceTowardSeatGoalIfIdle().
    void onSeatStateChanged();
    // Calls advanceTowardSeatGoal(), unless a reply is pending or nobody is logged in. Then updates the notice.
    void advanceTowardSeatGoalIfIdle();
    // Takes the first of these steps that applies:
    // - The seat is not confirmed: ask the server where the player has a seat. If the server names no table, ask the
    //   last known table. The pauses between these requests grow after failures. If the player has waited too long, the
    //   seat counts as confirmed.
    // - The player has requested another seat: send the request. But if the player still has to return to a running
    //   game, give up the request, because the player may have money at stake in that game.
    // - The player wants to leave the current seat: tell the server.
    // - The player has to return to the seat, or the screen does not match it: show the seat's table, or the lobby if
    //   the player has no seat. During the splash screen, wait for the lobby first.
    void advanceTowardSeatGoal();
    // Shows, changes or removes the notice that covers the screen. Its text depends on the seat state and on the
    // pending reply. This must also be called for each new scene.
    void updateWaitingNotice();
    std::string waitingNoticeText() const;

    enum class SeatReplyKind {
        CurrentSeat,       // tells at which table the player has a seat
        Rejoin,            // tells whether the table lets the player return
        TableDescription,  // describes the full state of a table
        // These two kinds grant or end a seat. onSeatStateChanged() keeps waiting for them.
        NewSeat,
        Leave,
    };
    struct PendingReply {
        SeatReplyKind kind;
        // Runs the callbacks for this reply. Resetting the PendingReply destroys the dispatcher, which drops them.
        quobi::MainThreadDispatcher replyDispatcher = {};
    };
    bool isReplyPending(SeatReplyKind kind) const { return pendingReply_ && pendingReply_->kind == kind; }
    bool isSeatChangePending() const {
        return isReplyPending(SeatReplyKind::NewSeat) || isReplyPending(SeatReplyKind::Leave);
    }
    template <class Task, class Build, class OnReply>
    void sendTrackedRequest(SeatReplyKind replyKind, Build build, OnReply onReply);
    void awaitTableDescription();
    void handleDelayedTablePushes();

    void setWantsToPlay(bool wantsToPlay);
    void clearRequestedSeat();
    void sendSeatRequest(const SeatState::RequestedSeat& requestedSeat);
    void replyGameChallange(const SeatState::RequestedSeat& requestedSeat);
    bool acceptSeatIfStillRequested(const SeatState::RequestedSeat& requestedSeat, const std::string& tableId);
    bool clearRejectedRequestIfCurrent(const SeatState::RequestedSeat& requestedSeat);
    void OnJoinPublicTableError(const std::string& error);
    void askToBuyEnergy();

    void scheduleCurrentSeatQuery();
    void queryCurrentSeat();
    void askLastKnownTable();
    void onCurrentSeatReceived(const std::string& tableId);
    void reportInterruptedRequest();
    void dropRequestInFavorOfRunningGame();
    void leaveSeat();
    void sendLeaveRequest(std::function<void(bool ok)> onReply);
    void awaitNextGame();

    void startReturnToTable();
    void startWaitTimer();
    void onWaitTimeout();
    void abortReturnToTable();
    void rejoinTable();
    void sendRejoinRequest(std::function<void(bool ok)> onReply);
    bool isScreenMatchingSeat() const;
    bool isSavedLinkToCurrentParty() const;
    bool isWaitingForOtherTable() const;
    void waitForLobby();
    void returnToLobby();
    void onSeatGoalReached();

    SeatState& seatState_;
    std::optional<PendingReply> pendingReply_;
    std::vector<std::function<void()>> delayedTablePushes_;  // in the order of arrival
    int failedRequestCount_ = 0;                             // also counts missing descriptions of tables
    // True if the last known table has rejected the player's return, and the server has not named a table since.
    bool isReturnRejected_ = false;
    // True if a lost connection has interrupted the player's latest request.
    bool isLatestRequestInterrupted_ = false;
    Notice waitingNotice_;
    Navigation& navigation_;
    Store& store_;
};

}  // namespace roles
