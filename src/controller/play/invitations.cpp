/*
 * Turns invitations from the server into banners and carries out the player's answer. Invitations
 * that were stored while the player was offline are requested when the lobby appears, and go
 * through the same handler as those that arrive during play. That handler separates withdrawals,
 * tournaments and ordinary tables. Accepting a table leads to a seat request, while accepting a
 * tournament leads to a web page or deep link. The outgoing direction sends challenges and invite
 * lists, and shows friends' replies.
 */
#include "controller/play/invitations.h"

#include "controller/flow/navigation.h"
#include "controller/play/seat_manager.h"
#include "controller/role_includes.h"
#include "platform/device/game_helper.h"
#include "platform/text/name_in_sentence.h"
#include "platform/web/external_urls.h"
#include "protocol/social/challenge_requests.h"
#include "protocol/store/reward_requests.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

constexpr int kTournamentBannerSeconds = 10;

// Returns the text for the banner. The server may leave out the text, and also the name of the inviter.
std::string invitationText(const GameChallengeStruct& invitation) {
    if (!invitation.message.empty()) return invitation.message;
    // Without a sender name, an invitation to a tournament reads "You are invited to a
    // tournament!".
    const std::string start = invitation.senderName.empty()
                                  ? "You are invited"
                                  : quobi::nameInSentence(invitation.senderName) + " invites you";
    return start + (invitation.tableType == game_type::kTournament ? " to a tournament!" : " to a game!");
}

}  // namespace

Invitations::Invitations(const CommonRoles& commonRoles, Navigation& navigation, SeatManager& seatManager)
    : Role(commonRoles), navigation_(navigation), seatManager_(seatManager) {
    navigation_.SignalLobbyShown.connect([this] {
        // After a restart of the program, the lobby opens for a moment before the player returns to a running game. The
        // banners would then cover the question.
        const bool mayOpenGame = seatState().isReturningToTable() && seatState().hasSeat();
        // Both conditions must hold to skip the request. A player who is returning but has no seat
        // still gets the invitations now.
        if (!mayOpenGame) askForGameRequests();
    });
}

void Invitations::askForGameRequests() {
    request<game_tasks::GetGameInvitationsTask>(
        [](auto& task, const buzz::Jid& gameServer) {
            // Prevents a missing reply from ending the login. Otherwise the next login would send this request again,
            // and could end for the same reason.
            task.keeps_login_without_reply = true;
            task.GetGameInvitations(gameServer);
        },
        [this](bool ok, const OfflineInvitations& stored) {
            // A failure stays silent, because the player did not ask for this request. The next
            // time the lobby is shown, it is sent again.
            if (!ok) return;
            for (const GameChallengeStruct& invitation : stored.invitations) onGameChallengeReceived(invitation);
        });
}

void Invitations::onGameChallengeReceived(const GameChallengeStruct& invitation) {
    // Checked before the type, so that a withdrawal never opens a banner.
    if (invitation.destroy) {
        banners_.remove(Banner::Kind::Challenge, invitation.tableId);
        // The player may have accepted already. Removing the banner would not undo that, so the
        // seat manager must hear of the withdrawal too.
        seatManager_.onInvitationWithdrawn(invitation.tableId);
    } else if (invitation.tableType == game_type::kTournament) {
        showTournamentInvitation(invitation);
    } else {
        showTableInvitation(invitation);
    }
}

void Invitations::showTableInvitation(const GameChallengeStruct& invitation) {
    if (invitation.tableId.empty() || seatState().hasSeatAt(invitation.tableId)) return;
    // Captures a copy of the invitation, because the answer comes long after the reference has
    // ended.
    const auto onAnswer = mainThread_.bindToOwner([this, invitation](bool accepted) {
        if (accepted) acceptTableInvitation(invitation);
    });
    // The key must stay the table's id, because a withdrawal removes the banner by that id.
    banners_.show({.kind = Banner::Kind::Challenge,
                   .text = invitationText(invitation),
                   .key = invitation.tableId,
                   .persist = true,
                   .onAnswered = onAnswer,
                   .playerId = invitation.sender});
}

void Invitations::acceptTableInvitation(const GameChallengeStruct& invitation) {
    // A dropped request brings the banner back through showTableInvitation(), which checks again
    // whether the player already has a seat there. The request must come before the condition
    // below, which reads the seat state that it leaves behind.
    seatManager_.requestSeat({.gameType = invitation.tableType,
                              .code = invitation.tablePassword,
                              .tableId = invitation.tableId,
                              .inviter = invitation.sender,
                              .onDropped = [this, invitation] { showTableInvitation(invitation); }});
    // Shows that the player is joining. But if the player is still at another table, the screen keeps showing that
    // table until it removes the player, or until the new table's description arrives.
    if (seatState().requestedSeat && !table_.currentGame()) navigation_.OnJoinPublicTableSuccess();
}

void Invitations::showTournamentInvitation(const GameChallengeStruct& invitation) {
    const YarvelGame* game = table_.currentGame();
    // Skips the tournament that the player is already in. Two empty keys would compare as equal,
    // so an invitation without a key is always shown.
    if (game && !invitation.entryKey.empty() && game->getEntryKey() == invitation.entryKey) return;
    const auto onAnswer = mainThread_.bindToOwner([this, invitation](bool accepted) {
        if (accepted) acceptTournamentInvitation(invitation);
    });
    banners_.show({.kind = Banner::Kind::Tournament,
                   .text = invitationText(invitation),
                   .key = invitation.entryKey,
                   .seconds = kTournamentBannerSeconds,
                   .persist = true,
                   .onAnswered = onAnswer});
}

void Invitations::acceptTournamentInvitation(const GameChallengeStruct& invitation) {
    if (screen_.runningSplash()) return;
    // Outside the lobby, the page could interrupt a game, so the server's message comes first and
    // the page opens from its callback. Without a message, the page opens at once.
    if (screen_.runningLobby() || invitation.popupMessage.empty()) {
        openTournamentPage(invitation);
    } else {
        dialogs_.showOkMessage(invitation.popupMessage, [this, invitation] { openTournamentPage(invitation); });
    }
}

void Invitations::openTournamentPage(const GameChallengeStruct& invitation) const {
    const std::string& url = invitation.gotoUrl;
    // The address comes from the server. Anything that is neither a web address nor a deep link is
    // ignored.
    if (!quobi::isWebUrl(url) && !GameHelper::getInstance()->isDeepLinkUrl(url)) return;
    // Looks up the scene only now, because it may have changed while the message was open. Without
    // a scene, nothing opens.
    if (CallBackHandler* scene = screen_.currentHandler()) scene->showWebView(url);
}

void Invitations::sendGameChallenge(const std::string& tableId, std::vector<std::string> friends) {
    if (!table_.isCurrentTable(tableId)) return;
    sendRequestOrShowError<game_tasks::GameChallengeTask>(
        [tableId, friends = std::move(friends)](auto& task) { task.SendGameChallenge(buzz::Jid(tableId), friends); },
        [](const auto&) {});
}

void Invitations::onInvitationResponseReceived(const InvitationResponseStruct& response) const {
    // A reply from someone who is not in the friend store is dropped, since the name for the text
    // comes from there.
    if (const auto friendRecord = g_mainApp->GetFriendStore().GetFriendByJabberId(response.playerId)) {
        banners_.showNotificationMessage(quobi::nameInSentence(friendRecord->GetFriendName()) + " " + response.reply, 2,
                                         false);
    }
}

void Invitations::sendInviteList(std::vector<EnergyRewardStruct> friends) {
    // The notice is removed by its text, so showing and removing must use the same constant.
    static constexpr char kNotice[] = "Sending Request";
    banners_.showNotificationMessage(kNotice, -1, false);
    const std::string picture = me_.getMineInfo() ? me_.getMineInfo()->getImageLink() : "";
    request<game_tasks::ShareViaRewardTask>(
        [friends = std::move(friends), picture](auto& task, const buzz::Jid& gameServer) {
            task.sendInviteeList(gameServer, friends, picture);
        },
        [this](bool ok, const ShareViaRewardStruct& reply) {
            // Comes before the check of the result, so that the notice also disappears after a
            // failure.
            banners_.removeNotificationWithMessage(kNotice);
            if (!ok) dialogs_.showError(reply.error);
        });
}

}  // namespace roles
