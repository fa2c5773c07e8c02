#include <algorithm>
#include <cmath>

#include "engine/actions/action_kind.h"
#include "engine/scene/node.h"

// Actions that combine other actions.
namespace engine {
namespace {

class SequenceKind : public ActionKind {
public:
    explicit SequenceKind(std::vector<Action> parts) : parts_(std::move(parts)) {}

    float duration() const override {
        float sum = 0;
        for (const Action& part : parts_) sum += part.kind().duration();
        return sum;
    }
    std::unique_ptr<ActionProgress> start(Node&) const override { return std::make_unique<Progress>(parts_); }

private:
    class Progress : public ActionProgress {
    public:
        explicit Progress(const std::vector<Action>& parts) : parts_(parts) {}

        std::optional<float> advance(float dt, const RunningAction& run) override {
            while (next_ < parts_.size()) {
                if (!part_) part_ = parts_[next_].kind().start(run.node);
                const auto left = part_->advance(dt, run);
                if (!left) return {};
                part_ = nullptr;
                ++next_;
                dt = *left;
                if (next_ < parts_.size() && !run.goesOn()) return {};
            }
            return dt;
        }
        void stop() override {
            if (part_) part_->stop();
        }

    private:
        const std::vector<Action>& parts_;
        std::size_t next_ = 0;
        std::unique_ptr<ActionProgress> part_;
    };

    std::vector<Action> parts_;
};

class TogetherKind : public ActionKind {
public:
    explicit TogetherKind(std::vector<Action> parts) : parts_(std::move(parts)) {}

    float duration() const override {
        float longest = 0;
        for (const Action& part : parts_) longest = std::max(longest, part.kind().duration());
        return longest;
    }
    std::unique_ptr<ActionProgress> start(Node& node) const override {
        auto progress = std::make_unique<Progress>();
        for (const Action& part : parts_) progress->parts.push_back(part.kind().start(node));
        return progress;
    }

private:
    struct Progress : ActionProgress {
        std::vector<std::unique_ptr<ActionProgress>> parts;  // null after the part has ended

        std::optional<float> advance(float dt, const RunningAction& run) override {
            float left = dt;
            bool goOn = false;
            for (auto& part : parts) {
                if (!part) continue;
                if (!run.goesOn()) return {};
                const auto leftHere = part->advance(dt, run);
                if (leftHere) {
                    part = nullptr;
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

class RepeatKind : public ActionKind {
public:
    static constexpr int kEndless = -1;

    RepeatKind(int rounds, Action action) : rounds_(rounds), action_(std::move(action)) {}

    float duration() const override {
        return rounds_ == kEndless ? kForever : static_cast<float>(rounds_) * action_.kind().duration();
    }
    std::unique_ptr<ActionProgress> start(Node&) const override {
        return std::make_unique<Progress>(rounds_, action_.kind());
    }

private:
    class Progress : public ActionProgress {
    public:
        Progress(int rounds, const ActionKind& kind) : rounds_(rounds), kind_(kind) {}

        std::optional<float> advance(float dt, const RunningAction& run) override {
            if (rounds_ == 0) return dt;
            if (!round_) round_ = kind_.start(run.node);
            const auto left = round_->advance(dt + std::exchange(carried_, 0), run);
            if (!left) return {};
            round_ = nullptr;
            if (rounds_ != kEndless && --rounds_ == 0) return left;
            // Each step runs at most one repetition. The next repetition also receives the unused time of this step,
            // but not more than the duration of one repetition. Without this limit, the unused time would grow with
            // every step if a step is longer than a repetition.
            carried_ = std::min(*left, kind_.duration());
            return {};
        }
        void stop() override {
            if (round_) round_->stop();
        }

    private:
        int rounds_;
        const ActionKind& kind_;
        std::unique_ptr<ActionProgress> round_;
        float carried_ = 0;
    };

    int rounds_;
    Action action_;
};

class EaseKind : public ActionKind {
public:
    EaseKind(Action action, float exponent) : action_(std::move(action)), exponent_(exponent) {}

    float duration() const override { return action_.kind().duration(); }
    std::unique_ptr<ActionProgress> start(Node& node) const override {
        return std::make_unique<Progress>(action_.kind().start(node), duration(), exponent_);
    }

private:
    // Changes the speed of the eased action while it runs. The total duration stays the same.
    class Progress : public ActionProgress {
    public:
        Progress(std::unique_ptr<ActionProgress> eased, float seconds, float exponent)
            : eased_(std::move(eased)), seconds_(seconds), exponent_(exponent) {}

        std::optional<float> advance(float dt, const RunningAction& run) override {
            passed_ += dt;
            if (passed_ + kTimeTolerance < seconds_) {
                const double wanted = seconds_ * std::pow(passed_ / seconds_, exponent_);
                // Subtracting the tolerance keeps the eased action from ending too early.
                const double share = std::max(0.0, std::min(wanted, seconds_ - 2 * kTimeTolerance) - given_);
                given_ += share;
                eased_->advance(static_cast<float>(share), run);
                return {};
            }
            eased_->advance(static_cast<float>(seconds_ - given_ + kTimeTolerance), run);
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
    const float seconds = action.kind().duration();
    if (seconds <= 0 || std::isinf(seconds)) return action;
    return Action(std::make_shared<EaseKind>(std::move(action), exponent));
}

}  // namespace

Action sequence(std::vector<Action> parts) { return Action(std::make_shared<SequenceKind>(std::move(parts))); }

Action together(std::vector<Action> parts) { return Action(std::make_shared<TogetherKind>(std::move(parts))); }

Action repeat(int rounds, Action action) {
    return Action(std::make_shared<RepeatKind>(std::max(0, rounds), std::move(action)));
}

Action forever(Action action) { return Action(std::make_shared<RepeatKind>(RepeatKind::kEndless, std::move(action))); }

Action easeIn(Action action, float rate) { return eased(std::move(action), rate); }

Action easeOut(Action action, float rate) { return eased(std::move(action), 1 / rate); }

}  // namespace engine
