/*
 * Keeps the shown party name in step with currentGame() and sends the admin's changes to the party
 * controller. The text field and the read-only label share the same place, and setEditable()
 * switches between them. When editing begins, the old text is saved; the return key then leads
 * through editBoxReturn() to renameParty(), which sends the new name or restores the saved one.
 */
#include "lobby/waiting/party_name_box.h"

#include "controller/base/own_player.h"
#include "controller/play/party.h"
#include "lobby/lobby_kit.h"

using namespace engine;

namespace lobby {
namespace {

constexpr int kLongestTypedName = 15;
constexpr int kLongestDefaultName = 14;

}  // namespace

PartyNameBox::PartyNameBox(float width) : editIcon_(makeSprite("party_editicon.png")) {
    setContentSize({width, editIcon_->height()});
    setAnchor({0.5f, 0.5f});

    putLeftAligned(*this, editIcon_, at(0, 0.5f));
    nameField_ = create<EditBox>(Size{width - editIcon_->width(), height()}, makeNineSlice("party_namebox.png"));
    putLeftAligned(*this, nameField_, {editIcon_->width(), height() / 2});
    nameField_->setFont(fonts::kBold, 30);
    nameField_->setMaxLength(kLongestTypedName);
    nameField_->setReturnKey(EditBox::ReturnKey::Send);
    nameField_->setInitialCapitals(true);
    nameField_->setDelegate(this);

    readOnlyNameBox_ = putInCenter(*this, makeNineSlice("partyname_box.png", contentSize()));
    nameLabel_ = putInCenter(*readOnlyNameBox_, makeLabel("", fonts::kMedium, 34));
}

void PartyNameBox::SetPartyNameLogic() {
    if (!currentGame()) return;
    const std::string given = currentGame()->getPartyName();
    if (!currentGame()->isPartyAdmin()) return showReadOnlyName(capitalizeFirstLetter(given));
    if (nameField_->isEditing()) return;

    const std::string name =
        given.empty() ? gameHelper().getTrimmedStringWithRange(controller().me().getMyName(), kLongestDefaultName)
                      : given;
    nameField_->setString(name);
    // The names differ just when the default was filled in. An existing name is not sent again,
    // however often the panel is refreshed.
    if (name != given) controller().party().setPartyName(currentGame()->getTableId(), name);
}

// Sends no request, unlike SetPartyNameLogic(), so it can follow a name change without causing
// another one.
void PartyNameBox::updatePartyName() {
    if (!currentGame()) return;
    const std::string& name = currentGame()->getPartyName();
    if (!currentGame()->isPartyAdmin()) return showReadOnlyName(name);
    // The field may show the previous name, because SetPartyNameLogic() may have run before the server confirmed the
    // new one.
    if (!name.empty() && !nameField_->isEditing()) nameField_->setString(name);
}

void PartyNameBox::showReadOnlyName(const std::string& name) {
    nameLabel_->setString(name);
    shrinkToWidth(*nameLabel_, 0.92f * width());
}

void PartyNameBox::setEditable(bool isEditable) {
    editIcon_->setVisible(isEditable);
    nameField_->setVisible(isEditable);
    readOnlyNameBox_->setVisible(!isEditable);
}

void PartyNameBox::editBoxReturn() {
    // The name is copied now, because the field may change before the call runs. The Ref keeps the
    // box alive until then, and the check skips a box that has left the stage in the meantime.
    performOnMainThread([box = Ref<PartyNameBox>(this), name = nameField_->string()] {
        if (box->isOnStage()) box->renameParty(name);
    });
}

void PartyNameBox::renameParty(const std::string& name) {
    if (!currentGame()) return;
    // A blank name is not sent. The field returns to the text it had when editing began.
    if (gameHelper().checkIfStringEmptyOrWithOnlyWhiteSpace(name)) return nameField_->setString(textBeforeEditing_);
    controller().party().setPartyName(currentGame()->getTableId(), name);
}

}  // namespace lobby
