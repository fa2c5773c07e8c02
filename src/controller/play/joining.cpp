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

// The server has no other way to say so.
constexpr char kRefusedForEnergy[] = "Error! You do not have energy to play for now.";

constexpr char kPause[] = "pause between two checks of the seat";
constexpr int kMostDoublings = 6;  // from a second on

constexpr char kSilence[] = "silence of a promised table";
constexpr float kLongestSilence = 10;

const char* noticeOfJoining(const std::string& type, const std::string& code) {
    if (type == game_type::kRelearning) return "Joining relearning game . . .";
    if (type == game_type::kParty) return code.empty() ? "Creating Party" : "Joining party . . .";
    return code.empty() ? "Searching for game" : "Joining game . . .";
}

// What a link has asked for, as it is stored. It outlives a cut line and the program, until a seat is there or refused.
std::optional<Seat::Wish> wishOfLink() {
    const std::string party = engine::settings().getText(keys::kParkedPartyCode);
    if (!party.empty()) return Seat::Wish{.kind = game_type::kParty, .code = party};
    if (engine::settings().getText(keys::kParkedPublicJoin).empty()) return std::nullopt;
    return Seat::Wish{.kind = game_type::kPublic};
}

void forgetLink() {
    engine::settings().setText(keys::kParkedPartyCode, "");
    engine::settings().setText(keys::kParkedPublicJoin, "");
}

bool isOfLink(const std::optional<Seat::Wish>& wish) {
    const std::optional<Seat::Wish> link = wishOfLink();
    return link && wish && wish->isFor(*link);
}

}  // namespace

Joining::Joining(const Basics& basics, Navigation& navigation, Store& store)
    : Role(basics), navigation_(navigation), store_(store) {
    me_.SignalLeaving.connect([this] {  // no answer will come in this account
        if (!seat().table.empty()) sendLeave(seat().table);
        endWay();
        seat().aim = Aim::Leave;  // if the same one comes back
    });
    me_.SignalLoggedOut.connect([this] {
        change_.reset();
        question_.reset();
        notice_ = nullptr;
        // Who has quit and asked for another seat may find either of them then.
        if (seat().wish || seat().aim == Aim::Enter) seat().aim = Aim::Stay;
        seat().wish.reset();
        seat().isToBeShown = false;
    });
    me_.SignalAccountChanged.connect([this] {
        seat() = {};
        forgetLink();
    });
    table_.SignalStayRefused.connect([this] { doubtSeat(); });
    navigation_.SignalPlaysAgain.connect([this] { awaitNextGame(); });
}

// What the player wants.

void Joining::joinPublicTable(const std::string& type, const std::string& code) {
    want({.kind = type, .code = code}, noticeOfJoining(type, code));
}

bool Joining::want(Seat::Wish wish, const char* notice) {
    if (!me_.isLoggedIn()) return false;  // the request would be dropped, and its notice stay
    const bool isNew = !seat().wish || !seat().wish->isFor(wish);
    seat().wish = std::move(wish);
    if (!isNew) return false;
    if (notice) say(notice);
    if (!isOfLink(seat().wish)) forgetLink();
    question_.reset();
    if (seat().aim == Aim::Enter) seat().aim = Aim::Stay;
    proceed();
    return true;
}

void Joining::choose(bool plays) {
    if (seat().wish) seat().wish->plays = plays;
}

void Joining::say(const char* notice) { notice_ = dialogs_.showMessageDialog(POPUP_TYPE::Message, notice); }

// The table that the player comes back to will tell whether the link leads elsewhere.
void Joining::followLink() {
    if (!seat().isReturning() && screen_.runningLobby()) joinLinkedTable();
}

void Joining::joinLinkedTable() {
    if (const std::optional<Seat::Wish> link = wishOfLink()) joinPublicTable(link->kind, link->code);
}

void Joining::leaveForLink() {
    if (!wishOfLink() || isOfLink(seat().wish)) return;
    leaveTable(table_.currentTableId());
    quit();
    navigation_.goBackToGameSelection();
    if (screen_.runningLobby()) joinLinkedTable();  // else the new lobby does
}

void Joining::joinActiveTable(const std::string& tableId) {
    if (!me_.isLoggedIn()) return;
    question_.reset();
    seat().table = tableId;
    seat().isToBeShown = true;
    proceed();
}

bool Joining::leave() {
    if (!seat().isOnWay() && !table_.currentGame()) return false;
    forgetLink();  // which the way back might have led to
    leaveTable(table_.currentTableId());
    quit();
    return true;
}

void Joining::leaveTable(const std::string& tableId) {
    if (table_.isCurrentTable(tableId) && model()->getGameState() != TABLE_DESTROYED) model()->leaveTable();
}

// Who is on the way to another table goes on: the next seat takes the place of this one, but may be refused.
void Joining::leaveGame(const std::string& tableId) { seat().wish ? sendLeave(tableId) : quit(); }

void Joining::quit() {
    endWay();
    question_.reset();
    seat().isToBeShown = false;
    seat().aim = Aim::Leave;
    proceed();
}

void Joining::withdraw(const std::string& tableId) {
    const bool isThere = table_.isCurrentTable(tableId);
    if (seat().asksForAnother()) {
        if (!sameAddress(seat().wish->table, tableId)) return;
        endWay();
    } else {
        if (!seat().isAt(tableId)) return;
        leaveTable(tableId);
        quit();
    }
    if (isThere || !table_.currentGame()) navigation_.goBackToGameSelection();
}

void Joining::endWay() {
    if (isOfLink(seat().wish)) forgetLink();
    notice_ = nullptr;
    if (seat().aim != Aim::Leave) seat().aim = Aim::Stay;
    dropWish();
}

void Joining::dropWish() {
    if (std::exchange(seat().wish, std::nullopt)) table_.SignalWayEnded();
}

// What the server says.

void Joining::askForActiveTable() {
    seat().isCertain = false;
    seat().isToBeShown = true;
    refusals_ = 0;
    if (!seat().wish) say("Checking for any previous games");  // else it was asked for since the line stands
    proceed();
}

std::optional<Seat::Wish> Joining::arrive(const std::string& tableId) {
    seat().isToBeShown = false;
    if (!seat().hears(tableId)) return std::nullopt;  // this is only where they are until then
    std::optional<Seat::Wish> wish = seat().wish;
    endWay();
    forgetLink();
    question_.reset();
    if (!sameAddress(seat().table, tableId)) {
        seat().table = tableId;
        seat().isCertain = false;  // it may be one from before, whose words came late
    }
    return wish;
}

// Another table that is on the screen may have kept its seat.
void Joining::loseSeat(const std::string& tableId) {
    if (!sameAddress(seat().table, tableId)) return;
    question_.reset();
    seat().table.clear();
    seat().isCertain = isShown();
}

void Joining::doubtSeat() {
    if (seat().wish || seat().aim == Aim::Leave) return;
    question_.reset();
    seat().isCertain = false;
    proceed();
}

void Joining::awaitNextGame() {
    if (seat().wish) return;
    question_.reset();
    seat().isToBeShown = true;
    seat().isCertain && !seat().table.empty() ? awaitTable() : proceed();
}

// What the server is asked.

void Joining::proceed() {
    if (!me_.isLoggedIn() || change_ || question_) return;
    if (seat().asksForAnother()) return askForSeat(*seat().wish);
    if (!seat().isCertain) return checkSeat();
    if (seat().aim == Aim::Leave && !seat().table.empty()) return leaveSeat();
    if (screen_.runningSplash()) return waitForLobby();
    if (!seat().isOnWay() && isShown()) return rest();
    seat().table.empty() ? goHome() : enterTable();
}

// `onReply` only notes what the answer changes.
template <class Task, class Build, class OnReply>
void Joining::ask(Answer& answer, Build build, OnReply onReply) {
    answer.emplace();
    launchRequest<Task>(*answer, std::move(build), [this, &answer, onReply = std::move(onReply)](bool ok, auto& reply) {
        answer.reset();
        if (!ok) ++refusals_;
        onReply(ok, reply);
        proceed();
    });
}

void Joining::askForSeat(const Seat::Wish& asked) {
    if (!asked.table.empty()) return replyGameChallange(asked);
    ask<game_tasks::JoinPublicGameTask>(
        change_,
        [asked](auto& task, const buzz::Jid& gameServer) { task.JoinPublicGame(gameServer, asked.code, asked.kind); },
        [this, asked](bool ok, const std::string& tableOrError) {
            if (!ok) return onSeatRefused(asked) ? OnJoinPublicTableError(tableOrError) : void();
            if (!onSeatGranted(asked, tableOrError)) return;
            table_.clearCurrentGame();  // its seat has been given up for this one
            navigation_.OnJoinPublicTableSuccess();
        });
}

void Joining::replyGameChallange(const Seat::Wish& asked) {
    ask<game_tasks::GameChallengeReplyTask>(
        change_,
        [asked](auto& task) {
            task.ReplyGameChallenge(buzz::Jid(asked.table), true, asked.code, asked.inviter, "ingame");
        },
        [this, asked](bool ok, const FriendChallengeReplyStruct& reply) {
            if (ok || !reply.notAccepted) return void(onSeatGranted(asked, asked.table));
            if (!onSeatRefused(asked)) return;
            if (!table_.currentGame()) navigation_.goBackToGameSelection();
            dialogs_.showError(reply.error, 2);
        });
}

// False when the player wants another seat by now, or none.
bool Joining::onSeatGranted(const Seat::Wish& asked, const std::string& tableId) {
    seat().table = tableId;
    seat().isCertain = !tableId.empty();
    if (!seat().wish) seat().aim = Aim::Leave;
    if (!seat().wish || !seat().wish->isFor(asked)) return false;
    seat().aim = Aim::Enter;
    forgetLink();
    awaitTable();
    return true;
}

bool Joining::onSeatRefused(const Seat::Wish& asked) {
    seat().isCertain = false;  // the text does not tell whether there is a seat
    if (!seat().wish || !seat().wish->isFor(asked)) return false;
    endWay();
    screen_.updateChips();
    return true;
}

void Joining::OnJoinPublicTableError(const std::string& error) {
    if (error == kRefusedForEnergy) return offerEnergy();
    dialogs_.showError(error);
    if (!table_.currentGame()) navigation_.goBackToGameSelection();
}

void Joining::offerEnergy() {
    const auto onAnswer = [this](bool wanted) {
        panels_.hideAnyOpenLayers();
        if (!wanted) return navigation_.goBackToGameSelection();
        store_.setEnergyStoreSource("Low energy popup");
        store_.getIAPListForEnergy();
    };
    const auto hasFoundNoOther = [this, isThere = table_.presence()] { return !seat().isOnWay() && isThere(); };
    dialogs_.confirm(POPUP_TYPE::BuyCoins, "You are running out of energy. Get more energy", "Yes", "No", onAnswer,
                     hasFoundNoOther);
}

void Joining::checkSeat() {
    if (refusals_ < 2) return askWhereTheySit();
    wait(kPause, static_cast<float>(1 << std::min(refusals_ - 2, kMostDoublings)), [this] { askWhereTheySit(); });
}

void Joining::askWhereTheySit() {
    ask<talk_common::CheckActiveGameTask>(
        question_, [](auto& task, const buzz::Jid& gameServer) { task.GetActiveTable(gameServer); },
        [this](bool ok, const talk_common::ActiveGameCheckStruct& reply) {
            notice_ = nullptr;
            if (!ok) return;
            const std::string table = reply.table.Str();
            if (!sameAddress(seat().table, table)) dropWish();  // it was for the other one
            seat().table = table;
            seat().isCertain = true;
        });
}

void Joining::enterTable() {
    seat().aim = Aim::Enter;
    say("Joining active game");
    ask<talk_common::JoinActiveGameTask>(
        question_, [table = seat().table](auto& task) { task.JoinActiveTable(buzz::Jid(table), "yes"); },
        [this](bool ok, const talk_common::JoinActiveGameStruct&) {
            seat().isCertain = ok;
            if (!ok) return;
            say("Fetching game information.");
            awaitTable();
        });
}

void Joining::awaitTable() {
    wait(kSilence, kLongestSilence, [this] {
        ++refusals_;
        seat().isCertain = false;
        proceed();
    });
}

void Joining::wait(const char* name, float seconds, std::function<void()> then) {
    question_.emplace();
    timers_.once(name, seconds, question_->guard([this, then = std::move(then)] {
        question_.reset();
        then();
    }));
}

void Joining::leaveSeat() {
    const std::string table = seat().table;
    ask<game_tasks::LeaveGameTask>(
        change_, [table](auto& task) { task.LeaveGame(buzz::Jid(table)); },
        [this, table](bool ok, const game_tasks::LeaveTableStruct& reply) {
            seat().isCertain = ok;
            if (!ok) return OnPlayerLeaveTableError(reply.sender);
            if (seat().aim == Aim::Leave) seat().aim = Aim::Stay;
            loseSeat(table);
            OnPlayerLeaveTableSuccess(reply.sender);
        });
}

void Joining::sendLeave(const std::string& tableId) {
    request<game_tasks::LeaveGameTask>([tableId](auto& task) { task.LeaveGame(buzz::Jid(tableId)); });
}

void Joining::OnPlayerLeaveTableSuccess(const std::string& tableId) const {
    if (table_.isCurrentTable(tableId)) {
        model()->insertOnIncomingNetworkEvent({IncomingNetworkEvent::Type::LeaveConfirmed});
    }
}

void Joining::OnPlayerLeaveTableError(const std::string& tableId) const {
    if (table_.isCurrentTable(tableId)) {
        model()->insertOnIncomingNetworkEvent({IncomingNetworkEvent::Type::LeaveFailed});
    }
}

// What the screen shows.

// The splash may have asked for the lobby in this very frame; a running game must not be lost to that.
void Joining::waitForLobby() {
    navigation_.lobbyGate().waitAhead([this] {
        navigation_.arriveAtGameSelection();
        proceed();
    });
}

// Who has left, or whose game is over, may still look at the result.
bool Joining::isShown() const {
    if (!seat().table.empty()) return table_.isCurrentTable(seat().table);
    const YarvelGame* game = table_.currentGame();
    return !game || game->getGameState() == TABLE_DESTROYED || game->getGameState() == TABLE_GAME_RESULT;
}

void Joining::goHome() {
    const bool isPromised = seat().aim == Aim::Enter;
    endWay();
    seat().isToBeShown = false;
    if (isPromised) dialogs_.showError("Error Joining Active Game");
    navigation_.goBackToGameSelection();
    rest();
}

void Joining::rest() {
    seat().aim = Aim::Stay;
    refusals_ = 0;
    if (seat().table.empty()) SignalNoTable();
}

}  // namespace roles
