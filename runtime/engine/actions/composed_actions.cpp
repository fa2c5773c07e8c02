/*
 * Builds actions out of other actions by passing time down to them and interpreting the unused
 * time that they return. A sequence hands the rest to its next part, a parallel action returns the
 * smallest rest, a repetition carries it into the next step, and an eased action distributes its
 * time unevenly. The definitions stay unchanged while they run, and the state of a run is in the
 * nested Progress classes. These may refer to data in their definition, which the running action
 * keeps alive.
 */
#include <algorithm>
#include <cmath>

#include "engine/actions/action_definition.h"
#include "engine/scene/node.h"

// Actions that contain other actions.
namespace engine {
namespace {

class SequenceDefinition : public ActionDefinition {
public:
    explicit SequenceDefinition(std::vector<Action> parts) : parts_(std::move(parts)) {}

    float duration() const override {
        // An endless part makes the sum infinite, which eased() recognizes.
        float sum = 0;
        for (const Action& part : parts_) sum += part.definition().duration();
        return sum;
    }
    std::unique_ptr<ActionProgress> start(Node&) const override { return std::make_unique<Progress>(parts_); }

private:
    class Progress : public ActionProgress {
    public:
        explicit Progress(const std::vector<Action>& parts) : parts_(parts) {}

        std::optional<float> advanceAndGetUnusedTime(float dt, const RunningAction& run) override {
            // Several parts can run in one step. With waits of 0.1 and 0.3 seconds and a `dt` of
            // 0.25, the first wait leaves 0.15, which the second one uses up at once.
            while (next_ < parts_.size()) {
                // Starts a part only when its turn comes, so that it reads the node as the
                // previous parts have left it.
                if (!part_) part_ = parts_[next_].definition().start(run.node);
                const auto left = part_->advanceAndGetUnusedTime(dt, run);
                if (!left) return {};
                part_ = nullptr;
                ++next_;
                dt = *left;
                // The part that just ended may have stopped the action or removed the node from
                // the stage. `next_` already points to the following part, so a paused sequence
                // resumes there. After the last part there is nothing to hold back, and the
                // sequence ends normally.
                if (next_ < parts_.size() && !run.canContinue()) return {};
            }
            return dt;
        }
        void stop() override {
            // Only the current part needs to be told: earlier parts have ended and later ones have
            // not been started.
            if (part_) part_->stop();
        }

    private:
        const std::vector<Action>& parts_;
        std::size_t next_ = 0;
        std::unique_ptr<ActionProgress> part_;
    };

    std::vector<Action> parts_;
};

class ParallelDefinition : public ActionDefinition {
public:
    explicit ParallelDefinition(std::vector<Action> parts) : parts_(std::move(parts)) {}

    float duration() const override {
        float longest = 0;
        for (const Action& part : parts_) longest = std::max(longest, part.definition().duration());
        return longest;
    }
    std::unique_ptr<ActionProgress> start(Node& node) const override {
        auto progress = std::make_unique<Progress>();
        // Starts the parts together before one of them advances, so they all read the same initial
        // state of the node, unlike the parts of a sequence.
        for (const Action& part : parts_) progress->parts.push_back(part.definition().start(node));
        return progress;
    }

private:
    struct Progress : ActionProgress {
        std::vector<std::unique_ptr<ActionProgress>> parts;  // null after the part has ended

        std::optional<float> advanceAndGetUnusedTime(float dt, const RunningAction& run) override {
            float left = dt;
            bool goOn = false;
            for (auto& part : parts) {
                if (!part) continue;
                // Checked before each part, because the part before it may have stopped the action
                // or taken the node off the stage.
                if (!run.canContinue()) return {};
                const auto leftHere = part->advanceAndGetUnusedTime(dt, run);
                if (leftHere) {
                    part = nullptr;
                    // The part that ends last leaves the least time. If parts of 0.1 and 0.2
                    // seconds both end in a step of 0.3, they leave 0.2 and 0.1, and the result is
                    // 0.1. Without parts, the whole `dt` is left.
                    left = std::min(left, *leftHere);
                } else {
                    goOn = true;
                }
            }
            return goOn ? std::nullopt : std::optional(left);
        }
        void stop() override {
            for (const auto& part : parts) {
                if (part) part->stop();
            }
        }
    };

    std::vector<Action> parts_;
};

class RepeatDefinition : public ActionDefinition {
public:
    static constexpr int kEndless = -1;

    RepeatDefinition(int rounds, Action action) : rounds_(rounds), action_(std::move(action)) {}

    float duration() const override {
        return rounds_ == kEndless ? kEndlessDuration : static_cast<float>(rounds_) * action_.definition().duration();
    }
    std::unique_ptr<ActionProgress> start(Node&) const override {
        return std::make_unique<Progress>(rounds_, action_.definition());
    }

private:
    class Progress : public ActionProgress {
    public:
        Progress(int rounds, const ActionDefinition& definition) : rounds_(rounds), definition_(definition) {}

        std::optional<float> advanceAndGetUnusedTime(float dt, const RunningAction& run) override {
            // Zero repetitions end at once, without starting the action.
            if (rounds_ == 0) return dt;
            // Each repetition gets a new progress, so a repeated moveBy() continues from where the
            // last one ended.
            if (!round_) round_ = definition_.start(run.node);
            // The exchange clears the carried time, so that it is used once. With repetitions of
            // 0.1 seconds and steps of 0.12, the first repetition leaves 0.02, and the second one
            // receives 0.14.
            const auto left = round_->advanceAndGetUnusedTime(dt + std::exchange(carried_, 0), run);
            if (!left) return {};
            round_ = nullptr;
            // After the last repetition, the unused time is returned in full to whatever follows.
            // The limit below applies just between repetitions.
            if (rounds_ != kEndless && --rounds_ == 0) return left;
            // Each step runs at most one repetition. The next repetition also receives the unused time of this step,
            // but not more than the duration of one repetition. Without this limit, the unused time would grow with
            // every step if a step is longer than a repetition.
            carried_ = std::min(*left, definition_.duration());
            return {};
        }
        void stop() override {
            if (round_) round_->stop();
        }

    private:
        // The repetitions still to run, including the current one. Counting down here does not
        // affect other runs of the same definition.
        int rounds_;
        const ActionDefinition& definition_;
        std::unique_ptr<ActionProgress> round_;
        float carried_ = 0;
    };

    int rounds_;
    Action action_;
};

class EaseDefinition : public ActionDefinition {
public:
    EaseDefinition(Action action, float exponent) : action_(std::move(action)), exponent_(exponent) {}

    float duration() const override { return action_.definition().duration(); }
    std::unique_ptr<ActionProgress> start(Node& node) const override {
        return std::make_unique<Progress>(action_.definition().start(node), duration(), exponent_);
    }

private:
    // Changes the speed of the eased action while it runs. The total duration stays the same.
    class Progress : public ActionProgress {
    public:
        Progress(std::unique_ptr<ActionProgress> eased, float seconds, float exponent)
            : eased_(std::move(eased)), seconds_(seconds), exponent_(exponent) {}

        std::optional<float> advanceAndGetUnusedTime(float dt, const RunningAction& run) override {
            passed_ += dt;
            if (passed_ + kTimeTolerance < seconds_) {
                // The time that the eased action should have received in total by now. With 1
                // second and an exponent of 2, it is 0.25 after 0.5 seconds and 0.36 after 0.6, so
                // the update between them passes on 0.11.
                const double wanted = seconds_ * std::pow(passed_ / seconds_, exponent_);
                // Subtracting the tolerance keeps the eased action from ending too early.
                const double share = std::max(0.0, std::min(wanted, seconds_ - 2 * kTimeTolerance) - given_);
                given_ += share;
                eased_->advanceAndGetUnusedTime(static_cast<float>(share), run);
                return {};
            }
            // Hands over the time still missing, plus the tolerance, so that the eased action
            // reaches its end despite rounding. Its own rest is ignored, because the unused time
            // must be measured on the uneven action's outer clock, in `passed_`.
            eased_->advanceAndGetUnusedTime(static_cast<float>(seconds_ - given_ + kTimeTolerance), run);
            return static_cast<float>(std::max(0.0, passed_ - seconds_));
        }
        void stop() override { eased_->stop(); }

    private:
        std::unique_ptr<ActionProgress> eased_;
        double seconds_;
        double exponent_;
        double passed_ = 0;
        double given_ = 0;
    };

    Action action_;
    float exponent_;
};

Action eased(Action action, float exponent) {
    const float seconds = action.definition().duration();
    // Easing divides by the duration, so it needs one that is positive and finite. Calls and
    // endless repetitions are returned unchanged.
    if (seconds <= 0 || std::isinf(seconds)) return action;
    return Action(std::make_shared<EaseDefinition>(std::move(action), exponent));
}

}  // namespace

Action sequence(std::vector<Action> actions) {
    return Action(std::make_shared<SequenceDefinition>(std::move(actions)));
}

Action parallel(std::vector<Action> actions) {
    return Action(std::make_shared<ParallelDefinition>(std::move(actions)));
}

Action repeat(int times, Action action) {
    // A negative count becomes 0. Otherwise -1 would be taken for kEndless.
    return Action(std::make_shared<RepeatDefinition>(std::max(0, times), std::move(action)));
}

Action repeatForever(Action action) {
    return Action(std::make_shared<RepeatDefinition>(RepeatDefinition::kEndless, std::move(action)));
}

Action easeIn(Action action, float exponent) { return eased(std::move(action), exponent); }

// The reciprocal turns the curve around: with an exponent of 2, the progress is the square root of
// the time, so half of the action is done after a quarter of its duration.
Action easeOut(Action action, float exponent) { return eased(std::move(action), 1 / exponent); }

}  // namespace engine
