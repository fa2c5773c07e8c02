#pragma once

#include <random>
#include <string_view>
#include <vector>

#include "engine/node.h"
#include "engine/texture.h"

// Many small pictures that fly and fade, as an effect file describes. It ends by itself and then leaves its
// parent; without its file it does so at once. Its random numbers are its own, so seeded tests are not
// disturbed.
namespace engine {

class ParticleEffect : public Node {
public:
    explicit ParticleEffect(std::string_view file);

    void enter() override;
    void update(float dt) override;
    void draw(Canvas& canvas) const override;
};

}  // namespace engine
