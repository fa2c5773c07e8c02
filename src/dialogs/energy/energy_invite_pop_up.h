#pragma once

#include "dialogs/energy/friend_selection.h"
#include "dialogs/pop_up_dialog.h"
#include "engine/widgets/check_box.h"
#include "engine/widgets/list_view.h"
#include "widgets/kit/quobi_label.h"

// The dialog "GET MORE ENERGY". It lists the friends without a chat account, who are all selected at first. A button
// asks the selected friends for energy.
class EnergyInvitePopUp : public PopUpDialogOf<EnergyInviteDialog>,
                          public engine::ListSource,
                          public engine::ListDelegate {
public:
    EnergyInvitePopUp();

    // If `show` is false, also updates the rows, because the list of friends may have changed.
    void showOrHideLoadingIcon(bool show) override;

private:
    void addFriendList(engine::Node& panel);
    void addSelectionControls(engine::Node& panel);
    void addAskFriendsButton(engine::Node& panel);
    void reloadFriends();
    void updateCheckMarksAndCount();

    int rowCount(engine::ListView&) override;
    engine::Size rowSize(engine::ListView&, int) override;
    engine::Ref<engine::ListRow> makeRow(engine::ListView&, int index) override;
    void onRowTapped(engine::ListView&, engine::ListRow& row) override { selectOneButtonSelector(row.index()); }

    void selectOneButtonSelector(int index);
    void selectAllButtonSelector(bool selected);
    void menuButtonSelector();

    FriendSelection friendSelection_;
    engine::Ref<engine::ListView> friendList_;
    engine::Ref<engine::Node> loadingIcon_;
    engine::Ref<engine::CheckBox> selectAllCheckBox_;
    engine::Ref<QuobiLabel> selectedCountLabel_;
};
