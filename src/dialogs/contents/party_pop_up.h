#pragma once

#include "dialogs/pop_up_dialog.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/menu.h"

// Lets the player join a party by its code, create a new party, or search for parties nearby.
class PartyPopUp : public PopUpDialogOf<PartyDialog>, public engine::EditBoxDelegate {
public:
    PartyPopUp();

    void enableNearbySearch(bool enabled) override { nearbyCard_->setEnabled(enabled); }

private:
    void addJoinCard(engine::Node& panel, engine::Vec2 position);
    void addCreateCard(engine::Vec2 position);
    void addNearbyCard(engine::Vec2 position);

    void joinPartyButtonSelector();
    void returnPressed(engine::EditBox&) override;
    // Joins the party whose code the player has entered. Without a code, shows a notice for `noticeSeconds` and returns
    // false.
    bool joinByCode(int secondsOfNotice);

    engine::Ref<engine::Menu> menu_;
    engine::Ref<engine::EditBox> partyCodeBox_;
    engine::Ref<engine::MenuItem> nearbyCard_;
};
