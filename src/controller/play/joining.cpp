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

}  // namespace

void Joining::joinPublicTable(const std::string& type, const std::string& code) {
    if (!type.empty()) table_.setGameType(type);
    if (const char* notice = noticeOfJoining(type, code)) dialogs_.showMessageDialog(POPUP_TYPE::Message, notice);
    request<game_tasks::JoinPublicGameTask>(
        [type, code](auto& task, const buzz::Jid& gameServer) { task.JoinPublicGame(gameServer, code, type); },
        [this](bool ok, const std::string& tableOrError) {
            if (!ok) return OnJoinPublicTableError(tableOrError);
            navigation_.OnJoinPublicTableSuccess();
        });
}

void Joining::OnJoinPublicTableError(const std::string& error) {
    Navigation::forgetParkedJoins();
    SignalJoinRefused();
    dialogs_.removeMessageDialog();
    screen_.updateChips();
    if (error == kRefusedForEnergy) return offerEnergy();
    dialogs_.showError(error);
    navigation_.goBackToGameSelection(false);
}

void Joining::offerEnergy() {
    dialogs_.confirm(POPUP_TYPE::BuyCoins, "You are running out of energy. Get more energy", "Yes", "No",
                     [this](bool wanted) {
                         panels_.hideAnyOpenLayers();
                         if (!wanted) return navigation_.goBackToGameSelection(false);
                         store_.setEnergyStoreSource("Low energy popup");
                         store_.getIAPListForEnergy();
                     });
}

void Joining::joinActiveTable(const std::string& tableId, bool showNotice) {
    joiningActiveTable_ = showNotice;
    if (showNotice) dialogs_.showMessageDialog(POPUP_TYPE::Message, "Joining active game");
    request<talk_common::JoinActiveGameTask>(
        [tableId, showNotice](auto& task) { task.JoinActiveTable(buzz::Jid(tableId), showNotice ? "yes" : "no"); },
        [this](bool ok, const talk_common::JoinActiveGameStruct&) {
            if (!ok) return OnJoinActiveTableError();
            // The table's description removes the notice. When that has come first, nothing would remove a new one.
            if (dialogs_.findDialog(DialogSlot::Message)) {
                dialogs_.showMessageDialog(POPUP_TYPE::Message, "Fetching game information.");
            }
        });
}

void Joining::OnJoinActiveTableError() {
    joiningActiveTable_ = false;
    dialogs_.removeMessageDialog();
    dialogs_.showError("Error Joining Active Game");
    if (screen_.runningPlay()) return navigation_.goBackToGameSelection(false);  // its table will say no more
    if (auto* lobby = screen_.runningLobby()) lobby->resetBackToGameSelection();
}

void Joining::leaveTable(const std::string& tableId) {
    if (table_.isCurrentTable(tableId)) table_.currentGame()->leaveTable();
}

void Joining::leaveGame(const std::string& tableId) {
    const auto onReply = [this](bool ok, const game_tasks::LeaveTableStruct& reply) {
        if (!ok) return OnPlayerLeaveTableError(reply.sender);
        OnPlayerLeaveTableSuccess(reply.sender);
    };
    request<game_tasks::LeaveGameTask>([tableId](auto& task) { task.LeaveGame(buzz::Jid(tableId)); }, onReply);
}

void Joining::OnPlayerLeaveTableSuccess(const std::string& tableId) {
    if (table_.isCurrentTable(tableId)) {
        table_.currentGame()->insertOnIncomingNetworkEvent({IncomingNetworkEvent::Type::LeaveConfirmed});
        return;
    }
    // A game that was still running at the login has been left for the party that a link leads to.
    const std::string partyCode = engine::settings().getText(keys::kParkedPartyCode);
    if (partyCode.empty()) return;
    joinPublicTable(game_type::kParty, partyCode);
    engine::settings().setText(keys::kParkedPartyCode, "");
}

void Joining::OnPlayerLeaveTableError(const std::string& tableId) const {
    if (table_.isCurrentTable(tableId)) {
        table_.currentGame()->insertOnIncomingNetworkEvent({IncomingNetworkEvent::Type::LeaveFailed});
    }
}

}  // namespace roles
