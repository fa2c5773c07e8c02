/*
 * Draws a check box from up to five stacked sprites and shows those that fit its state. Touches
 * and setters change the selected, enabled and pressed flags, and each change ends in
 * updatePictures(), which chooses the sprites again from all three. A touch that ends on the
 * enabled box also calls the handler, after the new state has been set.
 */
#include "engine/widgets/check_box.h"

namespace engine {

CheckBox::CheckBox(CheckBoxPictures pictures, Handler onTapped)
    : pictures_(std::move(pictures)), onTapped_(std::move(onTapped)) {
    setAnchor({0.5f, 0.5f});
    if (pictures_.box) setContentSize(pictures_.box->contentSize());
    int z = 0;
    // The list order gives the z values, so the marks lie above the boxes. Missing pictures use up
    // no value: a box and a mark alone get 0 and 1.
    for (const auto& picture :
         {pictures_.box, pictures_.pressedBox, pictures_.disabledBox, pictures_.mark, pictures_.disabledMark}) {
        if (!picture) continue;
        picture->setPosition(at(0.5f, 0.5f));
        addChild(picture, z++);
    }
    updatePictures();

    auto touches = create<TouchListener>();
    touches->swallowsTouches = true;
    touches->began = [this](Touch& touch) {
        const bool takes = enabled_ && containsPoint(touch.location());
        setPressed(takes);
        return takes;
    };
    touches->moved = [this](Touch& touch) { setPressed(containsPoint(touch.location())); };
    touches->ended = [this](Touch& touch) {
        setPressed(false);
        // Checks enabled_ again, because the box may have been disabled since the touch began.
        if (enabled_ && containsPoint(touch.location())) toggle();
    };
    touches->cancelled = [this](Touch&) { setPressed(false); };
    addListener(touches);
}

void CheckBox::onLeaveStage() {
    // Releases the box here, because a node that leaves the stage does not receive the end of the touch.
    setPressed(false);
    Node::onLeaveStage();
}

void CheckBox::toggle() {
    setSelected(!selected_);
    // Calls a copy, because the handler may replace itself through setHandler() while it runs.
    const Handler handler = onTapped_;
    if (handler) handler(*this, selected_);
}

void CheckBox::setPressed(bool pressed) {
    pressed_ = pressed;
    updatePictures();
}

void CheckBox::setSelected(bool selected) {
    selected_ = selected;
    updatePictures();
}

void CheckBox::setEnabled(bool enabled) {
    enabled_ = enabled;
    updatePictures();
}

void CheckBox::updatePictures() {
    const auto orElse = [](const Ref<Sprite>& special, const Ref<Sprite>& usual) { return special ? special : usual; };
    // These names bind by position, so they must keep the order of the fields in CheckBoxPictures.
    const auto& [box, pressedBox, mark, disabledBox, disabledMark] = pictures_;
    const Ref<Sprite> shownBox = !enabled_ ? orElse(disabledBox, box) : pressed_ ? orElse(pressedBox, box) : box;
    const Ref<Sprite> shownMark = !selected_ ? nullptr : enabled_ ? mark : orElse(disabledMark, mark);
    for (const auto& picture : {box, pressedBox, mark, disabledBox, disabledMark}) {
        if (picture) picture->setVisible(picture == shownBox || picture == shownMark);
    }
}

}  // namespace engine
