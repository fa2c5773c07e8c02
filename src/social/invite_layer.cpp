/*
 * Builds the invite panel from top to bottom and connects its search box, friend grid and strip of
 * selected players to one shared InviteSelection. Typing filters the list and reloads the grid,
 * while a tap on a friend toggles a key in the selection, after which the strip, the check marks
 * and the go button are brought in line. Switching the tab resets all of this. The go button hides
 * the panel and then passes the selected keys to the function for the open tab.
 */
#include "social/invite_layer.h"

#include "controller/base/analytics.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "controller/play/invitations.h"
#include "controller/play/party.h"
#include "platform/log_line.h"
#include "session/main_app.h"
#include "social/invite_row.h"
#include "social/panel_style.h"

using namespace engine;
using namespace social_style;

namespace {

constexpr int kSelectedPlayersHeight = 70;
constexpr float kSearchBarWidth = 520;
constexpr int kMaxSearchLength = 20;

// Without a current table the friends are challenged to a party; otherwise they are invited to
// that table. The analytics event gets a range instead of the exact number of friends.
void sendChallenge(const std::vector<std::string>& friends) {
    const std::string tableId = controller().table().currentTableId();
    if (tableId.empty()) {
        controller().party().sendPartyChallenge(friends);
    } else {
        controller().invitations().sendGameChallenge(tableId, friends);
    }
    const std::string range = controller().analytics().getRangeForPlayersInvited(static_cast<int>(friends.size()));
    controller().analytics().logAnalyticsEvent("Challenge_Made_Fb", {{"Number of players Challenged", range}});
}

// Reports the number of selected contacts to the analytics as a range. The game sends no invitations to them.
void reportInvitedContacts(const std::vector<std::string>& contacts) {
    const std::string range = controller().analytics().getRangeInvitedPlayers(static_cast<int>(contacts.size()));
    controller().analytics().logAnalyticsEvent("Friend_Invite_Fb", {{"Number Of Players Invited", range}});
}

// Adds a "SELECT ALL" check box at the right end of the search bar. It is unused so far and therefore hidden, but kept
// for later features.
void addSelectAllBox(Node& bar) {
    const auto box = makeSprite("selectallbg.png");
    put(bar, box, {bar.width() - box->width() / 2 - 2, bar.height() / 2})->setVisible(false);
    const auto check = putLeftAligned(*box, makeSprite("invitecheckbox.png"), {6, box->height() / 2});
    putBeside(*check, makeParagraph("SELECT ALL", fonts::kMedium, 14, colors::white, box->width() / 2), Side::Right, 6);
}

}  // namespace

// The order of these calls is the layout from top to bottom, since each step starts at the y
// position that the previous one returned.
InviteLayer::InviteLayer() : SlidePanelOf(kSilentSlideOptions) {
    contentBox_ = addBoxBelowTitle(kBoxWidth, palette::kYellowPanel, safeAreaTopInset());
    titleBar_ = putTitleBar(*contentBox_, "CHALLENGE");
    float top = createTabSwitchButtons(contentBox_->height());
    top = showSelectedPlaceHolder(top);
    top = createTextField(top);
    showFriends(top);
}

float InviteLayer::createTabSwitchButtons(float top) {
    const auto switchTab = [this](TabPair::Tab tab) { switchTabToInvite(tab == TabPair::Tab::Right); };
    tabs_ = put(*contentBox_, create<TabPair>("CHALLENGE", "INVITE", Size{kBoxWidth, 0}, switchTab), {0, top});
    return tabs_->bounds().y;
}

float InviteLayer::showSelectedPlaceHolder(float top) {
    // The strip, the hint and the go button share this center line. With top at 900 it lies at
    // 844, and the strip is placed at 844 - 35 = 809.
    const float middle = top - 56;
    const Size stripSize{0.8f * kBoxWidth, kSelectedPlayersHeight};

    selectedPlayersView_ =
        put(*contentBox_, YarvelPageView::createYarvelPageView(), {10, middle - stripSize.height / 2});
    selectedPlayersView_->setSourceScreen("invite");
    // Lets a removal that starts in the strip reach the selection, so that the check mark in the
    // grid disappears too.
    selectedPlayersView_->setRemoveCallback([this](const std::string& jid) { removeSelectedFromVector(jid); });
    selectedPlayersView_->setContentSize(stripSize);
    selectedPlayersView_->resizePageView(static_cast<int>(stripSize.width), kSelectedPlayersHeight);
    selectedPlayersView_->hideMockView(false);
    selectedPlayersView_->CreateInviteMockView();

    const auto hint = makeParagraph("You can receive free energy from friends", fonts::kMedium, 28, colors::black,
                                    stripSize.width - 40);
    // The hint lies in the same place as the strip, because switchTabToInvite shows one and hides
    // the other.
    energyHint_ = put(*contentBox_, hint, {selectedPlayersView_->x() + stripSize.width / 2, middle});

    inviteButton_ = makeButton("invitegobtn.png", [this] { goButtonPressed(); });
    inviteButton_->setDisabledPicture(makeSprite("invitegobtn_disabled.png"));
    putButton(*contentBox_, inviteButton_, {kBoxWidth - 20 - inviteButton_->width() / 2, middle});
    return middle - inviteButton_->height() / 2;
}

float InviteLayer::createTextField(float top) {
    const auto bar = makeNineSlice("searchbar9patch.png", {kSearchBarWidth, 0});
    put(*contentBox_, bar, {kBoxWidth / 2, top - bar->height()});
    const auto magnifier = putLeftAligned(*bar, makeSprite("magni_icon.png"), {1, bar->height() / 2});

    const float left = magnifier->bounds().right();
    // The box fills what the magnifier leaves of the bar, less 10 at the right end.
    searchBox_ = create<EditBox>(Size{kSearchBarWidth - left - 10, 39}, makeNineSlice("searchbg_9.png"));
    searchBox_->setFont(fonts::kMedium, 24);
    searchBox_->setTextColor(palette::kTypedText);
    searchBox_->setPlaceholder("Search... ");
    searchBox_->setPlaceholderColor(colors::orange);
    searchBox_->setMaxLength(kMaxSearchLength);
    searchBox_->setReturnKey(EditBox::ReturnKey::Search);
    searchBox_->setInitialCapitals(true);
    // As the delegate, the panel gets each text change in onTextChanged, which filters the list at
    // once.
    searchBox_->setDelegate(this);
    putLeftAligned(*bar, searchBox_, {left, magnifier->y()});
    addSelectAllBox(*bar);
    return bar->bounds().y;
}

void InviteLayer::showFriends(float top) {
    // A closed panel reports no rows, so a reload then leaves the grid empty. An open one has at
    // least one row: 3 friends give 0 + 1 = 1, and 5 give 1 + 1 = 2. With 4 friends the count is
    // also 2, and InviteRow leaves the second row without friends.
    const auto count = [this] {
        return isOpen() ? static_cast<int>(inviteSelection_.listedFriends().size()) / InviteRow::kFriendsPerRow + 1 : 0;
    };
    const auto make = [this](int number) {
        return create<InviteRow>(inviteSelection_, number, [this](const std::string& key) { friendSelected(key); });
    };
    const RowList::Callbacks callbacks{
        .rowCount = count, .rowHeight = [](int) { return InviteRow::kHeight; }, .makeRow = make};
    friendGrid_ =
        put(*contentBox_, create<RowList>(Size{kBoxWidth, top - 10 - kFooterHeight}, callbacks), {0, kFooterHeight});
    putFooter(*contentBox_, kFooterHeight);
}

void InviteLayer::onShow(bool isReopened) {
    if (isReopened) quobi::logLine("InviteLayer", "Will show invite layer");
    tabs_->selectTab(TabPair::Tab::Left);
    searchBox_->setEnabled(true);
    // Called explicitly so that the selection, the search text and the list are reset even if the
    // first tab was already open.
    switchTabToInvite(false);
}

void InviteLayer::onHide() {
    quobi::logLine("InviteLayer", "Will hide invite layer");
    searchBox_->setEnabled(false);  // also closes the keyboard
}

// The tab must change first, because the filter behind initFriendListWithText reads it. The
// buttons come last, when the selection is empty and the new rows exist.
void InviteLayer::switchTabToInvite(bool toInvite) {
    clearAllPreviouslySelected(toInvite ? LIST_TYPE::Contacts : LIST_TYPE::GameFriends);
    selectedPlayersView_->setVisible(!toInvite);
    energyHint_->setVisible(toInvite);
    searchBox_->setString("");
    initFriendListWithText("");
    updateCheckMarksAndInviteButton();
}

// Filtering replaces the list from which the rows are built, so the grid must be reloaded right
// after it. The selection survives, because it holds keys and not positions in the list.
void InviteLayer::initFriendListWithText(const std::string& text) {
    inviteSelection_.filterFriendListFor(g_mainApp->GetFriendStore().GetFriendListContainingString(text),
                                         controller().me().getMineInfo().get());
    friendGrid_->reloadFromTop();
}

// Pictures are passed on while the strip is visible, which is the case on the challenge tab; on
// the other tab the call does nothing.
void InviteLayer::updateInvitePageView(const std::string& playerId, const std::string& pictureUrl) {
    if (selectedPlayersView_->isVisible()) selectedPlayersView_->updatePlayerAvatars(playerId, "", pictureUrl);
}

void InviteLayer::friendSelected(const std::string& key) {
    playTapSound();
    // The result tells whether the friend is selected after the toggle. The strip follows it just
    // on the challenge tab, where the key is a JID; for contacts the selection alone changes.
    const bool ticked = inviteSelection_.selectedFriends().toggleSelection(key);
    if (isChallengeTabOpen() && ticked) addToSelectedPlayers(key);
    if (isChallengeTabOpen() && !ticked) deselectInvite(key);
    updateCheckMarksAndInviteButton();
}

// Adds a friend to the row of selected players above the grid.
void InviteLayer::addToSelectedPlayers(const std::string& jid) {
    selectedPlayersView_->addInvitedPlayerToPageView(jid);
    const auto friendRecord = g_mainApp->GetFriendStore().GetFriendByJabberId(jid);
    // The store may not know the JID, and a friend may have no picture link. In both cases the
    // player stays in the strip without a picture from here.
    if (friendRecord && !friendRecord->getImageLink().empty()) updateInvitePageView(jid, friendRecord->getImageLink());
}

// The strip calls this through its remove callback, so the selection and the marks are updated
// here but not the strip itself.
void InviteLayer::removeSelectedFromVector(const std::string& jid) {
    inviteSelection_.selectedFriends().remove(jid);
    updateCheckMarksAndInviteButton();
}

// Selection and strip are emptied together, or the strip would still show players who are no
// longer selected.
void InviteLayer::clearAllPreviouslySelected(LIST_TYPE nextTab) {
    inviteSelection_.switchTab(nextTab);
    selectedPlayersView_->ErasePageViewDataAndCLeanUp(false);
}

// Updating the visible rows is enough, because InviteRow sets its check marks itself when it is
// created. With nobody selected the go button is disabled.
void InviteLayer::updateCheckMarksAndInviteButton() {
    for (InviteRow* row : friendGrid_->visibleRows<InviteRow>()) row->updateCheckMarks(inviteSelection_);
    inviteButton_->setEnabled(!inviteSelection_.selectedFriends().empty());
}

void InviteLayer::goButtonPressed() {
    // The ids are copied and the target function is chosen before the panel hides, so sending does
    // not depend on anything that hiding may change.
    const std::vector<std::string> selected = inviteSelection_.selectedFriends().ids();
    const auto send = isChallengeTabOpen() ? sendChallenge : reportInvitedContacts;
    animateToShow(false);
    send(selected);
}

void InviteLayer::showCloseButton() {
    titleBar_->showCloseButton([this] { backButton(); });
}
