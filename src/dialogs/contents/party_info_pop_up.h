#pragma once

#include "dialogs/pop_up_dialog.h"
#include "widgets/panels/nearby_row.h"

// The name and code of the current party, and the ways to tell others of it.
class PartyInfoPopUp : public PopUpDialogOf<PartyInfoDialog> {
public:
    PartyInfoPopUp();

    void setNearbyCheckBox(bool ticked) override { nearbyRow_->setChecked(ticked); }

private:
    void nearByCheckbox(bool ticked);

    engine::Ref<NearbyRow> nearbyRow_;
};
