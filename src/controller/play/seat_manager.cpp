#include "controller/play/seat_manager.h"

#include <algorithm>

#include "controller/economy/store.h"
#include "controller/flow/navigation.h"
#include "controller/role_includes.h"
#include "protocol/game/table_requests.h"
#include "protocol/social/challenge_requests.h"
#include "session/active_table_requests.h"
#include "table/bare_jid.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

using SeatGoal = SeatState::SeatGoal;

// The error text by which the server reports that the player has no energy. There is no error code.
constexpr char kNoEnergyError[] = "Error! You do not have energy to play for now.";

constexpr char kSeatCheckTimer[] = "pause between two checks of the seat";
constexpr int kMaxPauseDoublings = 6;  // The pause is one second at first.
constexpr int kMaxLeaveRequests = 6;   // for a table that the server does not name

constexpr char kPendingReplyTimer[] = "seat reply timeout";
constexpr int kSecondsForRepeatedRequest = 60;  // A busy server may need longer than the usual 30 seconds.

// The timer that ends the player's wait for the server.
constexpr char kWaitTimer[] = "seat request timeout";

std::string noticeTextFor(const SeatState::RequestedSeat& requestedSeat) {
    const bool isNewTable = requestedSeat.code.empty() && requestedSeat.tableId.empty();
    if (requestedSeat.isGrantedTournament()) return "JOINING TOURNAMENT";
    if (!requestedSeat.invitees.empty()) return "Sending Requests";
    if (requestedSeat.gameType == game_type::kRelearning) return "Joining relearning game . . .";
    if (requestedSeat.gameType == game_type::kParty) return isNewTable ? "Creating Party" : "Joining party . . .";
    return isNewTable ? "Searching for game" : "Joining game . . .";
}

// Returns the seat that the saved link requests, or nullopt without a saved link. A link stays saved when the
// connection is lost or the program ends, because the server may not have granted the seat yet.
std::optional<SeatState::RequestedSeat> seatRequestedByLink() {
    const std::string partyCode = engine::settings().getText(keys::kPendingPartyCode);
    if (!partyCode.empty()) return SeatState::RequestedSeat{.gameType = game_type::kParty, .code = partyCode};
    if (engine::settings().getText(keys::kPendingPublicJoin).empty()) return std::nullopt;
    return SeatState::RequestedSeat{.gameType = game_type::kPublic};
}

void clearSavedLink() {
    for (const char* key : {keys::kPendingPartyCode, keys::kPendingPublicJoin}) engine::settings().setText(key, "");
}

bool isRequestedByLink(const std::optional<SeatState::RequestedSeat>& requestedSeat) {
    const std::optional<SeatState::RequestedSeat> linkRequest = seatRequestedByLink();
    return linkRequest && requestedSeat && requestedSeat->isForSameTable(*linkRequest);
}

}  // namespace

SeatManager::SeatManager(const CommonRoles& commonRoles, Navigation& navigation, Store& store)
    : Role(commonRoles), seatState_(table_.seatState_), navigation_(navigation), store_(store) {
    // Sends the leave request without waiting for its reply, which would arrive after the change of the account.
    me_.SignalChangingAccount.connect([this] {
        if (!seatState_.tableId.empty()) {
            request<game_tasks::LeaveGameTask>(
                [table = seatState_.tableId](auto& task) { task.LeaveGame(buzz::Jid(table)); });
        }
        clearRequestedSeat();
        // Even if the same account logs in again, it must not return to this table.
        seatState_.seatGoal = SeatGoal::Leave;
    });
    me_.SignalLoggedOut.connect([this] {
        if (seatState_.seatGoal != SeatGoal::Leave) seatState_.seatGoal = SeatGoal::Stay;
        if (seatState_.requestedSeat && !seatState_.isWaitingForTournament()) {
            interruptedRequest_ = std::exchange(seatState_.requestedSeat, std::nullopt);
        }
        seatState_.isSeatConfirmed = false;
        seatState_.replacedTableId.clear();
        hasAskedTable_ = false;
        pendingReply_.reset();
        failedRequestCount_ = 0;
        updateWaitingNotice();
    });
    me_.SignalAccountChanged.connect([this] {
        // If the player has chosen another account, the goal is Leave, and the saved link is removed. If the server has
        // rejected the old account, the link stays saved for the new account.
        if (seatState_.seatGoal == SeatGoal::Leave) clearSavedLink();
        seatState_ = {};
        hasQuitUnnamedTable_ = false;
        interruptedRequest_.reset();
    });
    table_.SignalNextGameRequestRejected.connect([this] {
        if (!hasAskedTable_ && seatState_.isSeatConfirmed) recheckSeat();
    });
    table_.SignalTableLeft.connect([this] { updateWaitingNotice(); });
    navigation_.SignalPlayAgain.connect([this] { awaitNextGame(); });
    navigation_.SignalSceneReady.connect([this] {
        // The new scene shows the notice only now, so the wait timer starts again.
        if (seatState_.isJoiningOrReturningToTable()) startWaitTimer();
        updateWaitingNotice();
    });
}

// The following functions change the requested seat or the seat goal.

void SeatManager::joinPublicTable(const std::string& type, const std::string& code) {
    requestSeat({.gameType = type, .code = code});
}

void SeatManager::requestSeat(SeatState::RequestedSeat requestedSeat) {
    if (!me_.isLoggedIn()) return;
    const bool isGranted = seatState_.hasGrantedRequest();
    if (seatState_.requestedSeat && seatState_.requestedSeat->isForSameTable(requestedSeat)) {
        seatState_.requestedSeat = std::move(requestedSeat);
        seatState_.requestedSeat->isGranted = isGranted;
        return;
    }
    if (isGranted) seatState_.seatGoal = SeatGoal::Leave;  // the player no longer wants the previous seat
    seatState_.requestedSeat = std::move(requestedSeat);
    if (!isRequestedByLink(seatState_.requestedSeat)) clearSavedLink();
    if (seatState_.seatGoal != SeatGoal::Return) startWaitTimer();
    failedRequestCount_ = 0;
    isReplyPending(SeatReplyKind::CurrentSeat) ? updateWaitingNotice() : onSeatStateChanged();
}

void SeatManager::setWantsToPlay(bool wantsToPlay) {
    if (seatState_.requestedSeat) seatState_.requestedSeat->wantsToPlay = wantsToPlay;
}

// Does nothing while the player waits to return to a running game. When the description of that game's table arrives,
// TableEvents checks whether the link leads to another party.
void SeatManager::followSavedLink() {
    if (seatRequestedByLink() && !isRequestedByLink(seatState_.requestedSeat) && !seatState_.isReturningToTable())
        leaveAndFollowSavedLink();
}

void SeatManager::leaveAndFollowSavedLink() {
    // The server may have granted the requested seat without naming its table.
    const bool hasSeat = seatState_.hasSeat() || seatState_.hasGrantedRequest();
    clearRequestedSeat();
    if (hasSeat) leaveSeat();
    navigation_.goBackToGameSelection();
    if (!screen_.runningLobby()) return;  // The new lobby will call followSavedLink().
    if (const std::optional<SeatState::RequestedSeat> requestedSeat = seatRequestedByLink())
        requestSeat(*requestedSeat);
}

void SeatManager::joinActiveTable(const std::string& tableId) {
    if (!me_.isLoggedIn()) return;
    seatState_.tableId = tableId;
    startReturnToTable();
    onSeatStateChanged();
}

bool SeatManager::leaveShownTableIfAny() {
    const bool isJoiningNoticeShown = seatState_.requestedSeat && !waitingNoticeText().empty();
    if (!isJoiningNoticeShown && !table_.currentGame()) return false;
    if (isJoiningNoticeShown) {
        if (seatState_.requestedSeat->isGranted || !seatState_.wantsToReturn()) seatState_.seatGoal = SeatGoal::Leave;
        clearRequestedSeat();
    }
    leaveTable(table_.currentTableId());
    onSeatStateChanged();
    return true;
}

void SeatManager::leaveTable(const std::string& tableId) {
    if (table_.isCurrentTable(tableId) && model()->getGameState() != TABLE_DESTROYED) model()->leaveTable();
}

// Called when the player leaves the table on the screen. If they are waiting to return to another table, they keep
// their seat there.
void SeatManager::leaveGame() {
    // A link to this party may still be saved, because only a new description of the party removes it. It must not
    // bring the player back.
    if (isSavedLinkToCurrentParty()) clearSavedLink();
    if (!isWaitingForOtherTable()) leaveSeat();
}

void SeatManager::leaveSeat() {
    seatState_.seatGoal = SeatGoal::Leave;
    onSeatStateChanged();
}

void SeatManager::onInvitationWithdrawn(const std::string& tableId) {
    const bool isOnScreen = table_.isCurrentTable(tableId);
    const bool isPending = seatState_.hasPendingRequest();
    if (isPending ? !isSameBareJid(seatState_.requestedSeat->tableId, tableId) : !seatState_.hasSeatAt(tableId)) return;
    clearRequestedSeat();
    if (!isPending) seatState_.seatGoal = SeatGoal::Leave;
    if (isOnScreen || !table_.currentGame()) navigation_.goBackToGameSelection();
    onSeatStateChanged();
}

void SeatManager::clearRequestedSeat() {
    if (isRequestedByLink(seatState_.requestedSeat)) clearSavedLink();
    if (std::exchange(seatState_.requestedSeat, std::nullopt)) table_.SignalSeatRequestEnded();
}

// The following functions handle logins and events at the tables.

void SeatManager::askForActiveTable() {
    if (seatState_.seatGoal == SeatGoal::Leave) {
        navigation_.goBackToGameSelection();  // The player has left their last table and must not return to it.
        followSavedLink();                    // The new seat will replace the old one.
    } else {
        startReturnToTable();
    }
    advanceTowardSeatGoalIfIdle();
}

void SeatManager::onTableJoined(const std::string& tableId) {
    if (!seatState_.canShowTable(tableId)) return;  // The player is leaving a seat, or is joining another table.
    const bool isNewTable = !isSameBareJid(seatState_.tableId, tableId);
    if (isDescriptionAwaited() && !isWaitingForOtherTable()) {
        seatState_.isSeatConfirmed = true;
    } else if (isNewTable) {
        // The description may be late, and come from a table that the player has left. Therefore the seat counts as
        // unconfirmed, and onSeatStateChanged() asks the server where the player has a seat.
        seatState_.isSeatConfirmed = false;
        hasAskedTable_ = false;
    }
    if (isNewTable && !seatState_.tableId.empty()) seatState_.replacedTableId = seatState_.tableId;
    seatState_.tableId = tableId;
    clearRequestedSeat();
    clearSavedLink();
    seatState_.seatGoal = SeatGoal::Stay;
    onSeatStateChanged();
}

// The current table may begin its next game without describing itself again. The player then no longer waits for a
// description, because the notice would cover the bidding.
void SeatManager::onGameStarted(const std::string& tableId) {
    if (!table_.isCurrentTable(tableId)) checkForSeatAt(tableId);
    const bool hasSeat = seatState_.hasSeatAt(tableId);
    // The server may have moved the player back to this table, and the game may have ignored its description.
    if (!hasSeat && isSameBareJid(seatState_.replacedTableId, tableId)) recheckSeat();
    if (!hasSeat) return;
    seatState_.replacedTableId.clear();
    if (!isDescriptionAwaited() || seatState_.requestedSeat || !table_.isCurrentTable(tableId)) return;
    seatState_.isSeatConfirmed = true;
    // While the connection was lost, the game may have missed players who joined, so it still needs the description.
    // But once the table has accepted the return, the game does not ask again. Otherwise it would ask during the whole
    // game if the table sends no description.
    const bool hasMissedPlayers = isReplyPending(SeatReplyKind::Rejoin) && seatState_.isReturningToTable();
    seatState_.seatGoal = hasMissedPlayers ? SeatGoal::ReturnInBackground : SeatGoal::Stay;
    onSeatStateChanged();
}

// The server may never have named this table, for example after a restart of the program.
void SeatManager::checkForSeatAt(const std::string& tableId) {
    if (seatState_.requestedSeat || !seatState_.tableId.empty()) return;
    seatState_.tableId = buzz::Jid(tableId).BareJid().Str();  // requests must not contain the resource
    hasAskedTable_ = false;
    if (std::exchange(seatState_.isSeatConfirmed, false)) onSeatStateChanged();  // otherwise a check is already pending
}

// Called when the player has lost the seat at this table. If the screen shows a table where the player may have a seat,
// this function marks the seat as unconfirmed, so that onSeatStateChanged() asks the server.
void SeatManager::onSeatLost(const std::string& tableId) {
    if (!isSameBareJid(seatState_.tableId, tableId) && !seatState_.mayHaveSeatAt(tableId)) return;
    if (!seatState_.hasPendingRequest()) clearRequestedSeat();
    if (isReplyPending(SeatReplyKind::Leave)) pendingReply_.reset();  // A closed table may not reply.
    seatState_.seatGoal = SeatGoal::Stay;
    seatState_.tableId.clear();
    seatState_.isSeatConfirmed = isScreenMatchingSeat();
    onSeatStateChanged();
}

void SeatManager::recheckSeat() {
    if (seatState_.requestedSeat || seatState_.seatGoal == SeatGoal::Leave) return;
    hasAskedTable_ = false;
    seatState_.isSeatConfirmed = false;
    onSeatStateChanged();
}

// Waits until the table sends the description of its next game. If the seat is not confirmed, asks the server first
// whether the player still has it. If the player has quit this table, leaves it and returns to the game selection.
void SeatManager::awaitNextGame() {
    if (seatState_.isJoiningOrReturningToTable()) return;
    hasAskedTable_ = false;
    if (seatState_.seatGoal == SeatGoal::Leave) {
        checkForSeatAt(table_.currentTableId());
        return navigation_.goBackToGameSelection();
    }
    if (seatState_.isSeatConfirmed && !seatState_.tableId.empty()) return awaitTableDescription();
    startReturnToTable();
    onSeatStateChanged();
}

void SeatManager::handleTablePush(std::function<void()> handlePush, const std::string& describedTableId) {
    if (!isReplyPending(SeatReplyKind::NewSeat)) return handlePush();
    // Only an invitation determines the table in advance.
    const std::string& invitingTableId = sentRequest_->tableId;
    const bool mayDescribeNewSeat =
        !describedTableId.empty() && (invitingTableId.empty() || isSameBareJid(invitingTableId, describedTableId));
    if (!mayDescribeNewSeat && pendingReply_->delayedTablePushes.empty()) return handlePush();
    pendingReply_->delayedTablePushes.push_back(std::move(handlePush));
}

// The following functions decide what to do next, and which notice the player sees.

void SeatManager::onSeatStateChanged() {
    if (!isSeatChangePending()) pendingReply_.reset();
    advanceTowardSeatGoalIfIdle();
}

void SeatManager::advanceTowardSeatGoalIfIdle() {
    if (me_.isLoggedIn() && !pendingReply_) advanceTowardSeatGoal();
    updateWaitingNotice();
}

void SeatManager::advanceTowardSeatGoal() {
    timers_.stop(kSeatCheckTimer);
    if (!seatState_.isSeatConfirmed) return scheduleCurrentSeatQuery();
    if (seatState_.hasPendingRequest()) {
        if (seatState_.seatGoal != SeatGoal::Return || !isWaitingForOtherTable()) return sendSeatRequest();
        dropRequestInFavorOfRunningGame();
    }
    if (seatState_.seatGoal == SeatGoal::Leave && !seatState_.tableId.empty()) return sendLeaveRequest();
    if (screen_.runningSplash()) return waitForLobby();
    if (!seatState_.wantsToReturn() && isScreenMatchingSeat()) return onSeatGoalReached();
    if (seatState_.tableId.empty()) {
        navigation_.goBackToGameSelection();
        return onSeatGoalReached();
    }
    if (seatState_.seatGoal == SeatGoal::Stay) startReturnToTable();
    sendRejoinRequest();
}

void SeatManager::updateWaitingNotice() {
    const std::string text = waitingNoticeText();
    waitingNotice_ = text.empty() ? nullptr : dialogs_.showMessageDialog(POPUP_TYPE::Message, text);
    if (!seatState_.isJoiningOrReturningToTable()) timers_.stop(kWaitTimer);
}

std::string SeatManager::waitingNoticeText() const {
    if (!me_.isLoggedIn()) return "";
    // A player who has accepted an invitation keeps playing at the current table until the new table's description
    // arrives. So no notice may cover that game.
    const bool isStillPlaying =
        table_.currentGame() && seatState_.requestedSeat && !seatState_.requestedSeat->tableId.empty();
    if (seatState_.requestedSeat) return isStillPlaying ? "" : noticeTextFor(*seatState_.requestedSeat);
    if (!seatState_.isReturningToTable()) return "";
    if (isReplyPending(SeatReplyKind::TableDescription)) return "Fetching game information.";
    const bool hasFailed = failedRequestCount_ > 0 && !seatState_.tableId.empty();
    if (hasFailed && isScreenMatchingSeat()) return "";  // The player can keep playing while the seat is checked again.
    if (seatState_.isSeatConfirmed || hasFailed) return "Joining active game";
    return me_.hasSocialLogin() ? "Logging In" : "Checking for any previous games";
}

// Sends a request and marks its reply as pending. When the reply arrives, calls `onReply`, which updates the seat
// state. Then decides, from the new state, what to request next.
//
// While a reply is pending, only the same request may be sent again. The first reply is then handled, and the second
// one is ignored.
template <class Task, class Build, class OnReply>
void SeatManager::sendTrackedRequest(SeatReplyKind replyKind, Build build, OnReply onReply) {
    if (!pendingReply_) pendingReply_.emplace(PendingReply{replyKind});
    if (isSeatChangePending()) seatState_.isSeatConfirmed = false;
    sendRequest<Task>(pendingReply_->replyDispatcher, std::move(build),
                      [this, onReply = std::move(onReply)](bool ok, auto& reply) {
                          const auto delayedTablePushes = std::move(pendingReply_->delayedTablePushes);
                          pendingReply_.reset();
                          onReply(ok, reply);
                          if (!ok) ++failedRequestCount_;
                          for (const auto& handlePush : delayedTablePushes) handlePush();
                          advanceTowardSeatGoalIfIdle();
                      });
}

// Calls `onTimeout` if the pending reply does not arrive in this time. A tournament may describe itself only when it
// begins, so the wait for its table has no time limit.
void SeatManager::limitPendingReply(float seconds, std::function<void()> onTimeout) {
    if (seatState_.isWaitingForTournament()) return;
    timers_.runAfter(kPendingReplyTimer, seconds,
                     pendingReply_->replyDispatcher.bindToOwner([this, onTimeout = std::move(onTimeout)] {
                         onTimeout();
                         onSeatStateChanged();
                     }));
}

void SeatManager::awaitTableDescription() {
    pendingReply_.emplace(PendingReply{SeatReplyKind::TableDescription});
    limitPendingReply(kTableDescriptionWaitSeconds, [this] {
        // The next game may have begun without a new description.
        const bool isWaitingForGame = !table_.currentGame() || model()->getGameState() <= TABLE_WAITING;
        if (seatState_.seatGoal == SeatGoal::Stay && !isWaitingForGame) return;
        ++failedRequestCount_;
        seatState_.isSeatConfirmed = false;
        if (seatState_.seatGoal == SeatGoal::Stay) startReturnToTable();
    });
}

// The following functions deal with the requested seat.

void SeatManager::sendSeatRequest() {
    sentRequest_ = seatState_.requestedSeat;
    hasAskedTable_ = false;
    if (!sentRequest_->tableId.empty()) return replyGameChallange();
    sendTrackedRequest<game_tasks::JoinPublicGameTask>(
        SeatReplyKind::NewSeat,
        [code = sentRequest_->code, type = sentRequest_->gameType](auto& task, const buzz::Jid& gameServer) {
            task.JoinPublicGame(gameServer, code, type);
        },
        [this](bool ok, const std::string& tableOrError) {
            // Either the table itself has replied, or the game server, whose address has no user name.
            const bool isFromTable = !buzz::Jid(tableOrError).node().empty();
            if (!finishSeatRequest(ok, isFromTable ? tableOrError : "")) return;
            if (!ok) return OnJoinPublicTableError(tableOrError);
            table_.clearCurrentGame();  // The new seat replaces the one at the current table.
            navigation_.OnJoinPublicTableSuccess();
        });
}

void SeatManager::replyGameChallange() {
    sendTrackedRequest<game_tasks::GameChallengeReplyTask>(
        SeatReplyKind::NewSeat,
        [table = sentRequest_->tableId, code = sentRequest_->code, inviter = sentRequest_->inviter](auto& task) {
            task.ReplyGameChallenge(buzz::Jid(table), true, code, inviter, "ingame");
        },
        [this](bool ok, const FriendChallengeReplyStruct& reply) {
            const bool isGranted = ok || !reply.isRejected;
            if (finishSeatRequest(isGranted, sentRequest_->tableId) && !isGranted) reportFailedJoin(reply.error, 2);
        });
}

// Called when the server has granted or rejected the latest request. `tableId` is empty if the server has not named the
// table. Returns false if the player has cancelled or replaced the request since it was sent. The player then leaves a
// seat that was granted.
bool SeatManager::finishSeatRequest(bool isGranted, const std::string& tableId) {
    const bool isStillWanted = seatState_.requestedSeat && seatState_.requestedSeat->isForSameTable(*sentRequest_);
    if (!isGranted) {
        // The player's old seat stays unconfirmed, because the error does not tell whether they still have it.
        if (!isStillWanted) return false;
        // The server may have given the player the requested seat all the same. They want to keep it.
        if (seatState_.tableId.empty() && seatState_.seatGoal == SeatGoal::Leave) {
            seatState_.seatGoal = SeatGoal::Stay;
            hasQuitUnnamedTable_ = true;
        }
        clearRequestedSeat();
        screen_.updateChips();
        return true;
    }
    seatState_.replacedTableId = std::exchange(seatState_.tableId, tableId);
    seatState_.isSeatConfirmed = !tableId.empty();
    hasQuitUnnamedTable_ = false;
    interruptedRequest_.reset();
    if (!isStillWanted) {
        seatState_.seatGoal = SeatGoal::Leave;
        return false;
    }
    seatState_.requestedSeat->isGranted = true;
    // A party that was published before a crash is published again when its host returns, but not a new party.
    engine::settings().setBool(keys::kNearbyCheckBox, false);
    startReturnToTable();
    clearSavedLink();
    awaitTableDescription();
    return true;
}

void SeatManager::OnJoinPublicTableError(const std::string& error) {
    if (error != kNoEnergyError) return reportFailedJoin(error);
    const auto onAnswer = [this](bool wantsEnergy) {
        panels_.hideAnyOpenLayers();
        if (!wantsEnergy) return navigation_.goBackToGameSelection();
        store_.setEnergyStoreSource("Low energy popup");
        store_.getIAPListForEnergy();
    };
    const auto isStillRelevant = [this, isAtSameTable = table_.makeSameTableCheck()] {
        return !seatState_.isJoiningOrReturningToTable() && isAtSameTable();
    };
    dialogs_.askForConfirmation(POPUP_TYPE::BuyCoins, "You are running out of energy. Get more energy", "Yes", "No",
                                onAnswer, isStillRelevant);
}

// The following functions deal with the current seat.

void SeatManager::scheduleCurrentSeatQuery() {
    if (failedRequestCount_ < 2) return queryCurrentSeat();
    timers_.runAfter(kSeatCheckTimer, static_cast<float>(1 << std::min(failedRequestCount_ - 2, kMaxPauseDoublings)),
                     [this] {
                         if (me_.isLoggedIn()) queryCurrentSeat();
                     });
}

void SeatManager::queryCurrentSeat() {
    sendTrackedRequest<talk_common::CheckActiveGameTask>(
        SeatReplyKind::CurrentSeat,
        [isRepeated = failedRequestCount_ > 0](auto& task, const buzz::Jid& gameServer) {
            task.keeps_login_without_reply = true;
            if (isRepeated) task.set_timeout_seconds(kSecondsForRepeatedRequest);
            task.GetActiveTable(gameServer);
        },
        [this](bool ok, const talk_common::ActiveGameCheckStruct& reply) {
            if (ok) onActiveTableReceived(reply.table.Str());
        });
}

// `activeTableId` is empty if the server names no table. The player can then still have a seat at the last known table,
// because the server may name only running games.
void SeatManager::onActiveTableReceived(const std::string& activeTableId) {
    if (!activeTableId.empty() || seatState_.tableId.empty()) return onCurrentSeatReceived(activeTableId);
    const bool isLeaving = seatState_.seatGoal == SeatGoal::Leave;
    if (!isLeaving && !seatState_.hasPendingRequest() && !hasAskedTable_) return sendRejoinRequest();
    // A player who is leaving keeps the seat for now. The game then leaves the table, or replaces the seat.
    const bool isSeatKept = isLeaving && failedRequestCount_ < kMaxLeaveRequests;
    onCurrentSeatReceived(isSeatKept ? seatState_.tableId : "");
}

// Called when the game knows, or has to assume, where the player has a seat. `tableId` is empty without a seat.
void SeatManager::onCurrentSeatReceived(std::string tableId) {
    const std::string previousTableId = std::exchange(seatState_.tableId, std::move(tableId));
    const bool isSameTable = isSameBareJid(previousTableId, seatState_.tableId);
    seatState_.isSeatConfirmed = true;
    if (interruptedRequest_) closeInterruptedRequest(isSameTable);
    if (std::exchange(hasQuitUnnamedTable_, false) && seatState_.tableId.empty()) seatState_.seatGoal = SeatGoal::Leave;
    if (isSameTable || seatState_.seatGoal == SeatGoal::Leave) return;
    const bool hasLostSeat = !previousTableId.empty();
    const bool isTournamentMissing = seatState_.isWaitingForTournament() && seatState_.tableId.empty();
    // If the server has never named the tournament's table, the player still has the seat there.
    if (isTournamentMissing && !hasLostSeat) return awaitTableDescription();
    // Clears a request that the server has already granted, because it belonged to the previous table.
    if (!seatState_.hasPendingRequest()) clearRequestedSeat();
    if (!seatState_.tableId.empty()) {
        if (!isScreenMatchingSeat()) startReturnToTable();
        return;
    }
    const bool isErrorExpected = failedRequestCount_ > 0 || isTournamentMissing;
    if (hasLostSeat && isErrorExpected && seatState_.isReturningToTable()) {
        seatState_.seatGoal = SeatGoal::Stay;
        abortReturnToTable();
    }
}

// Called after a lost connection, when it is known where the player has a seat. If the server has granted the
// interrupted request, the player keeps the seat. The request counts as granted in two cases:
// - The player had accepted an invitation, and the seat is at the table that has sent the invitation.
// - Any other request: the seat is at a new table, and the latest request that was sent is not a different one.
void SeatManager::closeInterruptedRequest(bool isSeatUnchanged) {
    const SeatState::RequestedSeat request = *std::exchange(interruptedRequest_, std::nullopt);
    const auto sentRequest = std::exchange(sentRequest_, std::nullopt);
    const bool isFromCancelledSearch = sentRequest && !sentRequest->isForSameTable(request);
    const bool isGranted = request.tableId.empty() ? !isSeatUnchanged && !isFromCancelledSearch
                                                   : isSameBareJid(request.tableId, seatState_.tableId);
    if (isGranted && seatState_.seatGoal == SeatGoal::Leave) seatState_.seatGoal = SeatGoal::Stay;
    if (request.onDropped) return request.onDropped();
    if (seatState_.hasSeat() || isRequestedByLink(request)) return;
    // Tells the player why the request has led to no table, unless they have requested a seat since. The change to the
    // lobby would close the message, so it waits until the lobby is open and the player is free.
    popUpQueue_.openWhenPlayerIsFree("interrupted seat request", [this] {
        if (!sentRequest_) dialogs_.showError("The connection was lost. Please try again.");
    });
}

// Gives up the requested seat, because the player may have money at stake in the running game. A saved link is not
// removed, so that followSavedLink() can use it later.
void SeatManager::dropRequestInFavorOfRunningGame() {
    const std::optional<SeatState::RequestedSeat> droppedRequest =
        std::exchange(seatState_.requestedSeat, std::nullopt);
    table_.SignalSeatRequestEnded();
    // Closes the lobby's page for the requested seat.
    if (screen_.runningLobby()) navigation_.goBackToGameSelection();
    if (droppedRequest->onDropped) droppedRequest->onDropped();
}

// Asks the table to let the player return. If the server has not confirmed the seat, a rejection or a missing reply
// means that the player has no seat.
void SeatManager::sendRejoinRequest() {
    hasAskedTable_ = true;
    sendTrackedRequest<talk_common::JoinActiveGameTask>(
        SeatReplyKind::Rejoin,
        [table = seatState_.tableId, isRepeated = failedRequestCount_ > 0](auto& task) {
            task.keeps_login_without_reply = true;
            if (isRepeated) task.set_timeout_seconds(kSecondsForRepeatedRequest);
            task.JoinActiveTable(buzz::Jid(table), "yes");
        },
        [this](bool ok, const talk_common::JoinActiveGameStruct&) {
            if (!ok && seatState_.isSeatConfirmed) {
                seatState_.isSeatConfirmed = false;
                hasAskedTable_ = false;
                return;
            }
            onCurrentSeatReceived(ok ? seatState_.tableId : "");
            if (ok) awaitTableDescription();
        });
    // A closed table may not reply, so a player who waits for the table does not wait long. Without a waiting player,
    // this limit would only make the screen alternate between a slow table and the lobby.
    if (!seatState_.isSeatConfirmed && seatState_.wantsToReturn())
        limitPendingReply(kSeatCheckWaitSeconds, [this] { onCurrentSeatReceived(""); });
}

void SeatManager::sendLeaveRequest() {
    sendTrackedRequest<game_tasks::LeaveGameTask>(
        SeatReplyKind::Leave,
        [table = seatState_.tableId](auto& task) {
            task.keeps_login_without_reply = true;
            task.LeaveGame(buzz::Jid(table));
        },
        [this, table = seatState_.tableId](bool ok, const game_tasks::LeaveTableStruct&) {
            if (ok) onSeatLost(table);
        });
}

// The following functions deal with the return to the table or the lobby.

void SeatManager::startReturnToTable() {
    seatState_.seatGoal = SeatGoal::Return;  // startWaitTimer() depends on the goal.
    startWaitTimer();
}

void SeatManager::startWaitTimer() {
    const bool hasTable = !seatState_.tableId.empty() || seatState_.hasGrantedRequest();
    const float firstWaitSeconds = hasTable ? kTableWaitSeconds : kSeatCheckWaitSeconds;
    timers_.runAfter(kWaitTimer,
                     seatState_.seatGoal == SeatGoal::ReturnInBackground ? kFurtherWaitSeconds : firstWaitSeconds,
                     [this] { onWaitTimeout(); });
}

void SeatManager::onWaitTimeout() {
    if (screen_.runningSplash()) return;  // The lobby will restart the timer when it opens.
    // The wait for a tournament has no time limit, unless its table rejects the player's return after a new login.
    const bool isRejected = failedRequestCount_ > 0 && !isReplyPending(SeatReplyKind::TableDescription);
    if (seatState_.isWaitingForTournament() && !isRejected) return startWaitTimer();
    if (seatState_.requestedSeat && isSeatChangePending()) {
        return timers_.runAfter(kWaitTimer, kFurtherWaitSeconds, [this] { onWaitTimeout(); });
    }
    const bool isFirstWait = seatState_.seatGoal == SeatGoal::Return;
    if (isFirstWait) seatState_.seatGoal = SeatGoal::ReturnInBackground;
    if (seatState_.requestedSeat ? seatState_.requestedSeat->isGranted : !seatState_.tableId.empty())
        return stopWaitingForTable();
    if (!isFirstWait) {
        // The server has not told in time where the player has a seat, and the player has waited long enough. This
        // treats the seat as confirmed, so that onSeatStateChanged() requests the new seat or opens the lobby.
        seatState_.isSeatConfirmed = true;
        return onSeatStateChanged();
    }
    startWaitTimer();
    if (isReplyPending(SeatReplyKind::CurrentSeat)) {
        queryCurrentSeat();  // The reply may be lost or late, so the same request is sent once more.
    } else {
        SignalNoKnownSeat();
    }
    followSavedLink();
    updateWaitingNotice();
}

// Called when the table at which the player has a seat has not opened in time.
void SeatManager::stopWaitingForTable() {
    // The player keeps playing at the current table.
    if (seatState_.requestedSeat && table_.currentGame()) return startWaitTimer();
    clearRequestedSeat();
    updateWaitingNotice();
    if (seatRequestedByLink() && !isSavedLinkToCurrentParty()) {
        followSavedLink();
    } else {
        abortReturnToTable();
    }
}

void SeatManager::abortReturnToTable() {
    if (!isScreenMatchingSeat()) table_.clearCurrentGame();
    reportFailedJoin("Error Joining Active Game");
}

// Reports that the player could not join a table. A player who is at another table stays there. Otherwise the lobby
// opens first, and then shows the error, because a change of the scene closes all messages.
void SeatManager::reportFailedJoin(const std::string& reason, int displaySeconds) {
    if (!table_.currentGame()) navigation_.goBackToGameSelection();
    const auto showError = [this, reason, displaySeconds] { dialogs_.showError(reason, displaySeconds); };
    if (screen_.runningLobby() || table_.currentGame()) {
        showError();
    } else {
        popUpQueue_.openWhenPlayerIsFree("seat", showError);
    }
}

// Continues when the lobby is open. Replaces any other callback for the lobby, because otherwise the player would not
// return to the running game. Only a splash screen that opens the lobby at once, like the one in the tests, can have
// set another callback in this frame.
void SeatManager::waitForLobby() {
    navigation_.lobbyReadyCallback().replace([this] {
        navigation_.onNewLobbyReady();
        advanceTowardSeatGoalIfIdle();
    });
}

// Returns true if the screen shows the table where the player has a seat. If the player has no seat, returns true if
// the screen shows no table, a table that has closed, or the result of a game.
bool SeatManager::isScreenMatchingSeat() const {
    if (!seatState_.tableId.empty()) return table_.isCurrentTable(seatState_.tableId);
    const YarvelGame* game = table_.currentGame();
    return !game || game->getGameState() == TABLE_DESTROYED || game->getGameState() == TABLE_GAME_RESULT;
}

bool SeatManager::isSavedLinkToCurrentParty() const {
    const std::string partyCode = engine::settings().getText(keys::kPendingPartyCode);
    return !partyCode.empty() && table_.currentGame() && model()->getPartyCode() == partyCode;
}

// Returns whether the player waits to return to a table that is not on the screen.
bool SeatManager::isWaitingForOtherTable() const {
    return seatState_.wantsToReturn() && !seatState_.tableId.empty() && !table_.isCurrentTable(seatState_.tableId);
}

// Keeps the goal to leave, because the player may still have a seat at a table that nobody has named. When that table
// sends a message, checkForSeatAt() leaves it.
void SeatManager::onSeatGoalReached() {
    if (seatState_.seatGoal != SeatGoal::Leave) seatState_.seatGoal = SeatGoal::Stay;
    failedRequestCount_ = 0;
    if (seatState_.tableId.empty()) SignalNoKnownSeat();
}

}  // namespace roles
