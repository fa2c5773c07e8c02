#pragma once

#include <string>

#include "controller/screens/panel.h"
#include "engine/widgets/edit_box.h"
#include "social/invite_selection.h"
#include "social/row_list.h"
#include "widgets/panels/slide_panel.h"
#include "widgets/panels/tab_pair.h"
#include "widgets/panels/title_bar.h"
#include "widgets/players/yarvel_page_view.h"

// Lets the player select friends. The tab "CHALLENGE" lists friends with a game account, who can be invited to the
// current table or to a new party. The tab "INVITE" lists other contacts. Each time the panel opens, it shows the first
// tab and nobody is selected.
class InviteLayer : public SlidePanelOf<InvitePanel>, public engine::EditBoxDelegate {
public:
    static engine::Ref<InviteLayer> createInvite() { return engine::create<InviteLayer>(); }

    InviteLayer();

    void updateInvitePageView(const std::string& playerId, const std::string& pictureUrl) override;

private:
    // These functions add their elements below the y position `top`. The first three return the `top` for the next
    // function.
    float createTabSwitchButtons(float top);
    float showSelectedPlaceHolder(float top);
    float createTextField(float top);
    void showFriends(float top);

    void onShow(bool isReopened) override;
    void onHide() override;
    void onHidden() override { friendGrid_->reloadFromTop(); }
    void onTextChanged(engine::EditBox&, const std::string& text) override { initFriendListWithText(text); }

    void switchTabToInvite(bool toInvite);
    void initFriendListWithText(const std::string& text);
    bool isChallengeTabOpen() const { return inviteSelection_.shownTab() == LIST_TYPE::GameFriends; }

    void friendSelected(const std::string& key);
    void addToSelectedPlayers(const std::string& jid);
    void deselectInvite(const std::string& jid) { selectedPlayersView_->removePlayer(jid); }
    void removeSelectedFromVector(const std::string& jid);
    void clearAllPreviouslySelected(LIST_TYPE nextTab);
    void updateCheckMarksAndInviteButton();
    void goButtonPressed();

    InviteSelection inviteSelection_;

    engine::Ref<engine::Node> contentBox_;
    engine::Ref<TitleBar> titleBar_;
    engine::Ref<TabPair> tabs_;
    engine::Ref<YarvelPageView> selectedPlayersView_;
    engine::Ref<engine::Node> energyHint_;
    engine::Ref<engine::MenuItem> inviteButton_;
    engine::Ref<engine::EditBox> searchBox_;
    engine::Ref<RowList> friendGrid_;

public:  // The rest of this class is unused so far, but kept for later features.
    void showCloseButton();
    void inviteMoreButtonSelector() {}
};
