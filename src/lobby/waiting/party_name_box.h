#pragma once

#include <string>

#include "widgets/kit.h"

namespace lobby {

// The party's name: a field in which the admin changes it, and a plate on which the others read it. Placed by its
// middle.
class PartyNameBox : public engine::Node, public engine::EditBoxDelegate {
public:
    explicit PartyNameBox(float width);

    // Shows the table's name. A party that has none is named after its admin. What is being typed stays.
    void SetPartyNameLogic();
    void updatePartyName();
    void showField(bool shown);

    void editingBegan(engine::EditBox& box) override { editBoxTextAtBegin_ = box.string(); }
    void returnPressed(engine::EditBox&) override { editBoxReturn(); }

private:
    void editBoxReturn();  // takes what the field holds as the new name, in the next frame
    void showOnPlate(const std::string& name);
    void rename(const std::string& name);

    engine::Ref<engine::Sprite> editIcon_;
    engine::Ref<engine::EditBox> field_;
    engine::Ref<engine::Node> plate_;
    engine::Ref<QuobiLabel> nameLabel_;
    std::string editBoxTextAtBegin_;
};

}  // namespace lobby
