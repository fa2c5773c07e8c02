#pragma once

#include "dialogs/energy/friend_selection.h"
#include "dialogs/pop_up_dialog.h"
#include "engine/widgets/check_box.h"
#include "engine/widgets/list_view.h"
#include "widgets/kit/quobi_label.h"

// "GET MORE ENERGY": the friends, all ticked at first, and a button that asks those who still are.
class EnergyInvitePopUp : public PopUpDialogOf<EnergyInviteDialog>,
                          public engine::ListSource,
                          public engine::ListDelegate {
public:
    EnergyInvitePopUp();

    // When it goes, the friends have come and are read anew.
    void showOrHideLoadingIcon(bool show) override;

private:
    void addList(engine::Node& panel);
    void addCounts(engine::Node& panel);
    void addAskButton(engine::Node& panel);
    void readFriends();
    void showSelection();

    int rowCount(engine::ListView&) override;
    engine::Size rowSize(engine::ListView&, int) override;
    engine::Ref<engine::ListRow> makeRow(engine::ListView&, int index) override;
    void rowTouched(engine::ListView&, engine::ListRow& row) override { selectOneButtonSelector(row.index()); }

    void selectOneButtonSelector(int index);
    void selectAllButtonSelector(bool selected);
    void menuButtonSelector();

    FriendSelection selection_;
    engine::Ref<engine::ListView> friendsTable_;
    engine::Ref<engine::Node> loading_;
    engine::Ref<engine::CheckBox> selectAllCheckBox_;
    engine::Ref<QuobiLabel> selectedCountLabel_;
};
