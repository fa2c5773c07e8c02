#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/pictures/texture.h"
#include "engine/scene/node.h"

// Many small pictures that fly and fade. It ends by itself and then leaves its parent; without its file it does
// so at once. Its random numbers are its own, so seeded tests are not disturbed.
//
// The file is a property list: "picture", a file in the same folder; "number" of particles, set free evenly over
// "seconds"; and lists of two values between which each particle has its own:
//   life       seconds
//   direction  degrees counterclockwise from the right
//   speed      points a second, at first
//   fall       points a second that it gains downwards each second
//   size       points
//   color      lists of red, green and blue
namespace engine {

class ParticleEffect : public Node {
public:
    explicit ParticleEffect(std::string_view file);
    ParticleEffect(std::string_view file, unsigned seed);
    ~ParticleEffect() override;

    void enter() override;
    void update(float dt) override;
    void draw(Canvas& canvas) const override;

private:
    struct Particle {
        Vec2 position;
        Vec2 speed;
        float fall;
        float size;
        float life;
        float age;
        Color color;
    };
    struct Chance;
    struct Range {
        float from = 0;
        float to = 0;
    };

    Particle setFree();
    float within(const Range& range);

    Ref<Texture> texture_;
    float seconds_ = 0;
    int number_ = 0;
    Range life_, direction_, speed_, fall_, size_;
    Color color_[2];

    std::unique_ptr<Chance> chance_;
    std::vector<Particle> particles_;
    float time_ = 0;
    int freed_ = 0;
};

}  // namespace engine
