#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/scene/events.h"

// Receives touches, keys and typed text from the window or from a test, and passes them to the listeners immediately,
// between two frame steps. Positions are in world points. Only one touch is handled at a time.
//
// Two kinds of touches are ignored:
// - The second tap of a double tap, if the first tap has closed the panel under the finger. The player did not mean to
//   tap the nodes behind that panel.
// - Any touch while a new scene waits for the next step. Its effect on the old scene would be lost.
namespace engine {

enum class EditKey { Return, Backspace, Delete, Left, Right, Home, End };

// An object that receives typed text, such as an edit box. While a target is set, key listeners receive only the back
// key.
class TextTaker {
public:
    virtual void typed(std::string_view text) = 0;
    virtual void pressed(EditKey key) = 0;
    // Called for every touch that begins, before the listeners of the nodes.
    virtual void touchBeganAt(Vec2 worldPoint) = 0;

protected:
    ~TextTaker() = default;
};

class Input {
public:
    void touchBegan(Vec2 point);
    void touchMoved(Vec2 point);
    void touchEnded(Vec2 point);
    void touchCancelled();
    // Does nothing during a touch.
    void wheelTurned(Vec2 point, float points);

    void keyReleased(int code);
    void typed(std::string_view text);
    void pressed(EditKey key);

    // Null while no text can be typed. The window shows the keyboard while a target is set.
    void setTextTaker(TextTaker* taker) { textTaker_ = taker; }
    TextTaker* textTaker() const { return textTaker_.get(); }

private:
    // A listener, with the node to which it was attached when the event arrived.
    template <typename Kind>
    struct Hearer {
        Ref<Kind> listener;
        const Node* node;
        unsigned stay;  // the node's stageEntryCount_ when the event arrived
        bool isStillThere() const;
    };
    // Returns the listeners of this kind on all nodes of the running scene, starting with the frontmost node.
    template <typename Kind>
    static std::vector<Hearer<Kind>> hearers();

    using Claimer = Hearer<TouchListener>;
    using TouchFunction = std::function<void(Touch&)> TouchListener::*;
    void offerTouch();
    // Returns false if the listener has been removed or its node has left the stage.
    bool tell(const Claimer& claimer, TouchFunction function);
    void finishTouch(TouchFunction function);
    bool isSecondTapOnWhatHasGone(Vec2 point) const;
    void cancelOthers(const Claimer& winner);

    Touch touch_;
    bool touching_ = false;
    std::vector<Claimer> claimers_;
    std::vector<Weak<const Node>> lastTouched_;  // the panels that contain the nodes which claimed the last touch
    double lastTouchEnded_ = 0;
    Weak<TextTaker> textTaker_;
};

}  // namespace engine
