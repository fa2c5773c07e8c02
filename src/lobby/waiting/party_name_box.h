#pragma once

#include <string>

#include "widgets/kit.h"

namespace lobby {

// The name of the party. The admin can edit it in a text field. The other players see it as a label. The position of
// this node is its center.
class PartyNameBox : public engine::Node, public engine::EditBoxDelegate {
public:
    explicit PartyNameBox(float width);

    // Shows the name of the party. If there is none, the party is named after its admin. A text that is being edited
    // does not change.
    void SetPartyNameLogic();
    void updatePartyName();
    void showField(bool shown);

    void editingBegan(engine::EditBox& box) override { editBoxTextAtBegin_ = box.string(); }
    void returnPressed(engine::EditBox&) override { editBoxReturn(); }

private:
    void editBoxReturn();  // renames the party in the next frame
    void showOnPlate(const std::string& name);
    void rename(const std::string& name);

    engine::Ref<engine::Sprite> editIcon_;
    engine::Ref<engine::EditBox> field_;
    engine::Ref<engine::Node> plate_;
    engine::Ref<QuobiLabel> nameLabel_;
    std::string editBoxTextAtBegin_;
};

}  // namespace lobby
