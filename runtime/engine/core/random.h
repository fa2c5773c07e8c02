#pragma once

#include <cstdint>

// Random numbers from a 32-bit Mersenne Twister, which begins with a random seed. Main thread only.
namespace engine {

int randomInt(int first, int last);  // uniform, both ends included
double randomReal();                 // uniform in [0, 1)

// For tests: the same seed produces the same numbers.
void seedRandom(std::uint32_t seed);

}  // namespace engine
