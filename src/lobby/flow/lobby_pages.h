#pragma once

#include <string>
#include <vector>

#include "controller/base/notice.h"
#include "lobby/flow/components.h"

class ResultLayer;
class YarvelPageView;
struct YarvelGameResult;
struct YarvelPlayer;

namespace lobby {

// Which components make up each page, and the ways from one page to another. It also keeps what lies on several of
// them: the strip of the other players on the road, and a game's result.
class LobbyPages {
public:
    LobbyPages(Components& components, Travel& travel);
    ~LobbyPages();

    // Sets out for the page, which is shown as soon as the travel allows it.
    void scrollToMenu(MenuType page);
    // Sets out for no page yet.
    void startScroll();
    // With the players on the road, the town travels towards the bidding for as long as its offer takes.
    void scrollToBiddingMenuWithDelay();
    void travel(float seconds);
    // At once; any journey ends.
    void showMenuFor(MenuType page);
    void hideAllMenus();
    // Takes down whatever a table has left.
    void resetBackToGameSelection();
    // Begins anew with the bare world and a new own seat. The bidding stays as it is.
    void resetData();
    // Ends what waits on the layer. If that was the way into the game, its clouds open again.
    void cancelDelays();

    // Builds the seats or the party room, hidden, and a new strip.
    void initMatchMaking();
    void animatePlayersToBottom();
    void updateUIWithPlayer(const YarvelPlayer& player);
    void updatePlayerCountLabel();
    // Null unless a table's page has been built.
    YarvelPageView* pageView() const { return pageView_.get(); }
    std::vector<std::string> getVectorOfPageViewPlayerIDs() const;
    void removePageView();

    // A tournament is waited for at the game selection, under a notice that takes every touch.
    void showOrRemoveJoiningNotice();
    void removeJoiningNotice() { joiningNotice_ = nullptr; }

    // The bidding page, if it is there, now shows what the table has chosen.
    void reshuffleUIAndShowPotValue();

    void showWinner(const YarvelGameResult& result);
    void removeResult();

    void refreshPlayerAvatar();
    void updateChips();

private:
    void removeNoticesOfWaiting();
    void takeDownTable();
    void showGameSelection();
    void welcomeToGameSelection();
    void showMatchMaking();
    void showBidding();
    void placePlayersAtBottom();

    Components& parts_;
    Travel& travel_;
    engine::Ref<YarvelPageView> pageView_;
    engine::Ref<ResultLayer> result_;
    roles::Notice joiningNotice_;  // of a table that is waited for without a page
};

}  // namespace lobby
