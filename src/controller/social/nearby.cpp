/*
 * Publishes the player's party to devices nearby and shows the parties heard from them. Requests
 * enter through nearbyActions, and the results of a search end in the panel. The flag
 * isToBePublished_ holds what the player wants, not what the service has done. A renewal therefore
 * takes two steps: publishAnew stops the service but keeps the flag, and resumePublishing later
 * publishes again with the table's current data.
 */
#include "controller/social/nearby.h"

#include "controller/role_body.h"
#include "controller/social/nearby_listener.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"

using quobi::logLine;

namespace roles {
namespace {

constexpr char kCheckBoxTag[] = "NearbyListener:: onPublishSuccess";

}  // namespace

// Stops publishing the party when the player leaves its table.
Nearby::Nearby(const Basics& basics) : Role(basics), nearbyListener_(std::make_unique<NearbyListener>(basics, *this)) {
    table_.SignalLetGo.connect([this] {
        // The saved tick is cleared at once, without waiting for the service to confirm the stop.
        engine::settings().setBool(keys::kNearbyCheckBox, false);
        nearbyActions(NEARBY_ACTIONS::StopPublish);
    });
}
// Defined here because the unique_ptr member needs the complete NearbyListener type to delete it.
Nearby::~Nearby() = default;

void Nearby::nearbyActions(NEARBY_ACTIONS action) {
    NearbyHandler& service = *NearbyHandler::getInstance();
    switch (action) {
        case NEARBY_ACTIONS::Publish:
            return publishParty();
        case NEARBY_ACTIONS::StopPublish:
            // Cleared before the service is called, so that a confirmation of this stop does not
            // make resumePublishing publish again.
            isToBePublished_ = false;
            service.stopPublish();
            return logLine("NearbyActions::Stop_Publish", "nearby Stop_Publish");
        case NEARBY_ACTIONS::Subscribe:
            // Renewed before each search, because onSearchBegun calls it to decide whether the
            // panel may still open.
            isSearchAwaited_ = news_.attention();
            return service.subscribe();
        case NEARBY_ACTIONS::StopSubscribe:
            return service.stopSubscribe();
        case NEARBY_ACTIONS::StopConnection:
            return service.stopConnection();
    }
}

void Nearby::publishParty() {
    constexpr char kTag[] = "NearbyActions::Publish";
    // Each early return below leaves the flag false, so a party that cannot be published is not
    // resumed later.
    isToBePublished_ = false;
    const YarvelGame* game = table_.currentGame();
    if (!game || table_.getGameType() == game_type::kPublic) return;
    logLine(kTag, "nearby Publish");
    // The text "false" counts as a missing name, just like an empty one.
    if (game->getPartyName().empty() || game->getPartyName() == "false") {
        tellOfNearbyFailure();
        deselectParallaxCheckBox(false);
        return logLine(kTag, "Return without publishing");
    }
    const NearbyPartyInfoStruct party{.partyAdmin = game->getPartyAdmin(),
                                      .partyName = game->getPartyName(),
                                      .partyCode = game->getPartyCode(),
                                      .tableId = game->getTableId(),
                                      .publishTime = std::to_string(CMainApp::GetUTCTimeIntervalSince1970()),
                                      .publisher = me_.myBareJid()};
    // Set before the call to the service, so that an immediate answer already finds the flag true.
    isToBePublished_ = true;
    NearbyHandler::getInstance()->publish(party.text());
}

void Nearby::publishAnew() {
    // Does nothing unless the party is wanted. The flag stays true, which tells resumePublishing
    // that this stop is only half of a renewal.
    if (isToBePublished_) NearbyHandler::getInstance()->stopPublish();
}

bool Nearby::resumePublishing() {
    // publishParty can clear the flag, for example when the table is gone or the party has no
    // name. So the flag is read again for the return value.
    if (isToBePublished_) publishParty();
    return isToBePublished_;
}

void Nearby::tellOfNearbyFailure() {
    dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::Message, "Something Went Wrong, Try After Some Time", 2);
}

void Nearby::nearbyMessageRecvd(const std::string& text) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "YARVEL QUIZ", "Nearby Content is : %s ", text.c_str());
    if (nearbyParties_.hear(text)) refreshNearbyPanel();
}

void Nearby::nearbyMessageLost(const std::string& text) {
    nearbyParties_.lose(text);
    refreshNearbyPanel();
}

void Nearby::refreshNearbyPanel() {
    // With the panel closed, only the stored list changes.
    if (auto* panel = panels_.findOpenPanel<NearbyPanel>(PanelKind::Nearby)) panel->setList(nearbyParties_.texts());
}

// Opens the panel only if the screen is unchanged, because the search may start late: the service needs some time, or
// asks the player for permission first.
void Nearby::onSearchBegun() {
    // Going on would reach showNearbyLayer, which empties the list, and the parties already found
    // would vanish from the open panel.
    if (panels_.isPanelOpen(PanelKind::Nearby)) return;  // the player has started the search twice
    if (isSearchAwaited_()) return showNearbyLayer();
    nearbyActions(NEARBY_ACTIONS::StopSubscribe);
    // The search has been given up, so the button must work again for the next attempt.
    disableOrEnableSearchNearbyBtn(true);
}

void Nearby::showNearbyLayer() {
    nearbyParties_.clear();
    const LobbyScreen* lobby = screen_.runningLobby();
    // Without the game selection there is no place for the panel, so the search ends too.
    if (!lobby || !lobby->isGameSeletionMenu()) return nearbyActions(NEARBY_ACTIONS::StopSubscribe);
    panels_.openPanel<NearbyPanel>(PanelKind::Nearby, [](NearbyPanel& panel) { panel.setList({}); });
}

void Nearby::deselectParallaxCheckBox(bool selected) {
    LobbyScreen* lobby = screen_.runningLobby();
    if (!lobby) return;
    logLine(kCheckBoxTag, "CHECKBOX NEARBY For PartyInfo Dialog ");
    // An open party info dialog takes precedence: only its box changes, and the lobby's own box is
    // left alone.
    if (auto* partyInfo = dialogs_.findDialog<PartyInfoDialog>(DialogSlot::PartyInfo))
        return partyInfo->setNearbyCheckBox(selected);
    logLine(kCheckBoxTag, "PARALLAX OBJ");
    logLine(kCheckBoxTag, "PARTYLAYER NEARBY");
    logLine(kCheckBoxTag, "CHECKBOX NEARBY");
    logLine(kCheckBoxTag, selected ? "CHECKBOX NEARBY True" : "CHECKBOX NEARBY False");
    lobby->setNearbyCheckBox(selected);
}

void Nearby::deselctGameplayCheckBox(bool selected) {
    logLine(kCheckBoxTag, "gameplay OBJ");
    auto* partyInfo = dialogs_.findDialog<PartyInfoDialog>(DialogSlot::PartyInfo);
    // Both are needed: the open dialog and a running play scene. Otherwise the call changes
    // nothing.
    if (partyInfo && screen_.runningPlay()) partyInfo->setNearbyCheckBox(selected);
}

void Nearby::disableOrEnableSearchNearbyBtn(bool enabled) {
    if (auto* party = dialogs_.findDialog<PartyDialog>(DialogSlot::Party)) party->enableNearbySearch(enabled);
}

}  // namespace roles
