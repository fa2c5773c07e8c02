#include "engine/pictures/particle_effect.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

#include "engine/device/file_names.h"
#include "engine/device/missing_files.h"
#include "engine/drawing/canvas.h"
#include "engine/pictures/property_list.h"
#include "engine/pictures/textures.h"

namespace engine {
namespace {

// A particle fades out in this last part of its lifetime.
constexpr float kFading = 0.35f;
constexpr int kMostParticles = 2000;

float entry(const PropertyValue& list, std::size_t i) {
    return i < list.list().size() ? static_cast<float>(list.list()[i].number()) : 0;
}

Color colorOf(const PropertyValue& list) {
    const auto channel = [&](int i) { return static_cast<std::uint8_t>(std::clamp(entry(list, i), 0.0f, 255.0f)); };
    return {channel(0), channel(1), channel(2)};
}

}  // namespace

struct ParticleEffect::Chance : std::mt19937 {
    using std::mt19937::mt19937;
};

ParticleEffect::ParticleEffect(std::string_view file) : ParticleEffect(file, std::random_device()()) {}

ParticleEffect::ParticleEffect(std::string_view file, unsigned seed) : chance_(std::make_unique<Chance>(seed)) {
    const PropertyValue effect = readPropertyList(file);
    if (effect["picture"].text().empty()) {
        noteMissingFile(file);
        return;
    }
    texture_ = textureOf(fileBeside(file, effect["picture"].text()));
    if (!texture_) return;
    const auto range = [&](std::string_view name) { return Range{entry(effect[name], 0), entry(effect[name], 1)}; };
    seconds_ = static_cast<float>(effect["seconds"].number());
    number_ = static_cast<int>(std::clamp(effect["number"].number(), 0.0, double{kMostParticles}));
    life_ = range("life");
    direction_ = range("direction");
    speed_ = range("speed");
    fall_ = range("fall");
    size_ = range("size");
    const auto& colors = effect["color"].list();
    for (std::size_t i = 0; i < std::min<std::size_t>(2, colors.size()); ++i) color_[i] = colorOf(colors[i]);
}

ParticleEffect::~ParticleEffect() = default;

void ParticleEffect::enter() {
    Node::enter();
    scheduleUpdate();
}

void ParticleEffect::update(float dt) {
    time_ += dt;
    for (Particle& particle : particles_) {
        particle.age += dt;
        particle.position += particle.speed * dt;
        particle.speed.y -= particle.fall * dt;
    }
    std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });
    const int due = time_ < seconds_ ? static_cast<int>(static_cast<float>(number_) * time_ / seconds_) : number_;
    for (; freed_ < due; ++freed_) particles_.push_back(setFree());
    if (freed_ == number_ && particles_.empty()) removeFromParent();
}

float ParticleEffect::within(const Range& range) {
    return range.from + (range.to - range.from) * std::uniform_real_distribution<float>()(*chance_);
}

ParticleEffect::Particle ParticleEffect::setFree() {
    const float angle = within(direction_) * std::numbers::pi_v<float> / 180;
    const float speed = within(speed_);
    return {.position = {},
            .speed = {std::cos(angle) * speed, std::sin(angle) * speed},
            .fall = within(fall_),
            .size = within(size_),
            .life = within(life_),
            .age = 0,
            .color = mix(color_[0], color_[1], within({0, 1}))};
}

void ParticleEffect::draw(Canvas& canvas) const {
    if (particles_.empty()) return;
    auto& vertices = canvas.freshVertices();
    for (const auto& particle : particles_) {
        const float left = 1 - particle.age / particle.life;
        const auto alpha = static_cast<std::uint8_t>(255 * std::min(1.0f, left / kFading));
        const Vec2 corner = particle.position - Vec2{particle.size, particle.size} * 0.5f;
        const auto corners = quad({corner, {particle.size, particle.size}}, Rect({}, texture_->size()),
                                  particle.color.withAlpha(alpha) * canvas.tint());
        vertices.insert(vertices.end(), corners.begin(), corners.end());
    }
    canvas.triangles(texture_.get(), vertices);
}

}  // namespace engine
