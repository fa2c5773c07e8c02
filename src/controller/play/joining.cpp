#include "controller/play/joining.h"

#include <algorithm>

#include "controller/economy/store.h"
#include "controller/flow/navigation.h"
#include "controller/role_body.h"
#include "protocol/game/table_requests.h"
#include "session/active_table_requests.h"
#include "table/same_address.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

using State = WayToTable::State;

// The server has no other way to say so.
constexpr char kRefusedForEnergy[] = "Error! You do not have energy to play for now.";

constexpr char kCheck[] = "check of the seat";
constexpr int kMostDoublings = 6;  // of the pause between two checks, from a second on

constexpr char kSilence[] = "silence of a promised table";
constexpr float kLongestSilence = 10;

const char* noticeOfJoining(const std::string& type, const std::string& code) {
    if (type == game_type::kRelearning) return "Joining relearning game . . .";
    if (type == game_type::kParty) return code.empty() ? "Creating Party" : "Joining party . . .";
    return code.empty() ? "Searching for game" : "Joining game . . .";
}

// What a link has asked for, as it is stored. It outlives a cut line and the program, until a seat is there or refused.
std::optional<WayToTable::Wish> wishOfLink() {
    const std::string party = engine::settings().getText(keys::kParkedPartyCode);
    if (!party.empty()) return WayToTable::Wish{.kind = game_type::kParty, .code = party};
    if (engine::settings().getText(keys::kParkedPublicJoin).empty()) return std::nullopt;
    return WayToTable::Wish{.kind = game_type::kPublic};
}

void forgetLink() {
    engine::settings().setText(keys::kParkedPartyCode, "");
    engine::settings().setText(keys::kParkedPublicJoin, "");
}

void forgetLinkOf(const WayToTable& way) {
    const std::optional<WayToTable::Wish> link = wishOfLink();
    if (link && way.leadsTo(*link)) forgetLink();
}

}  // namespace

Joining::Joining(const Basics& basics, Navigation& navigation, Store& store)
    : Role(basics), navigation_(navigation), store_(store) {
    me_.SignalLeaving.connect([this] { leave(); });
    me_.SignalLoggedOut.connect([this] {
        timers_.stop(kCheck);
        way().ended();
    });
    me_.SignalAccountChanged.connect([this] { way().accountChanged(); });
    table_.SignalStayRefused.connect([this] { checkSeat(1); });
    navigation_.SignalPlaysAgain.connect([this] { awaitTable(0); });
}

void Joining::joinPublicTable(const std::string& type, const std::string& code) {
    const WayToTable::Wish wish{.kind = type, .code = code};
    const bool isAnswerDue = way().hasGivenUp(wish);
    if (!setOut(wish)) return;
    say(noticeOfJoining(type, code));
    if (isAnswerDue) return;  // the server would take the energy once more
    request<game_tasks::JoinPublicGameTask>(
        [type, code](auto& task, const buzz::Jid& gameServer) { task.JoinPublicGame(gameServer, code, type); },
        [this, asked = *way().wish()](bool ok, const std::string& tableOrError) {
            if (!ok) return way().answered(asked) ? OnJoinPublicTableError(tableOrError) : void();
            if (!onSeatGranted(asked, tableOrError)) return;
            table_.clearCurrentGame();  // its seat has been given up for this one
            navigation_.OnJoinPublicTableSuccess();
        });
}

void Joining::say(const char* text) { way().shows(dialogs_.showMessageDialog(POPUP_TYPE::Message, text)); }

bool Joining::setOut(const WayToTable::Wish& wish) {
    if (!me_.isLoggedIn()) return false;  // the request would be dropped, and its notice stay
    if (way().leadsTo(wish)) return false;
    way().asked(wish);
    const std::optional<WayToTable::Wish> link = wishOfLink();
    if (link && !way().leadsTo(*link)) forgetLink();
    return true;
}

bool Joining::onSeatGranted(const WayToTable::Wish& asked, const std::string& tableId) {
    if (way().answered(asked)) {
        way().granted(tableId);
        forgetLink();
        awaitTable(0);
        return true;
    }
    // The player has gone on since, or the table's description has been quicker than this.
    if (table_.isCurrentTable(tableId) || sameAddress(way().seat(), tableId)) return false;
    if (way().wish() && sameAddress(way().wish()->code, tableId)) return false;  // an invitation leads there, too
    if (way().leadsTo(asked)) {
        way().replaced(tableId);  // but not left: it may be this very table that the last request brings
        return false;
    }
    leaveGame(tableId);
    if (table_.currentGame()) checkSeat(1);  // the seat there may have gone for that one
    return false;
}

void Joining::onSeatRefused() {
    forgetLinkOf(way());
    way().refused();
    table_.SignalWayEnded();
    screen_.updateChips();
    checkSeat(1);
}

void Joining::OnJoinPublicTableError(const std::string& error) {
    onSeatRefused();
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
    const auto hasFoundNoOther = [this, isThere = table_.presence()] { return !way() && isThere(); };
    dialogs_.confirm(POPUP_TYPE::BuyCoins, "You are running out of energy. Get more energy", "Yes", "No", onAnswer,
                     hasFoundNoOther);
}

// The table that the player comes back to will tell whether the link leads elsewhere.
void Joining::followLink() {
    if (way().state() != State::Returning && screen_.runningLobby()) joinLinkedTable();
}

void Joining::joinLinkedTable() {
    if (const std::optional<WayToTable::Wish> link = wishOfLink()) joinPublicTable(link->kind, link->code);
}

void Joining::leaveForLink() {
    const std::optional<WayToTable::Wish> link = wishOfLink();
    if (!link || way().leadsTo(*link)) return;
    leave();
    navigation_.goBackToGameSelection();
    if (screen_.runningLobby()) joinLinkedTable();  // else the new lobby does
}

void Joining::askForActiveTable() {
    if (way().wish()) return;  // asked for since the line stands, in place of any seat before
    way().returning("");
    say("Checking for any previous games");
    checkSeat(0);
}

void Joining::checkSeat(int refusals) {
    const auto ask = [this, refusals] {
        request<talk_common::CheckActiveGameTask>(
            [](auto& task, const buzz::Jid& gameServer) { task.GetActiveTable(gameServer); },
            [this, refusals, step = way().step()](bool ok, const talk_common::ActiveGameCheckStruct& reply) {
                if (way().state() == State::Returning) way().shows(nullptr);
                if (!ok) return checkSeat(refusals + 1);
                const auto take = [this, refusals, step, table = reply.table.Str()] {
                    takeActiveTable(table, step, refusals);
                };
                if (!screen_.runningSplash()) return take();
                // The splash may have asked for the lobby in this very frame; a running game must not be lost to that.
                navigation_.lobbyGate().waitAhead([this, take] {
                    navigation_.arriveAtGameSelection();
                    take();
                });
            });
    };
    if (refusals < 2) return ask();
    timers_.once(kCheck, static_cast<float>(1 << std::min(refusals - 2, kMostDoublings)), ask);
}

void Joining::takeActiveTable(const std::string& tableId, int step, int refusals) {
    if (table_.isCurrentTable(tableId)) way().released("");
    way().seated(tableId);
    const bool isLeft = way().hasLeft(tableId);
    if (isLeft) leaveGame(tableId, refusals);
    if (way().step() != step || way().wish()) return;  // what has come in between has an answer of its own

    const std::string seat = isLeft ? "" : tableId;
    if (way().state() == State::None && isShownAt(seat)) return;
    if (!seat.empty()) return joinActiveTable(seat, true, refusals);
    const bool isPromised = !way().seat().empty();
    endWay();
    if (isPromised) dialogs_.showError("Error Joining Active Game");
    navigation_.goBackToGameSelection();
    SignalNoTable();
}

void Joining::awaitTable(int refusals) {
    timers_.once(kSilence, kLongestSilence, [this, refusals, step = way().step()] {
        if (way().step() != step) return;  // it has described itself, or the player has gone on
        if (way() || !table_.currentGame()) way().returning(way().seat());
        checkSeat(refusals + 1);
    });
}

// Who has left, or whose game is over, may still look at the result.
bool Joining::isShownAt(const std::string& tableId) const {
    const YarvelGame* game = table_.currentGame();
    const TableState state = game ? game->getGameState() : TABLE_DESTROYED;
    if (!tableId.empty()) return state != TABLE_DESTROYED && table_.isCurrentTable(tableId);
    return state == TABLE_DESTROYED || state == TABLE_GAME_RESULT || way().hasLeft(game->getTableId());
}

void Joining::joinActiveTable(const std::string& tableId, bool showNotice, int refusals) {
    way().returning(tableId);
    if (showNotice) say("Joining active game");
    request<talk_common::JoinActiveGameTask>(
        [tableId, showNotice](auto& task) { task.JoinActiveTable(buzz::Jid(tableId), showNotice ? "yes" : "no"); },
        [this, showNotice, refusals, step = way().step()](bool ok, const talk_common::JoinActiveGameStruct&) {
            if (way().step() != step) return;  // the player has gone, or the table has been quicker than this
            if (!ok) return checkSeat(refusals + 1);
            if (!showNotice) return void(endWay());
            say("Fetching game information.");
            awaitTable(refusals);
        });
}

bool Joining::leave() {
    const bool isAnywhere = way().wish() || !way().seat().empty() || table_.currentGame();
    if (isAnywhere) leaveWay();
    leaveTable(table_.currentTableId());
    return isAnywhere;
}

void Joining::leaveTable(const std::string& tableId) {
    if (!table_.isCurrentTable(tableId) || model()->getGameState() == TABLE_DESTROYED) return;
    if (way().state() == State::Returning) leaveWay();
    model()->leaveTable();
}

void Joining::leaveWay() {
    const std::string seat = way().seat();
    const bool isUnanswered = way().state() == State::Asked;
    const WayToTable::Wish wish = endWay();
    if (isUnanswered) way().givenUp(wish);
    if (!seat.empty() && !table_.isCurrentTable(seat)) leaveGame(seat);
}

void Joining::leaveGame(const std::string& tableId, int refusals) {
    way().left(tableId);
    request<game_tasks::LeaveGameTask>([tableId](auto& task) { task.LeaveGame(buzz::Jid(tableId)); },
                                       [this, tableId, refusals](bool ok, const game_tasks::LeaveTableStruct& reply) {
                                           if (!ok) {
                                               OnPlayerLeaveTableError(reply.sender);
                                               return checkSeat(refusals + 1);
                                           }
                                           way().released(tableId);
                                           OnPlayerLeaveTableSuccess(reply.sender);
                                       });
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

WayToTable::Wish Joining::arrive() {
    forgetLink();
    return endWay();
}

WayToTable::Wish Joining::endWay() {
    forgetLinkOf(way());
    const bool isOnWay = static_cast<bool>(way());
    WayToTable::Wish wish = way().ended();
    if (isOnWay) table_.SignalWayEnded();
    return wish;
}

}  // namespace roles
