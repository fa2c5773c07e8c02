#pragma once

#include <functional>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/widgets/menu.h"
#include "engine/widgets/page_view.h"
#include "widgets/pictures/emoticons.h"
#include "widgets/players/answer_overlay.h"
#include "widgets/players/player_info_holder.h"

struct YarvelPlayer;

// The strip of round player pictures at the foot of the lobby and the game, and of ticked friends in the invite panel:
// four to a page, with arrows that turn the pages. The own player has no holder here. Players are named by their JID;
// an operation on somebody who has no holder does nothing.
class YarvelPageView : public engine::Layer {
public:
    static constexpr int kPlayersPerPage = 4;

    static engine::Ref<YarvelPageView> createYarvelPageView();
    YarvelPageView();
    void leave() override;

    void setSourceScreen(const std::string& screen);  // "invite" or "result"
    void resizePageView(int width, int height);
    // Shows or hides the empty seats that stand there while the strip has nobody.
    void hideMockView(bool visible);
    // Told of every holder that is removed, by a tap or by removePlayer.
    void setRemoveCallback(std::function<void(const std::string& playerId)> callback);
    // Told `false` when a tap on a holder has opened that player's profile.
    void setShowPlayerProfileNotifierCallback(std::function<void(bool showOwnHolder)> callback);
    // Removes every holder. With the flag the strip is of no further use.
    void ErasePageViewDataAndCLeanUp(bool removePageView);

    // The players who are there. If one has a holder already, addNewPlayer renews its status and letters.
    void addNewPlayer(const YarvelPlayer& player);
    void removePlayer(const std::string& playerId);
    void disablePlayer(const std::string& playerId);  // a player who has left
    // From the address; without one, what the controller has of the player. A holder takes a picture only once.
    void updatePlayerAvatars(const std::string& playerId, const std::string& path, const std::string& url);

    // In the lobby holders are hidden until these show them: one after the other, or all at once.
    void animatePlayers(bool oneByOne);
    void addAndAnimatePlayer(const YarvelPlayer& player);

    // In the invite panel: empty places, and holders that a tap removes.
    void CreateInviteMockView();
    void addInvitedPlayerToPageView(const std::string& playerId);

    // In the game.
    void updateYarvelLevelSprites(const std::string& playerId, const std::string& letters);
    void sortAndReposition();
    void showPlayersOverlays(const std::string& playerId, ANSWER_OVERLAY kind);
    void resetAllOverlays();
    void addEmoticonToPlayerId(const std::string& playerId, EMOTICONS_TYPE emoticon);
    void addPowerUpToPlayerId(const std::string& playerId, const std::string& powerUpName);

    int getPlayerCount() const { return static_cast<int>(holders_.size()); }
    int getTotalPlayerCount() const { return getPlayerCount() + 1; }  // with the own player, as is the next
    int getActivePlayerCount() const;
    std::vector<std::string> getVectorOfPlayerIDs() const;
    // Null out of range. Good until the strip changes.
    const PlayerInfoHolderStruct* getPlayerAtPageViewIdx(int index) const;

    engine::Vec2 getHolderPosFor(int slot) const;
    engine::Vec2 getInviteHolderpos(int slot) const;

private:
    void CreatePageView();
    void CreateMockView();

    std::optional<int> indexOf(const std::string& playerId) const;
    PlayerInfoHolderStruct* find(const std::string& playerId);
    void addingNewPlayer(PlayerInfoHolderStruct holder);
    engine::Ref<HolderItem> makeHolderItem(const PlayerInfoHolderStruct& holder);
    void activateWatchingPlayer(PlayerInfoHolderStruct& holder, const YarvelPlayer& player);
    void deletePlayer(int index);
    void animatePlayersWithScaleUp(int index);
    static void bringIn(HolderItem& item);

    // Puts holder i in slot i % 4 of page i / 4, on just as many pages as that takes. Those before `firstMoved` are
    // in their places already.
    void layOut(int firstMoved = 0);
    void addRemaningPlayersToLayout(int first);
    engine::Ref<engine::Node> createPageLayout() const;
    void addPage();
    void removePage();  // the last one
    engine::Vec2 slotPosition(int slot) const;
    engine::Ref<engine::Node> makeEmptySeats() const;
    engine::Ref<engine::Node> makeInvitePlaces() const;
    engine::Node* mockView() const;

    void changeButtonAsset();
    void ShowAndPostitonBtn();
    void pageViewBtnEvent(int direction);
    void pageViewEvent();
    void playerProfileCallback(const std::string& playerId);
    void invitedPlayerRemoveCallback(const std::string& playerId);

    std::function<void(const std::string&)> removeCallback_;
    std::function<void(bool)> showProfileNotifier_;
    bool isInviteView_ = false;
    bool isResultView_ = false;
    std::vector<PlayerInfoHolderStruct> holders_;  // in the order shown
    std::unordered_map<std::string, int> places_;  // in that, by address: a table may have thousands

    engine::Ref<engine::PageView> pageView_;              // null once it has been removed
    std::vector<engine::Ref<engine::Menu>> holderMenus_;  // one on each page
    engine::Ref<engine::Node> emptySeats_;
    engine::Ref<engine::Node> invitePlaces_;
    engine::Ref<engine::MenuItem> previousArrow_;
    engine::Ref<engine::MenuItem> nextArrow_;

public:  // Spare: nothing calls these.
    // The engine's pages never hear a touch, so there is nothing to switch off.
    void DisablePageScrollThroughTouch(bool) {}
    std::string getMaxYarvelStringStatus() const { return longestPenaltyLetters(holders_); }
    int getplayerCountCurPage() const;
    engine::Node* getPageAtIdx(int index) const;  // null out of range
    // On the player's page; (0, 0) for somebody who has no holder.
    engine::Vec2 getCoordinatesOfPlayerInPageView(const std::string& playerId) const;
    static engine::Vec2 getResultHolderPosFor(int slot, const engine::Node& page);
    // A holder of nobody, whose ring the caller fills. Null when the strip is of no further use.
    engine::Node* addAndGetPlayerPic();
    // For a tap on an empty seat.
    static void showInviteLayerBtnSel();
};
