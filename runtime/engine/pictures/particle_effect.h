#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/pictures/texture.h"
#include "engine/scene/node.h"

// An effect of many small pictures that fly and fade out. It removes itself from its parent when it has ended, or in
// the next frame step if it cannot be loaded. It has its own random number generator, so that it does not change the
// results of seeded tests.
//
// The file is a property list. "picture" is a file in the same folder. "number" is the number of particles, which are
// emitted evenly over "seconds". Each further entry is a list of two values. Every particle gets a random value between
// them:
//   life       seconds
//   direction  degrees counterclockwise from the right
//   speed      initial speed in points per second
//   fall       downward acceleration in points per second squared
//   size       points
//   color      two colours, each a list of red, green and blue
namespace engine {

class ParticleEffect : public Node {
public:
    explicit ParticleEffect(std::string_view file);
    ParticleEffect(std::string_view file, unsigned seed);
    ~ParticleEffect() override;

    void onEnterStage() override;
    void update(float dt) override;
    void draw(Canvas& canvas) const override;

private:
    struct Particle {
        Vec2 position;
        Vec2 velocity;
        float gravity;
        float size;
        float lifetime;
        float age;
        Color color;
    };
    struct RandomGenerator;
    struct Range {
        float from = 0;
        float to = 0;
    };

    Particle makeParticle();
    float randomValueIn(const Range& range);

    Ref<Texture> texture_;
    float emissionSeconds_ = 0;
    int particleCount_ = 0;
    Range lifetime_, direction_, speed_, gravity_, size_;
    Color color_[2];

    std::unique_ptr<RandomGenerator> randomGenerator_;
    std::vector<Particle> particles_;
    float elapsedSeconds_ = 0;
    int emittedCount_ = 0;
};

}  // namespace engine
