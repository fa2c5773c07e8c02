#include "controller/play/joining.h"

#include "controller/economy/store.h"
#include "controller/flow/navigation.h"
#include "controller/role_body.h"
#include "protocol/game/table_requests.h"
#include "session/active_table_requests.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

// The server has no other way to say so.
constexpr char kRefusedForEnergy[] = "Error! You do not have energy to play for now.";

// Null for a public game, whose search the lobby shows itself.
const char* noticeOfJoining(const std::string& type, const std::string& code) {
    if (type == game_type::kRelearning) return "Joining relearning game . . .";
    if (code.empty()) return nullptr;
    return type == game_type::kParty ? "Joining party . . ." : "Joining game . . .";
}

// What a link has asked for, as it is stored.
std::optional<WayToTable> wayOfLink() {
    const std::string party = engine::settings().getText(keys::kParkedPartyCode);
    if (!party.empty()) return WayToTable{.kind = game_type::kParty, .code = party, .keepsLink = true};
    if (engine::settings().getText(keys::kParkedPublicJoin).empty()) return std::nullopt;
    return WayToTable{.kind = game_type::kPublic, .keepsLink = true};
}

}  // namespace

Joining::Joining(const Basics& basics, Navigation& navigation, Store& store)
    : Role(basics), navigation_(navigation), store_(store) {
    me_.SignalLoggedOut.connect([this] { table_.loseWay(); });
    me_.SignalAccountChanged.connect([this] { table_.markGivenBack(""); });
    table_.SignalWayEnded.connect([this] { dialogs_.removeMessageDialog(); });
}

void Joining::joinPublicTable(const std::string& type, const std::string& code) {
    setOut({.kind = type, .code = code});
}

bool Joining::setOut(WayToTable to) {
    if (!me_.isLoggedIn()) return false;  // the request would be dropped, and its notice stay
    const std::shared_ptr<WayToTable> way = table_.setOut(std::move(to));
    if (!way) return false;
    if (const char* notice = noticeOfJoining(way->kind, way->code)) {
        dialogs_.showMessageUntilRemoved(POPUP_TYPE::Message, notice);
    }
    request<game_tasks::JoinPublicGameTask>(
        [type = way->kind, code = way->code](auto& task, const buzz::Jid& gameServer) {
            task.JoinPublicGame(gameServer, code, type);
        },
        [this, asked = *way, stillAsked = std::weak_ptr(way)](bool ok, const std::string& tableOrError) {
            if (stillAsked.expired()) return ok ? table_.refuseLateSeat(tableOrError, asked) : void();
            if (!ok) return OnJoinPublicTableError(tableOrError);
            table_.seatGranted(tableOrError);
            table_.clearCurrentGame();  // its seat has been given up for this one
            navigation_.OnJoinPublicTableSuccess();
        });
    return true;
}

void Joining::followLink() {
    if (table_.way() && table_.way()->isReturn) return;  // that table will tell whether the link leads elsewhere
    const std::optional<WayToTable> way = wayOfLink();
    if (!way || !screen_.runningLobby()) return;
    if (setOut(*way) && way->kind == game_type::kPublic) {
        dialogs_.showMessageUntilRemoved(POPUP_TYPE::Message, "Searching for game");
    }
}

void Joining::leaveForLink() {
    const std::optional<WayToTable> way = wayOfLink();
    if (!way || (table_.way() && table_.way()->leadsWhere(*way))) return;
    const std::string seat = table_.way() && table_.way()->isReturn ? table_.way()->seatAt : table_.currentTableId();
    if (!seat.empty()) table_.giveBack(seat);
    table_.loseWay();
    dialogs_.removeMessageDialog();
    navigation_.goBackToGameSelection();
    followLink();
}

void Joining::OnJoinPublicTableError(const std::string& error) {
    table_.endWay();
    // The server may have given the old seat up for this one already.
    if (table_.currentGame() && table_.currentGame()->getGameState() != TABLE_DESTROYED) {
        leaveTable(table_.currentTableId());
    }
    screen_.updateChips();
    if (error == kRefusedForEnergy) return offerEnergy();
    dialogs_.showError(error);
    navigation_.goBackToGameSelection();
}

void Joining::offerEnergy() {
    const auto onAnswer = [this](bool wanted) {
        panels_.hideAnyOpenLayers();
        if (!wanted) return navigation_.goBackToGameSelection();
        store_.setEnergyStoreSource("Low energy popup");
        store_.getIAPListForEnergy();
    };
    const auto hasFoundNoOther = [this, isThere = table_.presence()] { return !table_.way() && isThere(); };
    dialogs_.confirm(POPUP_TYPE::BuyCoins, "You are running out of energy. Get more energy", "Yes", "No", onAnswer,
                     hasFoundNoOther);
}

void Joining::joinActiveTable(const std::string& tableId, bool showNotice) {
    const auto way = table_.setOut({.code = tableId, .seatAt = tableId, .isReturn = showNotice, .keepsLink = true});
    if (!way) return;
    if (showNotice) dialogs_.showMessageUntilRemoved(POPUP_TYPE::Message, "Joining active game");
    request<talk_common::JoinActiveGameTask>(
        [tableId, showNotice](auto& task) { task.JoinActiveTable(buzz::Jid(tableId), showNotice ? "yes" : "no"); },
        [this, showNotice, asked = std::weak_ptr(way)](bool ok, const talk_common::JoinActiveGameStruct&) {
            if (asked.expired()) return;  // the player has gone back, or the table has been quicker than this
            if (!ok) return OnJoinActiveTableError();
            if (!showNotice) return table_.endWay();
            dialogs_.showMessageUntilRemoved(POPUP_TYPE::Message, "Fetching game information.");
        });
}

void Joining::OnJoinActiveTableError() {
    table_.loseWay();
    dialogs_.removeMessageDialog();
    dialogs_.showError("Error Joining Active Game");
    navigation_.goBackToGameSelection();  // a running game will hear no more of its table
    followLink();
}

bool Joining::giveUpWay() {
    const std::shared_ptr<WayToTable> way = table_.way();
    table_.endWay();
    if (!way) return false;
    if (!way->seatAt.empty()) table_.giveBack(way->seatAt);
    return true;
}

void Joining::leaveTable(const std::string& tableId) {
    if (!table_.isCurrentTable(tableId)) return;
    if (table_.way() && table_.way()->isReturn) table_.endWay();
    model()->leaveTable();
}

void Joining::leaveGame(const std::string& tableId) {
    table_.markGivenBack(tableId);
    const auto onReply = [this](bool ok, const game_tasks::LeaveTableStruct& reply) {
        if (!ok) return OnPlayerLeaveTableError(reply.sender);
        OnPlayerLeaveTableSuccess(reply.sender);
    };
    request<game_tasks::LeaveGameTask>([tableId](auto& task) { task.LeaveGame(buzz::Jid(tableId)); }, onReply);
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

}  // namespace roles
