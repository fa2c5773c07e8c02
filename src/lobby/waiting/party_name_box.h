#pragma once

#include <string>

#include "widgets/kit.h"

namespace lobby {

// The name of the party. The admin can edit it in a text field. The other players see it as a label. The position of
// this node is its center.
class PartyNameBox : public engine::Node, public engine::EditBoxDelegate {
public:
    explicit PartyNameBox(float width);

    // Shows the name of the party. If there is none and this player is the admin, names the party after the player.
    // Does not change a text that is being edited.
    void SetPartyNameLogic();
    void updatePartyName();
    void setEditable(bool isEditable);

    void onEditingBegan(engine::EditBox& box) override { textBeforeEditing_ = box.string(); }
    void onReturnPressed(engine::EditBox&) override { editBoxReturn(); }

private:
    void editBoxReturn();  // renames the party in the next frame
    void showReadOnlyName(const std::string& name);
    void renameParty(const std::string& name);

    engine::Ref<engine::Sprite> editIcon_;
    engine::Ref<engine::EditBox> nameField_;
    engine::Ref<engine::Node> readOnlyNameBox_;
    engine::Ref<QuobiLabel> nameLabel_;
    std::string textBeforeEditing_;
};

}  // namespace lobby
