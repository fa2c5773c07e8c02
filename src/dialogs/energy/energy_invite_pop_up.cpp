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
constexpr float kCountsY = 120;
constexpr float kRoomAroundList = 326;  // total height of the title above the list and of the controls below it

ShownFriend copyOf(const CFriend& known) {
    const bool isLocal = known.isLocalFriend();
    return {isLocal ? known.GetFriendId() : known.GetJid().Str(), known.GetFriendName(), known.getImageLink(), isLocal};
}

std::vector<ShownFriend> friendsToAsk() {
    std::vector<ShownFriend> friends;
    for (const auto& known : controller().friends().getFriendList()) friends.push_back(copyOf(*known));
    for (const auto& known : g_mainApp->GetFriendStore().GetFriendList()) {
        if (known->isLocalFriend()) friends.push_back(copyOf(*known));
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
    addList(panel);
    addCounts(panel);
    addAskButton(panel);

    selectAllCheckBox_->setSelected(true);
    readFriends();
    loading_->setVisible(controller().dialogs().areInvitesLoading());
}

void EnergyInvitePopUp::addList(Node& panel) {
    const Size view{FriendRow::kSize.width, panel.height() - kRoomAroundList};
    const auto well = makeNineSlice("yq_ui_invite_invite_innerbg.png", {view.width, view.height + 10});
    putInMiddle(panel, well);
    friendsTable_ = put(*well, create<ListView>(this, view), {0, 5});
    friendsTable_->setDelegate(this);

    loading_ = putInMiddle(*well, create<Node>());
    const auto spinner = put(*loading_, makeSpinner());
    putBelow(*spinner, makeLabel("LOADING", fonts::kMedium, 30, palette::kInk), 10);
}

void EnergyInvitePopUp::addCounts(Node& panel) {
    selectAllCheckBox_ = makeCheckBox("yq_ui_invite_selectall_checkbox.png", "yq_ui_invite_selectall_checkmark.png",
                                      [this](CheckBox&, bool selected) { selectAllButtonSelector(selected); });
    put(panel, selectAllCheckBox_, {kMargin + selectAllCheckBox_->width() / 2, kCountsY});
    putBeside(*selectAllCheckBox_, makeLabel("SELECT ALL", fonts::kBold, 18, colors::black), Side::Right, 8);

    selectedCountLabel_ =
        put(panel, makeLabel("", fonts::kBold, 18, colors::black), {panel.width() - kMargin, kCountsY});
    selectedCountLabel_->setAnchor({1, 0.5f});
}

void EnergyInvitePopUp::addAskButton(Node& panel) {
    const auto ask = makeButton(makeNineSlice("yq_ui_invite_askbtn.png", {190, 0}), [this] { menuButtonSelector(); });
    putInMiddle(*ask, makeLabel("Ask Friends", fonts::kBold, 21));
    ask->setPosition({panel.width() / 2, 58});
    acceptTouchesOnDialogMenu(*put(panel, create<Menu>(ask)));
}

void EnergyInvitePopUp::showOrHideLoadingIcon(bool show) {
    loading_->setVisible(show);
    if (!show) readFriends();
}

void EnergyInvitePopUp::readFriends() {
    selection_.setFriends(friendsToAsk());
    if (selectAllCheckBox_->isSelected()) selection_.selectAll(true);
    reloadKeepingOffset(*friendsTable_);
    showSelection();
}

void EnergyInvitePopUp::showSelection() {
    const int friendCount = rowCount(*friendsTable_);
    for (int index = 0; index < friendCount; ++index) {
        if (auto* row = as<FriendRow>(friendsTable_->row(index))) row->setTicked(selection_.isSelected(index));
    }
    selectedCountLabel_->setString(std::to_string(selection_.selectedFriends().size()) + " SELECTED OUT OF " +
                                   std::to_string(friendCount));
}

int EnergyInvitePopUp::rowCount(ListView&) { return static_cast<int>(selection_.shownFriends().size()); }

Size EnergyInvitePopUp::rowSize(ListView&, int) { return FriendRow::kSize; }

Ref<ListRow> EnergyInvitePopUp::makeRow(ListView&, int index) {
    auto row = create<FriendRow>(selection_.shownFriends()[index], pendingDownloads_,
                                 [this](int toggled) { selectOneButtonSelector(toggled); });
    row->setTicked(selection_.isSelected(index));
    return row;
}

void EnergyInvitePopUp::selectOneButtonSelector(int index) {
    selection_.toggle(index);
    selectAllCheckBox_->setSelected(selection_.areAllSelected());
    showSelection();
}

void EnergyInvitePopUp::selectAllButtonSelector(bool selected) {
    selection_.selectAll(selected);
    showSelection();
}

void EnergyInvitePopUp::menuButtonSelector() {
    if (selection_.selectedFriends().empty()) {
        return controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Error,
                                                                   "Select At Least One Player To Get Free Energy", 2);
    }
    if (!controller().navigation().requireOnline()) return;
    controller().invitations().sendInviteList(selection_.selectedFriends());
    controller().dialogs().removeGetEnergyByInviteDialog();
}
