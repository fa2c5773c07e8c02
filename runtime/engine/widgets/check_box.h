#pragma once

#include <functional>

#include "engine/pictures/sprite.h"

// A box with a check mark, which a tap turns on and off.
namespace engine {

struct CheckBoxPictures {
    Ref<Sprite> box;
    Ref<Sprite> pressedBox;
    Ref<Sprite> mark;  // drawn over the box
    Ref<Sprite> disabledBox;
    Ref<Sprite> disabledMark;
};

class CheckBox : public Node {
public:
    using Handler = std::function<void(CheckBox&, bool selected)>;

    explicit CheckBox(CheckBoxPictures pictures, Handler onTapped = {});

    void setHandler(Handler onTapped) { onTapped_ = std::move(onTapped); }
    // Does not call the handler. The handler may use this function to restore the previous state.
    void setSelected(bool selected);
    bool isSelected() const { return selected_; }
    void setEnabled(bool enabled);
    bool isEnabled() const { return enabled_; }

    void onLeaveStage() override;

private:
    void toggle();
    void setPressed(bool pressed);
    void updatePictures();

    CheckBoxPictures pictures_;
    Handler onTapped_;
    bool selected_ = false;
    bool enabled_ = true;
    bool pressed_ = false;
};

}  // namespace engine
