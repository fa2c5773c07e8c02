/*
 * Keeps an ordered list of players and lays out their buttons four to a page, with arrows to turn
 * the pages. The list holds raw button pointers, the page menus keep the buttons alive, and a map
 * turns an ID into a list index. Code that adds, removes or reorders players must then call
 * updateLayout, which places the buttons and refreshes the map. Calls about one player look up the
 * index and pass the work to the button. Whether the strip serves the invite panel, the lobby or
 * the game decides positions, backgrounds and what a tap does.
 */
#include "widgets/players/yarvel_page_view.h"

#include <algorithm>

#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/profiles.h"
#include "table/bare_jid.h"
#include "widgets/kit.h"
#include "widgets/players/current_game.h"
#include "widgets/players/player_button.h"

using namespace engine;

namespace {

constexpr float kHeightShare = 0.18f;
constexpr float kInviteHolderWidth = 54;
constexpr float kScaleInGame = 0.9f;
constexpr float kEntranceGap = 0.2f;

// Asked anew on each call, not stored, so a button or position follows the scene that is running
// when it is made.
bool isInGame() { return controller().screen().getCurrentRunningScene() == RunningScene::Play; }

// Stored status and button must change together: activateWatchingPlayer compares against the
// stored value to decide whether the button needs an update.
void setStatus(PlayerInfoHolderStruct& player, PLAYER_STATUS status) {
    player.status = status;
    player.menuItem->showStatus(status);
}

Ref<Sprite> arrowPicture(const char* frame, bool flipped) {
    auto picture = makeSprite(frame);
    picture->setFlippedX(flipped);
    return picture;
}

}  // namespace

Ref<YarvelPageView> YarvelPageView::createYarvelPageView() { return create<YarvelPageView>(); }

YarvelPageView::YarvelPageView() {
    // The order matters: the mock view is put into the page view, and placing the arrows needs
    // both the page view and the arrows.
    CreatePageView();
    CreateMockView();
    ShowAndPostitonBtn();
}

// The page view has no touch listener. Only the arrows turn its pages.
void YarvelPageView::CreatePageView() {
    pageView_ = put(*this, create<PageView>());
    pageView_->setContentSize({width(), height() * kHeightShare});
    pageView_->setPageChangedHandler([this](PageView&) { pageViewEvent(); });

    previousArrow_ = makeButton(arrowPicture("playerlist_arrow.png", false), [this] { pageViewBtnEvent(-1); });
    nextArrow_ = makeButton(arrowPicture("playerlist_arrow.png", true), [this] { pageViewBtnEvent(+1); });
    addChild(create<Menu>(previousArrow_, nextArrow_));
}

void YarvelPageView::CreateMockView() {
    // Without empty seats to show, a bare node stands in, so that hideMockView can use emptySeats_
    // without a null check.
    emptySeats_ = put(*pageView_, isPublicGame() ? makeEmptySeats() : create<Node>());
}

void YarvelPageView::onLeaveStage() {
    // From here on, playerProfileCallback finds no notifier and skips that call.
    showProfileNotifier_ = nullptr;
    Layer::onLeaveStage();
}

void YarvelPageView::setSourceScreen(const std::string& screen) {
    // These flags are only ever switched on. Set them before adding players, because buttons and
    // pages are built according to them.
    if (screen == "invite") isInviteView_ = true;
    if (screen == "result") isResultView_ = true;
}

void YarvelPageView::resizePageView(int width, int height) {
    if (pageView_) pageView_->setContentSize({static_cast<float>(width), static_cast<float>(height)});
}

void YarvelPageView::hideMockView(bool visible) { emptySeats_->setVisible(visible); }

void YarvelPageView::setRemoveCallback(std::function<void(const std::string&)> callback) {
    removeCallback_ = std::move(callback);
}

void YarvelPageView::setShowPlayerProfileNotifierCallback(std::function<void(bool)> callback) {
    showProfileNotifier_ = std::move(callback);
}

void YarvelPageView::ErasePageViewDataAndCLeanUp(bool removePageView) {
    if (!pageView_) return;
    players_.clear();
    indexByPlayerId_.clear();
    // With no players left, the page count is 0, so this removes all pages and the buttons on
    // them. It must run before pageView_ becomes null, since updateLayout returns at once without
    // a page view.
    updateLayout();
    if (isInviteView_ && inviteSlots_) inviteSlots_->setVisible(true);
    if (removePageView) std::exchange(pageView_, nullptr)->removeFromParent();
}

std::optional<int> YarvelPageView::indexOf(const std::string& playerId) const {
    // The map is written and read through bareJidKey. A lookup with the raw ID could miss the
    // player.
    const auto found = indexByPlayerId_.find(bareJidKey(playerId));
    return found == indexByPlayerId_.end() ? std::nullopt : std::optional(found->second);
}

PlayerInfoHolderStruct* YarvelPageView::findPlayer(const std::string& playerId) {
    const auto index = indexOf(playerId);
    return index ? &players_[*index] : nullptr;
}

void YarvelPageView::addNewPlayer(const YarvelPlayer& player) {
    if (auto* known = findPlayer(player.playerId)) return activateWatchingPlayer(*known, player);
    // The button pointer stays null here; addingNewPlayer fills it in.
    addingNewPlayer({.playerId = player.playerId,
                     .playerLevel = player.playerLevel,
                     .penaltyLetters = player.yarvelLetters,
                     .chipsText = std::to_string(player.getChipsForGamePlay()),
                     .displayName = player.playerName,
                     .status = player.status});
}

void YarvelPageView::activateWatchingPlayer(PlayerInfoHolderStruct& shownPlayer, const YarvelPlayer& player) {
    // Without a status, the letters are left alone too.
    if (player.status == STATUS_NONE) return;
    if (shownPlayer.status != player.status) setStatus(shownPlayer, player.status);
    // Case is ignored because updateYarvelLevelSprites stores upper case, while a newly added
    // player keeps the letters as received. A difference in case alone would otherwise make the
    // ring blink again.
    if (toUpperCase(shownPlayer.penaltyLetters) != toUpperCase(player.yarvelLetters)) {
        updateYarvelLevelSprites(player.playerId, player.yarvelLetters);
    }
}

void YarvelPageView::addingNewPlayer(PlayerInfoHolderStruct player) {
    if (!pageView_ || controller().me().isMe(player.playerId)) return;
    if (Node* mock = noPlayersPlaceholder()) mock->setVisible(false);
    // The button must be made before the player joins the list, because its slot number comes from
    // the current count. The local reference keeps it alive until updateLayout adds it to a menu;
    // the list holds only a raw pointer.
    const Ref<PlayerButton> item = makePlayerButton(player);
    player.menuItem = item.get();
    players_.push_back(std::move(player));
    updateLayout(getPlayerCount() - 1);
}

Ref<PlayerButton> YarvelPageView::makePlayerButton(const PlayerInfoHolderStruct& player) {
    // The tap handlers capture this copy of the ID instead of an index or a reference, because
    // sorting and removing move the entries in the list.
    const std::string id = player.playerId;
    if (isInviteView_) {
        auto item = create<PlayerButton>(id, [this, id] { invitedPlayerRemoveCallback(id); });
        // The number is that of the slot on the page, from 0 to 3. With five friends already
        // there, the sixth gets 5 % 4 = 1.
        item->addSlotNumber(getPlayerCount() % kPlayersPerPage);
        return item;
    }

    auto item = create<PlayerButton>(id, [this, id] { playerProfileCallback(id); });
    item->addName(player.displayName);
    if (isInGame()) {
        item->generateYarvelLevelSprites(player.penaltyLetters);
        item->setScale(kScaleInGame);
    } else {
        item->setVisible(false);
    }
    // This follows the creation of the ring, so that showStatus can fade it. Outside the game,
    // only a player who has left is marked at this point.
    if (isInGame() || player.status == STATUS_LEFT) item->showStatus(player.status);
    return item;
}

void YarvelPageView::removePlayer(const std::string& playerId) {
    if (const auto index = indexOf(playerId)) deletePlayer(*index);
}

void YarvelPageView::deletePlayer(int index) {
    // Copied first, because erasing the entry destroys the string that the map and the callback
    // still need.
    const std::string removedId = players_[index].playerId;
    players_[index].menuItem->removeFromParent();
    players_.erase(players_.begin() + index);
    indexByPlayerId_.erase(bareJidKey(removedId));
    // The players behind the gap move up by one. If index 3 of six players is removed, the button
    // at index 4 becomes index 3 and moves from the first slot of page 1 to the last slot of page
    // 0.
    updateLayout(index);
    if (Node* mock = noPlayersPlaceholder(); mock && players_.empty()) mock->setVisible(true);
    // Called last, when list, map and pages agree again, so the callback may query the strip.
    if (removeCallback_) removeCallback_(removedId);
}

void YarvelPageView::disablePlayer(const std::string& playerId) {
    if (auto* player = findPlayer(playerId)) setStatus(*player, STATUS_LEFT);
}

void YarvelPageView::updatePlayerAvatars(const std::string& playerId, const std::string&, const std::string& url) {
    const auto* player = findPlayer(playerId);
    if (!player) return;
    if (url.empty()) {
        player->menuItem->updateGuestAvatars();
    } else {
        player->menuItem->loadPicture(url);
    }
}

void YarvelPageView::animatePlayers(bool oneByOne) {
    if (oneByOne) return animatePlayersWithScaleUp(0);
    // Buttons on other pages become visible as well, but their pages stay hidden until they are
    // turned to.
    for (const auto& player : players_) player.menuItem->setVisible(true);
}

void YarvelPageView::addAndAnimatePlayer(const YarvelPlayer& player) {
    addNewPlayer(player);
    if (!players_.empty()) animateButtonIn(*players_.back().menuItem);
}

void YarvelPageView::animateButtonIn(PlayerButton& button) {
    playEffect(sounds::kSettle);
    button.scaleIn(kEntranceGap);
}

void YarvelPageView::animatePlayersWithScaleUp(int index) {
    // The chain ends here once the index has passed the last player.
    const auto* player = getPlayerAtPageViewIdx(index);
    if (!player) return;
    animateButtonIn(*player->menuItem);
    // Shows the next player after a short wait. If players leave during the wait, the indexes change. So the index is
    // looked up again after the wait.
    const auto goOn = [this, id = player->playerId, index] {
        const auto indexNow = indexOf(id);
        // If the player has left, the next one has moved up into the same index, so adding 1 would
        // skip somebody. For example, when the player at index 2 leaves, the one from index 3 is
        // now at 2.
        animatePlayersWithScaleUp(indexNow ? *indexNow + 1 : index);
    };
    run(sequence(wait(kEntranceGap), call(goOn)));
}

void YarvelPageView::CreateInviteMockView() {
    // Passing false keeps the page view, which the new slots are put into.
    ErasePageViewDataAndCLeanUp(false);
    if (!pageView_) return;
    if (inviteSlots_) inviteSlots_->removeFromParent();
    inviteSlots_ = put(*pageView_, makeInviteSlots());
}

void YarvelPageView::addInvitedPlayerToPageView(const std::string& playerId) {
    // Must come first: the arrow positions, the kind of button and the slot positions all depend
    // on this flag.
    isInviteView_ = true;
    changeButtonAsset();
    addingNewPlayer({.playerId = playerId});
}

PenaltyLettersChange YarvelPageView::updateYarvelLevelSprites(const std::string& playerId, const std::string& letters) {
    const auto index = indexOf(playerId);
    if (!index) return {};
    PlayerInfoHolderStruct& player = players_[*index];
    // Too long a string is not stored. The ring turns white, the old letters stay in the list, and
    // the returned change of 0 leaves the order of equal players as it would be without this row.
    if (letters.size() > kPenaltyWord.size()) {
        player.menuItem->updatingYarvelLevelSprites("");
        return {};
    }
    const std::string oldLetters = std::exchange(player.penaltyLetters, toUpperCase(letters));
    player.menuItem->updatingYarvelLevelSprites(letters);
    // The lengths are converted before the subtraction, so a loss counts as negative: going from
    // three letters to two gives -1. The index is valid only until the list changes.
    return {*index, static_cast<int>(letters.size()) - static_cast<int>(oldLetters.size())};
}

void YarvelPageView::sortAndReposition(const std::vector<PenaltyLettersChange>& rows) {
    // The rows refer to players by index, so nobody may be added, removed or sorted between
    // collecting the rows and this call.
    sortPlayersByStanding(players_, rows);
    // Sorting can move any button, so the layout starts again from index 0, which also renews the
    // map.
    updateLayout();
}

void YarvelPageView::showPlayersOverlays(const std::string& playerId, ANSWER_OVERLAY kind) {
    if (const auto* player = findPlayer(playerId)) player->menuItem->showingPlayersOverlays(kind);
}

void YarvelPageView::resetAllOverlays() {
    for (const auto& player : players_) player.menuItem->clearAnswerMarks();
}

void YarvelPageView::addEmoticonToPlayerId(const std::string& playerId, EMOTICONS_TYPE emoticon) {
    if (const auto* player = findPlayer(playerId)) player->menuItem->showEmoticon(emoticon);
}

void YarvelPageView::addPowerUpToPlayerId(const std::string& playerId, const std::string& powerUpName) {
    if (const auto* player = findPlayer(playerId)) player->menuItem->showPowerUp(powerUpName);
}

int YarvelPageView::getActivePlayerCount() const {
    // The 1 is for the local player, who is not in the list.
    return 1 + static_cast<int>(std::ranges::count(players_, STATUS_PLAYING, &PlayerInfoHolderStruct::status));
}

std::vector<std::string> YarvelPageView::getVectorOfPlayerIDs() const {
    std::vector<std::string> ids;
    for (const auto& player : players_) ids.push_back(player.playerId);
    return ids;
}

const PlayerInfoHolderStruct* YarvelPageView::getPlayerAtPageViewIdx(int index) const {
    return index >= 0 && index < getPlayerCount() ? &players_[index] : nullptr;
}

Vec2 YarvelPageView::getHolderPosFor(int slot) const {
    // The center is free for the local player.
    constexpr float kShares[kPlayersPerPage] = {0.1f, 0.3f, 0.7f, 0.9f};
    // A slot outside 0 to 3 gets the position of the last one. On a screen 1000 wide, slot 2 is at
    // x = 700.
    const float share = slot >= 0 && slot < kPlayersPerPage ? kShares[slot] : 0.9f;
    return {visibleSize().width * share, isInGame() ? 75.0f : 90.0f};
}

Vec2 YarvelPageView::getInviteHolderpos(int slot) const {
    // The centers are two holder widths apart: x is 54, 162, 270 and 378 for slots 0 to 3. That
    // leaves a gap of one holder width if the pictures are 54 wide.
    return {kInviteHolderWidth * static_cast<float>(2 * slot + 1), pageView_ ? pageView_->height() / 2 : 0};
}

Vec2 YarvelPageView::slotPosition(int slot) const {
    return isInviteView_ ? getInviteHolderpos(slot) : getHolderPosFor(slot);
}

void YarvelPageView::updateLayout(int firstChangedIndex) {
    if (!pageView_) return;
    // Rounds up: five players need (5 + 3) / 4 = 2 pages, four need 1, and none need 0.
    const std::size_t pageCount = (players_.size() + kPlayersPerPage - 1) / kPlayersPerPage;
    while (pageMenus_.size() < pageCount) addPage();
    // Runs between the two loops on purpose. New pages must exist before buttons can move onto
    // them, and a surplus page may go only after its remaining buttons have moved to an earlier
    // page.
    addRemaningPlayersToLayout(firstChangedIndex);
    while (pageMenus_.size() > pageCount) removePage();
    // Pages are created hidden, so the current one has to be shown explicitly, for instance after
    // the first player has been added.
    if (pageCount > 0) pageView_->pages()[pageView_->pageIndex()]->setVisible(true);
    ShowAndPostitonBtn();
}

void YarvelPageView::addRemaningPlayersToLayout(int first) {
    for (int index = first; index < getPlayerCount(); ++index) {
        // Entries before `first` must already be correct; only the later ones are rewritten.
        indexByPlayerId_[bareJidKey(players_[index].playerId)] = index;
        PlayerButton* item = players_[index].menuItem;
        Menu& menu = *pageMenus_[index / kPlayersPerPage];
        item->setPosition(slotPosition(index % kPlayersPerPage));
        // A button that stays on its page keeps its parent. Only new buttons and those that cross
        // a page boundary are handed to another menu.
        if (item->parent() != &menu) menu.addChild(item);
    }
    // The button from addAndGetPlayerPic belongs to no player and must not be found by an ID, so
    // its entry is dropped.
    indexByPlayerId_.erase("");
}

Ref<Node> YarvelPageView::createPageLayout() const {
    auto page = create<Node>();
    page->setContentSize(pageView_->contentSize());
    // Stays hidden until updateLayout or pageViewEvent finds that it is the current page.
    page->setVisible(false);
    return page;
}

void YarvelPageView::addPage() {
    const auto page = createPageLayout();
    if (isInviteView_) {
        // The background is added before the menu, so the player buttons are drawn over it. A game
        // that is not public gets no background.
        page->addChild(makeInviteSlots());
    } else if (!currentGame() || isPublicGame()) {
        page->addChild(makeEmptySeats());
    }
    pageMenus_.push_back(put(*page, create<Menu>()));
    pageView_->addPage(page);
}

void YarvelPageView::removePage() {
    // The page is reached through its menu, so the menu may leave the vector only afterwards.
    pageView_->removePage(pageMenus_.back()->parent());
    pageMenus_.pop_back();
}

Ref<Node> YarvelPageView::makeEmptySeats() const {
    auto seats = create<Node>();
    for (int slot = 0; slot < kPlayersPerPage; ++slot) {
        const auto seat = put(*seats, makeSprite("player.png"), getHolderPosFor(slot));
        if (isInGame()) seat->setScale(kScaleInGame);
        putInCenter(*seat, makeSprite("addplayer.png"))->setVisible(false);
    }
    return seats;
}

Ref<Node> YarvelPageView::makeInviteSlots() const {
    auto places = create<Node>();
    for (int slot = 0; slot < kPlayersPerPage; ++slot) {
        put(*places, makeSprite("inviteblank.png"), getInviteHolderpos(slot));
    }
    return places;
}

// Can be null: the invite slots do not exist until CreateInviteMockView has run. Callers have to
// check.
Node* YarvelPageView::noPlayersPlaceholder() const { return isInviteView_ ? inviteSlots_.get() : emptySeats_.get(); }

void YarvelPageView::changeButtonAsset() {
    // The flips are the reverse of those in CreatePageView, because this picture points the other
    // way.
    previousArrow_->setNormalPicture(arrowPicture("arrow_ui.png", true));
    nextArrow_->setNormalPicture(arrowPicture("arrow_ui.png", false));
    ShowAndPostitonBtn();
}

void YarvelPageView::ShowAndPostitonBtn() {
    if (!pageView_) return;
    // The game scene takes precedence: there the arrows stay on the road even if one of the flags
    // is set.
    if (!isInGame() && (isInviteView_ || isResultView_)) {
        previousArrow_->setPosition(pageView_->at(0.03f, 0.5f));
        nextArrow_->setPosition(pageView_->at(0.97f, 0.5f));
    } else {
        // The arrows are on the road. The height of the road does not depend on the size of the screen, so the distance
        // of the arrows from the bottom does not depend on it either.
        const float y = isInGame() ? 123 : 144;
        previousArrow_->setPosition({previousArrow_->width() / 2, y});
        nextArrow_->setPosition({pageView_->width() - nextArrow_->width() / 2, y});
    }
    // On the last of two pages, the index is 1 and 1 + 1 < 2 is false, so only the previous arrow
    // shows. pageViewBtnEvent relies on this, as it adds its direction without a range check.
    previousArrow_->setVisible(pageView_->pageIndex() > 0);
    nextArrow_->setVisible(pageView_->pageIndex() + 1 < static_cast<int>(pageMenus_.size()));
}

void YarvelPageView::pageViewBtnEvent(int direction) {
    playTapSound();
    // Hides the pages while they scroll, because nothing clips them to the strip.
    for (const auto& page : pageView_->pages()) page->setVisible(false);
    // The pages stay hidden until the page view reports the change and pageViewEvent shows the new
    // one.
    pageView_->scrollToPage(pageView_->pageIndex() + direction);
}

void YarvelPageView::pageViewEvent() {
    int index = 0;
    // Shows the current page and hides the others, whatever their state was before.
    for (const auto& page : pageView_->pages()) page->setVisible(index++ == pageView_->pageIndex());
    ShowAndPostitonBtn();
}

void YarvelPageView::playerProfileCallback(const std::string& playerId) {
    playTapSound();
    // Without a login, the profile would stay empty.
    if (!controller().me().isLoggedIn()) return;
    const auto* game = currentGame();
    controller().profiles().showInfoDialog();
    // Without a current game, both arguments are empty; the player's ID is passed only together
    // with a table ID.
    controller().profiles().getPlayerInfo(game ? game->getTableId() : "", game ? playerId : "");
    if (showProfileNotifier_) showProfileNotifier_(false);
}

void YarvelPageView::invitedPlayerRemoveCallback(const std::string& playerId) {
    playTapSound();
    // The ID belongs to the handler of the tapped button, which this call removes. Do not use
    // `playerId` after it.
    removePlayer(playerId);
}

int YarvelPageView::getplayerCountCurPage() const {
    if (!pageView_) return 0;
    // With six players, page 0 gives min(4, 6) = 4 and page 1 gives min(4, 2) = 2.
    return std::min(kPlayersPerPage, getPlayerCount() - pageView_->pageIndex() * kPlayersPerPage);
}

Node* YarvelPageView::getPageAtIdx(int index) const {
    // The vector holds the menus; the page itself is the parent of its menu.
    return index >= 0 && index < std::ssize(pageMenus_) ? pageMenus_[index]->parent() : nullptr;
}

Vec2 YarvelPageView::getCoordinatesOfPlayerInPageView(const std::string& playerId) const {
    const auto index = indexOf(playerId);
    return index ? getHolderPosFor(*index % kPlayersPerPage) : Vec2{};
}

Vec2 YarvelPageView::getResultHolderPosFor(int slot, const Node& page) {
    // Centers each slot in a quarter of the page: slot 0 is at 0.125 of the width and slot 3 at
    // 0.875.
    return page.at((static_cast<float>(slot) + 0.5f) / kPlayersPerPage, 0.5f);
}

Node* YarvelPageView::addAndGetPlayerPic() {
    if (!pageView_) return nullptr;
    changeButtonAsset();
    const auto item = create<PlayerButton>("", nullptr);
    // The list gets only a raw pointer. `item` keeps the button alive until updateLayout has added
    // it to a page's menu.
    players_.push_back({.menuItem = item.get()});
    updateLayout();
    const int slot = (getPlayerCount() - 1) % kPlayersPerPage;
    item->setPosition(getResultHolderPosFor(slot, *pageView_) + Vec2{0, 7});
    return putInCenter(*item, makeSprite("player_gl.png")).get();
}

void YarvelPageView::showInviteLayerBtnSel() {
    playTapSound();
    // Asks for a Facebook login in particular, unlike playerProfileCallback, which accepts any
    // login.
    if (controller().me().isLoggedInViaFacebook()) {
        controller().panels().showInviteLayer();
    } else {
        controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Message,
                                                            "You are not logged in to Facebook. Login now.", 3);
    }
}
