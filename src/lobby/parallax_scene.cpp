/*
 * Runs the lobby while it is on stage and passes the controller's calls on to the widgets and
 * flows that handle them. Entering registers the scene as the controller's handler, makes sure
 * that a page is chosen, and only then lets deep links act. Leaving ends the registration before
 * it takes the widgets down. Many of the remaining methods look up a target that may not exist at
 * that moment, such as the party panel, the strip of players or a web page, and do nothing without
 * it.
 */
#include "lobby/parallax_scene.h"

#include "controller/base/current_screen.h"
#include "controller/economy/admin_messages.h"
#include "controller/entry/deep_links.h"
#include "controller/entry/launch_settings.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/banners.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "lobby/lobby_kit.h"
#include "lobby/waiting/party_name_box.h"
#include "lobby/waiting/party_panel.h"
#include "widgets/panels/achievement_banner.h"
#include "widgets/players/yarvel_page_view.h"
#include "widgets/web/web_view_layer.h"

using namespace engine;
using namespace lobby;

namespace {

// The stored settings are applied before playback begins, so the music starts under the player's
// current choice instead of being corrected afterwards.
void startMusic() {
    applyEffectsSetting();
    applyMusicSetting();
    playMusic(sounds::kMusic);
}

}  // namespace

// Builds a new lobby on each call. An instance can't be reused, because onLeaveStage removes all
// children, and onEnterStage does not repeat the constructor's setup calls.
Ref<Scene> ParallaxScene::createScene() { return create<Scene>(create<ParallaxScene>()); }

// The callbacks given to the widgets use pages_ and backNavigation_, which are declared after
// lobbyWidgets_ and so are not constructed yet. A widget may therefore store its callback here,
// but must not call it before this constructor's body is reached.
ParallaxScene::ParallaxScene()
    : lobbyWidgets_{.layer = *this,
                    .scenery = LobbyScenery(*this),
                    .header = LobbyHeader(*this, [this] { backNavigation_.gameBackButton(); }),
                    .ownPortrait = OwnPortrait(*this),
                    .selection = GameSelectionPage(*this),
                    .opponentSearch = OpponentSearch(*this, [this] { onOpponentSlotHidden(); }),
                    .party = PartyRoom(*this, [this] { return countActivePlayers(); }),
                    .bidding = BiddingPage(*this)} {
    lobbyWidgets_.scenery.setupParallaxNode();
    lobbyWidgets_.header.showHeaderElements();
    lobbyWidgets_.ownPortrait.initPlayerHolder();
}

void ParallaxScene::onEnterStage() {
    // A repeated call changes nothing, so the handler, the update schedule and the back key
    // listener are set up once per entry.
    if (isOnStage()) return;
    Layer::onEnterStage();
    startMusic();
    controller().banners().showPersistingNotifications();
    // Registered before onLobbyReady below, so that a call which the controller makes from there
    // already reaches this scene.
    controller().screen().setHandler(this);
    // Overwrites the stored value, so a false set earlier does not survive entering the lobby.
    settings().setBool(keys::kAutoReplay, true);
    controller().screen().setCloudAnimation(false);  // the previous lobby may have left this on
    // Shows clouds that move off the screen, unless the player is at a table.
    if (!currentGame()) animateOutTransitionalClouds();
    scheduleUpdate();
    addBackKeyListener(*this, [this] { backNavigation_.handleBackKey(); });

    controller().navigation().onLobbyReady();
    // None means that no page has been chosen up to this point. If one has been, it is kept, and
    // game selection is only the default.
    if (scrollState_.currentMenu == MenuType::None) scrollToMenu(MenuType::GameSelection);
    // Showing a page closes all open panels. So a page that is ready is shown now, before the deep link below can open
    // a panel.
    pages_.updateScroll(0);

    controller().deepLinks().processDeeplinksIfAny();
    controller().adminMessages().openLaunchWebPage();
}

void ParallaxScene::onLeaveStage() {
    // Makes a second call harmless, and also a call for a scene that never came on stage.
    if (!isOnStage()) return;
    stopMusic();
    unscheduleAll();
    stopActions();
    // From here on the controller no longer has this scene as its handler, so its calls don't
    // reach widgets that are being taken down below.
    controller().screen().setHandler(nullptr);
    controller().panels().removeAllLayerPtrs();
    controller().dialogs().resetPopUpWhenSwitchingScenes();
    // The helpers let go of their own nodes and state first, while those nodes are still attached.
    // Then removeAllChildren clears the rest, and the base class leaves the stage last.
    pages_.removePlayersPageView();
    removeTouchDisableLayer();
    lobbyWidgets_.bidding.resetBidding();
    removeAllChildren();
    Layer::onLeaveStage();
}

// Hides the waiting page and scrolls the background until the categories arrive, unless they have arrived already.
void ParallaxScene::onOpponentSlotHidden() {
    // The comparison relies on the order of the table states: any state after
    // TABLE_BID_ON_CATEGORY leaves the page as it is.
    if (currentGame() && tableState() <= TABLE_BID_ON_CATEGORY) pages_.startScroll();
}

int ParallaxScene::countActivePlayers() const {
    // While there is no strip of players, the party room gets 1 instead of 0.
    return pages_.pageView() ? pages_.pageView()->getActivePlayerCount() : 1;
}

void ParallaxScene::updateAvatarForID(const std::string& playerId) {
    lobbyWidgets_.ownPortrait.updateAvatarForID(playerId);
    lobbyWidgets_.opponentSearch.updateAvatarForID(playerId);
}

void ParallaxScene::updateParallaxPageView(const std::string& playerId, const std::string& picturePath,
                                           const std::string& pictureUrl) {
    if (YarvelPageView* strip = pages_.pageView()) strip->updatePlayerAvatars(playerId, picturePath, pictureUrl);
}

// Adds a player to the strip using the table's information. The call has no effect without a
// table, without a strip, or if the table does not know the id.
void ParallaxScene::activatePlayer(const std::string& playerId) {
    const auto player = currentGame() ? currentGame()->getPlayerInfoForId(playerId) : nullptr;
    if (YarvelPageView* strip = pages_.pageView(); strip && player) strip->addNewPlayer(*player);
}

void ParallaxScene::configureRewardsButtons(bool video, bool freeEnergy) {
    lobbyWidgets_.selection.configureRewardsButtons(video, freeEnergy);
}

// Ignores the parameter, because the table's model already contains the name.
void ParallaxScene::updatePartyName(const std::string&) {
    if (PartyPanel* panel = lobbyWidgets_.party.panel()) panel->nameBox().updatePartyName();
}

// If the server has not sent the remaining time, takes it from the table's model.
void ParallaxScene::updatePartyStartTime(const std::string& seconds) {
    if (seconds.empty()) return tableFlow_.updateTimeUntilPartyStart(*currentGame());
    lobbyWidgets_.party.updatePartyStartTime(quobi::readNumber(seconds));
}

void ParallaxScene::setNearbyCheckBox(bool ticked) {
    if (PartyPanel* panel = lobbyWidgets_.party.panel()) panel->setNearbyCheckBox(ticked);
}

void ParallaxScene::animateChatButton() {
    if (PartyPanel* panel = lobbyWidgets_.party.panel()) panel->animateChatButton();
}

void ParallaxScene::turnChatExcalmationOff() {
    if (PartyPanel* panel = lobbyWidgets_.party.panel()) panel->turnChatExcalmationOff();
}

void ParallaxScene::onShareClosed() {
    if (PartyPanel* panel = lobbyWidgets_.party.panel()) panel->onShareClosed();
}

void ParallaxScene::showAchievementUnlocked(const AchievementsInfoStruct& achievement) {
    AchievementBanner::showOn(*this, achievement, "ParallaxScene::showAchievementUnlocked");
}

void ParallaxScene::showWebView(const std::string& url) { openWebView(url); }

void ParallaxScene::notifyTournamentRegistration(const std::string& text) {
    // The text is not kept for later: if no web page is open, it is dropped.
    if (auto* page = WebViewLayer::current()) page->notifyTournamentRegistration(text);
}

void ParallaxScene::notifyVcardInfoToWebView(const std::string& text) {
    if (auto* page = WebViewLayer::current()) page->notifyVcardInfoToWebView(text);
}
