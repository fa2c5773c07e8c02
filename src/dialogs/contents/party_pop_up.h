#pragma once

#include "dialogs/pop_up_dialog.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/menu.h"

// Three ways into a party: by its code, by making a new one, and by looking for those nearby.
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
    // False, with a notice for so many seconds, when no code was typed.
    bool joinByCode(int secondsOfNotice);

    engine::Ref<engine::Menu> menu_;
    engine::Ref<engine::EditBox> partyCodeBox_;
    engine::Ref<engine::MenuItem> nearbyCard_;
};
