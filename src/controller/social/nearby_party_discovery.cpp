/*
 * Publishes the player's party through the nearby service and collects the parties that other
 * devices publish. Both jobs start in nearbyActions and continue when NearbyListener reports the
 * service's answer. Two flags record what is wanted in the meantime: shouldPublishParty_ for the
 * own party and isSearching_ for the search. To publish changed data, republishParty only stops
 * the service, and the confirmed stop leads through publishPartyAgainIfNeeded back to
 * publishParty. Found and lost parties change the list first and then the panel, if it is open.
 */
#include "controller/social/nearby_party_discovery.h"

#include "controller/role_includes.h"
#include "controller/social/nearby_listener.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"

using quobi::logLine;

namespace roles {
namespace {

constexpr char kCheckBoxTag[] = "NearbyListener:: onPublishSuccess";

}  // namespace

// Stops publishing the party when the player leaves its table.
NearbyPartyDiscovery::NearbyPartyDiscovery(const CommonRoles& commonRoles)
    : Role(commonRoles), nearbyListener_(std::make_unique<NearbyListener>(commonRoles, *this)) {
    table_.SignalTableLeft.connect([this] {
        // Clears the saved tick right away. The visible box follows when the service confirms the
        // stop.
        engine::settings().setBool(keys::kNearbyCheckBox, false);
        nearbyActions(NEARBY_ACTIONS::StopPublish);
    });
}
// The unique_ptr member needs the complete NearbyListener type for deletion, and the header only
// declares it.
NearbyPartyDiscovery::~NearbyPartyDiscovery() = default;

void NearbyPartyDiscovery::nearbyActions(NEARBY_ACTIONS action) {
    NearbyHandler& service = *NearbyHandler::getInstance();
    switch (action) {
        case NEARBY_ACTIONS::Publish:
            return publishParty();
        case NEARBY_ACTIONS::StopPublish:
            // Must be false before the stop is confirmed. Otherwise onStopPublishSuccess would
            // take the stop for a renewal and publish the party again.
            shouldPublishParty_ = false;
            service.stopPublish();
            return logLine("NearbyActions::Stop_Publish", "nearby Stop_Publish");
        case NEARBY_ACTIONS::Subscribe:
            // The device reports each party only once during a search, perhaps before it confirms the search. So if the
            // player requests the search twice, the parties must stay in the list.
            if (!std::exchange(isSearching_, true)) nearbyParties_.clear();
            // Taken anew for each request, even a repeated one, so that the check refers to the
            // screen of the latest request.
            isScreenUnchanged_ = popUpQueue_.makeScreenUnchangedCheck();
            return service.subscribe();
        case NEARBY_ACTIONS::StopSubscribe:
            // Makes the next Subscribe count as a new search, which starts with an empty list.
            isSearching_ = false;
            nearbyParties_.clear();
            return service.stopSubscribe();
        case NEARBY_ACTIONS::StopConnection:
            return service.stopConnection();
    }
}

void NearbyPartyDiscovery::publishParty() {
    constexpr char kTag[] = "NearbyActions::Publish";
    // Stays false on each early return below. Only a party whose message could be built is marked
    // for publishing.
    shouldPublishParty_ = false;
    const YarvelGame* game = table_.currentGame();
    // Without a table, or at a public one, nothing is published and no error is shown.
    if (!game || table_.getGameType() == game_type::kPublic) return;
    logLine(kTag, "nearby Publish");
    if (game->getPartyName().empty()) {
        showNearbyError();
        // Takes back the tick in the lobby, because no request goes to the service that could
        // clear it later.
        deselectParallaxCheckBox(false);
        return logLine(kTag, "Return without publishing");
    }
    // Reads the table at each call, so publishing again sends the current name and admin with a
    // new time. Other devices use that time to tell which message is newer. The application tag
    // keeps its default.
    const NearbyPartyInfoStruct party{.partyAdmin = game->getPartyAdmin(),
                                      .partyName = game->getPartyName(),
                                      .partyCode = game->getPartyCode(),
                                      .tableId = game->getTableId(),
                                      .publishTimeSeconds = std::to_string(CMainApp::GetUTCTimeIntervalSince1970()),
                                      .publisherJid = me_.myBareJid()};
    // Set before publish, because onPublishSuccess stops the publishing if it finds the flag
    // false.
    shouldPublishParty_ = true;
    NearbyHandler::getInstance()->publish(party.toMessage());
}

void NearbyPartyDiscovery::republishParty() {
    // Leaves the flag true on purpose: the new message goes out only after the service has
    // confirmed the stop.
    if (shouldPublishParty_) NearbyHandler::getInstance()->stopPublish();
}

bool NearbyPartyDiscovery::publishPartyAgainIfNeeded() {
    if (shouldPublishParty_) publishParty();
    // Read after publishParty, which clears the flag if the table is gone, is public or has no
    // party name. The listener then clears the check box.
    return shouldPublishParty_;
}

void NearbyPartyDiscovery::showNearbyError() {
    dialogs_.showMessageDialogWithTimeout(POPUP_TYPE::Message, "Something Went Wrong, Try After Some Time", 2);
}

void NearbyPartyDiscovery::nearbyMessageRecvd(const std::string& text) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "YARVEL QUIZ", "Nearby Content is : %s ", text.c_str());
    // Repeated, outdated and foreign messages return false, so the panel is not rebuilt for them.
    if (nearbyParties_.addOrUpdateParty(text)) refreshNearbyPanel();
}

void NearbyPartyDiscovery::nearbyMessageLost(const std::string& text) {
    nearbyParties_.remove(text);
    refreshNearbyPanel();
}

void NearbyPartyDiscovery::refreshNearbyPanel() {
    // Parties can arrive before the panel opens. They stay in the list, and showNearbyLayer hands
    // them over.
    if (auto* panel = panels_.findOpenPanel<NearbyPanel>(PanelKind::Nearby)) panel->setList(nearbyParties_.messages());
}

// Opens the panel only if the screen is unchanged, because the search may start late: the service needs some time, or
// asks the player for permission first.
void NearbyPartyDiscovery::onPartySearchStarted() {
    if (panels_.isPanelOpen(PanelKind::Nearby)) return;  // the player has started the search twice
    // Until the first Subscribe the check is a default that returns false, so the panel does not
    // open without a request.
    if (isScreenUnchanged_()) return showNearbyLayer();
    // Stopping also empties the list, so these parties do not appear in the next search.
    nearbyActions(NEARBY_ACTIONS::StopSubscribe);
    disableOrEnableSearchNearbyBtn(true);
}

void NearbyPartyDiscovery::showNearbyLayer() {
    const LobbyScreen* lobby = screen_.runningLobby();
    // The panel belongs to the game selection. Anywhere else the search would run on without
    // showing its results, so it is stopped.
    if (!lobby || !lobby->isGameSeletionMenu()) return nearbyActions(NEARBY_ACTIONS::StopSubscribe);
    panels_.openPanel<NearbyPanel>(PanelKind::Nearby,
                                   [this](NearbyPanel& panel) { panel.setList(nearbyParties_.messages()); });
}

void NearbyPartyDiscovery::deselectParallaxCheckBox(bool selected) {
    LobbyScreen* lobby = screen_.runningLobby();
    if (!lobby) return;
    logLine(kCheckBoxTag, "CHECKBOX NEARBY For PartyInfo Dialog ");
    // While the party info dialog is open, its box is changed in place of the lobby's. Outside the
    // lobby, this method does nothing.
    if (auto* partyInfo = dialogs_.findDialog<PartyInfoDialog>(DialogSlot::PartyInfo))
        return partyInfo->setNearbyCheckBox(selected);
    logLine(kCheckBoxTag, "PARALLAX OBJ");
    logLine(kCheckBoxTag, "PARTYLAYER NEARBY");
    logLine(kCheckBoxTag, "CHECKBOX NEARBY");
    logLine(kCheckBoxTag, selected ? "CHECKBOX NEARBY True" : "CHECKBOX NEARBY False");
    lobby->setNearbyCheckBox(selected);
}

void NearbyPartyDiscovery::deselctGameplayCheckBox(bool selected) {
    logLine(kCheckBoxTag, "gameplay OBJ");
    auto* partyInfo = dialogs_.findDialog<PartyInfoDialog>(DialogSlot::PartyInfo);
    // Changes the box only when the dialog is open and the play scene is running, so it is
    // harmless to call at other times.
    if (partyInfo && screen_.runningPlay()) partyInfo->setNearbyCheckBox(selected);
}

void NearbyPartyDiscovery::disableOrEnableSearchNearbyBtn(bool enabled) {
    // The party dialog may have been closed since the search began, and then there is no button to
    // change.
    if (auto* party = dialogs_.findDialog<PartyDialog>(DialogSlot::Party)) party->setNearbySearchEnabled(enabled);
}

}  // namespace roles
