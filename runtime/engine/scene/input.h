#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/scene/events.h"

// Receives touches, keys and typed text from the window or from a test, and passes them on immediately, without waiting
// for the next frame step. Positions are in world points. Only one touch is handled at a time.
//
// Two kinds of touches are ignored:
// - The second tap of a double tap, if the first tap has closed the panel under the finger. The player did not mean to
//   tap the nodes behind that panel.
// - Any touch while a new scene waits for the next step. Its effect on the old scene would be lost.
namespace engine {

enum class EditKey { Return, Backspace, Delete, Left, Right, Home, End };

// An object that receives typed text, such as an edit box. While a target is set, key listeners receive only the back
// key.
class TextInputTarget {
public:
    virtual void onTextTyped(std::string_view text) = 0;
    virtual void onEditKeyPressed(EditKey key) = 0;
    // Called when a touch begins, before the listeners of the nodes receive it.
    virtual void onTouchBegan(Vec2 worldPoint) = 0;

protected:
    ~TextInputTarget() = default;
};

class Input {
public:
    void onTouchBegan(Vec2 point);
    void onTouchMoved(Vec2 point);
    void onTouchEnded(Vec2 point);
    void cancelTouch();
    // Does nothing during a touch.
    void onWheelTurned(Vec2 worldPoint, float scrollDistance);

    void onKeyReleased(int keyCode);
    void onTextTyped(std::string_view text);
    void onEditKeyPressed(EditKey key);

    // Null while no text can be typed. The window accepts typed text while a target is set.
    void setTextInputTarget(TextInputTarget* target) { textInputTarget_ = target; }
    TextInputTarget* textInputTarget() const { return textInputTarget_.get(); }

private:
    // A listener, with the node to which it was attached when the event arrived.
    template <typename Kind>
    struct AttachedListener {
        Ref<Kind> listener;
        const Node* node;
        unsigned stageEntryCount;  // the node's stageEntryCount_ when the event arrived
        bool isStillAttached() const;
    };
    // Returns the listeners of this kind in the running scene, starting with those of the frontmost node. Leaves out
    // hidden nodes and their descendants.
    template <typename Kind>
    static std::vector<AttachedListener<Kind>> findListeners();

    using Claimer = AttachedListener<TouchListener>;
    using TouchFunction = std::function<void(Touch&)> TouchListener::*;
    void offerTouchToListeners();
    // Returns false if the listener has been removed or its node has left the stage.
    bool notify(const Claimer& claimer, TouchFunction function);
    void finishTouch(TouchFunction finalHandler);
    bool isSecondTapOnRemovedNode(Vec2 point) const;
    void cancelOtherClaimers(const Claimer& winner);

    Touch touch_;
    bool isTouching_ = false;
    std::vector<Claimer> claimers_;
    std::vector<Weak<const Node>> lastTouchedPanels_;  // the panels that contain the nodes which claimed the last touch
    double lastTouchEndUnixTime_ = 0;
    Weak<TextInputTarget> textInputTarget_;
};

}  // namespace engine
