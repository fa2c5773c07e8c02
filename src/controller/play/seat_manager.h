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
    static constexpr float kSeatCheckWaitSeconds = 5;  // for a reply that tells whether the player has a seat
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
    // Emitted when the player has no seat and is not requesting one. Also emitted if the server does not tell whether
    // the player has a seat, and the player has waited long enough.
    Signal SignalNoKnownSeat;

    friend class Invitations;
    friend class Party;
    // Does nothing while nobody is logged in. Drops the request if the player must first return to a running game.
    void requestSeat(SeatState::RequestedSeat requestedSeat);
    // Called when an invitation to this table has become invalid.
    void onInvitationWithdrawn(const std::string& tableId);

    friend class Questions;
    friend class TableEvents;
    void leaveGame();                                // called by the current table's model when the player leaves
    void onTableJoined(const std::string& tableId);  // called when the table's model is ready
    void onGameStarted(const std::string& tableId);  // called when any table begins a game with the player
    // Called when a table behaves as if the player had a seat there. If no seat is known, finds out whether this is
    // true. A player who is leaving their seat then leaves that table.
    void checkForSeatAt(const std::string& tableId);
    void onSeatLost(const std::string& tableId);
    void recheckSeat();  // called when the player may have lost the current seat
    // Leaves the current table, even if the player has just returned to it, and joins the table of the saved link.
    void leaveAndFollowSavedLink();
    void reportFailedJoin(const std::string& reason, int displaySeconds = 3);

    // Called after a change of the seat state. Stops waiting for a pending reply that the change may have made
    // outdated, and then calls advanceTowardSeatGoalIfIdle().
    void onSeatStateChanged();
    // Calls advanceTowardSeatGoal(), unless a reply is pending or nobody is logged in. Then updates the notice.
    void advanceTowardSeatGoalIfIdle();
    // Takes the first of these steps that applies:
    // - The seat is not confirmed: ask the server where the player has a seat. onActiveTableReceived() handles the
    //   reply. The pauses between these requests grow after failures. If the player has waited too long, the seat
    //   counts as confirmed.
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
        std::vector<std::function<void()>> delayedTablePushes = {};  // in the order of arrival
    };
    bool isReplyPending(SeatReplyKind kind) const { return pendingReply_ && pendingReply_->kind == kind; }
    bool isSeatChangePending() const {
        return isReplyPending(SeatReplyKind::NewSeat) || isReplyPending(SeatReplyKind::Leave);
    }
    bool isDescriptionAwaited() const {
        return isReplyPending(SeatReplyKind::TableDescription) || isReplyPending(SeatReplyKind::Rejoin);
    }
    template <class Task, class Build, class OnReply>
    void sendTrackedRequest(SeatReplyKind replyKind, Build build, OnReply onReply);
    void limitPendingReply(float seconds, std::function<void()> onTimeout);
    void awaitTableDescription();

    void setWantsToPlay(bool wantsToPlay);
    void clearRequestedSeat();
    void sendSeatRequest();
    void replyGameChallange();  // accepts the challenge or invitation of another player
    bool finishSeatRequest(bool isGranted, const std::string& tableId);
    void OnJoinPublicTableError(const std::string& error);

    void scheduleCurrentSeatQuery();
    void queryCurrentSeat();
    void onActiveTableReceived(const std::string& activeTableId);
    void onCurrentSeatReceived(std::string tableId);
    void closeInterruptedRequest(bool isSeatUnchanged);
    void dropRequestInFavorOfRunningGame();
    void leaveSeat();
    void sendLeaveRequest();
    void awaitNextGame();

    void startReturnToTable();
    void startWaitTimer();
    void onWaitTimeout();
    void stopWaitingForTable();
    void abortReturnToTable();
    void sendRejoinRequest();
    bool isScreenMatchingSeat() const;
    bool isSavedLinkToCurrentParty() const;
    bool isWaitingForOtherTable() const;
    void waitForLobby();
    void onSeatGoalReached();

    SeatState& seatState_;
    std::optional<PendingReply> pendingReply_;
    int failedRequestCount_ = 0;  // also counts missing descriptions of tables
    // True if the game has asked the table of the current seat whether the player can return. If the server names no
    // table, the game asks again only after a new event, such as a login or the beginning of a game. Otherwise it could
    // ask for ever: the table may repeat its result, and the new result screen may lead to the same question.
    bool hasAskedTable_ = false;
    // True if the player has quit a table that the server had not named, and the server has then rejected their request
    // for another seat. The server may have assigned this seat all the same, and the player may keep it. So the goal to
    // leave is dropped until the server has told where the player has a seat. If they have none, the goal is to leave
    // again. Otherwise the table that they have quit, such as a tournament, could still open when its game begins.
    bool hasQuitUnnamedTable_ = false;
    // The last request for a seat that was sent. After a lost connection, it tells which request the server may have
    // granted, and is then reset.
    std::optional<SeatState::RequestedSeat> sentRequest_;
    // The request that was open when the connection was lost, until it is known where the player has a seat.
    std::optional<SeatState::RequestedSeat> interruptedRequest_;
    Notice waitingNotice_;
    Navigation& navigation_;
    Store& store_;
};

}  // namespace roles
