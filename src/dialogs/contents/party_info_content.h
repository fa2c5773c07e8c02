#pragma once

#include "dialogs/frame/dialog_content.h"
#include "widgets/panels/nearby_row.h"

// The name and code of the current party, and the ways to tell others of it.
class PartyInfoContent : public DialogContent {
public:
    explicit PartyInfoContent(DialogFrame& frame);

    void setNearbyCheckBox(bool ticked) { nearbyRow_->setChecked(ticked); }

private:
    void nearByCheckbox(bool ticked);

    engine::Ref<NearbyRow> nearbyRow_;
};
