/*
 * Builds the dialog's panel, list and controls, and passes the player's choices on to
 * `friendSelection_`, which holds the selection. The rows and the label just mirror it: after a
 * change, updateCheckMarksAndCount copies the selection back to them. The list view asks this
 * class for its rows, and a tap on a row or on its check box ends in selectOneButtonSelector. The
 * ask button sends the selected friends and closes the dialog.
 */
#include "dialogs/energy/energy_invite_pop_up.h"

#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/invitations.h"
#include "controller/social/friends.h"
#include "dialogs/contents/dialog_touches.h"
#include "dialogs/energy/friend_row.h"
#include "session/main_app.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr float kMargin = 27;
constexpr float kSelectionControlsY = 120;
// On a screen 1000 high the panel is 840 high, which leaves 840 - 326 = 514 for the list.
constexpr float kHeightAroundList = 326;  // total height of the title above the list and of the controls below it

// `isLocal` picks the id and also becomes `hasNoChatAccount`, which later decides how much of the
// friend goes into the reward record.
FriendRowData makeRowData(const CFriend& friendRecord) {
    const bool isLocal = friendRecord.isLocalFriend();
    return {isLocal ? friendRecord.GetFriendId() : friendRecord.GetJid().Str(), friendRecord.GetFriendName(),
            friendRecord.getImageLink(), isLocal};
}

// Takes the whole list of the controller, but only the local friends of the store. A friend found
// in both gets two rows, which FriendSelection treats as one if their ids agree.
std::vector<FriendRowData> listFriendsToAsk() {
    std::vector<FriendRowData> friends;
    for (const auto& known : controller().friends().getFriendList()) friends.push_back(makeRowData(*known));
    for (const auto& known : g_mainApp->GetFriendStore().GetFriendList()) {
        if (known->isLocalFriend()) friends.push_back(makeRowData(*known));
    }
    return friends;
}

}  // namespace

EnergyInvitePopUp::EnergyInvitePopUp() : PopUpDialogOf(DialogSlot::EnergyByInvite, "PopUpDialog::tableCellAtIndex") {
    Node& panel = replacePanel("yq_ui_invite_invite_outerbg.png", {558, 0.84f * visibleSize().height});
    const auto title = makeLabel("GET MORE ENERGY", fonts::kBold, 35, colors::red);
    put(panel, title, {panel.width() / 2, panel.height() - title->height() - 6});
    putBelow(
        *title,
        makeParagraph("You can receive free energy from friends", fonts::kMedium, 25, colors::black, title->width()),
        10);
    addFriendList(panel);
    addSelectionControls(panel);
    addAskFriendsButton(panel);

    // Must come before reloadFriends, which selects the whole list if this box is ticked.
    selectAllCheckBox_->setSelected(true);
    reloadFriends();
    loadingIcon_->setVisible(controller().dialogs().isFriendListLoading());
}

void EnergyInvitePopUp::addFriendList(Node& panel) {
    const Size view{FriendRow::kSize.width, panel.height() - kHeightAroundList};
    const auto listBackground = makeNineSlice("yq_ui_invite_invite_innerbg.png", {view.width, view.height + 10});
    putInCenter(panel, listBackground);
    // The background is 10 higher than the list, so an offset of 5 leaves equal margins above and
    // below.
    friendList_ = put(*listBackground, create<ListView>(this, view), {0, 5});
    friendList_->setDelegate(this);

    loadingIcon_ = putInCenter(*listBackground, create<Node>());
    const auto spinner = put(*loadingIcon_, makeSpinner());
    putBelow(*spinner, makeLabel("LOADING", fonts::kMedium, 30, palette::kInk), 10);
}

void EnergyInvitePopUp::addSelectionControls(Node& panel) {
    selectAllCheckBox_ = makeCheckBox("yq_ui_invite_selectall_checkbox.png", "yq_ui_invite_selectall_checkmark.png",
                                      [this](CheckBox&, bool selected) { selectAllButtonSelector(selected); });
    put(panel, selectAllCheckBox_, {kMargin + selectAllCheckBox_->width() / 2, kSelectionControlsY});
    putBeside(*selectAllCheckBox_, makeLabel("SELECT ALL", fonts::kBold, 18, colors::black), Side::Right, 8);

    selectedCountLabel_ =
        put(panel, makeLabel("", fonts::kBold, 18, colors::black), {panel.width() - kMargin, kSelectionControlsY});
    // Anchored at its right edge, the label grows to the left as the numbers get longer and keeps
    // the panel's margin.
    selectedCountLabel_->setAnchor({1, 0.5f});
}

void EnergyInvitePopUp::addAskFriendsButton(Node& panel) {
    const auto ask = makeButton(makeNineSlice("yq_ui_invite_askbtn.png", {190, 0}), [this] { menuButtonSelector(); });
    putInCenter(*ask, makeLabel("Ask Friends", fonts::kBold, 21));
    ask->setPosition({panel.width() / 2, 58});
    acceptTouchesOnDialogMenu(*put(panel, create<Menu>(ask)));
}

void EnergyInvitePopUp::showOrHideLoadingIcon(bool show) {
    loadingIcon_->setVisible(show);
    if (!show) reloadFriends();
}

// With "SELECT ALL" ticked, friends new to the list are selected too; otherwise they come
// unselected and earlier choices are kept. The list reloads after the selection has changed,
// because makeRow reads both the row data and the mark from it.
void EnergyInvitePopUp::reloadFriends() {
    friendSelection_.setFriends(listFriendsToAsk());
    if (selectAllCheckBox_->isSelected()) friendSelection_.setAllSelected(true);
    reloadListKeepingScrollPosition(*friendList_);
    updateCheckMarksAndCount();
}

void EnergyInvitePopUp::updateCheckMarksAndCount() {
    const int friendCount = rowCount(*friendList_);
    for (int index = 0; index < friendCount; ++index) {
        // An index may have no FriendRow at the moment; makeRow sets the mark when it builds one.
        if (auto* row = as<FriendRow>(friendList_->row(index))) row->setSelected(friendSelection_.isSelected(index));
    }
    selectedCountLabel_->setString(std::to_string(friendSelection_.selectedFriends().size()) + " SELECTED OUT OF " +
                                   std::to_string(friendCount));
}

int EnergyInvitePopUp::rowCount(ListView&) { return static_cast<int>(friendSelection_.shownFriends().size()); }

Size EnergyInvitePopUp::rowSize(ListView&, int) { return FriendRow::kSize; }

Ref<ListRow> EnergyInvitePopUp::makeRow(ListView&, int index) {
    auto row = create<FriendRow>(friendSelection_.shownFriends()[index], pendingDownloads_,
                                 [this](int toggled) { selectOneButtonSelector(toggled); });
    row->setSelected(friendSelection_.isSelected(index));
    return row;
}

// With five friends selected, a tap on one clears the "SELECT ALL" box, and a second tap on the
// same friend ticks it again.
void EnergyInvitePopUp::selectOneButtonSelector(int index) {
    friendSelection_.toggleFriend(index);
    selectAllCheckBox_->setSelected(friendSelection_.areAllSelected());
    updateCheckMarksAndCount();
}

void EnergyInvitePopUp::selectAllButtonSelector(bool selected) {
    friendSelection_.setAllSelected(selected);
    updateCheckMarksAndCount();
}

void EnergyInvitePopUp::menuButtonSelector() {
    if (friendSelection_.selectedFriends().empty()) {
        return controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Error,
                                                                   "Select At Least One Player To Get Free Energy", 2);
    }
    if (!controller().navigation().checkOnlineOrShowRetryDialog()) return;
    controller().invitations().sendInviteList(friendSelection_.selectedFriends());
    // Comes last, because it can destroy this dialog together with the selection that the call
    // before it reads.
    controller().dialogs().removeGetEnergyByInviteDialog();
}
