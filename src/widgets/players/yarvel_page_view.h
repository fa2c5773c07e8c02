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

// A strip of round player buttons, with four buttons on each page and arrows to turn the pages. In the lobby and in the
// game scene, the strip shows the other players at the table. In the invite panel, it shows the selected friends. The
// local player has no button. Players are identified by their JID. Functions that change a button do nothing if the
// given player has none.
class YarvelPageView : public engine::Layer {
public:
    static constexpr int kPlayersPerPage = 4;

    static engine::Ref<YarvelPageView> createYarvelPageView();
    YarvelPageView();
    void onLeaveStage() override;

    // Selects the layout: "invite" for the invite panel. "result" only moves the arrows. Other names have no effect.
    void setSourceScreen(const std::string& screen);
    void resizePageView(int width, int height);
    // Despite its name, shows the empty seats of a strip without players if `visible` is true. Otherwise hides them.
    void hideMockView(bool visible);
    // `callback` is called for each player who is removed, by a tap or by `removePlayer`.
    void setRemoveCallback(std::function<void(const std::string& playerId)> callback);
    // `callback` shows or hides the picture of the local player. It is called with `false` when a tap on a player's
    // button has opened a profile.
    void setShowPlayerProfileNotifierCallback(std::function<void(bool showOwnHolder)> callback);
    // Removes all players. If `removePageView` is true, the strip cannot be used afterwards.
    void ErasePageViewDataAndCLeanUp(bool removePageView);

    // Adds a player. If the player already has a button, only updates the player's status and letters.
    void addNewPlayer(const YarvelPlayer& player);
    void removePlayer(const std::string& playerId);
    void disablePlayer(const std::string& playerId);  // marks the player as having left
    // Downloads the player's picture from `url`. If `url` is empty, uses the picture that the controller provides. Does
    // nothing after an earlier call has set a picture.
    void updatePlayerAvatars(const std::string& playerId, const std::string& path, const std::string& url);

    // In the lobby, the buttons of the players at the table are hidden until one of these functions shows them.
    void animatePlayers(bool oneByOne);
    void addAndAnimatePlayer(const YarvelPlayer& player);

    // Functions for the invite panel. It shows empty slots, which the buttons of the selected friends cover. A tap on a
    // friend's button removes the friend.
    void CreateInviteMockView();
    void addInvitedPlayerToPageView(const std::string& playerId);

    // Functions for the game scene.
    PenaltyLettersChange updateYarvelLevelSprites(const std::string& playerId, const std::string& letters);
    void sortAndReposition(const std::vector<PenaltyLettersChange>& rows);  // see sortPlayersByStanding
    void showPlayersOverlays(const std::string& playerId, ANSWER_OVERLAY kind);
    void resetAllOverlays();
    void addEmoticonToPlayerId(const std::string& playerId, EMOTICONS_TYPE emoticon);
    void addPowerUpToPlayerId(const std::string& playerId, const std::string& powerUpName);

    int getPlayerCount() const { return static_cast<int>(players_.size()); }
    // The next two counts include the local player.
    int getTotalPlayerCount() const { return getPlayerCount() + 1; }
    int getActivePlayerCount() const;
    std::vector<std::string> getVectorOfPlayerIDs() const;
    // Returns null if `index` is out of range. The pointer is valid until the strip changes.
    const PlayerInfoHolderStruct* getPlayerAtPageViewIdx(int index) const;

    engine::Vec2 getHolderPosFor(int slot) const;
    engine::Vec2 getInviteHolderpos(int slot) const;

private:
    void CreatePageView();
    void CreateMockView();

    std::optional<int> indexOf(const std::string& playerId) const;
    PlayerInfoHolderStruct* findPlayer(const std::string& playerId);
    void addingNewPlayer(PlayerInfoHolderStruct player);
    engine::Ref<PlayerButton> makePlayerButton(const PlayerInfoHolderStruct& player);
    void activateWatchingPlayer(PlayerInfoHolderStruct& shownPlayer, const YarvelPlayer& player);
    void deletePlayer(int index);
    void animatePlayersWithScaleUp(int index);
    static void animateButtonIn(PlayerButton& button);

    // Puts the button with index i into slot i % 4 of page i / 4. Adds or removes pages as needed. The buttons before
    // `firstChangedIndex` stay where they are.
    void updateLayout(int firstChangedIndex = 0);
    void addRemaningPlayersToLayout(int first);
    engine::Ref<engine::Node> createPageLayout() const;
    void addPage();
    void removePage();  // removes the last page
    engine::Vec2 slotPosition(int slot) const;
    engine::Ref<engine::Node> makeEmptySeats() const;
    engine::Ref<engine::Node> makeInviteSlots() const;
    engine::Node* noPlayersPlaceholder() const;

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
    std::vector<PlayerInfoHolderStruct> players_;  // in the order on the screen
    // Maps the JID of each player to the player's index in `players_`. A table may have thousands of players, so a
    // search through `players_` would be slow.
    std::unordered_map<std::string, int> indexByPlayerId_;

    engine::Ref<engine::PageView> pageView_;            // null after it has been removed
    std::vector<engine::Ref<engine::Menu>> pageMenus_;  // one menu for each page
    engine::Ref<engine::Node> emptySeats_;
    engine::Ref<engine::Node> inviteSlots_;
    engine::Ref<engine::MenuItem> previousArrow_;
    engine::Ref<engine::MenuItem> nextArrow_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Does nothing, because touches never scroll the pages.
    void DisablePageScrollThroughTouch(bool) {}
    std::string getMaxYarvelStringStatus() const { return longestPenaltyLetters(players_); }
    int getplayerCountCurPage() const;
    engine::Node* getPageAtIdx(int index) const;  // null if `index` is out of range
    // Returns the position of the player's button on its page, or (0, 0) without a button. Not for the invite panel.
    engine::Vec2 getCoordinatesOfPlayerInPageView(const std::string& playerId) const;
    static engine::Vec2 getResultHolderPosFor(int slot, const engine::Node& page);
    // Adds a button that belongs to no player. Returns its ring, to which the caller can add a picture, or null if the
    // page view has been removed.
    engine::Node* addAndGetPlayerPic();
    // Handles a tap on an empty seat: opens the invite panel, or asks the player to log in.
    static void showInviteLayerBtnSel();
};
