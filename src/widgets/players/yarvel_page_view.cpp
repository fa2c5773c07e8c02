#include "widgets/players/yarvel_page_view.h"

#include <algorithm>

#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/profiles.h"
#include "table/same_address.h"
#include "widgets/kit.h"
#include "widgets/players/current_game.h"
#include "widgets/players/holder_item.h"

using namespace engine;

namespace {

constexpr float kHeightShare = 0.18f;
constexpr float kInviteHolderWidth = 54;
constexpr float kScaleInGame = 0.9f;
constexpr float kEntranceGap = 0.2f;

bool inGame() { return controller().screen().getCurrentRunningScene() == RunningScene::Play; }

void setStatus(PlayerInfoHolderStruct& holder, PLAYER_STATUS status) {
    holder.status = status;
    holder.menuItem->showStatus(status);
}

Ref<Sprite> arrowPicture(const char* frame, bool flipped) {
    auto picture = makeSprite(frame);
    picture->setFlippedX(flipped);
    return picture;
}

}  // namespace

Ref<YarvelPageView> YarvelPageView::createYarvelPageView() { return create<YarvelPageView>(); }

YarvelPageView::YarvelPageView() {
    CreatePageView();
    CreateMockView();
    ShowAndPostitonBtn();
}

// The page view has no touch listener. Only the arrows turn its pages.
void YarvelPageView::CreatePageView() {
    pageView_ = put(*this, create<PageView>());
    pageView_->setContentSize({width(), height() * kHeightShare});
    pageView_->setPageTurned([this](PageView&) { pageViewEvent(); });

    previousArrow_ = makeButton(arrowPicture("playerlist_arrow.png", false), [this] { pageViewBtnEvent(-1); });
    nextArrow_ = makeButton(arrowPicture("playerlist_arrow.png", true), [this] { pageViewBtnEvent(+1); });
    addChild(create<Menu>(previousArrow_, nextArrow_));
}

void YarvelPageView::CreateMockView() {
    emptySeats_ = put(*pageView_, isPublicGame() ? makeEmptySeats() : create<Node>());
}

void YarvelPageView::leave() {
    showProfileNotifier_ = nullptr;
    Layer::leave();
}

void YarvelPageView::setSourceScreen(const std::string& screen) {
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
    holders_.clear();
    places_.clear();
    layOut();
    if (isInviteView_ && invitePlaces_) invitePlaces_->setVisible(true);
    if (removePageView) std::exchange(pageView_, nullptr)->removeFromParent();
}

std::optional<int> YarvelPageView::indexOf(const std::string& playerId) const {
    const auto found = places_.find(addressKey(playerId));
    return found == places_.end() ? std::nullopt : std::optional(found->second);
}

PlayerInfoHolderStruct* YarvelPageView::find(const std::string& playerId) {
    const auto index = indexOf(playerId);
    return index ? &holders_[*index] : nullptr;
}

void YarvelPageView::addNewPlayer(const YarvelPlayer& player) {
    if (auto* known = find(player.playerId)) return activateWatchingPlayer(*known, player);
    addingNewPlayer({.playerId = player.playerId,
                     .playerLevel = player.playerLevel,
                     .penaltyLetters = player.yarvelLetters,
                     .chipsText = std::to_string(player.getChipsForGamePlay()),
                     .displayName = player.playerName,
                     .status = player.status});
}

void YarvelPageView::activateWatchingPlayer(PlayerInfoHolderStruct& holder, const YarvelPlayer& player) {
    if (player.status == STATUS_NONE) return;
    if (holder.status != player.status) setStatus(holder, player.status);
    if (inCapitals(holder.penaltyLetters) != inCapitals(player.yarvelLetters)) {
        updateYarvelLevelSprites(player.playerId, player.yarvelLetters);
    }
}

void YarvelPageView::addingNewPlayer(PlayerInfoHolderStruct holder) {
    if (!pageView_ || controller().me().isMe(holder.playerId)) return;
    if (Node* mock = mockView()) mock->setVisible(false);
    const Ref<HolderItem> item = makeHolderItem(holder);
    holder.menuItem = item.get();
    holders_.push_back(std::move(holder));
    layOut(getPlayerCount() - 1);
}

Ref<HolderItem> YarvelPageView::makeHolderItem(const PlayerInfoHolderStruct& holder) {
    const std::string id = holder.playerId;
    if (isInviteView_) {
        auto item = create<HolderItem>(id, [this, id] { invitedPlayerRemoveCallback(id); });
        item->addSlotNumber(getPlayerCount() % kPlayersPerPage);
        return item;
    }

    auto item = create<HolderItem>(id, [this, id] { playerProfileCallback(id); });
    item->addName(holder.displayName);
    if (inGame()) {
        item->generateYarvelLevelSprites(holder.penaltyLetters);
        item->setScale(kScaleInGame);
    } else {
        item->setVisible(false);
    }
    if (inGame() || holder.status == STATUS_LEFT) item->showStatus(holder.status);
    return item;
}

void YarvelPageView::removePlayer(const std::string& playerId) {
    if (const auto index = indexOf(playerId)) deletePlayer(*index);
}

void YarvelPageView::deletePlayer(int index) {
    const std::string removedId = holders_[index].playerId;
    holders_[index].menuItem->removeFromParent();
    holders_.erase(holders_.begin() + index);
    places_.erase(addressKey(removedId));
    layOut(index);
    if (Node* mock = mockView(); mock && holders_.empty()) mock->setVisible(true);
    if (removeCallback_) removeCallback_(removedId);
}

void YarvelPageView::disablePlayer(const std::string& playerId) {
    if (auto* holder = find(playerId)) setStatus(*holder, STATUS_LEFT);
}

void YarvelPageView::updatePlayerAvatars(const std::string& playerId, const std::string&, const std::string& url) {
    const auto* holder = find(playerId);
    if (!holder) return;
    if (url.empty()) {
        holder->menuItem->updateGuestAvatars();
    } else {
        holder->menuItem->loadPicture(url);
    }
}

void YarvelPageView::animatePlayers(bool oneByOne) {
    if (oneByOne) return animatePlayersWithScaleUp(0);
    for (const auto& holder : holders_) holder.menuItem->setVisible(true);
}

void YarvelPageView::addAndAnimatePlayer(const YarvelPlayer& player) {
    addNewPlayer(player);
    if (!holders_.empty()) bringIn(*holders_.back().menuItem);
}

void YarvelPageView::bringIn(HolderItem& item) {
    playEffect(sounds::kSettle);
    item.growIn(kEntranceGap);
}

void YarvelPageView::animatePlayersWithScaleUp(int index) {
    const auto* holder = getPlayerAtPageViewIdx(index);
    if (!holder) return;
    bringIn(*holder->menuItem);
    // Shows the next player after a short wait. If players leave during the wait, the indexes change. So the index is
    // looked up again after the wait.
    const auto goOn = [this, id = holder->playerId, index] {
        const auto indexNow = indexOf(id);
        animatePlayersWithScaleUp(indexNow ? *indexNow + 1 : index);
    };
    run(sequence(wait(kEntranceGap), call(goOn)));
}

void YarvelPageView::CreateInviteMockView() {
    ErasePageViewDataAndCLeanUp(false);
    if (!pageView_) return;
    if (invitePlaces_) invitePlaces_->removeFromParent();
    invitePlaces_ = put(*pageView_, makeInvitePlaces());
}

void YarvelPageView::addInvitedPlayerToPageView(const std::string& playerId) {
    isInviteView_ = true;
    changeButtonAsset();
    addingNewPlayer({.playerId = playerId});
}

void YarvelPageView::updateYarvelLevelSprites(const std::string& playerId, const std::string& letters) {
    auto* holder = find(playerId);
    if (!holder) return;
    if (letters.size() > kPenaltyWord.size()) return holder->menuItem->updatingYarvelLevelSprites("");
    holder->penaltyLetters = inCapitals(letters);
    holder->menuItem->updatingYarvelLevelSprites(letters);
}

void YarvelPageView::sortAndReposition() {
    sortHolders(holders_);
    layOut();
}

void YarvelPageView::showPlayersOverlays(const std::string& playerId, ANSWER_OVERLAY kind) {
    if (const auto* holder = find(playerId)) holder->menuItem->showingPlayersOverlays(kind);
}

void YarvelPageView::resetAllOverlays() {
    for (const auto& holder : holders_) holder.menuItem->clearAnswer();
}

void YarvelPageView::addEmoticonToPlayerId(const std::string& playerId, EMOTICONS_TYPE emoticon) {
    if (const auto* holder = find(playerId)) holder->menuItem->showEmoticon(emoticon);
}

void YarvelPageView::addPowerUpToPlayerId(const std::string& playerId, const std::string& powerUpName) {
    if (const auto* holder = find(playerId)) holder->menuItem->showPowerUp(powerUpName);
}

int YarvelPageView::getActivePlayerCount() const {
    return 1 + static_cast<int>(std::ranges::count(holders_, STATUS_PLAYING, &PlayerInfoHolderStruct::status));
}

std::vector<std::string> YarvelPageView::getVectorOfPlayerIDs() const {
    std::vector<std::string> ids;
    for (const auto& holder : holders_) ids.push_back(holder.playerId);
    return ids;
}

const PlayerInfoHolderStruct* YarvelPageView::getPlayerAtPageViewIdx(int index) const {
    return index >= 0 && index < getPlayerCount() ? &holders_[index] : nullptr;
}

Vec2 YarvelPageView::getHolderPosFor(int slot) const {
    // The center is free for the local player.
    constexpr float kShares[kPlayersPerPage] = {0.1f, 0.3f, 0.7f, 0.9f};
    const float share = slot >= 0 && slot < kPlayersPerPage ? kShares[slot] : 0.9f;
    return {visibleSize().width * share, inGame() ? 75.0f : 90.0f};
}

Vec2 YarvelPageView::getInviteHolderpos(int slot) const {
    return {kInviteHolderWidth * static_cast<float>(2 * slot + 1), pageView_ ? pageView_->height() / 2 : 0};
}

Vec2 YarvelPageView::slotPosition(int slot) const {
    return isInviteView_ ? getInviteHolderpos(slot) : getHolderPosFor(slot);
}

void YarvelPageView::layOut(int firstMoved) {
    if (!pageView_) return;
    const std::size_t pageCount = (holders_.size() + kPlayersPerPage - 1) / kPlayersPerPage;
    while (holderMenus_.size() < pageCount) addPage();
    addRemaningPlayersToLayout(firstMoved);
    while (holderMenus_.size() > pageCount) removePage();
    if (pageCount > 0) pageView_->pages()[pageView_->pageIndex()]->setVisible(true);
    ShowAndPostitonBtn();
}

void YarvelPageView::addRemaningPlayersToLayout(int first) {
    for (int index = first; index < getPlayerCount(); ++index) {
        places_[addressKey(holders_[index].playerId)] = index;
        HolderItem* item = holders_[index].menuItem;
        Menu& menu = *holderMenus_[index / kPlayersPerPage];
        item->setPosition(slotPosition(index % kPlayersPerPage));
        if (item->parent() != &menu) menu.addChild(item);
    }
    places_.erase("");
}

Ref<Node> YarvelPageView::createPageLayout() const {
    auto page = create<Node>();
    page->setContentSize(pageView_->contentSize());
    page->setVisible(false);
    return page;
}

void YarvelPageView::addPage() {
    const auto page = createPageLayout();
    if (isInviteView_) {
        page->addChild(makeInvitePlaces());
    } else if (!currentGame() || isPublicGame()) {
        page->addChild(makeEmptySeats());
    }
    holderMenus_.push_back(put(*page, create<Menu>()));
    pageView_->addPage(page);
}

void YarvelPageView::removePage() {
    pageView_->removePage(holderMenus_.back()->parent());
    holderMenus_.pop_back();
}

Ref<Node> YarvelPageView::makeEmptySeats() const {
    auto seats = create<Node>();
    for (int slot = 0; slot < kPlayersPerPage; ++slot) {
        const auto seat = put(*seats, makeSprite("player.png"), getHolderPosFor(slot));
        if (inGame()) seat->setScale(kScaleInGame);
        putInMiddle(*seat, makeSprite("addplayer.png"))->setVisible(false);
    }
    return seats;
}

Ref<Node> YarvelPageView::makeInvitePlaces() const {
    auto places = create<Node>();
    for (int slot = 0; slot < kPlayersPerPage; ++slot) {
        put(*places, makeSprite("inviteblank.png"), getInviteHolderpos(slot));
    }
    return places;
}

Node* YarvelPageView::mockView() const { return isInviteView_ ? invitePlaces_.get() : emptySeats_.get(); }

void YarvelPageView::changeButtonAsset() {
    previousArrow_->setNormalPicture(arrowPicture("arrow_ui.png", true));
    nextArrow_->setNormalPicture(arrowPicture("arrow_ui.png", false));
    ShowAndPostitonBtn();
}

void YarvelPageView::ShowAndPostitonBtn() {
    if (!pageView_) return;
    if (!inGame() && (isInviteView_ || isResultView_)) {
        previousArrow_->setPosition(pageView_->at(0.03f, 0.5f));
        nextArrow_->setPosition(pageView_->at(0.97f, 0.5f));
    } else {
        // The arrows are on the road, beside the player buttons. The road is equally high on all screens, so the arrows
        // have a fixed distance from the bottom.
        const float y = inGame() ? 123 : 144;
        previousArrow_->setPosition({previousArrow_->width() / 2, y});
        nextArrow_->setPosition({pageView_->width() - nextArrow_->width() / 2, y});
    }
    previousArrow_->setVisible(pageView_->pageIndex() > 0);
    nextArrow_->setVisible(pageView_->pageIndex() + 1 < static_cast<int>(holderMenus_.size()));
}

void YarvelPageView::pageViewBtnEvent(int direction) {
    playTapSound();
    // Hides the pages while they scroll, because nothing clips them to the strip.
    for (const auto& page : pageView_->pages()) page->setVisible(false);
    pageView_->scrollToPage(pageView_->pageIndex() + direction);
}

void YarvelPageView::pageViewEvent() {
    int index = 0;
    for (const auto& page : pageView_->pages()) page->setVisible(index++ == pageView_->pageIndex());
    ShowAndPostitonBtn();
}

void YarvelPageView::playerProfileCallback(const std::string& playerId) {
    playTapSound();
    // Without a login, the profile would be empty and would only cover the question.
    if (!controller().me().isLoggedIn()) return;
    const auto* game = currentGame();
    controller().profiles().showInfoDialog();
    controller().profiles().getPlayerInfo(game ? game->getTableId() : "", game ? playerId : "");
    if (showProfileNotifier_) showProfileNotifier_(false);
}

void YarvelPageView::invitedPlayerRemoveCallback(const std::string& playerId) {
    playTapSound();
    removePlayer(playerId);
}

int YarvelPageView::getplayerCountCurPage() const {
    if (!pageView_) return 0;
    return std::min(kPlayersPerPage, getPlayerCount() - pageView_->pageIndex() * kPlayersPerPage);
}

Node* YarvelPageView::getPageAtIdx(int index) const {
    return index >= 0 && index < std::ssize(holderMenus_) ? holderMenus_[index]->parent() : nullptr;
}

Vec2 YarvelPageView::getCoordinatesOfPlayerInPageView(const std::string& playerId) const {
    const auto index = indexOf(playerId);
    return index ? getHolderPosFor(*index % kPlayersPerPage) : Vec2{};
}

Vec2 YarvelPageView::getResultHolderPosFor(int slot, const Node& page) {
    return page.at((static_cast<float>(slot) + 0.5f) / kPlayersPerPage, 0.5f);
}

Node* YarvelPageView::addAndGetPlayerPic() {
    if (!pageView_) return nullptr;
    changeButtonAsset();
    const auto item = create<HolderItem>("", nullptr);
    holders_.push_back({.menuItem = item.get()});
    layOut();
    const int slot = (getPlayerCount() - 1) % kPlayersPerPage;
    item->setPosition(getResultHolderPosFor(slot, *pageView_) + Vec2{0, 7});
    return putInMiddle(*item, makeSprite("player_gl.png")).get();
}

void YarvelPageView::showInviteLayerBtnSel() {
    playTapSound();
    if (controller().me().isLoggedInViaFacebook()) {
        controller().panels().showInviteLayer();
    } else {
        controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Message,
                                                            "You are not logged in to Facebook. Login now.", 3);
    }
}
