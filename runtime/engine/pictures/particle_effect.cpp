/*
 * Simulates and draws short-lived particles. The constructor reads the settings, and entering the
 * stage schedules update(), which moves the particles, removes expired ones and emits those that
 * are due. draw() turns the remaining ones into quads with a single texture.
 */
#include "engine/pictures/particle_effect.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

#include "engine/device/file_names.h"
#include "engine/device/missing_files.h"
#include "engine/drawing/canvas.h"
#include "engine/pictures/property_list.h"
#include "engine/pictures/texture_cache.h"

namespace engine {
namespace {

// A particle fades out in this last part of its lifetime.
constexpr float kFadingShare = 0.35f;
constexpr int kMaxParticles = 2000;

// A missing entry counts as 0.
float entry(const PropertyValue& list, std::size_t i) {
    return i < list.list().size() ? static_cast<float>(list.list()[i].number()) : 0;
}

Color readColor(const PropertyValue& list) {
    // Clamped first, because converting a float outside the range of the type is undefined.
    const auto channel = [&](int i) { return static_cast<std::uint8_t>(std::clamp(entry(list, i), 0.0f, 255.0f)); };
    return {channel(0), channel(1), channel(2)};
}

}  // namespace

// A struct rather than an alias, so that the header can declare it without including <random>.
struct ParticleEffect::RandomGenerator : std::mt19937 {
    using std::mt19937::mt19937;
};

ParticleEffect::ParticleEffect(std::string_view file) : ParticleEffect(file, std::random_device()()) {}

ParticleEffect::ParticleEffect(std::string_view file, unsigned seed)
    : randomGenerator_(std::make_unique<RandomGenerator>(seed)) {
    const PropertyValue effect = readPropertyList(file);
    if (effect["picture"].text().empty()) {
        reportMissingFile(file);
        // The particle count is still 0 here and after a failed texture load, so the first
        // update() removes the node.
        return;
    }
    texture_ = loadTexture(siblingPath(file, effect["picture"].text()));
    if (!texture_) return;
    const auto range = [&](std::string_view name) { return Range{entry(effect[name], 0), entry(effect[name], 1)}; };
    emissionSeconds_ = static_cast<float>(effect["seconds"].number());
    particleCount_ = static_cast<int>(std::clamp(effect["number"].number(), 0.0, double{kMaxParticles}));
    lifetime_ = range("life");
    direction_ = range("direction");
    speed_ = range("speed");
    gravity_ = range("fall");
    size_ = range("size");
    const auto& colors = effect["color"].list();
    for (std::size_t i = 0; i < std::min<std::size_t>(2, colors.size()); ++i) color_[i] = readColor(colors[i]);
}

// Defined here because the unique_ptr needs the complete RandomGenerator to delete it.
ParticleEffect::~ParticleEffect() = default;

void ParticleEffect::onEnterStage() {
    Node::onEnterStage();
    scheduleUpdate();
}

void ParticleEffect::update(float dt) {
    elapsedSeconds_ += dt;
    for (Particle& particle : particles_) {
        particle.age += dt;
        particle.position += particle.velocity * dt;
        particle.velocity.y -= particle.gravity * dt;
    }
    std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.lifetime; });
    // The total due by now, not the number for this step, so the frame rate does not change it:
    // 100 particles over 2 seconds make 25 after 0.5 seconds. If the emission time is 0, all are
    // due at once and nothing is divided by it.
    const int due = elapsedSeconds_ < emissionSeconds_
                        ? static_cast<int>(static_cast<float>(particleCount_) * elapsedSeconds_ / emissionSeconds_)
                        : particleCount_;
    // Emitting after the movement lets new particles start at the origin with age 0.
    for (; emittedCount_ < due; ++emittedCount_) particles_.push_back(makeParticle());
    // Both conditions are needed, since there may be no particles for a while between two
    // emissions.
    if (emittedCount_ == particleCount_ && particles_.empty()) removeFromParent();
}

float ParticleEffect::randomValueIn(const Range& range) {
    return range.from + (range.to - range.from) * std::uniform_real_distribution<float>()(*randomGenerator_);
}

ParticleEffect::Particle ParticleEffect::makeParticle() {
    const float angle = randomValueIn(direction_) * std::numbers::pi_v<float> / 180;
    const float speed = randomValueIn(speed_);
    // The initializers run in this order, after angle and speed. Another order would give
    // different particles for the same seed.
    return {.position = {},
            .velocity = {std::cos(angle) * speed, std::sin(angle) * speed},
            .gravity = randomValueIn(gravity_),
            .size = randomValueIn(size_),
            .lifetime = randomValueIn(lifetime_),
            .age = 0,
            .color = mix(color_[0], color_[1], randomValueIn({0, 1}))};
}

void ParticleEffect::draw(Canvas& canvas) const {
    // Without a texture there are no particles, so texture_ is not null below.
    if (particles_.empty()) return;
    auto& vertices = canvas.scratchVertices();
    for (const auto& particle : particles_) {
        const float left = 1 - particle.age / particle.lifetime;
        // Opaque until 35% of the lifetime is left; at 17.5% the alpha is about half.
        const auto alpha = static_cast<std::uint8_t>(255 * std::min(1.0f, left / kFadingShare));
        // The position is the centre of the picture.
        const Vec2 corner = particle.position - Vec2{particle.size, particle.size} * 0.5f;
        const auto corners = makeQuad({corner, {particle.size, particle.size}}, Rect({}, texture_->size()),
                                      particle.color.withAlpha(alpha) * canvas.tint());
        vertices.insert(vertices.end(), corners.begin(), corners.end());
    }
    canvas.drawTriangles(texture_.get(), vertices);
}

}  // namespace engine
