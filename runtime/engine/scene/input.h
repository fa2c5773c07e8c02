#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/scene/events.h"

// Where touches, keys and typed text come in, from a window or from a test, in world points. They are
// dispatched at once, between two frame steps. One touch at a time. When a tap makes what it met go away, a second tap
// right after it reaches nobody: it was not meant for what lies behind. Nor does any while the next scene waits, since
// what the old one does then would be lost.
namespace engine {

enum class EditKey { Return, Backspace, Delete, Left, Right, Home, End };

// What the player types into: an edit box. It takes all keys but the back key.
class TextTaker {
public:
    virtual void typed(std::string_view text) = 0;
    virtual void pressed(EditKey key) = 0;
    // Any touch, before it goes its way.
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
    // Not during a touch.
    void wheelTurned(Vec2 point, float points);

    void keyReleased(int code);
    void typed(std::string_view text);
    void pressed(EditKey key);

    // Null when nobody is typed into. The window shows a keyboard by it.
    void setTextTaker(TextTaker* taker) { textTaker_ = taker; }
    TextTaker* textTaker() const { return textTaker_.get(); }

private:
    // A listener with the node it was found on.
    template <typename Kind>
    struct Hearer {
        Ref<Kind> listener;
        const Node* node;
        unsigned stay;  // see Node::stays_
        bool isStillThere() const;
    };
    // Of all nodes on the stage that hear, the front one first.
    template <typename Kind>
    static std::vector<Hearer<Kind>> hearers();

    using Claimer = Hearer<TouchListener>;
    using TouchFunction = std::function<void(Touch&)> TouchListener::*;
    void offerTouch();
    // False when the claimer is gone.
    bool tell(const Claimer& claimer, TouchFunction function);
    void finishTouch(TouchFunction function);
    bool isSecondTapOnWhatHasGone(Vec2 point) const;
    void cancelOthers(const Claimer& winner);

    Touch touch_;
    bool touching_ = false;
    std::vector<Claimer> claimers_;
    std::vector<Weak<const Node>> lastTouched_;  // the parts of the screen that the last touch met
    double lastTouchEnded_ = 0;
    Weak<TextTaker> textTaker_;
};

}  // namespace engine
