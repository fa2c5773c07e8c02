#include "controller/play/joining.h"

#include <algorithm>

#include "controller/economy/store.h"
#include "controller/flow/navigation.h"
#include "controller/role_body.h"
#include "protocol/game/table_requests.h"
#include "protocol/social/challenge_requests.h"
#include "session/active_table_requests.h"
#include "table/same_address.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

using Aim = Seat::Aim;

// The error text by which the server reports that the player has no energy. There is no error code.
constexpr char kRefusedForEnergy[] = "Error! You do not have energy to play for now.";

constexpr char kPause[] = "pause between two checks of the seat";
constexpr int kMostDoublings = 6;  // The pause is one second at first, and doubles at most this many times.

constexpr char kSilence[] = "silence of a promised table";
constexpr float kLongestSilence = 10;

// The timer that ends the player's wait for the server, and its durations.
constexpr char kPatience[] = "patience of the player";
constexpr float kPatienceForASeat = 12;
constexpr float kPatienceForNone = 5;
constexpr float kMorePatience = 3;  // after the first wait

std::string noticeOf(const Seat::Wish& wish) {
    const bool isForANewTable = wish.code.empty() && wish.table.empty();
    if (!wish.invitees.empty()) return "Sending Requests";
    if (wish.kind == game_type::kRelearning) return "Joining relearning game . . .";
    if (wish.kind == game_type::kParty) return isForANewTable ? "Creating Party" : "Joining party . . .";
    return isForANewTable ? "Searching for game" : "Joining game . . .";
}

// Returns the seat that the saved link requests, or nullopt without a saved link. A link stays saved when the
// connection is lost or the program ends. It is removed when the server grants or rejects the seat, or when the player
// has waited too long.
std::optional<Seat::Wish> wishOfLink() {
    const std::string party = engine::settings().getText(keys::kParkedPartyCode);
    if (!party.empty()) return Seat::Wish{.kind = game_type::kParty, .code = party};
    if (engine::settings().getText(keys::kParkedPublicJoin).empty()) return std::nullopt;
    return Seat::Wish{.kind = game_type::kPublic};
}

void forgetLink() {
    for (const char* key : {keys::kParkedPartyCode, keys::kParkedPublicJoin}) engine::settings().setText(key, "");
}

bool isOfLink(const std::optional<Seat::Wish>& wish) {
    const std::optional<Seat::Wish> link = wishOfLink();
    return link && wish && wish->isFor(*link);
}

}  // namespace

Joining::Joining(const Basics& basics, Navigation& navigation, Store& store)
    : Role(basics), seat_(table_.seat_), navigation_(navigation), store_(store) {
    // Sends the leave request without waiting for its reply, which would arrive after the change of the account.
    me_.SignalLeaving.connect([this] {
        if (!seat_.table.empty()) {
            request<game_tasks::LeaveGameTask>([table = seat_.table](auto& task) { task.LeaveGame(buzz::Jid(table)); });
        }
        endWish();
        seat_.aim = Aim::Leave;  // Even if the same account logs in again, it must not return to this table.
    });
    me_.SignalLoggedOut.connect([this] {
        if (seat_.aim != Aim::Leave) seat_.aim = Aim::Stay;
        if (seat_.wish) seat_.interrupted = std::exchange(seat_.wish, std::nullopt);
        seat_.isCertain = false;
        awaited_.reset();
        refusals_ = 0;
        tellPlayer();
    });
    me_.SignalAccountChanged.connect([this] {
        // If the player has chosen another account, the goal is Leave, and the saved link is removed. If the server has
        // rejected the old account, the link stays saved for the new account.
        if (seat_.aim == Aim::Leave) forgetLink();
        seat_ = {};
    });
    table_.SignalStayRefused.connect([this] { doubtSeat(); });
    table_.SignalLetGo.connect([this] { tellPlayer(); });
    navigation_.SignalPlaysAgain.connect([this] { awaitNextGame(); });
    navigation_.SignalSceneReady.connect([this] {
        // The new scene shows the notice only now, so the full waiting time begins again.
        if (seat_.isOnWay()) bePatient();
        tellPlayer();
    });
}

// The following functions handle the player's actions.

void Joining::joinPublicTable(const std::string& type, const std::string& code) { want({.kind = type, .code = code}); }

bool Joining::want(Seat::Wish wish) {
    if (!me_.isLoggedIn()) return false;  // Without a login, the request would be lost, but its notice would stay.
    const bool isGranted = seat_.wish && seat_.wish->isGranted;
    if (seat_.wish && seat_.wish->isFor(wish)) {
        seat_.wish = std::move(wish);
        seat_.wish->isGranted = isGranted;
        return false;
    }
    if (isGranted) seat_.aim = Aim::Leave;  // gives back the seat of the previous request
    seat_.wish = std::move(wish);
    if (!isOfLink(seat_.wish)) forgetLink();
    if (seat_.aim != Aim::Return) bePatient();
    refusals_ = 0;
    const bool isToldWhereTheySit = awaited_ && awaited_->what == Due::Place;
    if (isToldWhereTheySit) {
        tellPlayer();
    } else {
        reconsider();
    }
    return seat_.wish.has_value();
}

void Joining::choose(bool plays) {
    if (seat_.wish) seat_.wish->plays = plays;
}

// Does nothing while the player returns to a running game. When the description of that game's table arrives,
// TableEvents checks whether the link leads to another table.
void Joining::followLink() {
    if (wishOfLink() && !isOfLink(seat_.wish) && !seat_.isReturning()) leaveForLink();
}

void Joining::leaveForLink() {
    endWish();
    if (seat_.isTaken()) giveUpSeat();
    navigation_.goBackToGameSelection();
    if (!screen_.runningLobby()) return;  // The new lobby will call followSavedLink().
    if (const std::optional<Seat::Wish> link = wishOfLink()) want(*link);
}

void Joining::joinActiveTable(const std::string& tableId) {
    if (!me_.isLoggedIn()) return;
    seat_.table = tableId;
    beginReturn();
    reconsider();
}

bool Joining::leave() {
    const bool isCoveredByWish = seat_.wish && !notice().empty();
    if (!isCoveredByWish && !table_.currentGame()) return false;
    if (isCoveredByWish) {
        if (seat_.wish->isGranted || !seat_.isToBeShown()) seat_.aim = Aim::Leave;
        endWish();
    }
    leaveTable(table_.currentTableId());
    reconsider();
    return true;
}

void Joining::leaveTable(const std::string& tableId) {
    if (table_.isCurrentTable(tableId) && model()->getGameState() != TABLE_DESTROYED) model()->leaveTable();
}

// Called when the player leaves the table on the screen. If their seat is at another table, they keep it.
void Joining::leaveGame() {
    if (!isUnseen()) giveUpSeat();
}

void Joining::giveUpSeat() {
    seat_.aim = Aim::Leave;
    reconsider();
}

void Joining::withdraw(const std::string& tableId) {
    const bool isThere = table_.isCurrentTable(tableId);
    if (seat_.asksForAnother()) {
        if (!sameAddress(seat_.wish->table, tableId)) return;
        endWish();
    } else {
        if (!seat_.isAt(tableId)) return;
        endWish();
        seat_.aim = Aim::Leave;
    }
    if (isThere || !table_.currentGame()) navigation_.goBackToGameSelection();
    reconsider();
}

void Joining::endWish() {
    if (isOfLink(seat_.wish)) forgetLink();
    if (std::exchange(seat_.wish, std::nullopt)) table_.SignalWayEnded();
}

// The following functions handle events from the server and the tables.

void Joining::askForActiveTable() {
    if (seat_.aim == Aim::Leave) {
        navigation_.goBackToGameSelection();  // The player has left their last table and must not return to it.
    } else {
        beginReturn();
    }
    proceed();
}

void Joining::arrive(const std::string& tableId) {
    if (!seat_.hears(tableId)) return;  // The player is leaving this table, or is joining another one.
    endWish();
    forgetLink();
    seat_.aim = Aim::Stay;
    if (!sameAddress(seat_.table, tableId)) {
        seat_.table = tableId;
        // The description may be late, and come from a table that the player has left. Therefore the seat counts as
        // unconfirmed, and onSeatStateChanged() asks the server where the player has a seat.
        seat_.isCertain = false;
    }
    reconsider();
}

// Called when the player has lost the seat at this table. If the screen shows another running game, the player may have
// a seat there. This function then marks the seat as unconfirmed, so that onSeatStateChanged() asks the server.
void Joining::loseSeat(const std::string& tableId) {
    if (!sameAddress(seat_.table, tableId)) return;
    if (!seat_.asksForAnother()) endWish();
    seat_.aim = Aim::Stay;
    seat_.table.clear();
    seat_.isCertain = isShown();
    reconsider();
}

void Joining::doubtSeat() {
    if (seat_.wish || seat_.aim == Aim::Leave) return;
    seat_.isCertain = false;
    reconsider();
}

// Waits until the table sends the description of its next game. The table does this without a request. If the seat is
// not confirmed, asks the server first whether the player still has it.
void Joining::awaitNextGame() {
    if (seat_.isOnWay() || seat_.aim == Aim::Leave) return;
    if (seat_.isCertain && !seat_.table.empty()) return awaitTable();
    beginReturn();
    reconsider();
}

// The following functions decide what to do next.

void Joining::reconsider() {
    if (awaited_ && awaited_->what != Due::Change) awaited_.reset();
    proceed();
}

void Joining::proceed() {
    if (me_.isLoggedIn() && !awaited_) takeNextStep();
    tellPlayer();
}

void Joining::takeNextStep() {
    timers_.stop(kPause);
    if (!seat_.isCertain) return checkSeat();
    if (seat_.asksForAnother()) {
        if (seat_.aim != Aim::Return || !isUnseen()) return askForSeat(*seat_.wish);
        giveWayToGame();
    }
    if (seat_.aim == Aim::Leave && !seat_.table.empty()) return giveSeatBack();
    if (screen_.runningSplash()) return waitForLobby();
    if (!seat_.isToBeShown() && isShown()) return rest();
    if (seat_.table.empty()) {
        goHome();
    } else {
        enterTable();
    }
}

void Joining::tellPlayer() {
    const std::string text = notice();
    notice_ = text.empty() ? nullptr : dialogs_.showMessageDialog(POPUP_TYPE::Message, text);
    if (!seat_.isOnWay()) timers_.stop(kPatience);
}

std::string Joining::notice() const {
    if (!me_.isLoggedIn()) return "";
    // A player who has accepted an invitation keeps playing at the current table until the new table's description
    // arrives. So no notice may cover that game.
    const bool playsOn = table_.currentGame() && seat_.wish && !seat_.wish->table.empty();
    if (seat_.wish) return playsOn ? "" : noticeOf(*seat_.wish);
    if (!seat_.isReturning()) return "";
    if (awaited_ && awaited_->what == Due::Table) return "Fetching game information.";
    const bool isAfterRefusal = refusals_ > 0 && !seat_.table.empty();
    if (isAfterRefusal && isShown()) return "";  // The player can keep playing while the seat is checked again.
    if (seat_.isCertain || isAfterRefusal) return "Joining active game";
    return me_.hasSocialLogin() ? "Logging In" : "Checking for any previous games";
}

// Sends a request and marks its reply as pending. When the reply arrives, calls `onReply`, which only updates the seat
// state. Then decides, from the new state, what to request next.
//
// While a reply is pending, only the same request may be sent again. The first reply is then handled, and the second
// one is ignored.
template <class Task, class Build, class OnReply>
void Joining::ask(Due due, Build build, OnReply onReply) {
    if (!awaited_) awaited_.emplace(Awaited{due});
    if (due == Due::Change) seat_.isCertain = false;
    launchRequest<Task>(awaited_->link, std::move(build), [this, onReply = std::move(onReply)](bool ok, auto& reply) {
        awaited_.reset();
        if (!ok) ++refusals_;
        onReply(ok, reply);
        proceed();
    });
}

// The following functions request a seat at another table.

void Joining::askForSeat(const Seat::Wish& asked) {
    if (!asked.table.empty()) return replyGameChallange(asked);
    ask<game_tasks::JoinPublicGameTask>(
        Due::Change,
        [asked](auto& task, const buzz::Jid& gameServer) { task.JoinPublicGame(gameServer, asked.code, asked.kind); },
        [this, asked](bool ok, const std::string& tableOrError) {
            if (!ok) return onSeatRefused(asked) ? OnJoinPublicTableError(tableOrError) : void();
            if (!onSeatGranted(asked, tableOrError)) return;
            table_.clearCurrentGame();  // The new seat replaces the one at the current table.
            navigation_.OnJoinPublicTableSuccess();
        });
}

void Joining::replyGameChallange(const Seat::Wish& asked) {
    ask<game_tasks::GameChallengeReplyTask>(
        Due::Change,
        [asked](auto& task) {
            task.ReplyGameChallenge(buzz::Jid(asked.table), true, asked.code, asked.inviter, "ingame");
        },
        [this, asked](bool ok, const FriendChallengeReplyStruct& reply) {
            if (ok || !reply.notAccepted) return void(onSeatGranted(asked, asked.table));
            if (onSeatRefused(asked)) turnBack(reply.error, 2);
        });
}

// Stores the seat that the server has granted. If the player has cancelled or replaced the request since it was sent,
// gives the seat back and returns false.
bool Joining::onSeatGranted(const Seat::Wish& asked, const std::string& tableId) {
    seat_.table = tableId;
    seat_.isCertain = !tableId.empty();
    seat_.interrupted.reset();
    if (!seat_.wish || !seat_.wish->isFor(asked)) {
        seat_.aim = Aim::Leave;
        return false;
    }
    seat_.wish->isGranted = true;
    // Resets the goal before the wait timer starts. With the goal ReturnInBackground, the timer would be too short.
    seat_.aim = Aim::Stay;
    beginReturn();
    forgetLink();
    awaitTable();
    return true;
}

// Removes the rejected request. Returns false if the player has already cancelled or replaced it. The player's old seat
// stays unconfirmed, because the error does not tell whether they still have it.
bool Joining::onSeatRefused(const Seat::Wish& asked) {
    if (!seat_.wish || !seat_.wish->isFor(asked)) return false;
    endWish();
    screen_.updateChips();
    return true;
}

void Joining::OnJoinPublicTableError(const std::string& error) {
    if (error == kRefusedForEnergy) {
        offerEnergy();
    } else {
        turnBack(error);
    }
}

void Joining::offerEnergy() {
    const auto onAnswer = [this](bool wanted) {
        panels_.hideAnyOpenLayers();
        if (!wanted) return navigation_.goBackToGameSelection();
        store_.setEnergyStoreSource("Low energy popup");
        store_.getIAPListForEnergy();
    };
    const auto hasFoundNoOther = [this, isThere = table_.presence()] { return !seat_.isOnWay() && isThere(); };
    dialogs_.confirm(POPUP_TYPE::BuyCoins, "You are running out of energy. Get more energy", "Yes", "No", onAnswer,
                     hasFoundNoOther);
}

// The following functions send requests about the current seat.

void Joining::checkSeat() {
    if (refusals_ < 2) return askWhereTheySit();
    timers_.once(kPause, static_cast<float>(1 << std::min(refusals_ - 2, kMostDoublings)), [this] {
        if (me_.isLoggedIn()) askWhereTheySit();
    });
}

void Joining::askWhereTheySit() {
    ask<talk_common::CheckActiveGameTask>(
        Due::Place,
        [](auto& task, const buzz::Jid& gameServer) {
            task.is_asked_again = true;
            task.GetActiveTable(gameServer);
        },
        [this](bool ok, const talk_common::ActiveGameCheckStruct& reply) {
            if (ok) onPlaceTold(reply.table.Str());
        });
}

void Joining::onPlaceTold(const std::string& tableId) {
    const std::string before = std::exchange(seat_.table, tableId);
    const bool isSame = sameAddress(before, tableId);
    seat_.isCertain = true;
    if (const auto interrupted = std::exchange(seat_.interrupted, std::nullopt)) {
        // The lost connection has interrupted a request. If the server has granted it, the player keeps the seat. The
        // table's id proves this only for an invitation. Any other request counts as granted if the table is new.
        const std::string& wanted = interrupted->table;
        const bool isWanted = wanted.empty() ? !isSame : sameAddress(wanted, tableId);
        if (isWanted && seat_.aim == Aim::Leave) seat_.aim = Aim::Stay;
        if (interrupted->onOvertaken) interrupted->onOvertaken();
    }
    if (isSame || seat_.aim == Aim::Leave) return;
    // Clears a request that the server has already granted, because it belonged to the previous table.
    if (!seat_.asksForAnother()) endWish();
    if (!tableId.empty()) {
        if (!isShown()) beginReturn();
        return;
    }
    const bool hasLostSeat = !before.empty();
    if (hasLostSeat && refusals_ > 0 && seat_.isReturning()) {
        seat_.aim = Aim::Stay;
        giveUpReturn();
    }
}

// Gives up the requested seat, because the player may have money at stake in the running game. A saved link is not
// removed, so that followSavedLink() can use it later.
void Joining::giveWayToGame() {
    const std::optional<Seat::Wish> wish = std::exchange(seat_.wish, std::nullopt);
    table_.SignalWayEnded();
    // Closes the lobby's page for the requested seat.
    if (screen_.runningLobby()) navigation_.goBackToGameSelection();
    if (wish->onOvertaken) wish->onOvertaken();
}

void Joining::enterTable() {
    if (seat_.aim == Aim::Stay) beginReturn();
    ask<talk_common::JoinActiveGameTask>(
        Due::Entry,
        [table = seat_.table](auto& task) {
            task.is_asked_again = true;
            task.JoinActiveTable(buzz::Jid(table), "yes");
        },
        [this](bool ok, const talk_common::JoinActiveGameStruct&) {
            seat_.isCertain = ok;
            if (ok) awaitTable();
        });
}

void Joining::awaitTable() {
    awaited_.emplace(Awaited{Due::Table});
    timers_.once(kSilence, kLongestSilence, awaited_->link.guard([this] {
        ++refusals_;
        seat_.isCertain = false;
        if (seat_.aim == Aim::Stay) beginReturn();
        reconsider();
    }));
}

void Joining::giveSeatBack() {
    ask<game_tasks::LeaveGameTask>(
        Due::Change,
        [table = seat_.table](auto& task) {
            task.is_asked_again = true;
            task.LeaveGame(buzz::Jid(table));
        },
        [this, table = seat_.table](bool ok, const game_tasks::LeaveTableStruct&) {
            if (ok) loseSeat(table);
        });
}

// The following functions switch the screen to the table of the seat.

void Joining::beginReturn() {
    bePatient();
    seat_.aim = Aim::Return;
}

void Joining::bePatient() {
    const float forSeat = seat_.table.empty() ? kPatienceForNone : kPatienceForASeat;
    timers_.once(kPatience, seat_.aim == Aim::Retry ? kMorePatience : forSeat, [this] { endPatience(); });
}

void Joining::endPatience() {
    if (screen_.runningSplash()) return;  // The lobby will restart the timer when it opens.
    const bool endsByItself = awaited_ && awaited_->what == Due::Change;
    if (seat_.wish && endsByItself) {
        return timers_.once(kPatience, kMorePatience, [this] { endPatience(); });
    }
    const bool isFirstWait = seat_.aim == Aim::Return;
    if (isFirstWait) seat_.aim = Aim::Retry;
    const bool isPromised = seat_.wish ? seat_.wish->isGranted : !seat_.table.empty();
    if (!isPromised && isFirstWait) {
        bePatient();
        // The reply may be lost or late, so the same request is sent once more.
        if (awaited_ && awaited_->what == Due::Place) askWhereTheySit();
        followLink();
        return tellPlayer();
    }
    if (!isPromised) {
        // The server has not told in time where the player has a seat, and the player has waited long enough. This
        // treats the seat as confirmed, so that onSeatStateChanged() requests the new seat or opens the lobby.
        seat_.isCertain = true;
        return reconsider();
    }
    if (seat_.wish && table_.currentGame()) return bePatient();  // The player keeps playing at the current table.
    endWish();
    tellPlayer();
    // The player could not return to the table. If there is a saved link, follows it. Otherwise reports the failure.
    if (wishOfLink()) {
        followLink();
    } else {
        giveUpReturn();
    }
}

void Joining::giveUpReturn() {
    if (!isShown()) table_.clearCurrentGame();
    turnBack("Error Joining Active Game");
}

// Reports that the player could not join a table. A player who is at another table stays there. Otherwise the lobby
// opens first, and then shows the error, because a change of the scene closes all messages.
void Joining::turnBack(const std::string& reason, int seconds) {
    if (!table_.currentGame()) navigation_.goBackToGameSelection();
    const auto tell = [this, reason, seconds] { dialogs_.showError(reason, seconds); };
    if (screen_.runningLobby() || table_.currentGame()) {
        tell();
    } else {
        news_.tell("seat", tell);
    }
}

// Continues when the lobby is open. The splash screen may have set another callback for the lobby in the same frame.
// This function replaces that callback, because otherwise the player would not return to the running game.
void Joining::waitForLobby() {
    navigation_.lobbyGate().waitAhead([this] {
        navigation_.arriveAtGameSelection();
        proceed();
    });
}

// Returns true if the screen shows the table where the player has a seat. If the player has no seat, returns true
// unless the screen shows a running game. The result of a finished game may stay on the screen.
bool Joining::isShown() const {
    if (!seat_.table.empty()) return table_.isCurrentTable(seat_.table);
    const YarvelGame* game = table_.currentGame();
    return !game || game->getGameState() == TABLE_DESTROYED || game->getGameState() == TABLE_GAME_RESULT;
}

// Returns whether the player waits to return to a table that is not on the screen.
bool Joining::isUnseen() const {
    return seat_.isToBeShown() && !seat_.table.empty() && !table_.isCurrentTable(seat_.table);
}

void Joining::goHome() {
    navigation_.goBackToGameSelection();
    rest();
}

void Joining::rest() {
    seat_.aim = Aim::Stay;
    refusals_ = 0;
    if (seat_.table.empty()) SignalNoTable();
}

}  // namespace roles
