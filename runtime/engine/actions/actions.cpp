/*
 * Implements the actions that change one node or call a function. Most are tweens: when the action
 * begins, a factory function reads the start values from the node and returns a function, which
 * TweenProgress then calls with the share of the time that has passed. Actions with a fixed target
 * interpolate from the captured start value, while moveBy() and rotateBy() add increments to the
 * current value. Each progress reports the time it did not need, so that a following action can
 * use it.
 */
#include "engine/actions/actions.h"

#include <algorithm>
#include <cmath>

#include "engine/actions/action_definition.h"
#include "engine/scene/node.h"

// The basic actions. Actions that contain other actions are in composed_actions.cpp.
namespace engine {
namespace {

class TweenProgress : public ActionProgress {
public:
    TweenProgress(float seconds, TweenFunction change) : seconds_(seconds), function_(std::move(change)) {}

    std::optional<float> advanceAndGetUnusedTime(float dt, const RunningAction&) override {
        passed_ += dt;
        // The tolerance ends the tween on the frame that nearly reaches the end: with 0.2 seconds,
        // a sum of 0.19995 counts as complete. A duration of 0 never gets to the division below,
        // but ends in the first update, even if `dt` is 0.
        if (passed_ + kTimeTolerance < seconds_) {
            function_(static_cast<float>(passed_ / seconds_));
            return {};
        }
        function_(1);
        // With a duration of 0.5 and 0.53 seconds passed, 0.03 are left over. The difference is
        // negative if the tween ended within the tolerance, hence the maximum.
        return static_cast<float>(std::max(0.0, passed_ - seconds_));
    }

private:
    double seconds_;
    double passed_ = 0;
    TweenFunction function_;
};

class TweenDefinition : public ActionDefinition {
public:
    TweenDefinition(float seconds, std::function<TweenFunction(Node&)> start)
        : seconds_(seconds), start_(std::move(start)) {}
    float duration() const override { return seconds_; }
    std::unique_ptr<ActionProgress> start(Node& node) const override {
        // Calls the factory once per run, so each run begins from the values that its node has at
        // that moment.
        return std::make_unique<TweenProgress>(seconds_, start_(node));
    }

private:
    float seconds_;
    std::function<TweenFunction(Node&)> start_;
};

class CallDefinition : public ActionDefinition {
public:
    explicit CallDefinition(std::function<void()> function) : function_(std::move(function)) {}
    float duration() const override { return 0; }
    std::unique_ptr<ActionProgress> start(Node&) const override { return std::make_unique<CallProgress>(function_); }

private:
    // Holds only a reference to the function. The CallDefinition owns the function, and the running action keeps the
    // CallDefinition alive.
    class CallProgress : public ActionProgress {
    public:
        explicit CallProgress(const std::function<void()>& function) : function_(function) {}
        std::optional<float> advanceAndGetUnusedTime(float dt, const RunningAction&) override {
            if (function_) function_();
            // A call takes no time, so the following part of a sequence receives the full `dt` in
            // the same step.
            return dt;
        }

    private:
        const std::function<void()>& function_;
    };

    std::function<void()> function_;
};

class BlinkDefinition : public ActionDefinition {
public:
    BlinkDefinition(float seconds, int times) : seconds_(seconds), times_(times) {}
    float duration() const override { return seconds_; }
    std::unique_ptr<ActionProgress> start(Node& node) const override {
        return std::make_unique<BlinkProgress>(seconds_, times_, node);
    }

private:
    class BlinkProgress : public TweenProgress {
    public:
        // The base class is constructed before the members below, but it only stores this
        // function. The first call comes with an update, when `wasVisible_` has been set.
        BlinkProgress(float seconds, int times, Node& node)
            : TweenProgress(seconds,
                            [this, times, &node](float progress) {
                                // Each blink is hidden in its first half and visible in its
                                // second. With 2 blinks, a progress of 0.1 gives phase 0.2
                                // (hidden), and 0.3 gives 0.6 (visible). At the end, the node
                                // returns to its earlier visibility.
                                const float phase = progress * static_cast<float>(times);
                                node.setVisible(progress < 1 ? phase - std::floor(phase) >= 0.5f : wasVisible_);
                            }),
              node_(node),
              wasVisible_(node.isVisible()) {}
        // Without this, a node stopped in a hidden phase would stay hidden.
        void stop() override { node_.setVisible(wasVisible_); }

    private:
        Node& node_;
        bool wasVisible_;
    };

    float seconds_;
    int times_;
};

using engine::interpolate;
// Needs the using-declaration above: this overload would otherwise hide the one for floats, which
// it calls for both coordinates.
Vec2 interpolate(Vec2 from, Vec2 to, float progress) {
    return {interpolate(from.x, to.x, progress), interpolate(from.y, to.y, progress)};
}

// Calls `add` with the increase since the last update, not with the total. Several actions can therefore change the
// same value of a node at the same time, and their changes add up.
template <typename Value, typename Add>
TweenFunction incrementalTween(Value total, Add add) {
    return [total, add, previous = Value{}](float progress) mutable {
        // For a total of 10, updates at 0.25, 0.5 and 1 add 2.5, 2.5 and 5. The lambda is mutable
        // because it remembers `previous` between the calls.
        const Value current = total * progress;
        add(current - previous);
        previous = current;
    };
}

}  // namespace

// Treats a negative duration as 0. Otherwise it would shorten the next action of a sequence.
Action tween(float seconds, std::function<TweenFunction(Node&)> createFunction) {
    return Action(std::make_shared<TweenDefinition>(std::max(0.0f, seconds), std::move(createFunction)));
}

Action wait(float seconds) {
    return tween(seconds, [](Node&) { return [](float) {}; });
}

Action call(std::function<void()> function) { return Action(std::make_shared<CallDefinition>(std::move(function))); }

Action moveTo(float seconds, Vec2 position) {
    return tween(seconds, [position](Node& node) {
        // The start position is read once, so other changes to the position during the move are
        // overwritten by the next update.
        return [&node, from = node.position(), position](float t) { node.setPosition(interpolate(from, position, t)); };
    });
}

Action moveBy(float seconds, Vec2 distance) {
    return tween(seconds, [distance](Node& node) {
        return incrementalTween(distance, [&node](Vec2 share) { node.setPosition(node.position() + share); });
    });
}

Action bezierTo(float seconds, Vec2 control1, Vec2 control2, Vec2 end) {
    return tween(seconds, [=](Node& node) {
        return [&node, from = node.position(), control1, control2, end](float t) {
            const float s = 1 - t;
            // A cubic Bézier curve, whose control points are positions and not offsets from the
            // start. At t = 0.5 the four points have the weights 1/8, 3/8, 3/8 and 1/8. The end is
            // set directly to avoid rounding errors.
            node.setPosition(t < 1 ? from * (s * s * s) + control1 * (3 * s * s * t) + control2 * (3 * s * t * t) +
                                         end * (t * t * t)
                                   : end);
        };
    });
}

Action scaleTo(float seconds, float scale) { return scaleTo(seconds, scale, scale); }

Action scaleTo(float seconds, float scaleX, float scaleY) {
    return tween(seconds, [to = Vec2{scaleX, scaleY}](Node& node) {
        return [&node, from = Vec2{node.scaleX(), node.scaleY()}, to](float t) {
            const Vec2 scale = interpolate(from, to, t);
            node.setScale(scale.x, scale.y);
        };
    });
}

Action rotateBy(float seconds, float degreesClockwise) {
    return tween(seconds, [degreesClockwise](Node& node) {
        return incrementalTween(degreesClockwise, [&node](float share) { node.setRotation(node.rotation() + share); });
    });
}

Action fadeTo(float seconds, int opacity) {
    return tween(seconds, [to = static_cast<float>(opacity)](Node& node) {
        return [&node, from = static_cast<float>(node.opacity()), to](float t) {
            // Rounds instead of truncating: halfway from 255 to 0, the value 127.5 becomes 128.
            node.setOpacity(static_cast<int>(std::lround(interpolate(from, to, t))));
        };
    });
}

// Begins at the current opacity, so the node must be made transparent first if it is to appear
// from nothing.
Action fadeIn(float seconds) { return fadeTo(seconds, 255); }

Action fadeOut(float seconds) { return fadeTo(seconds, 0); }

Action blink(float seconds, int times) {
    // Limits the duration here, because a blink does not pass through tween().
    return Action(std::make_shared<BlinkDefinition>(std::max(0.0f, seconds), times));
}

}  // namespace engine
