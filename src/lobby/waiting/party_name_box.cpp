#include "lobby/waiting/party_name_box.h"

#include "controller/base/own_player.h"
#include "controller/play/party.h"
#include "lobby/lobby_kit.h"

using namespace engine;

namespace lobby {
namespace {

constexpr int kLongestTypedName = 15;
constexpr int kLongestLentName = 14;

// The server sends "False" if the party has no name.
bool isNoName(const std::string& name) { return name.empty() || withFirstCapital(name) == "False"; }

}  // namespace

PartyNameBox::PartyNameBox(float width) : editIcon_(makeSprite("party_editicon.png")) {
    setContentSize({width, editIcon_->height()});
    setAnchor({0.5f, 0.5f});

    putFromLeft(*this, editIcon_, at(0, 0.5f));
    field_ = create<EditBox>(Size{width - editIcon_->width(), height()}, makeNineSlice("party_namebox.png"));
    putFromLeft(*this, field_, {editIcon_->width(), height() / 2});
    field_->setFont(fonts::kBold, 30);
    field_->setMaxLength(kLongestTypedName);
    field_->setReturnKey(EditBox::ReturnKey::Send);
    field_->setInitialCapitals(true);
    field_->setDelegate(this);

    plate_ = putInMiddle(*this, makeNineSlice("partyname_box.png", contentSize()));
    nameLabel_ = putInMiddle(*plate_, makeLabel("", fonts::kMedium, 34));
}

void PartyNameBox::SetPartyNameLogic() {
    if (!currentGame()) return;
    const std::string given = currentGame()->getPartyName();
    if (!currentGame()->isPartyAdmin()) return showOnPlate(isNoName(given) ? "" : withFirstCapital(given));
    if (field_->isEdited()) return;

    const std::string name =
        isNoName(given) ? helper().getTrimmedStringWithRange(controller().me().getMyName(), kLongestLentName) : given;
    field_->setString(name);
    if (name != given) controller().party().setPartyName(currentGame()->getTableId(), name);
}

void PartyNameBox::updatePartyName() {
    if (currentGame() && !currentGame()->isPartyAdmin()) showOnPlate(currentGame()->getPartyName());
}

void PartyNameBox::showOnPlate(const std::string& name) {
    nameLabel_->setString(name);
    shrinkToWidth(*nameLabel_, 0.92f * width());
}

void PartyNameBox::showField(bool shown) {
    editIcon_->setVisible(shown);
    field_->setVisible(shown);
    plate_->setVisible(!shown);
}

void PartyNameBox::editBoxReturn() {
    performOnMainThread([box = Ref<PartyNameBox>(this), name = field_->string()] {
        if (box->isOnStage()) box->rename(name);
    });
}

void PartyNameBox::rename(const std::string& name) {
    if (!currentGame()) return;
    if (name.empty()) return field_->setString(editBoxTextAtBegin_);
    controller().party().setPartyName(currentGame()->getTableId(), name);
}

}  // namespace lobby
