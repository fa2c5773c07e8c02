#pragma once

#include <cstdint>

namespace engine {

struct Color {
    std::uint8_t r = 255;
    std::uint8_t g = 255;
    std::uint8_t b = 255;
    std::uint8_t a = 255;

    constexpr Color withAlpha(std::uint8_t alpha) const { return {r, g, b, alpha}; }
    friend constexpr bool operator==(Color, Color) = default;
};

// Multiplies the colours channel by channel. A channel value of 255 counts as 1.
constexpr Color operator*(Color x, Color y) {
    const auto times = [](int p, int q) { return static_cast<std::uint8_t>((p * q + 127) / 255); };
    return {times(x.r, y.r), times(x.g, y.g), times(x.b, y.b), times(x.a, y.a)};
}

// Interpolates between two colours: returns `from` at fraction 0 and `to` at fraction 1.
constexpr Color mix(Color from, Color to, float fraction) {
    const auto interpolateChannel = [fraction](float p, float q) {
        return static_cast<std::uint8_t>(p + (q - p) * fraction + 0.5f);
    };
    return {interpolateChannel(from.r, to.r), interpolateChannel(from.g, to.g), interpolateChannel(from.b, to.b),
            interpolateChannel(from.a, to.a)};
}

namespace colors {
inline constexpr Color white{255, 255, 255};
inline constexpr Color black{0, 0, 0};
inline constexpr Color grey{128, 128, 128};
inline constexpr Color red{255, 0, 0};
inline constexpr Color yellow{255, 255, 0};
inline constexpr Color orange{255, 127, 0};
}  // namespace colors

}  // namespace engine
