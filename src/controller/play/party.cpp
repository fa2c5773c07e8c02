#include "controller/play/party.h"

#include <algorithm>

#include "controller/play/seat_manager.h"
#include "controller/role_includes.h"
#include "controller/social/chat.h"
#include "controller/social/nearby_party_discovery.h"
#include "platform/text/read_number.h"
#include "protocol/social/party_requests.h"
#include "table/yarvel_game.h"
#include "talk/clock.h"

namespace roles {
namespace {

constexpr double kExtensionSeconds = 60;

// Returns how many seconds are left until the party starts, or "" if the server has not sent this time. The push may
// have arrived a while ago, when the app was in the background. If the party should have started since then, returns 1,
// because the party starts only when a countdown ends.
std::string secondsToStart(const ExtendPartyStartTimeStruct& start) {
    const std::int64_t seconds = quobi::readInt64(start.timeToStart);
    if (seconds < 1) return start.timeToStart;
    const auto elapsedSeconds = static_cast<std::int64_t>((talk_base::Time() - start.arrivalTimeMs) / 1000);
    return std::to_string(std::max<std::int64_t>(1, seconds - elapsedSeconds));
}

// Logs how far the opening of the party dialog has progressed.
void logProgress(const char* mark) { quobi::logLine("YARVEL QUIZ", mark); }

}  // namespace

void Party::createAPartyTable() { seatManager_.joinPublicTable(game_type::kParty, ""); }

void Party::sendPartyChallenge(std::vector<std::string> friends) {
    seatManager_.leaveTable(table_.currentTableId());
    seatManager_.requestSeat({.gameType = game_type::kParty, .invitees = std::move(friends)});
}

void Party::setPartyName(const std::string& tableId, const std::string& name) {
    if (table_.currentGame()) setPartyConfig(tableId, name);
}

void Party::setPartyConfig(const std::string& tableId, const std::string& name) {
    sendRequestOrShowError<game_tasks::SetPartyConfigTask>(
        [tableId, name](auto& task) { task.SetPartyConfig(buzz::Jid(tableId), name, false); },
        [this, tableId, name](PartyConfigStruct& config) {
            if (config.partyName.empty()) config.partyName = name;  // The reply does not always repeat the name.
            if (table_.isCurrentTable(tableId)) updatePartyConfig(config);
        });
}

void Party::onPartyConfigReceived(const PartyConfigStruct& config) const {
    if (table_.isCurrentTable(config.sender)) updatePartyConfig(config);
}

void Party::updatePartyConfig(const PartyConfigStruct& config) const {
    if (config.partyName.empty()) return;  // The name is optional in the message.
    const std::string previousName = model()->getPartyName();
    model()->setPartyName(config.partyName);
    const std::string& name = model()->getPartyName();
    if (name != previousName) nearbyPartyDiscovery_.republishParty();
    if (auto* lobby = screen_.runningLobby()) lobby->updatePartyName(name);
}

void Party::extendStartPartyBy(const std::string& tableId, int seconds) {
    if (!table_.currentGame()) return;
    model()->setExtensionPending(true);
    const auto onReply =
        [this, notice = dialogs_.showMessageDialog(POPUP_TYPE::Message, "Increasing start time by +1 minute")](
            bool ok, const auto& reply) {
            if (ok) return;  // onPartyStartTimeReceived() gets the new time.
            if (YarvelGame* game = model()) game->setExtensionPending(false);
            dialogs_.showError(reply.error);
        };
    request<game_tasks::ExtendPartyStartTimeTask>(
        [tableId, seconds](auto& task) { task.ExtendPartyTimeBy(buzz::Jid(tableId), std::to_string(seconds)); },
        onReply);
}

void Party::onPartyStartTimeReceived(const ExtendPartyStartTimeStruct& start) const {
    if (!table_.isCurrentTable(start.sender)) return;
    model()->extendBeginGameWaitTime(kExtensionSeconds);
    if (auto* lobby = screen_.runningLobby()) lobby->updatePartyStartTime(secondsToStart(start));
}

void Party::startTheParty(const std::string& tableId) {
    if (!me_.isLoggedIn()) return;  // The countdown can end while the connection is lost.
    dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::Message, "Starting Party", 3);
    const auto onReply = [this, tableId](bool ok, const auto& reply) {
        if (ok) return onPartyStarted();
        // The server also rejects the request if it has just started the party itself.
        const bool hasStarted = table_.isCurrentTable(tableId) && model()->getGameState() > TABLE_WAITING;
        if (!hasStarted) dialogs_.showError(reply.error);
    };
    request<game_tasks::StartPartyTask>([tableId](auto& task) { task.StartTheParty(buzz::Jid(tableId)); }, onReply);
}

void Party::onPartyStarted() const {
    if (auto* lobby = screen_.runningLobby()) lobby->unschedulePartyTimer();
}

void Party::showLateJoinDialog(const std::string& letters) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "YARVELQUIZ", "LATE JOIN : %s", letters.c_str());
    if (!table_.currentGame()) return;
    const auto isUndecided = [this, isAtSameTable = table_.makeSameTableCheck(), status = model()->getMyStatus()] {
        return isAtSameTable() && model()->getMyStatus() == status && model()->getGameState() < TABLE_GAME_RESULT;
    };
    dialogs_.askForConfirmation(
        POPUP_TYPE::LateJoin, "You are late to the party ", "Start with " + letters, "Watch till next round",
        [this](bool wantsToPlay) { activatePlayer(table_.currentTableId(), wantsToPlay); }, isUndecided);
}

void Party::activatePlayer(const std::string& tableId, bool activate) {
    if (!table_.currentGame()) return;
    // Remembers the choice to watch, because the server may announce only players who take part.
    if (!activate) model()->setMyStatus(STATUS_WATCHING);
    sendRequestOrShowError<game_tasks::ActivatePlayerTask>(
        [tableId, activate](auto& task) { task.ActivatePlayer(buzz::Jid(tableId), activate); },
        [notice = dialogs_.showMessageDialog(POPUP_TYPE::Message, "Activating Player")](const auto&) {});
}

void Party::onPlayerActivated(const ActivatePlayerStruct& player) const {
    if (!table_.isCurrentTable(player.sender)) return;
    YarvelGame& game = *model();
    if (player.activate != "true") {
        if (me_.isMe(player.player)) game.setMyStatus(STATUS_WATCHING);
        return;
    }
    if (!me_.isMe(player.player)) {
        // Uses the model's queue, because the event that adds the player to the table may still be waiting there.
        game.addOnIncomingNetworkEvent(
            {IncomingNetworkEvent::Type::PlayerActivated, std::make_shared<ActivatePlayerStruct>(player)});
        return;
    }
    game.setPlayerStatusForId(player.player, player.status);
    if (CallBackHandler* scene = screen_.currentHandler()) scene->activatePlayer(player.player);
}

void Party::joinPartyDialog() {
    logProgress("4290");
    panels_.hideAnyOpenLayers();
    chat_.getOrCreateChatDatabase();
    if (!screen_.mainLayer()) return;

    logProgress("4295");
    if (dialogs_.findDialog(DialogSlot::Info)) dialogs_.removeInfoDialog();
    logProgress("4297");

    logProgress("4299");
    if (!dialogs_.findDialog(DialogSlot::Party)) logProgress("4301");
    const Dialog* dialog = dialogs_.openDialog(DialogSlot::Party);
    logProgress("4303");
    if (!dialog) return;

    logProgress("4306");
    logProgress("4308");
}

void Party::partyInfoDialog() {
    if (dialogs_.findVisibleDialog(DialogSlot::Info)) return;
    dialogs_.openDialog(DialogSlot::PartyInfo);
    dialogs_.closeDialogWhenIrrelevant(DialogSlot::PartyInfo, table_.makeSameTableCheck());
}

}  // namespace roles
