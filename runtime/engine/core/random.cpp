#include "engine/core/random.h"

#include <random>

namespace engine {
namespace {

std::mt19937& generator() {
    static std::mt19937 generator{std::random_device{}()};
    return generator;
}

}  // namespace

int randomInt(int first, int last) {
    // The range is empty if the caller picks an entry from an empty list, for example.
    return first < last ? std::uniform_int_distribution(first, last)(generator()) : first;
}

double randomReal() { return std::uniform_real_distribution()(generator()); }

void seedRandom(std::uint32_t seed) { generator().seed(seed); }

}  // namespace engine
