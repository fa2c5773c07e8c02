/*
 * Keeps the player's tournament registrations in one list, which is filled by replies to
 * registration requests, by payment messages and by the configuration. Each source passes its
 * media links on for download, and the first two also report to the web page over the lobby. The
 * other half works on the current table: it starts a tournament, decides whether closing a web
 * page also leaves the table, and joins the table again after a pause.
 */
#include "controller/play/tournaments.h"

#include <algorithm>

#include "controller/content/tournament_content.h"
#include "controller/economy/admin_messages.h"
#include "controller/flow/navigation.h"
#include "controller/play/seat_manager.h"
#include "controller/role_includes.h"
#include "engine/pictures/sprite.h"
#include "platform/text/read_number.h"
#include "protocol/account/account_requests.h"
#include "protocol/account/content.h"
#include "table/yarvel_game.h"

namespace roles {

Tournaments::Tournaments(const CommonRoles& commonRoles, Navigation& navigation, SeatManager& seatManager,
                         TournamentContent& content, AdminMessages& adminMessages)
    : Role(commonRoles),
      navigation_(navigation),
      seatManager_(seatManager),
      tournamentContent_(content),
      adminMessages_(adminMessages) {
    // Registrations belong to one account, so the next account must not inherit them.
    me_.SignalAccountChanged.connect([this] { tournamentRegistrations_.clear(); });
}

// Defined here because the header only forward-declares engine::Sprite, while the Ref member may
// need the full type when it is destroyed.
Tournaments::~Tournaments() = default;

void Tournaments::notifyTournamentRegistration(const std::string& tournamentId) {
    request<game_tasks::TournamentRegistrationNotifierTask>(
        [tournamentId](auto& task, const buzz::Jid& gameServer) {
            task.notifyRegistration(gameServer, tournamentId, "", "");
        },
        [this](bool ok, const Registration& registration) {
            // A rejected request leaves the list unchanged and sends nothing to the web page.
            if (ok) onNotifyTournamentRegistrationSucess(registration);
        });
}

void Tournaments::onNotifyTournamentRegistrationSucess(const Registration& registration) {
    tournamentRegistrations_.push_back(registration);
    // Without a media link there is nothing to download, but the registration still counts and the
    // page still gets its reply.
    if (!registration.media_link.empty()) downloadTournamentContent({registration});
    notifyWebPage(registration.tour_id, registration.reply);
}

void Tournaments::notifyWebPage(const std::string& tournamentId, const std::string& reply) const {
    // The page receives the ID and the reply as one text: "t1" and "ok" become "t1,ok". If no
    // lobby is running, the reply is dropped.
    if (auto* lobby = screen_.runningLobby()) lobby->notifyTournamentRegistration(tournamentId + "," + reply);
}

void Tournaments::onPaidTournamentInfoReceived(const PaidTournamentStruct& payment) {
    if (!payment.reply.empty()) {
        // The texts are copied into the callback because it may run later, when `payment` no
        // longer exists.
        popUpQueue_.openWhenPlayerIsFree(
            "payment for " + payment.tour_id, [this, text = payment.reply, url = payment.redirection_url] {
                // Without a URL, the message closes by itself. With one, the player must confirm
                // first, and only then does the page open.
                if (url.empty()) return dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::Message, text, 3);
                dialogs_.showOkMessage(text, [this, url] { adminMessages_.executeInternalWebViewRequest(url); });
            });
    }

    const Registration registration{.tour_id = payment.tour_id, .media_link = payment.media_link, .ttl = payment.ttl};
    // Searches by ID so that a repeated message for the same tournament does not add a second
    // entry. If the list holds "t1" with `registration` false, a message for "t1" sets the flag
    // and the list keeps its length.
    const auto existing = std::ranges::find(tournamentRegistrations_, payment.tour_id, &Registration::tour_id);
    if (existing == tournamentRegistrations_.end()) {
        tournamentRegistrations_.push_back(registration);
    } else {
        existing->registration = true;  // It was false if an earlier reply demanded payment first.
    }
    // Uses the link and lifetime from this message, even if the list already had an entry for the
    // tournament.
    downloadTournamentContent({registration});
    notifyWebPage(payment.tour_id, payment.reply);
}

void Tournaments::setTournamentRegistrations(std::vector<Registration> registrations) {
    // Entries from earlier replies disappear here unless the new list contains them too.
    tournamentRegistrations_ = std::move(registrations);
    if (!tournamentRegistrations_.empty()) downloadTournamentContent(tournamentRegistrations_);
}

void Tournaments::downloadTournamentContent(const std::vector<Registration>& registrations) {
    ContentDownloadStruct download;
    for (const Registration& registration : registrations) {
        // The lifetime arrives as text, so it is converted to a number here.
        download.contents.push_back(
            {registration.media_link, registration.tour_id, quobi::readNumber(registration.ttl)});
    }
    tournamentContent_.OnContentDownloadReceived(download);
}

std::string Tournaments::getTournamentRegistrationInfoList() const {
    std::string ids;
    for (const Registration& entry : tournamentRegistrations_) {
        // Entries that still wait for payment are skipped. With "t1" and "t3" registered and "t2"
        // unpaid, the result is "t1:t3:". The last colon stays, and without registrations the text
        // is empty.
        if (entry.registration) ids += entry.tour_id + ":";
    }
    return ids;
}

bool Tournaments::getUserRegistartionStatus(const std::string& tournamentId) const {
    // An entry alone is not enough, because its flag may be false.
    return std::ranges::any_of(tournamentRegistrations_, [&](const Registration& entry) {
        return entry.registration && entry.tour_id == tournamentId;
    });
}

void Tournaments::sendStartTournament(const std::string& tournamentId) {
    seatManager_.joinPublicTable(game_type::kTournament, tournamentId);
}

void Tournaments::webViewCloseButtonPressed() {
    // The order matters: isResultShownOnWebPage() dereferences the current game, and
    // isInTournament() has checked that there is one.
    if (!isInTournament() || !isResultShownOnWebPage()) return;
    seatManager_.leaveShownTableIfAny();
    navigation_.goBackToGameSelection();
}

// Returns whether the screen below the web page is the empty result screen of a tournament. This also applies if a link
// has replaced the page with the result.
bool Tournaments::isResultShownOnWebPage() const {
    const YarvelGame& game = *table_.currentGame();
    // After a restart, the lobby shows the result. After a lost connection, the model does not contain the result that
    // the play scene still shows.
    const PlayScreen* play = screen_.runningPlay();
    const bool isResultShown = play ? play->isResultShown() : game.getGameState() == TABLE_GAME_RESULT;
    const auto result = game.getGameResultStruct();
    // A missing result counts as shown on a web page. A result with an empty page URL does not, so
    // closing some other page then keeps the player at the table.
    return isResultShown && (!result || !result->resultPageUrl.empty());
}

void Tournaments::rejoinTournamentAfterPause() {
    // Nothing to do while the player is logged out: the next login brings the current question anyway.
    if (!me_.isLoggedIn() || !screen_.runningLobby()) return;
    // Relies on the order of the game states: those before TABLE_GAME_RESULT count as waiting, so
    // a finished tournament is not joined again.
    const bool isWaiting = isInTournament() && table_.currentGame()->getGameState() < TABLE_GAME_RESULT;
    // A join or return that is already running is left alone.
    if (isWaiting && !seatState().isJoiningOrReturningToTable()) seatManager_.joinActiveTable(table_.currentTableId());
}

bool Tournaments::isInTournament() const {
    // The game type is only read if there is a table.
    return table_.currentGame() && table_.getGameType() == game_type::kTournament;
}

void Tournaments::updateTournamentButton() const {
    auto* lobby = screen_.runningLobby();
    if (!lobby) return;
    lobby->updateTournamentButton();
    lobby->updateRelearningButton();
}

void Tournaments::updateTournamentPromoButton() const {
    if (auto* lobby = screen_.runningLobby()) lobby->updateTournamentPromoButton();
}

void Tournaments::downloadTournamentData() {
    if (!announcedEvent_) return;
    downloads_.downloadPicture(Downloads::makeUrgentRequest(announcedEvent_->eventBackgroundUrl),
                               [this](engine::Ref<engine::Texture> picture) {
                                   themeBackgroundImage_ = engine::Sprite::fromTexture(std::move(picture));
                               });
}

}  // namespace roles
