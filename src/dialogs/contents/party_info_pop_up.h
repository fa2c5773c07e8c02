#pragma once

#include "dialogs/pop_up_dialog.h"
#include "widgets/panels/publish_nearby_check_box.h"

// Shows the name and the code of the current party, and lets the player share the code or publish the party nearby.
class PartyInfoPopUp : public PopUpDialogOf<PartyInfoDialog> {
public:
    PartyInfoPopUp();

    void setNearbyCheckBox(bool ticked) override { publishNearbyCheckBox_->setChecked(ticked); }

private:
    void nearByCheckbox(bool ticked);

    engine::Ref<PublishNearbyCheckBox> publishNearbyCheckBox_;
};
