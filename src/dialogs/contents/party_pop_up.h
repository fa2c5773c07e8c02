#pragma once

#include "dialogs/pop_up_dialog.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/menu.h"

// Lets the player join a party by its code, create a new party, or search for parties nearby.
class PartyPopUp : public PopUpDialogOf<PartyDialog>, public engine::EditBoxDelegate {
public:
    PartyPopUp();

    void setNearbySearchEnabled(bool enabled) override { nearbyPartiesCard_->setEnabled(enabled); }

private:
    void addJoinPartyCard(engine::Node& panel, engine::Vec2 position);
    void addCreatePartyCard(engine::Vec2 position);
    void addNearbyPartiesCard(engine::Vec2 position);

    void joinPartyButtonSelector();
    void onReturnPressed(engine::EditBox&) override;
    // Joins the party whose code the player has entered. Without a code, shows a notice for `noticeSeconds` and returns
    // false.
    bool tryJoinByEnteredCode(int noticeSeconds);

    engine::Ref<engine::Menu> cardMenu_;
    engine::Ref<engine::EditBox> partyCodeBox_;
    engine::Ref<engine::MenuItem> nearbyPartiesCard_;
};
