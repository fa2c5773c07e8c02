#pragma once

#include <string>

#include "controller/screens/panel.h"
#include "engine/widgets/edit_box.h"
#include "social/invite_choice.h"
#include "social/row_list.h"
#include "widgets/panels/slide_panel.h"
#include "widgets/panels/tab_pair.h"
#include "widgets/panels/title_bar.h"
#include "widgets/players/yarvel_page_view.h"

// Lets the player select friends. The tab "CHALLENGE" lists friends with a game account, and invites them to the
// current table or to a new party. The tab "INVITE" lists other contacts. Each time the panel opens, it shows the first
// tab and nobody is selected.
class InviteLayer : public SlidePanelOf<InvitePanel>, public engine::EditBoxDelegate {
public:
    static engine::Ref<InviteLayer> createInvite() { return engine::create<InviteLayer>(); }

    InviteLayer();

    void updateInvitePageView(const std::string& playerId, const std::string& pictureUrl) override;

private:
    // These functions add their elements below the y position `top`. They return the y position of the lower edge of
    // these elements.
    float createTabSwitchButtons(float top);
    float showSelectedPlaceHolder(float top);
    float createTextField(float top);
    void showFriends(float top);

    void showing(bool again) override;
    void hiding() override;
    void hidden() override { grid_->reload(); }
    void textChanged(engine::EditBox&, const std::string& text) override { initFriendListWithText(text); }

    void switchTabToInvite(bool toInvite);
    void initFriendListWithText(const std::string& text);
    bool isChallenging() const { return choice_.shownTab() == LIST_TYPE::GameFriends; }

    void friendSelected(const std::string& key);
    void addToStrip(const std::string& jid);
    void deselectInvite(const std::string& jid) { strip_->removePlayer(jid); }
    void removeSelectedFromVector(const std::string& jid);
    void clearAllPreviouslySelected(LIST_TYPE nextTab);
    void showSelection();
    void goButtonPressed();

    InviteChoice choice_;

    engine::Ref<engine::Node> box_;
    engine::Ref<TitleBar> title_;
    engine::Ref<TabPair> tabs_;
    engine::Ref<YarvelPageView> strip_;
    engine::Ref<engine::Node> energyHint_;
    engine::Ref<engine::MenuItem> goButton_;
    engine::Ref<engine::EditBox> searchBox_;
    engine::Ref<RowList> grid_;

public:  // The rest of this class is unused so far, but kept for later features.
    void showCloseButton();
    void inviteMoreButtonSelector() {}
};
