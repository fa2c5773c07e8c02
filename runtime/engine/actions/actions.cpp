#include "engine/actions/actions.h"

#include <algorithm>
#include <cmath>

#include "engine/actions/action_kind.h"
#include "engine/scene/node.h"

// Actions that change a node over time. Actions that combine other actions are in composed_actions.cpp.
namespace engine {
namespace {

class Changing : public ActionProgress {
public:
    Changing(float seconds, Change change) : seconds_(seconds), change_(std::move(change)) {}

    std::optional<float> advance(float dt, const RunningAction&) override {
        passed_ += dt;
        if (passed_ + kTimeTolerance < seconds_) {
            change_(static_cast<float>(passed_ / seconds_));
            return {};
        }
        change_(1);
        return static_cast<float>(std::max(0.0, passed_ - seconds_));
    }

private:
    double seconds_;
    double passed_ = 0;
    Change change_;
};

class ChangeKind : public ActionKind {
public:
    ChangeKind(float seconds, std::function<Change(Node&)> start) : seconds_(seconds), start_(std::move(start)) {}
    float duration() const override { return seconds_; }
    std::unique_ptr<ActionProgress> start(Node& node) const override {
        return std::make_unique<Changing>(seconds_, start_(node));
    }

private:
    float seconds_;
    std::function<Change(Node&)> start_;
};

class CallKind : public ActionKind {
public:
    explicit CallKind(std::function<void()> function) : function_(std::move(function)) {}
    float duration() const override { return 0; }
    std::unique_ptr<ActionProgress> start(Node&) const override { return std::make_unique<Calling>(function_); }

private:
    // Holds only a reference to the function. The CallDefinition owns the function, and the running action keeps the
    // CallDefinition alive.
    class Calling : public ActionProgress {
    public:
        explicit Calling(const std::function<void()>& function) : function_(function) {}
        std::optional<float> advance(float dt, const RunningAction&) override {
            if (function_) function_();
            return dt;
        }

    private:
        const std::function<void()>& function_;
    };

    std::function<void()> function_;
};

class BlinkKind : public ActionKind {
public:
    BlinkKind(float seconds, int times) : seconds_(seconds), times_(times) {}
    float duration() const override { return seconds_; }
    std::unique_ptr<ActionProgress> start(Node& node) const override {
        return std::make_unique<Blinking>(seconds_, times_, node);
    }

private:
    class Blinking : public Changing {
    public:
        Blinking(float seconds, int times, Node& node)
            : Changing(seconds,
                       [this, times, &node](float progress) {
                           const float phase = progress * static_cast<float>(times);
                           node.setVisible(progress < 1 ? phase - std::floor(phase) >= 0.5f : before_);
                       }),
              node_(node),
              before_(node.isVisible()) {}
        void stop() override { node_.setVisible(before_); }

    private:
        Node& node_;
        bool before_;
    };

    float seconds_;
    int times_;
};

using engine::between;
Vec2 between(Vec2 from, Vec2 to, float progress) {
    return {between(from.x, to.x, progress), between(from.y, to.y, progress)};
}

// Calls `add` with the increase since the last update, not with the total. Several actions can therefore change the
// same value of a node at the same time, and their changes add up.
template <typename Value, typename Add>
Change addingUp(Value whole, Add add) {
    return [whole, add, given = Value{}](float progress) mutable {
        const Value share = whole * progress;
        add(share - given);
        given = share;
    };
}

}  // namespace

// Treats a negative duration as 0. Otherwise it would shorten the next action of a sequence.
Action change(float seconds, std::function<Change(Node&)> start) {
    return Action(std::make_shared<ChangeKind>(std::max(0.0f, seconds), std::move(start)));
}

Action wait(float seconds) {
    return change(seconds, [](Node&) { return [](float) {}; });
}

Action call(std::function<void()> function) { return Action(std::make_shared<CallKind>(std::move(function))); }

Action moveTo(float seconds, Vec2 position) {
    return change(seconds, [position](Node& node) {
        return [&node, from = node.position(), position](float t) { node.setPosition(between(from, position, t)); };
    });
}

Action moveBy(float seconds, Vec2 distance) {
    return change(seconds, [distance](Node& node) {
        return addingUp(distance, [&node](Vec2 share) { node.setPosition(node.position() + share); });
    });
}

Action bezierTo(float seconds, Vec2 control1, Vec2 control2, Vec2 end) {
    return change(seconds, [=](Node& node) {
        return [&node, from = node.position(), control1, control2, end](float t) {
            const float s = 1 - t;
            node.setPosition(t < 1 ? from * (s * s * s) + control1 * (3 * s * s * t) + control2 * (3 * s * t * t) +
                                         end * (t * t * t)
                                   : end);
        };
    });
}

Action scaleTo(float seconds, float scale) { return scaleTo(seconds, scale, scale); }

Action scaleTo(float seconds, float scaleX, float scaleY) {
    return change(seconds, [to = Vec2{scaleX, scaleY}](Node& node) {
        return [&node, from = Vec2{node.scaleX(), node.scaleY()}, to](float t) {
            const Vec2 scale = between(from, to, t);
            node.setScale(scale.x, scale.y);
        };
    });
}

Action rotateBy(float seconds, float degreesClockwise) {
    return change(seconds, [degreesClockwise](Node& node) {
        return addingUp(degreesClockwise, [&node](float share) { node.setRotation(node.rotation() + share); });
    });
}

Action fadeTo(float seconds, int opacity) {
    return change(seconds, [to = static_cast<float>(opacity)](Node& node) {
        return [&node, from = static_cast<float>(node.opacity()), to](float t) {
            node.setOpacity(static_cast<int>(std::lround(between(from, to, t))));
        };
    });
}

Action fadeIn(float seconds) { return fadeTo(seconds, 255); }

Action fadeOut(float seconds) { return fadeTo(seconds, 0); }

Action blink(float seconds, int times) { return Action(std::make_shared<BlinkKind>(std::max(0.0f, seconds), times)); }

}  // namespace engine
